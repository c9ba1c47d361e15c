#pragma once

#include <QList>
#include <QString>

class TDataSet;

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

/// Of rows with `email`, `name`, `opis`, `typ`, `KontrGUID`, `OsobaGUID`, `KontrNazwa`, `checked`, and perhaps
/// `stanowisko`. A holder has each address once.
TEmailAddresses EmailAddressesOf(const TDataSet &rows);
/// Each once.
QStringList CheckedEmails(const TEmailAddresses &addresses);

/// The user ticks addresses and may type further ones, which he can also keep among that contractor's contacts. The
/// list changes only when he agrees.
bool ChooseEmailAddresses(TEmailAddresses &addresses, const QString &caption, const QString &contractorGUID = {});

/// What he has written comes back in any case; true when it is to be sent.
bool EditMailSubjectBody(QString &subject, QString &body, const QString &information = {});
