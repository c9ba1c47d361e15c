#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

// What was mailed about an event, and to whom.

/// Begins a mailing; answers with its key. The source is the record that is sent, if any.
QString AddContactLogHeader(const QString &source, const QString &event, const QString &subject, int number = 0);
/// One message of it. The text says why it failed.
void AddContactLogMail(const QString &header, const QString &person, const QString &text, bool sent,
                       const QString &address);

/// The messages about one event, the latest mailing first.
class TShell_crm_contact_log : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShell_crm_contact_log();

    /// Reads them.
    void SetEventGUID(const QString &event);
};
