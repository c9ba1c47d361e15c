#pragma once

#include <QString>

#include <functional>

class TField;
class TSQLConnection;

/// A row of "numdok", or for internal numbers of "numwewn". All workstations draw from it.
struct TCounter
{
    int Kind = 0;
    int Scope = 0; // a group of warehouses, a cash desk, or 1 for the whole company
    bool Internal = false;
    int Year = 0; // 0 when the mask does not show it
};

/// That of the scope, unless the company numbers the kind in one series.
TCounter CounterOf(int kind, int scope, bool internal, int year);

/// Takes the next number, or only tells the last one taken (1 when there is none yet). The counter stays locked until
/// the caller's transaction ends, and a rollback gives the number back: draw it last in a save.
int NextCounterValue(TSQLConnection &connection, const TCounter &counter, bool take);

constexpr int NotNumbered = -1;

struct TDocNumber
{
    int Sequence = NotNumbered;
    QString Text;
};

/// Where the rows of a dataset are kept.
struct TNumberedTable
{
    QString Name, KeyField;
};

/// Stores the number that "draw" gives in the server's row of the field's record, and shows it in the field if asked.
/// Nothing is drawn when either has a number already. The sequence number, or NotNumbered.
int NumberSavedRecord(TField *number, const TNumberedTable &table, bool show, const std::function<TDocNumber()> &draw);
/// Edits the record. Should the save around it fail, the field is empty again, for the number has gone back.
void EnterDrawnNumber(TField *number, const QString &text);
