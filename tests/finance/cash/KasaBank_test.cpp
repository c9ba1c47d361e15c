#include "../TTestFinance.h"
#include "documents/corrections/C_CorrectionSource.h"
#include "documents/editors/E_Sprzedaz.h"
#include "finance/cash/C_KasaBank.h"
#include "finance/cash/C_PlacesKasa.h"
#include "finance/cash/E_KasaBank.h"
#include "finance/settlements/C_PlacesRozrachunki.h"
#include "finance/settlements/D_Rozrachunki.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "masterdata/currencies/C_ExchangeRates.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "shell/places/AppCenter.h"
#include "shell/start/TDVerolan.h"
#include "support/TTestCard.h"
#include "support/TTestTable.h"
#include "support/Waits.h"

namespace {

TEST(Raport, IsNumberedWithinItsYear)
{
    for (const auto &[last, year, next] : {std::tuple("RK 12/2026", 2026, "RK 13/2026"),
                                           {"RK 12/2026", 2027, "RK 1/2027"},
                                           {"9-2026", 2026, "10-2026"},
                                           {"", 2026, "1/2026"},
                                           {"styczeń", 2026, "1/2026"}})
        EXPECT_EQ(NextRaportNumber(last, year), next);
}

class KasaBank : public TTestFinance
{
protected:
    KasaBank() { SqlWork->ExecSQL("UPDATE kasy SET nieaktywna = idn > 2"); }

    /// The user's right to payments of cash desks, until the test ends.
    static auto TakeLevel(int level)
    {
        const auto change = [](const TSqlText &sql) {
            TTestServer::Instance().Administer(sql);
            DVerolan->RefreshModel();
        };
        change({"REPLACE INTO uprawnienia (osobaguid, miejsce, poziom) SELECT ?, miejsce, ? FROM uprawnienia_dict "
                "WHERE miejsce IN ('opng|rodzaj|KS', 'opng|rodzaj|KS|KP')",
                User->GetUserGUID(), level});
        return qScopeGuard([=] {
            change({"DELETE FROM uprawnienia WHERE osobaguid = ? AND miejsce LIKE 'opng|rodzaj|KS%'",
                    User->GetUserGUID()});
        });
    }

    static TDecimal BalanceOf(const TDesk &desk) { return DKasaBank->Balance(DKasaBank->OpenRaport(desk)); }

    const TDesk Main{dgCash, 1};
};

TEST_F(KasaBank, AnInvoicePaidAtOnceGetsItsReceiptInTheOpenReport)
{
    const TDecimal before = BalanceOf(Main);
    const QString invoice = Invoice(100);
    DKasaBank->CreatePaymentForDocument(invoice);
    ExpectDocument(invoice, "nierozliczony=2"); // a transfer
    SqlWork->ExecSQL({"UPDATE opng SET sposobplatn = 2 WHERE GUID = ?", invoice});
    DKasaBank->CreatePaymentForDocument(invoice);
    DKasaBank->CreatePaymentForDocument(invoice);
    ExpectDocument(invoice, "nierozliczony=0");
    EXPECT_EQ(BalanceOf(Main), before + 123);
    const QVariantList receipt = SqlWork->GetRowValues({"SELECT O.nrdokkas, O.nrraportu, O.TempWn FROM rozrach R JOIN "
                                                        "opng O ON O.GUID = R.idnoper2 WHERE R.idnoper = ?",
                                                        invoice});
    EXPECT_TRUE(receipt.value(0).toString().startsWith("KP/"));
    EXPECT_EQ(receipt.value(1).toString(), DKasaBank->OpenRaport(Main).Number);
}

/// Whose kind the list asks for.
TEST_F(KasaBank, TheNextPaymentIsBegunInTheCardOfTheLast)
{
    SqlWork->ExecSQL("UPDATE kasy SET nieaktywna = idn > 1");
    TTestMain main(AppCenter->Find(siKasa)->NewWindow());
    EXPECT_SOON(TPlaces::Shell(siKasa).IsActive());
    const auto begin = [this](QWidget &window) {
        Person.Expect([](QDialog &kinds) { TTestUser::Press(kinds, "OK"); });
        TTestUser::TurnTo(window);
        TTestUser::Key(window, Qt::Key_N, Qt::ControlModifier);
    };
    int cards = 0;
    QTimer hands;
    hands.callOnTimeout([&] {
        auto *const card = qobject_cast<TEData *>(QApplication::activeModalWidget());
        if (!card)
            return;
        if (++cards > 2)
            return TTestUser::Key(*card, Qt::Key_Escape);
        TTestUser::TurnTo(*card);
        TTestCard::Enter(*card, "zaplacono", "15.55");
        if (cards == 2) // Enter leads on to the settlements, which nobody types there
            card->findChild<TCardTable *>()->GL()->setFocus();
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        begin(*card);
    });
    hands.start(20);
    begin(main);
    hands.stop();
    EXPECT_EQ(cards, 3);
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM opng WHERE zaplacono = 15.55"), 2);
}

TEST_F(KasaBank, WhoMayNotTakeMoneyHearsThatTheInvoiceIsSavedAllTheSame)
{
    const QString invoice = Invoice(100);
    SqlWork->ExecSQL({"UPDATE opng SET sposobplatn = 2 WHERE GUID = ?", invoice});
    const auto mayOnlyLook = TakeLevel(rlView);
    Person.Expect([](QDialog &message) {
        EXPECT_TRUE(TTestUser::Sees(message, "jest zapisany"));
        TTestUser::Press(message, "OK");
    });
    DKasaBank->CreatePaymentForDocument(invoice);
    ExpectDocument(invoice, "nierozliczony=2");
}

TEST_F(KasaBank, ACorrectionGivesBackWhatWasPaidTooMuch)
{
    const QString invoice = Invoice(100);
    SqlWork->ExecSQL("UPDATE kontrah SET sposplat = 2 WHERE Symbol = 'HALMET'"); // by now he pays in cash
    TCorrectionSource source(invoice);
    ASSERT_TRUE(Sale.NewDocument(source.Start(), &source));
    Sale.GetDocObject().Changes()->Set("cenanet", 60);
    Sale.GetDocObject().Changes()->Post();
    ASSERT_TRUE(Sale.GetDocObject().ApplyChanges());
    const QString correction = Sale.GetDocObject().GetHeaderGUID();
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(DISTINCT sposobplatn) FROM opng WHERE GUID IN (?)",
                                        QVariantList{invoice, correction}}),
              1);

    SqlWork->ExecSQL({"UPDATE opng SET sposobplatn = 2 WHERE GUID = ?", correction});
    const TDecimal before = BalanceOf(Main);
    DKasaBank->CreatePaymentForDocument(correction);
    EXPECT_EQ(BalanceOf(Main), before); // nothing was paid yet
    Settle(invoice, {{BankPayment(100), 100}});
    DKasaBank->CreatePaymentForDocument(correction);
    EXPECT_EQ(BalanceOf(Main), before - D("26.20")); // 73,80 are owed
}

