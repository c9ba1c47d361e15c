#include "documents/sources/C_InvoiceSource.h"
#include "documents/values/C_PositionValues.h"

#include <QCheckBox>

#include "../stock/TTestStock.h"
#include "documents/buffer/D_OpngE.h"
#include "documents/corrections/C_CorrectionSource.h"
#include "documents/guards/C_CreditLimits.h"
#include "documents/values/C_RowChanges.h"
#include "framework/lists/TFDBChild.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "support/TTestCard.h"
#include "support/TTestTable.h"

namespace {

class InvoiceSource : public TTestStock
{
protected:
    QString Deliver(int quantity, int warehouse = 1)
    {
        Save({dkWZ, 2, warehouse, 0, quantity});
        return Doc.GetHeaderGUID();
    }
    static bool Begin(TDSprzedaz &module, const QStringList &documents)
    {
        TInvoiceSource source(documents);
        return module.NewDocument(source.Start(), &source);
    }
    static void ExpectDocument(const QString &guid, const QString &values)
    {
        ExpectValues(*SqlWork->OpenQuery({"SELECT * FROM opng WHERE GUID = ?", guid}), values);
    }
};

TEST_F(InvoiceSource, CollectsDeliveryNotesAndMovesOnlyWhatIsChanged)
{
    Buy(9, 20, 40);
    const QString first = Deliver(3), second = Deliver(2), third = Deliver(4);
    // A part of the first came back before it was invoiced.
    {
        TCorrectionSource correction(first);
        ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
        Doc.Changes()->Set("ilosc", 2);
        Doc.Changes()->Post();
        ASSERT_TRUE(Doc.ApplyChanges());
    }
    ASSERT_TRUE(Begin(Module, {first, second}));
    ASSERT_TRUE(Doc.ApplyChanges());
    const QString invoice = Doc.GetHeaderGUID();
    ExpectDocument(invoice, "netto=400 vat=92 ilepoz=3 FVRUdoWZ=1 ewidenc=160");
    ExpectStock(1, "ilosc=12 wartosc=480");

    Doc.Positions.AttachDocuments({third});
    Doc.Positions.DetachDocuments({second});
    ASSERT_TRUE(Doc.GetPoDataSet()->Locate("idnoper", third));
    Doc.Positions.Set("ilosc", 5);
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectDocument(invoice, "netto=700 ewidenc=280");
    ExpectDocument(third, "netto=500 ewidenc=200");
    ExpectDocument(second, "netto=200 netto_bez_zaliczki=200");
    ExpectStock(1, "ilosc=11");
    ExpectBooksInOrder();

    const auto sales =
        SqlWork->OpenQuery({"CALL ad_t_tools('select_sprzedaz_wg_towarow', ?, -1, '', '', '', '', '', '', '')", Goods});
    EXPECT_EQ((*sales)["IleDocAll_Opis"]->AsString(), "1") << "a return is no correction of the invoice";
    ExpectValues(*sales, "WartNetSprzed=800 WartNetSprzed_ZW=-100 WartNetSprzed_Final=700");

    // The paper is corrected as one, whatever its goods came with.
    EXPECT_FALSE(HasCorrectedPositions(invoice)) << "what came back before stands on it";
    TCorrectionSource correction(invoice);
    ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
    EXPECT_EQ(Doc.Changes()->GetDataSet()->RecordCount(), 2);
    ExpectValues(*Doc.Changes()->GetDataSet(), "ilosc=2 wartnet=200");
    Doc.Changes()->Set("ilosc", 0);
    Doc.Changes()->Post();
    ASSERT_TRUE(Doc.ApplyChanges());
    EXPECT_TRUE(HasCorrectedPositions(invoice));
    ExpectDocument(Doc.GetHeaderGUID(), "netto=-200");
    SqlWork->ExecSQL({"CALL fr_kelt_korekta(?)", Doc.GetHeaderGUID()});
    EXPECT_EQ(SqlWork->GetStringValue("SELECT IFNULL(MAX(DotychczasoweKorekty), '') FROM t_print_korekta"), "")
        << "the return corrected the note";
    ExpectStock(1, "ilosc=13");
    EXPECT_THROW(TInvoiceSource({third}).Start(), EError);
    EXPECT_THROW(TCorrectionSource(third).Start(), EError);
    ExpectBooksInOrder();
}

/// Only a correction of the invoice itself stands on its prices.
TEST_F(InvoiceSource, WhatCameBackOfADeliveryTakesThePriceOfItsInvoice)
{
    const QString other = NewGoods("T" + NewGUIDString().mid(1, 8));
    ASSERT_TRUE(Module.NewDocument({.Kind = dkPZ, .KontrGUID = Contractor("HALMET"), .TargetWarehouse = 1}));
    Module.AddPosition(Goods, 10, 5);
    Module.AddPosition(other, 1, 8);
    ASSERT_TRUE(Doc.ApplyChanges());
    const QString delivery = Doc.GetHeaderGUID();
    TCorrectionSource back(delivery);
    ASSERT_TRUE(Module.NewDocument(back.Start(), &back));
    ASSERT_TRUE(Doc.Changes()->Locate("idntowr", Goods));
    Doc.Changes()->Set("ilosc", 7);
    Doc.Changes()->Post();
    ASSERT_TRUE(Doc.ApplyChanges());

    const auto price = [&](const QString &goods, const TDecimal &net) {
        ASSERT_TRUE(Doc.GetPoDataSet()->Locate("idntowr;guidkorpo", QVariantList{goods, ""}));
        Doc.Positions.Set("cenanet", QVariant::fromValue(net));
        Doc.Positions.PostIfEditing();
    };
    TInvoiceSource source({delivery});
    ASSERT_TRUE(Module.NewDocument(source.Start(), &source));
    price(Goods, 6);
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectDocument(Doc.GetHeaderGUID(), "netto=50");
    ExpectStock(1, "ilosc=7 wartosc=42");
    price(Goods, 4);
    price(other, 9);
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectDocument(Doc.GetHeaderGUID(), "netto=37");
    ExpectStock(1, "ilosc=7 wartosc=28");

    const QString invoice = Doc.GetHeaderGUID();
    TCorrectionSource correction(invoice);
    ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
    ASSERT_TRUE(Doc.Changes()->Locate("idntowr", Goods));
    Doc.Changes()->Set("ilosc", 6);
    Doc.Changes()->Post();
    ASSERT_TRUE(Doc.ApplyChanges());
    ASSERT_TRUE(Module.OpenDocument(invoice));
    price(Goods, 5);
    ExpectTold(Person, "są skorygowane");
    EXPECT_FALSE(Doc.ApplyChanges());
    ExpectStock(1, "ilosc=6 wartosc=24");

    // The supplier takes 1 off the price of the six: none of this earns anything.
    TCorrectionSource cheaper(invoice);
    ASSERT_TRUE(Module.NewDocument(cheaper.Start(), &cheaper));
    ASSERT_TRUE(Doc.Changes()->Locate("idntowr", Goods));
    Doc.Changes()->Set("cenanet", 3);
    Doc.Changes()->Post();
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectDocument(Doc.GetHeaderGUID(), "netto=-6");
    ExpectStock(1, "ilosc=6 wartosc=18");
    EXPECT_EQ(SqlWork->GetFloatValue({"SELECT SUM(ABS(zysk)) FROM v_obroty WHERE idntowr = ?", Goods}), 0);
    EXPECT_EQ(SqlWork->GetFloatValue({"SELECT _Last_Purchase_Price(?, ~0 >> 1)", Goods}), 3);
    ExpectBooksInOrder();
}

TEST_F(InvoiceSource, CarriageAndDutyOfADeliveryRaiseItsStockAndNotTheInvoiceForIt)
{
    const struct
    {
        const char *Supplier;
        int Currency, Rate, Invoice;
        const char *Paper, *Stock, *Dearer, *Returned, *Left;
    } cases[]{{"HALMET", 0, 1, dkFakturaZakupu, "netto=50 vat=11.50 CKwota=61.50", "wartosc=100", "wartosc=110",
               "netto=-30 vat=-6.90 CKwota=-36.90", "ilosc=5 wartosc=55"},
              {"STAHLWALD", 978, 4, dkImport, "netto=200 vat=0 CKwota=200", "wartosc=250", "wartosc=290",
               "netto=-120 vat=0 CKwota=-120", "ilosc=5 wartosc=145"}};
    for (const auto &row : cases) {
        SCOPED_TRACE(row.Supplier);
        const QString goods = NewGoods(QString("CLO-") + row.Supplier);
        const auto expectStock = [&](const char *values) {
            ExpectValues(*SqlWork->OpenQuery({"SELECT * FROM TowrPo WHERE idntowr = ?", goods}), values);
        };
        ASSERT_TRUE(Module.NewDocument({.Kind = dkPZ,
                                        .KontrGUID = Contractor(row.Supplier),
                                        .Currency = row.Currency,
                                        .Rate = row.Rate,
                                        .TargetWarehouse = 1}));
        Module.AddPosition(goods, 10, 5);
        Doc.Set("koszt_nabycia", 20);
        Doc.Set("wartclo", 30);
        ASSERT_TRUE(Doc.ApplyChanges());
        ExpectValues(*Doc.GetDataSet(), QString(row.Paper).section(' ', 0, 0)); // nor the note itself
        TInvoiceSource source({Doc.GetHeaderGUID()});
        ASSERT_TRUE(Module.NewDocument(source.Start(row.Invoice), &source));
        ExpectValues(*Doc.GetDataSet(), QString(row.Paper).section(' ', 0, 1));
        Doc.Set("koszt_nabycia", 10);
        ExpectTold(Person, "wpisz na dokumencie PZ");
        EXPECT_FALSE(Doc.ApplyChanges()) << "it would never reach the stock";
        Doc.Set("koszt_nabycia", 0);
        ASSERT_TRUE(Doc.ApplyChanges());
        ExpectDocument(Doc.GetHeaderGUID(), row.Paper);
        expectStock(row.Stock);
        Doc.Positions.Set("cenanet", 6);
        ASSERT_TRUE(Doc.ApplyChanges());
        expectStock(row.Dearer);
        TCorrectionSource correction(Doc.GetHeaderGUID());
        ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
        Doc.Changes()->Set("ilosc", 5);
        Doc.Changes()->Post();
        ASSERT_TRUE(Doc.ApplyChanges());
        ExpectDocument(Doc.GetHeaderGUID(), row.Returned);
        expectStock(row.Left); // each of them at what it cost before
    }
    ExpectBooksInOrder();
}

/// Two warehouses with the goods at other prices. The invoice stands in the first.
TEST_F(InvoiceSource, GoodsComeBackToTheWarehouseThatTheyLeft)
{
    Buy(9, 20, 40);
    Save({dkFakturaZakupu, 9, 0, 2, 20, 50});
    const QString first = Deliver(3), second = Deliver(4, 2);
    ASSERT_TRUE(Begin(Module, {first, second}));
    ASSERT_TRUE(Doc.ApplyChanges());
    const QString invoice = Doc.GetHeaderGUID(),
                  fromSecond = SqlWork->GetStringValue({"SELECT GUID FROM oppo WHERE idnoper = ?", second});

    TCorrectionSource source(invoice);
    ASSERT_TRUE(Module.NewDocument(source.Start(), &source));
    ASSERT_TRUE(Doc.Changes()->LocateKey(fromSecond));
    Doc.Changes()->Set("ilosc", 3);
    Doc.Changes()->Post();
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectStock(1, "ilosc=17 wartosc=680");
    ExpectStock(2, "ilosc=17 wartosc=850");

    TCorrectionSource again(invoice);
    TDOpngE buffer;
    ASSERT_TRUE(buffer.NewDocument(again.Start(), &again));
    ASSERT_TRUE(buffer.Corrections.GetDataSet()->Locate("GUID_orig", fromSecond));
    buffer.Corrections.Set("j_ilosc", 1);
    buffer.Corrections.Post();
    ASSERT_TRUE(buffer.ApplyChanges());
    buffer.Close();
    ExpectStock(1, "ilosc=17 wartosc=680");
    ExpectStock(2, "ilosc=19 wartosc=950");

    // Who is asked may take them to another one.
    TCorrectionSource elsewhere(invoice);
    TNgTransact start = elsewhere.Start();
    start.TargetWarehouse = 3;
    ASSERT_TRUE(Module.NewDocument(start, &elsewhere));
    ASSERT_TRUE(Doc.Changes()->LocateKey(fromSecond));
    Doc.Changes()->Set("ilosc", 0);
    Doc.Changes()->Post();
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectStock(3, "ilosc=1 wartosc=50");

    // That of the invoice is another one for what left the second.
    for (const bool inBuffer : {false, true}) {
        ASSERT_TRUE(Begin(Module, {Deliver(1), Deliver(2, 2)}));
        ASSERT_TRUE(Doc.ApplyChanges());
        TCorrectionSource own(Doc.GetHeaderGUID());
        if (inBuffer) {
            ASSERT_TRUE(buffer.NewDocument(own.Start(), &own));
            buffer.Header.SetWarehouse(false, 1);
            ASSERT_TRUE(buffer.Corrections.Locate("b_ilosc", 2));
            buffer.Corrections.Set("j_ilosc", 0);
            buffer.Corrections.Post();
            ASSERT_TRUE(buffer.ApplyChanges());
        } else {
            ASSERT_TRUE(Module.NewDocument(own.Start(), &own));
            Doc.SetWarehouse(false, 1);
            ASSERT_TRUE(Doc.Changes()->Locate("ilosc", 2));
            Doc.Changes()->Set("ilosc", 0);
            Doc.Changes()->Post();
            ASSERT_TRUE(Doc.ApplyChanges());
        }
        ExpectStock(1, inBuffer ? "ilosc=19 wartosc=800" : "ilosc=18 wartosc=740");
    }
    buffer.Close();
    ExpectBooksInOrder();
}

/// 3 sold, 1 of them came back: by a correction of the note, whose other goods nobody touched, or on a typed "-WZ".
TEST_F(InvoiceSource, WhatCameBackIsTakenOff)
{
    Buy(9, 20, 40);
    const QString other = NewGoods("RESZTA");
    SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", other});
    TTestStock::Begin({dkWZ, 2, 1, 0, 3});
    Module.AddPosition(other, 1, 50);
    ASSERT_TRUE(Doc.ApplyChanges());
    const QString note = Doc.GetHeaderGUID();
    {
        TCorrectionSource correction(note);
        ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
        ASSERT_TRUE(Doc.Changes()->GetDataSet()->Locate("idntowr", Goods));
        Doc.Changes()->Set("ilosc", 2);
        Doc.Changes()->Post();
        ASSERT_TRUE(Doc.ApplyChanges());
    }
    const QString second = Deliver(3);
    Save({dkMinusWZ, 2, 0, 1, 1});
    const QString back = Doc.GetHeaderGUID();
    ExpectDocument(back, "netto=-100");
    TDOpngE buffer;
    ASSERT_TRUE(buffer.NewDocument({.Kind = dkMinusWZ, .KontrGUID = Contractor("WIELBUD"), .TargetWarehouse = 1}));
    buffer.AddPosition(Goods, 1, 100);
    ASSERT_TRUE(buffer.ApplyChanges());
    const QString backToo = buffer.Header.KeyValueAsString();
    buffer.Close();
    ExpectStock(1, "ilosc=17");

    TInvoiceSource returns({back});
    ASSERT_TRUE(Module.NewDocument(returns.Start(dkFaktura), &returns));
    ExpectTold(Person, "Zwroty na tej fakturze są warte więcej niż dostawy");
    EXPECT_FALSE(Doc.ApplyChanges());
    ASSERT_TRUE(Begin(Module, {note, second, back, backToo}));
    EXPECT_EQ(Doc["datasprzed"]->AsDate(), QDate::currentDate().addDays(-2)) << "what came back today was sold then";
    ASSERT_TRUE(Doc.Positions.GetDataSet()->Locate("idnoper", back));
    Doc.Positions.Set("ilosc", 1); // whoever types over a return means what came back
    Doc.Positions.Post();
    EXPECT_EQ(Doc.Positions["ilosc"]->AsDecimal(), -1);
    ASSERT_TRUE(Doc.Positions.GetDataSet()->Locate("idnoper", second));
    Doc.Positions.Set("ilosc", -2);
    EXPECT_THROW(Doc.Positions.Post(), EError);
    Doc.Positions.CancelIfEditing();
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectDocument(Doc.GetHeaderGUID(), "netto=350 vat=80.50");
    EXPECT_EQ(SqlWork->GetIntegerValue(
                  {"SELECT COUNT(*) FROM oppo WHERE idnWZ = '' AND idntowr = ? AND rodzaj IN (10, 16)", Goods}),
              0);
    EXPECT_TRUE(SqlWork->GetFloatValue(
                    {"SELECT SUM(wartnet) FROM v_sprzedaz_pozycje WHERE idnoperfin = ?", Doc.GetHeaderGUID()}) == 350);
    const QString invoice = Doc.GetHeaderGUID();
    EXPECT_THROW(TInvoiceSource({Deliver(1), second}).Start(), EError);

    ASSERT_TRUE(Module.OpenDocument(invoice));
    Doc.Positions.DetachDocuments({note, second});
    ExpectTold(Person, "Zwroty na tej fakturze są warte więcej niż dostawy");
    EXPECT_FALSE(Doc.ApplyChanges());

    // 2 and 3 were delivered, but 2 came back on notes of their own.
    TCorrectionSource correction(invoice);
    ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
    const auto leave = [&](const QString &delivery, int quantity) {
        ASSERT_TRUE(Doc.Changes()->LocateKey(
            SqlWork->GetStringValue({"SELECT GUID FROM oppo WHERE idnoper = ? AND idntowr = ?", delivery, Goods})));
        Doc.Changes()->Set("ilosc", quantity);
        Doc.Changes()->Post();
    };
    leave(note, 0);
    leave(second, 0);
    ExpectTold(Person, "Korygowana wartość ilości została przekroczona");
    EXPECT_FALSE(Doc.ApplyChanges());
    leave(second, 2);
    EXPECT_TRUE(Doc.ApplyChanges());
    ExpectBooksInOrder();
}

TEST_F(InvoiceSource, OfReturnsAloneIsACorrection)
{
    Buy(9, 20, 40);
    Save({dkFaktura, 2, 1, 0, 3});
    const QString sold = Doc.GetHeaderGUID();
    Save({dkZwrot, 1, 0, 1, 1});
    const QString back = Doc.GetHeaderGUID();
    ExpectStock(1, "ilosc=18");
    const auto refuse = [&](int left, const QString &text) {
        TCorrectionSource correction(sold);
        ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
        Doc.Changes()->Set("ilosc", left);
        Doc.Changes()->Post();
        Doc.Interactive = true;
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, text));
            TTestUser::Key(dialog, Qt::Key_Return);
        });
        EXPECT_FALSE(Doc.ApplyChanges());
        Doc.Interactive = false;
    };
    refuse(2, "Ten towar klient już zwrócił");
    ASSERT_TRUE(Begin(Module, {back}));
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectDocument(Doc.GetHeaderGUID(), "rodzaj=105 netto=-100 CKwota=-123");
    ExpectStock(1, "ilosc=18");
    refuse(0, "więcej, niż kupił: " + SqlWork->GetStringValue({"SELECT symbol FROM TowrNg WHERE GUID = ?", Goods}) +
                  ", kupił 3, oddał już 1.");
    ExpectBooksInOrder();
}

