#include "framework/forms/TEOkCancelDlg.h"

#include "support/TTestUser.h"

namespace {

/// Writes down the steps it goes through.
class TSteps : public ::TEOkCancelDlg
{
public:
    TSteps(bool before, bool apply) : ::TEOkCancelDlg("Kroki"), FBefore(before), FApply(apply) {}
    QString Steps;

protected:
    bool BeforeExecute() override { return Steps += "przed ", FBefore; }
    void AfterShowModal() override { Steps += "po "; }
    bool ApplyResult() override { return Steps += "zapis ", FApply; }
    void CancelResult() override { Steps += "odmowa"; }

private:
    bool FBefore, FApply;
};

} // namespace

TEST(TEOkCancelDlg, FitsOnAnyScreen)
{
    std::array<QString, 60> values;
    std::vector<TFormElement> fields;
    for (QString &value : values)
        fields.push_back(Input(value, "Uwaga"));
    Form form{};
    form.Children = fields;
    ::TEOkCancelDlg dialog("Uwagi", form);
    TTestUser user;
    user.Expect([](QDialog &dialog) {
        EXPECT_LE(dialog.height(), dialog.screen()->availableSize().height());
        // What is written in the last field stands in sight.
        TTestUser::Key(dialog, Qt::Key_Backtab);
        TTestUser::Key(dialog, Qt::Key_Backtab);
        TTestUser::Key(dialog, Qt::Key_Backtab);
        TTestUser::Type(dialog, "ostatnia");
        EXPECT_FALSE(dialog.focusWidget()->visibleRegion().isEmpty());
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(dialog.Execute());
    EXPECT_EQ(values.back(), "ostatnia");
}

TEST(TEOkCancelDlg, HooksRunInTheirOrder)
{
    const struct
    {
        bool Before, Apply;
        Qt::Key Key;
        const char *Steps;
    } cases[] = {
        {true, true, Qt::Key_Return, "przed po zapis "},
        {true, false, Qt::Key_Return, "przed po zapis odmowa"},
        {true, true, Qt::Key_Escape, "przed po odmowa"},
        {false, true, Qt::Key_unknown, "przed po odmowa"},
    };
    TTestUser user;
    for (const auto &one : cases) {
        TSteps dialog(one.Before, one.Apply);
        if (one.Before)
            user.Expect([&](QDialog &dialog) { TTestUser::Key(dialog, one.Key); });
        EXPECT_EQ(dialog.Execute(), QString(one.Steps).endsWith("zapis "));
        EXPECT_EQ(dialog.Steps, one.Steps);
    }
}
