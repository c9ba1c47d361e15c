#include "documents/orders/D_Zamowienia.h"

#include <QDialog>

#include "documents/guards/C_DocumentStatus.h"
#include "documents/orders/C_OfferSource.h"
#include "documents/orders/C_Zamowienia.h"
#include "documents/positions/E_ZmpoToOsoba.h"
#include "documents/positions/G_ManyPositions.h"
#include "documents/positions/G_OppoZmpo.h"
#include "documents/stock/TTestStock.h"
#include "support/TTestTable.h"

namespace {

class Orders : public TTestStock
{
protected:
    /// An order of these goods in warehouse 1; gives the position's key.
    QString Order(int kind, int quantity, const TDecimal &price = 100)
    {
        const bool buying = kind == dkZamowienieDoDostawcy;
        EXPECT_TRUE(Module.NewDocument({.Kind = kind,
                                        .KontrGUID = Contractor(buying ? "STAHLWALD" : "WIELBUD"),
                                        .SourceWarehouse = 1,
                                        .TargetWarehouse = 1}));
        Module.AddPosition(Goods, quantity, price);
        EXPECT_TRUE(OrderObject.ApplyChanges());
        return Module.Positions()["GUID"]->AsString();
    }
    void ExpectOrder(const QString &position, const QString &values)
    {
        ExpectValues(*SqlWork->OpenQuery({"SELECT n.*, p.ilosc, p.zrealizowano, p.reserve FROM zmpo p JOIN zmng n ON "
                                          "n.GUID = p.idnNG WHERE p.GUID = ?",
                                          position}),
                     values);
    }

    TDZamowienia Module;
    TINgPoCOMZamowienia &OrderObject = Module.GetDocObject();
    using TTestStock::Doc;
};

TEST_F(Orders, AnAcceptedOfferBecomesOne)
{
    Buy(5, 1, 5);
    Order(dkOferta, 3, D("123.45"));
    ExpectStock(1, "zamowiono_OO=0");
    OrderObject.Set("uwagi", "Z montażem");
    const QDate offered = QDate::currentDate().addDays(50);
    Module.Positions().Set("terminrealizacji", offered);
    ASSERT_TRUE(OrderObject.ApplyChanges());
    const QString offer = OrderObject.GetHeaderGUID();
    SqlWork->ExecSQL(
        {"INSERT INTO geo_int_adr_link (GUID, objGUID, objTable, AdrTyp, ulica_not_GUS) VALUES (UUID(), ?, "
         "'zmng', 'Dost', 'Składowa 3')",
         offer});
    const QString order = OrderListedOffer(offer);
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT Adres FROM geo_int_adr_link WHERE objGUID = ?", order}), "Składowa 3");
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT_WS('|', rodzaj, kontrsymbol, ilepoz, ROUND(netto, 2), uwagi) "
                                       "FROM zmng WHERE GUID = ?",
                                       order}),
              "27|WIELBUD|1|370.35|Z montażem");
    EXPECT_EQ(SqlWork->GetValue({"SELECT terminrealizacji FROM zmpo WHERE idnNG = ?", order}).toDate(), offered);
    ExpectStock(1, "zamowiono_OO=3");
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT status FROM zmng WHERE GUID = ?", offer}), RealisedDocumentStatus);
    EXPECT_THROW(OrderListedOffer(offer), EError);
    TShellZamowienia open;
    open.SetOpenParam(1, false);
    open.Reopen();
    EXPECT_TRUE(open.LocateKey(order) && !open.LocateKey(offer));
}

