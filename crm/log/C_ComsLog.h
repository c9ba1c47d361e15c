#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

class TDecimal;

// The log of an event, crm_log: a row for each change, comment and time sheet.

enum TLogFlag {
    lfPublic = 1, // for people outside the company
    lfUrgent = 2,
    lfPrivate = 4 // for its author alone
};
Q_DECLARE_FLAGS(TLogFlags, TLogFlag)
Q_DECLARE_OPERATORS_FOR_FLAGS(TLogFlags)

struct TLogEntry
{
    QString Action; // "ADD_COMMENT", "CHANGE_STATUS" ...
    QString Before, After;
    TLogFlags Flags;
};

/// By the user, now; a part of the save that is going on.
void AddLogEntry(const QString &event, const TLogEntry &entry);
/// Notes hours that somebody has worked. RecalcWorkDuration makes their sum the event's actual duration.
void AddTimeSheet(const QString &event, const QString &person, const QDateTime &when, const TDecimal &hours,
                  const QString &text);
/// "Zmieniono status "; empty for an action that has none.
QString GetLogActionCaption(const QString &action);

/// The log of one event as the user may see it, the newest entry first.
class TShellCRMLog : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellCRMLog();

    /// Reads it; an empty key leaves no rows.
    void SetLogEvent(const QString &event);

protected:
    TSqlText GetDefaultSQL() override;
    void RecordsChanged(int place, const QVariantList &keys) override;

private:
    QString FEvent;
};
