#pragma once

#include "C_Reminders.h"
#include "platform/forms/TFormDialog.h"

class TFGridList;

/// The reminders that are due, to be put off or acted on. It stands beside the work that goes on, and is asked to come
/// again at every check.
class TECommsAlert : public TFormDialog
{
public:
    TECommsAlert(const QString &caption, TShellAlarmComs &reminders);

    /// The user is at it: the next check may wait.
    std::function<void()> OnWork;
    /// The user wants to be left alone for so many minutes; 0 no longer.
    std::function<void(int minutes)> OnBlock;

protected:
    bool event(QEvent *event) override;
    void showEvent(QShowEvent *event) override;

private:
    QPushButton *PostponeButton(const QString &caption, bool ticked);
    void Postpone(bool ticked, int minutes);
    void ShowCurrent();
    void OpenCurrent();
    QString Message() const;

    TShellAlarmComs &FReminders;
    TFGridList *const FGrid;
    int FBlockedFor = 0;
};
