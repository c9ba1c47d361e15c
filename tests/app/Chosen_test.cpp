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
        const bool ticks = list->FGL()->GL()->GetIndicators().testFlag(inCheck);
        shell.First();
        list->FGL()->GL()->setFocus();
        TTestUser::Key(*FTesmarSubMain, Qt::Key_Down, ticks ? Qt::NoModifier : Qt::ShiftModifier);
        if (ticks) {
            shell.First();
            for (int row = 0; row < 2; ++row)
                Step("ticking", [&] { TTestUser::Key(*FTesmarSubMain, Qt::Key_T, Qt::ControlModifier); });
        }
        const QList<int> rows = shell.ChosenRows();
        EXPECT_EQ(rows, (QList<int>{0, 1}));
        Walker.Question.clear();
        const QStringList names{list->FGL()->RowName(0), list->FGL()->RowName(1)};
        if (list->GetPresentVisible(vptDelete) && list->GetPresentEnabled(vptDelete))
            Step("deleting", [&] { list->ExecutePresent(vptDelete); });
        questions += !Walker.Question.isEmpty();
        for (const QString &name : names)
            EXPECT_TRUE(Walker.Question.isEmpty() || Walker.Question.contains(name))
                << qPrintable(name) << " in " << qPrintable(Walker.Question);
        shell.UncheckAll();
    }
    EXPECT_GT(lists, 0);
    EXPECT_GT(questions, 0);
}

} // namespace