TEST_F(InvoiceSource, KeepsAReturnWhoseNoteIsNotOnIt)
{
    Buy(9, 20, 40);
    TCorrectionSource correction(Deliver(3));
    ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
    Doc.Changes()->Set("ilosc", 2);
    Doc.Changes()->Post();
    ASSERT_TRUE(Doc.ApplyChanges());
    ASSERT_TRUE(Begin(Module, {Doc.GetHeaderGUID()}));
    Person.Expect([](QDialog &notes) { TTestUser::Press(notes, "OK"); });
    EXPECT_FALSE(ChooseWarehouseDocuments(Doc));
}

TEST_F(InvoiceSource, ARateThatWasCorrectedOnTheNoteHolds)
{
    Buy(9, 20, 40);
    const QString note = Deliver(2);
    {
        TCorrectionSource correction(note);
        ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
        Doc.Changes()->Set("IdnVat", int(iv8));
        Doc.Changes()->Post();
        ASSERT_TRUE(Doc.ApplyChanges());
    }
    ASSERT_TRUE(Begin(Module, {note}));
    EXPECT_EQ(Doc["vat"]->AsDecimal(), 16);
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectDocument(Doc.GetHeaderGUID(), "netto=200 vat=16 brutto=216");
}

TEST_F(InvoiceSource, GoodsCountInTheLimitWhenTheyLeaveAndNotWhenTheyAreInvoiced)
{
    Buy(9, 20, 40);
    const QString customer = Contractor("WIELBUD");
    const TDecimal before = GetContractorCreditState(customer).OpenCredit;
    const QString note = Deliver(6);
    EXPECT_EQ(GetContractorCreditState(customer).OpenCredit - before, 738);

    const QVariant limit = SqlWork->GetValue({"SELECT kredyt FROM kontrah WHERE GUID = ?", customer});
    const auto allow = [&](const QVariant &amount) {
        SqlWork->ExecSQL({"UPDATE kontrah SET kredyt = ? WHERE GUID = ?", amount, customer});
    };
    ASSERT_TRUE(Begin(Module, {note}));
    allow(1);
    Doc.Interactive = true;
    ExpectTold(Person, "przekracza limit");
    EXPECT_TRUE(Doc.ApplyChanges());
    EXPECT_EQ(GetContractorCreditState(customer).OpenCredit - before, 738);
    // More goods leave with it, or with its correction.
    const QString invoice = Doc.GetHeaderGUID();
    const auto expectRefusal = [&] {
        ExpectTold(Person, "nie może być wystawiony");
        EXPECT_FALSE(Doc.ApplyChanges());
    };
    Doc.Positions.Set("ilosc", 7);
    ExpectTold(Person, "6 → 7", "Tak"); // on the note
    expectRefusal();
    Doc.Interactive = false;
    TCorrectionSource correction(invoice);
    ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
    Doc.Changes()->Set("ilosc", 8);
    Doc.Changes()->Post();
    Doc.Set("data_vat", SqlWork->GetValue({"SELECT data_vat FROM opng WHERE GUID = ?", invoice})); // no other month
    Doc.Interactive = true;
    expectRefusal();
    Doc.Interactive = false;
    allow(limit);
}

