#include "TTestTools.h"
#include "platform/data/EachRow.h"
#include "platform/data/TSQLDataSet.h"
#include "production/technology/C_TOP.h"
#include "support/TTestTable.h"

namespace {

/// The columns of the hall stand on cards when the designer adds pieces.
class TLaterPieces : public TTestTools
{
protected:
    void SetUp() override
    {
        Call("CALL pr_TOP_WSK_Create_TR(?)");
        SqlWork->ExecSQL(
            {"UPDATE zmpo o JOIN crm_commisions C ON C.case_guid = o.idnNG AND C.areaGUID = o.areaGUID AND "
             "C.Rodzaj = 14 AND C.PodRodzaj = 6 SET o.Commision_GUID = C.GUID "
             "WHERE o.idnNG = ? AND o.rcpoGUID = 'rcpo_TR'",
             Order});
        SumUpCards();
        SqlWork->ExecSQL({"UPDATE pr_tob SET Ilosc = 6, Ilosc_do_cechowania = 6 WHERE GUID = ?", Column});
        SqlWork->ExecSQL({"UPDATE pr_tob SET Ilosc = 2 WHERE GUID = ?", Gable});
        Call("CALL pr_Recalc_TOB_After_Edit(?, '')");
    }

    void Design(const QString &object, int pieces)
    {
        SqlWork->ExecSQL({"UPDATE pr_tob SET Ilosc = ? WHERE GUID = ?", pieces, object});
        Call("CALL pr_Recalc_TOB_After_Edit(?, '')");
    }

    void Call(const char *routine) { SaveTechnology({TSqlText(routine, Order)}); }

    /// Their pools are those of their operations.
    void SumUpCards()
    {
        TSaveScope save(*SqlWork->GetConnection());
        const auto cards = SqlWork->OpenQuery(
            {"SELECT GUID FROM crm_commisions WHERE case_guid = ? AND Rodzaj = 14 AND PodRodzaj = 6", Order});
        for (; !cards->Eof(); cards->Next())
            SqlWork->ExecSQL({"CALL pr_KartaPracy_Log_Resume(?, FALSE)", (*cards)["GUID"]->AsString()});
        save.Commit();
    }

    /// The columns, to another sub-order.
    void CopyDrawing()
    {
        TSaveScope save(*SqlWork->GetConnection());
        const std::tuple<int, QString, int> steps[] = {
            {0, "", 0}, {5, "S", 1}, {20, Hall(3010000), 1}, {30, "", 0}, {80, "", 0}};
        for (const auto &[step, object, flag] : steps)
            SqlWork->ExecSQL(
                {"CALL pr_Clone_TOB_Wizard(?, 0, ?, ?, ?, -1, 1)", step, step < 30 ? Order : Other, object, flag});
        save.Commit();
    }

    /// The technology, from the copy.
    void TakeTechnologyBack()
    {
        TSaveScope save(*SqlWork->GetConnection());
        const auto copyOf = [&](const QString &model) {
            return Answer({"SELECT GUID FROM pr_tob WHERE Clone_From_GUID = ? AND Case_GUID = ?", model, Other});
        };
        const QString objects[] = {"", copyOf(Hall(3010000)), "", copyOf(Column), "", Hall(3010000), "", ""};
        for (int step = 0; step <= 7; ++step)
            SqlWork->ExecSQL(
                {"CALL pr_Clone_TOP_Wizard(?, ?, ?, 1, 0)", step, step < 4 ? Other : Order, objects[step]});
        save.Commit();
    }

    /// Pieces of an operation on cards, and those that wait for one: "4+2 wolne".
    static QString Pieces(const QString &object, const QString &symbol)
    {
        return Answer({"SELECT GROUP_CONCAT(ROUND(p.Planned), IF(p.IsFree, ' wolne', '') ORDER BY p.idn SEPARATOR '+') "
                       "FROM v_pr_pieces p JOIN zmpo o USING (GUID) WHERE p.TobGUID = ? AND o.towrsymb = ?",
                       object, symbol});
    }

