#pragma once

#include <QDate>
#include <QSet>
#include <QWidget>

class QCalendarWidget;
class QToolButton;

/// A day in one of two neighbouring months that are shown side by side.
struct TDoubleMonth
{
    QDate Date;
    bool OnLeft = true;

    QDate LeftMonth() const { return FirstOf(OnLeft ? Date : Date.addMonths(-1)); }
    /// With the same day number, as far as the month has it. The day goes to the other side, so that both months move
    /// no more than they must.
    void Step(int months);
    /// A month of the year that is shown; one that is in sight already only takes the day.
    void ChooseMonth(int month);
    void ChooseYear(int year);
    bool operator==(const TDoubleMonth &) const = default;

private:
    static QDate FirstOf(QDate day) { return {day.year(), day.month(), 1}; }
};

/// Two neighbouring months to pick a day from.
class TFRDoubleCalendar : public QWidget
{
    Q_OBJECT
public:
    TFRDoubleCalendar();

    QDate GetDate() const { return FShown.Date; }
    /// Tells nobody.
    void SetDate(QDate date);
    /// Whoever comes back the next morning sees that day. False on the same one.
    bool FollowToday();
    /// The first and the last day in sight.
    QDate FirstDay() const { return FShown.LeftMonth(); }
    QDate LastDay() const { return FShown.LeftMonth().addMonths(2).addDays(-1); }
    /// Days on which there is something.
    void SetMarkedDays(const QSet<QDate> &days);

Q_SIGNALS:
    /// The user has chosen a day, or turned to other months.
    void Changed();

protected:
    void changeEvent(QEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QCalendarWidget *MakeMonth(bool left);
    QToolButton *MakeButton(const QString &icon, const QString &hint, const std::function<void()> &action);
    void AddMenus(QToolButton *month, QToolButton *year);
    void Change(const std::function<void(TDoubleMonth &shown)> &change);
    void ShowMonths();
    void MarkDays(QCalendarWidget &month, QDate first);
    void FollowFont();

    TDoubleMonth FShown;
    QDate FToday = FShown.Date;
    QCalendarWidget *FLeft, *FRight;
    QToolButton *FMonths[2], *FYears[2];
    QSet<QDate> FMarked;
    bool FShowing = false;
};
