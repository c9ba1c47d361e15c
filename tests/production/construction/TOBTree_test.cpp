#include "TTestConstruction.h"
#include "framework/grids/TGridList.h"
#include "platform/data/TSQLDataSet.h"
#include "production/construction/FR_TOB.h"
#include "production/construction/FR_TOBEdit.h"
#include "production/construction/FR_TOB_Info.h"
#include "support/TTestTable.h"
#include "support/Waits.h"

namespace {

class TTobTree : public TTestConstruction
{
protected:
    static void Open(TShellETOB_ &objects, const QString &number)
    {
        objects.Context = SubOrder(number);
        ASSERT_TRUE(objects.OpenForKey({}, omEdit));
    }

    /// "Ilosc=3 Wymiar_X=1200", as it is typed.
    static void Type(TShellETOB_ &objects, const QString &guid, const QString &values)
    {
        ASSERT_TRUE(objects.LocateKey(guid));
        objects.EditIfNeeded();
        for (const QString &value : values.split(u' ', Qt::SkipEmptyParts))
            objects[value.section(u'=', 0, 0)]->SetText(value.section(u'=', 1));
        objects.Post();
        objects.RecalcTree();
    }

    static QMap<QString, QString> SumsOf(TShellETOB_ &objects)
    {
        QMap<QString, QString> sums;
        for (objects.First(); !objects.Eof(); objects.Next())
            if (objects.DefObj() > 0)
                for (const TField *const field :
                     objects.GetDataSet()->FieldList("Ilosc_Seria;Objetosc;Ilosc_J;Ilosc_C;ilosc_C_total;Ilosc_C_Agg;"
                                                     "Pow_Pokr;pow_pokr_J;pow_pokr_C;"
                                                     "Pow_Pokr_Agg;pow_pokr_C_Agg"))
                    sums[objects.GUID()] += field->AsDecimal().Trimmed().ToString() + ' ';
        return sums;
    }

    /// The server makes of it what the designer has seen.
    static void Save(TShellETOB_ &objects)
    {
        objects.RecalcTree();
        const auto seen = SumsOf(objects);
        ASSERT_TRUE(objects.ApplyChanges());
        const auto saved = SumsOf(objects);
        for (const auto &[guid, sums] : seen.asKeyValueRange())
            EXPECT_EQ(saved.value(guid), sums) << qPrintable(Saved(guid, "Def_Obj, Symbol"));
    }

    /// 0.5 hours a piece and 1 to set up, at 100 an hour.
    static QString Operation(const QString &object, const QVariant &card = {})
    {
        const QString guid = SqlWork->GetStringValue("SELECT CONCAT('{', UUID(), '}')");
        SqlWork->ExecSQL(
            {"INSERT INTO zmpo (GUID, rodzaj, idnNG, TobGUID, pr_ilosc_mul, pr_ilosc_seria, pr_ilosc_add, ilosc, "
             "cenanet, wartnet, Commision_GUID, lp_int) SELECT ?, 73, Case_GUID, GUID, 0.5, Ilosc_Seria, 1, "
             "Ilosc_Seria / 2 + 1, 100, Ilosc_Seria * 50 + 100, ?, 5 + (SELECT COUNT(*) FROM zmpo WHERE TobGUID = "
             "pr_tob.GUID) FROM pr_tob WHERE GUID = ?",
             guid, card, object});
        return guid;
    }

    static QString HoursOf(const QString &operation)
    {
        return SqlWork->GetStringValue(
            {"SELECT CONCAT_WS(' ', pr_ilosc_seria + 0e0, ilosc + 0e0, wartnet + 0e0) FROM zmpo WHERE GUID = ?",
             operation});
    }

    /// A drawing with that many elements of 3 pieces, each with 4 of position 1.
    void Draw(int elements)
    {
        Open(Objects, "P-101/2/1");
        Drawing = Objects.AddNodes(GetTOBForCase(Objects.CaseGUID()), tobDrawing, 1);
        while (Elements.size() < elements) {
            Elements += Objects.AddNodes(Drawing, tobElement, 1);
            Type(Objects, Elements.last(), QString("Symbol=E%1 Ilosc=3").arg(Elements.size()));
            Details += Objects.AddNodes(Elements.last(), tobDetail, 1);
            Type(Objects, Details.last(), "Nr_Poz=1 Ilosc=4 wsp_mas=78,5 wsp_pow=2 Wymiar_X=500 Wymiar_Y=200");
        }
        Save(Objects);
    }