    const QString Order = SubOrder("P-101/1/1"), Other = SubOrder("P-101/2/1"), Column = Hall(3010300),
                  Gable = Hall(3020000);
};

TEST_F(TLaterPieces, ThePlannedWorkIsTheirsAlone)
{
    TShellETOB_TOP object;
    ASSERT_TRUE(object.OpenForKeyWithDetails(Column, omEdit));
    EXPECT_TRUE(object.Operations.CheckLabourSeries()); // asks nothing
    EXPECT_EQ(Pieces(Column, "SK") + ", " + Pieces(Column, "SP"), "4+2 wolne, 4+2 wolne");

    const auto edit = [&](const char *symbol) {
        ASSERT_TRUE(LocateRow(*object.Operations.GetDataSet(), [&] {
            return !object.Operations.IsLocked() && object.Operations["towrsymb"]->AsString() == symbol;
        }));
        object.Operations.EditIfNeeded();
    };
    edit("SK");
    object.Operations["rcpoGUID"]->SetValue("{75000000-0000-4000-8000-000000000008}");
    EXPECT_EQ(object.Operations["pr_ilosc_seria"]->AsDecimal(), 2);
    EXPECT_TRUE(object.Operations.CheckLabourSeries());

    edit("SP");
    object.Operations["pr_ilosc_seria"]->SetValue(6);
    ExpectTold(Person, "inną wartość pola", "Tak");
    EXPECT_TRUE(object.Operations.CheckLabourSeries());
    EXPECT_EQ(object.Operations["pr_ilosc_seria"]->AsDecimal(), 2);
    object.CancelChanges();

    Call("CALL pr_TOP_WSK_Create_RC(?)");
    EXPECT_EQ(Pieces(Column, "RC3"), "4+2 wolne");
    for (int time = 0; time < 2; ++time) {
        Call("CALL pr_TOP_WSK_Create_TR(?)");
        EXPECT_EQ(Pieces(Gable, "TR"), "1+1 wolne");
        // The columns' drawing has as many pieces as before, and more tonnes.
        EXPECT_EQ(Answer({"SELECT SUM(PlannedQuantity) = ROUND(MAX(t.ilosc_C_total) / 1000, 6) FROM v_pr_pieces p "
                          "JOIN pr_tob t ON t.GUID = p.TobGUID WHERE t.GUID = ? AND p.rcpoGUID = 'rcpo_TR'",
                          Hall(3010000)}),
                  "1");
    }

    // A copy of the drawing gives its technology back: what stands on cards stays, and the later pieces are as they
    // were.
    const auto hours = [&] {
        return Answer({"SELECT SUM(o.ilosc) FROM zmpo o JOIN pr_tob t ON t.GUID = o.TobGUID WHERE t.Rysunek_GUID = ? "
                       "AND t.Def_Obj <> 1",
                       Hall(3010000)});
    };
    const QString planned = hours();
    CopyDrawing();
    TakeTechnologyBack();
    EXPECT_EQ(Pieces(Column, "SK") + ", " + Pieces(Column, "RC3"), "4+2 wolne, 4+2 wolne");
    EXPECT_EQ(hours(), planned);
}

TEST_F(TLaterPieces, TheTransportFollowsTheDrawing)
{
    const auto planned = [this] {
        return Answer({"SELECT SUM(o.PlannedQuantity) = ROUND(MAX(t.Ilosc_J) / 1000, 6) * GREATEST(MAX(t.Ilosc_Seria), "
                       "1) FROM v_pr_pieces o JOIN pr_tob t ON t.GUID = o.TobGUID WHERE t.GUID = ? AND o.rcpoGUID = "
                       "'rcpo_TR'",
                       Hall(3010000)});
    };
    EXPECT_EQ(planned(), "1");
    Design(Column, 9);
    EXPECT_EQ(planned(), "1");
}

/// Whatever number or definition the technologist has given them meanwhile.
TEST_F(TLaterPieces, TheyStayOneOperationWithTheFirst)
{
    const auto grow = [this](int pieces) { Design(Column, pieces); };
    TShellETOB_TOP object;
    const auto edit = [&](const char *symbol, bool onCard, const char *field, const QVariant &value) {
        ASSERT_TRUE(object.OpenForKeyWithDetails(Column, omEdit));
        ASSERT_TRUE(LocateRow(*object.Operations.GetDataSet(), [&] {
            return object.Operations.IsLocked() == onCard && object.Operations["towrsymb"]->AsString() == symbol;
        }));
        object.Operations.EditIfNeeded();
        object.Operations[field]->SetValue(value);
        ASSERT_TRUE(object.ApplyChanges());
        EXPECT_TRUE(object.Operations.CheckLabourSeries()); // asks nothing
    };
    CopyDrawing();
    edit("SK", true, "lp_int", 95);
    grow(7);
    EXPECT_EQ(Pieces(Column, "SK"), "4+3 wolne");
    TakeTechnologyBack();
    grow(8);
    EXPECT_EQ(Pieces(Column, "SK"), "4+4 wolne");
    edit("SK", false, "lp_int", 90);
    grow(9);
    EXPECT_EQ(Pieces(Column, "SK"), "4+5 wolne");

    edit("SK", false, "rcpoGUID", "{75000000-0000-4000-8000-000000000008}");
    grow(10);
    EXPECT_EQ(Pieces(Column, "SK"), "4");
    EXPECT_EQ(Answer({"SELECT ROUND(SUM(pr_ilosc_seria)) FROM zmpo WHERE TobGUID = ? AND lp_int = 90", Column}), "10");
}

TEST_F(TLaterPieces, TheyGoAlongWhenTheirOperationIsRenumberedMeanwhile)
{
    const QString column = Hall(3010200);
    TShellETOB_TOP object;
    ASSERT_TRUE(object.OpenForKeyWithDetails(column, omEdit));
    ASSERT_TRUE(object.Operations.GetDataSet()->Locate("towrsymb", "SK"));
    object.Operations.EditIfNeeded();
    object.Operations["lp_int"]->SetValue(95);
    Design(column, 9);
    ASSERT_TRUE(object.ApplyChanges());
    Design(column, 10);
    EXPECT_EQ(Pieces(column, "SK"), "7+3 wolne");
}

/// The designer has left one of them, and so the card is issued anew.
TEST_F(TLaterPieces, WhatLeavesItsCardIsForThePiecesThatAreLeft)
{
    const QString girders = SubOrder("P-101/1/2"),
                  girder = Answer({"SELECT GUID FROM pr_tob WHERE Case_GUID = ? AND Symbol = 'D-1L'", girders});
    const QString planned = Pieces(girder, "SK");
    SqlWork->ExecSQL({"UPDATE pr_tob SET Ilosc = 1 WHERE GUID = ?", girder});
    SaveTechnology({TSqlText("CALL pr_Recalc_TOB_After_Edit(?, '')", girders)});
    EXPECT_EQ(Pieces(girder, "SK"), planned) << "they stay on their card";
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL pr_KartyPracy_Delete(2, ?, 0, @T)",
                      Answer({"SELECT C.idn FROM crm_commisions C JOIN zmpo o ON o.Commision_GUID = C.GUID WHERE "
                              "o.TobGUID = ? AND o.towrsymb = 'SK'",
                              girder})});
    SqlWork->ExecSQL("CALL pr_KartyPracy_Delete(1, 0, 0, @T)");
    save.Commit();
    EXPECT_EQ(Pieces(girder, "SK"), "1 wolne");
}

TEST_F(TLaterPieces, MarkingFollowsThePieces)
{
    SqlWork->ExecSQL({"UPDATE pr_tob SET Ilosc_do_cechowania = 5 WHERE GUID = ?", Column});
    Call("CALL pr_TOP_WSK_Create_RC(?)");
    EXPECT_EQ(Pieces(Column, "RC3"), "4+1 wolne");
    Design(Column, 4);
    EXPECT_EQ(Pieces(Column, "RC3"), "4");
    const TSqlText marked("SELECT ROUND(Ilosc_do_cechowania) FROM pr_tob WHERE GUID = ?", Column);
    EXPECT_EQ(Answer(marked), "4");

    Design(Column, 7);
    EXPECT_EQ(Pieces(Column, "RC3") + ", " + Answer(marked), "4+3 wolne, 7") << "all of them were to be marked";
}

} // namespace
