#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "masterdata/goods/C_ETowary.h"
#include "masterdata/recipes/C_Receptury.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TypedRow.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"
#include "support/TTestClerk.h"
#include "support/TTestMasterdata.h"
#include "support/TTestServer.h"
#include "support/TTestTable.h"

namespace {

const QString Plates = "{91000000-0000-4000-8000-000000000001}", Panel = "{91000000-0000-4000-8000-000000000002}";

class TRecipes : public TTestMasterdata
{
protected:
    TRecipes() : TTestMasterdata("zcwik") {}
    void TearDown() override { ExpectBooksInOrder(); }

    static TDecimal Worth(const char *what, const QString &recipe)
    {
        return ToDecimal(SqlWork->GetValue(
                             TSqlText("SELECT ROUND(SUM(Ilosc * cena_kalulacyjna), 2) FROM rcpo WHERE idnNG = ? AND ",
                                      recipe) +
                             what))
            .value_or(-1);
    }
    static void Reckon(const QString &recipe)
    {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->GetStringValue({"CALL pr_receptury_kalkulacja('KALKULACJA.dla.1.RcNg', ?, '', '', '', '')", recipe});
        save.Commit();
    }
    static QString GoodsOf(const char *symbol)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol});
    }
};

/// What went in is in what comes out, through the half-products; nobody guesses a weight.
TEST_F(TRecipes, ContentsFollowTheMaterials)
{
    const auto content = [](const QString &recipe) {
        const auto rows =
            SqlWork->OpenQuery({"CALL pr_receptury_cechy_tools('select.for.rcng', ?, '', '', '', '')", recipe});
        return rows->IsEmpty() ? TDecimal(-1) : rows->FieldByName("content")->AsDecimal();
    };
    ReckonContents(Panel);
    // 38.4 kg with 215 g in 100 g make 20 plates of 1.77 kg
    EXPECT_EQ(content(Plates), TDecimal::FromUnits(2332203, 4));
    // 7.2 m of 3.41 kg and 22.1 m of 1.12 kg with 242, 4 plates, 1.85 kg of paint with 410, in 57.8 kg
    EXPECT_EQ(content(Panel), TDecimal::FromUnits(2481188, 4));

    SqlWork->ExecSQL("UPDATE TowrNg SET waga = 0 WHERE symbol = 'PRK-0001'");
    EXPECT_THROW(ReckonContents(Panel), EDatabaseError);
    EXPECT_EQ(content(Panel), TDecimal::FromUnits(2481188, 4));
    SqlWork->ExecSQL("UPDATE TowrNg SET waga = 1.12 WHERE symbol = 'PRK-0001'");
}

/// Each row begins as an input, the product too.
TEST_F(TRecipes, OneThatMakesNothingIsAskedAbout)
{
    TShellERecepturyNg recipe;
    recipe.Interactive = true;
    ASSERT_TRUE(recipe.OpenForKeyWithDetails({}, omNew));
    for (const char *const goods : {"PRK-0001", "BLA-0002"}) {
        recipe.Items.Append();
        recipe.Items["IdnTowr"]->SetValue(GoodsOf(goods));
        recipe.Items["Ilosc"]->SetValue(2);
        recipe.Items.Post();
    }
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
    EXPECT_THROW(recipe.ApplyChanges(), EAbort);
    recipe.Items.EditIfNeeded();
    recipe.Items["przychod"]->SetValue(1);
    EXPECT_TRUE(recipe.ApplyChanges());
}

/// The half-product is reckoned first, and what comes out has cost what went in.
TEST_F(TRecipes, ProductsCostWhatTheyAreMadeOf)
{
    SqlWork->ExecSQL("UPDATE TowrNg SET cenazkpnet = 12.37 WHERE symbol = 'BLG-0006'");
    TShellERecepturyNg plates;
    ASSERT_TRUE(plates.OpenForKeyWithDetails(Plates, omEdit));
    plates.Items.Append();
    plates.Items["przychod"]->SetValue(1);
    plates.Items["IdnTowr"]->SetValue(GoodsOf("BLA-0002"));
    plates.Items["priorytet"]->SetValue(0);
    plates.Items["Ilosc"]->SetText("3");
    EXPECT_THROW(plates.Items["jednostka"]->SetValue(plates.Items["jednostka"]->AsInteger() + 1), EDatabaseError);
    plates.Items.Post();
    ASSERT_TRUE(plates.ApplyChanges());

    Reckon(Panel);
    for (const QString &recipe : {Plates, Panel}) {
        const TDecimal cost = Worth("przychod = 0", recipe);
        EXPECT_EQ(Worth("przychod = 1", recipe), cost);
        EXPECT_EQ(
            ToDecimal(SqlWork->GetValue({"SELECT ROUND(wartosc_kalkulacyjna, 2) FROM rcng WHERE GUID = ?", recipe})),
            cost);
    }
    // Nobody buys labour: it has no average price, and costs the same at average prices.
    EXPECT_EQ(
        SqlWork->GetIntegerValue(
            {"SELECT SUM(sr_cena_kalulacyjna = cena_kalulacyjna) FROM rcpo WHERE idnNG = ? AND typ_zasobu > 0", Panel}),
        3);
    // 38.4 kg at 12.37 and 46.40 of labour, shared out by 20 x 24.00 and 3 x 32.40
    EXPECT_EQ(Worth("towrsymb = 'BLA-0002'", Plates), TDecimal::FromUnits(8781, 2));
}