TEST_F(InvoiceSource, AProvisionalOneClaimsNothingSoTheGoodsStillCount)
{
    Buy(9, 20, 40);
    const QString customer = Contractor("WIELBUD"), note = Deliver(6);
    const TDecimal delivered = GetContractorCreditState(customer).OpenCredit;
    ASSERT_TRUE(Begin(Module, {note}));
    for (const int provisional : {1, 0}) {
        Doc.Set("Tymczasowa", provisional);
        ASSERT_TRUE(Doc.ApplyChanges());
        EXPECT_EQ(GetContractorCreditState(customer).OpenCredit, delivered);
    }
}

TEST_F(InvoiceSource, IsProvisionalWhenThatWasTickedBesideItsKind)
{
    Buy(9, 20, 40);
    const QString note = Deliver(6);
    Person.Expect([this](QDialog &kinds) {
        kinds.findChild<QCheckBox *>()->click();
        Person.Expect([](QDialog &notes) { TTestUser::Press(notes, "OK"); }); // as many steps without others, too
        TTestUser::Press(kinds, "Zakończ");
    });
    QTimer warehouse;
    warehouse.callOnTimeout([] {
        if (auto *const list = qobject_cast<TFDBChild *>(QApplication::activeModalWidget()))
            TTestUser::Key(*list, Qt::Key_Return);
    });
    warehouse.start(50);
    TTestCard::With([&] { InvoiceWarehouseDocuments({note}); },
                    [&](TEData &card) {
                        EXPECT_EQ((*card.Shell())["Tymczasowa"]->AsInteger(), 1);
                        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
                        card.close();
                    });
}

