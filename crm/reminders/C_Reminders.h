#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

// Whoever is linked to an event can ask to be reminded of it, on the screen or by mail: crm_usr_links.Alert.

enum TAlertKind { alNone, alScreen, alMail, alMailSent };

/// The reminders of the user and his groups that are due on the screen. A row's idn is that of the link.
class TShellAlarmComs : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellAlarmComs();

protected:
    TSqlText GetDefaultSQL() override;
};

/// Not before so many minutes have passed.
void PostponeReminder(int link, int minutes);

/// Hands everybody's due mail reminders to the program's post, to each address one at a time; those that wait there
/// already are left alone. They count as sent once the letter has gone (_Mail_Queue_Done). True when any was due.
bool SendDueMailAlerts();