TEST_F(KasaBank, WhoSavesAReceiptAndClosesItFindsItPaid)
{
    const QString service = NewGoods("MONTAŻ-KP");
    SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", service});
    ASSERT_TRUE(Sale.NewDocument({.Kind = dkParagon, .KontrGUID = Contractor("DETAL"), .SourceWarehouse = 1}));
    Sale.AddPosition(service, 1, 100);
    const QString receipt = Sale.GetDocObject().GetHeaderGUID();
    TTestCard::With([this] { EditDocument(Sale); }, TTestCard::Save);
    ExpectDocument(receipt, "CKwota=123 nierozliczony=0");
}

TEST_F(KasaBank, WhoMakesAnInvoicePayableLaterMayTakeBackWhatWasPaidForItAtOnce)
{
    constexpr int transfer = 1, cash = 2;
    const QString invoice = Invoice(100);
    SqlWork->ExecSQL({"UPDATE opng SET sposobplatn = ? WHERE GUID = ?", transfer, invoice});
    const TDecimal before = BalanceOf(Main);
    const auto payBy = [&](int method) {
        ASSERT_TRUE(Sale.OpenDocument(invoice));
        Sale.GetDocObject().Set("sposobplatn", method);
        Sale.GetDocObject().Set("opis", NewGUIDString());
        TTestCard::With([this] { EditDocument(Sale); }, TTestCard::Save);
    };
    payBy(cash);
    EXPECT_EQ(BalanceOf(Main), before + 123);
    ExpectTold(Person, "(123,00)", "Nie");
    payBy(transfer);
    payBy(transfer); // nothing new
    ExpectDocument(invoice, "nierozliczony=0");
    payBy(cash);
    ExpectTold(Person, "(123,00)", "Tak");
    payBy(transfer);
    ExpectDocument(invoice, "nierozliczony=2");
    EXPECT_EQ(BalanceOf(Main), before + 123); // he may not delete it

    ExpectTold(Person, "nie rozliczono jeszcze", "Tak");
    payBy(cash);
    const auto mayDelete = TakeLevel(rlDelete);
    ExpectTold(Person, "usunąć tę zapłatę", "Tak");
    payBy(transfer);
    ExpectDocument(invoice, "nierozliczony=2");
    EXPECT_EQ(BalanceOf(Main), before);
}

TEST_F(KasaBank, WhoMendsOnlyTheRemarksOfAnUnpaidInvoicePaysNothing)
{
    const QString invoice = Invoice(100);
    SqlWork->ExecSQL({"UPDATE opng SET sposobplatn = 2 WHERE GUID = ?", invoice});
    ASSERT_TRUE(Sale.OpenDocument(invoice));
    Sale.GetDocObject().Set("opis", "pilne");
    TTestCard::With([this] { EditDocument(Sale); }, TTestCard::Save);
    ExpectDocument(invoice, "nierozliczony=2");
}

TEST_F(KasaBank, TheBankOpensAtTheEndOfTheFirstAccount)
{
    TTestMain main(AppCenter->Find(siBank)->NewWindow());
    TClientDataSetBrowseShell &list = TPlaces::Shell(siBank);
    const QVariant here = list["nrkasy"]->Value();
    list.GetDataSet()->Next();
    EXPECT_NE(list["nrkasy"]->Value(), here) << "the next one";
    list.First();
    EXPECT_EQ(list["nrkasy"]->Value(), here);
}