TEST_F(TRecipes, NothingIsMadeOfItself)
{
    TShellERecepturyNg plates;
    ASSERT_TRUE(plates.OpenForKeyWithDetails(Plates, omEdit));
    plates.Items.Append();
    plates.Items["IdnTowr"]->SetValue(GoodsOf("PRZ-0001"));
    plates.Items["idnng_merge"]->SetValue(Panel);
    EXPECT_EQ(plates.Items["towrsymb"]->AsString(), "PRZ-0001");
    plates.Items["Ilosc"]->SetValue(1);
    plates.Items.Post();
    EXPECT_THROW(plates.ApplyChanges(), EDatabaseError);
    EXPECT_GT(plates.GetChangeCount(), 0);
}

/// Each of the two sees only what was saved before.
TEST_F(TRecipes, TwoWhoSaveAtOnceCloseNoCircle)
{
    const QString railing = "{91000000-0000-4000-8000-000000000004}";
    TSQLConnection colleague;
    colleague.SetParams(TTestServer::Instance().Params());
    colleague.Open();
    TSaveScope save(colleague);
    colleague.Execute("CALL pr_receptury_Lock()");
    colleague.Execute({"INSERT INTO rcpo (GUID, idnNG, idnng_merge, lp, towrsymb) VALUES (UUID(), ?, ?, 99, 'circle')",
                       Plates, railing});

    TShellERecepturyNg recipe;
    ASSERT_TRUE(recipe.OpenForKeyWithDetails(railing, omEdit));
    recipe.Items.Append();
    recipe.Items["IdnTowr"]->SetValue(GoodsOf("BLA-0001"));
    recipe.Items["idnng_merge"]->SetValue(Plates);
    recipe.Items["Ilosc"]->SetValue(1);
    recipe.Items.Post();
    SqlWork->ExecSQL("SET innodb_lock_wait_timeout = 1");
    EXPECT_THROW(recipe.ApplyChanges(), EDatabaseError);
    save.Commit();
    EXPECT_THROW(recipe.ApplyChanges(), EDatabaseError);
    SqlWork->ExecSQL("SET innodb_lock_wait_timeout = DEFAULT");
    SqlWork->ExecSQL("DELETE FROM rcpo WHERE towrsymb = 'circle'");
}

TEST_F(TRecipes, ACopyHasPhasesOfItsOwn)
{
    TShellERecepturyNg recipe;
    ASSERT_TRUE(recipe.OpenForKeyWithDetails(Panel, omEdit));
    const int items = recipe.Items.GetDataSet()->RecordCount();
    recipe.Clone();
    ASSERT_TRUE(recipe.ApplyChanges());
    const QString copy = recipe.KeyValueAsString();
    EXPECT_NE(copy, Panel);
    EXPECT_TRUE(recipe["nazwa"]->AsString().endsWith(" kopia"));
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM rcpo WHERE idnNG = ?", copy}), items);
    EXPECT_EQ(SqlWork->GetIntegerValue(
                  {"SELECT COUNT(*) FROM rcpo P JOIN rcpofazy F ON F.GUID = P.idnfazy AND F.idnng = P.idnNG "
                   "WHERE P.idnNG = ?",
                   copy}),
              items - 1); // all but the product
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM rcpofazy WHERE idnng = ?", copy}), 2);
}

