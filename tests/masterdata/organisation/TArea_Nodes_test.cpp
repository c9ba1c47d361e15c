#include "framework/data/SqlWork.h"
#include "framework/grids/TDBOrgChart.h"
#include "masterdata/AccountingYear.h"
#include "masterdata/organisation/D_Area_Nodes.h"
#include "masterdata/organisation/E_AreaGUIDLoc.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestCard.h"
#include "support/TTestKeys.h"
#include "support/TTestLogin.h"
#include "support/TTestModules.h"
#include "support/Waits.h"

namespace {

class TArea_Nodes : public testing::Test
{
protected:
    static QString Text(const char *sql) { return SqlWork->GetStringValue(sql); }

    static void Choose(QWidget &window, const QString &caption)
    {
        for (TActionCore *const action : window.findChildren<TActionCore *>())
            if (action->text() == caption) {
                action->Refresh();
                return action->trigger();
            }
        ADD_FAILURE() << caption.toStdString();
    }

    TTestLogin Login;
    TTestUser User;
    const TTestModules Modules{AreaModules()};
};

TEST_F(TArea_Nodes, TreeOfPlaces)
{
    TTestMain main(AppCenter->Find(siErp_Area_Nodes)->NewWindow());
    TShell_Tree_Nodes &places = TPlaces::Shell<TShell_Tree_Nodes>(siErp_Area_Nodes);
    ASSERT_TRUE(places.Locate("Symbol", "W-1"));
    TTestUser::TakePicture(main);
    TTestCard::With(main, Qt::Key_E, [](TEData &card) {
        EXPECT_EQ(QStringList(), DoubleKeys(card));
        for (const auto &[key, next] :
             {std::pair(Qt::Key_Down, "CNC"), {Qt::Key_Down, "PIŁ"}, {Qt::Key_Up, "CNC"}, {Qt::Key_Up, "W-1"}}) {
            TTestUser::Key(card, key, Qt::ControlModifier);
            EXPECT_EQ(card.Shell()->FieldByName("Symbol")->AsString(), next) << "the next line of the tree";
        }
        TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier | Qt::ShiftModifier);
        TTestCard::Enter(card, "Symbol", "CNC");
        TTestUser::Key(card, Qt::Key_Tab);
        EXPECT_TRUE(TTestUser::Sees(card, "„CNC” już jest w tym słowniku."));
        TTestUser::Type(card, "PRS");
        TTestUser::Key(card, Qt::Key_Tab);
        EXPECT_EQ(card.Shell()->FieldByName("Nazwa")->AsString(), "Cięcie i obróbka?");
        TTestUser::Type(card, " ");
        TTestUser::TakePicture(card);
        TTestCard::Save(card);
    });
    EXPECT_EQ(Text("SELECT CONCAT_WS(' ', n.Nazwa, n.Dzial, a.Symbol) FROM erp_area_nodes n "
                   "JOIN erp_area_nodes a ON a.GUID = n.ParentGUID WHERE n.Symbol = 'PRS'"),
              "PRS W-1 W-1")
        << "a place without a name is called by its symbol";

    // A place cannot stand below itself.
    ASSERT_TRUE(places.Locate("Symbol", "W-1"));
    const QVariant hall = places.KeyValue();
    ASSERT_TRUE(places.Locate("Symbol", "PRS"));
    const QVariant press = places.KeyValue();
    places.LocateKey(hall);
    places.EditIfNeeded();
    places["ParentGUID"]->SetValue(press);
    EXPECT_THROW(places.Post(), EError);
    places.CancelChanges();

    // Nor below one that a colleague has put there since the tree was read.
    ASSERT_TRUE(places.Locate("Symbol", "W-3"));
    const QVariant paintShop = places.KeyValue();
    SqlWork->ExecSQL(TSqlText("UPDATE erp_area_nodes SET ParentGUID = ? WHERE GUID = ?", paintShop, hall));
    places.EditIfNeeded();
    places["ParentGUID"]->SetValue(hall);
    EXPECT_THROW(places.ApplyChanges(), EError);
    places.CancelChanges();
    SqlWork->ExecSQL(TSqlText("UPDATE erp_area_nodes SET ParentGUID = 'FIRMA' WHERE GUID = ?", hall));
}

