// The technologist steps from object to object, and types on in the same field.

#include "TTestTechnology.h"
#include "framework/grids/TGridList.h"
#include "platform/forms/TDBGridMT.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "support/TTestCard.h"
#include "support/TTestHands.h"
#include "support/TTestMenu.h"

namespace {

class TNextObjectHands : public TTestTechnology, public testing::WithParamInterface<int>
{
protected:
    /// An object's technology, opened from the tree of its case; the hands begin once the operations have the keyboard.
    void Open(const QString &object, const QString &caseOf, const std::function<void(TEData &, TTestHands &)> &work)
    {
        auto &tree = static_cast<TShellTOB_ &>(*TPlaces::Place(siTOP)->GetShell());
        tree.ShowCase(caseOf);
        ASSERT_TRUE(tree.LocateKey(object));
        TTestCard::With(
            [this] {
                ChooseFromDataMenu(Main, {"Technologia", "Technologia obiektu   "});
            },
            [&](TEData &editor) {
                EXPECT_SOON(qobject_cast<QTableView *>(editor.focusWidget()));
                TTestHands hands(GetParam());
                work(editor, hands);
            });
    }

    TTestMain Main{AppCenter->Find(siTOP)->NewWindow()};
};

TEST_P(TNextObjectHands, GetsTheValueThatIsTypedForIt)
{
    const QString first = QString::number(20 + GetParam() / 100), next = QString::number(30 + GetParam() / 100);
    Open(Hall(5020000), CaseOfObject(Hall(5020000)), [&](TEData &editor, TTestHands &hands) {
        hands.Key("alt+2").Go();
        hands.Click(*editor.findChild<TFormView *>()->ControlOf("pow_pokr_proc"));
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        hands.Type(first).Key("ctrl+Down").Go();
        hands.Type(next).Key("Return").Go();
        TTestCard::Save(editor);
    });
    EXPECT_EQ(Saved(Hall(5020000), "pow_pokr_proc * 100"), first);
    EXPECT_EQ(Saved(Hall(5020100), "pow_pokr_proc * 100"), next);
    EXPECT_EQ(OperationsOf(Hall(5020100)), "");
}

TEST_P(TNextObjectHands, GetsAnOperationMoreAsTheLastOneDid)
{
    TakeCardsBack();
    const auto seriesOf = [](int object) {
        return SqlWork->GetStringValue({"SELECT GUID_serii FROM pr_tob WHERE GUID = ?", Hall(object)});
    };
    const QString first = seriesOf(4010102), next = seriesOf(4010103), standing = OperationsOf(next);
    Open(first, CaseOfObject(Hall(4010102)), [](TEData &editor, TTestHands &hands) {
        hands.Key("Insert").Type("Wierc").Key("Return").Type("0,3").Key("Return").Key("ctrl+F9").Key("ctrl+Down");
        hands.Type("Wierc").Key("Return").Type("0,4").Key("Return").Key("ctrl+F10").Go();
        EXPECT_SOON(!editor.isVisible());
    });
    EXPECT_EQ(OperationsOf(next).section("; ", 0, -2), standing)
        << (OperationsOf(next) + " behind " + OperationsOf(first)).toStdString();
}

TEST_P(TNextObjectHands, WhoMendsTheOneBeforeGoesOnInTheNewOperationWhereHeWas)
{
    TakeCardsBack();
    const auto seriesOf = [](int object) {
        return SqlWork->GetStringValue({"SELECT GUID_serii FROM pr_tob WHERE GUID = ?", Hall(object)});
    };
    const QString first = seriesOf(4010102), next = seriesOf(4010103);
    Open(first, CaseOfObject(Hall(4010102)), [](TEData &editor, TTestHands &hands) {
        hands.Key("Insert").Type("Wierc").Key("Return").Type("0,3").Key("Return").Key("ctrl+F9").Key("ctrl+Down");
        hands.Type("Wierc").Key("Return").Type("0,4").Key("Return").Key("ctrl+F9").Key("ctrl+Up").Key("ctrl+Down");
        hands.Type("0,2").Key("ctrl+F10").Go();
        EXPECT_SOON(!editor.isVisible());
    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', ROUND(pr_ilosc_in, 2), ROUND(pr_ilosc_add, 2)) FROM zmpo "
                                       "WHERE TobGUID = ? AND rodzaj = 73 ORDER BY idn DESC LIMIT 1",
                                       next}),
              "0.40 0.20");
}

