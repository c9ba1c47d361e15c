#include "../TTestFinance.h"
#include "documents/editors/E_Sprzedaz.h"
#include "documents/guards/C_CreditLimits.h"
#include "documents/header/C_DocumentCurrency.h"
#include "finance/cash/E_KasaBank.h"
#include "finance/settlements/C_PlacesRozrachunki.h"
#include "finance/settlements/C_Rozrachunki.h"
#include "finance/settlements/D_Rozrachunki.h"
#include "finance/settlements/E_Rozrachunki.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/forms/TFProgressWizard.h"
#include "framework/grids/TAutoFieldFilter.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "framework/props/IUser.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "shell/places/SysIds.h"
#include "shell/start/TDVerolan.h"
#include "support/TTestCard.h"
#include "support/TTestClerk.h"
#include "support/TTestTable.h"

namespace {

class Settling : public TTestFinance
{
};

TEST_F(Settling, OnePaymentPaysTwoInvoicesAndIsTakenBack)
{
    const QString first = Invoice(100), second = Invoice(200), payment = BankPayment(200);
    SqlWork->ExecSQL({"UPDATE opng SET data_VAT_wg_rozlicz = 1, data_vat = NULL WHERE GUID = ?", first});
    Settle(payment, {{first, 123}, {second, 77}});
    ExpectDocument(first, "CRozliczone=123 nierozliczony=0");
    ExpectDocument(second, "CRozliczone=77 CRozliczoneWal=77 nierozliczony=1");
    ExpectDocument(payment, "CRozliczone=-200 nierozliczony=0");
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT data_vat = datarozliczenia FROM opng WHERE GUID = ?", first}), 1);

    EXPECT_THROW(Settle(second, {{payment, 1}}), EError) << "all of it is spent";
    EXPECT_THROW(Settle(first, {{second, 1}}), EError) << "both are owed by the customer";
    EXPECT_THROW(Settle(BankPayment(5, "WIELBUD"), {{second, 5}}), EError) << "somebody else's money";

    // The second invoice may change, but not below what is paid, and stays the same customer's.
    ASSERT_TRUE(Sale.OpenDocument(second));
    Sale.Positions().Set("cenanet", 60);
    EXPECT_THROW(Sale.GetDocObject().ApplyChanges(), EError);
    Sale.Positions().Set("cenanet", 70);
    EXPECT_TRUE(Sale.GetDocObject().ApplyChanges());
    Sale.GetDocObject().Set("KontrGUID", Contractor("WIELBUD"));
    EXPECT_THROW(Sale.GetDocObject().ApplyChanges(), EError);
    Sale.GetDocObject().CloseAll();
    ExpectDocument(second, "CKwota=86.10 CRozliczone=77 nierozliczony=1");

    Settle(payment, {{second, D("86.10")}}, {first, second});
    ExpectDocument(first, "CRozliczone=0 nierozliczony=2");
    ExpectDocument(second, "nierozliczony=0");
    ExpectDocument(payment, "CRozliczone=-86.10 nierozliczony=1");

    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL kelt_rozrach_tools('UNDO', ?, ?, '', '', '')", second, "[\"" + payment + "\"]"});
    save.Commit();
    ExpectDocument(payment, "CRozliczone=0 nierozliczony=2");
}

TEST_F(Settling, VatThatHangsOnAPaymentFollowsItUntilTheMonthIsClosed)
{
    const QString invoice = Invoice(100), payment = BankPayment(123);
    SqlWork->ExecSQL({"UPDATE opng SET data_VAT_wg_rozlicz = 1, data_vat = NULL WHERE GUID = ?", invoice});
    Settle(payment, {{invoice, 123}});
    const QDate mended = QDate::currentDate().addDays(1);
    {
        TINgPoCOMKasaBank paid(DKasaBank->OpenRaport({dgBank, 1}));
        ASSERT_TRUE(paid.ActivateByState(omEdit, payment));
        paid.Set("datawystaw", mended);
        ASSERT_TRUE(paid.ApplyChanges());
    }
    EXPECT_EQ(SqlWork->GetValue({"SELECT data_vat FROM opng WHERE GUID = ?", invoice}).toDate(), mended);

    const QDate open = OPNGInfo.DataZabrOperSprzedaz();
    const QScopeGuard reopen([&] { OPNGInfo.DataZabrOperSprzedaz.Set(open); });
    OPNGInfo.DataZabrOperSprzedaz.Set(mended);
    EXPECT_THROW(Settle(payment, {}, {invoice}), EError);
    OPNGInfo.DataZabrOperSprzedaz.Set(open);
    Settle(payment, {}, {invoice});
    EXPECT_TRUE(SqlWork->GetValue({"SELECT data_vat FROM opng WHERE GUID = ?", invoice}).isNull());
}