/// The whole tree is saved at once, so nobody is asked between its places.
TEST_F(TArea_Nodes, EnterBehindNextLeadsToNoOtherField)
{
    TTestMain main(AppCenter->Find(siErp_Area_Nodes)->NewWindow());
    ASSERT_TRUE(TPlaces::Shell(siErp_Area_Nodes).Locate("Symbol", "CNC"));
    TTestCard::With(main, Qt::Key_E, [](TEData &card) {
        for (const QKeyCombination key :
             std::initializer_list<QKeyCombination>{Qt::Key_A, Qt::CTRL | Qt::Key_Down, Qt::Key_Return, Qt::Key_B,
                                                    Qt::Key_Return, Qt::Key_C, Qt::CTRL | Qt::Key_F10})
            QTest::keyClick(card.windowHandle(), key.key(), key.keyboardModifiers());
    });
    EXPECT_EQ(Text("SELECT GROUP_CONCAT(Symbol, ' ', Nazwa ORDER BY Symbol) FROM erp_area_nodes "
                   "WHERE Symbol IN ('a', 'b')"),
              "a Wypalarka plazmowa,b c");
}

TEST_F(TArea_Nodes, WarehouseWithRacks)
{
    TTestMain main(AppCenter->Find(siErp_Area_Nodes)->NewWindow());
    TShell_Tree_Nodes &places = TPlaces::Shell<TShell_Tree_Nodes>(siErp_Area_Nodes);
    ASSERT_TRUE(places.Locate("Symbol", "W-2"));
    const auto type = [this](const QString &text) {
        User.Expect([text](QDialog &dialog) { TTestUser::Type(dialog, text), TTestUser::Press(dialog, "OK"); });
    };
    type("M7");
    Choose(main, "Kreuj magazyn");
    EXPECT_EQ(places["Symbol"]->AsString(), "M7");
    type("2");
    type("1");
    User.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Anuluj"); });
    Choose(main, "Kreuj elementy składowania");
    EXPECT_FALSE(places.HasChildren(places.KeyValue()));
    for (const char *const count : {"2", "1", "3"})
        type(count);
    Choose(main, "Kreuj elementy składowania");
    EXPECT_EQ(places["Symbol"]->AsString(), "M7");
    EXPECT_EQ(Text("SELECT COUNT(*) FROM erp_area_nodes WHERE Symbol RLIKE '^R[12]'"), "10");
    TTestUser::TakePicture(main);
}

TEST_F(TArea_Nodes, Departments)
{
    TTestMain main(AppCenter->Find(siErp_Division_Schema)->NewWindow());
    TTestUser::TakePicture(main);
    TShell_Tree_Nodes &departments = TPlaces::Shell<TShell_Tree_Nodes>(siErp_Division_Schema);
    TLookupList production = Lookups::ProductionDivisions;
    production.DataSet->Open();
    const int before = production.DataSet->RecordCount();
    ASSERT_TRUE(departments.Locate("Symbol", "W-7"));
    TTestCard::With(main, Qt::Key_N, [](TEData &card) {
        TTestCard::Enter(card, "Symbol", "W-8");
        TTestCard::Enter(card, "Nazwa", "Wydział W-8");
        TTestCard::Enter(card, "Type", "Prod");
        TTestUser::TakePicture(card);
        TTestCard::Save(card);
    });
    EXPECT_EQ(Text("SELECT ParentGUID FROM erp_division_schema WHERE Symbol = 'W-8' AND `Type` = 'WPROD'"), "FIRMA");
    production.DataSet->Open();
    EXPECT_EQ(production.DataSet->RecordCount(), before + 1);

    ASSERT_TRUE(departments.LocateKey("FIRMA"));
    TTestCard::With(main, Qt::Key_E, [this](TEData &card) {
        User.Expect([](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, "Pozycja ta ma własne podpozycje i nie można jej usunąć!"));
            TTestUser::Press(dialog, "OK");
        });
        TTestUser::Key(card, Qt::Key_D, Qt::ControlModifier);
        card.close();
    });
}

TEST_F(TArea_Nodes, BrigadeBelongsToItsPlace)
{
    TTestMain main(AppCenter->Find(siErp_Workgroups)->NewWindow());
    TTestCard::With(main, Qt::Key_N, [](TEData &card) {
        TTestCard::Enter(card, "Symbol", "B1");
        TTestCard::Enter(card, "Nazwa", "Spawacze");
        TTestCard::Enter(card, "areaGUID", "Stanowisko spawalnicze 2");
        TTestUser::Key(card, Qt::Key_Tab);
        TTestUser::TakePicture(card);
        TTestCard::Save(card);
    });
    TTestUser::TakePicture(main);
    EXPECT_EQ(TPlaces::Shell(siErp_Workgroups)["GUID_division_LK"]->AsString(), "W-2");
    EXPECT_EQ(TPlaces::Shell(siErp_Workgroups)["area"]->AsString(), "SP2");
}