TEST_F(InvoiceSource, WhatComesBackOfGoodsThatAreNeverInvoicedLowersNoDebt)
{
    Buy(9, 20, 40);
    const QString customer = Contractor("WIELBUD");
    const TDecimal before = GetContractorCreditState(customer).OpenCredit;
    const QString note = Deliver(6);
    SqlWork->ExecSQL({"UPDATE oppo SET idnWZ = 'niefakturowana' WHERE idnoper = ?", note});
    TCorrectionSource correction(note);
    ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
    Doc.Changes()->Set("ilosc", 4);
    Doc.Changes()->Post();
    ASSERT_TRUE(Doc.ApplyChanges());
    EXPECT_EQ(GetContractorCreditState(customer).OpenCredit, before);
    TCorrectionSource again(note);
    TDOpngE buffer;
    ASSERT_TRUE(buffer.NewDocument(again.Start(), &again));
    buffer.Corrections.Set("j_ilosc", 3);
    buffer.Corrections.Post();
    ASSERT_TRUE(buffer.ApplyChanges());
    buffer.Close();
    EXPECT_EQ(GetContractorCreditState(customer).OpenCredit, before);
    ExpectBooksInOrder();
}

TEST_F(InvoiceSource, CountsForItsEvent)
{
    Buy(9, 20, 40);
    const QVariant event = SqlWork->GetValue("SELECT MAX(GUID) FROM v_crm_live WHERE Rodzaj = 11");
    const auto sold = [&] {
        return SqlWork->GetFloatValue({"CALL crm_budowy('SUM', ?, '', '', '', '', '', '')", event});
    };
    const TDecimal before = sold();
    ASSERT_TRUE(Begin(Module, {Deliver(3)}));
    Doc.Set("zlecenieGUID", event);
    ASSERT_TRUE(Doc.ApplyChanges());
    EXPECT_EQ(sold() - before, 300);

    // The note names the event and its invoice none. What is corrected away was not sold for it.
    TTestStock::Begin({dkWZ, 2, 1, 0, 10});
    Doc.Set("zlecenieGUID", event);
    ASSERT_TRUE(Doc.ApplyChanges());
    ASSERT_TRUE(Begin(Module, {Doc.GetHeaderGUID()}));
    ASSERT_TRUE(Doc.ApplyChanges());
    EXPECT_EQ(sold() - before, 1300);
    const QString invoice = Doc.GetHeaderGUID();
    for (const int left : {4, 0}) {
        TCorrectionSource correction(invoice);
        ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
        Doc.Changes()->Set("ilosc", left);
        Doc.Changes()->Post();
        ASSERT_TRUE(Doc.ApplyChanges());
        EXPECT_EQ(sold() - before, 300 + 100 * left);
    }

    const auto cost = [&] {
        return (*SqlWork->OpenQuery({"CALL crm_budowy('SUM', ?, '', '', '', '', '', '')", event}))["kosztrzeczywisty"]
            ->AsDecimal();
    };
    const TDecimal costBefore = cost();
    TTestStock::Begin({dkRW, 2, 1, 0, 5});
    Doc.Set("zlecenieGUID", event);
    ASSERT_TRUE(Doc.ApplyChanges());
    EXPECT_EQ(cost() - costBefore, 200);
    TCorrectionSource back(Doc.GetHeaderGUID());
    ASSERT_TRUE(Module.NewDocument(back.Start(), &back));
    Doc.Changes()->Set("ilosc", 3);
    Doc.Changes()->Post();
    ASSERT_TRUE(Doc.ApplyChanges());
    EXPECT_EQ(cost() - costBefore, 120);
}

