#include <QCheckBox>
#include <QRandomGenerator>
#include <QTemporaryDir>

#include "documents/guards/C_DocumentStatus.h"
#include "documents/orders/C_PW_RW.h"
#include "documents/orders/D_Zamowienia.h"
#include "documents/orders/E_Zamowienia.h"
#include "documents/positions/G_OppoZmpo.h"
#include "documents/prices/C_PriceFloor.h"
#include "documents/sales/D_Sprzedaz.h"
#include "documents/sources/C_OrderSource.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "masterdata/recipes/C_Receptury.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/reports/TPreparedPages.h"
#include "platform/reports/TReportPreview.h"
#include "production/planning/C_MMZbiorcza.h"
#include "production/planning/C_PlannerProd.h"
#include "production/planning/E_PlanToZlecenie.h"
#include "production/planning/E_PlannerProd.h"
#include "production/planning/E_PlannerProdGrpMag.h"
#include "production/planning/E_RozbicieNaZlecenia.h"
#include "production/planning/E_Wydruki_ZM.h"
#include "reports/print/TRAutoPresentRep.h"
#include "support/TTestClerk.h"
#include "support/TTestDocuments.h"
#include "support/TTestModules.h"
#include "support/TTestTable.h"
#include "support/Waits.h"

namespace {

class TPlanner : public TTestDocuments
{
protected:
    TPlanner() : TTestDocuments("admin") {}
    void TearDown() override { ExpectBooksInOrder(); }

    static QString GoodsOf(const QString &symbol)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol});
    }
    /// Changes a saved order as its editor would.
    static void WriteOrder(const QString &order, const QList<TSqlText> &statements)
    {
        SqlWork->ExecSQL({"CALL zmng_tools('BEFORE.APPLY', ?, '[]')", order});
        for (const TSqlText &statement : statements)
            SqlWork->ExecSQL(statement);
        SqlWork->ExecSQL({"CALL kelt_ng_tools('ZMNG.after.apply', ?, '', '', '', '', '')", order});
    }

    /// Without a key it is a new one, whose key is told.
    static void AddToOrder(TShellPW_RW &needs, QString &key)
    {
        TDZamowienia order;
        order.GetDocObject().SetSource(&needs);
        ASSERT_TRUE(key.isEmpty() ? order.NewDocument(needs.Start()) : order.OpenDocument(key));
        ASSERT_TRUE(order.GetDocObject().ApplyChanges());
        key = order.GetDocObject().GetHeaderGUID();
    }

    /// A production order of what is wanted of the plan.
    static void Begin(TDZamowienia &order, TShellPW_RW &needs, const TShellEPlanProdNg &plan, TClientDataSet &wanted)
    {
        ASSERT_TRUE(needs.FromDataSet(wanted));
        order.GetDocObject().SetSource(&needs);
        order.GetDocObject().AlsoWrite = [&] { MarkAsOrdered(plan.KeyValueAsString(), wanted, needs); };
        ASSERT_TRUE(order.NewDocument(needs.Start()));
    }
    static void Build(TDZamowienia &order, TShellPW_RW &needs, const TShellEPlanProdNg &plan, TClientDataSet &wanted)
    {
        Begin(order, needs, plan, wanted);
        ASSERT_TRUE(order.GetDocObject().ApplyChanges());
    }

    /// A recipe "20 x BLA, 2 x BLG, fixed 1 x PRK+0.5": what comes out stands first, "=" fixes a quantity, "*" names
    /// the recipe that makes the input, "+" is set-up.
    QString Recipe(const QString &name, const QStringList &items)
    {
        const QString recipe = NewGUIDString();
        SqlWork->ExecSQL({"INSERT INTO rcng (GUID, nazwa) VALUES (?, ?)", recipe, name});
        for (int i = 0; i < items.size(); ++i) {
            const QStringList parts = items[i].split(' ');
            SqlWork->ExecSQL(
                {"INSERT INTO rcpo (GUID, idnNG, przychod, priorytet, lp, IdnTowr, towrsymb, Ilosc, TPZ, "
                 "IloscIsConst, idnng_merge, NieKompensowac, Magazyn) SELECT ?, ?, ?, ?, ?, GUID, symbol, ?, ?, ?, ?, "
                 "?, 1 FROM TowrNg WHERE symbol = ?",
                 NewGUIDString(), recipe, int(i == 0), i == 0 ? -1 : 1, i, parts[1], parts.value(2, "0"),
                 int(parts.value(3) == u"stałe"), FRecipes.value(parts.value(4)), int(FKeepsApart), parts[0]});
        }
        return FRecipes[name] = recipe;
    }

    /// "+BRAMA 10, -STAL 25"
    static QString LinesOf(const TShellPW_RW &needs)
    {
        QStringList lines;
        const TDataSet &rows = *needs.GetDataSet();
        for (int row = 0; row < rows.RecordCount(); ++row)
            lines += (rows.ValueAt(row, rows["PZStatus"]).toInt() != 0 ? "+" : "-") +
                     rows.ValueAt(row, rows["Symbol"]).toString() + " " +
                     FormatNumber("0.######", ToDecimal(rows.ValueAt(row, rows["Ilosc"])).value_or(0));
        lines.sort();
        return lines.join(", ");
    }

    /// As somebody types them, one behind the other.
    static void TypeOrder(TDZamowienia &order, const QList<std::pair<const char *, int>> &products)
    {
        ASSERT_TRUE(order.NewDocument({.Kind = dkZlecenieProdukcyjne, .SourceWarehouse = 1, .TargetWarehouse = 1}));
        TGUI_EOppoZmpo position(*order.GetDocObject().GetNgDataSet(), *order.GetDocObject().GetPoDataSet());
        for (const auto &[goods, quantity] : products) {
            order.Positions().Append();
            EXPECT_TRUE(position.SetTypedGoods(goods, false));
            order.Positions().Set("ilosc", quantity);
            order.Positions().Post();
        }
    }
    /// Saved with its materials: typed, or made from a plan, which adds up what several products need.
    void SaveNewOrder(TDZamowienia &order, const QList<std::pair<const char *, int>> &products, bool isPlanned)
    {
        TShellPW_RW needs;
        if (isPlanned) {
            QStringList wanted;
            for (const auto &[goods, quantity] : products)
                wanted += QString("SELECT GUID AS idnTowr, %1 AS ilosc FROM TowrNg WHERE symbol = '%2'")
                              .arg(quantity)
                              .arg(goods);
            ASSERT_TRUE(needs.FromDataSet(*SqlWork->OpenClientDataSet(TSqlText(wanted.join(" UNION ALL ")))));
            order.GetDocObject().SetSource(&needs);
            ASSERT_TRUE(order.NewDocument(needs.Start()));
            order.GetDocObject().SetSource(nullptr);
        } else {
            TypeOrder(order, products);
            ExpectTold(Person, "Czy dopisać materiały", "Tak");
        }
        order.GetDocObject().Interactive = true;
        ASSERT_TRUE(order.GetDocObject().ApplyChanges());
    }
    /// Yes to the question of the save; then the order is opened again. "+BRAMA 10, -STAL 25"
    void SaveOrder(TDZamowienia &order, const char *question, const char *lines)
    {
        order.GetDocObject().Interactive = true;
        ExpectTold(Person, question, "Tak");
        ASSERT_TRUE(order.GetDocObject().ApplyChanges());
        const QString key = order.GetDocObject().GetHeaderGUID();
        EXPECT_EQ(
            SqlWork->GetStringValue({"SELECT GROUP_CONCAT(IF(MagTyp = ?, '+', '-'), towrsymb, ' ', ilosc + 0e0 "
                                     "ORDER BY MagTyp, towrsymb SEPARATOR ', ') "
                                     "FROM (SELECT towrsymb, MagTyp, SUM(ilosc) AS ilosc FROM zmpo WHERE idnNG = ? "
                                     "GROUP BY towrsymb, MagTyp) sums",
                                     int(mtReceipt), key}),
            lines);
        ASSERT_TRUE(order.OpenDocument(key));
    }

    QHash<QString, QString> FRecipes;
    bool FKeepsApart = false; // as the recipe's window proposes
};

TEST_F(TPlanner, MaterialsFollowFromTheRecipes)
{
    for (const char *const goods : {"T-BRAMA", "T-RAMA", "T-STAL", "T-FARBA", "T-MAL"})
        NewGoods(goods);
    Recipe("rama", {"T-RAMA 2", "T-STAL 5"});
    // Wanted x recipe / output, with set-up; a fixed input does not scale, a half-product made and used nets out.
    Recipe("brama", {"T-BRAMA 4", "T-RAMA 8 0 - rama", "T-MAL 3 0.5", "T-FARBA 1 0 stałe"});
    TShellPW_RW needs;
    ASSERT_TRUE(needs.FromGoods(GoodsOf("T-BRAMA"), 10));
    EXPECT_EQ(LinesOf(needs), "+T-BRAMA 10, -T-FARBA 1, -T-MAL 8, -T-STAL 50");

    // What comes out in two parts, for two warehouses, is counted together.
    NewGoods("T-KOSZ");
    Recipe("kosz", {"T-KOSZ 2", "T-KOSZ 1", "T-STAL 6"});
    SqlWork->ExecSQL({"UPDATE rcpo SET przychod = 1 WHERE idnNG = ? AND lp = 1", FRecipes["kosz"]});
    ASSERT_TRUE(needs.FromGoods(GoodsOf("T-KOSZ"), 6));
    EXPECT_EQ(LinesOf(needs), "+T-KOSZ 6, -T-STAL 12");

    // A recipe that leads back to itself is opened once, and the user hears of it.
    SqlWork->ExecSQL(
        {"INSERT INTO rcpo (GUID, idnNG, lp, IdnTowr, Ilosc, idnng_merge, Magazyn) VALUES (?, ?, 9, ?, 0.5, ?, 1)",
         NewGUIDString(), FRecipes["rama"], GoodsOf("T-BRAMA"), FRecipes["brama"]});
    Person.Expect([](QDialog &message) {
        EXPECT_TRUE(TTestUser::Sees(message, "brama"));
        message.close();
    });
    ASSERT_TRUE(needs.FromGoods(GoodsOf("T-BRAMA"), 4));

    // What is missing is said, and never set off.
    SqlWork->ExecSQL({"DELETE FROM rcpo WHERE idnNG = ? AND lp = 9", FRecipes["rama"]});
    const auto inStock = [&](const char *goods, int quantity) {
        SqlWork->ExecSQL({"REPLACE INTO TowrPo (idntowr, magazyn, ilosc) VALUES (?, 1, ?)", GoodsOf(goods), quantity});
    };
    inStock("T-STAL", 12);
    needs.IssueWarehouse = 1;
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "&Nie"); });
    SqlWork->ExecSQL({"UPDATE rcpo SET Magazyn = 2 WHERE idnNG = ?", FRecipes["rama"]});
    EXPECT_FALSE(needs.FromGoods(GoodsOf("T-BRAMA"), 4));
    ASSERT_TRUE(needs.Locate("IdnTowr", GoodsOf("T-STAL")));
    TTestTable::Expect(*needs.GetDataSet(), "Magazyn=1 Ilosc_W_Magazynie=12 IloscBrak=8 Braki=-8");

    // Of substitutes the first that there is enough of. One that is not taken leaves its stock to the next line.
    const auto useSubstitutes = [](bool use) {
        SqlWork->ExecSQL({"UPDATE IReg SET ValueB = ? WHERE idkey = 'RecepturyAktywneZamiennikiWgLP'", int(use)});
    };
    useSubstitutes(true);
    Recipe("furtka", {"T-RAMA 1", "T-STAL 10", "T-FARBA 10", "T-FARBA 5"});
    SqlWork->ExecSQL({"UPDATE rcpo SET lp = 1 WHERE idnNG = ? AND lp = 2", FRecipes["furtka"]});
    SqlWork->ExecSQL({"UPDATE rcng SET nieaktywna = 1 WHERE GUID = ?", FRecipes["rama"]});
    inStock("T-FARBA", 5);
    ASSERT_TRUE(needs.FromGoods(GoodsOf("T-RAMA"), 1));
    EXPECT_EQ(LinesOf(needs), "-T-FARBA 5, -T-STAL 10");
    useSubstitutes(false);
    for (const char *const goods : {"T-STAL", "T-FARBA"})
        SqlWork->ExecSQL({"DELETE FROM TowrPo WHERE idntowr = ?", GoodsOf(goods)});
}

/// Only what customers have given up is made no more.
TEST_F(TPlanner, WhatIsMadeForStockComesBackFromAnOrderWhole)
{
    const TSaveScope undone(*SqlWork->GetConnection());
    const QString fence = GoodsOf("PRZ-0002");
    const auto orders = SqlWork->OpenClientDataSet(
        {"CALL kelt_CreateTemp_ZamowieniaDlaPlannera(0, '', ?)", "p.idntowr = '" + fence + "'"});
    TShellEPlanProdNg plan;
    ASSERT_TRUE(plan.OpenForKeyWithDetails({}, omNew));
    ASSERT_TRUE(plan.Positions.AppendFromSource(*orders, TShellEPlanProdPo::amReplaceAll));
    EXPECT_GT(plan.Positions.AssignMissingRecipes(), 0);
    ASSERT_TRUE(plan.ApplyChanges());
    plan.Positions.AppendLike(plan.Positions.OpenPositions(fence).value(0), {{"ilosc", 3}, {"ilosc_pre", 3}});
    ASSERT_TRUE(plan.ApplyChanges());

    TShellPW_RW needs;
    const auto wanted = SqlWork->OpenClientDataSet(
        {"SELECT P.*, ilosc AS IloscPlan, ilosc AS Proponowana FROM planprodpo P WHERE idnNG = ? ORDER BY idn LIMIT 1",
         plan.KeyValue()});
    const QVariant all = SqlWork->GetValue({"SELECT SUM(ilosc) FROM planprodpo WHERE idnNG = ?", plan.KeyValue()});
    wanted->Edit();
    wanted->SetFieldValues("ilosc;IloscPlan;Proponowana", QVariantList{all, all, all});
    wanted->Post();
    TDZamowienia order;
    Build(order, needs, plan, *wanted);
    const QString key = order.GetDocObject().GetHeaderGUID();
    WriteOrder(key, {TSqlText("UPDATE zmpo SET ilosc = ilosc - 2 WHERE idnNG = ? AND MagTyp = 0", key)});
    EXPECT_EQ(SqlWork->GetFloatValue(
                  {"SELECT SUM(ilosc) FROM planprodpo WHERE idnNG = ? AND GuidZleceniaPo = ''", plan.KeyValue()}),
              2);

    // The customers give up, and then the hall does: the plan keeps what was to be made for stock, and no empty rows.
    const auto customers = SqlWork->OpenQuery({"SELECT DISTINCT P.idnNG FROM zmpo P JOIN operdoc K ON K.rodzaj = "
                                               "P.rodzaj AND K.Partner = 1 WHERE P.idntowr = ?",
                                               fence});
    for (; !customers->Eof(); customers->Next())
        ASSERT_TRUE(SetDocumentStatus((*customers)["idnNG"]->AsString(), 4, "zmng"));
    ASSERT_TRUE(SetDocumentStatus(key, 4, "zmng"));
    EXPECT_EQ(
        SqlWork->GetStringValue({"SELECT GROUP_CONCAT(ilosc + 0e0) FROM planprodpo WHERE idnNG = ?", plan.KeyValue()}),
        "1,2");
}