/// What somebody has typed may be for the copy alone, and he goes on where he was.
TEST_F(TRecipes, ACopyIsMadeOfWhatIsSeen)
{
    const auto quantities = [](const char *name) {
        return SqlWork->GetStringValue({"SELECT GROUP_CONCAT(P.Ilosc + 0e0 ORDER BY P.przychod DESC, P.lp) "
                                        "FROM rcpo P JOIN rcng N ON N.GUID = P.idnNG WHERE N.nazwa = ?",
                                        name});
    };
    const QString before = quantities("Blacha węzłowa 150x150");
    TTestCard::With([] { TPlaces::Place(siReceptury)->ModifyItem(Plates, omEdit); },
                    [this](TEData &card) {
                        TTestUser::Key(card, Qt::Key_2, Qt::AltModifier);
                        TTestClerk::Keys(card, "25");
                        ExpectTold(Person, "Czy chcesz potwierdzić zmiany", "Nie");
                        for (QAction *const action : card.findChildren<QAction *>())
                            if (action->text() == "Sklonuj tę recepturę")
                                action->trigger();
                        TTestUser::TurnTo(card);
                        EXPECT_TRUE(TTestUser::Sees(card, "25 szt = 25 szt"));
                        TTestClerk::Keys(card, "30\n");
                        ExpectTold(Person, "Czy skalkulować recepturę od nowa?", "Nie");
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(quantities("Blacha węzłowa 150x150"), before);
    EXPECT_EQ(quantities("Blacha węzłowa 150x150 kopia"), "30" + before.mid(before.indexOf(u',')));
    SqlWork->ExecSQL("UPDATE rcng SET nieaktywna = 1 WHERE nazwa = 'Blacha węzłowa 150x150 kopia'");
}

TEST_F(TRecipes, ARecipeWithItemsIsNotDeletedFromTheRegister)
{
    Person.Expect([](QDialog &message) { message.close(); });
    EXPECT_FALSE(TPlaces::Place(siReceptury)->DeleteConfirmed(Panel));
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM rcng WHERE GUID = ?", Panel}), 1);
}

/// A recipe's steps go with it; what is made by it keeps it.
TEST_F(TRecipes, OnlyAnUnusedRecipeIsDeleted)
{
    TShellERecepturyNg recipe;
    ASSERT_TRUE(recipe.OpenForKeyWithDetails(Panel, omEdit));
    recipe.Clone();
    while (recipe.Items.HasRecords())
        recipe.Items.Delete();
    ASSERT_TRUE(recipe.ApplyChanges());
    const QVariant copy = recipe.KeyValue();
    const TSqlText use("UPDATE rcpo SET idnng_merge = ? WHERE towrsymb = 'PRK-0003' AND idnNG = ?", copy, Panel);
    SqlWork->ExecSQL(use);
    recipe.GetDataSet()->Delete();
    EXPECT_THROW(recipe.ApplyChanges(), EDatabaseError);
    SqlWork->ExecSQL({"UPDATE rcpo SET idnng_merge = '' WHERE idnng_merge = ?", copy});
    EXPECT_TRUE(recipe.ApplyChanges());
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM rcpofazy WHERE idnng = ?", copy}), 0);
}

/// Fixed quantities stay, all others follow the quantity wanted, through the half-products.
TEST_F(TRecipes, TheTreeTellsWhatAQuantityNeeds)
{
    const auto rows =
        SqlWork->OpenQuery({"CALL pr_receptury_tools('rcng.SELECT.Tree', ?, '10', '', '', '', '', '')", Panel});
    QMap<QString, TDecimal> needed;
    for (; !rows->Eof(); rows->Next())
        needed[rows->FieldByName("TowrSymb")->AsString()] += rows->FieldByName("ilosc")->AsDecimal();
    EXPECT_EQ(needed["PRK-0003"], 72);
    EXPECT_EQ(needed["FPR-0006"], TDecimal::FromUnits(5, 1));
    EXPECT_EQ(needed["BLA-0001"], 40);
    EXPECT_EQ(needed["BLG-0006"], TDecimal::FromUnits(768, 1));
}

/// What is added to many recipes brings its own recipe along, unless that closes a circle.
TEST_F(TRecipes, AnAddedHalfProductIsMadeByItsRecipe)
{
    const auto add = [](const char *goods, const QString &recipe, int quantity = 2) {
        SqlWork->ExecSQL(
            {"CREATE OR REPLACE TEMPORARY TABLE tb_t_rcng AS SELECT GUID FROM rcng WHERE GUID = ?", recipe});
        SqlWork->ExecSQL({"CALL pr_receptury_tools('component.prepare', '', ?, '', '', '', '', '')", GoodsOf(goods)});
        SqlWork->ExecSQL({"UPDATE tb_rcng SET ilosc = ?", quantity});
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->GetStringValue(
            {"CALL pr_receptury_tools('component.apply.add', '', ?, '', '', '', '', '')", GoodsOf(goods)});
        save.Commit();
    };
    const QString railing = "{91000000-0000-4000-8000-000000000004}";
    add("PRZ-0001", railing);
    EXPECT_EQ(
        SqlWork->GetStringValue({"SELECT idnng_merge FROM rcpo WHERE idnNG = ? AND towrsymb = 'PRZ-0001'", railing}),
        Panel);
    add("PRZ-0001", railing, 3);
    EXPECT_EQ(SqlWork->GetStringValue(
                  {"SELECT GROUP_CONCAT(Ilosc + 0e0) FROM rcpo WHERE idnNG = ? AND towrsymb = 'PRZ-0001'", railing}),
              "3")
        << "where it stands already, the typed quantity counts";
    EXPECT_THROW(add("PRZ-0001", Plates), EDatabaseError);
}

/// Unit prices are of what the run gives, and what has changed is no longer reckoned.
TEST_F(TRecipes, ARecipeKnowsWhatARunGives)
{
    TShellERecepturyNg plates;
    ASSERT_TRUE(plates.OpenForKeyWithDetails(Plates, omEdit));
    Reckon(Plates);
    plates.RefreshRecord();
    const QString reckoned = plates["status_calc"]->AsString();
    ASSERT_TRUE(plates.ApplyChanges());
    EXPECT_EQ(plates["status_calc"]->AsString(), reckoned);
    ASSERT_TRUE(plates.Items.GetDataSet()->Locate("przychod", 1));
    plates.Items.EditIfNeeded();
    plates.Items["Ilosc"]->SetValue(25);
    plates.Items.Post();
    ASSERT_TRUE(plates.Items.GetDataSet()->Locate("typ_zasobu", int(rtLabour)));
    EXPECT_TRUE(plates.Items.Delete());
    ASSERT_TRUE(plates.ApplyChanges());
    EXPECT_EQ(plates["ilosc_produktu_ng"]->AsInteger(), 25);
    EXPECT_EQ(plates["status_calc"]->AsString(), "Zmieniona po kalkulacji");
}

/// Products are received at what their recipe was reckoned to cost.
TEST_F(TRecipes, WhoChangesAReckonedOneIsAskedToReckonItAnew)
{
    Reckon(Plates);
    TShellERecepturyNg plates;
    plates.Interactive = true;
    ASSERT_TRUE(plates.OpenForKeyWithDetails(Plates, omEdit));
    const TDecimal before = plates["wartosc_kalkulacyjna"]->AsDecimal();
    plates.EditIfNeeded();
    plates["Opis"]->SetValue("cięte laserem");
    plates.Items.EditIfNeeded();
    plates.Items["opislong"]->SetValue("bez zadziorów");
    ASSERT_TRUE(plates.ApplyChanges()) << "what it is made of stays";
    EXPECT_TRUE(plates["status_calc"]->AsString().startsWith("Skalkulow"));
    const auto stateOfPanel = [] {
        return SqlWork->GetStringValue({"SELECT LEFT(status_calc, 9) FROM rcng WHERE GUID = ?", Panel});
    };
    Reckon(Panel);
    EXPECT_EQ(stateOfPanel(), "Skalkulow");
    for (const char *const answer : {"Nie", "Tak"}) {
        ASSERT_TRUE(plates.Items.GetDataSet()->Locate("przychod", 0));
        plates.Items.EditIfNeeded();
        plates.Items["Ilosc"]->SetValue(QVariant::fromValue(plates.Items["Ilosc"]->AsDecimal() * 2));
        ExpectTold(Person, "Czy skalkulować recepturę od nowa?", answer);
        ASSERT_TRUE(plates.ApplyChanges());
        EXPECT_EQ(plates["wartosc_kalkulacyjna"]->AsDecimal() > before, QString(answer) == "Tak");
        EXPECT_EQ(stateOfPanel(), QString(answer) == "Tak" ? "Skalkulow" : "Zmieniona") << "it is made of plates";
    }
    EXPECT_EQ(plates["wartosc_kalkulacyjna"]->AsDecimal().Rounded(2), Worth("przychod = 0", Plates));
}

/// Whatever has changed since: a half-product, or the copy of a recipe.
TEST_F(TRecipes, WhatAnOldCostStandsForIsAskedAboutAtEachSave)
{
    const auto change = [](TShellERecepturyNg &recipe) {
        ASSERT_TRUE(recipe.Items.GetDataSet()->Locate("przychod", 0));
        recipe.Items.EditIfNeeded();
        recipe.Items["Ilosc"]->SetValue(QVariant::fromValue(recipe.Items["Ilosc"]->AsDecimal() + 1));
        recipe.Items.Post();
    };
    Reckon(Panel);
    TShellERecepturyNg plates, panel;
    ASSERT_TRUE(plates.OpenForKeyWithDetails(Plates, omEdit));
    change(plates);
    ASSERT_TRUE(plates.ApplyChanges());
    panel.Interactive = true;
    ASSERT_TRUE(panel.OpenForKeyWithDetails(Panel, omEdit));
    ASSERT_TRUE(panel.ApplyChanges()) << "he has only looked at it";
    panel.EditIfNeeded();
    panel["Opis"]->SetValue("ocynkowany");
    ExpectTold(Person, "Czy skalkulować recepturę od nowa?", "Tak");
    ASSERT_TRUE(panel.ApplyChanges());
    const TDecimal before = panel["wartosc_kalkulacyjna"]->AsDecimal();
    panel.Clone();
    change(panel);
    ExpectTold(Person, "Czy skalkulować recepturę od nowa?", "Tak");
    ASSERT_TRUE(panel.ApplyChanges());
    EXPECT_GT(panel["wartosc_kalkulacyjna"]->AsDecimal(), before);
    SqlWork->ExecSQL({"UPDATE rcng SET nieaktywna = 1 WHERE GUID = ?", panel.KeyValue()});
}

/// The symbol of the product is typed before its "+", as that of any material.
TEST_F(TRecipes, AnotherRecipeOfGoodsThatHaveSeveralIsTypedWithoutAQuestionAndHasACost)
{
    TShellERecepturyNg recipe;
    ASSERT_TRUE(recipe.OpenForKeyWithDetails(Plates, omEdit));
    recipe.Clone();
    ASSERT_TRUE(recipe.ApplyChanges());
    const QVariant copy = recipe.KeyValue();
    recipe.Interactive = recipe.Items.Interactive = true;
    ASSERT_TRUE(recipe.OpenForKeyWithDetails({}, omNew));
    for (const auto &[goods, quantity, direction] : {std::tuple("BLA-0001", 10, 1), {"BLG-0006", 20, 0}}) {
        recipe.Items.Append();
        recipe.Items["towrsymb"]->SetText(goods);
        recipe.Items["Ilosc"]->SetValue(quantity);
        recipe.Items["przychod"]->SetValue(direction);
        recipe.Items.Post();
    }
    ASSERT_TRUE(recipe.ApplyChanges());
    EXPECT_EQ(recipe["wartosc_kalkulacyjna"]->AsDecimal().Rounded(2), Worth("przychod = 0", recipe.KeyValueAsString()));
    SqlWork->ExecSQL({"UPDATE rcng SET nieaktywna = 1 WHERE GUID IN (?)", QVariantList{copy, recipe.KeyValue()}});
}

TEST_F(TRecipes, WhoReckonsOneOnHisWayGoesOnInTheNewRow)
{
    TTestCard::With([] { TPlaces::Place(siReceptury)->ModifyItem(Plates, omEdit); },
                    [this](TEData &card) {
                        TTestUser::Key(card, Qt::Key_2, Qt::AltModifier);
                        TDBGridMT *items = nullptr;
                        for (TDBGridMT *const table : card.findChildren<TDBGridMT *>())
                            items = table->isVisible() && table->editTriggers() ? table : items;
                        ASSERT_TRUE(items);
                        items->setFocus();
                        items->DataSet()->Append();
                        items->BeginRow();
                        const int count = items->DataSet()->RecordCount();
                        ExpectTold(Person, "Wartość kalkulacyjna", "OK");
                        TTestUser::Key(card, Qt::Key_K, Qt::ControlModifier);
                        EXPECT_TRUE(IsNewAndEmpty(items->DataSet()));
                        EXPECT_EQ(items->DataSet()->RecordCount(), count);
                        TTestCard::Save(card);
                    });
}

TEST_F(TRecipes, TheListShowsWhatHalfProductsCostOnceTheirProductIsReckoned)
{
    SqlWork->ExecSQL({"UPDATE rcng SET wartosc_kalkulacyjna = 0 WHERE GUID = ?", Plates});
    TClientDataSetBrowseShell &list = TPlaces::Shell(siReceptury);
    list.Reopen();
    Reckon(Panel);
    TPlaces::Broadcast(RECORDSCHANGED, int(siReceptury), QVariantList{Panel});
    ASSERT_TRUE(list.LocateKey(Plates));
    EXPECT_GT(list["wartosc_kalkulacyjna"]->AsDecimal(), 0);
}

TEST_F(TRecipes, RenamedGoodsAreCalledSoInTheirRecipes)
{
    const QString bar = GoodsOf("PRK-0003");
    for (const char *const symbol : {"PRK-60", "PRK-0003"}) {
        TShellETowary card;
        ASSERT_TRUE(card.OpenForKey(bar, omEdit));
        card.EditIfNeeded();
        card["symbol"]->SetValue(symbol);
        ASSERT_TRUE(card.ApplyChanges());
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(DISTINCT towrsymb) FROM rcpo WHERE IdnTowr = ?", bar}),
                  symbol);
    }
}

TEST_F(TRecipes, OtherGoodsAreCountedInTheirOwnUnit)
{
    TShellERecepturyNg panel;
    ASSERT_TRUE(panel.OpenForKeyWithDetails(Panel, omEdit));
    TDataSet &items = *panel.Items.GetDataSet();
    items.Append();
    items["IdnTowr"]->SetValue(GoodsOf("PRK-0003"));
    const QVariant own = items["jednostka_prod"]->Value();
    items.SetFieldValues("jednostka_prod;jednostka_prod_przelicznik", QVariantList{own.toInt() + 1, 6});
    items["IdnTowr"]->SetValue(GoodsOf("PRK-0001"));
    EXPECT_EQ(items["jednostka_prod"]->Value(), items["jednostka"]->Value());
    EXPECT_EQ(items["jednostka_prod_przelicznik"]->AsDecimal(), 1);
    items.Post();

    const int last = items["lp"]->AsInteger();
    items.SetFilter("lp = 1");
    items.SetFiltered(true);
    items.Append();
    EXPECT_EQ(items["lp"]->AsInteger(), last + 1) << "nor does it stand in for one that is hidden";
    items.Cancel();
}

TEST_F(TRecipes, AMaterialMendedBehindItsTypedPriceKeepsThat)
{
    TShellERecepturyNg panel;
    ASSERT_TRUE(panel.OpenForKeyWithDetails(Panel, omEdit));
    TDataSet &items = *panel.Items.GetDataSet();
    items.Append();
    const QScopedValueRollback byHand(ByHand, hdTyped);
    for (const auto &[field, value] :
         {std::pair{"IdnTowr", GoodsOf("PRK-0003")}, {"cena_kalulacyjna", "17"}, {"IdnTowr", GoodsOf("PRK-0001")}}) {
        ++HandPresses;
        items[field]->SetValue(value);
    }
    EXPECT_EQ(items["cena_kalulacyjna"]->AsDecimal(), 17);
    items.Cancel();
}

/// Goods that stand in two positions are not taken twice.
TEST_F(TRecipes, AReplacedMaterialKeepsItsQuantity)
{
    const QString bar = GoodsOf("PRK-0003"), other = GoodsOf("PRO-0001");
    TShellERecepturyNg panel;
    ASSERT_TRUE(panel.OpenForKeyWithDetails(Panel, omEdit));
    panel.Items.Append();
    panel.Items["IdnTowr"]->SetValue(bar);
    panel.Items["Ilosc"]->SetValue(2);
    panel.Items.Post();
    ASSERT_TRUE(panel.ApplyChanges());
    const TSqlText taken("SELECT SUM(Ilosc) FROM rcpo WHERE idnNG = ? AND przychod = 0 AND IdnTowr IN (?)", Panel,
                         QVariantList{bar, other});
    const TDecimal before = ToDecimal(SqlWork->GetValue(taken)).value_or(0);

    SqlWork->ExecSQL({"CREATE OR REPLACE TEMPORARY TABLE tb_t_rcng AS SELECT GUID FROM rcng WHERE GUID = ?", Panel});
    SqlWork->ExecSQL({"CALL pr_receptury_tools('component.prepare', '', ?, ?, '', '', '', '')", bar, other});
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->GetStringValue(
        {"CALL pr_receptury_tools('component.apply.change', '', ?, ?, '', '', '', '')", bar, other});
    save.Commit();
    EXPECT_GT(before, 2);
    EXPECT_EQ(ToDecimal(SqlWork->GetValue(taken)).value_or(0), before);
}

/// With one number one of them would stand in for the other. Whoever has read the colleague's first hears of it, too.
TEST_F(TRecipes, MaterialsThatTwoPeopleAddStandOneBehindTheOther)
{
    TShellERecepturyNg mine, theirs, later;
    for (TShellERecepturyNg *const recipe : {&mine, &theirs, &later}) {
        ASSERT_TRUE(recipe->OpenForKeyWithDetails(Plates, omEdit));
        recipe->Items.Append();
        recipe->Items["IdnTowr"]->SetValue(GoodsOf("PRK-0001"));
        recipe->Items["Ilosc"]->SetValue(1);
        recipe->Items.Post();
    }
    ASSERT_TRUE(theirs.ApplyChanges());
    EXPECT_THROW(mine.ApplyChanges(), EError);
    EXPECT_TRUE(mine.ApplyChanges());
    later.RefreshRecord();
    EXPECT_THROW(later.ApplyChanges(), EError);
    EXPECT_TRUE(later.ApplyChanges());
    later.Items.Append(); // behind what he has seen before
    later.Items["IdnTowr"]->SetValue(GoodsOf("PRK-0001"));
    later.Items.Post();
    EXPECT_TRUE(later.ApplyChanges());
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) - COUNT(DISTINCT lp) FROM rcpo "
                                        "WHERE idnNG = ? AND towrsymb = 'PRK-0001'",
                                        Plates}),
              0);
    SqlWork->ExecSQL({"DELETE FROM rcpo WHERE idnNG = ? AND towrsymb = 'PRK-0001'", Plates});
}