TEST_F(KasaBank, AnInvoiceWhoseSettlementWasTakenBackIsNotPaidTwice)
{
    const QString invoice = Invoice(100);
    SqlWork->ExecSQL({"UPDATE opng SET sposobplatn = 2 WHERE GUID = ?", invoice});
    DKasaBank->CreatePaymentForDocument(invoice);
    const TDecimal paid = BalanceOf(Main);
    Settle(invoice, {}, {SqlWork->GetStringValue({"SELECT idnoper2 FROM rozrach WHERE idnoper = ?", invoice})});
    ExpectTold(Person, "(123,00)", "Tak");
    DKasaBank->CreatePaymentForDocument(invoice);
    ExpectDocument(invoice, "nierozliczony=0");
    EXPECT_EQ(BalanceOf(Main), paid);
}

TEST_F(KasaBank, APaymentOfAnotherAmountIsNotProposedForAnInvoice)
{
    TINgPoCOMKasaBank other(DKasaBank->OpenRaport(Main));
    ASSERT_TRUE(other.NewPayment(true, Contractor("HALMET"), QDate::currentDate()));
    other.Set("zaplacono", 301);
    ASSERT_TRUE(other.ApplyChanges());
    const TDecimal before = BalanceOf(Main);
    const QString invoice = Invoice(100);
    SqlWork->ExecSQL({"UPDATE opng SET sposobplatn = 2 WHERE GUID = ?", invoice});
    Person.Expect([](QDialog &question) {
        EXPECT_TRUE(TTestUser::Sees(question, "(301,00)"));
        TTestUser::Key(question, Qt::Key_Return);
    });
    DKasaBank->CreatePaymentForDocument(invoice);
    EXPECT_EQ(BalanceOf(Main), before + 123);
}

TEST_F(KasaBank, NobodyPaysWithoutAQuestionWhatTheDeskDoesNotHold)
{
    constexpr int liability = 44;
    TINgPoCOMRozrachunki owed;
    owed.NewDoc = {.Kind = liability, .KontrGUID = Contractor("HALMET")};
    ASSERT_TRUE(owed.ActivateByState(omNew));
    const TDecimal before = BalanceOf(Main);
    owed.Set("brutto", before + 1000);
    ASSERT_TRUE(owed.ApplyChanges());
    ExpectTold(Person, "-1 000,00", "Nie");
    EXPECT_EQ(DKasaBank->CreatePayment({owed.GetHeaderGUID()}, dgCash), "");
    EXPECT_EQ(BalanceOf(Main), before);
}

TEST_F(KasaBank, WhoBringsLessThanHisInvoicesComeToPaysTheOldestOfThem)
{
    const QString first = Invoice(100), second = Invoice(10);
    TClientDataSetBrowseShell &desk = *TPlaces::Place(siKasa)->GetShell();
    desk.Reopen();
    desk.First();
    Person.Expect([](QDialog &invoices) { TTestUser::Press(invoices, "OK"); });
    TTestCard::With(
        [&] {
            DBPlacesRozrachunki()->ShowCashForInvoices(Contractor("HALMET"), {first, second});
        },
        [](TEData &card) {
            TTestCard::Enter(card, "zaplacono", "125");
            TTestCard::Save(card);
        });
    ExpectDocument(first, "CRozliczone=123 nierozliczony=0");
    ExpectDocument(second, "CRozliczone=2 nierozliczony=1");
    EXPECT_EQ(desk["wplata"]->AsDecimal(), 125) << "he waits for the receipt, and it is printed from there";
}

TEST_F(KasaBank, AtEachDeskOnlyItsPeopleTakeMoneyAndGiveItOut)
{
    SqlWork->ExecSQL("INSERT INTO kasy (idn, nazwakasy, waluta) VALUES (78, 'Cudza kasa', 0)");
    const TRaport other = DKasaBank->OpenRaport({dgCash, 78});
    for (const bool comes : {true, false}) {
        Person.Expect([](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, "Nie masz uprawnień"));
            TTestUser::Press(dialog, "OK");
        });
        EXPECT_FALSE(TINgPoCOMKasaBank(other).NewPayment(comes, {}, QDate::currentDate()));
    }
}

TEST_F(KasaBank, TheLeastThatADeskHoldsCountsAlsoOnAnEarlierDay)
{
    const TRaport raport = DKasaBank->OpenRaport({dgBank, 1}); // that of the cash desk may have begun today
    const QDate today = QDate::currentDate(), before = today.addDays(-1);
    const TDecimal then = DKasaBank->LowestBalance(raport, before, {});
    const QString receipt = BankPayment(123);
    EXPECT_EQ(DKasaBank->LowestBalance(raport, before, {}), then);
    EXPECT_EQ(DKasaBank->LowestBalance(raport, today, {}), DKasaBank->Balance(raport));
    EXPECT_EQ(DKasaBank->LowestBalance(raport, today, receipt), DKasaBank->Balance(raport) - 123);
}

