#pragma once

#include <QMap>
#include <QStringList>

#include <optional>

#include "platform/data/TSqlText.h"

class TClientDataSet;

/// The records of other tables that a save names anew: a contractor, an order, a place. A colleague may have deleted
/// one, or merged it with another, since it was chosen. So the save asks for them last, together with its mark, and
/// fails when one is gone. Who refers to whom is said in the table _db_references, as for deleting.
class TNamedRecords
{
public:
    /// The changed rows are about to be written to that table.
    void Add(TClientDataSet &rows, const QString &table);
    /// Once for each save.
    TSqlText TakeChecks();

private:
    using TKey = std::pair<QString, QString>; // a table and its column

    void ReadParents();

    std::optional<QMultiMap<TKey, TKey>> FParents; // of columns, in small letters
    QMap<TKey, QStringList> FNamed;
};