TEST_F(TRecipes, WhatBelongsToADeletedPhaseIsAskedAbout)
{
    Reckon(Panel);
    TShellERecepturyNg recipe;
    ASSERT_TRUE(recipe.OpenForKeyWithDetails(Panel, omEdit));
    const auto inPhases = [] {
        return SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM rcpo WHERE idnNG = ? AND idnfazy <> ''", Panel});
    };
    const int before = inPhases();
    recipe.Interactive = true;
    recipe.Items.First();
    while (recipe.Items["idnfazy"]->AsString().isEmpty())
        recipe.Items.Next();
    ASSERT_TRUE(recipe.Phases.LocateKey(recipe.Items["idnfazy"]->Value()));
    recipe.Phases.GetDataSet()->Delete();
    ExpectTold(Person, "Usunięto fazę, do której należą składowe", "Nie");
    EXPECT_THROW(recipe.ApplyChanges(), EAbort);
    EXPECT_EQ(recipe.Items["towrsymb"]->AsString(), "PRO-0001") << "which he is led to";
    EXPECT_EQ(inPhases(), before);
    ExpectTold(Person, "Usunięto fazę, do której należą składowe", "Tak");
    EXPECT_TRUE(recipe.ApplyChanges());
    EXPECT_LT(inPhases(), before);
}