TEST_F(KasaBank, NoDayMayLackMoneyWhenADocumentMovesOrGoes)
{
    SqlWork->ExecSQL("INSERT INTO banki (Idn, NazwaKonta, Waluta) VALUES (792, 'Nowe konto', 0)");
    const TRaport raport = DKasaBank->OpenRaport({dgBank, 792});
    const auto day = [](int n) { return QDate::currentDate().addDays(n); };
    QString documents[2];
    for (const bool comes : {true, false}) {
        TINgPoCOMKasaBank payment(raport);
        ASSERT_TRUE(payment.NewPayment(comes, {}, day(comes ? 2 : 4)));
        payment.Set("zaplacono", comes ? 100 : 80);
        ASSERT_TRUE(payment.ApplyChanges());
        documents[comes] = payment.GetHeaderGUID();
    }
    for (const auto &[comes, moved, amount, shortage] : {std::tuple(false, 3, -80, ""),
                                                         {false, 1, -80, "Od dnia %1 w kasie jest najmniej"},
                                                         {false, 4, -101, "W kasie jest 20,00"},
                                                         {true, 4, 100, ""},
                                                         {true, 5, 100, "byłoby -80,00"},
                                                         {true, 2, 0, "byłoby -80,00"}}) {
        const QString told = DKasaBank->CashShortage(raport, documents[comes], day(moved), amount, {});
        EXPECT_TRUE(*shortage ? told.contains(QString(shortage).replace("%1", day(moved).toString(Qt::ISODate)))
                              : told.isEmpty())
            << qPrintable(told);
    }
    SqlWork->ExecSQL("UPDATE banki SET nieaktywna = 1 WHERE Idn = 792");
}

TEST_F(KasaBank, TheNumberOfTheNextReportFollowsItsYearUntilItIsTyped)
{
    for (const auto &[typed, next] : {std::pair("", "RK 1/2099"), {"RK 5", "RK 5"}}) {
        QString number = "RK 13/2026";
        QDate day(2026, 12, 31);
        Person.Expect([&](QDialog &dialog) {
            if (*typed)
                TTestUser::Type(dialog, typed);
            TTestUser::Key(dialog, Qt::Key_Tab);
            TTestUser::Type(dialog, "1.1.2099");
            TTestUser::Press(dialog, "OK");
        });
        EXPECT_TRUE(AskNextRaport("RK 12/2026", "0,00", number, day, [] { return true; }));
        EXPECT_EQ(number, next);
        EXPECT_EQ(day, QDate(2099, 1, 1));
    }
}

TEST_F(KasaBank, ABalanceInAnotherCurrencyIsHandedOnAtTheRateOfThatDay)
{
    SqlWork->ExecSQL("INSERT INTO banki (Idn, NazwaKonta, Waluta) VALUES (793, 'Konto w euro', 978)");
    const TDesk account{dgBank, 793};
    const QDate next = QDate::currentDate().addDays(1);
    TINgPoCOMKasaBank payment(DKasaBank->OpenRaport(account));
    ASSERT_TRUE(payment.NewPayment(true, {}, QDate::currentDate()));
    payment.Set("zaplacono", 100);
    ASSERT_TRUE(payment.ApplyChanges());
    DKasaBank->CloseRaportKasowy(DKasaBank->OpenRaport(account), "WB 2", next);
    const TDecimal rate = GetExchangeRateBefore(978, 0, next);
    ExpectDocument(
        DKasaBank->OpeningOf(account),
        QString("CKwotaWal=100 kurs=%1 kurs_rozliczen=%1 CKwota=%2").arg(rate.ToString(), (rate * 100).ToString()));
    SqlWork->ExecSQL("UPDATE banki SET nieaktywna = 1 WHERE Idn = 793");
}

TEST_F(KasaBank, APublishedRateFollowsTheDayOfThePayment)
{
    const TDesk account{dgBank, SqlWork->GetIntegerValue("SELECT MIN(Idn) FROM banki WHERE Waluta <> 0")};
    TINgPoCOMKasaBank payment(DKasaBank->OpenRaport(account));
    const QDate today = QDate::currentDate();
    ASSERT_TRUE(payment.NewPayment(true, {}, today));
    const int currency = payment["Waluta"]->AsInteger();
    for (const QDate day : {today.addDays(30), today}) {
        SqlWork->ExecSQL({"UPDATE kursy SET kurs = kurs + 0.01 WHERE idnwaluty = ?", currency});
        payment.Set("datawystaw", day);
        EXPECT_EQ(payment["kurs"]->AsDecimal(), GetExchangeRateBefore(currency, 0, day));
        EXPECT_NE(payment["tabela_kursow"]->AsString(), "");
    }
    payment.Set("kurs", 5);
    payment.Set("datawystaw", today.addDays(1));
    EXPECT_EQ(payment["kurs"]->AsDecimal(), 5) << "it is typed";
}

TEST_F(KasaBank, ARateWithoutItsCommaIsAskedAbout)
{
    const TDesk account{dgBank, SqlWork->GetIntegerValue("SELECT MIN(Idn) FROM banki WHERE Waluta <> 0")};
    TINgPoCOMKasaBank payment(DKasaBank->OpenRaport(account));
    ASSERT_TRUE(payment.NewPayment(true, {}, QDate::currentDate()));
    payment.Interactive = true;
    payment.Set("zaplacono", 100);
    const TDecimal known = payment["kurs"]->AsDecimal();
    payment.Set("kurs", QVariant::fromValue(known * 10000));
    ExpectTold(Person, "jest daleki od ostatniego znanego", "Nie");
    EXPECT_THROW(payment.ApplyChanges(), EAbort) << "it leads back to the rate";
    payment.Set("kurs", QVariant::fromValue(known * D("1.5")));
    EXPECT_TRUE(payment.ApplyChanges());
}