/// Enter behind the last value has begun a new operation, which nobody meant.
TEST_P(TNextObjectHands, GetsTheQuantitiesThatAreTypedDownItsOperations)
{
    TakeCardsBack();
    const auto seriesOf = [](int object) {
        return SqlWork->GetStringValue({"SELECT GUID_serii FROM pr_tob WHERE GUID = ?", Hall(object)});
    };
    const QString first = seriesOf(4010108), next = seriesOf(4010109);
    const int quantity = 10 + GetParam() / 100;
    Open(first, CaseOfObject(Hall(4010108)), [&](TEData &editor, TTestHands &hands) {
        const auto &table = *qobject_cast<const TDBGridMT *>(editor.focusWidget());
        const int column = table.ColumnIndexOfField("pr_ilosc_in");
        hands.Click(*table.viewport(), table.visualRect(table.Model()->IndexOf(0, column)).center());
        for (int row = 0; row < 3; ++row)
            hands.Type(QString::number(quantity)).Key("Return");
        hands.Key("ctrl+F9").Key("ctrl+Down");
        for (int row = 0; row < 2; ++row)
            hands.Type(QString::number(quantity)).Key("Return");
        hands.Key("ctrl+F10").Go();
        EXPECT_SOON(!editor.isVisible());
    });
    for (const auto &[object, typed] : {std::pair(first, 3), {next, 2}})
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', COUNT(*), SUM(pr_ilosc_in = ?)) FROM zmpo "
                                           "WHERE TobGUID = ? AND rodzaj = 73",
                                           quantity, object}),
                  QString("3 %1").arg(typed));
}

/// Between sawn details stands one that is drilled: both have one operation that is typed.
TEST_P(TNextObjectHands, GetsItsFirstOperationTypedWhateverThatIs)
{
    TakeCardsBack();
    const QString first = Hall(4010101),
                  next = SqlWork->GetStringValue({"SELECT GUID_serii FROM pr_tob WHERE GUID = ?", Hall(4010102)});
    const auto firstOf = [](const QString &object, const char *field) {
        return SqlWork->GetStringValue(
            TSqlText("SELECT ") + TSqlText::Name(field) +
            TSqlText(" + 0e0 FROM zmpo WHERE TobGUID = ? AND rodzaj = 73 ORDER BY lp_int LIMIT 1", object));
    };
    const QString quantity = QString::number(10 + GetParam() / 100);
    for (const auto &[column, typed] : {std::pair("pr_ilosc_in", quantity), {"rcpoGUID", QString("Wierc")}})
        Open(first, CaseOfObject(first), [&](TEData &editor, TTestHands &hands) {
            const auto &table = *qobject_cast<const TDBGridMT *>(editor.focusWidget());
            const QModelIndex cell = table.Model()->IndexOf(0, table.ColumnIndexOfField(column));
            hands.Click(*table.viewport(), table.visualRect(cell).center());
            hands.Type(typed).Key("Return").Key("ctrl+F9").Key("ctrl+Down").Type(typed).Key("Return").Key("ctrl+F10");
            hands.Go();
            EXPECT_SOON(!editor.isVisible());
        });
    EXPECT_EQ(firstOf(next, "pr_ilosc_in"), quantity);
    EXPECT_EQ(OperationsOf(next).section(u' ', 1, 1), "WI");
}

TEST_P(TNextObjectHands, IsNoDrawingBetweenElementsAndNotTheLastOneAgain)
{
    const QString last = SqlWork->GetStringValue(
        {"SELECT MAX(GUID) FROM pr_tob WHERE Def_Obj = 2 AND Case_GUID = ?", CaseOfObject(Hall(5010400))});
    SqlWork->ExecSQL({"DELETE FROM zmpo WHERE TobGUID IN (?)", QStringList{Hall(5010400), Hall(5020100), last}});
    for (const auto &[first, next] : {std::pair(Hall(5010400), Hall(5020100)), std::pair(last, last)})
        Open(first, CaseOfObject(first), [](TEData &editor, TTestHands &hands) {
            hands.Key("ctrl+n").Type("Wierc").Key("Return").Type("0,3").Key("Return").Key("ctrl+F9").Key("ctrl+Down");
            hands.Type("Grat").Key("Return").Type("0,4").Key("Return").Key("ctrl+F9").Wait(300).Go();
            TTestCard::Save(editor);
        });
    const auto symbolsOf = [](const QString &object) {
        return SqlWork->GetStringValue(
            {"SELECT GROUP_CONCAT(towrsymb ORDER BY lp_int) FROM zmpo WHERE TobGUID = ? AND rodzaj = 73", object});
    };
    EXPECT_EQ(symbolsOf(Hall(5010400)), "WI");
    EXPECT_EQ(symbolsOf(Hall(5020000)), "") << "a drawing";
    EXPECT_EQ(symbolsOf(Hall(5020100)), "GR");
    EXPECT_EQ(symbolsOf(last), "WI");
}

