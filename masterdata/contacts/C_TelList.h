#pragma once

#include <QList>

#include "C_PhoneNumber.h"

class QMenu;

/// One way to reach somebody.
struct TTelEntry
{
    TMedium Kind;
    QString Label, Value;
    QString Who = {}; // in the history

    QString Caption() const;
};

/// Contacts as lines "label=value", the way `kontrah.Kontakty` and the history keep them. The label may begin with the
/// digit of its kind; otherwise its words tell.
class TTelList : public QList<TTelEntry>
{
public:
    void Add(TMedium kind, const QString &label, const QString &value) { append({kind, label, value}); }
    void AddLines(const QString &text);
    QString Lines() const;
};

/// The last five contacts that were used at this workstation, the oldest first.
TTelList TelHistory();
/// Calls, writes or opens the page, and remembers that in the history.
void TelActivateEntry(const TTelEntry &entry);
/// The entries, the history, and a call to a number that is typed in the telephone program.
void TelListFillPopup(QMenu &menu, const TTelList &list, const QString &who);