TEST_F(TRecipes, AComponentIsSomeGoods)
{
    TShellERecepturyNg recipe;
    ASSERT_TRUE(recipe.OpenForKeyWithDetails(Plates, omEdit));
    recipe.Items.Append();
    recipe.Items["Ilosc"]->SetValue(1);
    recipe.Items.Post();
    EXPECT_THROW(recipe.ApplyChanges(), EError);
    recipe.Items.GetDataSet()->Delete(); // he stands on it
    EXPECT_TRUE(recipe.ApplyChanges());
}

/// In the next one there are no others, in the third one they stand farther down, and in the last one apart: there he
/// says which row he means.
TEST_F(TRecipes, WhoCorrectsCertainMaterialsFindsThemInTheNextRecipe)
{
    TTestMain main(AppCenter->Find(siReceptury)->NewWindow());
    TClientDataSetBrowseShell &list = TPlaces::Shell(siReceptury);
    int count = 0;
    for (const QStringList &goods : {QStringList{"BAL-0001", "BLA-0002", "PRK-0001", "BLG-0006"},
                                     {"PRK-0001", "BLG-0006"},
                                     {"BRA-0001", "PRK-0003", "BLA-0002", "PRK-0001", "BLG-0006"},
                                     {"BRA-0002", "PRK-0001", "PRK-0003", "BLG-0006"}}) {
        TShellERecepturyNg recipe;
        ASSERT_TRUE(recipe.OpenForKeyWithDetails({}, omNew));
        recipe["nazwa"]->SetValue(QString("Żebro %1").arg(++count));
        for (const QString &one : goods) {
            recipe.Items.Append();
            recipe.Items["IdnTowr"]->SetValue(GoodsOf(qPrintable(one)));
            recipe.Items["Ilosc"]->SetValue(2);
            recipe.Items["przychod"]->SetValue(one == goods.first());
            recipe.Items.Post();
        }
        ASSERT_TRUE(recipe.ApplyChanges());
    }
    list.GetDataSet()->SetIndexFieldNames("nazwa");
    list.Reopen();
    EXPECT_TRUE(list.Locate("nazwa", "Żebro 2"));
    TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
        TTestUser::Key(card, Qt::Key_2, Qt::AltModifier);
        const auto &items = *qobject_cast<TGridList *>(card.focusWidget());
        TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        EXPECT_EQ(items.currentIndex().row(), 0) << "the product, too, of a recipe behind one that he has passed over";
        card.close();
    });
    const auto correct = [&](const std::function<void(TEData &)> &type, const char *recipe = "Żebro 1",
                             const char *goods = "PRK-0001") {
        EXPECT_TRUE(list.Locate("nazwa", recipe));
        TTestCard::With(main, Qt::Key_E, [&](TEData &card) {
            TTestUser::Key(card, Qt::Key_2, Qt::AltModifier);
            auto &items = *qobject_cast<TGridList *>(card.focusWidget());
            EXPECT_TRUE(items.DataSet()->Locate("towrsymb", goods));
            items.FocusFieldColumn("Ilosc");
            QTest::mouseClick(items.viewport(), Qt::LeftButton, {}, items.visualRect(items.currentIndex()).center());
            type(card);
            TTestCard::Save(card);
        });
        return SqlWork->GetStringValue("SELECT GROUP_CONCAT(P.Ilosc + 0e0 ORDER BY N.nazwa, P.idn SEPARATOR ' ') FROM "
                                       "rcpo P JOIN rcng N ON N.GUID = P.idnNG WHERE N.nazwa LIKE 'Żebro%'");
    };
    const auto goOn = [](TEData &card, Qt::Key key) {
        TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
        TTestUser::Key(card, key, Qt::ControlModifier);
    };
    EXPECT_EQ(correct([&](TEData &card) {
                  for (const char *const typed : {"5", "6", "7", "8", "9", "4", "3"}) {
                      TTestUser::Type(card, typed);
                      *typed % 2 ? TTestUser::Key(card, Qt::Key_Return) : goOn(card, Qt::Key_Down);
                  }
                  TTestUser::Key(card, Qt::Key_Down);
                  TTestUser::Type(card, "1");
              }),
              "2 2 5 6 7 8 2 2 2 9 4 2 3 1 2");
    EXPECT_EQ(correct([&](TEData &card) {
                  TTestUser::Type(card, "11");
                  goOn(card, Qt::Key_Down);
                  TTestUser::Type(card, "12");
                  TTestUser::Key(card, Qt::Key_Down);
                  TTestUser::Type(card, "13");
                  goOn(card, Qt::Key_Up);
                  TTestUser::Type(card, "14");
              }),
              "2 2 11 14 12 13 2 2 2 9 4 2 3 1 2")
        << "he goes back with the other one";
    EXPECT_EQ(correct(
                  [&](TEData &card) {
                      TTestUser::Type(card, "21");
                      TTestUser::Key(card, Qt::Key_Return);
                      for (const char *const typed : {"22", "23", "24"}) {
                          TTestUser::Type(card, typed);
                          goOn(card, Qt::Key_Down);
                      }
                  },
                  "Żebro 1", "BLA-0002"),
              "2 21 22 14 12 23 2 24 2 9 4 2 3 1 2")
        << "each recipe from its first material on";
    EXPECT_EQ(correct(
                  [&](TEData &card) {
                      TTestUser::Type(card, "31");
                      goOn(card, Qt::Key_Down);
                      TTestUser::Type(card, "32");
                  },
                  "Żebro 2", "BLG-0006"),
              "2 21 22 14 12 31 2 24 2 9 32 2 3 1 2")
        << "one material, also where it is the first one";
    SqlWork->ExecSQL("UPDATE rcng SET nieaktywna = 1 WHERE nazwa LIKE 'Żebro%'");
}

