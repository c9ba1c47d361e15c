#pragma once

#include <QStringList>

#include "framework/data/TClientDataSetBrowseShell.h"

enum TEmailOwner { eoContractor, eoPerson };

/// The e-mail addresses of a contractor and his people, or of one person, to tick those that get a mail. The address
/// for electronic invoices stands first, then the company's own.
class TShlEmailChoice : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShlEmailChoice(TEmailOwner owner, const QString &key, bool onlyFirst);

    /// Each once.
    QStringList CollectEmailAddresses(bool onlyChecked) const;
};

/// Adds the addresses that the user ticks, or without asking the first one. False when there is none, and he knows it.
bool ChooseEmailRecipients(QStringList &addresses, bool onlyFirst, bool interactive, const QString &key,
                           TEmailOwner owner = eoContractor);