TEST_F(Settling, AClosedMonthKeepsItsClaimsAndWhatWasPaidInIt)
{
    constexpr int receivable = 43;
    const QString invoice = Invoice(100), payment = BankPayment(123);
    Settle(payment, {{invoice, 23}});
    TINgPoCOMRozrachunki claim;
    claim.NewDoc = {.Kind = receivable, .KontrGUID = Contractor("HALMET")};
    ASSERT_TRUE(claim.ActivateByState(omNew));
    claim.Set("brutto", 400);

    const QDate open = OPNGInfo.DataZabrOper(), today = QDate::currentDate();
    const QScopeGuard reopen([&] { OPNGInfo.DataZabrOper.Set(open); });
    OPNGInfo.DataZabrOper.Set(today);
    EXPECT_THROW(Settle(payment, {}, {invoice}), EError);
    const QString late = Invoice(10);
    Settle(payment, {{late, D("12.30")}});
    Settle(payment, {}, {late}); // it was the wrong one
    Settle(payment, {{invoice, 30}}, {invoice});
    EXPECT_THROW(Settle(payment, {}, {invoice}), EError);
    claim.Set("datawystaw", today.addDays(1));
    claim.Set("datawystaw", today);
    Person.Expect([](QDialog &refusal) { TTestUser::Press(refusal, "OK"); });
    EXPECT_FALSE(claim.ApplyChanges());
}

TEST_F(Settling, ACustomerWithAnotherPayerStillPaysHisInvoices)
{
    const QString invoice = Invoice(100, "WIELBUD");
    const QString customer = Contractor("WIELBUD");
    const auto paidBy = [&](const QVariant &payer) {
        SqlWork->ExecSQL({"UPDATE kontrah SET platnikGUID = ? WHERE GUID = ?", payer, customer});
    };
    const auto back =
        qScopeGuard([&, payer = SqlWork->GetValue({"SELECT platnikGUID FROM kontrah WHERE GUID = ?", customer})] {
            paidBy(payer);
        });
    paidBy(Contractor("HALMET"));
    for (const auto &[payer, amount] : {std::pair("WIELBUD", 23), {"HALMET", 100}}) {
        const QString payment = BankPayment(amount, payer);
        Person.Expect([&](QDialog &dialog) {
            EXPECT_TRUE(dialog.findChild<TGridList *>()->DataSet()->Locate("GUID", invoice)) << payer;
            TTestUser::Press(dialog, "Anuluj");
        });
        EXPECT_FALSE(DRozlicz->SettleDocument(payment));
        Settle(payment, {{invoice, amount}});
    }
    ExpectDocument(invoice, "nierozliczony=0");
}

