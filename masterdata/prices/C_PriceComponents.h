#pragma once

#include <QList>

#include "platform/data/TDecimal.h"
#include "platform/data/TSqlText.h"

enum TPriceComponentType { pcPercentOfBase, pcPercentOfSum, pcAmount };

/// One step on the way from a purchase price to a sale price.
struct TPriceComponent
{
    int Type;
    TDecimal Value;
};

/// Applies them in their order; one of an unknown type changes nothing.
TDecimal ComputePriceFromComponents(const QList<TPriceComponent> &components, const TDecimal &base);
/// The components of the goods, or if they have none those of the nearest branches above them; the highest number
/// first.
QList<TPriceComponent> LoadComponentsForGoods(const QString &goods, const QString &path, int priceClass);
TDecimal ComponentsPrice(const QString &goods, const QString &path, const TDecimal &base, int priceClass);

/// Holds for the components, by the alias "c", of that branch and of those above it.
TSqlText ComponentsOverPath(const QString &path);