/// Nothing is made twice: neither what the planner left for later, nor what he typed into the order itself.
TEST_F(TPlanner, AnOrderThatMakesMoreLeavesLessInThePlan)
{
    FKeepsApart = true;
    NewGoods("T-KOSZ-M");
    NewGoods("T-DRUT");
    Recipe("kosz na magazyn", {"T-KOSZ-M 1", "T-DRUT 2"});
    for (const bool isSummed : {true, false}) {
        SCOPED_TRACE(isSummed);
        const TSaveScope undone(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"UPDATE TowrNg SET nie_agg_z_planer_do_zlec = ? WHERE symbol = 'T-KOSZ-M'", !isSummed});
        TShellEPlanProdNg plan;
        ASSERT_TRUE(plan.OpenForKeyWithDetails({}, omNew));
        for (const int quantity : {10, 6}) {
            plan.Positions.Append();
            plan.Positions["idnTowr"]->SetValue(GoodsOf("T-KOSZ-M"));
            plan.Positions["ilosc"]->SetValue(quantity);
            plan.Positions.Post();
        }
        ASSERT_TRUE(plan.ApplyChanges());
        const auto waiting = [&] {
            return SqlWork->GetFloatValue(
                {"SELECT SUM(ilosc) FROM planprodpo WHERE idnNG = ? AND GuidZleceniaPo = ''", plan.KeyValue()});
        };
        // 8 of the 16, or 7 of the 10 and 1 of the 6; and then one more of the first, in the order itself.
        const auto wanted = SqlWork->OpenClientDataSet(
            {isSummed ? "SELECT *, 8 AS ilosc, 16 AS IloscPlan, 16 AS Proponowana FROM (SELECT GUID, idnTowr, "
                        "RecepturaGUID FROM planprodpo WHERE idnNG = ? ORDER BY idn LIMIT 1) P"
                      : "SELECT GUID, idnTowr, RecepturaGUID, IF(ilosc = 10, 7, 1) AS ilosc, ilosc AS IloscPlan, ilosc "
                        "AS Proponowana FROM planprodpo WHERE idnNG = ? ORDER BY idn",
             plan.KeyValue()});
        TShellPW_RW needs;
        TDZamowienia order;
        Begin(order, needs, plan, *wanted);
        order.GetDocObject().MadeFor.clear(); // nobody can be asked here
        ASSERT_TRUE(order.Positions().Locate("MagTyp", int(mtReceipt)));
        order.Positions().Set("ilosc", order.Positions()["ilosc"]->AsDecimal() + 1);
        ASSERT_TRUE(order.GetDocObject().ApplyChanges());
        EXPECT_EQ(waiting(), 7);
        const QString key = order.GetDocObject().GetHeaderGUID();
        const auto change = [&](int more) {
            WriteOrder(key, {TSqlText("UPDATE zmpo SET ilosc = ilosc + ? WHERE idnNG = ? AND MagTyp = 0 ORDER BY lp "
                                      "LIMIT 1",
                                      more, key)});
            return waiting();
        };
        EXPECT_EQ(change(2), 5);
        EXPECT_EQ(change(5), 0);
        EXPECT_EQ(change(-8), 8);
        if (!isSummed) { // what one position no longer makes, another one may later
            WriteOrder(key,
                       {TSqlText("DELETE FROM zmpo WHERE idnNG = ? AND MagTyp = 0 ORDER BY lp DESC LIMIT 1", key)});
            EXPECT_EQ(waiting(), 9);
            EXPECT_EQ(change(9), 0);
            EXPECT_EQ(change(-8), 8);
        }
        WriteOrder(
            key, {TSqlText("UPDATE zmpo SET ilosc = ilosc + 2 WHERE idnNG = ? AND MagTyp = 0 ORDER BY lp LIMIT 1", key),
                  TSqlText("INSERT INTO zmpo (GUID, idnNG, rodzaj, MagTyp, idntowr, ilosc) SELECT ?, idnNG, 73, "
                           "2, idntowr, 2 FROM zmpo WHERE idnNG = ? AND MagTyp = 0 LIMIT 1",
                           NewGUIDString(), key)});
        EXPECT_EQ(waiting(), 8) << "the order takes them itself";
    }
}

/// Where 20 are ordered, 10 are planned, made and delivered: the customer still waits for the others. What he gets
/// before they are made comes from elsewhere.
TEST_F(TPlanner, WhatIsMadeAndDeliveredIsNoLongerPlanned)
{
    const QString waiting =
        SqlWork->GetStringValue("SELECT V.GUID FROM v_zam_do_planu V JOIN zmpo P ON P.GUID = V.GUID "
                                "WHERE V.otwarte > 2 ORDER BY V.otwarte DESC, V.GUID LIMIT 1");
    const auto open = [&] {
        return SqlWork->GetFloatValue({"SELECT otwarte FROM v_zam_oczekiwane WHERE GUID = ?", waiting});
    };
    const auto realise = [&](const QString &position, int quantity) {
        const auto before = SqlWork->GetFloatValue({"SELECT zrealizowano FROM zmpo WHERE GUID = ?", position});
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"CALL oper_Delta_Write('[]', '[]', JSON_ARRAY(JSON_ARRAY(?, ?, ?)), 0, 0)", position,
                          QVariant::fromValue(before), quantity});
        save.Commit();
    };
    const auto deliver = [&](int quantity) { realise(waiting, quantity); };
    const TDecimal ordered = open();
    TShellEPlanProdNg plan;
    ASSERT_TRUE(plan.OpenForKeyWithDetails({}, omNew));
    const auto orders = SqlWork->OpenClientDataSet(
        {"CALL kelt_CreateTemp_ZamowieniaDlaPlannera(0, '', ?)", "p.GUID = '" + waiting + "'"});
    ASSERT_TRUE(plan.Positions.AppendFromSource(*orders, TShellEPlanProdPo::amReplaceAll));
    plan.Positions.SetQuantity(plan.Positions.KeyValue(), 2);
    ASSERT_TRUE(plan.ApplyChanges());
    EXPECT_EQ(open(), ordered - 2);
    deliver(1);
    EXPECT_EQ(open(), ordered - 3);
    const QString order = NewGUIDString(), made = NewGUIDString();
    SqlWork->ExecSQL({"INSERT INTO zmng (GUID, rodzaj) VALUES (?, 73)", order});
    SqlWork->ExecSQL({"INSERT INTO zmpo (GUID, idnNG, rodzaj, MagTyp, idntowr, idnmagazyn, ilosc, Ilosc_Pierwotna) "
                      "SELECT ?, ?, 73, 0, idntowr, 77, 2, 2 FROM zmpo WHERE GUID = ?",
                      made, order, waiting});
    SqlWork->ExecSQL({"UPDATE planprodpo SET GuidZleceniaPo = ?, zlecono = 2 WHERE idnNG = ?", made, plan.KeyValue()});
    realise(made, 1);
    EXPECT_EQ(open(), ordered - 3);
    deliver(1); // of the plan
    EXPECT_EQ(open(), ordered - 3);
    deliver(1); // the other one is not made yet
    EXPECT_EQ(open(), ordered - 4);
    deliver(-1);
    EXPECT_EQ(open(), ordered - 4);
    // Where stock may be short, the receipt is sometimes written last.
    SqlWork->ExecSQL(
        {"INSERT INTO TowrPo (idntowr, magazyn, ilosc) SELECT idntowr, 77, -1 FROM zmpo WHERE GUID = ?", made});
    deliver(-1);
    deliver(1);
    EXPECT_EQ(open(), ordered - 3);
    deliver(1);
    EXPECT_EQ(open(), ordered - 4);
    realise(made, 1);
    EXPECT_EQ(open(), ordered - 3);
    SqlWork->ExecSQL("DELETE FROM TowrPo WHERE magazyn = 77");
    deliver(-3);
    EXPECT_EQ(open(), ordered - 2);
    SqlWork->ExecSQL({"UPDATE planprodpo SET GuidZleceniaPo = '', zlecono = 0 WHERE idnNG = ?", plan.KeyValue()});
    SqlWork->ExecSQL({"DELETE FROM zmpo WHERE GUID = ?", made});
    SqlWork->ExecSQL({"DELETE FROM zmng WHERE GUID = ?", order});

    // What a position no longer makes can be planned by others. It does not get it back from them.
    const auto planned = [&](int quantity) {
        plan.Positions.First();
        plan.Positions.SetQuantity(plan.Positions.KeyValue(), quantity);
        return plan.ApplyChanges();
    };
    ASSERT_TRUE(planned(1));
    EXPECT_EQ(open(), ordered - 1);
    TShellEPlanProdNg other;
    ASSERT_TRUE(other.OpenForKeyWithDetails({}, omNew));
    const auto rest = SqlWork->OpenClientDataSet(
        {"CALL kelt_CreateTemp_ZamowieniaDlaPlannera(0, '', ?)", "p.GUID = '" + waiting + "'"});
    ASSERT_TRUE(other.Positions.AppendFromSource(*rest, TShellEPlanProdPo::amReplaceAll));
    ASSERT_TRUE(other.ApplyChanges());
    ASSERT_TRUE(planned(2));
    ExpectBooksInOrder();
    EXPECT_EQ(open(), 0);
    other.GetDataSet()->Delete();
    ASSERT_TRUE(other.ApplyChanges());
    EXPECT_EQ(open(), ordered - 1);
    ASSERT_TRUE(planned(1) && planned(2));
    EXPECT_EQ(open(), ordered - 2);

    // A plan that is filled anew gets back what it had.
    const auto anew = SqlWork->OpenClientDataSet(
        {"CALL kelt_CreateTemp_ZamowieniaDlaPlannera(0, ?, ?)", plan.KeyValue(), "p.GUID = '" + waiting + "'"});
    EXPECT_EQ((*anew)["Ilosc"]->AsDecimal(), ordered);
    TShellEPlanProdNg gone;
    ASSERT_TRUE(gone.OpenForKeyWithDetails(plan.KeyValue(), omDelete));
    gone.GetDataSet()->Delete();
    ASSERT_TRUE(gone.ApplyChanges());
    EXPECT_EQ(open(), ordered);

    // What was planned after a delivery follows the order, too.
    deliver(1);
    {
        const TSaveScope undone(*SqlWork->GetConnection());
        const auto left = SqlWork->OpenClientDataSet(
            {"CALL kelt_CreateTemp_ZamowieniaDlaPlannera(0, '', ?)", "p.GUID = '" + waiting + "'"});
        TShellEPlanProdNg later;
        ASSERT_TRUE(later.OpenForKeyWithDetails({}, omNew));
        ASSERT_TRUE(later.Positions.AppendFromSource(*left, TShellEPlanProdPo::amReplaceAll));
        ASSERT_TRUE(later.ApplyChanges());
        const auto made = [&] {
            return SqlWork->GetFloatValue({"SELECT SUM(ilosc) FROM planprodpo WHERE idnNG = ?", later.KeyValue()});
        };
        EXPECT_EQ(made(), ordered - 1);
        const QString customers = SqlWork->GetStringValue({"SELECT idnNG FROM zmpo WHERE GUID = ?", waiting});
        WriteOrder(customers, {TSqlText("UPDATE zmpo SET ilosc = ilosc - 1 WHERE GUID = ?", waiting)});
        EXPECT_EQ(made(), ordered - 2);
        ASSERT_TRUE(SetDocumentStatus(customers, 4, "zmng"));
        EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM planprodpo WHERE idnNG = ?", later.KeyValue()}), 0)
            << "nothing is left to make";
    }
    deliver(-1);
}

/// Inputs with equal numbers stand in for each other. Those that are not taken use up nothing, and first choices go
/// first.
TEST_F(TPlanner, SubstitutesTakeOnlyWhatTheyStandInFor)
{
    SqlWork->ExecSQL("UPDATE IReg SET ValueB = 1 WHERE idkey = 'RecepturyAktywneZamiennikiWgLP'");
    for (const char *const goods : {"Z-BRAMA", "Z-FURTA", "Z-STAL", "Z-INNA", "Z-RAMA"})
        NewGoods(goods);
    Recipe("stal albo inna", {"Z-BRAMA 1", "Z-STAL 12", "Z-INNA 12"});
    Recipe("inna", {"Z-FURTA 1", "Z-INNA 5"});
    SqlWork->ExecSQL({"UPDATE rcpo SET lp = 1 WHERE idnNG = ?", FRecipes["stal albo inna"]});
    static const struct
    {
        int Gates, Doors, Steel, Other;
        const char *Issued;
    } cases[] = {
        {1, 1, 12, 5, "Z-STAL 12, Z-INNA 5"},
        {1, 1, 10, 17, "Z-INNA 17"},
        {1, 1, 10, 16, "Z-INNA brak 1, Z-INNA 5"},
        {2, 0, 12, 12, "Z-STAL 12, Z-INNA 12"},
        {3, 0, 12, 12, "Z-STAL 12, Z-INNA 12, Z-INNA brak 12"},
    };
    for (const auto &one : cases) {
        SqlWork->ExecSQL("DELETE FROM TowrPo WHERE idntowr IN (SELECT GUID FROM TowrNg WHERE symbol LIKE 'Z-%')");
        for (const auto &[goods, stock] : {std::pair("Z-STAL", one.Steel), std::pair("Z-INNA", one.Other)})
            SqlWork->ExecSQL({"INSERT INTO TowrPo (idntowr, magazyn, ilosc) VALUES (?, 1, ?)", GoodsOf(goods), stock});
        SqlWork->ExecSQL("CALL pr_realizacja_tools('INIT', '', 0)");
        const auto want = [&](const char *goods, const char *recipe) {
            SqlWork->ExecSQL({"INSERT INTO t_pw_wanted (idntowr, ilosc, RecepturaGUID) VALUES (?, 1, ?)",
                              GoodsOf(goods), FRecipes[recipe]});
        };
        for (int gate = 0; gate < one.Gates; ++gate)
            want("Z-BRAMA", "stal albo inna");
        for (int door = 0; door < one.Doors; ++door)
            want("Z-FURTA", "inna");
        QStringList issued;
        const auto lines = SqlWork->OpenQuery("CALL pr_realizacja_tools('ISSUE', '', 1)");
        for (; !lines->Eof(); lines->Next()) {
            const TDecimal missing = lines->FieldByName("IloscBrak")->AsDecimal();
            issued += lines->FieldByName("Symbol")->AsString() + (missing.IsZero() ? " " : " brak ") +
                      FormatNumber("0.###", missing.IsZero() ? lines->FieldByName("Ilosc")->AsDecimal() : missing);
        }
        EXPECT_EQ(issued.join(", "), one.Issued);
    }
    SqlWork->ExecSQL("DELETE FROM TowrPo WHERE idntowr IN (SELECT GUID FROM TowrNg WHERE symbol LIKE 'Z-%')");
    SqlWork->ExecSQL("UPDATE IReg SET ValueB = 0 WHERE idkey = 'RecepturyAktywneZamiennikiWgLP'");
}

