#include "platform/forms/TPlannerView.h"

#include <QtTest/QTest>

#include "platform/reports/TPreparedPages.h"
#include "support/TTestUser.h"

namespace {

const QDate Monday(2027, 3, 8);

QDateTime At(int day, int hour, int minute = 0)
{
    return {Monday.addDays(day), QTime(hour, minute)};
}

TPlannerEvent Event(const char *key, const QDateTime &start, const QDateTime &end)
{
    return {.Key = key, .When = {start, end}, .Title = key};
}

TEST(PlannerLanes, EventsShareTheWidthOnlyWithThoseTheyMeet)
{
    using TLanes = std::vector<TPlannerLane>;
    EXPECT_EQ(LanesOf({{8, 9}, {9, 10}}), (TLanes{{0, 1, 1}, {0, 1, 1}}));
    EXPECT_EQ(LanesOf({{8, 10}, {9, 11}}), (TLanes{{0, 1, 2}, {1, 1, 2}}));
    // A long one beside two short ones; the third lane is free later.
    EXPECT_EQ(LanesOf({{8, 12}, {8, 9}, {8, 9}, {10, 11}}), (TLanes{{0, 1, 3}, {1, 1, 3}, {2, 1, 3}, {1, 2, 3}}));
    EXPECT_EQ(LanesOf({}), TLanes());
}

/// A week of work at the keyboard and by mouse.
class PlannerView : public testing::Test
{
protected:
    PlannerView()
    {
        View.resize(1000, 700);
        View.SetMode(pmWeek);
        View.SetDate(Monday);
        View.SetEvents({Event("narada", At(0, 9), At(0, 10)), Event("telefon", At(0, 9, 30), At(0, 10)),
                        Event("wizyta", At(1, 8), At(1, 12)), Event("targi", At(3, 0), At(5, 0))});
        View.OnOpen = [this](const QVariant &key) { Told = "open " + key.toString(); };
        View.OnNew = [this](const TPlannerSpan &when) { Told = "new " + Text(when); };
        View.OnChange = [this](const QVariant &key, const TPlannerSpan &when) {
            Told = key.toString() + ' ' + Text(when);
        };
        TTestUser::TurnTo(View);
        View.setFocus();
        TTestUser::TakePicture(View);
    }

    static QString Text(const TPlannerSpan &when)
    {
        return when.Start.toString("d HH:mm") + " - " + when.End.toString("d HH:mm");
    }
    QRect PlaceOf(const char *key) const
    {
        for (const TPlannerSheet::TPiece &piece : View.Sheet().Pieces())
            if (View.Sheet().Events[piece.Event].Key == key)
                return View.Sheet().Visible(piece);
        return {};
    }
    QRect PlaceOf(const TPlannerSpan &when) const { return View.Sheet().RectOf(when); }
    void Drag(const QPoint &from, const QPoint &to)
    {
        QWidget *const area = View.viewport();
        QTest::mousePress(area, Qt::LeftButton, {}, from);
        for (int step = 1; step <= 5; ++step) {
            const QPoint point = from + (to - from) * step / 5;
            QMouseEvent move(QEvent::MouseMove, point, area->mapToGlobal(point), Qt::NoButton, Qt::LeftButton, {});
            QCoreApplication::sendEvent(area, &move);
        }
        QTest::mouseRelease(area, Qt::LeftButton, {}, to);
    }

    /// An arrow while the modifier is held.
    void Arrow(Qt::Key key, Qt::KeyboardModifier held)
    {
        QKeyEvent press(QEvent::KeyPress, key, held);
        QCoreApplication::sendEvent(&View, &press);
    }
    void LetGo(Qt::Key modifier)
    {
        QKeyEvent release(QEvent::KeyRelease, modifier, Qt::NoModifier);
        QCoreApplication::sendEvent(&View, &release);
    }

