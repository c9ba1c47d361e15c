#pragma once

#include <QVariant>

enum TEditVariantKind { evText = 1, evInteger = 3, evYesNo = 5, evNumber = 6, evQuantity = 7, evDate = 9 };

/// Asks for one value of that kind; it changes only when the answer is true.
bool GetEditVariant(const QString &caption, const QString &label, TEditVariantKind kind, QVariant &value);
