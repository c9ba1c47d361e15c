// Every list and card that is registered, as a clerk leaves it: rows are ticked and the cursor stands on another one.
// What he does then is about those that are ticked.

#include "TWalk.h"

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/editors/TCardTable.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "framework/lists/TFGridList.h"
#include "shell/places/AppCenter.h"
#include "shell/window/TFTesmarSubMain.h"

namespace {

/// Reads each question, and thinks better of it.
class TDoubter : public TWalker
{
public:
    QString Question;
    bool Agrees = false;

private:
    bool AskYesNo(const QString &text, bool) override
    {
        Question = text;
        return Agrees;
    }
    void Heard(const QString &, TMessageKind) override {}
};

using TChosenRows = TWalk<TDoubter>;

TEST_F(TChosenRows, AreWhatCommandsOfEveryListAreAbout)
{
    int lists = 0, questions = 0;
    for (const TAppNode &node : QList(AppCenter->Nodes())) {
        SCOPED_TRACE(node.Caption.toStdString());
        Step("opening", [&] { FTesmarSubMain->OpenSysId(node.SysId); });
        auto *const list = node.NewWindow ? qobject_cast<TFDBChild *>(FTesmarSubMain->ActiveChild()) : nullptr;
        if (!list || !list->Shell() || !list->Shell()->HasRecords() || list->Shell()->GetDataSet()->RecordCount() < 3 ||
            !list->FGL()->GL()->isVisible())
            continue;
        ++lists;
        TPersistentDataSetBrowseShell &shell = *list->Shell();
        TGridList &grid = *list->FGL()->GL();
        const bool ticks = grid.GetIndicators().testFlag(inCheck);
        TTestUser::TurnTo(*FTesmarSubMain);
        grid.setFocus();
        TTestUser::Key(*FTesmarSubMain, Qt::Key_Home);
        if (!ticks)
            TTestUser::Key(*FTesmarSubMain, Qt::Key_Down, Qt::ShiftModifier);
        for (int row = 0; ticks && row < 2; ++row)
            TTestUser::Key(*FTesmarSubMain, Qt::Key_T, Qt::ControlModifier);
        const QList<int> rows = shell.ChosenRows();
        EXPECT_EQ(rows.size(), 2);
        EXPECT_NE(rows.contains(shell.GetDataSet()->RecNo() - 1), ticks) << "the cursor has gone on";
        Walker.Question.clear();
        if (list->GetPresentVisible(vptDelete) && list->GetPresentEnabled(vptDelete))
            Step("deleting", [&] { list->ExecutePresent(vptDelete); });
        if (!Walker.Question.isEmpty()) {
            ++questions;
            EXPECT_EQ(Walker.Question.section("\n\n", 1).split(u'\n').size(), 2) << qPrintable(Walker.Question);
        }
        shell.UncheckAll();
    }
    EXPECT_GT(lists, 0);
    EXPECT_GT(questions, 0);
}

TEST_F(TChosenRows, AreDeletedFromTheTablesOfEveryCard)
{
    int deleted = 0;
    Walker.Agrees = true;
    TApplication::ShowError = [](const std::exception &) {}; // others need some of them
    Walker.OnPage = [&](QWidget &window) {
        for (TCardTable *const table : window.findChildren<TCardTable *>()) {
            if (!table->isVisible() || !table->CanDelete() || table->GetDataSet()->RecordCount() < 2)
                continue;
            table->GL()->setFocus();
            TTestUser::Key(window, Qt::Key_Home, Qt::ControlModifier);
            const TDataSet &rows = *table->GetDataSet();
            const QString ticked = rows.Bookmark();
            TTestUser::Key(window, Qt::Key_T, Qt::ControlModifier);
            const QString current = rows.Bookmark();
            EXPECT_NE(ticked, current) << "the cursor has gone on";
            Walker.Question.clear();
            TTestUser::Key(window, Qt::Key_Delete, Qt::ControlModifier);
            EXPECT_TRUE(Walker.Question.contains(QRegularExpression("^(Liczba.*: 1\\.|.* pozycję 1\\?)")))
                << qPrintable(Walker.Question);
            deleted += !rows.BookmarkValid(ticked);
            EXPECT_TRUE(rows.BookmarkValid(current));
        }
    };
    OpenFirstCards();
    EXPECT_GT(deleted, 0);
}

} // namespace
