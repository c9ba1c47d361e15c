#include "../stock/TTestStock.h"
#include "TTestBuffer.h"
#include "documents/buffer/E_OppoE.h"
#include "documents/positions/E_AsortymentZDostaw.h"
#include "framework/grids/TGridList.h"
#include "support/TTestClerk.h"
#include "support/TTestKeys.h"
#include "support/TTestTable.h"

namespace {

/// What goods bring to a position that is typed into the buffer.
class BufferedGoods : public TTestBuffer
{
protected:
    static void Card(const QString &goods, const char *field, const QVariant &value)
    {
        SqlWork->ExecSQL("UPDATE TowrNg SET " + TSqlText::Name(field) + TSqlText(" = ? WHERE GUID = ?", value, goods));
    }
    static void SetListPrice(const QString &goods, const TDecimal &price)
    {
        SqlWork->ExecSQL({"INSERT INTO cennik (guid, idntowr, klasa, cena) SELECT UUID(), ?, idn, ? FROM klasycen",
                          goods, QVariant::fromValue(price)});
    }
};

TEST_F(BufferedGoods, ReturnablePackagingIsFree)
{
    const QString goods = Bought("TOW-PALETA", 9), pallet = Bought("PALETA", 9);
    Card(pallet, "opakowanie_zwrotne", 1);
    SetListPrice(pallet, 30);
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    sale.AddPosition(goods, 2, 100);
    sale.AddPosition(pallet, 2);
    ExpectValues(*sale.Positions.GetDataSet(), "cenanet=0 wartbrt=0");
    sale.AddPosition(pallet, 2, 20); // whatever is typed
    sale.Header.RefreshAll();
    ExpectValues(*sale.Header.GetDataSet(), "netto=200 brutto=246");
    ASSERT_TRUE(sale.ApplyChanges());
    sale.Close();
}

TEST_F(BufferedGoods, AreCountedInTheirAuxiliaryUnitToo)
{
    const QString paint = NewGoods("FARBA");
    SqlWork->ExecSQL({"UPDATE TowrNg SET jednostka_pom = 2, przelicznik_l = 3 WHERE GUID = ?", paint}); // litres a can
    TDOpngE purchase;
    ASSERT_TRUE(Begin(purchase, dkPZ, 0, 1));
    purchase.AddPosition(paint, 7, 100);
    ExpectValues(*purchase.Positions.GetDataSet(), "IloscJednPom=21");
    const TTestClerk::Next<TEOppoE> typing([](TEOppoE &window) {
        TGridList &rows = TTestClerk::GridOf(window);
        rows.DataSet()->FieldByName("IloscJednPom")->SetVisible(true);
        rows.FocusFieldColumn("IloscJednPom");
        TTestClerk::Keys(window, "30\n");
        TTestCard::Save(window);
    });
    ShowOppoE(purchase, {});
    purchase.Positions.ReopenKeepGuid();
    ExpectValues(*purchase.Positions.GetDataSet(), "ilosc=10 IloscJednPom=30");
    purchase.Close();
}

/// Nothing brings it back.
TEST_F(BufferedGoods, OneIsAskedAboutAPositionThatIsDeleted)
{
    TDOpngE purchase;
    ASSERT_TRUE(Begin(purchase, dkPZ, 0, 1));
    for (const char *const symbol : {"USUN-1", "USUN-2"})
        purchase.AddPosition(NewGoods(symbol), 7, 100);
    purchase.Positions.First();
    const TTestClerk::Next<TEOppoE> typing([&](TEOppoE &window) {
        for (const char *const answer : {"&Nie", "&Tak"}) {
            Person.Expect([answer](QDialog &question) {
                EXPECT_TRUE(TTestUser::Sees(question, "Czy chcesz usunąć pozycję 1?"));
                TTestUser::Press(question, answer);
            });
            TTestUser::Key(window, Qt::Key_Delete, Qt::ControlModifier);
            EXPECT_EQ(purchase.Positions.GetDataSet()->RecordCount(), answer == QByteArray("&Nie") ? 2 : 1);
        }
        TTestCard::Save(window);
    });
    ShowOppoE(purchase, {});
    purchase.Close();
}

TEST_F(BufferedGoods, EachDeliveryIsSoldAtTheAgreedPrice)
{
    const QString goods = Bought("DOSTAWY", 4);
    TDOpngE purchase, sale;
    ASSERT_TRUE(Begin(purchase, dkFakturaZakupu, 0, 1));
    purchase.AddPosition(goods, 8, 5);
    ASSERT_TRUE(purchase.ApplyChanges());
    purchase.Close();
    SetListPrice(goods, 226);
    ASSERT_TRUE(Begin(sale));
    sale.AddPosition(goods, 10, 99);
    sale.Positions.Set("rabat", 10);
    sale.Positions.Post();
    Person.Expect([](QDialog &wizard) {
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Key(wizard, Qt::Key_T, Qt::ControlModifier | Qt::ShiftModifier);
        TTestUser::Press(wizard, "Zakończ");
    });
    ASSERT_TRUE(ShowDeliveriesWizard(*sale.Header.GetDataSet(), *sale.Positions.GetDataSet()));
    ASSERT_EQ(sale.Positions.GetDataSet()->RecordCount(), 2);
    for (sale.Positions.First(); !sale.Positions.Eof(); sale.Positions.Next())
        ExpectValues(*sale.Positions.GetDataSet(), "cenanet=99 rabat=10");
    sale.Header.RefreshAll();
    ExpectValues(*sale.Header.GetDataSet(), "netto=891");
    sale.Close();
}

TEST_F(BufferedGoods, AreTypedOnBehindThoseThatStand)
{
    const QString standing = NewGoods("STOI");
    NewGoods("NASTEPNY");
    TDOpngE purchase;
    ASSERT_TRUE(Begin(purchase, dkFakturaZakupu, 0, 1));
    purchase.AddPosition(standing, 2, 100);
    const TTestClerk::Next<TEOppoE> typing([this](TEOppoE &window) {
        TTestClerk::Keys(window, "NASTEPNY\n3\n50\n"); // at once
        Person.Expect([](QDialog &refusal) { TTestUser::Press(refusal, "OK"); });
        TTestClerk::Keys(window, "170\n");
        TTestClerk::Keys(window, "17\n");
        TTestCard::Save(window);
    });
    ShowOppoE(purchase, {});
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(CONCAT_WS(' ', towrsymb, ROUND(ilosc), ROUND(cenanet), "
                                       "ROUND(rabat)) ORDER BY LP SEPARATOR ', ') FROM oppo_e WHERE idnoper = ?",
                                       purchase.Header.KeyValue()}),
              "STOI 2 100 0, NASTEPNY 3 50 17");
    purchase.Close();
}

