#pragma once

#include <QString>

/// Looks for a place of the register by province, district and commune. Begins with the place given; true when the user
/// chose one.
bool SearchPlace(QString &placeID);

/// The towns of a foreign country, which the register does not know by itself.
bool EditForeignPlace(QString &placeID, const QString &country);

/// Begins with the country given; true when the user chose one.
bool ChooseCountry(QString &code);
