#pragma once

#include <QDate>
#include <QString>

// The check digits of Polish identifiers. Blanks and hyphens between digits do not count; any other sign, or a wrong
// length, is wrong.

bool CheckPESEL(const QString &pesel);
bool CheckNIP(const QString &nip);

/// The six digits with which the PESEL of somebody born that day begins; the month tells the century.
QString PeselFromBirthDate(QDate born);
/// No date when its digits are none.
QDate BirthDateFromPesel(const QString &pesel);

/// What is wrong with the number of a bank account, in words for the user; empty when nothing is. One that begins with
/// a country is an IBAN, one of digits alone is Polish; other foreign forms cannot be checked.
QString AccountNumberFault(const QString &account);

/// "62-200" for "62200". Raises for what is no Polish code; none stays none.
QString PolishZipCode(QString code);