TEST_F(InvoiceSource, AForeignSupplierChargesNoVat)
{
    Save({dkPZ, 3, 0, 1, 4, 10});
    TInvoiceSource source({Doc.GetHeaderGUID()});
    TNgTransact start = source.Start();
    start.Kind = dkNabycieUE;
    ASSERT_TRUE(Module.NewDocument(start, &source));
    Doc.Set("nrdokfin", "VG-1");
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectDocument(Doc.GetHeaderGUID(), "netto=40 vat=0 brutto=40");
    ExpectBooksInOrder();
}

/// As one click beside the day of issue makes it.
TEST_F(InvoiceSource, TellsWhenTheTaxOfItsGoodsWouldComeAMonthLate)
{
    Buy(45, 20, 40);
    Save({dkWZ, 35, 1, 0, 3});
    ASSERT_TRUE(Begin(Module, {Doc.GetHeaderGUID()}));
    for (const char *const day : {"datasprzed", "datawplywu", "data_vat"})
        Doc.Set(day, QDate::currentDate());
    Doc.Interactive = true;
    ExpectTold(Person, "podatek trafi do późniejszego miesiąca", "Nie");
    EXPECT_THROW(Doc.ApplyChanges(), EAbort);
}

TEST_F(InvoiceSource, AsksAboutVatThatItsNotesDoNotDeduct)
{
    Save({dkPZ, 0, 0, 1, 4, 10, {{"odliczenieVAT", 1}}});
    ASSERT_TRUE(Begin(Module, {Doc.GetHeaderGUID()}));
    Doc.Set("nrdokfin", "F 1");
    Doc.Interactive = true;
    ExpectTold(Person, "Według pozycji odliczeniu nie podlega 4,60 VAT", "Nie");
    EXPECT_FALSE(Doc.ApplyChanges());
    Doc.Interactive = false;
    Doc.Set("vat_bez_odliczenia_pojazd", TDecimal::FromUnits(46, 1));
    ASSERT_TRUE(Doc.ApplyChanges());
    EXPECT_EQ(SqlWork->GetFloatValue({"SELECT _Vat_Left_By_Positions(?, FALSE)", Doc.GetHeaderGUID()}),
              TDecimal::FromUnits(46, 1));
}

