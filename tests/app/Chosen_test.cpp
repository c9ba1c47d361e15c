// Every list that is registered, as a clerk leaves it: two rows are ticked and the cursor stands on a third. What he
// does then is about the two.

#include "TWalk.h"

#include "framework/data/TPersistentDataSetBrowseShell.h"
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

private:
    bool AskYesNo(const QString &text, bool) override
    {
        Question = text;
        return false;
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

} // namespace