TEST_F(KasaBank, AnOldInvoiceIsPaidToday)
{
    const QDate today = QDate::currentDate();
    const QString receipt = DKasaBank->CreatePayment({Invoice(100, "HALMET", {.Date = today.addDays(-5)})}, dgCash);
    EXPECT_EQ(SqlWork->GetValue({"SELECT datawystaw FROM opng WHERE GUID = ?", receipt}).toDate(), today);
}

TEST_F(KasaBank, OnePaymentIsForOnePayerInOneCurrency)
{
    const QString first = Invoice(100), second = Invoice(10), other = Invoice(5, "WIELBUD");
    EXPECT_THROW(DKasaBank->CreatePayment({first, other}, dgCash), EError);
    const QString receipt = DKasaBank->CreatePayment({first, second}, dgCash);
    ExpectDocument(receipt, "zaplacono=135.30 CRozliczone=-135.30 nierozliczony=0");
    EXPECT_THROW(DKasaBank->CreatePayment({first}, dgCash), EError) << "it is paid";
}

TEST_F(KasaBank, AClosedReportHandsItsBalanceOnAndStaysAsItIs)
{
    const QString receipt = DKasaBank->CreatePayment({Invoice(100)}, dgCash);
    const TRaport closed = DKasaBank->OpenRaport(Main);
    const TDecimal balance = DKasaBank->Balance(closed);
    TINgPoCOMKasaBank late(closed);
    if (closed.Day == QDate::currentDate())
        GTEST_SKIP() << "the company's report has begun with the month";
    ASSERT_TRUE(late.NewPayment(false, {}, closed.Day)); // where he stood in the list
    late.Set("zaplacono", 50);

    const QString next = NextRaportNumber(closed.Number, QDate::currentDate().year());
    EXPECT_THROW(DKasaBank->CloseRaportKasowy(DKasaBank->OpenRaport(Main), closed.Number, QDate::currentDate()),
                 EError);
    EXPECT_THROW(DKasaBank->CloseRaportKasowy(DKasaBank->OpenRaport(Main), next, closed.Day.addDays(-1)), EError);
    DKasaBank->CloseRaportKasowy(DKasaBank->OpenRaport(Main), next, QDate::currentDate());
    EXPECT_EQ(DKasaBank->OpenRaport(Main).Number, next);
    EXPECT_EQ(BalanceOf(Main), balance);
    EXPECT_THROW(DKasaBank->CloseRaportKasowy(closed, "RK 99", QDate::currentDate()), EError) << "a colleague has";

    EXPECT_TRUE(late.ApplyChanges()) << "the report was closed while it was being typed";
    EXPECT_EQ(late["nrraportu"]->AsString(), next);
    EXPECT_EQ(late["datawystaw"]->AsDate(), QDate::currentDate());
    EXPECT_EQ(BalanceOf(Main), balance - 50);

    // A day that somebody has typed is refused, and typed anew in its place.
    TINgPoCOMKasaBank early(DKasaBank->OpenRaport(Main));
    ASSERT_TRUE(early.NewPayment(true, {}, QDate::currentDate()));
    early.Set("zaplacono", 10);
    early.Set("datawystaw", closed.Day);
    TTestCard::With([&] { TEKasaBank(early).OpenRecord(early); },
                    [&](TEData &card) {
                        TTestCard::Enter(card, "opis", "Złom");
                        ExpectTold(Person, "nie może mieć wcześniejszej daty");
                        TTestCard::Save(card);
                        TTestUser::Type(card, closed.Day.addDays(-1).toString("dd.MM.yyyy"));
                        TTestUser::Key(card, Qt::Key_Tab);
                        EXPECT_TRUE(TTestUser::Sees(card, "gdy administrator usunie")) << "at once";
                        TTestUser::Type(card, QDate::currentDate().toString("dd.MM.yyyy"));
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(early["opis"]->AsString(), "Złom");
    EXPECT_EQ(BalanceOf(Main), balance - 40);
    TINgPoCOMKasaBank document;
    ASSERT_TRUE(document.ActivateByState(omEdit, receipt));
    EXPECT_TRUE(document.ReadOnly());
}

TEST_F(KasaBank, WhatWasEnteredForTheNextMonthGoesAlongIntoItsReport)
{
    SqlWork->ExecSQL("INSERT INTO banki (Idn, NazwaKonta, Waluta) VALUES (791, 'Nowe konto', 0)");
    const TDesk account{dgBank, 791};
    const TRaport closed = DKasaBank->OpenRaport(account);
    const QDate today = QDate::currentDate(), next = today.addDays(3);
    QString last;
    for (const auto &[day, amount] : {std::pair(today, 10), {next, 20}, {next.addDays(1), 30}}) {
        TINgPoCOMKasaBank payment(closed);
        ASSERT_TRUE(payment.NewPayment(true, {}, day));
        payment.Set("zaplacono", amount);
        ASSERT_TRUE(payment.ApplyChanges());
        last = payment.GetHeaderGUID();
    }
    EXPECT_THROW(DKasaBank->CloseRaportKasowy(DKasaBank->OpenRaport(account), "WB 2", today), EError)
        << "it began today";
    EXPECT_TRUE(DKasaBank->DoubtAboutNext(closed, next).contains("10,00"));
    const QDate open = OPNGInfo.DataZabrOper();
    OPNGInfo.DataZabrOper.Set(next);
    EXPECT_THROW(DKasaBank->CloseRaportKasowy(DKasaBank->OpenRaport(account), "WB 2", next), EError)
        << "that day is closed";
    OPNGInfo.DataZabrOper.Set(open);
    DKasaBank->CloseRaportKasowy(DKasaBank->OpenRaport(account), "WB 2", next);
    EXPECT_EQ(DKasaBank->Balance(closed), 10);
    EXPECT_EQ(DKasaBank->Balance(DKasaBank->OpenRaport(account)), 60);
    EXPECT_EQ(DKasaBank->RaportOf(last).Number, "WB 2");
    SqlWork->ExecSQL("UPDATE banki SET nieaktywna = 1 WHERE Idn = 791");
}

TEST_F(KasaBank, WhoMayEditPaymentsDeletesNone)
{
    const TDecimal before = BalanceOf(Main);
    TINgPoCOMKasaBank payment(DKasaBank->OpenRaport(Main));
    ASSERT_TRUE(payment.NewPayment(true, {}, QDate::currentDate()));
    payment.Set("zaplacono", 10);
    ASSERT_TRUE(payment.ApplyChanges());
    TShellKasaBank list(dgCash);
    list.Reopen();
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Nie masz uprawnień do usuwania"));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_FALSE(list.SetDeletedFlag(payment.GetHeaderGUID(), true));
    EXPECT_EQ(BalanceOf(Main), before + 10);
}

TEST_F(KasaBank, ANewDeskBeginsItsFirstReport)
{
    SqlWork->ExecSQL("INSERT INTO kasy (idn, nazwakasy, waluta) VALUES (77, 'Nowa kasa', 0)");
    const TRaport first = DKasaBank->OpenRaport({dgCash, 77});
    EXPECT_TRUE(first.IsOpen);
    EXPECT_EQ(first.Number, QString("RK 1/%1").arg(QDate::currentDate().year()));
    EXPECT_TRUE(DKasaBank->Balance(first).IsZero());
    SqlWork->ExecSQL("UPDATE kasy SET nieaktywna = 1 WHERE idn = 77");
}

/// A statement is of the day before.
TEST_F(KasaBank, TheFirstReportBeginsWithTheFirstEntry)
{
    SqlWork->ExecSQL("INSERT INTO banki (Idn, NazwaKonta, Waluta) VALUES (78, 'Nowy rachunek', 0)");
    const TDesk account{dgBank, 78};
    const QDate today = QDate::currentDate();
    const auto enter = [&](const QDate &day) {
        TINgPoCOMKasaBank entry(DKasaBank->OpenRaport(account));
        EXPECT_TRUE(entry.NewPayment(true, {}, today));
        entry.Set("datawystaw", day);
        entry.Set("zaplacono", 10);
        return entry.ApplyChanges();
    };
    EXPECT_TRUE(enter(today.addDays(-1)) && enter(today) && enter(today.addDays(-3)));
    EXPECT_EQ(DKasaBank->OpenRaport(account).Day, today.addDays(-3));
    { // another month is a slip of the hand
        TINgPoCOMKasaBank entry(DKasaBank->OpenRaport(account));
        EXPECT_TRUE(entry.NewPayment(true, {}, today));
        entry.Set("datawystaw", today.addDays(-64));
        entry.Set("zaplacono", 10);
        entry.Interactive = true;
        ExpectTold(Person, "Jego początek przejdzie na tamten dzień", "Nie");
        EXPECT_THROW(entry.ApplyChanges(), EAbort);
    }
    DKasaBank->CloseRaportKasowy(DKasaBank->OpenRaport(account), "WB 2", today);
    EXPECT_THROW(enter(today.addDays(-1)), EError) << "the report begins later";
    SqlWork->ExecSQL("UPDATE banki SET nieaktywna = 1 WHERE Idn = 78");
}

/// Also while the old month lasts.
TEST_F(KasaBank, ASaleOfTheNewMonthAsksWhetherItsReportBegins)
{
    SqlWork->ExecSQL("UPDATE kasy SET nieaktywna = idn > 1");
    const TRaport open = DKasaBank->OpenRaport(Main);
    const QDate today = QDate::currentDate(), next = QDate(today.year(), today.month(), 1).addMonths(1);
    Person.Expect([&](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, next.toString(Qt::ISODate)));
        TTestUser::Press(dialog, "Tak");
    });
    const auto payment = DKasaBank->BeginPayment({Invoice(100)}, dgCash, next.addDays(1));
    ASSERT_TRUE(payment);
    EXPECT_EQ(payment->Raport().Day, next);
    EXPECT_NE(payment->Raport().Number, open.Number);
}