TEST_F(TPlanner, PositionsJoinedFromWarehousesKeepTheirOrders)
{
    const auto open = [&](const char *what) {
        return SqlWork->GetStringValue(TSqlText("SELECT ") + what +
                                       " FROM v_zam_do_planu V JOIN zmpo P ON P.GUID = V.GUID WHERE P.towrsymb = "
                                       "'PRZ-0001'");
    };
    SqlWork->ExecSQL({"UPDATE zmpo SET magazynwys = 9 WHERE GUID = ?", open("MAX(V.GUID)")});
    TShellEPlanProdNg plan;
    ASSERT_TRUE(plan.OpenForKeyWithDetails({}, omNew));
    const auto orders =
        SqlWork->OpenClientDataSet("CALL kelt_CreateTemp_ZamowieniaDlaPlannera(1, 0, 'p.towrsymb = ''PRZ-0001''')");
    ASSERT_TRUE(plan.Positions.AppendFromSource(*orders, TShellEPlanProdPo::amReplaceAll));
    ASSERT_TRUE(plan.ApplyChanges());
    ASSERT_EQ(plan.Positions.GetDataSet()->RecordCount(), 2);
    // What goes from one warehouse to the other takes its orders along.
    Person.Expect([](QDialog &dialog) {
        auto &rows = static_cast<TClientDataSetBrowseShell &>(*dialog.findChild<TFGridList *>()->Shell());
        const TDecimal most = rows["F3"]->AsDecimal();
        rows.EditIfNeeded();
        rows["F3"]->SetValue(QVariant::fromValue(most - 1));
        rows["F9"]->SetValue(QVariant::fromValue(rows["F9"]->AsDecimal() + 1));
        rows.PostIfEditing();
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(ShowPlanByWarehouses(plan));
    ASSERT_TRUE(plan.ApplyChanges());
    EXPECT_EQ(open("COUNT(*)"), "0");
    TClientDataSet &positions = *plan.Positions.GetDataSet();
    positions.SetIndexFieldNames("ilosc"); // the sum goes behind what it was made of
    const QVariant planned = positions.Aggregate("Sum(ilosc)");
    plan.Positions.JoinWarehouses();
    ASSERT_EQ(positions.RecordCount(), 1);
    EXPECT_EQ(plan.Positions["ilosc"]->Value(), planned);
    ASSERT_TRUE(plan.ApplyChanges());
    EXPECT_EQ(open("COUNT(*)"), "0");
}

/// What customers have ordered is planned once, made from stock and taken to its warehouse: a story in chapters.
class TFences : public TPlanner
{
public:
    TDecimal Proposed() const
    {
        return SqlWork->GetFloatValue({"SELECT SUM(V.otwarte) FROM v_zam_do_planu V JOIN zmpo P ON P.GUID = V.GUID "
                                       "WHERE P.idntowr = ?",
                                       Fence});
    }

    void PlanOrders();
    void CopyPlan();
    void PlanOneLess();
    void ChangeCustomersOrder();
    void PlanTooLate();
    void MakeOrder();
    void ChangeQuantity();
    void MakeLess();
    void KeepWhatIsOrdered();
    void IssueAndReceive();
    void TransferProducts();

    QString Fence;
    TDecimal Ordered;
    TShellEPlanProdNg Plan;
    int Count = 0; // of its positions
    std::unique_ptr<TClientDataSet> Orders;
    TShellPW_RW Needs;
    TDZamowienia Order;
};

TEST_F(TFences, ArePlannedOnceAndMadeFromStock)
{
    for (const auto chapter :
         {&TFences::PlanOrders, &TFences::CopyPlan, &TFences::PlanOneLess, &TFences::ChangeCustomersOrder,
          &TFences::PlanTooLate, &TFences::MakeOrder, &TFences::ChangeQuantity, &TFences::MakeLess,
          &TFences::KeepWhatIsOrdered, &TFences::IssueAndReceive, &TFences::TransferProducts}) {
        (this->*chapter)();
        if (HasFatalFailure())
            return;
    }
}

void TFences::PlanOrders()
{
    Fence = GoodsOf("PRZ-0002");
    Ordered = Proposed();
    ASSERT_GT(Ordered, 0);
    ASSERT_TRUE(Plan.OpenForKeyWithDetails({}, omNew));
    Orders = SqlWork->OpenClientDataSet("CALL kelt_CreateTemp_ZamowieniaDlaPlannera(0, 0, '')");
    ASSERT_TRUE(Plan.Positions.AppendFromSource(*Orders, TShellEPlanProdPo::amReplaceAll));
    Count = Plan.Positions.GetDataSet()->RecordCount();
    // Once more adds nothing: each product is there.
    Plan.Positions.AppendFromSource(*Orders, TShellEPlanProdPo::amAddNew);
    EXPECT_EQ(Plan.Positions.GetDataSet()->RecordCount(), Count);
    EXPECT_GT(Plan.Positions.AssignMissingRecipes(), 0);
    ASSERT_TRUE(Plan.ApplyChanges());
    EXPECT_EQ(Proposed(), 0);
}

/// A plan's file begins another plan, which takes nobody's orders while this one has them.
void TFences::CopyPlan()
{
    QTemporaryDir folder;
    Plan.Positions.LocateKey(Plan.Positions.OpenPositions(Fence).value(0));
    Plan.Positions.EditIfNeeded();
    Plan.Positions["ilosc"]->SetValue(7); // typed by the planner
    Plan.Positions.Post();
    Plan.Positions.SaveToXMLFile(folder.filePath("plan.xml"));
    {
        const TSaveScope undone(*SqlWork->GetConnection());
        SqlWork->ExecSQL(
            {"CALL kelt_planner_prod_WIZ_Tools('delete.from.planprodpo', '', '', ?, '', '')", Plan.KeyValue()});
        TShellEPlanProdNg again;
        ASSERT_TRUE(again.OpenForKeyWithDetails({}, omNew));
        EXPECT_TRUE(again.Positions.AddFromFile(folder.filePath("plan.xml")));
        EXPECT_TRUE(again.ApplyChanges());
        EXPECT_EQ(Proposed(), 0);
    }
    TShellEPlanProdNg copy;
    ASSERT_TRUE(copy.OpenForKeyWithDetails({}, omNew));
    ExpectTold(Person, "albo jest to w innym planie", "OK");
    EXPECT_TRUE(copy.Positions.AddFromFile(folder.filePath("plan.xml")));
    EXPECT_EQ(copy.Positions.GetDataSet()->RecordCount(), Count);
    copy.Positions.LocateKey(copy.Positions.OpenPositions(Fence).value(0));
    EXPECT_EQ(copy.Positions["ilosc"]->AsDecimal(), 7);
    EXPECT_TRUE(copy.ApplyChanges());
}

/// What is not made waits for another plan.
void TFences::PlanOneLess()
{
    Plan.Positions.SetQuantity(Plan.Positions.OpenPositions(Fence).value(0), Ordered - 1);
    ASSERT_TRUE(Plan.ApplyChanges());
    EXPECT_EQ(Proposed(), 1);
    // It may come back to the same plan, beside what is there for others.
    const auto rest = SqlWork->OpenClientDataSet("CALL kelt_CreateTemp_ZamowieniaDlaPlannera(0, 0, '')");
    Plan.Positions.AppendFromSource(*rest, TShellEPlanProdPo::amReplaceValues);
    EXPECT_EQ(Plan.Positions.GetDataSet()->RecordCount(), Count + 1);
    ASSERT_TRUE(Plan.ApplyChanges());
    EXPECT_EQ(Proposed(), 0);
}

/// The plan follows the customer: a part that becomes a position of its own, another day, other goods.
void TFences::ChangeCustomersOrder()
{
    const QVariantList planned = SqlWork->GetRowValues(
        {"SELECT P.idnNG, P.GUID, P.ilosc FROM zmpo P JOIN v_planprodpo_zam Z ON Z.zmpoGUID = P.GUID WHERE "
         "P.idntowr = ? AND P.ilosc > 1 AND P.zrealizowano = 0 LIMIT 1",
         Fence});
    ASSERT_FALSE(planned.isEmpty());
    TDZamowienia customers;
    ASSERT_TRUE(customers.OpenDocument(planned[0].toString()));
    TShlZmPo &position = customers.Positions();
    ASSERT_TRUE(position.LocateKey(planned[1]));
    position.AppendPart();
    position.Set("ilosc", 1);
    position.Post();
    ASSERT_TRUE(position.LocateKey(planned[1]));
    position.Set("ilosc", planned[2].value<TDecimal>() - 1);
    position.Post();
    ASSERT_TRUE(customers.GetDocObject().ApplyChanges());
    EXPECT_EQ(Proposed(), 0);

    // He wants it sooner: so does the plan.
    const auto planFor = [&](const QDate &day) {
        const TSaveScope undone(*SqlWork->GetConnection());
        WriteOrder(planned[0].toString(),
                   {TSqlText("UPDATE zmpo SET terminrealizacji = ? WHERE idnNG = ?", day.startOfDay(), planned[0])});
        return SqlWork
            ->GetValue({"SELECT MIN(terminrealizacji) FROM planprodpo WHERE idnNG = ? AND idnTowr = ?", Plan.KeyValue(),
                        Fence})
            .toDate();
    };
    const QDate soon = QDate::currentDate().addDays(-400);
    EXPECT_EQ(planFor(soon), soon);

    // Once the customer wants other goods there, nothing is made for him. (Nobody saves that here.)
    const auto made = [&] {
        return SqlWork->GetFloatValue(
            {"SELECT SUM(ilosc) FROM planprodpo WHERE idnNG = ? AND idnTowr = ?", Plan.KeyValue(), Fence});
    };
    const TDecimal whole = made();
    const TSaveScope undone(*SqlWork->GetConnection());
    WriteOrder(planned[0].toString(),
               {TSqlText("UPDATE zmpo SET idntowr = (SELECT GUID FROM TowrNg WHERE symbol = 'BLG-0001') WHERE GUID = ?",
                         planned[1])});
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM v_planprodpo_zam WHERE zmpoGUID = ?", planned[1]}), 0);
    EXPECT_EQ(made(), whole - planned[2].value<TDecimal>() + 1);
}

/// A colleague who has read the same orders hears that they are taken.
void TFences::PlanTooLate()
{
    TShellEPlanProdNg late;
    ASSERT_TRUE(late.OpenForKeyWithDetails({}, omNew));
    late.Positions.AppendFromSource(*Orders, TShellEPlanProdPo::amReplaceAll);
    EXPECT_THROW(late.ApplyChanges(), EDatabaseError);
}

/// Two colleagues make an order of the same positions: one is refused.
void TFences::MakeOrder()
{
    const auto wanted = SqlWork->OpenClientDataSet(
        {"SELECT P.*, ilosc AS IloscPlan, ilosc AS Proponowana FROM planprodpo P WHERE idnNG = ? AND idnTowr = ?",
         Plan.KeyValue(), Fence});
    TDZamowienia same;
    TShellPW_RW sameNeeds;
    Begin(same, sameNeeds, Plan, *wanted); // by a colleague
    Build(Order, Needs, Plan, *wanted);
    EXPECT_THROW(same.GetDocObject().ApplyChanges(), EDatabaseError);
    same.GetDocObject().CloseAll();
    EXPECT_EQ(SqlWork->GetIntegerValue(
                  {"SELECT COUNT(*) FROM planprodpo WHERE idnNG = ? AND GuidZleceniaPo <> ''", Plan.KeyValue()}),
              2);
}

/// Another quantity of the product takes other quantities of material.
void TFences::ChangeQuantity()
{
    const auto materials = [&] {
        return SqlWork->GetStringValue(
            {"SELECT GROUP_CONCAT(ilosc ORDER BY Lp) FROM zmpo WHERE idnNG = ? AND MagTyp = ?",
             Order.GetDocObject().GetHeaderGUID(), int(mtIssue)});
    };
    const QString needed = materials();
    const auto issue = [&](int part) {
        SqlWork->ExecSQL({"UPDATE zmpo SET zrealizowano = ilosc * ? WHERE idnNG = ? AND MagTyp = ?", part,
                          Order.GetDocObject().GetHeaderGUID(), int(mtIssue)});
    };
    static const struct
    {
        int Change, Issued;
        bool NeedsOthers;
    } changes[]{{1, 0, true}, {-1, 0, false}, {-1, 1, false}, {1, 1, false}}; // what was issued already does for both
    for (const auto &[change, issued, needsOthers] : changes) {
        issue(issued);
        TDZamowienia changed;
        ASSERT_TRUE(changed.OpenDocument(Order.GetDocObject().GetHeaderGUID()));
        TShlZmPo &product = changed.Positions();
        ASSERT_TRUE(product.Locate("MagTyp", int(mtReceipt)));
        product.EditIfNeeded();
        product.Set("ilosc", QVariant::fromValue(product["ilosc"]->AsDecimal() + change));
        product.Post();
        ExpectTold(Person, "zmienić też ilość materiałów", "Tak");
        ASSERT_TRUE(changed.GetDocObject().ApplyChanges());
        EXPECT_EQ(materials() != needed, needsOthers);
    }
    issue(0);
}

/// What an order makes less waits in the plan, until it makes it after all. (Nobody saves that here.)
void TFences::MakeLess()
{
    const TSaveScope undone(*SqlWork->GetConnection());
    const QString key = Order.GetDocObject().GetHeaderGUID();
    const auto waiting = [&] {
        EXPECT_EQ(Proposed(), 0);
        ExpectBooksInOrder();
        return SqlWork->GetFloatValue(
            {"SELECT SUM(V.ilosc) FROM planprodpo P JOIN v_planprodpo_zam V ON V.planpoGUID = P.GUID WHERE "
             "P.idnNG = ? AND P.idnTowr = ? AND P.GuidZleceniaPo = ''",
             Plan.KeyValue(), Fence});
    };
    for (const auto &[change, left] : {std::pair(-2, 2), {1, 1}, {1, 0}}) {
        WriteOrder(key, {TSqlText("UPDATE zmpo SET ilosc = ilosc + ?, status = 32 WHERE idnNG = ? AND idntowr = ? "
                                  "AND MagTyp = 0",
                                  change, key, Fence)});
        EXPECT_EQ(waiting(), left);
        EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT MAX(status) FROM zmpo WHERE idnNG = ?", key}), 0)
            << "its strips are printed anew";
    }
    // A part that becomes a position of its own is made all the same.
    WriteOrder(key,
               {TSqlText("INSERT INTO zmpo (GUID, idnNG, rodzaj, MagTyp, idntowr, idnmagazyn, RecepturaGUID, ilosc, "
                         "Ilosc_Pierwotna) SELECT ?, idnNG, 73, 0, idntowr, idnmagazyn, RecepturaGUID, 1, 1 FROM zmpo "
                         "WHERE idnNG = ? AND idntowr = ? AND MagTyp = 0",
                         NewGUIDString(), key, Fence),
                TSqlText("UPDATE zmpo SET ilosc = ilosc - 1 WHERE idnNG = ? AND idntowr = ? AND MagTyp = 0 AND "
                         "ilosc > 1",
                         key, Fence)});
    EXPECT_EQ(waiting(), 0);
    for (const int status : {4, 1}) { // called off, and taken up again
        ASSERT_TRUE(SetDocumentStatus(key, status, "zmng"));
        EXPECT_EQ(waiting(), status == 4 ? Ordered : 0);
    }
    // Nothing comes back for customers who have given up meanwhile.
    const auto customers = SqlWork->OpenClientDataSet(
        {"SELECT DISTINCT Z.idnNG FROM v_planprodpo_zam V JOIN zmpo Z ON Z.GUID = V.zmpoGUID WHERE V.idnNG = ?",
         Plan.KeyValue()});
    for (; !customers->Eof(); customers->Next())
        SetDocumentStatus((*customers)["idnNG"]->AsString(), 4, "zmng");
    ASSERT_TRUE(SetDocumentStatus(key, 4, "zmng"));
    EXPECT_EQ(SqlWork->GetFloatValue({"SELECT SUM(ilosc) FROM planprodpo WHERE idnNG = ? AND idnTowr = ? AND "
                                      "GuidZleceniaPo = ''",
                                      Plan.KeyValue(), Fence}),
              0);
}

/// What is on an order stays as it is, in the order and in the plan.
void TFences::KeepWhatIsOrdered()
{
    // Nothing can be added to an order by somebody who only looks at it.
    TDZamowienia seen;
    seen.GetDocObject().SetSource(&Needs);
    EXPECT_FALSE(seen.GetDocObject().ActivateByState(omOther, Order.GetDocObject().GetHeaderGUID()));

    Plan.RefreshRecord();
    Plan.Positions.First();
    while (!Plan.Positions.IsOrdered() && !Plan.Positions.Eof())
        Plan.Positions.Next();
    ASSERT_TRUE(Plan.Positions.IsOrdered());
    EXPECT_THROW(Plan.Positions.GetDataSet()->Delete(), EError);
    const TDecimal ordered = Plan.Positions["ilosc"]->AsDecimal();
    Plan.Positions.EditIfNeeded();
    EXPECT_THROW(Plan.Positions["ilosc"]->SetText("77"), EError);
    EXPECT_EQ(Plan.Positions["ilosc"]->AsDecimal(), ordered) << "and bars nothing else";
    Plan.Positions.Post();
    // Nor does it go with its Plan, while the customer waits: it would be proposed again.
    TShellEPlanProdNg gone;
    ASSERT_TRUE(gone.OpenForKeyWithDetails(Plan.KeyValue(), omDelete));
    gone.GetDataSet()->Delete();
    EXPECT_THROW(gone.ApplyChanges(), EDatabaseError);
}

/// Issued and received = realised on the order = the change of stock.
void TFences::IssueAndReceive()
{
    const auto stock = [&] {
        return SqlWork->GetFloatValue({"SELECT SUM(ilosc) FROM TowrPo WHERE idntowr = ?", Fence});
    };
    const TDecimal before = stock();
    const QString key = Order.GetDocObject().GetHeaderGUID();
    for (const int direction : {int(mtIssue), int(mtReceipt)}) {
        const auto header = SqlWork->OpenClientDataSet({"SELECT * FROM zmng WHERE GUID = ?", key});
        const auto positions =
            SqlWork->OpenClientDataSet({"SELECT P.*, P.ilosc AS DoRealizacji, P.ilosc AS MogeZrealizowac FROM zmpo P "
                                        "WHERE idnNG = ? AND MagTyp = ? ORDER BY Lp",
                                        key, direction});
        ASSERT_FALSE(positions->IsEmpty());
        TOrderSource source(*header, *positions);
        TDSprzedaz document;
        ASSERT_TRUE(document.NewDocument(source.Start(), &source));
        EXPECT_TRUE(document.GetDocObject().ApplyChanges());
    }
    EXPECT_EQ(stock(), before + Ordered);
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM zmpo WHERE idnNG = ? AND zrealizowano <> ilosc", key}),
              0);
}

/// A plan that wants the products in another warehouse has them taken there.
void TFences::TransferProducts()
{
    SqlWork->ExecSQL({"UPDATE planprodpo SET domagazynu = 9 WHERE idnNG = ?", Plan.KeyValue()});
    Person.Expect([](QDialog &ways) {
        EXPECT_TRUE(TTestUser::Sees(ways, "Pozycja 1 z 1"));
        TTestUser::Press(ways, "Anuluj");
    });
    EXPECT_FALSE(TransferPlannedProducts(Plan.KeyValueAsString()));
}

TEST_F(TPlanner, AnotherProductOfAnOrderTakesItsOwnMaterials)
{
    for (const char *const goods : {"T-OKNO", "T-DRZWI", "T-SZYBA", "T-ZAMEK"})
        NewGoods(goods);
    Recipe("okno", {"T-OKNO 1", "T-SZYBA 2"});
    Recipe("drzwi", {"T-DRZWI 1", "T-ZAMEK 3"});
    TShellPW_RW needs;
    ASSERT_TRUE(needs.FromGoods(GoodsOf("T-OKNO"), 5));
    TDZamowienia order;
    order.GetDocObject().SetSource(&needs);
    ASSERT_TRUE(order.NewDocument(needs.Start()) && order.GetDocObject().ApplyChanges());
    const QString key = order.GetDocObject().GetHeaderGUID();

    TDZamowienia changed;
    ASSERT_TRUE(changed.OpenDocument(key));
    TShlZmPo &product = changed.Positions();
    ASSERT_TRUE(product.Locate("idntowr", GoodsOf("T-OKNO")));
    product.EditIfNeeded();
    product.Set("idntowr", GoodsOf("T-DRZWI"));
    product.Set("RecepturaGUID", "");
    product.Post();
    ExpectTold(Person, "było 0", "Tak");
    ASSERT_TRUE(changed.GetDocObject().ApplyChanges());
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(G.symbol, ' ', FORMAT(P.ilosc, 0) ORDER BY 1) FROM zmpo P "
                                       "JOIN TowrNg G ON G.GUID = P.idntowr WHERE P.idnNG = ?",
                                       key}),
              "T-DRZWI 5,T-ZAMEK 15");

    // So does another recipe; and what one position of a material can't give back, the next one does.
    Recipe("drzwi z szybą", {"T-DRZWI 1", "T-ZAMEK 1", "T-SZYBA 4"});
    const auto change = [&](const char *field, const QVariant &value) {
        TDZamowienia again;
        ASSERT_TRUE(again.OpenDocument(key));
        ASSERT_TRUE(again.Positions().Locate("idntowr", GoodsOf("T-DRZWI")));
        again.Positions().EditIfNeeded();
        again.Positions().Set(field, value);
        again.Positions().Post();
        ExpectTold(Person, "zmienić też ilość materiałów", "Tak");
        ASSERT_TRUE(again.GetDocObject().ApplyChanges());
    };
    const auto materials = [&] {
        return SqlWork->GetStringValue({"SELECT GROUP_CONCAT(G.symbol, ' ', FORMAT(P.ilosc, 0) ORDER BY P.idn) FROM "
                                        "zmpo P JOIN TowrNg G ON G.GUID = P.idntowr WHERE P.idnNG = ? AND MagTyp = ?",
                                        key, int(mtIssue)});
    };
    change("RecepturaGUID", FRecipes["drzwi z szybą"]);
    EXPECT_EQ(materials(), "T-ZAMEK 5,T-SZYBA 20");
    SqlWork->ExecSQL({"UPDATE zmpo SET zrealizowano = ilosc WHERE idnNG = ? AND MagTyp = ?", key, int(mtIssue)});
    change("ilosc", 3);
    EXPECT_EQ(materials(), "T-ZAMEK 5,T-SZYBA 20");

    // What the recipe takes since then comes for the new ones.
    SqlWork->ExecSQL(
        {"INSERT INTO rcpo (GUID, idnNG, lp, priorytet, IdnTowr, Ilosc, Magazyn) VALUES (?, ?, 9, 1, ?, 2, 1)",
         NewGUIDString(), FRecipes["drzwi z szybą"], GoodsOf("T-OKNO")});
    change("ilosc", 8);
    EXPECT_EQ(materials(), "T-ZAMEK 8,T-SZYBA 32,T-OKNO 10");
    SqlWork->ExecSQL({"UPDATE zmpo SET zrealizowano = 0 WHERE idnNG = ?", key});
}

