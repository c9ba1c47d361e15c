#include "TTestTechnology.h"
#include "production/technology/C_DefTOPOper.h"
#include "production/technology/C_TOP.h"
#include "support/TTestTable.h"

namespace {

TDecimal Figure(const char *text)
{
    return *TDecimal::Parse(QString(text));
}

class TOperations : public TTestTechnology
{
protected:
    void Open(int object) { ASSERT_TRUE(Object.OpenForKeyWithDetails(Hall(object), omEdit)); }
    void Add(TDefinition definition, const QString &input)
    {
        Operations.Append();
        TTestTable::Set(*Operations.GetDataSet(), "pr_ilosc_in=" + input + " rcpoGUID=" + Definition(definition));
    }
    static void PutOnCard(int object, const char *symbol)
    {
        const TSqlText operation(" WHERE TobGUID = ? AND towrsymb = ?", Hall(object), symbol);
        SqlWork->ExecSQL("INSERT INTO pr_krpo (GUID, PodzlecGUID, TobGUID, AreaGUID, TimeCaps) "
                         "SELECT GUID, idnNG, TobGUID, areaGUID, ilosc FROM zmpo" +
                         operation);
        SqlWork->ExecSQL("UPDATE zmpo SET pr_krpo_GUID = GUID" + operation);
    }

