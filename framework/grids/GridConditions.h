#pragma once

#include <QStringList>

class TGridList;

/// What a list's rows were chosen by: on the server, by a value from a title, in the filter row. The one answer for
/// people, above the list, on paper and where there is no row.
QStringList ConditionsOf(TGridList &grid);
/// Those that the rows were read with.
void SetConditionsRead(TGridList &grid, const QStringList &sentences);