TEST_F(TArea_Nodes, BonusesOfTheYear)
{
    User.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Uwaga brak danych dla wybranego roku!"));
        TTestUser::Press(dialog, "OK");
    });
    SqlWork->ExecSQL("DELETE FROM erp_area_nodes_ext");
    TTestCard::With([] { AppCenter->Find(siAreaNodesExt)->Execute(); },
                    [this](TEData &card) {
                        TShellErp_Area_NodesExt &bonuses = DArea_Nodes->Erp_Area_NodesExt;
                        ASSERT_TRUE(bonuses.Locate("Symbol", "W-1"));
                        EXPECT_THROW(TPlaces::Place(siAreaNodesExt)->ModifyItem({}, omEdit), EError) << "one at a time";
                        bonuses.EditIfNeeded();
                        bonuses["msc_proc3"]->SetValue(0);
                        EXPECT_EQ(bonuses["modified"]->AsInteger(), 0);
                        bonuses["msc_proc3"]->SetValue("12,5");
                        EXPECT_EQ(bonuses["modified"]->AsInteger(), 1);
                        TTestUser::TakePicture(card);
                        User.Expect([](QDialog &dialog) {
                            EXPECT_TRUE(
                                TTestUser::Sees(dialog, "Przed dodaniem nowej lokalizacji zapisz zmiany w bazie!"));
                            TTestUser::Press(dialog, "OK");
                        });
                        Choose(card, "Przepisz premię z m-sca na m-sc");
                        TTestUser::TurnTo(card);
                        TTestCard::Save(card);
                    });
    const TSqlText bonus(
        "SELECT x.proc_premii + 0e0 FROM erp_area_nodes_ext x JOIN erp_area_nodes a ON a.GUID = x.areaGUID "
        "WHERE a.Symbol = 'W-1' AND x.rok = ? AND x.miesiac = ?",
        AccountingYear(), 3);
    EXPECT_EQ(SqlWork->GetStringValue(bonus), "12.5");
    EXPECT_EQ(Text("SELECT COUNT(*) FROM erp_area_nodes_ext"), Text("SELECT 12 * COUNT(*) FROM erp_area_nodes"));
    DArea_Nodes->Erp_Area_NodesExt.CopyMonth(3, 12);
    ASSERT_TRUE(DArea_Nodes->Erp_Area_NodesExt.Locate("Symbol", "W-1"));
    EXPECT_EQ(DArea_Nodes->Erp_Area_NodesExt["msc_proc12"]->AsString(), "12.5000");
}

TEST_F(TArea_Nodes, LocationOfAContractor)
{
    const QString contractor = Text("SELECT GUID FROM kontrah WHERE odbiorca = 1 ORDER BY idn LIMIT 1");
    const int addresses = SqlWork->GetIntegerValue("SELECT COUNT(*) FROM geo_int_adr_link");
    for (const bool agreed : {false, true}) {
        User.Expect([agreed](QDialog &dialog) {
            dialog.findChildren<TFormView *>().last()->GoTo("geo_int_miejsca_ID");
            TTestUser::Type(dialog, "Gniezno");
            WaitForPause(dialog); // the register is searched a moment later
            TTestUser::Key(dialog, Qt::Key_Tab);
            TTestUser::TakePicture(dialog);
            TTestUser::Press(dialog, agreed ? "OK" : "Anuluj");
        });
        EXPECT_EQ(EditAreaLocation(contractor), agreed);
        EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM geo_int_adr_link"), addresses + agreed);
    }
    const QString saved =
        Text("SELECT CONCAT_WS('|', n.Symbol, n.Nazwa = CONCAT('Biuro - ', a.Adres), n.KontrGUID <> '') "
             "FROM erp_area_nodes n JOIN geo_int_adr_link a ON a.objGUID = n.GUID WHERE n.`Type` = 'LOC'");
    EXPECT_EQ(saved, "Biuro|1|1");
}

} // namespace
