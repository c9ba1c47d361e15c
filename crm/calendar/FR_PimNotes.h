#pragma once

#include <QWidget>

#include "C_Terminy.h"

class QTabBar;
class TFRDoubleCalendar;
class TGridList;
class TPlannerView;
struct TPlannerEvent;
struct TPlannerSpan;

/// The user's calendar: a day, the working days, a week or a month, beside it two months to turn to another day, the
/// events of that day and what there is to know of the current one. Events are moved and stretched in place, which
/// saves them.
class TFRPimNotes : public QWidget
{
    Q_OBJECT
public:
    TFRPimNotes();
    ~TFRPimNotes() override;

    /// Reads the events of the days in sight; the next morning it turns to that day first.
    void Reload();
    /// Shows only events "C" that meet the condition, which people read in its words above them.
    void SetFilter(const TSqlText &condition, const QString &words);
    /// Prints the notes of the days that the user names.
    void Print();
    QString CurrentEvent() const;
    /// What people know it by; empty without one.
    QString CurrentName() const;
    /// Turns to the day on which it stands.
    void GoToEvent(const QString &event, QDate day);
    TPlannerView *Planner() const { return FPlanner; }

    /// Makes a new event at that time. Without it none can be drawn.
    std::function<void(const TPlannerSpan &when)> OnNew;
    /// Opens one.
    std::function<void(const QString &event)> OnEdit;
    /// Another event may be the current one now, or none.
    std::function<void()> OnCurrent;

private:
    QWidget *BuildSide();
    void ShowToday();
    void Read();
    void TurnTo(QDate day);
    void ShowEvents();
    void ShowTitle();
    void ShowCurrent();
    void ShowInDayList();
    const TPlannerEvent *EventWithKey(const QVariant &key) const;
    void Change(const QString &event, const TPlannerSpan &when);

    TShellTerminy FTerms, FTermsOfDay;
    QString FFilter;
    bool FReading = false;
    QTabBar *FModes;
    QLabel *FTitle;
    TPlannerView *FPlanner;
    TFRDoubleCalendar *FCalendar;
    TGridList *FDayList;
    QLabel *FAbout;
};