/// The card opens on the page where the last one was left, at the product; he may mean the first material.
TEST_F(TRecipes, WhoOpensARecipeSaysWhichQuantityHeTypes)
{
    TShellERecepturyNg recipe;
    ASSERT_TRUE(recipe.OpenForKeyWithDetails({}, omNew));
    for (const char *const goods : {"BAL-0001", "BLG-0006"}) {
        recipe.Items.Append();
        recipe.Items["IdnTowr"]->SetValue(GoodsOf(goods));
        recipe.Items["Ilosc"]->SetValue(2);
        recipe.Items["przychod"]->SetValue(goods == QLatin1String("BAL-0001"));
        recipe.Items.Post();
    }
    ASSERT_TRUE(recipe.ApplyChanges());
    const auto type = [&](const QList<std::pair<Qt::Key, Qt::KeyboardModifier>> &way, const char *quantity) {
        TTestCard::With([&] { TPlaces::Place(siReceptury)->ModifyItem(recipe.KeyValue(), omEdit); },
                        [&](TEData &card) {
                            for (const auto &[key, modifier] : way)
                                TTestUser::Key(card, key, modifier);
                            TTestUser::Type(card, quantity);
                            TTestUser::Key(card, Qt::Key_Return);
                            way.isEmpty() ? TTestCard::SaveBehindLost(Person, card) : TTestCard::Save(card);
                        });
        return SqlWork->GetStringValue({"SELECT GROUP_CONCAT(Ilosc + 0e0 ORDER BY przychod DESC SEPARATOR ' ') "
                                        "FROM rcpo WHERE idnNG = ?",
                                        recipe.KeyValue()});
    };
    EXPECT_EQ(type({{Qt::Key_2, Qt::AltModifier}, {Qt::Key_Down, Qt::NoModifier}}, "5"), "2 5");
    EXPECT_EQ(type({}, "7"), "2 5");
    EXPECT_EQ(type({{Qt::Key_Down, Qt::NoModifier}}, "8"), "2 8");
    SqlWork->ExecSQL({"UPDATE rcng SET nieaktywna = 1 WHERE GUID = ?", recipe.KeyValue()});
}

