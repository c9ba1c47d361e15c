#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// What the home page shows of the user's open tasks.
enum TTaskView { tvTodayByTime, tvTodayByPriority, tvOverdueByTime, tvOverdueByPriority };
struct TTaskViewDefinition
{
    QString Caption;
    QString Label; // with the number of tasks
    QString Condition, Order;
};
/// In the order of TTaskView.
const QList<TTaskViewDefinition> &TaskViews();

/// The open tasks that the user is linked to, and those that one of his groups is to do. All are read at once; the view
/// chosen says which are shown. One that was not done on its day stays among today's until its deadline, and is late
/// from then on.
class TShellTaskToday : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellTaskToday();

    TTaskView View() const { return FView; }
    void SetView(TTaskView view);

    // To be done by the user or one of his groups, whatever the view
    int ToDo() const { return FToDo; }
    int Overdue() const { return FOverdue; }

protected:
    TSqlText GetDefaultSQL() override;
    void AfterOpenHook() override;
    void CalcFieldsHook() override;
    void RecordsChanged(int place, const QVariantList &keys) override;

private:
    TTaskView FView = tvTodayByTime;
    int FToDo = 0, FOverdue = 0;
};

/// What the calendar says of a day.
struct TDayInfo
{
    QString Imiona, Swieto, Info;
};
TDayInfo GetDayInfo(QDate day);