TEST_F(Orders, WhoWantsOneEarlierHearsWhenItIsMade)
{
    const QDate today = QDate::currentDate();
    const QString position = Order(dkZamowienieOdbiorcy, 3);
    OrderObject.Set("terminrealizacji", today.addDays(20));
    ASSERT_TRUE(OrderObject.ApplyChanges());
    SqlWork->ExecSQL({"INSERT INTO planprodpo (GUID, idnTowr, towrsymb, ilosc, terminrealizacji) "
                      "VALUES ('made later', ?, 'T-PLAN', 3, ?)",
                      Goods, today.addDays(15)});
    TTestServer::Instance().Administer(
        {"INSERT INTO planprodpo_zam (planpoGUID, zmpoGUID, ilosc) VALUES ('made later', ?, 3)", position});
    OrderObject.Interactive = true;
    for (const auto &[days, told] :
         {std::pair(16, ""), {10, "późniejsze terminy:\nT-PLAN"}, {-1, "wcześniejszy niż data wystawienia"}}) {
        SCOPED_TRACE(days);
        if (*told)
            ExpectTold(Person, told, "Nie");
        OrderObject.Set("terminrealizacji", today.addDays(days));
        bool saved = false;
        try {
            saved = OrderObject.ApplyChanges();
        } catch (const EAbort &) {
        }
        EXPECT_EQ(saved, !*told);
    }
    TTestServer::Instance().Administer("DELETE FROM planprodpo_zam WHERE planpoGUID = 'made later'");
    SqlWork->ExecSQL("DELETE FROM planprodpo WHERE GUID = 'made later'");
}

TEST_F(Orders, NameNoTableOfARateThatIsTyped)
{
    ASSERT_TRUE(Module.NewDocument({.Kind = dkZamowienieOdbiorcy,
                                    .KontrGUID = Contractor("WIELBUD"),
                                    .Currency = 978,
                                    .SourceWarehouse = 1,
                                    .TargetWarehouse = 1}));
    EXPECT_NE(OrderObject["tabela_kursow"]->AsString(), "");
    OrderObject.Set("kurs", D("4.5"));
    EXPECT_EQ(OrderObject["tabela_kursow"]->AsString(), "");
    EXPECT_EQ(OrderObject["datawaluty"]->AsDate(), QDate::currentDate());
}

TEST_F(Orders, NameNoPaymentMethodThatIsGone)
{
    Order(dkZamowienieOdbiorcy, 1);
    OrderObject.Set("sposobplatn", 99);
    EXPECT_THROW(OrderObject.ApplyChanges(), EError);
    OrderObject.Set("sposobplatn", 1);
    EXPECT_TRUE(OrderObject.ApplyChanges());
}

TEST_F(Orders, TellHowLongAndHowManyGoodsAreOrdered)
{
    SqlWork->ExecSQL({"UPDATE TowrNg SET CzasOczekiwania = 14, min_ord_quant = 25 WHERE GUID = ?", Goods});
    Order(dkOferta, 30);
    ExpectValues(*Module.Positions().GetDataSet(), "CzasOczekiwania=14 min_ord_quant=25");
}

TEST_F(Orders, WhatIsAddedLaterIsCalledAsTheRest)
{
    const QString customer = Contractor("WIELBUD");
    SqlWork->ExecSQL({"UPDATE kontrah SET TypSymbolow = 1 WHERE GUID = ?", customer});
    Order(dkZamowienieOdbiorcy, 1);
    ASSERT_TRUE(Module.OpenDocument(OrderObject.GetHeaderGUID()));
    Module.AddPosition(Goods, 2);
    EXPECT_EQ(Module.Positions()["TypSymbolow"]->AsInteger(), 1);
    SqlWork->ExecSQL({"UPDATE kontrah SET TypSymbolow = 0 WHERE GUID = ?", customer});
}