    QString JoinInSeries()
    {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"CALL Init_temp_tob_rys(?)", Drawing});
        SqlWork->ExecSQL({"CALL pr_seria_Create_Seria_For_Rys(?, ?, ?, '1', ?)", Objects.CaseGUID(), Details[0],
                          Drawing, Saved(Details[0], "Asortyment")});
        SqlWork->ExecSQL("CALL Drop_temp_tob_rys()");
        save.Commit();
        Objects.Reread();
        return Saved(Details[0], "GUID_serii");
    }

    void ExpectMessage(const QString &text)
    {
        Person.Expect([text](QDialog &message) {
            EXPECT_TRUE(TTestUser::Sees(message, text)) << qPrintable(text);
            TTestUser::Key(message, Qt::Key_Return);
        });
    }

    TShellETOB_ Objects;
    QString Drawing;
    QStringList Elements, Details;
};

TEST_F(TTobTree, ProgramAndServerComputeAlike)
{
    Draw(1);
    const struct
    {
        QString Object;
        const char *Typed, *Detail, *Element; // pieces, unit mass, mass and area in the sub-order
    } steps[] = {
        {Details[0], "", "12 7.85 94.2 2.4", "3 31.4 94.2 2.4"},
        {Elements[0], "Ilosc=5", "20 7.85 157 4", "5 31.4 157 4"},
        {Drawing, "Ilosc=2", "40 7.85 314 8", "10 31.4 314 8"},
        {Details[0], "wsp_kor_masy=0,5", "40 3.925 157 8", "10 15.7 157 8"},
        {Details[0], "Wymiar_X=333,3 Wymiar_Y=77,7", "40 1.016473 40.65892 2.0718", "10 4.065892 40.65892 2.0718"},
        {Details[0], "wsp_mas=0 Ilosc_J=2 Wymiar_X=1m Wymiar_Y=", "40 2 80 80", "10 8 80 80"},
        {Elements[0], "Ilosc_J=9", "40 2 80 80", "10 9 90 80"},
        {Details[0], "Ilosc=1", "10 2 20 20", "10 9 90 20"},
        {Elements[0], "ilosc_j_iscustom=0 pow_pokr_J_auto=0 pow_pokr_J=1,5", "10 2 20 20", "10 2 20 15"}};
    for (const auto &step : steps) {
        SCOPED_TRACE(step.Typed);
        Type(Objects, step.Object, step.Typed);
        Save(Objects);
        EXPECT_EQ(Saved(Details[0], "Ilosc_Seria, Ilosc_J, ilosc_C_total, pow_pokr_C"), step.Detail);
        EXPECT_EQ(Saved(Elements[0], "Ilosc_Seria, Ilosc_J, ilosc_C_total, pow_pokr_C"), step.Element);
    }
}

TEST_F(TTobTree, SumsFollowWhatIsUndone)
{
    Draw(1);
    Type(Objects, Details[0], "Wymiar_X=600");
    const auto sums = SumsOf(Objects);
    ++HandPresses;
    Type(Objects, Details[0], "Ilosc=9");
    Objects.UndoLastChange();
    EXPECT_SOON(SumsOf(Objects) == sums);
}

TEST_F(TTobTree, APositionNumberLeavesATypedSymbolAlone)
{
    Draw(1);
    Type(Objects, Details[0], "Nr_Poz=2");
    EXPECT_EQ(Objects["Symbol"]->AsString(), "2");
    Type(Objects, Details[0], "Symbol=BL-2 Nr_Poz=3");
    EXPECT_EQ(Objects["Symbol"]->AsString(), "BL-2");
}