TEST_P(TNextObjectHands, IsTheNextElementAlsoWhereDetailsAreInSight)
{
    const QString first = Hall(5010100), next = Hall(5010200);
    SqlWork->ExecSQL({"DELETE FROM zmpo WHERE TobGUID IN (?)", QStringList{first, next}});
    static_cast<TShellTOB_ &>(*TPlaces::Place(siTOP)->GetShell()).ShowCase(CaseOfObject(first));
    Main.findChild<TGridList *>()->Model()->SetOpenLevels(INT_MAX);
    Open(first, CaseOfObject(first), [](TEData &editor, TTestHands &hands) {
        hands.Key("ctrl+n").Type("Grat").Key("Return").Type("0,3").Key("Return").Key("ctrl+F9").Key("ctrl+Down");
        hands.Type("Grat").Key("Return").Type("0,4").Key("Return").Key("ctrl+F10").Go();
        EXPECT_SOON(!editor.isVisible());
    });
    EXPECT_EQ(OperationsOf(next).section(u' ', 1, 1), "GR");
    SqlWork->ExecSQL({"DELETE FROM zmpo WHERE TobGUID IN (?)", QStringList{first, next}});
}

TEST_P(TNextObjectHands, IsTheNextDrawingWhereTheLastOneWasLeftByTheSameKey)
{
    const QStringList objects{Hall(5010100), Hall(5010200), Hall(5010300), Hall(5010400), Hall(5020000)};
    SqlWork->ExecSQL({"DELETE FROM zmpo WHERE TobGUID IN (?)", objects});
    Open(Hall(5010000), CaseOfObject(objects.first()), [&](TEData &editor, TTestHands &hands) {
        hands.Key("ctrl+Down").Key("ctrl+n");
        for (const QString &object : objects) {
            hands.Type(object == objects.last() ? "Wierc" : "Grat").Key("Return").Type("0,3").Key("Return");
            hands.Key("ctrl+F9");
            if (object != objects.last())
                hands.Key("ctrl+Down");
        }
        hands.Key("ctrl+F10").Go();
        EXPECT_SOON(!editor.isVisible());
    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(towrsymb ORDER BY TobGUID) FROM zmpo WHERE rodzaj = 73 AND "
                                       "TobGUID IN (?)",
                                       objects}),
              "GR,GR,GR,GR,WI");
    SqlWork->ExecSQL({"DELETE FROM zmpo WHERE TobGUID IN (?)", objects});
}

/// Whoever types from a paper opens each table by Enter.
TEST_P(TNextObjectHands, IsNotTheLastOneAgainAlsoBehindEnter)
{
    const QString last = SqlWork->GetStringValue(
        {"SELECT MAX(GUID) FROM pr_tob WHERE Def_Obj = 2 AND Case_GUID = ?", CaseOfObject(Hall(5010400))});
    SqlWork->ExecSQL({"DELETE FROM zmpo WHERE TobGUID = ?", last});
    Open(last, CaseOfObject(last), [](TEData &editor, TTestHands &hands) {
        hands.Key("ctrl+n").Type("Wierc").Key("Return").Key("ctrl+Down").Key("Return");
        hands.Type("Grat").Key("Return").Key("ctrl+F9").Wait(300).Go();
        TTestCard::Save(editor);
    });
    EXPECT_EQ(SqlWork->GetStringValue(
                  {"SELECT GROUP_CONCAT(towrsymb ORDER BY lp_int) FROM zmpo WHERE TobGUID = ? AND rodzaj = 73", last}),
              "WI");
}

/// Nor are those below it.
TEST_P(TNextObjectHands, AllOperationsTypedBehindTheLastOneGoNowhere)
{
    const QString last = SqlWork->GetStringValue(
        {"SELECT MAX(GUID) FROM pr_tob WHERE Def_Obj = 2 AND Case_GUID = ?", CaseOfObject(Hall(5010400))});
    SqlWork->ExecSQL({"DELETE FROM zmpo WHERE TobGUID = ?", last});
    Open(last, CaseOfObject(last), [](TEData &editor, TTestHands &hands) {
        hands.Key("ctrl+n").Type("Wierc").Key("Return").Key("ctrl+n").Type("Grat").Key("Return").Key("ctrl+F9");
        for (const char *const next : {"Down", "Insert"})
            hands.Key("ctrl+Down").Key("Return").Type("Spaw").Key("Return").Key(next).Type("Wierc").Key("Return");
        hands.Key("ctrl+F9").Wait(300).Go();
        TTestCard::Save(editor);
    });
    EXPECT_EQ(SqlWork->GetStringValue(
                  {"SELECT GROUP_CONCAT(towrsymb ORDER BY lp_int) FROM zmpo WHERE TobGUID = ? AND rodzaj = 73", last}),
              "WI,GR");
}

INSTANTIATE_TEST_SUITE_P(Pauses, TNextObjectHands, testing::Values(0, 100, 300));

} // namespace
