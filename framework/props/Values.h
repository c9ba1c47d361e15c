#pragma once

#include <QString>
#include <QVariant>

#include <optional>

#include "platform/data/TDecimal.h"

/// A new key of a record: "{8-4-4-4-12}" in capital letters, 38 characters.
QString NewGUIDString();

int VarToIntDef(const QVariant &value, int otherwise);

// Comparisons of filters tested on the workstation. As on the server, no relation holds when either side has no value.

/// Order of two values; nothing when either has none. Lists are compared item by item, the shorter one first.
std::optional<int> CompareVariants(const QVariant &a, const QVariant &b, bool caseSensitive);
bool VarEquals(const QVariant &a, const QVariant &b, bool caseSensitive);
bool VarGreaterOrEqual(const QVariant &a, const QVariant &b, bool caseSensitive);
bool VarLessOrEqual(const QVariant &a, const QVariant &b, bool caseSensitive);
bool VarBetween(const QVariant &value, const QVariant &low, const QVariant &high, bool caseSensitive);

/// "#,##0.00", ungrouped "0.00".
QString MakeNumberFormat(int decimals, bool grouped);