TEST_F(TTobTree, ASeriesAndFreeOperationsFollowThePieces)
{
    Draw(2);
    const QString series = JoinInSeries();
    EXPECT_EQ(Saved(series, "Ilosc_Seria, ilosc_C_total, pr_TOB_GetElementyParent(GUID, Def_Obj, '')"),
              "24 188.4 E1, E2");
    const QString cutting = Operation(series), welding = Operation(Elements[0]),
                  begun = Operation(Elements[0], "karta");

    Type(Objects, Elements[0], "Ilosc=5");
    Save(Objects);
    EXPECT_EQ(HoursOf(cutting), "32 17 1700");
    EXPECT_EQ(HoursOf(welding), "5 3.5 350");
    EXPECT_EQ(HoursOf(begun), "3 2.5 250");
    EXPECT_EQ(HoursOf(SqlWork->GetStringValue(
                  {"SELECT GUID FROM zmpo WHERE TobGUID = ? AND GUID NOT IN (?, ?)", Elements[0], welding, begun})),
              "2 2 200")
        << "those that came after the card wait for another";
    EXPECT_EQ(Saved(Drawing, "Ilosc_J"), "251.2") << "the series weighs nothing beside its details";

    ExpectMessage("Pomyślnie usnięto detal z serii!");
    EXPECT_TRUE(RemoveDetailFromSeries(Details[0]));
    EXPECT_EQ(HoursOf(cutting), "12 7 700");
    ExpectMessage("Detal nie był serii!");
    EXPECT_FALSE(RemoveDetailFromSeries(Details[0]));
    ExpectMessage("Pomyślnie dodano detal do serii!");
    EXPECT_TRUE(AddDetailToSeries(Details[0]));
    EXPECT_EQ(Saved(series, "Ilosc_Seria"), "32");

    TFRTOB_Info info;
    info.SetObject(series);
    TTestUser::TurnTo(info);
    TTestUser::TakePicture(info);
    EXPECT_TRUE(TTestUser::Sees(info, "251,2 kg"));

    Person.Expect([](QDialog &scope) { TTestUser::Press(scope, "OK"); });
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
    EXPECT_TRUE(DeleteOperations(Drawing, true));
    EXPECT_EQ(HoursOf(cutting) + HoursOf(welding) + HoursOf(begun), "3 2.5 250");
    SqlWork->ExecSQL({"DELETE FROM zmpo WHERE GUID = ?", begun});
}

TEST_F(TTobTree, WhoeverChangesWhatStandsOnCardsIsTold)
{
    Draw(1);
    const QString begun = Operation(Details[0], "karta");
    Type(Objects, Details[0], "uwagi_techn=pilne");
    Save(Objects);
    ExpectMessage("na kartach, a teraz to 550 x 200 mm");
    Type(Objects, Details[0], "Wymiar_X=550");
    Save(Objects);
    SqlWork->ExecSQL({"DELETE FROM zmpo WHERE GUID = ?", begun});
}

TEST_F(TTobTree, PiecesThatNoCardKnowsGetAnOperation)
{
    Draw(1);
    const QString begun = Operation(Elements[0], "karta");
    ExpectMessage("Element E1: na kartach 3 szt., w dokumentacji 2");
    for (const char *const pieces : {"Ilosc=2", "Ilosc=5"}) {
        Type(Objects, Elements[0], pieces);
        Save(Objects);
    }
    EXPECT_EQ(HoursOf(begun), "3 2.5 250");
    EXPECT_EQ(
        HoursOf(SqlWork->GetStringValue({"SELECT GUID FROM zmpo WHERE TobGUID = ? AND GUID <> ?", Elements[0], begun})),
        "2 2 200")
        << "three of the five stand on the card, though there were but two for a while";
    SqlWork->ExecSQL({"DELETE FROM zmpo WHERE GUID = ?", begun});
}

/// The width of an angle would make its mass a sixteenth.
TEST_F(TTobTree, AProfileWithAWidthIsAskedAbout)
{
    Draw(1);
    Objects.Interactive = true;
    const QString angle = SqlWork->GetStringValue("SELECT GUID FROM erp_asort_types WHERE Symbol = 'L60'");
    Type(Objects, Details[0], "Wymiar_Y=60 Asortyment=" + angle);
    ExpectTold(Person, "1: Kątownik 60x60x6 (m), 500 mm × 60 mm", "Nie");
    EXPECT_FALSE(Objects.ApplyChanges());
    Type(Objects, Details[0], "Wymiar_Y=");
    EXPECT_TRUE(Objects.ApplyChanges());
    EXPECT_EQ(Saved(Details[0], "Ilosc_J"), "2.71");
}

TEST_F(TTobTree, ASeriesHoldsOnlyDetailsOfOneSize)
{
    Draw(4);
    Type(Objects, Details[3], "Wymiar_Y=250");
    Save(Objects);
    const QString series = JoinInSeries();
    EXPECT_EQ(Saved(series, "Ilosc_Seria, Wymiar_X"), "36 0.5");

    Type(Objects, Details[0], "Wymiar_X=600");
    Save(Objects);
    EXPECT_EQ(Saved(Details[0], "GUID_serii"), "");
    EXPECT_EQ(Saved(series, "Ilosc_Seria, Wymiar_X"), "24 0.5");

    for (const QString &detail : {Details[1], Details[2]})
        Type(Objects, detail, "Wymiar_X=700");
    Save(Objects);
    EXPECT_EQ(Saved(series, "Ilosc_Seria, Wymiar_X"), "24 0.7");
}