TEST_F(InvoiceSource, ACorrectionTakesBackOnlyVatThatWasDeducted)
{
    TTestStock::Begin({dkFakturaZakupu, 0, 0, 1, 4, 10});
    Doc.Set("vat_bez_odliczenia_paliwo", 3);
    ASSERT_TRUE(Doc.ApplyChanges());
    TCorrectionSource correction(Doc.GetHeaderGUID());
    ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
    Doc.Changes()->Set("ilosc", 2);
    Doc.Changes()->Post();
    Doc.Set("nrdokfin", "F 1");
    Doc.Interactive = true;
    ExpectTold(Person, "przypada na niego -1,50", "Nie");
    EXPECT_FALSE(Doc.ApplyChanges());
    Doc.Set("vat_bez_odliczenia_paliwo", TDecimal::FromUnits(-15, 1));
    EXPECT_TRUE(Doc.ApplyChanges());
    Doc.Interactive = false;
}

TEST_F(InvoiceSource, MovesNothingInAClosedMonth)
{
    Buy(9, 20, 40);
    const QString note = Deliver(3);
    Save({dkPZ, 3, 0, 1, 4, 10});
    const QString delivery = Doc.GetHeaderGUID();
    const QDate open = OPNGInfo.DataZabrOper();
    const QScopeGuard reopen([&] { OPNGInfo.DataZabrOper.Set(open); });
    OPNGInfo.DataZabrOper.Set(QDate::currentDate().addDays(-1));
    const auto expectRefusal = [&] {
        ExpectTold(Person, "Nie można edytować dokumentów o dacie wpływu");
        EXPECT_FALSE(Doc.ApplyChanges());
    };
    ASSERT_TRUE(Begin(Module, {note}));
    Doc.Positions.Set("ilosc", 1);
    expectRefusal();
    Doc.Positions.Set("ilosc", 3);
    Doc.Positions.Set("cenanet", 90);
    EXPECT_TRUE(Doc.ApplyChanges());
    // What was bought is worth what it was on that day.
    ASSERT_TRUE(Begin(Module, {delivery}));
    Doc.Positions.Set("cenanet", 12);
    expectRefusal();
    Doc.Positions.Set("cenanet", 10);
    EXPECT_TRUE(Doc.ApplyChanges());
}

