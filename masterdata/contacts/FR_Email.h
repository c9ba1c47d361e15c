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

/// The addresses of a contractor with his people, or of a person: that for electronic invoices first, then the
/// company's own. The user ticks among them, or without asking the first one is ticked. Nothing when he gives up.
std::optional<TEmailAddresses> BuildEmailChoice(TOwnerKind kind, const QString &key, bool onlyFirst, bool interactive);
/// The same for all the persons whose keys stand in a column of these rows, each with the text of another column behind
/// his name: what he has to do with the matter. Without asking nothing is ticked.
std::optional<TEmailAddresses> BuildEmailChoiceFor(const TDataSet &persons, const QString &keyField,
                                                   const QString &noteField, bool interactive);

/// Each once.
QStringList CheckedEmails(const TEmailAddresses &addresses);
/// Adds the ticked ones that are not there yet; false when none is ticked.
bool CollectEmailAddresses(const TEmailAddresses &choice, QStringList &addresses);

/// The user ticks addresses and may type further ones, which he can also keep among that contractor's contacts. The
/// list changes only when he agrees.
bool ChooseEmailAddresses(TEmailAddresses &addresses, const QString &caption, const QString &contractorGUID = {});