class KasaOfAdministrator : public TTestDocuments
{
protected:
    KasaOfAdministrator() : TTestDocuments("admin") {}
};

TEST_F(KasaOfAdministrator, ABookedDocumentIsNotDeleted)
{
    const TRaport open = DKasaBank->OpenRaport({dgCash, 1});
    const TDecimal before = DKasaBank->Balance(open);
    TINgPoCOMKasaBank payment(open);
    ASSERT_TRUE(payment.NewPayment(true, {}, QDate::currentDate()));
    payment.Set("zaplacono", 10);
    ASSERT_TRUE(payment.ApplyChanges());
    const QString document = payment.GetHeaderGUID();
    payment.CloseAll();

    TShellKasaBank list(dgCash);
    list.Reopen();
    ASSERT_TRUE(list.LocateKey(document));
    SqlWork->ExecSQL({"UPDATE opng SET zaksiegowana = 1 WHERE GUID = ?", document});
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "zadekretowany"));
        TTestUser::Press(dialog, "Nie");
    });
    EXPECT_FALSE(list.SetDeletedFlag(document, true));
    SqlWork->ExecSQL({"UPDATE opng SET zaksiegowana = 0 WHERE GUID = ?", document});
    EXPECT_TRUE(list.SetDeletedFlag(document, true));
    EXPECT_EQ(DKasaBank->Balance(open), before);
    ExpectBooksInOrder();
}