/// Products are known by their recipe. Whoever types a material, too, types all of them.
TEST_F(TPlanner, AProductTypedIntoAnOrderIsMadeWithItsMaterials)
{
    for (const char *const goods : {"T-PŁOTEK", "T-ZAWIAS", "T-SWORZEŃ"})
        NewGoods(goods);
    Recipe("płotek", {"T-PŁOTEK 1", "T-ZAWIAS 2"});
    Recipe("zawias", {"T-ZAWIAS 1", "T-SWORZEŃ 1"}); // which one gate takes from stock
    TDZamowienia order;
    TGUI_EOppoZmpo position(*order.GetDocObject().GetNgDataSet(), *order.GetDocObject().GetPoDataSet());
    const auto type = [&](const char *goods, int quantity, const QString &recipe = {}) {
        order.Positions().Append();
        EXPECT_TRUE(position.SetTypedGoods(goods, false));
        order.Positions().Set("RecepturaGUID", recipe);
        order.Positions().Set("ilosc", quantity);
        order.Positions().Post();
    };
    const auto saved = [&] {
        order.GetDocObject().Interactive = true;
        EXPECT_TRUE(order.GetDocObject().ApplyChanges());
        return SqlWork->GetStringValue({"SELECT GROUP_CONCAT(MagTyp, ' ', FORMAT(ilosc, 0) ORDER BY lp) FROM zmpo "
                                        "WHERE idnNG = ?",
                                        order.GetDocObject().GetHeaderGUID()});
    };
    const TNgTransact start{.Kind = dkZlecenieProdukcyjne, .SourceWarehouse = 1, .TargetWarehouse = 1};
    ASSERT_TRUE(order.NewDocument(start));
    type("T-PŁOTEK", 5);
    type("T-ZAWIAS", 7);
    EXPECT_EQ(saved(), "0 5,2 7");

    ASSERT_TRUE(order.NewDocument(start));
    type("T-SWORZEŃ", 0); // by mistake
    order.GetDocObject().Set("magazynwys", 2);
    type("T-PŁOTEK", 5);
    ExpectTold(Person, "Czy dopisać materiały", "Tak");
    EXPECT_EQ(saved(), "0 5,2 10");
    EXPECT_EQ(order.Positions().GetDataSet()->Lookup("idntowr", GoodsOf("T-PŁOTEK"), "idnmagazyn"), 2);
    EXPECT_EQ(order.Positions().GetDataSet()->Lookup("idntowr", GoodsOf("T-ZAWIAS"), "idnmagazyn"), 1);
    ASSERT_TRUE(order.Positions().Locate("idntowr", GoodsOf("T-PŁOTEK")));
    order.Positions().Set("ilosc", 3); // it is divided
    type("T-PŁOTEK", 2, FRecipes["płotek"]);
    EXPECT_EQ(saved(), "0 3,2 10,0 2");
    ASSERT_TRUE(order.Positions().Locate("ilosc", 2));
    order.Positions().Set("ilosc", 4);
    ExpectTold(Person, "T-PŁOTEK: 7, było 5", "Tak");
    EXPECT_EQ(saved(), "0 3,2 14,0 4");

    ASSERT_TRUE(order.NewDocument(start));
    type("T-PŁOTEK", 5);
    ExpectTold(Person, "Czy dopisać materiały", "Nie");
    EXPECT_EQ(saved(), "0 5");
    ASSERT_TRUE(order.OpenDocument(order.GetDocObject().GetHeaderGUID()));
    order.Positions().Set("RecepturaGUID", FRecipes["płotek"]);
    EXPECT_EQ(saved(), "0 5");
    order.Positions().Set("ilosc", 6);
    ExpectTold(Person, "zmienić też ilość materiałów", "Tak");
    EXPECT_EQ(saved(), "0 6,2 12") << "there were none for the others either";
}

/// Frames are sold, and made for tables.
TEST_F(TPlanner, AHalfProductThatIsWantedBesidesItsProductTakesItsMaterialsOnce)
{
    FKeepsApart = true;
    for (const char *const goods : {"T-RAMKA", "T-RURKA", "T-STOLIK"})
        NewGoods(goods);
    Recipe("ramka", {"T-RAMKA 1", "T-RURKA 8"});
    Recipe("stolik", {"T-STOLIK 1", "T-RAMKA 1 0 - ramka"});
    TDZamowienia order;
    const auto expect = [&](const char *question, const char *lines) { SaveOrder(order, question, lines); };
    TypeOrder(order, {{"T-RAMKA", 4}, {"T-STOLIK", 2}});
    expect("Czy dopisać materiały", "+T-RAMKA 6, +T-STOLIK 2, -T-RAMKA 2, -T-RURKA 48");

    const auto change = [&](const char *goods, int from, int to) {
        ASSERT_TRUE(
            order.Positions().Locate("idntowr;ilosc;MagTyp", QVariantList{GoodsOf(goods), from, int(mtReceipt)}));
        order.Positions().Set("ilosc", to);
    };
    change("T-STOLIK", 2, 3);
    expect("zmienić też ilość materiałów", "+T-RAMKA 7, +T-STOLIK 3, -T-RAMKA 3, -T-RURKA 56");
    change("T-STOLIK", 3, 1);
    change("T-RAMKA", 4, 6);
    expect("zmienić też ilość materiałów", "+T-RAMKA 7, +T-STOLIK 1, -T-RAMKA 1, -T-RURKA 56");
    change("T-STOLIK", 1, 0);
    change("T-RAMKA", 6, 5);
    expect("zmienić też ilość materiałów", "+T-RAMKA 5, -T-RURKA 40");
}

/// Whichever was typed first. Cutting is set up for each.
TEST_F(TPlanner, AStruckOutProductTakesItsSetUpAlong)
{
    FKeepsApart = true;
    for (const char *const goods : {"T-DESECZKA", "T-PIŁOWANIE", "T-PALETA"})
        NewGoods(goods);
    Recipe("deseczka", {"T-DESECZKA 1", "T-PIŁOWANIE 0.04 0.25"});
    Recipe("paleta", {"T-PALETA 1", "T-DESECZKA 4 0 - deseczka"});
    QList<std::pair<const char *, int>> products{{"T-DESECZKA", 30}, {"T-PALETA", 5}};
    for (const int turn : {1, 2}) {
        SCOPED_TRACE(turn);
        TDZamowienia order;
        TypeOrder(order, products);
        std::ranges::reverse(products);
        SaveOrder(order, "Czy dopisać materiały", "+T-DESECZKA 50, +T-PALETA 5, -T-DESECZKA 20, -T-PIŁOWANIE 2.5");
        ASSERT_TRUE(order.Positions().Locate("idntowr", GoodsOf("T-PALETA")));
        order.Positions().GetDataSet()->Delete();
        SaveOrder(order, "zmienić też ilość materiałów", "+T-DESECZKA 30, -T-PIŁOWANIE 1.45");
    }
}

TEST_F(TPlanner, WhatWasAddedToAnOrderKeepsItsMaterialsApart)
{
    for (const char *const goods : {"T-STÓŁ", "T-BLAT"})
        NewGoods(goods);
    Recipe("stół", {"T-STÓŁ 1", "T-BLAT 2"});
    const QDate today = QDate::currentDate();
    QString key;
    for (const auto &[quantity, days] : {std::pair(6, 7), {26, 30}}) {
        TShellPW_RW needs;
        const auto wanted = SqlWork->OpenClientDataSet({"SELECT ? AS idnTowr, ? AS ilosc, ? AS TerminRealizacji",
                                                        GoodsOf("T-STÓŁ"), quantity, today.addDays(days)});
        ASSERT_TRUE(needs.FromDataSet(*wanted));
        AddToOrder(needs, key);
    }
    const auto change = [&](int from, int to) {
        TDZamowienia order;
        EXPECT_TRUE(order.OpenDocument(key));
        EXPECT_TRUE(order.Positions().Locate("MagTyp;ilosc", QVariantList{int(mtReceipt), from}));
        order.Positions().EditIfNeeded();
        order.Positions().Set("ilosc", to);
        order.Positions().Post();
        ExpectTold(Person, "zmienić też ilość materiałów", "Tak");
        EXPECT_TRUE(order.GetDocObject().ApplyChanges());
        return SqlWork->GetStringValue(
            {"SELECT GROUP_CONCAT(FORMAT(ilosc, 0) ORDER BY lp) FROM zmpo WHERE idnNG = ?", key});
    };
    EXPECT_EQ(change(26, 20), "6,12,20,40");
    EXPECT_EQ(change(6, 8), "8,16,20,40");
    SqlWork->ExecSQL({"UPDATE zmpo SET terminrealizacji = ? WHERE idnNG = ? AND ilosc = 20 AND MagTyp = ?",
                      today.addDays(7), key, int(mtReceipt)}); // its materials are due later now
    EXPECT_EQ(change(20, 22), "8,16,22,44");
}

/// Ten benches take 20 bolts, ten bins 30. Whoever strikes some out has them from elsewhere.
TEST_F(TPlanner, AProductThatIsMadeLessGivesBackItsOwnMaterials)
{
    for (const char *const goods : {"T-ŁAWKA", "T-ŚMIETNIK", "T-ŚRUBKA"})
        NewGoods(goods);
    Recipe("ławka", {"T-ŁAWKA 1", "T-ŚRUBKA 2"});
    Recipe("śmietnik", {"T-ŚMIETNIK 1", "T-ŚRUBKA 3"});
    static const struct
    {
        bool IsJoined; // a plan adds up what both take
        const char *Struck;
        int Left, BenchTakesNow;
        const char *Product;
        int Quantity;
        const char *Bolts;
    } cases[]{{false, "śmietnik", 0, 2, "T-ŁAWKA", 6, "12"}, {false, "śmietnik", 0, 2, "T-ŁAWKA", 0, ""},
              {false, "ławka", 0, 2, "T-ŁAWKA", 6, "30"},    {false, "ławka", 5, 2, "T-ŁAWKA", 0, "30"},
              {true, "ławka", 15, 2, "T-ŁAWKA", 6, "12"},    {true, "ławka", 15, 2, "T-ŚMIETNIK", 8, "15"},
              {false, "", 0, 2, "T-ŚMIETNIK", 8, "20,24"},   {false, "", 0, 3, "T-ŁAWKA", 0, "30"},
              {false, "", 0, 3, "T-ŁAWKA", 8, "20,30"}};
    for (const auto &[isJoined, struck, left, benchTakesNow, product, quantity, bolts] : cases) {
        SCOPED_TRACE(testing::Message() << struck << ' ' << left << ' ' << benchTakesNow << ' ' << product);
        TDZamowienia order;
        TShellPW_RW needs;
        if (isJoined) {
            const auto wanted = SqlWork->OpenClientDataSet(
                {"SELECT GUID AS idnTowr, 10 AS ilosc FROM TowrNg WHERE symbol IN ('T-ŁAWKA', 'T-ŚMIETNIK') "
                 "ORDER BY symbol"});
            ASSERT_TRUE(needs.FromDataSet(*wanted));
            order.GetDocObject().SetSource(&needs);
            ASSERT_TRUE(order.NewDocument(needs.Start()));
            order.GetDocObject().SetSource(nullptr);
        } else {
            TypeOrder(order, {{"T-ŁAWKA", 10}, {"T-ŚMIETNIK", 10}});
            order.GetDocObject().Interactive = true;
            ExpectTold(Person, "Czy dopisać materiały", "Tak");
        }
        ASSERT_TRUE(order.GetDocObject().ApplyChanges());
        const QString key = order.GetDocObject().GetHeaderGUID();
        ASSERT_TRUE(order.OpenDocument(key));
        if (*struck) {
            ASSERT_TRUE(order.Positions().Locate("MagTyp;RcNgGuid", QVariantList{int(mtIssue), FRecipes[struck]}));
            order.Positions().Set("ilosc", left);
            ASSERT_TRUE(order.GetDocObject().ApplyChanges());
            ASSERT_TRUE(order.OpenDocument(key));
        }
        const auto takes = [&](int count) {
            SqlWork->ExecSQL({"UPDATE rcpo SET Ilosc = ? WHERE idnNG = ? AND przychod = 0", count, FRecipes["ławka"]});
        };
        takes(benchTakesNow);
        ASSERT_TRUE(order.Positions().Locate("idntowr", GoodsOf(product)));
        order.Positions().Set("ilosc", quantity);
        ExpectTold(Person, "zmienić też ilość materiałów", "Tak");
        ASSERT_TRUE(order.GetDocObject().ApplyChanges());
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(ilosc + 0e0 ORDER BY lp) FROM zmpo WHERE idnNG = ? "
                                           "AND MagTyp = ?",
                                           key, int(mtIssue)}),
                  bolts);
        takes(2);
    }
}

