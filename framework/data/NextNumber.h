#pragma once

#include <functional>

#include <QString>

class TDataSet;

/// The number of a new row: one more than the highest in that column. People filter the tables that they fill in, so
/// the rows hidden from them count too; some tables number several kinds of rows apart.
int NextNumber(const TDataSet &rows, const QString &column, const std::function<bool(int row)> &isOfKind = {});
