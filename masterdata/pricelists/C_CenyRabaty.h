#pragma once

#include <QList>

// What writes into the price list. All questions are asked first, and then everything is written in one save.

/// The prices of a purchase document that has been saved become the purchase prices of its goods: he is asked about one
/// after the other.
void WriteCenaZakupuIfZakup(const QString &document);
/// Takes over purchase prices from one list, in which the prices to take over are ticked.
void RewritePurchasePrices(const QString &document);

/// Sale prices in these classes, from the purchase price in that currency and the price components.
/// False when the user has given up on the way.
bool WriteSalePrices(const QString &goodsName, const QString &goods, int currency, const QList<int> &priceClasses);
/// The classes ticked, else the one chosen; none when the user gives up.
QList<int> ChooseSalePriceClasses();