    TShellETOB_TOP Object;
    TShellETOPZmPo &Operations = Object.Operations;
};

TEST_F(TOperations, ProgramAndServerComputeHoursAlike)
{
    const struct
    {
        const char *Norm, *Input, *Pieces, *SetUp, *Hours, *Rate, *Value;
    } cases[] = {{"0.5", "3", "4", "1", "7", "12.5", "87.5"},
                 {"1", "0", "40", "0.25", "0.25", "180", "45"},
                 {"0.000005", "0.1", "1", "0", "0.000001", "50", "0.0001"},
                 {"0.22", "2.333333", "7", "0.3", "3.893333", "120.55", "469.3413"}};
    for (const auto &one : cases) {
        const TDecimal norm = Figure(one.Norm), input = Figure(one.Input), pieces = Figure(one.Pieces),
                       setUp = Figure(one.SetUp);
        EXPECT_EQ(OperationHours(norm, input, pieces, setUp), Figure(one.Hours));
        EXPECT_EQ(SqlWork->GetFloatValue({"SELECT pr_TOP_Hours(?, ?, ?, ?)", norm, input, pieces, setUp}),
                  Figure(one.Hours));
        EXPECT_EQ(TDecimal(OperationValue(Figure(one.Hours), Figure(one.Rate))), Figure(one.Value));
    }
}

TEST(TOperationRules, NumbersAndInputs)
{
    for (const auto &[highest, next] : {std::pair{0, 5}, {5, 10}, {7, 10}, {12, 15}})
        EXPECT_EQ(NextOperationNumber(highest), next);
    EXPECT_EQ(OperationNumberText("A010", 7), "A007");
    EXPECT_EQ(OperationNumberText("A010", 1234), "A1234");
    for (const auto &[unit, input] : {std::pair{"", oiTime},
                                      {"rbh", oiTime},
                                      {"rbh/m2", oiArea},
                                      {"rbh/T", oiMass},
                                      {"godz/szt", oiPieces},
                                      {"godz/m", oiOther},
                                      {"kg", oiOther}})
        EXPECT_EQ(OperationInputOf(unit), input) << unit;
}

TEST_F(TOperations, OneOnACardKeepsItsHoursAndStays)
{
    Open(5020400); // 2 pieces
    Add(Assembling, "1");
    ASSERT_TRUE(Object.ApplyChanges());
    PutOnCard(5020400, "SK");
    Open(5020400);

    ExpectTold(Person, "Nie można usunąć operacji");
    EXPECT_THROW(TTestTable::Set(*Operations.GetDataSet(), "pr_ilosc_in=2"), EAbort);
    Operations.CancelIfEditing();
    ExpectTold(Person, "Nie można usunąć operacji");
    EXPECT_THROW(Operations.GetDataSet()->Delete(), EAbort);
    TTestTable::Set(*Operations.GetDataSet(), "towrnazwa=Sczepianie rcpoGUID=" + Definition(Welding));
    ASSERT_TRUE(Object.ApplyChanges());
    SaveTechnology(
        {TSqlText("CALL pr_TOP_SetTPZForTOB(?, '', ?, 9)", Operations.GetCaseGUID(), Definition(Assembling))});
    EXPECT_EQ(OperationsOf(Hall(5020400)), "005 SK 2.50 300.00");
}

TEST_F(TOperations, NoneIsDeletedFromACardOrAddedToADeletedObject)
{
    Open(5010100);
    Add(Assembling, "1");
    Add(Welding, "1");
    ASSERT_TRUE(Object.ApplyChanges());
    Open(5010100);
    PutOnCard(5010100, "SK");
    Operations.GetDataSet()->Delete();
    EXPECT_THROW(Object.ApplyChanges(), EError);
    Object.RefreshRecord();
    EXPECT_THROW(Object.ApplyChanges(), EError);
    Object.CancelChanges();
    SaveTechnology({TSqlText("CALL pr_TOP_Delete_TOP(?, 1, 0)", Hall(5010100))});
    EXPECT_EQ(Saved(Hall(5010100), "marszruta"), "W-2-SP1");

    Open(5010101);
    Add(Sawing, "1");
    SqlWork->ExecSQL({"DELETE FROM pr_tob WHERE GUID = ?", Hall(5010101)});
    RecalcAfterEdit(Operations.GetCaseGUID());
    EXPECT_THROW(Object.ApplyChanges(), EError);
}

TEST_F(TOperations, OneThatGotOntoACardMeanwhileIsNotOverwritten)
{
    Open(5010300); // 20 pieces
    Add(Assembling, "1");
    ASSERT_TRUE(Object.ApplyChanges());
    TTestTable::Set(*Operations.GetDataSet(), "pr_ilosc_in=2");
    PutOnCard(5010300, "SK");
    EXPECT_THROW(Object.ApplyChanges(), EError);
    Object.RefreshRecord();
    EXPECT_THROW(Object.ApplyChanges(), EError);
    EXPECT_EQ(OperationsOf(Hall(5010300)), "005 SK 20.50 2460.00");
}

TEST_F(TOperations, InactiveDefinitionsAndTheFreeCentreAreNotTaken)
{
    SqlWork->ExecSQL({"UPDATE rcpo SET deleted = 1 WHERE GUID = ?", Definition(Deburring)});
    Open(5010400);
    Add(Sawing, "1");
    TTestTable::Set(*Operations.GetDataSet(), "rcpoGUID=PWD");
    EXPECT_THROW(TTestTable::Set(*Operations.GetDataSet(), "rcpoGUID=" + Definition(Deburring)), EDatabaseError);
    TTestTable::Expect(*Operations.GetDataSet(), "towrsymb=CP rcpoGUID=" + Definition(Sawing));
}

TEST_F(TOperations, ADefinitionLosesItsMarkOnlyWhenNobodyNeedsIt)
{
    TShellEDefTOPOperPo definition;
    const auto unmark = [&](const QVariant &key, TOpenMode mode) {
        ASSERT_TRUE(definition.OpenForKey(key, mode));
        definition.EditIfNeeded();
        definition["towrsymb"]->SetValue("CP");
        definition["IsTop"]->SetValue(0);
    };
    unmark(Definition(Sawing), omEdit);
    EXPECT_THROW(definition.ApplyChanges(), EError);
    definition.CancelChanges();
    unmark({}, omNew);
    ExpectTold(Person, "zniknie ze wszystkich list", "Nie");
    EXPECT_FALSE(definition.ApplyChanges());
    definition.EditIfNeeded();
    definition["IsTop"]->SetValue(1);
    ExpectTold(Person, "Symbol \"CP\" ma już operacja", "Nie");
    EXPECT_FALSE(definition.ApplyChanges());
    definition.CancelChanges();
}

TEST_F(TOperations, CopiesAreFreeAndForThePiecesOfTheirNewObject)
{
    Open(5020500); // 4 pieces
    Add(Assembling, "1");
    Add(Welding, "5");
    TTestTable::Set(*Operations.GetDataSet(), "pr_ilosc_add=1 lp_vc=A010");
    ASSERT_TRUE(Object.ApplyChanges());
    PutOnCard(5020500, "SK");
    Operations.CheckAll();
    Operations.CopyOperationsToClipboard(false);
    Operations.UncheckAll();
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM t_top_clipboard"), 2) << "those that are ticked";
    Operations.CopyOperationsToClipboard(true);

    Open(5020300); // 12
    Add(Sawing, "0.1");
    EXPECT_EQ(Operations.PasteOperationsFromClipboard(), 2);
    EXPECT_FALSE(Operations.IsLocked());
    EXPECT_EQ(OperationsOf(Hall(5020300)), "");
    ASSERT_TRUE(Object.ApplyChanges());
    EXPECT_EQ(OperationsOf(Hall(5020300)), "005 CP 1.35 128.25; 010 SK 12.50 1500.00; A015 SP 14.20 1704.00");
    EXPECT_EQ(Saved(Hall(5020300), "marszruta"), "W-1-PIŁ-W-2-SP1-SP2");

    SaveTechnology({TSqlText("CALL pr_Clone_TOP(3, '', '', ?)", Hall(5020200))}); // 20
    EXPECT_EQ(OperationsOf(Hall(5020200)), "005 SK 20.50 2460.00; A010 SP 23.00 2760.00");
}

TEST_F(TOperations, AnotherSeriesIsMendedWhenTheUserAgrees)
{
    Open(5010200); // 16 pieces
    Add(Assembling, "1");
    TTestTable::Set(*Operations.GetDataSet(), "pr_ilosc_seria=3");
    ExpectTold(Person, "inną wartość pola", "Nie");
    EXPECT_FALSE(Operations.CheckLabourSeries());
    TTestTable::Expect(*Operations.GetDataSet(), "ilosc=3.5");
    ExpectTold(Person, "inną wartość pola", "Tak");
    EXPECT_TRUE(Operations.CheckLabourSeries());
    TTestTable::Expect(*Operations.GetDataSet(), "ilosc=16.5 wartnet=1980");
}

TEST_F(TOperations, HoursFollowWhatAColleagueHasChangedMeanwhile)
{
    Open(5010200); // 16 pieces
    Add(Assembling, "1");
    ASSERT_TRUE(Object.ApplyChanges());
    SqlWork->ExecSQL(
        {"UPDATE zmpo SET pr_ilosc_in = 2, ilosc = 32.5, wartnet = 3900 WHERE GUID = ?", Operations.KeyValue()});
    TTestTable::Set(*Operations.GetDataSet(), "pr_ilosc_add=1");
    EXPECT_THROW(Object.ApplyChanges(), EError);
    Object.RefreshRecord();
    TTestTable::Expect(*Operations.GetDataSet(), "pr_ilosc_in=2 pr_ilosc_add=1 ilosc=33 wartnet=3960");
    EXPECT_TRUE(Object.ApplyChanges());
}

TEST_F(TOperations, AnUntickedElementStaysInAnotherSubAssembly)
{
    const QString gate = Saved(Hall(3020200), "ParentGUID_tech");
    SaveTechnology({"CALL pr_TOB_Podzespol_Create('PZ', " + TSqlText::Value(Hall(3020000)) + ", 'PZ-2', '')",
                    TSqlText("CALL pr_TOB_Podzespol_Add_To_Podzespol('PZ', ?, FALSE)", Hall(3020200)),
                    TSqlText("CALL pr_TOB_Podzespol_Add_To_Podzespol(?, ?, FALSE)", gate, Hall(3020400)),
                    TSqlText("CALL pr_Recalc_TOB_After_Edit(?, '')", SubOrder("P-101/1/1"))});
    EXPECT_EQ(Saved(gate, "Symbol"), "PZ-1");
    EXPECT_EQ(Saved(Hall(3020200), "ParentGUID_tech"), gate);
    EXPECT_EQ(Saved(Hall(3020400), "ParentGUID_tech"), Hall(3020000));
}

/// Both may have meant the same work, also when he has seen it come.
TEST_F(TOperations, WhoAddsOperationsAfterAColleagueHearsOfItAndGoesBehindHim)
{
    TShellETOB_TOP theirs;
    Open(5020100); // 20 pieces
    ASSERT_TRUE(theirs.OpenForKeyWithDetails(Hall(5020100), omEdit));
    Add(Assembling, "1");
    Add(Welding, "1");
    theirs.Operations.Append();
    TTestTable::Set(*theirs.Operations.GetDataSet(), "pr_ilosc_in=2 rcpoGUID=" + Definition(Assembling));
    ASSERT_TRUE(theirs.ApplyChanges());
    Object.RefreshRecord();
    try {
        Object.ApplyChanges();
        ADD_FAILURE() << "nobody was told";
    } catch (const EError &error) {
        EXPECT_TRUE(error.Message().contains("5 SK")) << qPrintable(error.Message());
    }
    EXPECT_EQ(Operations.GetDataSet()->RecordCount(), 3) << "he sees it";
    EXPECT_TRUE(Object.ApplyChanges());
    EXPECT_TRUE(OperationsOf(Hall(5020100)).contains(QRegularExpression("^005 SK .*; 010 SK .*; 015 SP ")))
        << qPrintable(OperationsOf(Hall(5020100)));
}

/// The rows are read anew for him: his next save finds no conflict.
TEST_F(TOperations, WhoAddsOneHearsOfTheFiguresThatAColleagueHasChanged)
{
    Open(5020200);
    Add(Assembling, "1");
    ASSERT_TRUE(Object.ApplyChanges());
    const QVariant first = Operations.KeyValue();
    TShellETOB_TOP theirs;
    ASSERT_TRUE(theirs.OpenForKeyWithDetails(Hall(5020200), omEdit) && theirs.Operations.LocateKey(first));
    TTestTable::Set(*theirs.Operations.GetDataSet(), "pr_ilosc_in=2 pr_ilosc_add=1");
    theirs.Operations.Append();
    TTestTable::Set(*theirs.Operations.GetDataSet(), "pr_ilosc_in=1 rcpoGUID=" + Definition(Welding));
    ASSERT_TRUE(theirs.ApplyChanges());
    TTestTable::Set(*Operations.GetDataSet(), "pr_ilosc_in=3");
    Add(Drilling, "1");
    try {
        Object.ApplyChanges();
        ADD_FAILURE() << "nobody was told";
    } catch (const EError &error) {
        EXPECT_TRUE(error.Message().contains(QRegularExpression("było .1\\b.*, jest .2\\b")))
            << qPrintable(error.Message());
    }
    EXPECT_TRUE(Object.ApplyChanges());
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', ROUND(pr_ilosc_in), ROUND(pr_ilosc_add), "
                                       "ilosc = pr_ilosc_seria * pr_ilosc_in + pr_ilosc_add) FROM zmpo WHERE GUID = ?",
                                       first}),
              "3 1 1");
}

/// Without a work centre they could get on no card.
TEST_F(TOperations, OperationsGetTheWorkCentreThatTheirDefinitionLacked)
{
    const QString centre = SqlWork->GetStringValue({"SELECT areaGUID FROM rcpo WHERE GUID = ?", Definition(Burning)});
    SqlWork->ExecSQL({"UPDATE rcpo SET areaGUID = '' WHERE GUID = ?", Definition(Burning)});
    Open(5020101);
    Add(Burning, "1");
    ASSERT_TRUE(Object.ApplyChanges());
    EXPECT_EQ(Saved(Hall(5020101), "marszruta"), "");

    TShellEDefTOPOperPo definition;
    ASSERT_TRUE(definition.OpenForKey(Definition(Burning), omEdit));
    definition.EditIfNeeded();
    definition["areaGUID"]->SetValue(centre);
    ASSERT_TRUE(definition.ApplyChanges());
    EXPECT_NE(Saved(Hall(5020101), "marszruta"), "");
    Object.RefreshRecord();
    EXPECT_EQ(Operations["areaGUID"]->AsString(), centre);
}

} // namespace