TEST_F(Orders, AreWorthTheirGoodsAndNotWhatIsPaidForThemInAdvance)
{
    Order(dkZamowienieOdbiorcy, 3);
    const QString order = OrderObject.GetHeaderGUID();
    const auto worth = [&] {
        return SqlWork->GetStringValue(
            {"SELECT CONCAT_WS(' ', ROUND(n.netto), ROUND(n.brutto), (SELECT ROUND(SUM(netto)) "
             "FROM zmng_vat WHERE idnNG = n.GUID)) FROM zmng n WHERE n.GUID = ?",
             order});
    };
    Module.AddPosition("Zaliczka", 1, 100);
    ASSERT_TRUE(OrderObject.ApplyChanges());
    EXPECT_EQ(worth(), "300 369 300");
    Module.Positions().First(); // a request for the advance alone
    Module.Positions().GetDataSet()->Delete();
    ASSERT_TRUE(OrderObject.ApplyChanges());
    EXPECT_EQ(worth(), "100 123 100");
}

TEST_F(Orders, KeepTheirPositionsInTheOrderInWhichTheyWereTyped)
{
    Order(dkZamowienieOdbiorcy, 30);
    TClientDataSet &positions = *OrderObject.GetPoDataSet();
    positions.SetIndexFieldNames("ilosc");
    for (const int quantity : {10, 20})
        Module.AddPosition(Goods, quantity);
    positions.SetFilter("ilosc = 20");
    positions.SetFiltered(true);
    Module.AddPosition(Goods, 5);
    positions.SetFiltered(false);
    ASSERT_TRUE(OrderObject.ApplyChanges());
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(ROUND(ilosc) ORDER BY LP SEPARATOR ' ') FROM zmpo WHERE "
                                       "idnNG = ?",
                                       OrderObject.GetHeaderGUID()}),
              "30 10 20 5");
}

TEST_F(Orders, ReserveWhatIsOpenUntilDocumentsHaveDeliveredIt)
{
    Buy(5, 20, 5);
    const QString ordered = Order(dkZamowienieOdbiorcy, 8);
    EXPECT_TRUE(OrderObject["nrzamw"]->AsString().startsWith("ZO/")) << qPrintable(OrderObject["nrzamw"]->AsString());
    ExpectOrder(ordered, "ilepoz=1 ilepozzreal=0 netto=800 vat=184 brutto=984 nettowal=800 reserve=1");
    ExpectStock(1, "ilosc=20 zamowiono=0 zamowiono_OO=8 zarezerwowano=8");

    // A part goes out while the order stands open in its editor, which then takes more.
    const QString delivery = Save({dkWZ, 0, 1, 0, 5, 100, {{"GUIDzm", ordered}}});
    ExpectOrder(ordered, "zrealizowano=5");
    const qint64 opened = Module.Positions().GetDataSet()->SavePoint();
    Module.Positions().GetDataSet()->Delete();
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "na innym stanowisku"));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_FALSE(OrderObject.ApplyChanges());
    Module.Positions().GetDataSet()->SetSavePoint(opened);
    Module.Positions().Set("ilosc", 4);
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "zrealizowano już 5"));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_THROW(OrderObject.ApplyChanges(), EAbort);
    Module.Positions().Set("ilosc", 10);
    EXPECT_TRUE(OrderObject.ApplyChanges());
    ExpectOrder(ordered, "ilosc=10 zrealizowano=5 netto=1000 ilepozzreal=0");
    ExpectStock(1, "ilosc=15 zamowiono_OO=5 zarezerwowano=5");

    // What has gone out can neither be taken off the order nor thrown away with it.
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "zrealizowano już 5"));
        TTestUser::Press(dialog, "OK");
    });
    Module.Positions().Set("ilosc", 4);
    EXPECT_THROW(Module.Positions().Post(), EAbort);
    Module.Positions().CancelIfEditing();
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
    EXPECT_THROW(Module.Positions().GetDataSet()->Delete(), EAbort);

    Module.Positions().Set("ilosc", 5);
    EXPECT_TRUE(OrderObject.ApplyChanges());
    ExpectOrder(ordered, "ilepoz=1 ilepozzreal=1");
    ExpectStock(1, "zamowiono_OO=0 zarezerwowano=0");
    Open(delivery);
    Doc.Positions.Delete();
    EXPECT_TRUE(Doc.ApplyChanges());
    ExpectOrder(ordered, "zrealizowano=0 ilepozzreal=0");
    ExpectStock(1, "ilosc=20 zamowiono_OO=5 zarezerwowano=5");
    ExpectBooksInOrder();
}