/// What else comes on the last day goes into its report; whoever closes that again takes the rest along.
TEST_F(KasaOfAdministrator, AReportThatWasClosedTooEarlyOpensAgain)
{
    SqlWork->ExecSQL("INSERT INTO kasy (idn, nazwakasy, waluta) VALUES (781, 'Kasa na koniec roku', 0)");
    const TDesk desk{dgCash, 781};
    const QDate today = QDate::currentDate(), next = today.addDays(1);
    const auto receive = [&](int amount, const QDate &day) {
        TINgPoCOMKasaBank receipt(DKasaBank->OpenRaport(desk));
        EXPECT_TRUE(receipt.NewPayment(true, {}, day));
        receipt.Set("datawystaw", day);
        receipt.Set("zaplacono", amount);
        return receipt.ApplyChanges();
    };
    ASSERT_TRUE(receive(10, today));
    const TRaport first = DKasaBank->OpenRaport(desk);
    DKasaBank->CloseRaportKasowy(first, "RK 2", next);
    ASSERT_TRUE(receive(20, next.addDays(1)));
    EXPECT_THROW(receive(30, today), EError);

    // A day that can be taken is proposed, and another is typed anew.
    Person.Expect([&](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, next.addDays(1).toString("dd.MM.yyyy")));
        TTestUser::Key(dialog, Qt::Key_Tab);
        TTestUser::Type(dialog, next.toString("dd.MM.yyyy"));
        bool isTold = false;
        Person.Expect([&](QDialog &refusal) {
            isTold = TTestUser::Sees(refusal, "Następny musi zacząć się później");
            TTestUser::Press(refusal, "OK");
        });
        TTestUser::Press(dialog, "OK");
        EXPECT_SOON(isTold);
        EXPECT_TRUE(dialog.isVisible());
        TTestUser::Press(dialog, "Anuluj");
    });
    static_cast<TDBPlacesKasa *>(TPlaces::Place(siKasa))->CloseRaport(desk);

    TShellKasaBank list(dgCash);
    list.Reopen();
    ExpectTold(Person, "Wrócą do raportu " + first.Number, "Tak");
    EXPECT_TRUE(list.SetDeletedFlag(DKasaBank->OpeningOf(desk), true));
    EXPECT_TRUE(receive(30, today));
    EXPECT_EQ(DKasaBank->Balance(first), 60);
    DKasaBank->CloseRaportKasowy(DKasaBank->OpenRaport(desk), "RK 2", next);
    EXPECT_EQ(DKasaBank->Balance(first), 40);
    EXPECT_EQ(DKasaBank->Balance(DKasaBank->OpenRaport(desk)), 60);
    SqlWork->ExecSQL("UPDATE kasy SET nieaktywna = 1 WHERE idn = 781");
}

