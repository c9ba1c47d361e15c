#include "TTestTools.h"
#include "production/technology/C_TOP.h"
#include "production/tools/E_Klonowanie.h"
#include "support/TTestTable.h"

namespace {

class TCloning : public TTestTools
{
protected:
    void SetUp() override
    {
        SqlWork->ExecSQL({"DELETE FROM zmpo WHERE idnNG = ?", Target});
        SqlWork->ExecSQL({"DELETE FROM pr_tob WHERE Case_GUID = ?", Target});
    }

    /// Objects, series, mass, hours and routes of a drawing, or of all.
    static QString Figures(const QString &order, const QString &drawing = "%")
    {
        return Answer(
            {"SELECT CONCAT_WS(' ', COUNT(*), SUM(t.Def_Obj = -2), SUM(t.Def_Obj = -3), SUM(t.GUID_serii <> ''), "
             "SUM(t.ParentGUID <> t.ParentGUID_tech), SUM(t.ilosc_C_total), "
             "SUM((SELECT SUM(ilosc) FROM zmpo WHERE TobGUID = t.GUID AND rodzaj = 73)), SUM(t.marszruta <> '')) "
             "FROM v_pr_tob t WHERE Case_GUID = ? AND Rysunek_Symbol LIKE ? AND Def_Obj <> -4",
             order, drawing});
    }

    /// With sub-assemblies.
    void Clone(int mode, const QString &object, const QString &parent, int marker, bool technology, bool series = true)
    {
        TSaveScope save(*SqlWork->GetConnection());
        const auto step = [&](int number, const QString &text, int flag) {
            SqlWork->ExecSQL({"CALL pr_Clone_TOB_Wizard(?, ?, ?, ?, ?, ?, ?)", number, mode,
                              number < 30 ? Source : Target, text, flag, marker, int(technology)});
        };
        step(0, "", 0), step(5, "S", series), step(5, "P", 1);
        mode == 2 ? step(10, "", 0) : step(20, object, -1);
        step(30, "", 0), step(40, parent, 0), step(80, "", 0);
        save.Commit();
    }

    QString CopyOf(const QString &model) const
    {
        return Answer({"SELECT GUID FROM pr_tob WHERE Clone_From_GUID = ? AND Case_GUID = ?", model, Target});
    }