TEST_F(Orders, AreIssuedFromTheWarehouseToWhichTheyWereMoved)
{
    const QString position = Order(dkZamowienieOdbiorcy, 3);
    const auto warehouses = [&] {
        return SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', N.idnmagazyn, N.magazynwys, P.idnmagazyn, P.magazynwys) "
                                        "FROM zmpo P JOIN zmng N ON N.GUID = P.idnNG WHERE P.GUID = ?",
                                        position});
    };
    for (const int warehouse : {2, 3}) {
        OrderObject.Set("idnmagazyn", warehouse);
        ASSERT_TRUE(OrderObject.ApplyChanges());
        EXPECT_EQ(warehouses(), QString("%1 %1 %1 %1").arg(warehouse));
    }
    OrderObject.Set("magazynwys", 5); // on purpose
    OrderObject.Set("idnmagazyn", 1);
    ASSERT_TRUE(OrderObject.ApplyChanges());
    EXPECT_EQ(warehouses(), "1 5 1 5");
    OrderObject.Set("magazynwys", 1);
    ASSERT_TRUE(OrderObject.ApplyChanges());
    OrderObject.Set("idnmagazyn", 2);
    OrderObject.CancelChanges();
    OrderObject.Set("idnmagazyn", 3);
    ASSERT_TRUE(OrderObject.ApplyChanges());
    EXPECT_EQ(warehouses(), "3 3 3 3") << "it never was in the second";
}

TEST_F(Orders, KeepTheDatesThatWereTypedForTheirPositions)
{
    ASSERT_TRUE(
        Module.NewDocument({.Kind = dkZamowienieOdbiorcy, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1}));
    const QDateTime typed(QDate(2027, 3, 5), QTime()), ofOrder(QDate(2027, 2, 15), QTime());
    for (const int quantity : {1, 2})
        Module.AddPosition(Goods, quantity, 100);
    Module.Positions().Set("terminrealizacji", typed);
    OrderObject.Set("terminrealizacji", ofOrder);
    EXPECT_EQ(Module.Positions()["terminrealizacji"]->AsDateTime(), typed);
    Module.Positions().First();
    EXPECT_EQ(Module.Positions()["terminrealizacji"]->AsDateTime(), ofOrder);
    for (const auto &[moved, follows] : {std::pair("0.4", true), {"1", false}}) { // of one
        const QDateTime later = OrderObject["terminrealizacji"]->AsDateTime().addDays(7);
        Module.Positions().Set("zrealizowano", moved);
        OrderObject.Set("terminrealizacji", later);
        EXPECT_EQ(Module.Positions()["terminrealizacji"]->AsDateTime() == later, follows) << moved;
    }
}

TEST_F(Orders, LikeDocumentsNameNoGoodsAnewThatAreDeletedByNow)
{
    const auto setDeleted = [this](int deleted) {
        SqlWork->ExecSQL({"UPDATE TowrNg SET deleted = ? WHERE GUID = ?", deleted, Goods});
    };
    // An agent who has left stays on the card, and comes from there.
    const auto employ = [](bool employed) {
        SqlWork->ExecSQL({"UPDATE kontrah k JOIN kontrah a ON a.Symbol = 'DETAL' SET k.AkwizytorGUID = IF(?, '', "
                          "a.GUID), a.deleted = NOT ? WHERE k.Symbol IN ('WIELBUD', 'STAHLWALD')",
                          employed, employed});
    };
    employ(false);
    const auto restore = qScopeGuard([&] { employ(true); });
    ASSERT_TRUE(
        Module.NewDocument({.Kind = dkZamowienieOdbiorcy, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1}));
    Module.AddPosition(Goods, 3, 100);
    Begin({dkPZ, 1, 0, 1, 5});
    for (TINgPoCOM *const document : std::initializer_list<TINgPoCOM *>{&OrderObject, &Doc}) {
        setDeleted(1);
        EXPECT_THROW(document->ApplyChanges(), EError);
        setDeleted(0);
        ASSERT_TRUE(document->ApplyChanges());
        setDeleted(1);
        document->GetPoShell()->Set("ilosc", 2);
        EXPECT_TRUE(document->ApplyChanges()) << "it was named before";
    }
    setDeleted(0);
}

