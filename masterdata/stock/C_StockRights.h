#pragma once

#include <QVariantList>

#include "framework/props/IUser.h"
#include "platform/data/TSqlText.h"

// What statements show to the user.

// Where the company wants it so, goods and documents are seen by the members of their group. The aliases are those of
// TowrNg and opng.
TSqlText GoodsOfUser(const QString &alias);
TSqlText DocumentsOfUser(const QString &alias);

/// The numbers of those at which he has that level for receipts or for issues.
QVariantList WarehousesOfUser(int level);
/// The user ticks some of these, beginning with those chosen last time, or with all. False when he ticked none or
/// thought better of it: the choice is as it was.
bool ChooseWarehouses(QVariantList &chosen, int level);
/// One of all; he is told when he lacks that level there.
bool ChooseWarehouse(QVariant &warehouse, const QString &caption, int level);