/// The sample's panels and railings share a profile, of which one panel takes 7.2 or 8.2 m, and gusset plates, which
/// are cut from one sheet.
TEST_F(TPlanner, WhatIsTypedForAProductIsNoBusinessOfTheOthers)
{
    struct TTyped
    {
        const char *Goods;
        double Was, Now; // -28.8 is taken; struck out, if 0
    };
    const struct
    {
        QList<std::pair<const char *, int>> Products;
        QList<QList<TTyped>> Edits; // each is saved
        const char *Shown, *Lines;  // all that is made, and what is left of that material
        bool IsPlanned = false;     // a plan adds up what they need
    } cases[]{
        {{{"PRZ-0001", 4}, {"PRZ-0002", 3}},
         {{{"PRK-0003", -24.6, 0}}, {{"PRZ-0001", 4, 6}, {"PRZ-0002", 3, 1}}},
         "PRK-0003",
         "6,1,43.2,24"},
        {{{"PRZ-0001", 6}, {"PRZ-0002", 1}},
         {{{"PRK-0003", -43.2, 0}, {"PRZ-0001", 6, 4}, {"PRZ-0002", 1, 3}}},
         "PRK-0003",
         "4,3,16,24.6"},
        {{{"PRZ-0001", 4}, {"PRZ-0002", 3}},
         {{{"PRK-0003", -28.8, 0}, {"PRZ-0001", 4, 2}, {"PRZ-0002", 3, 2}}},
         "PRK-0003",
         "2,2,8,16.4"},
        {{{"PRZ-0001", 9}, {"PRZ-0002", 3}},
         {{{"PRK-0003", -24.6, 0}, {"PRZ-0001", 9, 2}, {"PRZ-0002", 3, 2}}},
         "PRK-0003",
         "2,2,14.4,8"},
        {{{"PRZ-0001", 4}, {"PRZ-0002", 3}},
         {{{"PRK-0003", -28.8, 0}}, {{"PRZ-0001", 4, 6}}},
         "PRK-0003",
         "6,3,24,24.6,14.4"},
        {{{"PRZ-0001", 1}, {"PRZ-0002", 5}},
         {{{"BLG-0006", -7.68, 0}}, {{"PRZ-0002", 5, 2}}},
         "BLG-0006",
         "1,2,4,15.36"},
        {{{"PRZ-0001", 5}, {"BAL-0001", 6}},
         {{{"BLG-0006", -38.4, 0}}, {{"BAL-0001", 6, 3}}},
         "BLG-0006",
         "5,3,20,4,7.68"},
        {{{"PRZ-0001", 5}, {"PRZ-0002", 3}},
         {{{"BLG-0006", -23.04, 0}}, {{"PRZ-0001", 5, 3}, {"BLA-0001", 20, 12}}},
         "BLG-0006",
         "3,3,12,23.04"},
        // Typed for one of them
        {{{"PRZ-0002", 4}, {"BAL-0001", 6}},
         {{{"PRZ-0002", 4, 2}, {"PRK-0003", -32.8, 10}}},
         "PRK-0003",
         "2,6,10,19,8"},
        {{{"PRZ-0002", 4}, {"BAL-0001", 6}},
         {{{"PRK-0003", -32.8, 10}}, {{"PRZ-0002", 4, 2}}},
         "PRK-0003",
         "2,6,10,19,8"},
        {{{"PRZ-0002", 4}, {"BAL-0001", 6}},
         {{{"PRK-0003", -19, 60}, {"PRK-0003", -32.8, 0}}, {{"PRZ-0002", 4, 2}}},
         "PRK-0003",
         "2,6,60,8"},
        {{{"PRZ-0001", 4}}, {{{"PRZ-0001", 4, 3}, {"PRK-0003", -28.8, 50}}}, "PRK-0003", "3,50,12"},
        {{{"PRZ-0001", 4}}, {{{"PRZ-0001", 4, 6}, {"PRK-0003", -28.8, 30}}}, "PRK-0003", "6,30,24"},
        {{{"PRZ-0001", 4}, {"PRZ-0002", 3}, {"BLA-0001", 25}},
         {{{"PRZ-0002", 3, 5}, {"BLA-0001", 25, 40}}},
         "BLG-0006",
         "4,5,40,16,30.72,38.4,76.8"},
        {{{"PRZ-0002", 6}, {"BLA-0001", 25}}, {{{"PRZ-0002", 6, 2}}}, "BLG-0006", "2,25,15.36,48"},
        {{{"PRZ-0002", 6}, {"BLA-0001", 25}}, {{{"BLA-0001", 25, 10}}}, "BLG-0006", "6,10,46.08,19.2"},
        {{{"BLA-0001", 25}, {"PRZ-0002", 6}},
         {{{"PRZ-0002", 6, 2}}, {{"BLA-0001", 25, 10}}},
         "BLG-0006",
         "10,2,19.2,15.36"},
        {{{"PRZ-0002", 4}, {"BLA-0001", 10}, {"PRZ-0001", 3}},
         {{{"BLA-0001", 10, 4}}},
         "BLG-0006",
         "4,4,3,30.72,7.68,12,23.04"},
        {{{"PRZ-0002", 4}, {"PRZ-0001", 3}, {"BLA-0001", 10}},
         {{{"BLA-0001", 10, 4}}},
         "BLG-0006",
         "4,3,4,30.72,12,23.04,7.68"},
        {{{"BLA-0001", 6}, {"PRZ-0001", 4}},
         {{{"PRZ-0001", 4, 1}}, {{"PRZ-0001", 1, 3}}},
         "BLG-0006",
         "18,34.56,3",
         true},
        // A half-product that comes from elsewhere, or is made for nothing
        {{{"PRZ-0001", 2}, {"PRZ-0002", 4}},
         {{{"BLA-0001", -8, 0}}, {{"PRZ-0002", 4, 1}}},
         "BLG-0006",
         "2,1,8,15.36,7.68"},
        {{{"PRZ-0001", 4}, {"PRZ-0002", 3}, {"BAL-0001", 6}},
         {{{"BLA-0001", 16, 0}}, {{"PRZ-0001", 4, 2}}},
         "BLG-0006",
         "2,3,6,23.04,8,15.36"},
    };
    for (const auto &[products, edits, shown, lines, isPlanned] : cases) {
        SCOPED_TRACE(testing::Message() << shown << ' ' << lines);
        TDZamowienia order;
        SaveNewOrder(order, products, isPlanned);
        const QString key = order.GetDocObject().GetHeaderGUID();
        for (const auto &edit : edits) {
            bool isMadeOtherwise = false;
            for (const auto &[goods, was, now] : edit) {
                ASSERT_TRUE(order.Positions().Locate(
                    "towrsymb;ilosc;MagTyp", QVariantList{goods, std::abs(was), int(was > 0 ? mtReceipt : mtIssue)}));
                isMadeOtherwise |= was > 0;
                if (now > 0)
                    order.Positions().Set("ilosc", now);
                else
                    order.Positions().GetDataSet()->Delete();
            }
            if (isMadeOtherwise)
                ExpectTold(Person, "zmienić też ilość materiałów", "Tak");
            ASSERT_TRUE(order.GetDocObject().ApplyChanges());
        }
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(ilosc + 0e0 ORDER BY lp) FROM zmpo WHERE idnNG = ? "
                                           "AND (MagTyp = ? OR towrsymb = ?)",
                                           key, int(mtReceipt), shown}),
                  lines);
    }
}

/// As long as nobody types a material, an order has what its products take, or what was issued already. Each story is
/// another one, and always the same.
TEST_F(TPlanner, MaterialsFollowTheProductsHoweverOftenTheseAreChanged)
{
    struct TProduct
    {
        const char *Goods;
        double Profile, Sheet; // that one of them takes
        int Step;              // sheets are cut into whole plates
        int Ordered = 0;
    };
    const int first = qEnvironmentVariableIntValue("STORY"); // others are told by hand
    for (int story = first; story < first + 8; ++story) {
        QRandomGenerator random(story);
        std::vector<TProduct> known{
            {"PRZ-0001", 7.2, 7.68, 1}, {"PRZ-0002", 8.2, 7.68, 1}, {"BAL-0001", 9.5 / 3, 2.56, 3}};
        const TProduct plate{"BLA-0001", 0, 1.92, 1, 5};        // the others take it, too
        const auto takesPlates = [&](const TProduct &product) { // the others cut theirs themselves
            return product.Goods != plate.Goods && QLatin1String(product.Goods) != u"PRZ-0002";
        };
        std::ranges::shuffle(known, random);
        QList<TProduct> products(known.begin(), known.end() - random.bounded(2)),
            others(known.begin() + products.size(), known.end());
        QList<std::pair<const char *, int>> typed;
        const auto quantity = [&](const TProduct &product) { return product.Step * int(random.bounded(1, 8)); };
        for (TProduct &product : products)
            product.Ordered = quantity(product);
        if (random.bounded(3) == 0)
            products.insert(random.bounded(2), plate);
        for (const TProduct &product : std::as_const(products))
            typed += {product.Goods, product.Ordered};
        TDZamowienia order;
        const bool isPlanned = random.bounded(2) == 0;
        SaveNewOrder(order, typed, isPlanned);
        const QString key = order.GetDocObject().GetHeaderGUID();
        QString told = QString(isPlanned ? "%1 planned" : "%1 typed").arg(story);
        for (const auto &[goods, ordered] : std::as_const(typed))
            told += QString(" %1 %2").arg(goods).arg(ordered);
        for (int edit = 0; edit < 4; ++edit) {
            if (const char *const issued = random.bounded(2) == 0 ? "PRK-0003" : "BLG-0006"; random.bounded(2) == 0) {
                SqlWork->ExecSQL({"UPDATE zmpo SET zrealizowano = GREATEST(zrealizowano, ROUND(ilosc * 0.7, 1)) "
                                  "WHERE idnNG = ? AND MagTyp = ? AND towrsymb = ? ORDER BY Lp LIMIT 1",
                                  key, int(mtIssue), issued});
                told += QString(", issued ") + issued;
            }
            ASSERT_TRUE(order.OpenDocument(key));
            bool isChanged = false;
            double profile = 0, sheet = 0;
            int plates = 0;
            for (TProduct &product : products) {
                const bool isGone = product.Ordered > 0 && edit > 0 && random.bounded(6) == 0;
                const int now = product.Ordered == 0 || isGone ? 0 : quantity(product);
                if (now != product.Ordered && product.Goods != plate.Goods) {
                    isChanged = true;
                    const int before = product.Ordered;
                    ASSERT_TRUE(
                        order.Positions().Locate("towrsymb;MagTyp", QVariantList{product.Goods, int(mtReceipt)}));
                    product.Ordered = now;
                    if (isGone && !others.isEmpty()) {
                        product = others.takeLast();
                        product.Ordered = quantity(product);
                        TGUI_EOppoZmpo position(*order.GetDocObject().GetNgDataSet(),
                                                *order.GetDocObject().GetPoDataSet());
                        EXPECT_TRUE(position.SetTypedGoods(product.Goods, false));
                        told += QString(" now ") + product.Goods;
                    }
                    if (product.Ordered > 0)
                        order.Positions().Set("ilosc", product.Ordered);
                    else
                        order.Positions().GetDataSet()->Delete();
                    // He may know what it takes, and type that, too.
                    const auto platesFor = [&](int pieces) { return std::round(pieces * product.Sheet / plate.Sheet); };
                    int alike = 0;
                    order.Positions().ReadEachPosition([&] {
                        alike += order.Positions()["towrsymb"]->AsString() == plate.Goods &&
                                 order.Positions()["MagTyp"]->AsInteger() == mtReceipt &&
                                 order.Positions()["ilosc"]->AsFloat() == platesFor(before);
                    });
                    if (!isPlanned && !isGone && takesPlates(product) && alike == 1 && random.bounded(3) == 0) {
                        order.Positions().Locate("towrsymb;MagTyp;ilosc",
                                                 QVariantList{plate.Goods, int(mtReceipt), platesFor(before)});
                        order.Positions().Set("ilosc", platesFor(now));
                        told += " with its plates";
                    }
                }
                told += QString(" %1").arg(product.Ordered);
                profile += product.Ordered * product.Profile;
                sheet += product.Ordered * product.Sheet;
                if (takesPlates(product))
                    plates +=
                        product.Ordered * int(std::lround(product.Sheet / plate.Sheet * product.Step)) / product.Step;
            }
            if (const auto more = std::ranges::find(products, plate.Goods, &TProduct::Goods);
                more != products.end() && random.bounded(2) == 0) {
                const int now = int(random.bounded(1, 9));
                ASSERT_TRUE(order.Positions().Locate("towrsymb;MagTyp", QVariantList{plate.Goods, int(mtReceipt)}));
                order.Positions().Set("ilosc", now + (isPlanned ? plates : 0));
                isChanged |= now != more->Ordered;
                sheet += (now - more->Ordered) * plate.Sheet;
                more->Ordered = now;
                told += QString(" plates %1").arg(now + (isPlanned ? plates : 0));
            }
            if (!isChanged)
                continue;
            ExpectTold(Person, "zmienić też ilość materiałów", "Tak");
            ASSERT_TRUE(order.GetDocObject().ApplyChanges());
            for (const auto &[goods, need] : {std::pair("PRK-0003", profile), {"BLG-0006", sheet}}) {
                const QVariantList there = SqlWork->GetRowValues(
                    {"SELECT SUM(ilosc), SUM(zrealizowano) FROM zmpo WHERE idnNG = ? AND MagTyp = ? AND towrsymb = ?",
                     key, int(mtIssue), goods});
                EXPECT_NEAR(there[0].toDouble(), std::max(need, there[1].toDouble()), 0.011)
                    << goods << ": " << qPrintable(told);
            }
        }
        SqlWork->ExecSQL({"UPDATE zmpo SET zrealizowano = 0 WHERE idnNG = ?", key});
    }
}

TEST_F(TPlanner, AMistypedQuantityThatIsMendedLeavesTheMaterials)
{
    TDZamowienia order;
    SaveNewOrder(order, {{"PRZ-0001", 2}}, true);
    const QString key = order.GetDocObject().GetHeaderGUID();
    const auto materials = [&] {
        return SqlWork->GetStringValue({"SELECT GROUP_CONCAT(towrsymb, ' ', ilosc + 0e0 ORDER BY lp) FROM zmpo "
                                        "WHERE idnNG = ? AND MagTyp = ?",
                                        key, int(mtIssue)});
    };
    const QString before = materials();
    const char question[] = "zmienić też ilość materiałów";
    const auto type = [&](int panels, const char *answer) {
        EXPECT_TRUE(order.OpenDocument(key) && order.Positions().Locate("towrsymb", "PRZ-0001"));
        order.Positions().Set("ilosc", panels);
        ExpectTold(Person, question, answer);
        return order.GetDocObject().ApplyChanges();
    };
    EXPECT_FALSE(type(5, "Anuluj")) << "he has seen that it is wrong";
    ExpectTold(Person, question, "Nie");
    EXPECT_TRUE(order.GetDocObject().ApplyChanges());
    EXPECT_TRUE(type(2, "Tak"));
    EXPECT_EQ(materials(), before);
    EXPECT_TRUE(type(1, "Nie"));
    EXPECT_TRUE(type(2, "Tak"));
    EXPECT_EQ(materials(), before);

    // Nor does it count what they were refused for, whatever he types then.
    for (const int refused : {1, 4, 9}) {
        EXPECT_TRUE(type(refused, "Nie"));
        EXPECT_TRUE(type(3, "Tak"));
        EXPECT_EQ(
            SqlWork->GetIntegerValue({"SELECT ilosc * 10 FROM zmpo WHERE idnNG = ? AND towrsymb = 'PRK-0003'", key}),
            216)
            << refused;
        EXPECT_TRUE(type(2, "Tak"));
        EXPECT_EQ(materials(), before) << refused;
    }
}

/// Four panels and three railings have their materials; more of both were refused.
TEST_F(TPlanner, WhatWasRefusedForOneProductStaysSoWhenAnotherChanges)
{
    static const struct
    {
        int Panels, Railings;
        const char *Materials;
    } cases[]{{7, 5, "76.8,75"}, {4, 5, "53.76,53.4"}, {7, 8, "115.2,116"}};
    for (const bool isPlanned : {false, true})
        for (const auto &[panels, railings, materials] : cases) {
            TDZamowienia order;
            SaveNewOrder(order, {{"PRZ-0001", 4}, {"PRZ-0002", 3}}, isPlanned);
            const QString key = order.GetDocObject().GetHeaderGUID();
            const auto change = [&](int panels, int railings, const char *answer) {
                EXPECT_TRUE(order.OpenDocument(key));
                for (const auto &[goods, quantity] : {std::pair("PRZ-0001", panels), {"PRZ-0002", railings}}) {
                    EXPECT_TRUE(order.Positions().Locate("towrsymb", goods));
                    order.Positions().Set("ilosc", quantity);
                }
                ExpectTold(Person, "zmienić też ilość materiałów", answer);
                EXPECT_TRUE(order.GetDocObject().ApplyChanges());
            };
            change(6, 5, "Nie");
            change(panels, railings, "Tak");
            EXPECT_EQ(
                SqlWork->GetStringValue(
                    {"SELECT GROUP_CONCAT(ilosc + 0e0 ORDER BY towrsymb) FROM (SELECT towrsymb, SUM(ilosc) AS "
                     "ilosc FROM zmpo WHERE idnNG = ? AND towrsymb IN ('BLG-0006', 'PRK-0003') GROUP BY towrsymb) "
                     "sums",
                     key}),
                materials);
        }
}