/// 100 for 4 EUR each, whose rate was another one on the day of the invoice.
TEST_F(InvoiceSource, TheRateFollowsItsDayButNotIntoAClosedMonth)
{
    const QDate today = QDate::currentDate(), before = today.addDays(-14);
    SqlWork->ExecSQL({"UPDATE kursy SET kurs = IF(data < ?, 4, 4.25) WHERE idnwaluty = 978", before});
    ASSERT_TRUE(Module.NewDocument({.Kind = dkPZ,
                                    .KontrGUID = Contractor("STAHLWALD"),
                                    .Currency = 978,
                                    .TargetWarehouse = 1,
                                    .Date = today.addDays(-3)}));
    Module.AddPosition(Goods, 100, 4);
    ASSERT_TRUE(Doc.ApplyChanges());
    const QString delivery = Doc.GetHeaderGUID();
    ExpectStock(1, "ilosc=100 wartosc=1700");

    TInvoiceSource source({delivery});
    ASSERT_TRUE(Module.NewDocument(source.Start(dkNabycieUE), &source));
    Doc.Set("nrdokfin", "VG-2");
    ExpectValues(*Doc.GetDataSet(), "kurs=4.25 netto=1700");
    Doc.Set("datawystaw", before);
    ExpectValues(*Doc.GetDataSet(), "kurs=4 kurs_rozliczen=4 nettoWal=400 netto=1600");
    {
        const QDate open = OPNGInfo.DataZabrOper();
        const QScopeGuard reopen([&] { OPNGInfo.DataZabrOper.Set(open); });
        OPNGInfo.DataZabrOper.Set(today.addDays(-1));
        ExpectTold(Person, "100 po 4,00 po kursie 4,25, na fakturze 4,00: różnica -100,00 PLN\nFakturę zapisuje się");
        EXPECT_FALSE(Doc.ApplyChanges());
        // As it says there.
        Doc.Set("kurs", TDecimal::FromUnits(425, 2));
        PutValue(*Doc.VatTable.GetDataSet(), "Netto", 1600);
        ASSERT_TRUE(Doc.ApplyChanges());
        ExpectDocument(Doc.GetHeaderGUID(), "netto=1600 nettoWal=400 vat=0 CKwotaWal=400");
        ExpectStock(1, "wartosc=1700");
    }
    ExpectBooksInOrder();
}

TEST_F(InvoiceSource, LeavesAClosedNoteAsItIsAndACancelledOneOut)
{
    Buy(9, 20, 40);
    const QString note = Deliver(3);
    const auto setStatus = [&](int status) {
        SqlWork->ExecSQL({"UPDATE opng SET status = ? WHERE GUID = ?", status, note});
    };
    setStatus(4);
    EXPECT_THROW(TInvoiceSource({note}).Start(), EError);
    setStatus(3);
    ASSERT_TRUE(Begin(Module, {note}));
    Doc.Positions.Set("ilosc", 1);
    ExpectTold(Person, "ma status, który nie pozwala");
    EXPECT_FALSE(Doc.ApplyChanges());
    Doc.Positions.Set("ilosc", 3);
    EXPECT_TRUE(Doc.ApplyChanges());
}

TEST_F(InvoiceSource, ANoteThatGetsNoneStaysOpen)
{
    Buy(9, 20, 40);
    const QString note = Deliver(3);
    SqlWork->ExecSQL({"UPDATE oppo SET idnWZ = 'niefakturowana' WHERE idnoper = ?", note});
    ASSERT_TRUE(Module.OpenDocument(note));
    Doc.Positions.Set("ilosc", 2);
    EXPECT_TRUE(Doc.ApplyChanges());
    ExpectStock(1, "ilosc=18");
}

TEST_F(InvoiceSource, OfAnExporterCarriesNoVat)
{
    Buy(9, 20, 40);
    TInvoiceSource source({Deliver(3)});
    ASSERT_TRUE(Module.NewDocument(source.Start(dkFakturaEksportowa), &source));
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectDocument(Doc.GetHeaderGUID(), "netto=300 vat=0 brutto=300");
    ExpectBooksInOrder();
}