    TPlannerView View;
    QString Told;
};

TEST_F(PlannerView, EverythingStandsWhereItsTimeIs)
{
    const QRect meeting = PlaceOf("narada"), call = PlaceOf("telefon"), fair = PlaceOf("targi");
    EXPECT_FALSE(meeting.intersects(call)) << "side by side";
    EXPECT_EQ(meeting.bottom(), call.bottom());
    EXPECT_LT(fair.bottom(), View.Sheet().Hours().top()) << "whole days stand above the hours";
    EXPECT_GT(fair.width(), 2 * meeting.width());
    EXPECT_EQ(Event("", At(3, 0), At(5, 0)).PeriodText("d"), "11 - 12, cały dzień");
    EXPECT_EQ(Event("", At(0, 22), At(1, 7)).PeriodText("d"), "8, 22:00 - 9, 07:00");
    EXPECT_EQ(Event("", At(0, 9), At(0, 10)).PeriodText("d"), "8, 09:00 - 10:00");
    EXPECT_EQ(Event("", At(0, 7), At(1, 7)).PeriodText("d"), "8, 07:00 - 9, 07:00");
    EXPECT_EQ(Event("", At(0, 7), At(3, 7)).LastDay(), At(2, 0).date()) << "three days";
}

TEST_F(PlannerView, ByMouse)
{
    const QPoint visit = PlaceOf("wizyta").center();
    const auto slot = [&](int day, int hour) { return PlaceOf({At(day, hour), At(day, hour, 30)}).center(); };
    Drag(visit, visit + slot(2, 9) - slot(1, 8));
    EXPECT_EQ(Told, "wizyta 10 09:00 - 10 13:00");
    Drag({visit.x(), PlaceOf("wizyta").bottom() - 1}, slot(1, 14));
    EXPECT_EQ(Told, "wizyta 9 08:00 - 9 14:30");
    Drag(slot(4, 10), slot(4, 12));
    EXPECT_EQ(Told, "new 12 10:00 - 12 12:30");
    QTest::mouseDClick(View.viewport(), Qt::LeftButton, {}, visit);
    EXPECT_EQ(Told, "open wizyta");
    EXPECT_EQ(View.Sheet().Events[2].When.Start, At(1, 8)) << "nothing moves until it has been saved";
}

TEST_F(PlannerView, AHandThatSlipsMovesNothingNorDoesWhoDropsBesideThePlanner)
{
    const QPoint visit = PlaceOf("wizyta").center();
    Drag(visit, visit + QPoint(3, 12));
    Drag(visit, {-200, visit.y()});
    EXPECT_EQ(Told, "");
    EXPECT_EQ(View.CurrentKey(), "wizyta");
}

/// A command would be about an event that nobody sees.
TEST_F(PlannerView, WhoTurnsThePageLeavesTheEvent)
{
    View.SetCurrentKey("wizyta");
    View.SetDate(Monday.addDays(3));
    EXPECT_EQ(View.CurrentKey(), "wizyta");
    View.SetDate(Monday.addDays(7));
    EXPECT_FALSE(View.CurrentKey().isValid());
}

TEST_F(PlannerView, WhatBeganBeforeTheHoursInSightStaysUnderTheMouse)
{
    View.SetEvents({Event("montaż", At(0, 22, 30), At(1, 7, 45))});
    const auto slot = [&](int hour) { return PlaceOf({At(1, hour), At(1, hour, 30)}).center(); };
    const QPoint from = slot(7), to = slot(9);
    Drag(from, to);
    EXPECT_EQ(Told, "montaż 9 00:30 - 9 09:45");
}

TEST_F(PlannerView, ByKeyboard)
{
    View.SetCurrentKey("narada");
    QTest::keyClick(&View, Qt::Key_Tab);
    EXPECT_EQ(View.CurrentKey(), "telefon");
    Arrow(Qt::Key_Down, Qt::ControlModifier);
    Arrow(Qt::Key_Right, Qt::ControlModifier);
    EXPECT_EQ(Told, "") << "until the key is released";
    LetGo(Qt::Key_Control);
    EXPECT_EQ(Told, "telefon 9 10:00 - 9 10:30");
    Arrow(Qt::Key_Down, Qt::ShiftModifier);
    LetGo(Qt::Key_Shift);
    EXPECT_EQ(Told, "telefon 8 09:30 - 8 10:30");
    Arrow(Qt::Key_Up, Qt::ControlModifier);
    Arrow(Qt::Key_Escape, Qt::ControlModifier);
    LetGo(Qt::Key_Control);
    EXPECT_EQ(Told, "telefon 8 09:30 - 8 10:30") << "taken back";
    QTest::keyClick(&View, Qt::Key_Return);
    EXPECT_EQ(Told, "open telefon");
    QTest::keyClick(&View, Qt::Key_Down);
    QTest::keyClick(&View, Qt::Key_Return);
    EXPECT_EQ(Told, "new 8 10:00 - 8 10:30");
    QTest::keyClick(&View, Qt::Key_PageDown);
    EXPECT_EQ(View.FirstDay(), Monday.addDays(7));
}

TEST_F(PlannerView, WhatIsTypedAtAFreeTimeIsTheTopicOfANewEvent)
{
    View.OnNew = [this](const TPlannerSpan &when) { Told = View.TakeTopic() + ", " + Text(when); };
    QTest::mouseClick(View.viewport(), Qt::LeftButton, {}, PlaceOf({At(2, 9), At(2, 9, 30)}).center());
    QTest::keyClicks(&View, "Narada oq");
    QTest::keyClick(&View, Qt::Key_Backspace);
    QTest::keyClicks(&View, " BHP");
    TTestUser::TakePicture(View);
    QTest::keyClick(&View, Qt::Key_Return);
    EXPECT_EQ(Told, "Narada o BHP, 10 09:00 - 10 09:30");
    View.SetCurrentKey("wizyta");
    QTest::keyClicks(&View, "Pomiar");
    QTest::keyClick(&View, Qt::Key_Return);
    EXPECT_EQ(Told, "Narada o BHP, 10 09:00 - 10 09:30") << "which was there already and is not opened for it";
    EXPECT_EQ(View.TakeTopic(), "");
}

TEST_F(PlannerView, OnPaperAPageForEachPeriodWithAllItsEvents)
{
    TPlannerSheet sheet = View.Sheet();
    EXPECT_EQ(PlannerPages(sheet, "Terminarz", Monday, Monday.addDays(13))->PageCount(), 2);
    sheet.Mode = pmMonth;
    EXPECT_EQ(PlannerPages(sheet, "Terminarz", {2027, 3, 1}, {2027, 3, 31})->PageCount(), 1);
    for (int i = 0; i < 8; ++i)
        sheet.Events.push_back(Event("telefon", At(1, 8 + i), At(1, 9 + i)));
    sheet.Arrange({0, 0, 700, 500}, View.font(), 1, 0);
    EXPECT_TRUE(sheet.HidesEvents()) << "on a small screen the day says how many more there are";
}

} // namespace