TEST_F(Orders, HoldNothingBackForADeliveryThatWasTooLargeUntilMoreIsOrdered)
{
    Buy(5, 20, 5);
    const QString ordered = Order(dkZamowienieOdbiorcy, 6);
    const QString delivery = Save({dkWZ, 0, 1, 0, 10, 100, {{"GUIDzm", ordered}}});
    ExpectOrder(ordered, "zrealizowano=10 ilepozzreal=1");
    ExpectStock(1, "zamowiono_OO=0 zarezerwowano=0");
    ASSERT_TRUE(Module.OpenDocument(OrderObject.GetHeaderGUID()));
    Module.Positions().Set("ilosc", 12);
    EXPECT_TRUE(OrderObject.ApplyChanges());
    ExpectOrder(ordered, "zrealizowano=10 ilepozzreal=0");
    ExpectStock(1, "zamowiono_OO=2 zarezerwowano=2");
    Open(delivery);
    Doc.Positions.Delete();
    EXPECT_TRUE(Doc.ApplyChanges());
    ExpectOrder(ordered, "zrealizowano=0");
    ExpectStock(1, "zamowiono_OO=12 zarezerwowano=12");
    // It will leave another warehouse.
    ASSERT_TRUE(Module.OpenDocument(OrderObject.GetHeaderGUID()));
    OrderObject.Set("idnmagazyn", 2);
    EXPECT_TRUE(OrderObject.ApplyChanges());
    ExpectStock(1, "zamowiono_OO=0 zarezerwowano=0");
    ExpectStock(2, "zamowiono_OO=12 zarezerwowano=12");
    ExpectBooksInOrder();
}

class OrdersOfAdministrator : public TTestDocuments
{
protected:
    OrdersOfAdministrator() : TTestDocuments("admin") {}
};

TEST_F(OrdersOfAdministrator, AreForgottenWhenDeletedUnlessSomethingHasCome)
{
    const QString goods = NewGoods("ZD-1");
    const auto ordered = [&] {
        return SqlWork->GetFloatValue({"SELECT zamowiono FROM TowrPo WHERE idntowr = ? AND magazyn = 1", goods});
    };
    TDZamowienia module;
    ASSERT_TRUE(module.NewDocument(
        {.Kind = dkZamowienieDoDostawcy, .KontrGUID = Contractor("STAHLWALD"), .TargetWarehouse = 1}));
    module.AddPosition(goods, 30, 7);
    ASSERT_TRUE(module.GetDocObject().ApplyChanges());
    EXPECT_EQ(ordered(), 30);
    const QString order = module.GetDocObject().GetHeaderGUID(), position = module.Positions()["GUID"]->AsString();
    module.GetDocObject().CloseAll();

    TShellZamowienia list;
    ASSERT_TRUE(list.ShowDocument(order));
    for (const bool deleted : {true, false}) {
        EXPECT_TRUE(list.SetDeletedFlag(order, deleted));
        EXPECT_EQ(ordered(), deleted ? 0 : 30);
        ExpectBooksInOrder();
    }

    TDSprzedaz purchase;
    ASSERT_TRUE(purchase.NewDocument({.Kind = dkPZ, .KontrGUID = Contractor("STAHLWALD"), .TargetWarehouse = 1}));
    purchase.AddPosition(goods, 10, 7);
    purchase.Positions().Set("GUIDzm", position);
    EXPECT_TRUE(list.SetDeletedFlag(order, true));
    EXPECT_THROW(purchase.GetDocObject().ApplyChanges(), EError) << "it went while the delivery was being typed";
    EXPECT_TRUE(list.SetDeletedFlag(order, false));
    ASSERT_TRUE(purchase.GetDocObject().ApplyChanges());
    EXPECT_EQ(ordered(), 20);
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "jest już realizowane"));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_FALSE(list.SetDeletedFlag(order, true));
    ExpectBooksInOrder();
}