TEST_F(TTobTree, ASeriesHoldsOnlyEqualDetailsWithoutOperationsOfTheirOwn)
{
    Draw(3);
    const QString own = Operation(Details[1]);
    EXPECT_THROW(JoinInSeries(), EDatabaseError);
    SqlWork->ExecSQL({"DELETE FROM zmpo WHERE GUID = ?", own});
    const QString series = JoinInSeries(), cutting = Operation(series);

    const auto ownWork = [this] {
        return HoursOf(SqlWork->GetStringValue({"SELECT GUID FROM zmpo WHERE TobGUID = ?", Details[0]}));
    };
    ExpectMessage("Detal 1 w E1: inny niż reszta swojej serii, ma teraz własne operacje");
    Type(Objects, Details[0], "ParamA=S355");
    Save(Objects);
    EXPECT_EQ(Saved(Details[0], "GUID_serii"), "");
    EXPECT_EQ(HoursOf(cutting), "24 13 1300");
    EXPECT_EQ(ownWork(), "12 7 700") << "what it left is still to be made";

    Type(Objects, Details[1], "Nr_Poz=7");
    Type(Objects, Details[2], "Nr_Poz=7");
    Save(Objects);
    EXPECT_EQ(Saved(series, "Nr_Poz, Ilosc_Seria"), "7 24");

    Type(Objects, Details[0], "Nr_Poz=7 ParamA=" + Saved(series, "ParamA"));
    Save(Objects);
    EXPECT_EQ(Saved(Details[0], "GUID_serii"), series);
    EXPECT_EQ(HoursOf(cutting), "36 19 1900");
    EXPECT_EQ(ownWork(), "");

    ExpectMessage("Pomyślnie usnięto detal z serii");
    EXPECT_TRUE(RemoveDetailFromSeries(Details[0]));
    Objects.Reread();
    Save(Objects);
    EXPECT_EQ(Saved(Details[0], "GUID_serii"), "") << "whoever took it out knew why";
    EXPECT_EQ(ownWork(), "12 7 700");
    Operation(Details[0]);
    EXPECT_THROW(AddDetailToSeries(Details[0]), EDatabaseError);
}

TEST_F(TTobTree, WhatWasJoinedInADeletedObjectIsFreeAgain)
{
    Draw(2);
    const QString series = JoinInSeries(), assembly = "{podzespol}";
    SqlWork->ExecSQL(
        {"INSERT INTO pr_tob (GUID, ParentGUID, ParentGUID_tech, Case_GUID, Def_Obj) VALUES (?, ?, ?, ?, -3)", assembly,
         Drawing, Drawing, Objects.CaseGUID()});
    Objects.Reread();
    EXPECT_THROW(Objects.SetTechnologicalParent(Details[0], assembly), EError);
    Objects.SetTechnologicalParent(Elements[0], assembly);
    Save(Objects);
    EXPECT_EQ(Saved(assembly, "Ilosc_J"), "94.2");

    // One in the editor, the other behind its back.
    Objects.DeleteNode(series);
    Save(Objects);
    SqlWork->ExecSQL({"DELETE FROM pr_tob WHERE GUID = ?", assembly});
    RecalcAfterEdit(Objects.CaseGUID());
    EXPECT_EQ(Saved(Details[1], "GUID_serii"), "");
    EXPECT_EQ(Saved(Elements[0], "ParentGUID_tech"), Drawing);
}

TEST_F(TTobTree, AnObjectTakesItsOperationsAlongUnlessOneIsOnACard)
{
    Draw(2);
    const QString free = Operation(Details[0]), begun = Operation(Details[1], "karta");
    ExpectMessage("Rekord ma 1 potomków");
    ExpectMessage("Nie można usunąć niepustego katalogu obiektów!");
    EXPECT_FALSE(Objects.CanDeleteNode(Elements[0]));
    ExpectMessage("Obiekt jest na karcie");
    EXPECT_FALSE(Objects.CanDeleteNode(Details[1]));
    Objects.DeleteNode(Details[1]);
    EXPECT_THROW(Objects.ApplyChanges(), EDatabaseError);
    Objects.CancelChanges();

    ExpectMessage("Rekord ma 1 oper. techn.");
    EXPECT_TRUE(Objects.CanDeleteNode(Details[0]));
    Objects.DeleteNode(Details[0]);
    Save(Objects);
    EXPECT_EQ(HoursOf(free), "");
    SqlWork->ExecSQL({"DELETE FROM zmpo WHERE GUID = ?", begun});
}