TEST_F(TRecipes, AMaterialEndsWithItsQuantityAndTheNextOneFollows)
{
    TShellERecepturyNg recipe;
    ASSERT_TRUE(recipe.OpenForKeyWithDetails({}, omNew));
    recipe.Items.Append();
    recipe.Items["IdnTowr"]->SetValue(GoodsOf("BAL-0001"));
    recipe.Items["Ilosc"]->SetValue(1);
    recipe.Items["przychod"]->SetValue(1);
    recipe.Items.Post();
    ASSERT_TRUE(recipe.ApplyChanges());
    TTestCard::With([&] { TPlaces::Place(siReceptury)->ModifyItem(recipe.KeyValue(), omEdit); },
                    [&](TEData &card) {
                        TTestUser::Key(card, Qt::Key_2, Qt::AltModifier);
                        TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
                        for (const char *const typed : {"BLG-0006", "3", "BLG-0001", "4"}) {
                            TTestUser::Type(card, typed);
                            TTestUser::Key(card, Qt::Key_Return);
                        }
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(t.symbol, ' ', r.Ilosc + 0e0 ORDER BY r.Ilosc) FROM rcpo r "
                                       "JOIN TowrNg t ON t.GUID = r.IdnTowr WHERE r.idnNG = ?",
                                       recipe.KeyValue()}),
              "BAL-0001 1,BLG-0006 3,BLG-0001 4");
    SqlWork->ExecSQL({"UPDATE rcng SET nieaktywna = 1 WHERE GUID = ?", recipe.KeyValue()});
}

/// Recommendations are stored with ";" between.
TEST_F(TRecipes, ARecommendationHasNoSemicolon)
{
    Reckon(Plates);
    TTestCard::With([] { TPlaces::Place(siReceptury)->ModifyItem(Plates, omEdit); },
                    [this](TEData &card) {
                        for (TGridList *const table : card.findChildren<TGridList *>()) {
                            TDataSet *const rows = table->DataSet();
                            if (!rows || !rows->FindField("Value2"))
                                continue;
                            const auto type = [&](const QString &text) {
                                rows->Edit();
                                (*rows)["Opis"]->SetText(text);
                            };
                            type("Gratować; odtłuścić");
                            ExpectTold(Person, "nie może być średnika", "OK");
                            TTestCard::Save(card);
                            type("Gratować, odtłuścić");
                        }
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(
        SqlWork->GetStringValue({"SELECT SUBSTRING_INDEX(Zalecenia_techn, '\\n', 1) FROM rcng WHERE GUID = ?", Plates}),
        "Gratować, odtłuścić;;");
}

} // namespace