    const QString Source = SubOrder("P-101/1/1"), Target = SubOrder("P-101/2/1");
};

TEST_F(TCloning, ADrawingGoesToAnotherSubOrderWithItsSeriesAndOperations)
{
    Open(siTOB, "P-101/1/1");
    Person.Expect([](QDialog &wizard) {
        for (const char *const box : {"Serie", "Podzespoły", "Klonuj również technologię"})
            TTestUser::Press(wizard, box);
        Next(wizard);
        GoTo(wizard, "nrwewn", "P-101/1/1");
        Next(wizard);
        Next(wizard);
        Tick(wizard, "Symbol", "KS-01");
        Next(wizard);
        GoTo(wizard, "nrwewn", "P-101/2/1");
        Next(wizard);
    });
    const auto clone = [this] { Command("Opcje konstr.", "Klonowanie dokumentacji konstrukcyjnej"); };
    clone();
    Person.Expect([this](QDialog &wizard) {
        Next(wizard), Next(wizard), Next(wizard);
        Tick(wizard, "Symbol", "KS-01");
        Next(wizard);
        ExpectTold(Person, "W zleceniu docelowym jest już: KS-01", "Nie");
        Next(wizard);
        TTestUser::Press(wizard, "Anuluj");
    });
    clone();
    EXPECT_EQ(Figures(Target, "K%"), Figures(Source, "KS-01"));
    EXPECT_EQ(Saved(CopyOf(Hall(3010102)), "Status_Tob, Status_Top, ver"), "3 3 1.0");
}

TEST_F(TCloning, AWholeObjectIsNotClonedAsOnePosition)
{
    Open(siTOB, "P-101/1/1");
    Person.Expect([this](QDialog &wizard) {
        TTestUser::Key(wizard, Qt::Key_Down);
        Next(wizard);
        GoTo(wizard, "nrwewn", "P-101/1/1");
        Next(wizard), Next(wizard), Next(wizard);
        GoTo(wizard, "nrwewn", "P-101/2/1");
        Next(wizard);
        EXPECT_TRUE(TTestUser::Sees(wizard, "Nie można klonować całego obiektu"));
        Person.Expect([](QDialog &refusal) { TTestUser::Press(refusal, "OK"); });
        Next(wizard);
        TTestUser::Press(wizard, "Anuluj");
    });
    Command("Opcje konstr.", "Klonowanie dokumentacji konstrukcyjnej");
    EXPECT_EQ(Answer({"SELECT COUNT(*) FROM pr_tob WHERE Case_GUID = ? AND Def_Obj <> 8", Target}), "0");
}

TEST_F(TCloning, AllOfASubOrderButWhatIsOnHold)
{
    Clone(2, "", "", -1, true);
    EXPECT_EQ(Figures(Target), Figures(Source));
    const auto routeOf = [](const QString &subOrder) {
        return Answer({"SELECT marszruta FROM pr_tob WHERE Case_GUID = ? AND Def_Obj = 8", subOrder});
    };
    EXPECT_NE(routeOf(Source), "");
    EXPECT_EQ(routeOf(Target), routeOf(Source));

    SetUp();
    SqlWork->ExecSQL({"UPDATE pr_tob SET znacznik_tob = 2 WHERE GUID = ?", Hall(3010100)});
    Clone(2, "", "", 1, true);
    SqlWork->ExecSQL({"UPDATE pr_tob SET znacznik_tob = 0 WHERE GUID = ?", Hall(3010100)});
    EXPECT_EQ(CopyOf(Hall(3010102)), "");
    // The base plates of the other columns: 7 + 4 + 4.
    EXPECT_EQ(Saved(Saved(CopyOf(Hall(3010202)), "GUID_serii"), "Ilosc_Seria"), "15");
}

TEST_F(TCloning, PaintingThatWasPlannedForNothingFollowsWhatComes)
{
    SaveTechnology({TSqlText("CALL pr_TOP_WSK_Create_MH_MR(?)", Target)});
    Clone(0, Hall(3010000), "", -1, false);
    EXPECT_EQ(Answer({"SELECT ROUND(pr_ilosc_in, 3) FROM zmpo WHERE idnNG = ? AND rcpoGUID = 'rcpo_MH_MR'", Target}),
              Saved(Hall(3010000), "ROUND(pow_pokr_C, 3)"));
}

TEST_F(TCloning, AnElementsDetailsJoinTheSeriesThatTheirNewDrawingHas)
{
    Clone(0, Hall(3010000), "", -1, true);
    const QString series = Saved(CopyOf(Hall(3010102)), "GUID_serii");
    const TSqlText operations("SELECT CONCAT(COUNT(*), ' ', ROUND(MIN(pr_ilosc_seria))) FROM zmpo WHERE TobGUID = ?",
                              series);
    const QString before = Answer(operations);
    Clone(1, Hall(3010100), CopyOf(Hall(3010000)), -1, true);
    EXPECT_EQ(Saved(series, "Ilosc_Seria"), "29");
    EXPECT_EQ(Answer(operations), QString(before).replace(" 22", " 29"));
}

TEST_F(TCloning, WithoutSeriesDetailsTakeTheirOperationsAndMarkingKeepsItsPieces)
{
    SqlWork->ExecSQL({"UPDATE pr_tob SET Ilosc_do_cechowania = 2 WHERE GUID = ?", Hall(3010100)});
    const QString card = Answer({"SELECT C.idn FROM crm_commisions C JOIN zmpo o ON o.Commision_GUID = C.GUID "
                                 "WHERE o.TobGUID = ? AND o.rcpoGUID = 'rcpo_RC3'",
                                 Hall(3010100)});
    SaveTechnology({TSqlText("CALL pr_KartyPracy_Delete(2, ?, 0, @T)", card), "CALL pr_KartyPracy_Delete(1, 0, 0, @T)",
                    TSqlText("CALL pr_TOP_WSK_Create_RC(?)", Source)});
    Clone(0, Hall(3010000), "", -1, true, false);

    const auto operationsOf = [](const QString &object) {
        return Answer({"SELECT GROUP_CONCAT(towrsymb ORDER BY lp_int) FROM zmpo WHERE TobGUID = ?", object});
    };
    const QString series = Saved(Hall(3010102), "GUID_serii"), copy = CopyOf(Hall(3010102));
    ASSERT_NE(operationsOf(series), "");
    EXPECT_EQ(operationsOf(copy), operationsOf(series));
    EXPECT_EQ(Saved(copy, "marszruta"), Saved(series, "marszruta"));
    EXPECT_EQ(Answer({"SELECT ROUND(pr_ilosc_seria) FROM zmpo WHERE TobGUID = ? AND rcpoGUID = 'rcpo_RC3'",
                      CopyOf(Hall(3010100))}),
              "2");

    SqlWork->ExecSQL({"UPDATE pr_tob SET Ilosc_do_cechowania = 0 WHERE GUID = ?", Hall(3010100)});
    SaveTechnology({TSqlText("CALL pr_TOP_WSK_Create_RC(?)", Source)});
}

TEST_F(TCloning, TechnologyReplacesTheFreeOperationsOfObjectsWithTheSameSymbols)
{
    Clone(0, Hall(3010000), "", -1, false);
    Open(siTOP, "P-101/2/1");
    const auto clone = [this](bool again) {
        Person.Expect([&](QDialog &wizard) {
            Next(wizard);
            GoTo(wizard, "nrwewn", "P-101/1/1");
            Next(wizard);
            Tick(wizard, "Rysunek_Symbol", "KS-01");
            Next(wizard);
            TTestUser::Press(wizard, "Wszystkie");
            Next(wizard);
            GoTo(wizard, "nrwewn", "P-101/2/1");
            Next(wizard);
            TTestUser::Key(wizard, Qt::Key_Down);
            if (again)
                ExpectTold(Person, "Pozycje docelowe mają już operacje", "Tak");
            Next(wizard);
        });
        Command("Technologia", "Klonowanie dokumentacji technologicznej");
        EXPECT_EQ(Figures(Target, "K%"), Figures(Source, "KS-01"));
    };
    clone(false);
    EXPECT_EQ(Saved(CopyOf(Hall(3010100)), "Status_Top") + Saved(CopyOf(Hall(3010101)), "Status_Top"), "30");

    SqlWork->ExecSQL(
        {"UPDATE zmpo SET pr_krpo_GUID = 'karta', lp_int = 95 WHERE TobGUID = ? LIMIT 1", CopyOf(Hall(3010100))});
    clone(true);
    EXPECT_EQ(SqlWork->ExecSQL("UPDATE zmpo SET pr_krpo_GUID = '' WHERE pr_krpo_GUID = 'karta'"), 1);
}

TEST_F(TCloning, TechnologyGoesFromDrawingToDrawingButNotOntoItself)
{
    Clone(0, Hall(3010000), "", -1, false);
    SqlWork->ExecSQL({"UPDATE pr_tob SET Symbol = 'KA-07' WHERE GUID = ?", CopyOf(Hall(3010000))});
    const auto clone = [this](const QString &order, const QString &drawing) {
        TSaveScope save(*SqlWork->GetConnection());
        const QString objects[] = {"", Hall(3010000), "", Hall(3010100), "", drawing, "", ""};
        for (int step = 0; step <= 7; ++step)
            SqlWork->ExecSQL(
                {"CALL pr_Clone_TOP_Wizard(?, ?, ?, 1, 0)", step, step < 4 ? Source : order, objects[step]});
        save.Commit();
    };
    EXPECT_THROW(clone(Source, Hall(3010000)), EError);
    clone(Target, CopyOf(Hall(3010000)));
    EXPECT_EQ(Saved(CopyOf(Hall(3010100)), "marszruta"), Saved(Hall(3010100), "marszruta"));
    EXPECT_EQ(Saved(CopyOf(Hall(3010200)), "marszruta"), "");
}

TEST(CloneWarning, EachKindBelongsBelowTheOneAboveIt)
{
    const std::tuple<int, int, bool> cases[] = {{1, 8, false}, {1, 1, true}, {2, 1, false}, {2, 8, true},
                                                {3, 2, false}, {3, 1, true}, {8, 8, true}};
    for (const auto &[source, target, warns] : cases)
        EXPECT_EQ(!CloneWarning(source, target).isEmpty(), warns) << source << " below " << target;
}

} // namespace