/// The first detail of the sub-order is a column of HEA 300.
TEST_F(TTobTree, ANewDetailIsOfTheMaterialOfItsNeighbour)
{
    const struct
    {
        int Beside;
        const char *Material;
    } cases[] = {{3020103, "Blacha 12"}, {3020100, "Blacha 12"}, {3030201, "Pręt 20"}, {3030400, "Blacha 10"}};
    for (const auto &one : cases) {
        SCOPED_TRACE(one.Beside);
        Open(Objects, "P-101/1/1");
        TFRTOBEdit tree(Objects, TFRTOBEdit::structure);
        ASSERT_TRUE(tree.LocateObject(Hall(one.Beside)));
        tree.AddObjects(tobDetail, 1);
        EXPECT_EQ(tree.ActiveShell()["Asortyment_Nazwa"]->AsString(), one.Material);
        Objects.CancelChanges();
    }
}

TEST_F(TTobTree, AMaterialWithoutGradesTakesNoneAndLeavesThemToTheNextDetail)
{
    Draw(1);
    const QString plate = SqlWork->GetStringValue("SELECT GUID FROM erp_asort_types WHERE Symbol = 'BL10'");
    SqlWork->ExecSQL("INSERT INTO erp_asort_types (GUID, Nazwa) VALUES ('{pret}', 'Pręt bez gatunku')");
    Type(Objects, Details[0], "Asortyment=" + plate + " ParamA=S355J2 Asortyment={pret}");
    EXPECT_EQ(Objects["ParamA"]->AsString(), "");
    Type(Objects, Objects.AddNodes(Elements[0], tobDetail, 1, Details[0]), "Asortyment=" + plate);
    EXPECT_EQ(Objects["ParamA"]->AsString(), "S355J2");
}

/// Both elements have a position 1, which stand side by side in the order of the rows.
TEST_F(TTobTree, WhoDeletesADetailStaysInItsElement)
{
    Draw(2);
    const QString second = Objects.AddNodes(Elements[0], tobDetail, 1);
    Type(Objects, second, "Nr_Poz=2");
    TFRTOBEdit tree(Objects, TFRTOBEdit::structure);
    ASSERT_TRUE(tree.LocateObject(Details[0]));
    ExpectMessage("Detal 1, w elemencie E1");
    EXPECT_TRUE(tree.DeleteCurrent());
    EXPECT_EQ(tree.ActiveShell().GUID(), second);
    ExpectMessage("Detal 2, w elemencie E1");
    EXPECT_TRUE(tree.DeleteCurrent());
    EXPECT_EQ(tree.ActiveShell().GUID(), Elements[0]);
    Objects.CancelChanges();
}

TEST_F(TTobTree, SelectedDetailsAreDeletedTogether)
{
    Draw(1);
    const QStringList more{Objects.AddNodes(Elements[0], tobDetail, 1), Objects.AddNodes(Elements[0], tobDetail, 1)};
    Type(Objects, more[0], "Nr_Poz=2");
    Type(Objects, more[1], "Nr_Poz=3");
    TFRTOBEdit tree(Objects, TFRTOBEdit::structure);
    ASSERT_TRUE(tree.LocateObject(Details[0]));
    TTestUser::Key(*tree.Views().first()->GL(), Qt::Key_Down, Qt::ShiftModifier);
    ExpectMessage("Liczba pozycji do usunięcia: 2");
    EXPECT_TRUE(tree.DeleteCurrent());
    EXPECT_EQ(tree.ActiveShell().GUID(), more[1]);
    Objects.CancelChanges();
}

TEST_F(TTobTree, AnElementIsCopiedWithItsDetailsAndMovedOutOfItsSeries)
{
    Draw(2);
    const QString series = JoinInSeries();
    const QString other = Objects.AddNodes(GetTOBForCase(Objects.CaseGUID()), tobDrawing, 1);
    EXPECT_FALSE(Objects.CanStandBelow(Details[0], other));
    Type(Objects, Elements[0], "ver=1.2 nr_zmiany=Z-7");
    const QString copy = Objects.CopyNode(Elements[0], other);
    Objects.MoveNode(Elements[1], other);
    Save(Objects);
    EXPECT_EQ(Saved(copy, "Symbol, ilosc_C_total, ver, nr_zmiany"), "E1 94.2 1.0 "); // no revision of its model
    EXPECT_EQ(Saved(other, "Ilosc_J"), "188.4");
    EXPECT_EQ(Saved(Details[1], "Rysunek_GUID"), other);
    EXPECT_EQ(Saved(series, "Ilosc_Seria"), "12");
}