TEST_F(Orders, DivideGoodsAmongThePeopleOfTheContractor)
{
    ASSERT_TRUE(
        Module.NewDocument({.Kind = dkZamowienieOdbiorcy, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1}));
    Module.AddPosition(Goods, 5, 100);
    TShlZmPo &position = Module.Positions();
    const auto told = [&] {
        QStringList all;
        position.ReadEachPosition([&] {
            all += position["osobaGUID"]->AsString() + '=' + position["ilosc"]->AsDecimal().Trimmed().ToString();
            EXPECT_EQ(position["cenanet"]->AsDecimal(), 100); // as agreed
        });
        return all.join(' ');
    };
    // The first, who gets nothing, leaves the free position to the next.
    AssignToPersons(position, Goods, {{"a", 0}, {"b", 3}, {"c", 2}});
    EXPECT_EQ(told(), "b=3 c=2");
    AssignToPersons(position, Goods, {{"a", 1}, {"b", 0}, {"c", 2}});
    EXPECT_EQ(told(), "=0 c=2 a=1");
    EXPECT_TRUE(OrderObject.ApplyChanges());
    EXPECT_EQ(told(), "c=2 a=1");
    Module.AddPosition(Goods, 3, 100);
    position.Set("osobaGUID", "a");
    AssignToPersons(position, Goods, {{"a", 4}, {"c", 2}});
    EXPECT_EQ(told(), "c=2 a=1 a=3");
    AssignToPersons(position, Goods, {{"a", 1}, {"c", 2}});
    EXPECT_EQ(told(), "c=2 a=1 =0");
    ExpectStock(1, "zamowiono_OO=3");
    ExpectBooksInOrder();
}

TEST_F(Orders, AreWorthTheSameWhenAPositionWithAGivenValueIsDivided)
{
    Order(dkZamowienieOdbiorcy, 10);
    TGUI_EOppoZmpo current(*OrderObject.GetNgDataSet(), *OrderObject.GetPoDataSet());
    TGUI_ManyPositions many(OrderObject, current);
    for (const auto &[mode, value] : {std::pair(rmNetValue, "wartnetWal"), {rmNetPrice, "cenanet"}}) {
        Module.Positions().Set("Rodzaj_Przeliczenia", int(mode));
        Module.Positions().Set(value, 100);
        Module.Positions().Post();
        OrderObject.RecalcHeaderTotals();
        const TDecimal net = OrderObject["netto"]->AsDecimal();
        const auto into = [](const char *parts) {
            return [parts](QDialog &dialog) {
                TTestUser::Type(dialog, parts);
                TTestUser::Press(dialog, "OK");
            };
        };
        Person.Expect(into("30"));
        Person.Expect([](QDialog &refusal) { TTestUser::Press(refusal, "OK"); });
        Person.Expect(into("3")); // typed at once, it goes to the question again
        many.SplitPosition();
        OrderObject.RecalcHeaderTotals();
        EXPECT_EQ(OrderObject["netto"]->AsDecimal(), net);
    }
    EXPECT_EQ(Module.Positions().GetDataSet()->RecordCount(), 5);
}