/// Three racks take eight angles, so each quantity is rounded.
TEST_F(TPlanner, EachProductOfAnOrderChangesItsOwnMaterials)
{
    FKeepsApart = true;
    for (const char *const goods : {"T-REGAŁ", "T-PÓŁKA", "T-KĄTOWNIK-R"})
        NewGoods(goods);
    Recipe("regał", {"T-REGAŁ 3", "T-KĄTOWNIK-R 8"});
    Recipe("półka", {"T-PÓŁKA 1", "T-KĄTOWNIK-R 2"});
    TShellPW_RW needs;
    const auto wanted =
        SqlWork->OpenClientDataSet({"SELECT GUID AS idnTowr, IF(symbol = 'T-REGAŁ', 4, 8) AS ilosc FROM TowrNg "
                                    "WHERE symbol IN ('T-REGAŁ', 'T-PÓŁKA') ORDER BY symbol DESC"});
    ASSERT_TRUE(needs.FromDataSet(*wanted));
    TDZamowienia order;
    order.GetDocObject().SetSource(&needs);
    ASSERT_TRUE(order.NewDocument(needs.Start()) && order.GetDocObject().ApplyChanges());
    const QString key = order.GetDocObject().GetHeaderGUID();
    order.GetDocObject().SetSource(nullptr);
    static const struct
    {
        int Racks, Shelves;
        const char *Lines;
    } cases[]{{5, 10, "5,13.33,10,20"}, {3, 3, "3,8,3,6"}, {5, 2, "5,13.33,2,4"}, {4, 8, "4,10.67,8,16"}};
    for (const auto &[racks, shelves, lines] : cases) {
        ASSERT_TRUE(order.OpenDocument(key));
        for (const auto &[goods, quantity] : {std::pair("T-REGAŁ", racks), {"T-PÓŁKA", shelves}}) {
            ASSERT_TRUE(order.Positions().Locate("idntowr", GoodsOf(goods)));
            order.Positions().Set("ilosc", quantity);
        }
        order.Positions().GetDataSet()->SetIndexFieldNames("ilosc"); // as the planner likes to see them
        ExpectTold(Person, "zmienić też ilość materiałów", "Tak");
        ASSERT_TRUE(order.GetDocObject().ApplyChanges());
        EXPECT_EQ(
            SqlWork->GetStringValue({"SELECT GROUP_CONCAT(ilosc + 0e0 ORDER BY lp) FROM zmpo WHERE idnNG = ?", key}),
            lines);
    }
}

/// Whether half-products stand on the order or not, it takes the same materials and makes the same products.
TEST_F(TPlanner, AnOrderKeepsWhatItsHalfProductsNeed)
{
    for (const bool apart : {false, true}) {
        FKeepsApart = apart;
        const QString nr = apart ? "-2" : "-1";
        for (const char *const goods : {"T-BRAMA", "T-STOPA", "T-BLACHA", "T-PROFIL"})
            NewGoods(goods + nr);
        Recipe("stopa" + nr, {"T-STOPA" + nr + " 1", "T-BLACHA" + nr + " 3"});
        Recipe("brama" + nr, {"T-BRAMA" + nr + " 1", "T-STOPA" + nr + " 2 0 - stopa" + nr, "T-PROFIL" + nr + " 10"});
        const QString gate = GoodsOf("T-BRAMA" + nr);
        QString key;
        const auto add = [&](int quantity) {
            TShellPW_RW needs;
            EXPECT_TRUE(needs.FromGoods(gate, quantity));
            TDZamowienia order;
            order.GetDocObject().SetSource(&needs);
            EXPECT_TRUE(key.isEmpty() ? order.NewDocument(needs.Start()) : order.OpenDocument(key));
            EXPECT_TRUE(order.GetDocObject().ApplyChanges());
            key = order.GetDocObject().GetHeaderGUID();
        };
        const auto change = [&](int from, int to) {
            TDZamowienia order;
            EXPECT_TRUE(order.OpenDocument(key));
            EXPECT_TRUE(order.Positions().Locate("idntowr;ilosc", QVariantList{gate, from}));
            if (to == 0)
                order.Positions().GetDataSet()->Delete();
            else {
                order.Positions().EditIfNeeded();
                order.Positions().Set("ilosc", to);
                order.Positions().Post();
            }
            ExpectTold(Person, "zmienić też ilość materiałów", "Tak");
            EXPECT_TRUE(order.GetDocObject().ApplyChanges());
        };
        /// "BRAMA 8, BLACHA -48"; half-products as they are made and taken.
        const auto lines = [&] {
            return SqlWork->GetStringValue(
                {"SELECT GROUP_CONCAT(line ORDER BY line SEPARATOR ', ') FROM (SELECT CONCAT(MID(G.symbol, 3, "
                 "LENGTH(G.symbol) - 4), ' ', FORMAT(SUM(IF(P.MagTyp = 0, P.ilosc, -P.ilosc)), 0)) AS line FROM zmpo "
                 "P JOIN TowrNg G ON G.GUID = P.idntowr WHERE P.idnNG = ? GROUP BY G.GUID, P.MagTyp) S",
                 key});
        };
        const QString feet[]{", STOPA -16, STOPA 16", ", STOPA -8, STOPA 8", ", STOPA -22, STOPA 22"};
        add(8);
        EXPECT_EQ(lines(), "BLACHA -48, BRAMA 8, PROFIL -80" + (apart ? feet[0] : QString()));
        change(8, 4);
        EXPECT_EQ(lines(), "BLACHA -24, BRAMA 4, PROFIL -40" + (apart ? feet[1] : QString()));
        change(4, 8);
        EXPECT_EQ(lines(), "BLACHA -48, BRAMA 8, PROFIL -80" + (apart ? feet[0] : QString()));

        // Under way, more of them need all that they are made of.
        SqlWork->ExecSQL({"UPDATE zmpo SET zrealizowano = ilosc WHERE idnNG = ?", key});
        add(3);
        EXPECT_EQ(lines(), "BLACHA -66, BRAMA 11, PROFIL -110" + (apart ? feet[2] : QString()));
        SqlWork->ExecSQL({"UPDATE zmpo SET zrealizowano = 0 WHERE idnNG = ?", key});
        change(3, 0);
        EXPECT_EQ(lines(), "BLACHA -48, BRAMA 8, PROFIL -80" + (apart ? feet[0] : QString()));
        change(8, 0);
        EXPECT_EQ(lines(), "");
    }
}

/// Posts that have come in took their steel, however few gates are still wanted. More gates take them first.
TEST_F(TPlanner, HalfProductsThatAreThereKeepWhatTheyTook)
{
    FKeepsApart = true;
    for (const char *const goods : {"T-WROTA", "T-SŁUPEK", "T-PŁASKOWNIK", "T-CIĘCIE"})
        NewGoods(goods);
    Recipe("słupek", {"T-SŁUPEK 1", "T-PŁASKOWNIK 2", "T-CIĘCIE 1 5"}); // the saw is set up once
    Recipe("wrota", {"T-WROTA 1", "T-SŁUPEK 2 0 - słupek", "T-PŁASKOWNIK 3"});
    TShellPW_RW needs;
    ASSERT_TRUE(needs.FromGoods(GoodsOf("T-WROTA"), 3));
    TDZamowienia order;
    order.GetDocObject().SetSource(&needs);
    ASSERT_TRUE(order.NewDocument(needs.Start()) && order.GetDocObject().ApplyChanges());
    const QString key = order.GetDocObject().GetHeaderGUID();
    SqlWork->ExecSQL({"UPDATE zmpo SET zrealizowano = ilosc WHERE idnNG = ? AND idntowr = ? AND MagTyp = ?", key,
                      GoodsOf("T-SŁUPEK"), int(mtReceipt)});
    const struct
    {
        QString Change; // of the first gates; "+": others are added; "-": all are taken off; "!": the steel is issued
        const char *Lines; // made, taken
    } cases[]{{"1", "6 2 15"},  {"3", "6 6 21"},  {"2", "6 4 18"},  {"3", "6 6 21"}, {"4", "8 8 28"},
              {"1", "6 2 15"},  {"+2", "6 6 21"}, {"+1", "8 8 28"}, {"-", "6 12"},   {"+3", "12 6 33"},
              {"!", "12 6 33"}, {"-", "6 33"},    {"+3", "12 6 33"}};
    bool isOneRun = true;
    for (const auto &[change, lines] : cases) {
        SCOPED_TRACE(change.toStdString());
        const bool isAdded = change[0] == u'+', isIssued = change == u"!";
        if (isIssued)
            SqlWork->ExecSQL(
                {"UPDATE zmpo SET zrealizowano = ilosc WHERE idnNG = ? AND idntowr = ?", key, GoodsOf("T-PŁASKOWNIK")});
        TShellPW_RW more;
        if (isAdded) {
            ASSERT_TRUE(more.FromGoods(GoodsOf("T-WROTA"), change.toInt()));
            order.GetDocObject().SetSource(&more);
        }
        ASSERT_TRUE(order.OpenDocument(key));
        order.GetDocObject().SetSource(nullptr);
        if (change == u"-")
            while (order.Positions().Locate("idntowr", GoodsOf("T-WROTA")))
                order.Positions().GetDataSet()->Delete();
        else if (!isAdded && !isIssued) {
            ASSERT_TRUE(order.Positions().Locate("idntowr", GoodsOf("T-WROTA")));
            order.Positions().Set("ilosc", change);
        }
        if (!isAdded && !isIssued)
            ExpectTold(Person, "zmienić też ilość materiałów", "Tak");
        ASSERT_TRUE(order.GetDocObject().ApplyChanges());
        EXPECT_EQ(SqlWork->GetStringValue(
                      {"SELECT GROUP_CONCAT(ilosc ORDER BY symbol DESC, MagTyp SEPARATOR ' ') FROM (SELECT G.symbol, "
                       "P.MagTyp, FORMAT(SUM(P.ilosc), 0) AS ilosc FROM zmpo P JOIN TowrNg G ON G.GUID = P.idntowr "
                       "WHERE P.idnNG = ? AND G.symbol NOT IN ('T-WROTA', 'T-CIĘCIE') GROUP BY G.symbol, P.MagTyp) S",
                       key}),
                  lines);
        isOneRun &= !isAdded;
        if (isOneRun) {
            EXPECT_EQ(SqlWork->GetIntegerValue(
                          {"SELECT SUM(ilosc) FROM zmpo WHERE idnNG = ? AND idntowr = ?", key, GoodsOf("T-CIĘCIE")}),
                      5 + QString(lines).section(u' ', 0, 0).toInt());
        }
    }
    SqlWork->ExecSQL({"UPDATE zmpo SET zrealizowano = 0 WHERE idnNG = ?", key});
}

/// Two gates get their posts from elsewhere: the order makes fewer posts, and needs steel for no more than these.
TEST_F(TPlanner, HalfProductsThatAreNoLongerTakenNeedNothing)
{
    FKeepsApart = true;
    for (const char *const goods : {"T-FURTA", "T-SŁUP", "T-CEOWNIK"})
        NewGoods(goods);
    Recipe("słup", {"T-SŁUP 1", "T-CEOWNIK 3"});
    Recipe("furta", {"T-FURTA 1", "T-SŁUP 2 0 - słup", "T-CEOWNIK 1"});
    TShellPW_RW needs;
    ASSERT_TRUE(needs.FromGoods(GoodsOf("T-FURTA"), 5));
    TDZamowienia order;
    order.GetDocObject().SetSource(&needs);
    ASSERT_TRUE(order.NewDocument(needs.Start()) && order.GetDocObject().ApplyChanges());
    const QString key = order.GetDocObject().GetHeaderGUID();
    order.GetDocObject().SetSource(nullptr);
    ASSERT_TRUE(order.OpenDocument(key));
    for (const int direction : {int(mtIssue), int(mtReceipt)}) {
        ASSERT_TRUE(order.Positions().Locate("idntowr;MagTyp", QVariantList{GoodsOf("T-SŁUP"), direction}));
        order.Positions().Set("ilosc", 6);
    }
    ExpectTold(Person, "zmienić też ilość materiałów", "Tak");
    ASSERT_TRUE(order.GetDocObject().ApplyChanges());
    EXPECT_EQ(SqlWork->GetFloatValue(
                  {"SELECT SUM(ilosc) FROM zmpo WHERE idnNG = ? AND idntowr = ?", key, GoodsOf("T-CEOWNIK")}),
              5 + 6 * 3);
}

TEST_F(TPlanner, GoodsThatComeToAnOrderAreDueWhenThePlannerSays)
{
    for (const char *const goods : {"T-SKRZYNIA", "T-OKUCIE"})
        NewGoods(goods);
    Recipe("skrzynia", {"T-SKRZYNIA 1", "T-OKUCIE 4"});
    const QDate today = QDate::currentDate();
    QString key;
    for (const int days : {20, 30}) {
        TShellPW_RW needs;
        ASSERT_TRUE(needs.FromGoods(GoodsOf("T-SKRZYNIA"), 5));
        needs.DueDate = today.addDays(days);
        AddToOrder(needs, key);
    }
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(DATEDIFF(terminrealizacji, ?) ORDER BY lp) FROM zmpo "
                                       "WHERE idnNG = ?",
                                       today, key}),
              "20,20,30,30");
}

TEST_F(TPlanner, WhatAnOrderTakesSinceThenComesFromItsOwnWarehouse)
{
    for (const char *const goods : {"T-RUSZT", "T-PRĘT-R", "T-OBEJMA-R"})
        NewGoods(goods);
    Recipe("ruszt", {"T-RUSZT 1", "T-PRĘT-R 4"});
    SqlWork->ExecSQL({"UPDATE rcpo SET Magazyn = 0 WHERE idnNG = ?", FRecipes["ruszt"]});
    TShellPW_RW needs;
    needs.UsualWarehouse = 2;
    ASSERT_TRUE(needs.FromGoods(GoodsOf("T-RUSZT"), 3));
    TDZamowienia order;
    order.GetDocObject().SetSource(&needs);
    ASSERT_TRUE(order.NewDocument(needs.Start()) && order.GetDocObject().ApplyChanges());
    const QString key = order.GetDocObject().GetHeaderGUID();
    SqlWork->ExecSQL({"INSERT INTO rcpo (GUID, idnNG, lp, IdnTowr, Ilosc) VALUES (?, ?, 9, ?, 2)", NewGUIDString(),
                      FRecipes["ruszt"], GoodsOf("T-OBEJMA-R")});
    ASSERT_TRUE(order.OpenDocument(key));
    order.GetDocObject().SetSource(nullptr);
    ASSERT_TRUE(order.Positions().Locate("idntowr", GoodsOf("T-RUSZT")));
    order.Positions().Set("ilosc", 5);
    ExpectTold(Person, "zmienić też ilość materiałów", "Tak");
    ASSERT_TRUE(order.GetDocObject().ApplyChanges());
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', ROUND(ilosc), idnmagazyn, magazynwys) FROM zmpo WHERE "
                                       "idnNG = ? AND idntowr = ?",
                                       key, GoodsOf("T-OBEJMA-R")}),
              "4 2 2");
}

/// What is cut off comes into stock, too.
TEST_F(TPlanner, WhatComesOutBesideAProductIsNoProductOfItsOwn)
{
    for (const char *const goods : {"T-RAMPA", "T-ODPAD", "T-KĄTOWNIK"})
        NewGoods(goods);
    Recipe("rampa", {"T-RAMPA 1", "T-ODPAD 2", "T-KĄTOWNIK 10"});
    SqlWork->ExecSQL({"UPDATE rcpo SET przychod = 1 WHERE idnNG = ? AND lp = 1", FRecipes["rampa"]});
    TShellPW_RW needs;
    ASSERT_TRUE(needs.FromGoods(GoodsOf("T-RAMPA"), 8));
    TDZamowienia order;
    order.GetDocObject().SetSource(&needs);
    ASSERT_TRUE(order.NewDocument(needs.Start()) && order.GetDocObject().ApplyChanges());
    ASSERT_TRUE(order.Positions().Locate("idntowr", GoodsOf("T-RAMPA")));
    order.Positions().Set("ilosc", 4);
    ExpectTold(Person, "zmienić też ilość materiałów", "Tak");
    ASSERT_TRUE(order.GetDocObject().ApplyChanges());
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(FORMAT(ilosc, 0) ORDER BY lp) FROM zmpo WHERE idnNG = ?",
                                       order.GetDocObject().GetHeaderGUID()}),
              "4,8,40");
}