TEST_F(TTobTree, TwoDesignersWorkOnOneSubOrder)
{
    Draw(2);
    TShellETOB_ colleague;
    Open(colleague, "P-101/2/1");
    Type(Objects, Details[0], "Ilosc=1");
    Type(colleague, Details[1], "Ilosc=2");
    Type(colleague, Elements[0], "Nazwa=Rama");
    EXPECT_TRUE(Objects.ApplyChanges());
    EXPECT_TRUE(colleague.ApplyChanges());
    EXPECT_EQ(Saved(Drawing, "Ilosc_J"), "70.65");

    Objects.Reread();
    Objects.DeleteNode(Details[0]);
    Objects.DeleteNode(Elements[0]);
    colleague.AddNodes(Elements[0], tobDetail, 1);
    EXPECT_TRUE(Objects.ApplyChanges());
    EXPECT_THROW(colleague.ApplyChanges(), EDatabaseError);
}

TEST_F(TTobTree, AfterACollisionTheChangesOutliveAReread)
{
    Draw(1);
    Type(Objects, Elements[0], "Ilosc=6");
    const QString added = Objects.AddNodes(Elements[0], tobDetail, 1);
    SqlWork->ExecSQL({"UPDATE pr_tob SET Ilosc = 11 WHERE GUID = ?", Elements[0]});
    EXPECT_THROW(Objects.ApplyChanges(), EDatabaseError);
    Objects.Reread();
    Save(Objects);
    EXPECT_EQ(Saved(added, "Ilosc_Seria"), "6");
}

TEST_F(TTobTree, MarkersGoodsSymbolsAndRepeatedSymbols)
{
    const QString columns = SubOrder("P-101/1/1");
    SqlWork->ExecSQL({"CALL pr_wyrozniki_Set(0, ?, 1)", Hall(3010100)});
    EXPECT_EQ(Saved(Hall(3010102), "znacznik_tob") + Saved(Hall(3010202), "znacznik_tob"), "10");
    const auto goodsOf = [&](const QString &goodsNow) {
        SqlWork->ExecSQL("UPDATE TowrNg SET " + TSqlText(goodsNow) + " WHERE symbol = 'H-BL25-1'");
        SqlWork->ExecSQL({"UPDATE pr_tob SET GUIDTowrNg = '', SymbolTowrNg = '' WHERE Case_GUID = ?", columns});
        ComputeGoodsSymbols(columns, Hall(3010102));
        return Saved(Hall(3010102), "SymbolTowrNg, GUIDTowrNg <> ''");
    };
    EXPECT_EQ(goodsOf("deleted = 0"), "H-BL25-1 1");
    ExpectMessage("Detale bez karty towaru: 1. Ich symbol złożono z symbolu asortymentu, gatunku, atestu i wyróżnika.");
    EXPECT_EQ(goodsOf("deleted = 1"), "BL25S355J23.10 0");
    Open(Objects, "P-101/1/1");
    Type(Objects, Hall(3010102), "SymbolTowrNg=bl20"); // a part of it
    EXPECT_EQ(Objects["SymbolTowrNg"]->AsString(), "H-BL20-1");
    EXPECT_THROW(Type(Objects, Hall(3010102), "SymbolTowrNg=BL21"), EError);
    SqlWork->ExecSQL({"CALL pr_TOB_Create_Temp_Tob(?, FALSE)", columns});
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', Rysunek_Symbol, Element_Symbol, Asortyment_Nazwa) "
                                       "FROM temp_pr_tob_view WHERE GUID = ?",
                                       Hall(3010102)}),
              "KS-01 S-1 Blacha 25");

    EXPECT_FALSE(ShowDuplicateSymbols(columns));
    SqlWork->ExecSQL({"UPDATE pr_tob SET Symbol = 'S-1' WHERE GUID = ?", Hall(3010200)});
    ExpectMessage("Uwaga powtórzone symbole obiektów!");
    Person.Expect([](QDialog &list) { list.reject(); });
    EXPECT_TRUE(ShowDuplicateSymbols(columns));
}

} // namespace