TEST_F(Settling, TheDialogPaysTheOldestFirstAndTakesItBack)
{
    const QString first = Invoice(100, "WIELBUD"), second = Invoice(200, "WIELBUD");
    SqlWork->ExecSQL({"UPDATE opng SET dataplatnosci = '2001-01-01' WHERE GUID = ?", second});
    const QString payment = BankPayment(250, "WIELBUD");
    const auto press = [&](const QString &button) {
        Person.Expect([=](QDialog &dialog) {
            TTestUser::Press(dialog, button);
            TTestUser::Press(dialog, "OK");
        });
        return DRozlicz->SettleDocument(payment);
    };
    EXPECT_TRUE(press("Od najstarszych"));
    ExpectDocument(second, "nierozliczony=0");
    ExpectDocument(payment, "CRozliczone=-250 nierozliczony=0");
    EXPECT_FALSE(press("Od najstarszych")) << "nothing is left";
    Person.Expect([&](QDialog &dialog) {
        TTestUser::Press(dialog, "Cofnij wszystkie");
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(DRozlicz->SettleDocument(payment));
    for (const QString &document : {first, second, payment})
        ExpectDocument(document, "CRozliczone=0 nierozliczony=2");
}

/// That for delivery notes is edited in memory, others in the server's buffer.
TEST_F(Settling, AnInvoiceIsSettledInItsCardAndMayStillBeChanged)
{
    const QString invoice = Invoice(100);
    BankPayment(123);
    ASSERT_TRUE(Sale.OpenDocument(invoice));
    TTestCard::With([&] { TESprzedaz(Sale).OpenRecord(Sale.GetDocObject()); },
                    [&](TEData &card) {
                        Person.Expect([](QDialog &dialog) {
                            TTestUser::Press(dialog, "Od najstarszych");
                            TTestUser::Press(dialog, "OK");
                        });
                        for (QAction *const command : card.findChildren<QAction *>())
                            if (command->text() == "Rozlicz")
                                command->trigger();
                        TTestCard::Enter(card, "opis", "Zaliczka");
                        TTestCard::Save(card);
                    });
    ExpectDocument(invoice, "CRozliczone=123 nierozliczony=0");
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT opis FROM opng WHERE GUID = ?", invoice}), "Zaliczka");
}

TEST_F(Settling, SpaceTakesNoSettlementBackUnasked)
{
    const QString first = Invoice(100, "WIELBUD"), second = Invoice(100, "WIELBUD"),
                  payment = BankPayment(246, "WIELBUD");
    SqlWork->ExecSQL({"UPDATE opng SET dataplatnosci = '2000-01-01' WHERE GUID = ?", second});
    Settle(payment, {{first, 123}});
    Person.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Space);
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(DRozlicz->SettleDocument(payment));
    for (const QString &document : {first, second, payment})
        ExpectDocument(document, "nierozliczony=0");
    Person.Expect([&](QDialog &dialog) {
        ASSERT_TRUE(dialog.findChild<TGridList *>()->DataSet()->Locate("GUID", first));
        TTestUser::Key(dialog, Qt::Key_Space);
        Person.Expect([](QDialog &question) {
            EXPECT_TRUE(TTestUser::Sees(question, "Czy cofnąć rozliczenie"));
            TTestUser::Key(question, Qt::Key_Return);
        });
        TTestUser::Press(dialog, "OK");
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Press(dialog, "Anuluj");
    });
    EXPECT_FALSE(DRozlicz->SettleDocument(payment));
    ExpectDocument(payment, "nierozliczony=0");
}

TEST_F(Settling, EachSpaceSettlesTheNextInvoiceAsFarAsItGoes)
{
    const QString first = Invoice(100, "WIELBUD"), second = Invoice(200, "WIELBUD"),
                  payment = BankPayment(400, "WIELBUD");
    SqlWork->ExecSQL({"UPDATE opng SET dataplatnosci = '1999-01-01' WHERE GUID IN (?, ?)", first, second});
    Settle(payment, {{first, 50}});
    Person.Expect([&](QDialog &dialog) {
        ASSERT_TRUE(dialog.findChild<TGridList *>()->DataSet()->Locate("GUID", first));
        for (const auto key : {Qt::Key_Space, Qt::Key_Up, Qt::Key_Space, Qt::Key_Space})
            TTestUser::Key(dialog, key);
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(DRozlicz->SettleDocument(payment));
    ExpectDocument(first, "CRozliczone=123");
    ExpectDocument(second, "CRozliczone=246");
}

TEST_F(Settling, WhereTooMuchIsSettledTheNextFigureLowersIt)
{
    const QString settled = Invoice(100, "WIELBUD"), payment = BankPayment(123, "WIELBUD");
    Invoice(100, "WIELBUD"); // another one
    Settle(payment, {{settled, 123}});
    SqlWork->ExecSQL({"UPDATE opng SET ckwotawal = 100 * SIGN(ckwotawal) WHERE GUID = ?", payment});
    Person.Expect([&](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Wybrano za dużo o 23,00"));
        TTestClerk::Keys(dialog, "100\n");
        TDataSet &rows = *dialog.findChild<TGridList *>()->DataSet();
        EXPECT_TRUE(rows.Locate("GUID", settled));
        EXPECT_EQ(rows["Rozlicz"]->AsDecimal(), D("100"));
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Press(dialog, "Anuluj");
    });
    EXPECT_FALSE(DRozlicz->SettleDocument(payment));
}

TEST_F(Settling, WhatAColleagueHasSettledFromTheOtherEndIsDone)
{
    const QString invoice = Invoice(100, "WIELBUD"), payment = BankPayment(123, "WIELBUD");
    Person.Expect([&](QDialog &dialog) {
        ASSERT_TRUE(dialog.findChild<TGridList *>()->DataSet()->Locate("GUID", invoice));
        TTestUser::Key(dialog, Qt::Key_Space);
        Settle(invoice, {{payment, 123}});
        Person.Expect([](QDialog &told) {
            EXPECT_TRUE(TTestUser::Sees(told, "To samo rozliczono"));
            TTestUser::Press(told, "OK");
        });
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(DRozlicz->SettleDocument(payment));
    ExpectDocument(payment, "CRozliczone=-123 nierozliczony=0");
}

TEST_F(Settling, ATickIsGivenUpOnlyInWords)
{
    const QString invoice = Invoice(100, "WIELBUD"), payment = BankPayment(123, "WIELBUD");
    Person.Expect([&](QDialog &dialog) {
        ASSERT_TRUE(dialog.findChild<TGridList *>()->DataSet()->Locate("GUID", invoice));
        TTestUser::Key(dialog, Qt::Key_Space);
        Person.Expect([](QDialog &question) {
            EXPECT_TRUE(TTestUser::Sees(question, "Czy chcesz zachować dokonane zmiany"));
            TTestUser::Key(question, Qt::Key_Return);
        });
        TTestUser::Key(dialog, Qt::Key_Escape); // Enter behind Escape loses nothing
    });
    EXPECT_TRUE(DRozlicz->SettleDocument(payment));
    ExpectDocument(invoice, "nierozliczony=0");
}

TEST_F(Settling, AnAmountIsTypedAndConfirmedByEnter)
{
    const QString old = Invoice(50, "WIELBUD"), invoice = Invoice(100, "WIELBUD"),
                  payment = BankPayment(150, "WIELBUD");
    Person.Expect([&](QDialog &dialog) {
        ASSERT_TRUE(dialog.findChild<TGridList *>()->DataSet()->Locate("GUID", invoice));
        TTestUser::Key(dialog, Qt::Key_Space);
        TTestUser::Type(dialog, "90");
        for (int presses = 0; dialog.isVisible() && presses < 30; ++presses)
            TTestUser::Key(dialog, Qt::Key_Return);
    });
    EXPECT_TRUE(DRozlicz->SettleDocument(payment));
    ExpectDocument(invoice, "CRozliczone=90");
    ExpectDocument(old, "CRozliczone=0");

    const QString another = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE symbol = 'MOSTBUD'");
    for (const auto &[field, value] : {std::pair<const char *, QVariant>{"zaplacono", 80}, {"KontrGUID", another}}) {
        TINgPoCOMKasaBank changed(DKasaBank->OpenRaport({dgBank, 1}));
        ASSERT_TRUE(changed.ActivateByState(omEdit, payment));
        changed.Set(field, value);
        try {
            changed.ApplyChanges();
            ADD_FAILURE() << "it is settled";
        } catch (const EError &refusal) {
            EXPECT_EQ(refusal.Field, field);
        }
    }
}

TEST_F(Settling, WhatWasTypedTooHighIsLoweredOnceItSettlesLess)
{
    const QString invoice = Invoice(100), payment = BankPayment(123);
    Settle(payment, {{invoice, 123}});
    TTestCard::With([&] { TPlaces::Place(siBank)->ModifyItem(payment, omEdit); },
                    [&](TEData &card) {
                        TTestCard::Enter(card, "zaplacono", "80");
                        Person.Expect([&](QDialog &dialog) {
                            EXPECT_TRUE(TTestUser::Sees(dialog, "Wybrano za dużo o 43,00"));
                            TDataSet &rows = *dialog.findChild<TGridList *>()->DataSet();
                            ASSERT_TRUE(rows.Locate("GUID", invoice));
                            rows.Edit();
                            rows["Rozlicz"]->SetValue(80);
                            rows.Post();
                            TTestUser::Press(dialog, "OK");
                        });
                        TTestUser::Key(card, Qt::Key_F8);
                        card.close();
                    });
    ExpectDocument(payment, "CKwota=80 CRozliczone=-80 nierozliczony=0");
    ExpectDocument(invoice, "CRozliczone=80 nierozliczony=1");
}

TEST_F(Settling, APaymentOfNobodyIsNotSavedToBeSettled)
{
    TINgPoCOMKasaBank payment(DKasaBank->OpenRaport({dgBank, 1}));
    ASSERT_TRUE(payment.NewPayment(true, {}, QDate::currentDate()));
    TTestCard::With([&] { TEKasaBank(payment).OpenRecord(payment); },
                    [&](TEData &card) {
                        TTestCard::Enter(card, "zaplacono", "5");
                        Person.Expect([](QDialog &message) {
                            EXPECT_TRUE(TTestUser::Sees(message, "wybierz kontrahenta"));
                            TTestUser::Press(message, "OK");
                        });
                        TTestUser::Key(card, Qt::Key_F8);
                        EXPECT_TRUE(payment.IsNew());
                        TTestCard::Enter(card, "KontrGUID", "HALMET");
                        TTestCard::Save(card);
                    });
    ExpectDocument(payment.GetHeaderGUID(), "zaplacono=5");
}

TEST_F(Settling, WhereNothingIsOpenTheAmountsGoNowhere)
{
    const QString payment = BankPayment(123);
    TTestCard::With([&] { TPlaces::Place(siBank)->ModifyItem(payment, omEdit); },
                    [&](TEData &card) {
                        Person.Expect([](QDialog &dialog) {
                            dialog.findChild<TGridList *>()->DataSet()->Close();
                            TTestUser::Press(dialog, "OK");
                        });
                        TTestUser::Key(card, Qt::Key_F8);
                        TTestUser::Type(card, "700,07");
                        TTestCard::SaveBehindLost(Person, card);
                    });
    ExpectDocument(payment, "CKwota=123");
}

TEST_F(Settling, EnterLeavesAnInvoiceAsItIsTheFirstOneToo)
{
    const QString invoices[]{Invoice(100, "WIELBUD"), Invoice(200, "WIELBUD"), Invoice(300, "WIELBUD")};
    Person.Expect([&](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Home, Qt::ControlModifier);
        for (const char *const amount : {"", "20", "", "30"}) {
            TTestUser::Type(dialog, amount);
            TTestUser::Key(dialog, Qt::Key_Return);
        }
        TDataSet &rows = *dialog.findChild<TGridList *>()->DataSet();
        for (const auto &[row, amount] : {std::pair(0, 0), {1, 20}, {2, 0}, {3, 30}})
            EXPECT_EQ(rows.ValueAt(row, rows["Rozlicz"]).value<TDecimal>(), amount) << row;
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
        TTestUser::Press(dialog, "Anuluj");
    });
    EXPECT_FALSE(DRozlicz->SettleDocument(BankPayment(369, "WIELBUD")));
}

TEST_F(Settling, ANumberLeadsToItsInvoice)
{
    const QString old = Invoice(50, "WIELBUD"), invoice = Invoice(100, "WIELBUD"),
                  payment = BankPayment(123, "WIELBUD");
    const QString number = SqlWork->GetStringValue({"SELECT nrdokfin FROM opng WHERE GUID = ?", invoice});
    Person.Expect([&](QDialog &dialog) {
        TTestUser::Type(dialog, number);
        TTestUser::Key(dialog, Qt::Key_Return);
        for (int presses = 0; dialog.isVisible() && presses < 30; ++presses)
            TTestUser::Key(dialog, Qt::Key_Return);
    });
    EXPECT_TRUE(DRozlicz->SettleDocument(payment));
    ExpectDocument(invoice, "CRozliczone=123");
    ExpectDocument(old, "CRozliczone=0");
}

TEST_F(Settling, FiguresAndSpaceTickTheInvoicesOfTheseNumbers)
{
    const QString old = Invoice(50, "WIELBUD"), first = Invoice(100, "WIELBUD"), second = Invoice(200, "WIELBUD"),
                  third = Invoice(100, "WIELBUD"), payment = BankPayment(400, "WIELBUD");
    const auto number = [](const char *text, const QString &invoice) {
        SqlWork->ExecSQL({"UPDATE opng SET nrdokfin = ? WHERE GUID = ?", text, invoice});
    };
    number("FV/00071/2026", old);
    number("FV/00228/2026", first);
    number("FV/00229/2026", third);
    number("12/01/27", second);
    Person.Expect([&](QDialog &dialog) {
        for (const char *const typed : {"228", "FV/00229", "12/01"}) {
            TTestUser::Type(dialog, typed);
            TTestUser::Key(dialog, Qt::Key_Space);
        }
        QTest::qWait(900);
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(DRozlicz->SettleDocument(payment));
    ExpectDocument(old, "CRozliczone=0");
    ExpectDocument(first, "CRozliczone=123");
    ExpectDocument(third, "CRozliczone=123");
    ExpectDocument(second, "CRozliczone=154");
}

TEST_F(Settling, AnInvoiceIsFoundByItsNumberAsCustomersWriteIt)
{
    const QString old = Invoice(50, "WIELBUD"), invoice = Invoice(100, "WIELBUD");
    SqlWork->ExecSQL({"UPDATE opng SET nrdokfin = IF(GUID = ?, 'FV/00055/2027', 'FV/00155/2027') WHERE GUID IN (?, ?)",
                      invoice, invoice, old});
    for (const char *const typed : {"55/2027", "FV 55", "FV/55/27", "fv55"}) {
        const QString payment = BankPayment(10, "WIELBUD");
        Person.Expect([&](QDialog &dialog) {
            for (const char *sign = typed; *sign; ++sign)
                *sign == ' ' ? TTestUser::Key(dialog, Qt::Key_Space) : TTestUser::Type(dialog, QString(QChar(*sign)));
            TTestUser::Key(dialog, Qt::Key_Space);
            TTestUser::Press(dialog, "OK");
        });
        EXPECT_TRUE(DRozlicz->SettleDocument(payment)) << typed;
    }
    ExpectDocument(invoice, "CRozliczone=40");
    ExpectDocument(old, "CRozliczone=0");
}

TEST_F(Settling, FiguresAtOnceAreTheNumberOfAnInvoiceAndNoAmount)
{
    const QString old = Invoice(50, "WIELBUD"), invoice = Invoice(100, "WIELBUD"),
                  payment = BankPayment(400, "WIELBUD");
    SqlWork->ExecSQL({"UPDATE opng SET nrdokfin = IF(GUID = ?, 'FV/00356/2027', 'FV/00256/2027') WHERE GUID IN (?, ?)",
                      invoice, invoice, old});
    Person.Expect([&](QDialog &dialog) {
        TTestClerk::Keys(dialog, "356\n999\n");
        TTestUser::Key(dialog, Qt::Key_N, Qt::ControlModifier);
        TTestClerk::Keys(dialog, "256\n"); // the amount of his next payment
        TTestUser::Key(dialog, Qt::Key_Escape);
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(DRozlicz->SettleDocument(payment));
    ExpectDocument(invoice, "CRozliczone=123");
    ExpectDocument(old, "CRozliczone=0");
}

TEST_F(Settling, WhatWasChosenCountsWhereATitleHidesIt)
{
    const QString invoices[]{Invoice(100, "WIELBUD"), Invoice(200, "WIELBUD")}, payment = BankPayment(369, "WIELBUD");
    Person.Expect([&](QDialog &dialog) {
        auto &list = *dialog.findChild<TGridList *>();
        TDataSet &rows = *list.DataSet();
        for (const QString &invoice : invoices) {
            list.HeaderFilter().Clear();
            ASSERT_TRUE(rows.Locate("GUID", invoice));
            list.HeaderFilter().Apply(*rows["GUID"], {QVariantList{invoice}, {}});
            rows.Edit();
            rows["Rozlicz"]->SetValue(rows["Otwarte"]->Value());
            rows.Post();
        }
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(DRozlicz->SettleDocument(payment));
    for (const QString &document : {invoices[0], invoices[1], payment})
        ExpectDocument(document, "nierozliczony=0");
}

TEST_F(Settling, AContractorIsMeasuredByWhatHisPayerOwes)
{
    const QString customer = Contractor("HALMET"), invoice = Invoice(100);
    SqlWork->ExecSQL({"UPDATE opng SET dataplatnosci = CURRENT_DATE - INTERVAL 40 DAY WHERE GUID = ?", invoice});
    const auto open =
        SqlWork->OpenQuery({"CALL kelt_rozrach_tools('SELECT_NIEROZLICZONE_DOC', ?, '', '', '', '')", customer});
    EXPECT_EQ(open->Lookup("GUID", invoice, "Dni").toInt(), 40);
    EXPECT_EQ(open->Lookup("GUID", invoice, "CPozostalo").value<TDecimal>(), 123);
    const auto summary =
        SqlWork->OpenQuery({"CALL kelt_rozrach_tools('SELECT_SHORT_INFO', ?, '', '', '', '')", customer});
    EXPECT_EQ(summary->Lookup("r_info", "Największe opóźnienie", "r_Value").toString(), "40 dni");
    const QString limits =
        SqlWork->GetStringValue({"CALL kelt_rozrach_tools('KONTRAH_LIMITY_INFO', ?, 'Uwaga', '', '', '')", customer});
    EXPECT_TRUE(limits.startsWith("Uwaga\n") && limits.contains("Limit kredytu: ")) << qPrintable(limits);
    const QString branch = Contractor("SPORTHAL"); // HALMET pays for him now
    SqlWork->ExecSQL({"UPDATE kontrah SET platnikGUID = ? WHERE GUID = ?", customer, branch});
    EXPECT_TRUE(SqlWork->OpenQuery({"CALL kelt_rozrach_tools('SELECT_NIEROZLICZONE_DOC', ?, '', '', '', '')", branch})
                    ->Lookup("GUID", invoice, "Dni")
                    .isValid())
        << "the sum above the list counts them too";
    EXPECT_EQ(SqlWork->GetStringValue("SELECT GetNRBbyIDN('1050123', 45, FALSE)"), "91105012300000000000000045");
}

TEST_F(Settling, EachDocumentHasItsOwnRateAndTheLastPaymentTakesTheRemainder)
{
    const QString invoice = Invoice(10, "STAHLWALD", {.Kind = dkDostawaUE, .Currency = 978, .Rate = D("4.3333")});
    ExpectDocument(invoice, "CKwotaWal=10 CKwota=43.33");
    TINgPoCOMKasaBank payment(DKasaBank->OpenRaport({dgBank, 2}));
    const auto pay = [&](const char *amount, const char *rate) {
        ASSERT_TRUE(payment.NewPayment(true, Contractor("STAHLWALD"), QDate::currentDate()));
        payment.Set("kurs", D(rate));
        payment.Set("zaplacono", D(amount));
        payment.Settles = {{invoice, D(amount)}};
        ASSERT_TRUE(payment.ApplyChanges());
    };
    pay("3.33", "4.5");
    ExpectDocument(invoice, "CRozliczone=14.43 CRozliczoneWal=3.33 nierozliczony=1");
    ExpectDocument(payment.GetHeaderGUID(), "CKwota=14.99 CRozliczone=-14.99 nierozliczony=0");
    pay("3.33", "4");
    pay("3.34", "4");
    ExpectDocument(invoice, "CRozliczone=43.33 CRozliczoneWal=10 nierozliczony=0");
}

TEST_F(Settling, APaymentOfAnotherDayHasThatDaysRateAlsoWhenItIsSettled)
{
    const QString invoice = Invoice(10, "STAHLWALD", {.Kind = dkDostawaUE, .Currency = 978, .Rate = D("4.3333")});
    const QDate today = QDate::currentDate();
    TINgPoCOMKasaBank payment(DKasaBank->OpenRaport({dgBank, 2}));
    ASSERT_TRUE(payment.NewPayment(true, Contractor("STAHLWALD"), today));
    payment.Set("zaplacono", 10);
    payment.Settles = {{invoice, 10}};
    ASSERT_TRUE(payment.ApplyChanges());
    SqlWork->ExecSQL("UPDATE kursy SET kurs = 5 WHERE idnwaluty = 978");
    payment.Set("datawystaw", today.addDays(1));
    ASSERT_TRUE(payment.ApplyChanges());
    ExpectDocument(payment.GetHeaderGUID(), "kurs=5 CKwota=50 CRozliczone=-50 nierozliczony=0");
    ExpectDocument(invoice, "CRozliczone=43.33 nierozliczony=0");
}

TEST_F(Settling, AnAdvancePaysThePurchaseAndIsOwedToItsHolder)
{
    // Papers of the last days of a month come when it is closed.
    const QDate open = OPNGInfo.DataZabrOper(), bought = QDate::currentDate().addDays(-1);
    const QScopeGuard reopen([&] { OPNGInfo.DataZabrOper.Set(open); });
    const auto holder = [&](QVariant &key) { return key = Contractor("WIELBUD"), true; };
    ASSERT_TRUE(Sale.NewDocument({.Kind = dkZakupPozostaly, .KontrGUID = Contractor("HALMET"), .Date = bought}));
    Sale.GetDocObject().VatTable.OfferAllRates(true);
    Sale.GetDocObject().VatTable.GetDataSet()->Edit();
    Sale.GetDocObject().VatTable["Brutto"]->SetValue(246);
    ASSERT_TRUE(Sale.GetDocObject().ApplyChanges());
    const QString purchase = Sale.GetDocObject().GetHeaderGUID(), sale = Invoice(10);
    Sale.GetDocObject().CloseAll();
    const auto refused = [&](const QString &document, const QString &why) {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, why)) << qPrintable(why);
            TTestUser::Press(dialog, "OK");
        });
        EXPECT_FALSE(TDRozrachunki::SettleAdvance(document, holder));
    };
    refused(sale, "Funkcja jest dostępna tylko dla dokumentów ZP i ZT");
    QTimer holders;
    holders.callOnTimeout([&] {
        if (auto *const list = qobject_cast<TFDBChild *>(QApplication::activeModalWidget())) {
            holders.stop();
            TTestUser::Press(*list, "Wybierz"); // whoever comes first in it
        }
    });
    holders.start(20);
    ExpectTold(Person, "nie ma nierozliczonej zaliczki", "Nie");
    EXPECT_FALSE(DBPlacesRozrachunki()->SettleAdvance(purchase));
    OPNGInfo.DataZabrOper.Set(bought);
    ASSERT_TRUE(TDRozrachunki::SettleAdvance(purchase, holder));
    ExpectDocument(purchase, "nierozliczony=0 Is_RO=1");
    EXPECT_EQ(SqlWork->GetFloatValue({"SELECT CPozostalo FROM v_rozrachunki WHERE rodzaj = 44 AND platnikGUID = ?",
                                      Contractor("WIELBUD")}),
              D("-246"));
    refused(purchase, "Rozliczenie dla zaliczkobiorcy już zostało stworzone.");

    // It was somebody else's.
    const auto owed = [] {
        return SqlWork->GetStringValue(
            "SELECT GUID FROM v_rozrachunki WHERE rodzaj = 44 AND deleted = 0 AND CPozostalo = -246");
    };
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
    ASSERT_TRUE(TDRozrachunki::DeleteRO(owed()));
    EXPECT_EQ(owed(), "");
    ExpectDocument(purchase, "nierozliczony=2 Is_RO=0");
    for (const int currency : {978, 0}) { // in another one it settles nothing
        SqlWork->ExecSQL({"UPDATE opng SET Waluta_rozliczen = ? WHERE GUID = ?", currency, purchase});
        EXPECT_THROW(TDRozrachunki::SettleAdvance(purchase,
                                                  [&](QVariant &key) {
                                                      EXPECT_TRUE(TDRozrachunki::SettleAdvance(purchase, holder));
                                                      return holder(key);
                                                  }),
                     EError);
        EXPECT_EQ(SqlWork->GetIntegerValue(
                      "SELECT COUNT(*) FROM v_rozrachunki WHERE rodzaj = 44 AND deleted = 0 AND CPozostalo = -246"),
                  1);
        if (currency != 0) {
            Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
            ASSERT_TRUE(TDRozrachunki::DeleteRO(owed()));
        }
    }
}

TEST_F(Settling, AClaimInAnotherCurrencyIsOwedInIt)
{
    constexpr int receivable = 43, euro = 978;
    TINgPoCOMRozrachunki claim;
    claim.NewDoc = {.Kind = receivable, .KontrGUID = Contractor("HALMET"), .Currency = euro, .Rate = D("4.2")};
    ASSERT_TRUE(claim.ActivateByState(omNew));
    claim.Set("brutto", 400);
    ASSERT_TRUE(claim.ApplyChanges());
    ExpectDocument(claim.GetHeaderGUID(), "CKwotaWal=400 CKwota=1680 nierozliczony=2");
}

TEST_F(Settling, ItsCurrencyMayBeChosenFirst)
{
    TINgPoCOMRozrachunki claim;
    claim.NewDoc = {.Kind = 43};
    ASSERT_TRUE(claim.ActivateByState(omNew));
    TTestCard::With([&] { TERozrachunki(claim).OpenRecord(claim); },
                    [&](TEData &card) {
                        const TTestClerk::Next<TFDBChild> currencies([](TFDBChild &list) {
                            EXPECT_TRUE(list.Shell()->LocateKey(978));
                            TTestUser::Press(list, "Wybierz");
                        });
                        TTestUser::Key(card, Qt::Key_F7);
                        TTestCard::Enter(card, "brutto", "400");
                        TTestCard::Enter(card, "kurs", "4,2");
                        TTestCard::Enter(card, "KontrGUID", "HALMET");
                        TTestCard::Save(card);
                    });
    ExpectDocument(claim.GetHeaderGUID(), "CKwotaWal=400 CKwota=1680");
}

TEST_F(Settling, WhatWasOpenOnADayIsSeenAfterItWasPaid)
{
    const QDate today = QDate::currentDate();
    const QString invoice = Invoice(100);
    SqlWork->ExecSQL({"UPDATE opng SET datawystaw = ? WHERE GUID = ?", today.addDays(-5), invoice});
    Settle(BankPayment(100), {{invoice, 100}});
    TShellRozrachunki list;
    for (const auto &[day, shown] : {std::pair(-6, ""), {-1, "CRozliczone=0 CPozostalo=123"}, {0, "CPozostalo=23"}}) {
        SCOPED_TRACE(day);
        list.ShowDay(today.addDays(day));
        ASSERT_EQ(list.GetDataSet()->Locate("GUID", invoice), *shown != 0);
        if (*shown)
            ExpectValues(*list.GetDataSet(), shown);
    }
    SqlWork->ExecSQL({"UPDATE opng SET datawystaw = ? WHERE GUID = ?", today.addDays(1), invoice});
    list.ShowDay(today);
    EXPECT_FALSE(list.GetDataSet()->Locate("GUID", invoice)) << "of tomorrow";
    list.ShowDay({});
    EXPECT_TRUE(list.GetDataSet()->Locate("GUID", invoice));
}

TEST_F(Settling, WhoMayNotKnowCostsSeesNothingOfPurchases)
{
    const auto purchases = [] {
        return SqlWork->GetIntegerValue("SELECT COUNT(*) FROM opng O WHERE O.grupaoper IN (1, 4) AND " +
                                        VisibleSettlements("O"));
    };
    const QString supplier = SqlWork->GetStringValue(
        "SELECT platnikGUID FROM v_rozrachunki WHERE rodzaj = 5 AND nierozliczony <> 0 AND deleted = 0 LIMIT 1");
    const auto openOfSupplier = [&] {
        return SqlWork
            ->OpenClientDataSet({"CALL kelt_rozrach_tools('SELECT_NIEROZLICZONE_DOC', ?, ?, '', '', '')", supplier,
                                 "R.rodzaj = 5 AND " + VisibleSettlements("R")})
            ->RecordCount();
    };
    EXPECT_GT(purchases(), 0);
    EXPECT_GT(openOfSupplier(), 0);
    TTestServer::Instance().Administer(
        {"REPLACE INTO uprawnienia (osobaguid, miejsce, poziom) VALUES (?, 'GlobWidocznoscCenZakupu', 0)",
         User->GetUserGUID()});
    DVerolan->RefreshModel();
    EXPECT_EQ(purchases(), 0);
    EXPECT_EQ(openOfSupplier(), 0);
}

TEST_F(Settling, EntriesOfTheBookkeepingBecomeDocumentsOnce)
{
    for (const auto &[debit, amount, repayments, kind] : {std::tuple(true, 5, false, 43),
                                                          {true, 5, true, 56},
                                                          {true, -5, false, 48},
                                                          {true, -5, true, 89},
                                                          {false, 5, false, 44},
                                                          {false, 5, true, 55},
                                                          {false, -100, false, 49},
                                                          {false, -100, true, 88}})
        EXPECT_EQ(KindOfEntry(debit, amount, repayments), kind);

    const int year = QDate::currentDate().year();
    SqlWork->ExecSQL(
        {"INSERT INTO plankont (guid, symbol, symbol_fmt, Rok, obcyGUID) VALUES ('PK', '*|201|TEST', '201-TEST', ?, ?)",
         year, Contractor("HALMET")});
    SqlWork->ExecSQL(
        {"INSERT INTO zapisy (guid, konto, rok, idnoper, kwota, stronawn, numer_dok, data_dowodu, data_oper) VALUES "
         "('ZAPIS-1', '*|201|TEST', ?, 'DEKRET', 50, 1, 'PK 1', CURRENT_DATE, CURRENT_DATE), "
         "('ZAPIS-2', '*|401', ?, 'DEKRET', 50, 0, 'PK 1', CURRENT_DATE, CURRENT_DATE)",
         year, year});
    EXPECT_TRUE(TDRozrachunki::HasSettlementEntries("DEKRET"));
    for (const char *const told :
         {"Zakończenie przenoszenia 1 rekordów. Zostało powtórzonych 0", "Zostało powtórzonych 1"}) {
        Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
        TDRozrachunki::GenerateEntriesRO("DEKRET", false, false);
        EXPECT_TRUE(ProgressWizard().Log().last().contains(told)) << qPrintable(ProgressWizard().Log().last());
    }
    ExpectDocument("ZAPIS-1", "rodzaj=43 brutto=50 CKwota=50 CWN=1 zaksiegowana=1 nierozliczony=2");

    // What the customer had paid goes back to him, and he owes it again.
    SqlWork->ExecSQL("UPDATE zapisy SET guid = 'ZAPIS-3', idnoper = 'STORNO', stronawn = 0, kwota = -20 "
                     "WHERE guid = 'ZAPIS-1'");
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
    TDRozrachunki::GenerateEntriesRO("STORNO", false, true);
    EXPECT_EQ(SqlWork->GetFloatValue("SELECT CPozostalo FROM v_rozrachunki WHERE GUID = 'ZAPIS-3'"), 20);
}

TEST_F(Settling, ARepaymentTypedWithAMinusIsRefused)
{
    TINgPoCOMRozrachunki repayment;
    repayment.NewDoc = {.Kind = 55, .KontrGUID = Contractor("HALMET")};
    ASSERT_TRUE(repayment.ActivateByState(omNew));
    repayment.Interactive = true;
    repayment.Set("zaplacono", -1000);
    EXPECT_THROW(repayment.ApplyChanges(), EError);
    repayment.Set("zaplacono", 1000);
    EXPECT_TRUE(repayment.ApplyChanges());
}

/// The list tells that it is there; nobody is asked to pay it.
TEST_F(Settling, ADraftClaimsNothing)
{
    const QString customer = Contractor("HALMET"), draft = Invoice(1000, "HALMET", {.Temporary = 1}),
                  sold = Invoice(50);
    const auto owed = [&] { return GetContractorCreditState(customer).OpenCredit; };
    const auto letter = [&] {
        const auto rows = SqlWork->OpenQuery({"CALL fr_kelt_rozrach('OTWARTE', ?, '', '', '', '', '')", sold});
        TDecimal sum;
        for (; !rows->Eof(); rows->Next())
            sum += (*rows)["kwota"]->AsDecimal();
        return sum;
    };
    TShellRozrachunki list;
    list.Context = customer;
    list.Reopen();
    ASSERT_TRUE(list.LocateKey(draft));
    ExpectValues(*list.GetDataSet(), "Tymczasowa=1 CKwota=1230 CPozostalo=0");
    EXPECT_EQ(list["SUMCKwota"]->AsDecimal(), list["SUMCRozliczone"]->AsDecimal() + list["SUMCPozostalo"]->AsDecimal());
    const TDecimal before = owed(), asked = letter();
    SqlWork->ExecSQL({"UPDATE opng SET Tymczasowa = 0 WHERE GUID = ?", draft});
    EXPECT_EQ(owed(), before + 1230);
    EXPECT_EQ(letter(), asked + 1230);

    SqlWork->ExecSQL({"UPDATE opng SET Tymczasowa = 1 WHERE GUID = ?", draft});
    Person.Expect([](QDialog &dialog) {
        TTestUser::Press(dialog, "Od najstarszych");
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(DRozlicz->SettleDocument(BankPayment(1000000, "HALMET"))) << "more than all that he owes";
    ExpectDocument(sold, "nierozliczony=0");
    ExpectDocument(draft, "CRozliczone=0 nierozliczony=2");
    EXPECT_THROW(DKasaBank->CreatePayment({draft}, dgCash, QDate::currentDate()), EError);
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "dopiero wtedy"));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_FALSE(DRozlicz->SettleDocument(draft));
}

} // namespace
