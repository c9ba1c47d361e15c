#pragma once

#include <functional>

#include <QSet>
#include <QString>

class TDataSet;
class TDBAppShellModify;

/// The number of a new row: one more than the highest in that column. People filter the tables that they fill in, so
/// the rows hidden from them count too; some tables number several kinds of rows apart.
int NextNumber(const TDataSet &rows, const QString &column, const std::function<bool(int row)> &isOfKind = {});

/// Rows that colleagues add to the same record while somebody adds his own here. Both may have meant the same.
class TAddedMeanwhile
{
public:
    /// Numbers stand in the field `column` and go in steps; rows that differ in the field `kind` are numbered apart.
    TAddedMeanwhile(TDBAppShellModify &shell, const QString &column, const QString &name, int step = 1,
                    const QString &kind = {})
        : FShell(shell), FColumn(column), FName(name), FKind(kind), FStep(step)
    {
    }

    /// Right before a row is added here.
    void RowBegins();
    /// In a save that has locked these rows for others: names those of colleagues, whether they have been read since or
    /// not, for the error that ends it. They are read, with what else has changed, and new rows go behind them.
    QString GiveWay();

private:
    void RememberRows();

    TDBAppShellModify &FShell;
    const QString FColumn, FName, FKind;
    const int FStep;
    QSet<QString> FKnown; // that were here before the first new one, or have been told of
};