TEST_F(InvoiceSource, GivesADeliveryNoteToOnlyOneInvoice)
{
    Buy(9, 5, 40);
    const QString note = Deliver(3);
    TDSprzedaz other;
    ASSERT_TRUE(Begin(Module, {note}) && Begin(other, {note}));
    const QDate delivered = QDate::currentDate().addDays(-2);
    for (const char *const day : {"datasprzed", "data_vat"})
        EXPECT_EQ(Doc[day]->AsDate(), delivered);
    const QString customer = Doc["KontrGUID"]->AsString();
    Doc.Set("KontrGUID", Contractor("HALMET"));
    EXPECT_THROW(Doc.ApplyChanges(), EError) << "somebody else's goods";
    Doc.Set("KontrGUID", customer);
    ASSERT_TRUE(Doc.ApplyChanges());
    try {
        other.GetDocObject().ApplyChanges();
        ADD_FAILURE();
    } catch (const EError &error) {
        EXPECT_TRUE(error.Message().contains(Doc["nrdokfin"]->AsString())) << qPrintable(error.Message());
    }
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT idnWZ FROM oppo WHERE idnoper = ?", note}), Doc.GetHeaderGUID());
    ExpectBooksInOrder();
}

/// 4 for 27.44 and VAT of 6.31. What is left of it after each return rounds to 3.16 and 1.58.
TEST_F(InvoiceSource, LeavesTheVatOfReturnsAsItWas)
{
    Buy(9, 20, 40);
    TTestStock::Begin({dkWZ, 2, 1, 0, 4});
    Doc.Positions.Set("cenanet", TDecimal::FromUnits(686, 2));
    Doc.Positions.Post();
    ASSERT_TRUE(Doc.ApplyChanges());
    QStringList documents{Doc.GetHeaderGUID()};
    for (const int left : {2, 1}) {
        TCorrectionSource correction(documents[0]);
        ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
        Doc.Changes()->Set("ilosc", left);
        Doc.Changes()->Post();
        ASSERT_TRUE(Doc.ApplyChanges());
        documents += Doc.GetHeaderGUID();
    }
    ASSERT_TRUE(Begin(Module, {documents[0]}));
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectDocument(documents[1], "netto=-13.72 vat=-3.15");
    ExpectDocument(documents[2], "netto=-6.86 vat=-1.58");
    ExpectBooksInOrder();
}

TEST_F(InvoiceSource, HearsOfWhatCameBackMeanwhile)
{
    Buy(9, 5, 40);
    const QString note = Deliver(3);
    TDSprzedaz other;
    ASSERT_TRUE(Begin(other, {note}));
    TCorrectionSource correction(note);
    ASSERT_TRUE(Module.NewDocument(correction.Start(), &correction));
    Doc.Changes()->Set("ilosc", 2);
    Doc.Changes()->Post();
    ASSERT_TRUE(Doc.ApplyChanges());
    EXPECT_THROW(other.GetDocObject().ApplyChanges(), std::exception);
}

TEST_F(InvoiceSource, CarriageIsAddedToTheDeliveredGoods)
{
    Buy(9, 5, 40);
    const QString note = Deliver(3), carriage = NewGoods("TRANSPORT");
    SqlWork->ExecSQL({"UPDATE TowrNg SET usluga = 1 WHERE GUID = ?", carriage});
    ASSERT_TRUE(Begin(Module, {note}));
    Module.AddPosition(carriage, 1, 50);
    EXPECT_THROW(Module.AddPosition(Goods, 1, 100), EError);
    Doc.Positions.CancelIfEditing();
    ASSERT_TRUE(Doc.ApplyChanges());
    const QString invoice = Doc.GetHeaderGUID();
    ExpectDocument(invoice, "netto=350 ilepoz=2 ewidenc=120");
    ExpectDocument(note, "netto=300 ewidenc=120");
    ExpectStock(1, "ilosc=2");
    ExpectBooksInOrder();

    ASSERT_TRUE(Module.OpenDocument(invoice));
    EXPECT_EQ(Doc.GetPoDataSet()->RecordCount(), 2);
    EXPECT_EQ(Doc.Positions.AttachedDocuments(), QStringList{note});
    ASSERT_TRUE(Doc.GetPoDataSet()->Locate("idntowr", carriage));
    Doc.Positions.Set("cenanet", 80);
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectDocument(invoice, "netto=380");
    ExpectDocument(note, "netto=300");
    Doc.Positions.DetachDocuments({note});
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectDocument(invoice, "netto=80 ilepoz=1");
    ExpectBooksInOrder();
}

TEST_F(InvoiceSource, AValueTypedOnTheNoteFollowsItsPriceWhenLessIsInvoiced)
{
    Save({dkPZ, 3, 0, 1, 4, 10});
    const QString note = Doc.GetHeaderGUID();
    SqlWork->ExecSQL({"UPDATE oppo SET Rodzaj_Przeliczenia = ? WHERE idnoper = ?", int(rmNetValue), note});
    ASSERT_TRUE(Begin(Module, {note}));
    Doc.Positions.Set("ilosc", 3);
    ExpectValues(*Doc.GetPoDataSet(), "cenanet=10 wartnet=30");
}

TEST_F(InvoiceSource, ASuppliersInvoiceBringsItsPriceToTheGoods)
{
    Save({dkPZ, 3, 0, 1, 4, 10});
    ASSERT_TRUE(Begin(Module, {Doc.GetHeaderGUID()}));
    EXPECT_EQ(Doc.Kind().Kind, dkFakturaZakupu);
    Doc.Positions.Set("cenanet", 12);
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectStock(1, "ilosc=4 wartosc=48");
    ExpectBooksInOrder();
}

} // namespace