TEST_F(BufferedGoods, TakeEveryKeyThatIsTyped)
{
    const QString packed = NewGoods("W-PACZKACH"), agreed = NewGoods("UMOWIONY");
    Card(packed, "ilewopakowaniu", 25);
    SqlWork->ExecSQL({"INSERT INTO oferty (GUID, idntowr, kontrGUID, cena, warunek, dataoferty) "
                      "VALUES ('K', ?, ?, 80, 'cała paleta', CURRENT_DATE)",
                      agreed, Contractor("WIELBUD")});
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    const TTestClerk::Next<TEOppoE> typing([this](TEOppoE &window) {
        TTestClerk::Keys(window, "W-PACZKACH\n60");
        Person.Expect([](QDialog &inAuxUnit) { TTestUser::Key(inAuxUnit, Qt::Key_Escape); });
        TTestUser::Key(window, Qt::Key_Down, Qt::AltModifier);
        TTestClerk::Keys(window, "\n99");    // the packages follow from the quantity
        TTestUser::Key(window, Qt::Key_F11); // a price looked up gives way to the next one
        TTestClerk::Keys(window, "12,5\n0\n");
        TTestClerk::Keys(window, "UMOWIONY\n100\n");
        ExpectTold(Person, "cała paleta", "Tak"); // asked when nothing more is typed into the row
        TTestClerk::Keys(window, "\n\n");
        TGridList &rows = TTestClerk::GridOf(window);
        ASSERT_TRUE(rows.DataSet()->Locate("towrsymb", "UMOWIONY"));
        rows.FocusFieldColumn("CenaNetWalzRab");
        Person.Expect([](QDialog &discount) { TTestClerk::Keys(discount, "6\n"); });
        TTestClerk::Keys(window, "7");
        TTestCard::Save(window);
    });
    ShowOppoE(sale, {});
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(CONCAT_WS(' ', towrsymb, ROUND(ilosc), ROUND(cenanet, 1), "
                                       "ROUND(rabat)) ORDER BY LP SEPARATOR ', ') FROM oppo_e WHERE idnoper = ?",
                                       sale.Header.KeyValue()}),
              "W-PACZKACH 60 12.5 0, UMOWIONY 100 80.0 5");
    sale.Close();
}

