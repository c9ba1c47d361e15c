#pragma once

#include <QPointer>
#include <QTimer>

#include "C_Reminders.h"
#include "shell/start/TModule.h"

class TECommsAlert;

/// Looks every few minutes whether the user is to be reminded of something, and on workstations that do so whether
/// anybody is by mail.
class TDReminders : public QObject, private IPlacesActor
{
    Q_OBJECT
public:
    TDReminders();
    ~TDReminders() override;

    /// Reads them anew and shows the window when there are any; else it says so.
    void ShowReminders();

private:
    void Notify(const QString &message, const QVariant &p1, const QVariant &p2) override;
    void CheckReminders();
    /// True when there are any. Wanted: the user has asked for the window, and goes on in it.
    bool ReadAndShow(bool isWanted);
    void SendMails();

    TShellAlarmComs FReminders;
    QPointer<TECommsAlert> FWindow;
    QTimer FCheck, FMails;
    std::chrono::minutes FUsual;
};

extern TModule<TDReminders> DReminders;