TEST_F(Orders, OfProductionHaveProductsAndMaterialsWhoseEqualPositionsCanBeMerged)
{
    const QString first = Order(dkZlecenieProdukcyjne, 2);
    Module.AddPosition(Goods, 3, 100);
    Module.AddPosition(Goods, 4, 100);
    Module.Positions().Set("MagTyp", int(mtReceipt)); // this one is made
    EXPECT_TRUE(OrderObject.ApplyChanges());
    ExpectStock(1, "zamowiono=4 zamowiono_OO=5 zarezerwowano=5"); // nobody can take what is still to be made
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL kelt_pr_tool('AGG_ZLEC', ?, '', '', '', '')", OrderObject.GetHeaderGUID()});
    save.Commit();
    ExpectOrder(first, "ilosc=5 ilepoz=2 netto=400"); // that of the product
    OrderObject.RefreshRecord();
    EXPECT_EQ(Module.Positions().GetDataSet()->RecordCount(), 2);
    ExpectBooksInOrder();
}

/// Frames that are made for racks of the same order are in the price of the racks.
TEST_F(Orders, OfProductionAreWorthTheirHalfProductsOnce)
{
    const QString order = Order(dkZlecenieProdukcyjne, 4), frame = Goods;
    Module.Positions().Set("RecepturaGUID", "frames");
    Module.AddPosition(NewGoods("RACK"), 2, 300);
    Module.Positions().Set("MagTyp", int(mtReceipt));
    Module.AddPosition(frame, 4, 100);
    Module.Positions().Set("MagTyp", int(mtReceipt));
    for (const auto &[frames, net] : {std::pair(4, 600), {5, 700}}) {
        Module.Positions().Set("ilosc", frames);
        ASSERT_TRUE(OrderObject.ApplyChanges());
        ExpectOrder(order, QString("netto=%1").arg(net));
        TShellZamowienia list;
        list.SetOpenParam(zvProduction, false);
        list.Reopen();
        ASSERT_TRUE(list.LocateKey(OrderObject.GetHeaderGUID()));
        list.Positions.Reopen();
        EXPECT_EQ(ToDecimal(list.Positions.GetDataSet()->Aggregate("Sum(wartnet * LiczySie)")), TDecimal(net));
    }
}

TEST_F(Orders, ShowSeveralPositionsAsOneUntilItsLeaderGoes)
{
    const QString leader = Order(dkZamowienieOdbiorcy, 2);
    Module.AddPosition(Goods, 3, 50);
    EXPECT_TRUE(OrderObject.ApplyChanges());
    const QString order = OrderObject.GetHeaderGUID();
    const auto call = [&](const char *action) {
        return TSqlText("CALL zmpo_grp_tools(?, ?, ?, '', '')", action, order, leader);
    };
    SqlWork->ExecSQL(call("NEW.WIZ.Init"));
    SqlWork->ExecSQL("UPDATE t_xxpo_grp_n SET towrnazwa = 'Brama z montażem', ilosc = 1");
    SqlWork->ExecSQL("UPDATE t_xxpo_grp_p SET checked = 1");
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(call("NEW.WIZ.Apply"));
    save.Commit();
    {
        const auto shown = SqlWork->OpenQuery(call("NEW.select.view"));
        ASSERT_EQ(shown->RecordCount(), 1);
        EXPECT_EQ((*shown)["towrnazwa"]->AsString(), "Brama z montażem");
        ExpectValues(*shown, "ilosc=1 wartNet=350 cenanetWal=350");
        EXPECT_EQ(SqlWork->OpenQuery(call("NEW.select.view.detail"))->RecordCount(), 2);
    }
    ASSERT_TRUE(Module.OpenDocument(order));
    ASSERT_TRUE(Module.Positions().LocateKey(leader));
    Module.Positions().GetDataSet()->Delete();
    EXPECT_TRUE(OrderObject.ApplyChanges());
    EXPECT_EQ(SqlWork->OpenQuery(call("NEW.select.view.detail"))->RecordCount(), 0);
    ExpectBooksInOrder();
}

} // namespace
