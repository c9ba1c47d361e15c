#pragma once

#include <QList>
#include <QString>

#include "C_PimAdr.h"

/// An address that a message may go to.
struct TEmailAddress
{
    enum TKind { Company, Business, Private };

    QString Email, Name, Opis = {};
    TKind Typ = Private;
    QString KontrGUID = {}, OsobaGUID = {}, KontrNazwa = {}, Stanowisko = {};
    bool Checked = false;
};
using TEmailAddresses = QList<TEmailAddress>;

/// The addresses of a contractor with his people: the one for electronic invoices first, then the company's own. A
/// holder has each address once.
TEmailAddresses ReadEmailAddresses(const QString &contractorGUID);

/// Each once.
QStringList CheckedEmails(const TEmailAddresses &addresses);
/// Adds the ticked ones that are not there yet; false when none is ticked.
bool CollectEmailAddresses(const TEmailAddresses &choice, QStringList &addresses);

/// The user ticks addresses and may type further ones, which he can also keep among that contractor's contacts. The
/// list changes only when he agrees.
bool ChooseEmailAddresses(TEmailAddresses &addresses, const QString &caption, const QString &contractorGUID = {});