TEST_F(KasaOfAdministrator, TheNextPaymentGoesToNoAccountThatWasOnlyLookedAt)
{
    TTestMain main(AppCenter->Find(siBank)->NewWindow());
    const TClientDataSetBrowseShell &list = TPlaces::Shell(siBank);
    TINgPoCOMKasaBank payment(DKasaBank->OpenRaport({dgBank, 1}));
    ASSERT_TRUE(payment.NewPayment(true, {}, QDate::currentDate()));
    TTestCard::With([&] { static_cast<TDBPlacesKasa *>(TPlaces::Place(siBank))->Edit(payment); },
                    [](TEData &card) {
                        TTestCard::Enter(card, "zaplacono", "5");
                        TTestUser::Key(card, Qt::Key_F10, Qt::ControlModifier);
                    });
    EXPECT_EQ(list.KeyValueAsString(), payment.GetHeaderGUID());
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
    TTestUser::TurnTo(main);
    TTestUser::Key(main, Qt::Key_D, Qt::ControlModifier);
    EXPECT_NE(list.KeyValueAsString(), payment.GetHeaderGUID());
    EXPECT_EQ(list["nrkasy"]->AsInteger(), 1) << "where the right one is typed instead";

    TPlaces::Shell(siBank).GetDataSet()->Last();
    EXPECT_NE(list["nrkasy"]->AsInteger(), 1);
    bool isAsked = false;
    Person.Expect([&](QDialog &accounts) {
        TTestUser::Key(accounts, Qt::Key_Return);
        TTestUser::Key(accounts, Qt::Key_Return);
        isAsked = accounts.isVisible();
        TTestUser::Press(accounts, "Anuluj");
    });
    TTestUser::Key(main, Qt::Key_N, Qt::ControlModifier);
    EXPECT_TRUE(isAsked);

    // Who has only looked for it, or mended it, goes on where he was.
    const QString other = list.KeyValueAsString();
    const auto expectFirst = [&] {
        for (int question = 0; question < 2; ++question) // the account and the kind
            Person.Expect([](QDialog &choice) { TTestUser::Key(choice, Qt::Key_Return); });
        TTestCard::With(main, Qt::Key_N, [](TEData &card) {
            EXPECT_TRUE(TTestUser::Sees(card, "Rachunek podstawowy"));
            EXPECT_EQ(card.Shell()->FieldByName("datawystaw")->AsDate(), QDate::currentDate());
            TTestUser::Key(card, Qt::Key_Escape);
        });
    };
    TTestCard::With([&] { TPlaces::Place(siBank)->ModifyItem(other, omEdit); },
                    [](TEData &card) {
                        TTestCard::Enter(card, "opis", "poprawiona");
                        TTestUser::Key(card, Qt::Key_F10, Qt::ControlModifier);
                    });
    expectFirst();
    TPlaces::Shell(siBank).First();
    main.findChild<TGridList *>()->SearchText("Rachunek w euro");
    EXPECT_NE(list["nrkasy"]->AsInteger(), 1);
    expectFirst();
    const QString older = SqlWork->GetStringValue("SELECT GUID FROM v_kasa_bank WHERE grupaoper = 9 AND nrkasy = 1 AND "
                                                  "NOT bilans AND datawystaw < CURRENT_DATE ORDER BY idn DESC LIMIT 1");
    EXPECT_TRUE(TPlaces::Shell(siBank).LocateKey(older));
    TTestCard::With([&] { TPlaces::Place(siBank)->ModifyItem(older, omEdit); },
                    [](TEData &card) { TTestUser::Key(card, Qt::Key_Escape); });
    expectFirst();
}

/// A company brings money along.
TEST_F(KasaOfAdministrator, TheFirstDocumentOfADeskMayBeItsOpeningBalance)
{
    SqlWork->ExecSQL("UPDATE kasy SET nieaktywna = 1");
    SqlWork->ExecSQL("INSERT INTO kasy (idn, nazwakasy, waluta) VALUES (780, 'Nowa kasa', 0)");
    Person.Expect([](QDialog &kinds) {
        TTestUser::Key(kinds, Qt::Key_End);
        TTestUser::Press(kinds, "OK");
    });
    TTestCard::With([] { TPlaces::Place(siKasa)->ModifyItem({}, omNew); },
                    [](TEData &card) {
                        TTestCard::Enter(card, "zaplacono", "1500");
                        TTestCard::Save(card);
                    });
    const TDesk desk{dgCash, 780};
    EXPECT_EQ(DKasaBank->Balance(DKasaBank->OpenRaport(desk)), 1500);

    // It has had that since the first of the month, which nobody has typed in yet.
    const QDate today = QDate::currentDate(), then = today.addDays(-20);
    const auto moveTo = [&](const QDate &day) {
        TINgPoCOMKasaBank opening;
        EXPECT_TRUE(opening.ActivateByState(omEdit, DKasaBank->OpeningOf(desk)));
        opening.Set("datawystaw", day);
        return opening.ApplyChanges();
    };
    EXPECT_TRUE(moveTo(today.addYears(-1)));
    EXPECT_EQ(DKasaBank->OpenRaport(desk).Number, QString("RK 1/%1").arg(today.year() - 1));
    EXPECT_TRUE(moveTo(then));
    TINgPoCOMKasaBank payment(DKasaBank->OpenRaport(desk));
    ASSERT_TRUE(payment.NewPayment(true, {}, then));
    payment.Set("zaplacono", 10);
    ASSERT_TRUE(payment.ApplyChanges());
    EXPECT_THROW(moveTo(today), EError) << "there is an earlier payment";
    SqlWork->ExecSQL("UPDATE kasy SET nieaktywna = idn > 2");
}

TEST_F(KasaOfAdministrator, AnAccountMayBeginOverdrawn)
{
    SqlWork->ExecSQL("INSERT INTO banki (Idn, NazwaKonta, Waluta) VALUES (790, 'Kredyt w rachunku', 0)");
    const TDesk account{dgBank, 790};
    for (const auto &[typed, balance] : {std::pair(-900, -900), {800, -800}, {-50, 50}}) {
        const TRaport first = DKasaBank->OpenRaport(account);
        TINgPoCOMKasaBank opening;
        ASSERT_TRUE(opening.ActivateByState(omEdit, DKasaBank->OpeningOf(account)));
        opening.Set("zaplacono", typed);
        ASSERT_TRUE(opening.ApplyChanges());
        EXPECT_EQ(DKasaBank->Balance(first), balance);
        EXPECT_EQ(
            SqlWork->GetIntegerValue({"SELECT TempWn - TempMa FROM opng WHERE GUID = ?", opening.GetHeaderGUID()}),
            balance);
    }
    SqlWork->ExecSQL("UPDATE banki SET nieaktywna = 1 WHERE Idn = 790");
}

} // namespace