/// The material stands in the opening balance, and nobody has reckoned the recipe yet.
TEST_F(TPlanner, WhatWasNeverBoughtHasItsPriceToo)
{
    const QString plate = NewGoods("T-PŁYTA"), box = NewGoods("T-SKRZYNKA");
    Recipe("skrzynka", {"T-SKRZYNKA 1", "T-PŁYTA 8"});
    TDSprzedaz opening;
    ASSERT_TRUE(opening.NewDocument({.Kind = dkBilansMagazynu, .TargetWarehouse = 1}));
    opening.AddPosition(plate, 40, D("13.45"));
    ASSERT_TRUE(opening.GetDocObject().ApplyChanges());

    TShellPW_RW needs;
    ASSERT_TRUE(needs.FromGoods(box, 1));
    TDZamowienia order;
    order.GetDocObject().SetSource(&needs);
    ASSERT_TRUE(order.NewDocument(needs.Start()) && order.GetDocObject().ApplyChanges());
    const auto realise = [&](TMagTyp direction) {
        const QString key = order.GetDocObject().GetHeaderGUID();
        const auto header = SqlWork->OpenClientDataSet({"SELECT * FROM zmng WHERE GUID = ?", key});
        const auto positions =
            SqlWork->OpenClientDataSet({"SELECT * FROM zmpo WHERE idnNG = ? AND MagTyp = ?", key, int(direction)});
        TOrderSource source(*header, *positions);
        TDSprzedaz document;
        return document.NewDocument(source.Start(), &source) && document.GetDocObject().ApplyChanges();
    };
    EXPECT_TRUE(realise(mtIssue));
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', FORMAT(wartnet, 2), FORMAT(zysk, 2)) FROM v_obroty WHERE "
                                       "idntowr = ? AND rodzaj = ?",
                                       plate, int(dkRW)}),
              "107.60 0.00");
    ExpectTold(Person, "receptur tych wyrobów: T-SKRZYNKA.");
    EXPECT_FALSE(realise(mtReceipt));
    ExpectTold(Person, "107,60");
    ReckonRecipes({FRecipes["skrzynka"]});
    SqlWork->ExecSQL({"UPDATE zmpo SET reserve = 1 WHERE idntowr = ?", box}); // as in an order typed by hand
    EXPECT_TRUE(realise(mtReceipt));
    EXPECT_EQ(SqlWork->GetFloatValue({"SELECT SUM(wartosc) FROM TowrPo WHERE idntowr IN (?, ?)", plate, box}), 538);
    EXPECT_TRUE(CheckSalePriceFloor(box, "T-SKRZYNKA", dkFaktura, 107).contains("107,60"));
}

TEST_F(TPlanner, AnOrderNamesEachRecipeOfAProduct)
{
    for (const char *const goods : {"T-PŁOT", "T-FURTKA", "T-DESKA", "T-PRĘT"})
        NewGoods(goods);
    Recipe("z-desek", {"T-PŁOT 1", "T-DESKA 10"});
    Recipe("z-prętów", {"T-PŁOT 1", "T-PRĘT 20"});
    Recipe("furtka", {"T-FURTKA 1", "T-PŁOT 2 0 - z-prętów"});
    TShellPW_RW needs;
    const auto wanted = SqlWork->OpenClientDataSet(
        {"SELECT ? AS idnTowr, 16 AS ilosc, ? AS RecepturaGUID UNION ALL SELECT ?, 4, ? UNION ALL SELECT ?, 3, ?",
         GoodsOf("T-PŁOT"), FRecipes["z-desek"], GoodsOf("T-PŁOT"), FRecipes["z-prętów"], GoodsOf("T-FURTKA"),
         FRecipes["furtka"]});
    ASSERT_TRUE(needs.FromDataSet(*wanted));
    EXPECT_EQ(LinesOf(needs), "+T-FURTKA 3, +T-PŁOT 16, +T-PŁOT 4, -T-DESKA 160, -T-PRĘT 200");
}

/// The table by warehouses shows sums, and changes only what the user has typed over.
TEST_F(TPlanner, QuantitiesAreChangedByWarehouseAndSharedOutAmongRecipes)
{
    TShellEPlanProdNg plan;
    ASSERT_TRUE(plan.OpenForKeyWithDetails("{95000000-0000-4000-8000-000000000001}", omEdit));
    TShellEPlanProdPo &positions = plan.Positions;
    const auto type = [](QDialog &dialog, const QHash<int, int> &cells) {
        auto &rows = static_cast<TClientDataSetBrowseShell &>(*dialog.findChild<TFGridList *>()->Shell());
        for (const auto &[warehouse, quantity] : cells.asKeyValueRange()) {
            rows.EditIfNeeded();
            rows["F" + QString::number(warehouse)]->SetValue(quantity);
        }
        rows.PostIfEditing();
        TTestUser::Press(dialog, "OK");
    };
    const auto planned = [&](const char *goods, const std::optional<QString> &recipe, int warehouse) {
        TDecimal sum;
        for (const QVariant &position : positions.OpenPositions(GoodsOf(goods), recipe, warehouse)) {
            positions.LocateKey(position);
            sum += positions["ilosc"]->AsDecimal();
        }
        return sum;
    };
    const QVariant first = positions.OpenPositions(GoodsOf("PRZ-0001"), {}, 3).value(0);
    positions.AppendLike(first, {{"ilosc", QVariant::fromValue(D("2.5"))}});
    positions.First();
    Person.Expect([&](QDialog &dialog) { type(dialog, {{5, 10}}); });
    EXPECT_TRUE(ShowPlanByWarehouses(plan));
    EXPECT_EQ(planned("PRZ-0001", {}, 3), D("22.5"));
    EXPECT_EQ(planned("PRZ-0001", {}, 5), 10);

    positions.LocateKey(positions.OpenPositions(GoodsOf("PRZ-0002")).value(0));
    Person.Expect([&](QDialog &dialog) { type(dialog, {{3, 5}}); });
    EXPECT_TRUE(ShowPlanSplitByRecipes(plan));
    EXPECT_EQ(planned("PRZ-0002", "{91000000-0000-4000-8000-000000000003}", 3), 5);
    EXPECT_EQ(planned("PRZ-0002", "", 3), 7); // the rest waits
    positions.LocateKey(
        positions.OpenPositions(GoodsOf("PRZ-0002"), "{91000000-0000-4000-8000-000000000003}").value(0));
    EXPECT_EQ(positions["towrnazwa"]->AsString(),
              ProductText(GoodsOf("PRZ-0002"), "{91000000-0000-4000-8000-000000000003}"));
    EXPECT_TRUE(plan.ApplyChanges());
}

TEST_F(TPlanner, APartForAnOrderOfItsOwnIsTypedAtOnce)
{
    TShellEPlanProdNg plan;
    ASSERT_TRUE(plan.OpenForKeyWithDetails("{95000000-0000-4000-8000-000000000001}", omEdit));
    Person.Expect([this](QDialog &dialog) {
        TTestUser::Press(dialog, "Wstaw");
        for (const char *const typed : {"B", "2"}) {
            TTestUser::Type(dialog, typed);
            TTestUser::Key(dialog, Qt::Key_Return);
        }
        ExpectTold(Person, "uwzględnić dokonane zmiany", "Tak");
        TTestUser::Press(dialog, "OK");
    });
    ASSERT_TRUE(SplitIntoOrders(plan.Positions));
    ASSERT_TRUE(plan.Positions.Locate("wyroznik_zlecenia", "B"));
    EXPECT_EQ(plan.Positions["ilosc"]->AsDecimal(), 2);
}

TEST_F(TPlanner, WhatIsMadeForAnotherWarehouseIsNotSplitAlong)
{
    TShellEPlanProdNg plan;
    ASSERT_TRUE(plan.OpenForKeyWithDetails("{95000000-0000-4000-8000-000000000001}", omEdit));
    const QVariant split = plan.Positions.KeyValue();
    plan.Positions.AppendLike(split, {{"domagazynu", 77}, {"ilosc", 6}});
    const QVariant other = plan.Positions.KeyValue();
    plan.Positions.LocateKey(split);
    Person.Expect([this](QDialog &dialog) {
        while (dialog.findChild<TGridList *>()->HasData())
            TTestUser::Press(dialog, "Usuń");
        ExpectTold(Person, "uwzględnić dokonane zmiany", "Tak");
        TTestUser::Press(dialog, "OK");
    });
    ASSERT_TRUE(SplitIntoOrders(plan.Positions));
    EXPECT_FALSE(plan.Positions.LocateKey(split));
    ASSERT_TRUE(plan.Positions.LocateKey(other));
    EXPECT_EQ(plan.Positions["ilosc"]->AsDecimal(), 6);
}

/// Twenty of the plates are for the order's own panels.
TEST_F(TPlanner, APlanGetsBackWhatAnOrderMakesLessForIt)
{
    TDZamowienia order;
    SaveNewOrder(order, {{"BLA-0001", 15}, {"PRZ-0001", 5}}, true);
    const QString key = order.GetDocObject().GetHeaderGUID(), plan = NewGUIDString();
    const QString plates = SqlWork->GetStringValue(
        {"SELECT GUID FROM zmpo WHERE idnNG = ? AND towrsymb = 'BLA-0001' AND MagTyp = ?", key, int(mtReceipt)});
    SqlWork->ExecSQL({"INSERT INTO planprodng (GUID, Nazwa) VALUES (?, 'Blachy')", plan});
    SqlWork->ExecSQL({"INSERT INTO planprodpo (GUID, idnNG, idnTowr, ilosc, zlecono, GuidZleceniaPo) "
                      "VALUES (?, ?, ?, 15, 15, ?)",
                      NewGUIDString(), plan, GoodsOf("BLA-0001"), plates});
    for (const auto &[quantity, ordered] :
         {std::pair(27, "7.0"), {20, "0.0"}, {30, "10.0"}, {12, "0.0"}, {20, "0.0"}}) {
        ASSERT_TRUE(order.OpenDocument(key));
        ASSERT_TRUE(order.Positions().Locate("GUID", plates));
        order.Positions().Set("ilosc", quantity);
        ExpectTold(Person, "zmienić też ilość materiałów", "Tak");
        ASSERT_TRUE(order.GetDocObject().ApplyChanges());
        EXPECT_EQ(
            SqlWork->GetStringValue({"SELECT ROUND(IFNULL(SUM(zlecono), 0), 1) FROM planprodpo WHERE idnNG = ? AND "
                                     "GuidZleceniaPo = ?",
                                     plan, plates}),
            ordered);
    }
    SqlWork->ExecSQL({"DELETE FROM planprodpo WHERE idnNG = ?", plan});
    SqlWork->ExecSQL({"DELETE FROM planprodng WHERE GUID = ?", plan});
}

/// The order's panels take plates besides, which are in whichever position.
TEST_F(TPlanner, PlatesOfTwoPlansStayOrderedWhilePanelsAreChanged)
{
    TDZamowienia order;
    SaveNewOrder(order, {{"BLA-0001", 20}, {"PRZ-0001", 5}}, true);
    const QString key = order.GetDocObject().GetHeaderGUID(), plan = NewGUIDString();
    TShellPW_RW more;
    ASSERT_TRUE(more.FromDataSet(*SqlWork->OpenClientDataSet(
        TSqlText("SELECT GUID AS idnTowr, 10 AS ilosc FROM TowrNg WHERE symbol = 'BLA-0001'"))));
    ASSERT_TRUE(order.OpenDocument(key));
    ASSERT_TRUE(more.FillDocument(omEdit, order.GetDocObject()));
    ASSERT_TRUE(order.GetDocObject().ApplyChanges());
    const auto work = [&] {
        return SqlWork->GetStringValue(
            {"SELECT SUM(ilosc) + 0e0 FROM zmpo WHERE idnNG = ? AND towrsymb = 'ROB-CIECIE'", key});
    };
    const QString hours = work();
    SqlWork->ExecSQL({"INSERT INTO planprodng (GUID, Nazwa) VALUES (?, 'Blachy')", plan});
    SqlWork->ExecSQL({"INSERT INTO planprodpo (GUID, idnNG, idnTowr, ilosc, zlecono, GuidZleceniaPo) "
                      "SELECT UUID(), ?, idntowr, Z.planned, Z.planned, GUID "
                      "FROM (SELECT *, IF(ilosc = 10, 10, 20) AS planned FROM zmpo "
                      "WHERE idnNG = ? AND towrsymb = 'BLA-0001' AND MagTyp = ?) Z",
                      plan, key, int(mtReceipt)});
    for (int before = 5; const int panels : {7, 5, 8, 3, 5, 6, 1, 4}) {
        ASSERT_TRUE(order.OpenDocument(key));
        ASSERT_TRUE(order.Positions().Locate("towrsymb", "PRZ-0001"));
        order.Positions().Set("ilosc", panels);
        if (panels == 6 || panels == 1) { // and their plates are typed along
            ASSERT_TRUE(order.Positions().Locate("towrsymb;ilosc", QVariantList{"BLA-0001", 20 + 4 * before}));
            order.Positions().Set("ilosc", 20 + 4 * panels);
        }
        before = panels;
        ExpectTold(Person, "zmienić też ilość materiałów", "Tak");
        ASSERT_TRUE(order.GetDocObject().ApplyChanges());
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(zlecono + 0e0 ORDER BY zlecono) FROM planprodpo "
                                           "WHERE idnNG = ?",
                                           plan}),
                  "10,20")
            << panels;
        EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT SUM(ilosc) FROM zmpo WHERE idnNG = ? AND towrsymb = 'BLA-0001' "
                                            "AND MagTyp = ?",
                                            key, int(mtReceipt)}),
                  30 + 4 * panels);
        if (panels == 5) {
            EXPECT_EQ(work(), hours);
        }
    }
    SqlWork->ExecSQL({"DELETE FROM planprodpo WHERE idnNG = ?", plan});
    SqlWork->ExecSQL({"DELETE FROM planprodng WHERE GUID = ?", plan});
}

/// What was received for two other warehouses is sent to one of them.
TEST_F(TPlanner, AReceivedProductIsTransferredOnce)
{
    const QString plan = NewGUIDString(), order = NewGUIDString(), made = NewGUIDString(), goods = GoodsOf("PRZ-0001");
    SqlWork->ExecSQL({"INSERT INTO planprodng (GUID, Nazwa) VALUES (?, 'Przęsła')", plan});
    SqlWork->ExecSQL({"INSERT INTO zmng (GUID, rodzaj) VALUES (?, 73)", order});
    SqlWork->ExecSQL(
        {"INSERT INTO zmpo (GUID, idnNG, rodzaj, idntowr, idnmagazyn, ilosc, Ilosc_Pierwotna, zrealizowano) "
         "VALUES (?, ?, 73, ?, 1, 20, 20, 10)",
         made, order, goods});
    for (const int warehouse : {3, 5})
        SqlWork->ExecSQL({"INSERT INTO planprodpo (GUID, idnNG, idnTowr, ilosc, zlecono, domagazynu, GuidZleceniaPo) "
                          "VALUES (?, ?, ?, 10, 10, ?, ?)",
                          NewGUIDString(), plan, goods, warehouse, made});
    Person.Expect([](QDialog &ways) {
        EXPECT_EQ(ways.findChild<TFGridList *>()->Shell()->GetDataSet()->RecordCount(), 2);
        ways.reject();
    });
    EXPECT_FALSE(TransferPlannedProducts(plan));
    for (const int provisional : {0, 1})
        SqlWork->ExecSQL({"INSERT INTO oppo (GUID, idnoper, rodzaj, idntowr, ilosc, domagazynu, GUID_ZmPo_MM, "
                          "Tymczasowa) VALUES (?, ?, 9, ?, 5, 3, ?, ?)",
                          NewGUIDString(), made, goods, made, provisional});
    Person.Expect([](QDialog &message) {
        EXPECT_TRUE(TTestUser::Sees(message, "Żaden przyjęty wyrób"));
        message.close();
    });
    EXPECT_FALSE(TransferPlannedProducts(plan));
    for (const char *const table : {"zmpo", "zmng", "planprodng"})
        SqlWork->ExecSQL("DELETE FROM " + TSqlText::Name(table) +
                         TSqlText(" WHERE GUID IN (?, ?, ?)", made, order, plan));
    SqlWork->ExecSQL({"DELETE FROM oppo WHERE idnoper = ?", made});
    SqlWork->ExecSQL({"DELETE FROM planprodpo WHERE idnNG = ?", plan});
}

