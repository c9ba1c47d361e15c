#pragma once

#include <QStringList>

#include "platform/data/TDecimal.h"

class TShlOperacje;

/// Goods that somebody has gathered for a document.
struct TWantedGoods
{
    QString Key, Name;
    TDecimal Quantity;
};

/// Each becomes a position. The user is told of those that are refused, and of what else went wrong before.
void AddWantedGoods(const QList<TWantedGoods> &wanted, TShlOperacje &positions, const QString &caption,
                    QStringList errors = {});

/// All goods with their stock in that warehouse: those that the user gives a quantity become positions.
void EnterQuantities(TShlOperacje &positions, int warehouse, bool onlyServices);
