#pragma once

#include <QString>

/// Makes a contract or an order of that code (see TCostOrderKind), which is asked for when it is empty, under the event
/// given if the kind has a parent. Its card opens then, for those who may edit. Its key; empty when none was made.
QString NewCostOrder(const QString &code, const QString &parent);