TEST_F(BufferedGoods, AreKeptAsTheyStandWhileTheyAreTyped)
{
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    sale.AddPosition(NewGoods("PISANY"), 1, 10);
    const auto kept = [&] {
        return SqlWork->GetIntegerValue({"SELECT ilosc FROM oppo_e WHERE idnoper = ?", sale.Header.KeyValue()});
    };
    sale.Positions.Set("ilosc", 12);
    EXPECT_SOON(kept() == 12);
    sale.Positions.GetDataSet()->Cancel();
    EXPECT_EQ(kept(), 1);
    sale.Positions.Set("ilosc", 12);
    EXPECT_SOON(kept() == 12);
    sale.Positions.Set("ilosc", 1); // typed back
    sale.Positions.Post();
    EXPECT_EQ(kept(), 1);
    sale.Header.RefreshAll();
    ExpectValues(*sale.Header.GetDataSet(), "netto=10");
    sale.Close();
}

TEST_F(BufferedGoods, WithoutAPriceInTheClassChosenKeepTheirOwn)
{
    const QString listed = NewGoods("W-CENNIKU");
    SetListPrice(listed, 30);
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    sale.AddPosition(listed, 1, 10);
    sale.AddPosition(NewGoods("POZA-CENNIKIEM"), 1, 20);
    const TTestClerk::Next<TEOppoE> pricing([this](TEOppoE &window) {
        TTestUser::Key(window, Qt::Key_T, Qt::ControlModifier | Qt::ShiftModifier);
        Person.Expect([](QDialog &classes) { TTestUser::Key(classes, Qt::Key_Return); });
        ExpectTold(Person, "nie ma ceny w tej klasie: 1.", "OK");
        for (QAction *const action : window.findChildren<QAction *>())
            if (action->text().remove(u'&') == "Ustaw klase cenową")
                action->trigger();
        TTestUser::TurnTo(window);
        TTestCard::Save(window);
    });
    ShowOppoE(sale, {});
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(ROUND(cenanet) ORDER BY LP) FROM oppo_e WHERE idnoper = ?",
                                       sale.Header.KeyValue()}),
              "30,20");
    sale.Close();
}

TEST_F(BufferedGoods, AreCountedDownTheList)
{
    for (const char *const symbol : {"SPIS-A", "SPIS-B", "SPIS-C"})
        Bought(symbol, 5);
    for (const char *const order : {"", "iloscjest"}) {
        TDOpngE count;
        ASSERT_TRUE(count.NewDocument({.Kind = dkInwentaryzacja, .SourceWarehouse = 1}));
        count.CountStock(QDate::currentDate(), {"T.symbol LIKE ?", "SPIS-%"});
        const TTestClerk::Next<TEOppoE> typing([order](TEOppoE &window) {
            if (*order)
                dynamic_cast<TClientDataSet &>(*window.findChild<TGridList *>()->DataSet()).SetIndexFieldNames(order);
            TTestClerk::Keys(window, "9\nSPIS-B\n4\nSPIS-C\n"); // at once; goods are counted in their own row
            window.findChild<TGridList *>()->FocusFieldColumn("towrsymb");
            TTestUser::Key(window, Qt::Key_Tab); // not to the difference
            TTestClerk::Keys(window, "7");
            TTestCard::Save(window);
        });
        ShowOppoE(count, {});
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(ROUND(iloscjest) ORDER BY LP SEPARATOR ' ') FROM "
                                           "oppo_e WHERE idnoper = ?",
                                           count.Header.KeyValue()}),
                  "9 4 7")
            << order;
        count.Close();
    }
}