TEST_F(TPlanner, APositionIsCalledAfterTheRecipeThatWasChosen)
{
    NewGoods("T-CHLEB");
    const QString recipe = Recipe("żytni", {"T-CHLEB 1"});
    const QString name = SqlWork->GetStringValue("SELECT Nazwa FROM TowrNg WHERE symbol = 'T-CHLEB'");
    TShellEPlanProdNg plan;
    ASSERT_TRUE(plan.OpenForKeyWithDetails({}, omNew));
    TShellEPlanProdPo &position = plan.Positions;
    position.GetDataSet()->Append();
    position["idnTowr"]->SetValue(GoodsOf("T-CHLEB"));
    position["ilosc"]->SetValue(1);
    EXPECT_EQ(position["towrnazwa"]->AsString(), name);
    position["RecepturaGUID"]->SetValue(recipe);
    EXPECT_EQ(position["towrnazwa"]->AsString(), name + "-żytni");
    position["RecepturaGUID"]->SetValue("");
    EXPECT_EQ(position["towrnazwa"]->AsString(), name);

    // Another one in place of one that is no longer used
    position["RecepturaGUID"]->SetValue(recipe);
    Recipe("pszenny", {"T-CHLEB 1"});
    SqlWork->ExecSQL({"UPDATE rcng SET nieaktywna = 1 WHERE GUID = ?", recipe});
    ExpectTold(Person, "jest nieaktywna", "Tak");
    EXPECT_EQ(position.AssignMissingRecipes(), 1);
    EXPECT_EQ(position["towrnazwa"]->AsString(), name + "-pszenny");

    // The first of two that are preferred alike
    Recipe("razowy", {"T-CHLEB 1"});
    position.EditIfNeeded();
    position["RecepturaGUID"]->SetValue("");
    QStringList alike;
    EXPECT_EQ(position.AssignMissingRecipes(&alike), 1);
    EXPECT_EQ(alike, QStringList{"T-CHLEB"});
    plan.CancelChanges();
}

TEST_F(TPlanner, APositionThatSomebodyTypesHasAQuantity)
{
    TShellEPlanProdNg plan;
    ASSERT_TRUE(plan.OpenForKeyWithDetails({}, omNew));
    plan.Positions.GetDataSet()->Append();
    plan.Positions["towrsymb"]->SetText("PRZ-0001");
    ExpectTold(Person, "Podaj ilość do zlecenia.");
    EXPECT_THROW(plan.ApplyChanges(), EAbort);
    plan.Positions["ilosc"]->SetText("3");
    EXPECT_TRUE(plan.ApplyChanges());
}

TEST_F(TPlanner, ATypedRecipeMakesTheProductOfItsRow)
{
    NewGoods("T-ROGAL");
    NewGoods("T-BUŁKA");
    Recipe("rogal maślany", {"T-ROGAL 1"});
    const QString plain = Recipe("bułka", {"T-BUŁKA 1"}), buttered = Recipe("bułka maślana", {"T-BUŁKA 1"});
    TShellEPlanProdNg plan;
    ASSERT_TRUE(plan.OpenForKeyWithDetails({}, omNew));
    plan.Positions.GetDataSet()->Append();
    plan.Positions["idnTowr"]->SetValue(GoodsOf("T-BUŁKA"));
    TField &recipe = *plan.Positions["RecepturaGUID"];
    const std::pair<const char *, QString> cases[] = {{"maśl", buttered}, {"bułka", plain}, {"", ""}};
    for (const auto &[typed, meant] : cases) {
        recipe.SetText(typed);
        EXPECT_EQ(recipe.AsString(), meant) << typed;
    }
    EXPECT_THROW(recipe.SetText("rogal"), EError);

    // Other goods have none of it, until they are typed right again.
    recipe.SetText("maśl");
    const QScopedValueRollback byHand(ByHand, hdChosen);
    for (const auto &[typed, meant] : {std::pair("T-ROGAL", QString()), {"T-BUŁKA", buttered}}) {
        ++HandPresses;
        plan.Positions["towrsymb"]->SetText(typed);
        EXPECT_EQ(recipe.AsString(), meant) << typed;
    }

    EXPECT_EQ(recipe.DisplayText(), "bułka maślana");
    TShellERecepturyNg copy;
    ASSERT_TRUE(copy.OpenForKeyWithDetails(buttered, omEdit));
    copy.Clone();
    ASSERT_TRUE(copy.ApplyChanges());
    recipe.SetValue(copy.KeyValue());
    EXPECT_EQ(recipe.DisplayText(), "bułka maślana kopia");
    plan.CancelChanges();
}

/// A product that is made by two recipes is in stock only once.
TEST_F(TPlanner, AnOrderTakesTheStockOfAProductOffOnce)
{
    const QString plan = "{95000000-0000-4000-8000-0000000000A1}";
    NewGoods("T-STOL");
    SqlWork->ExecSQL({"INSERT INTO planprodng (GUID, Nazwa, zmagazynu) VALUES (?, 'Stoły', 1)", plan});
    for (const char *const recipe : {"a", "b"})
        SqlWork->ExecSQL({"INSERT INTO planprodpo (GUID, idnNG, idnTowr, towrsymb, ilosc, RecepturaGUID) "
                          "VALUES (?, ?, ?, 'T-STOL', 50, ?)",
                          NewGUIDString(), plan, GoodsOf("T-STOL"), QString(recipe)});
    const auto proposed = [&](int stock) {
        SqlWork->ExecSQL({"REPLACE INTO TowrPo (idntowr, magazyn, ilosc) VALUES (?, 1, ?)", GoodsOf("T-STOL"), stock});
        TDecimal sum;
        Person.Expect([&](QDialog &wizard) {
            TTestUser::Press(wizard, "&Następny >");
            for (TFGridList *const list : wizard.findChildren<TFGridList *>())
                if (list->Shell()->IsActive() && list->Shell()->GetDataSet()->FindField("IloscDelta"))
                    sum = ToDecimal(list->Shell()->GetDataSet()->Aggregate("Sum(Ilosc)")).value_or(0);
            EXPECT_EQ(TTestUser::Sees(wizard, "jest w magazynie dość"), stock >= 100);
            wizard.reject();
        });
        PreviewOrderOfPlan(plan);
        return sum;
    };
    EXPECT_EQ(proposed(30), 70);
    EXPECT_EQ(proposed(60), 40);
    EXPECT_EQ(proposed(120), 100);
    SqlWork->ExecSQL({"DELETE FROM TowrPo WHERE idntowr = ?", GoodsOf("T-STOL")});
}

/// Sets one filter, and notes whether any was set before.
struct TOneFilter : IFiltersEditor
{
    bool Edit(TFilterConteners &filters) override
    {
        WasSet = filters.Filters.HasActive();
        if (!Name.isEmpty())
            filters.Filters.FindByName(Name)->Active = true, filters.Filters.FindByName(Name)->ValueDown = "nikt";
        return true;
    }
    QString Name;
    bool WasSet = false;
};

TEST_F(TPlanner, ThePlanBehindThatOfOneCustomerIsForAll)
{
    TOneFilter filter;
    const QScopedValueRollback editor(FiltersEditor, static_cast<IFiltersEditor *>(&filter));
    filter.Name = "KontrGUID";
    TShellEPlanProdNg one, all;
    ASSERT_TRUE(one.OpenForKeyWithDetails({}, omNew));
    ExpectTold(Person, "Filtr: Kontrahent", "OK");
    EXPECT_TRUE(one.Positions.AddFromOrders(false));
    EXPECT_FALSE(one.Positions.HasRecords());

    filter.Name.clear();
    ASSERT_TRUE(all.OpenForKeyWithDetails({}, omNew));
    EXPECT_TRUE(all.Positions.AddFromOrders(false));
    EXPECT_FALSE(filter.WasSet);
    EXPECT_TRUE(all.Positions.HasRecords());
}

TEST_F(TPlanner, APlanFromAFileAsksForItsName)
{
    Person.Expect([](QDialog &wizard) {
        for (int page = 0; page < 3; ++page)
            TTestUser::Press(wizard, "&Następny >");
        EXPECT_TRUE(TTestUser::Sees(wizard, "Plik:"));
        EXPECT_TRUE(TTestUser::Sees(wizard, "To pole trzeba wypełnić."));
        wizard.reject();
    });
    EXPECT_EQ(ExecutePlanProdWizard(psFile), "");
}

TEST_F(TPlanner, WhoAddsToAnOrderTypesItsNumberNext)
{
    Person.Expect([](QDialog &wizard) {
        for (int page = 0; page < 3; ++page)
            TTestUser::Press(wizard, "&Następny >");
        const QList<QCheckBox *> options = wizard.findChildren<QCheckBox *>();
        const auto adds =
            std::ranges::find_if(options, [](const QCheckBox *option) { return option->text().startsWith("&Dopisz"); });
        ASSERT_NE(adds, options.end());
        (*adds)->click();
        EXPECT_SOON(qobject_cast<TGridList *>(wizard.focusWidget()));
        wizard.reject();
    });
    EXPECT_FALSE(BuildOrderFromPlan("{95000000-0000-4000-8000-000000000001}"));
}

/// Two planners build an order from the same plan.
TEST_F(TPlanner, PositionsAreOrderedOnce)
{
    const QString plan = "{95000000-0000-4000-8000-000000000001}";
    const auto ordered = [&] {
        return SqlWork->GetIntegerValue(
            {"SELECT COUNT(*) FROM planprodpo WHERE idnNG = ? AND GuidZleceniaPo <> ''", plan});
    };
    const int before = ordered();
    const auto planned = [&] {
        return SqlWork->GetFloatValue({"SELECT SUM(ilosc) FROM planprodpo WHERE idnNG = ?", plan});
    };
    const TDecimal whole = planned();
    SqlWork->ExecSQL(
        {"UPDATE planprodng SET terminrealizacji = terminrealizacji + INTERVAL 5 DAY WHERE GUID = ?", plan});
    for (const char *const marker : {"na inne zlecenie", ""}) // nothing is ordered of either
        SqlWork->ExecSQL({"INSERT INTO planprodpo (GUID, idnNG, idnTowr, towrsymb, ilosc, wyroznik_zlecenia, "
                          "terminrealizacji) SELECT ?, ?, GUID, symbol, 1, ?, '2020-01-02' FROM TowrNg "
                          "WHERE symbol = 'SLU-0001'",
                          NewGUIDString(), plan, QString(marker)});
    Person.Expect([](QDialog &wizard) {
        TTestUser::Press(wizard, "&Następny >");
        TTestUser::Press(wizard, "&Następny >");
        for (TFGridList *const list : wizard.findChildren<TFGridList *>())
            if (auto *const rows = static_cast<TClientDataSetBrowseShell *>(list->Shell());
                rows->IsActive() && rows->GetDataSet()->FindField("Proponowana")) {
                rows->EditIfNeeded();
                (*rows)["Ilosc"]->SetValue(QVariant::fromValue((*rows)["Ilosc"]->AsDecimal() - 3));
                rows->Post();
                EXPECT_TRUE(rows->Locate("towrsymb", "SLU-0001"));
                rows->EditIfNeeded();
                (*rows)["Ilosc"]->SetValue(0);
                rows->Post();
            }
        TTestUser::Press(wizard, "&Następny >");
        EXPECT_TRUE(TTestUser::Sees(wizard, "Magazyn części zamiennych: PRZ-0001 ("));
        TTestUser::Press(wizard, "&Następny >");
        TTestUser::Press(wizard, "Buduj zlec.");
    });
    const TTestClerk::Next<TEZamowienie> editor([&](TEZamowienie &order) {
        SqlWork->ExecSQL({"UPDATE planprodpo SET GuidZleceniaPo = 'x' WHERE idnNG = ? AND GuidZleceniaPo = ''", plan});
        Person.Expect([](QDialog &message) {
            EXPECT_TRUE(TTestUser::Sees(message, "na innym stanowisku"));
            message.close();
        });
        TTestCard::Save(order);
        SqlWork->ExecSQL({"UPDATE planprodpo SET GuidZleceniaPo = '' WHERE idnNG = ? AND GuidZleceniaPo = 'x'", plan});
        TTestCard::Save(order);
    });
    EXPECT_TRUE(BuildOrderFromPlan(plan));
    SqlWork->ExecSQL("DELETE FROM planprodpo WHERE terminrealizacji = '2020-01-02'");
    EXPECT_GT(ordered(), before);
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(DISTINCT L.Wydzial_Nazwa) FROM v_production_lines L JOIN "
                                       "planprodpo P ON P.GuidZleceniaPo = L.GUID WHERE P.idnNG = ?",
                                       plan}),
              "Produkcja"); // as its strips name it
    EXPECT_EQ(SqlWork->GetIntegerValue(
                  {"SELECT COUNT(*) FROM planprodpo P JOIN zmpo W ON W.GUID = P.GuidZleceniaPo JOIN zmng N ON N.GUID = "
                   "W.idnNG WHERE P.idnNG = ? AND DATE(N.terminrealizacji) > P.terminrealizacji",
                   plan}),
              0)
        << "due after a customer";
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM zmng WHERE terminrealizacji = '2020-01-02'"), 0);
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(DISTINCT W.idnmagazyn) FROM zmpo W JOIN planprodpo P ON "
                                       "P.GuidZleceniaPo = W.GUID WHERE P.idnNG = ?",
                                       plan}),
              "3")
        << "the plan's, where the recipe names none";
    // It is worth what it makes, and not once more what that is made of.
    EXPECT_EQ(
        SqlWork->GetStringValue(
            {"SELECT CONCAT(N.netto > 0, N.netto = SUM(IF(Z.MagTyp = 0, 1, -(Z.RecepturaGUID <> '')) * Z.wartnet)) "
             "FROM zmng N JOIN zmpo Z ON Z.idnNG = N.GUID WHERE N.GUID = (SELECT W.idnNG FROM planprodpo P "
             "JOIN zmpo W ON W.GUID = P.GuidZleceniaPo WHERE P.idnNG = ? ORDER BY W.idn DESC LIMIT 1)",
             plan}),
        "11");

    // What the planner left for later can be ordered later, and all of it when the order is deleted.
    EXPECT_EQ(planned(), whole);
    EXPECT_EQ(
        SqlWork->GetFloatValue({"SELECT SUM(ilosc) FROM planprodpo WHERE idnNG = ? AND GuidZleceniaPo = ''", plan}), 3);
    const int made = ordered();
    const QString order = SqlWork->GetStringValue(
        {"SELECT MAX(Z.idnNG) FROM zmpo Z JOIN planprodpo P ON P.GuidZleceniaPo = Z.GUID WHERE P.idnNG = ?", plan});
    const auto tell = [&](const char *action) {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"CALL zmng_tools(?, ?, '')", QString(action), order});
        save.Commit();
    };
    tell("DELETE");
    EXPECT_EQ(ordered(), 0);
    tell("RESTORE");
    EXPECT_EQ(ordered(), made);
}

/// In the wizard of printouts, a sheet for each warehouse, or for each agent and day.
TEST_F(TPlanner, ThePlanIsPrintedForThoseWhoMakeAndSell)
{
    const TTestModules printing{{&RAutoPresentRep}};
    SqlWork->ExecSQL("UPDATE zmng SET terminrealizacji = CURRENT_DATE WHERE rodzaj = 27 AND akwizytorGUID <> '' "
                     "ORDER BY idn DESC LIMIT 1");
    const struct
    {
        const char *Kind;
        QStringList Sheets;
    } cases[]{{"PP_MAGAZYNY", {"Magazyn wyrobów gotowych", "Magazyn części zamiennych"}},
              {"PP_AKWIZYTORZY", {"Plan produkcji"}}};
    for (const auto &one : cases) {
        Person.Expect([](QDialog &wizard) {
            while (wizard.isVisible() && TTestUser::Sees(wizard, "Następny"))
                TTestUser::Press(wizard, "&Następny >");
            TTestUser::Press(wizard, "Zakończ");
        });
        for (const QString &sheet : one.Sheets)
            Person.Expect([=](QDialog &viewer) {
                QString printed;
                for (const TPageItem &item : viewer.findChild<TReportPreview *>()->Pages()->Page(0).Items)
                    printed += item.Text + '|';
                EXPECT_TRUE(printed.contains(sheet)) << qPrintable(printed);
                viewer.close();
            });
        EXPECT_TRUE(ExecuteProductionPrintouts("{95000000-0000-4000-8000-000000000001}", one.Kind));
    }
}

TEST_F(TPlanner, BehindAQuantityTheNextProductIsTyped)
{
    TShellEPlanProdNg plan;
    ASSERT_TRUE(plan.OpenForKeyWithDetails({}, omNew));
    ASSERT_TRUE(plan.ApplyChanges());
    TTestCard::With([&] { TPlaces::Place(siPlanProd)->ModifyItem(plan.KeyValue(), omEdit); },
                    [](TEData &card) {
                        TTestUser::Key(card, Qt::Key_Insert);
                        for (const char *const typed : {"PRZ-0001", "10", "BAL-0001", "7"}) {
                            TTestUser::Type(card, typed);
                            TTestUser::Key(card, Qt::Key_Return);
                        }
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(towrsymb, ' ', ilosc + 0e0 ORDER BY ilosc) "
                                       "FROM planprodpo WHERE idnNG = ?",
                                       plan.KeyValue()}),
              "BAL-0001 7,PRZ-0001 10");
    SqlWork->ExecSQL(
        {"DELETE n, p FROM planprodng n JOIN planprodpo p ON p.idnNG = n.GUID WHERE n.GUID = ?", plan.KeyValue()});
}

} // namespace
