#pragma once

#include <functional>

#include <QString>

class TDataSet;
class TDBAppShellModify;

/// The number of a new row: one more than the highest in that column. People filter the tables that they fill in, so
/// the rows hidden from them count too; some tables number several kinds of rows apart.
int NextNumber(const TDataSet &rows, const QString &column, const std::function<bool(int row)> &isOfKind = {});

/// In a save that has locked these rows for others: a colleague may have added some to the same record since they were
/// read. Then they are read here, new rows go behind them, and EError names them, as both may have added the same.
/// Numbers go in steps; rows that differ in the field `kind` are numbered apart.
void GiveWayToAdded(TDBAppShellModify &shell, const QString &column, const QString &name, int step = 1,
                    const QString &kind = {});