/// They lie in two places, and in the first one there are as many as the books have.
TEST_F(BufferedGoods, WhoseCountIsSavedAreCountedOnceMoreForThemselves)
{
    Bought("REGAL-A", 5);
    TDOpngE count;
    ASSERT_TRUE(count.NewDocument({.Kind = dkInwentaryzacja, .SourceWarehouse = 1}));
    count.CountStock(QDate::currentDate(), {"T.symbol = ?", "REGAL-A"});
    const QString document = count.Header.KeyValueAsString();
    const auto counted = [&](const char *text) {
        const TTestClerk::Next<TEOppoE> typing([text](TEOppoE &window) {
            TTestClerk::Keys(window, text);
            TTestCard::Save(window);
        });
        ShowOppoE(count, {});
        return SqlWork->GetStringValue(
            {"SELECT GROUP_CONCAT(ROUND(iloscjest) ORDER BY LP SEPARATOR ' ') FROM oppo_e WHERE idnoper = ?",
             document});
    };
    EXPECT_EQ(counted("REGAL-A\n5\n"), "5");
    ASSERT_TRUE(count.ApplyChanges());
    count.Close();
    ASSERT_EQ(count.OpenDocument(document), raFull);
    EXPECT_EQ(counted("REGAL-A\n2\n"), "5 2");
    count.Close();
}

/// Some are counted before, and some after that.
TEST_F(BufferedGoods, ThatMoveWhileTheyAreCountedAreAskedAboutOneByOne)
{
    const QString after = Bought("RUCH-A", 9), before = Bought("RUCH-B", 9);
    TDOpngE count, sale;
    ASSERT_TRUE(count.NewDocument({.Kind = dkInwentaryzacja, .SourceWarehouse = 1}));
    count.CountStock(QDate::currentDate(), {"T.symbol LIKE ?", "RUCH-%"});
    ASSERT_TRUE(Begin(sale));
    for (const QString &goods : {after, before})
        sale.AddPosition(goods, 4, 10);
    ASSERT_TRUE(sale.ApplyChanges());
    sale.Close();
    const TTestClerk::Next<TEOppoE> typing([this](TEOppoE &window) {
        ExpectTold(Person, "towar: RUCH-A (było 9, jest 5).", "Tak");
        TTestClerk::Keys(window, "3\n");
        ExpectTold(Person, "towar: RUCH-B (było 9, jest 5).", "Nie");
        TTestClerk::Keys(window, "8");
        TTestCard::Save(window);
    });
    ShowOppoE(count, {});
    count.Header.Interactive = true;
    ExpectTold(Person, "towar: RUCH-B (było 9, jest 5).", "Nie");
    ASSERT_TRUE(count.ApplyChanges());
    count.Close();
    EXPECT_EQ(Stock(after), 3);
    EXPECT_EQ(Stock(before), 4);
}

TEST_F(BufferedGoods, CarryTheVatOfWhatTheNoteBecomes)
{
    TDOpngE note;
    ASSERT_TRUE(Begin(note, dkWZ));
    note.AddPosition(NewGoods("NA-EKSPORT"), 1, 100);
    for (const auto &[becomes, vat] : {std::pair<int, int>{dkFakturaEksportowa, 0}, {dkFaktura, 23}}) {
        note.Header.Set("rodzaj2", becomes);
        note.Header.Post();
        ExpectValues(*note.Header.GetDataSet(), QString("netto=100 vat=%1").arg(vat));
    }
    note.Close();
}

TEST_F(BufferedGoods, AreAsManyAsTheirNumberedPieces)
{
    const QString goods = NewGoods("NUMEROWANE");
    const QStringList pieces = MakePieces(goods, 3, NewGUIDString());
    EXPECT_EQ(SqlWork->GetValue({"SELECT datagwarancji FROM towrng_instancje WHERE GUID = ?", pieces[0]}).toDate(),
              QDate(2031, 5, 1));
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale, dkFaktura, 201));
    sale.AddPosition(goods, 1, 50);
    for (const QString &piece : pieces)
        AddPiece(sale, piece);
    EXPECT_THROW(sale.Header.ApplyBuffer(), EError); // three pieces of one
    TShellOpngE::Let("PrzeliczEgzemplarze", sale.Header.KeyValueAsString());
    sale.Header.RefreshAll();
    sale.Instances.ReopenKeepGuid();
    ExpectValues(*sale.Header.GetDataSet(), "netto=150");
    sale.Instances.RemoveCurrent();
    ExpectValues(*sale.Header.GetDataSet(), "netto=100");
    sale.Header.ApplyBuffer();
    EXPECT_EQ(Stock(goods, 201), 1);
    sale.Close();
    ExpectBooksInOrder();
}

