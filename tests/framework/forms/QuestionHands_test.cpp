// From a question back to the work.

#include <QShortcut>

#include "framework/forms/TMessageDialog.h"
#include "platform/forms/Later.h"
#include "support/TTestHands.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

namespace {

class TQuestionHands : public testing::TestWithParam<int> // the pause
{
};

TEST_P(TQuestionHands, ACommandBehindALetterThatAnswersIsForTheWindowBelow)
{
    QWidget window;
    int commands = 0;
    QObject::connect(new QShortcut(QKeySequence("Ctrl+N"), &window), &QShortcut::activated, [&] { ++commands; });
    TTestUser::TurnTo(window);
    TMessageDialog question("Czy drukować dokument?", {}, mkYesNo);
    Later(&question, [&] {
        TTestHands(1000).Wait(1000).Go(); // he reads
        TTestHands(GetParam()).Key("n").Key("ctrl+n").Go();
    });
    EXPECT_EQ(question.Ask(), mrNo);
    EXPECT_SOON(commands == 1);
}

INSTANTIATE_TEST_SUITE_P(Pauses, TQuestionHands, testing::Values(0, 100, 300, 1000));

} // namespace