TEST_F(BufferedGoods, TakeTheirPiecesAlongWhenTheyAreReplaced)
{
    const QString goods = NewGoods("WIERTARKA"), other = NewGoods("SZLIFIERKA");
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale, dkFaktura, 201));
    sale.AddPosition(goods, 1, 50);
    AddPiece(sale, MakePieces(goods, 1, NewGUIDString())[0]);
    const TTestClerk::Next<TEOppoE> typing([&](TEOppoE &window) {
        auto *const pages = window.findChild<QTabWidget *>();
        const auto listed = [&] {
            for (int page = 0; page < pages->count(); ++page)
                if (pages->tabText(page).contains("Egzemplarze"))
                    pages->setCurrentIndex(page);
            const int count = sale.Instances.GetDataSet()->RecordCount();
            pages->setCurrentIndex(0);
            return count;
        };
        EXPECT_EQ(listed(), 1);
        sale.Positions.Set("idntowr", other);
        sale.Positions.Post();
        EXPECT_EQ(listed(), 0);
        TTestCard::Save(window);
    });
    ShowOppoE(sale, {});
    sale.Close();
}

TEST_F(BufferedGoods, MayStandOnAnyPurchase)
{
    const TStockSetting positions("Zakup pozostaly ma pozycje", true);
    TDOpngE purchase;
    ASSERT_TRUE(purchase.NewDocument({.Kind = dkZakupPozostaly, .KontrGUID = Contractor("BIURKO")}));
    purchase.AddPosition(NewGoods("PAPIER"), 2, 50);
    purchase.Header.RefreshAll();
    ExpectValues(*purchase.Header.GetDataSet(), "netto=100 brutto=123");
    purchase.Close();
}

TEST_F(BufferedGoods, AreCalledAsTheContractorWantsIt)
{
    const QString goods = NewGoods("NASZ");
    Card(goods, "SymbolProducenta", "JEGO");
    SqlWork->ExecSQL({"UPDATE kontrah SET TypSymbolow = 1 WHERE GUID = ?", Contractor("WIELBUD")});
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    sale.AddPosition(goods, 1);
    EXPECT_EQ(sale.Positions["towrsymb"]->AsString(), "JEGO");
    sale.Positions.Set("TypSymbolow", 0);
    sale.Positions.Post();
    EXPECT_EQ(sale.Positions["towrsymb"]->AsString(), "NASZ");
    sale.AddPosition(goods, 1); // as the one before
    EXPECT_EQ(sale.Positions["towrsymb"]->AsString(), "NASZ");
    sale.Close();
    SqlWork->ExecSQL({"UPDATE kontrah SET TypSymbolow = 0 WHERE GUID = ?", Contractor("WIELBUD")});
}

TEST_F(BufferedGoods, KeepTheOrdersNumberAndCategoriesThatWereTyped)
{
    const QString order = SqlWork->GetStringValue("SELECT MIN(GUID) FROM zlec WHERE nr_zlecenia <> ''");
    TDOpngE receipt;
    ASSERT_TRUE(Begin(receipt, dkPW, 0, 1));
    receipt.Header.Set("zlecenieGUID", order);
    receipt.Header.Set("KatCol1", 7);
    receipt.Header.Post();
    receipt.AddPosition(NewGoods("NA-ZLECENIE"), 1, 5);
    EXPECT_EQ(receipt.Positions["info"]->AsString(),
              SqlWork->GetStringValue({"SELECT nr_zlecenia FROM zlec WHERE GUID = ?", order}));
    for (const bool forced : {true, false}) {
        const TStockSetting setting("Wymus_przepisywanie_katcol_do_poz", forced);
        receipt.Positions.Set("kat1", 3);
        receipt.Positions.Post();
        receipt.Header.Set("uwagi", forced ? "a" : "b");
        receipt.Header.Post();
        receipt.Positions.ReopenKeepGuid();
        EXPECT_EQ(receipt.Positions["kat1"]->AsInteger(), forced ? 7 : 3);
    }
    receipt.Close();
}

} // namespace
