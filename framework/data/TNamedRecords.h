#pragma once

#include <QMap>
#include <QSet>
#include <QStringList>

#include <optional>

#include "platform/data/TSqlText.h"

class TClientDataSet;

/// The records of other tables that a save names anew: a contractor, a person, a unit. A colleague may have deleted
/// one, or merged it with another, since it was chosen: then the save fails. It asks first, as a merge also locks these
/// records before those that name them, and last, together with its mark, for what it has named on the way. Who refers
/// to whom is said in the table _db_references, as for deleting.
class TNamedRecords
{
public:
    /// The changed rows are about to be written to that table. Nobody has chosen the record that they are a part of:
    /// the link's fields hold its key.
    void Add(TClientDataSet &rows, const QString &table, const QString &link = {});
    /// Raises when one is gone.
    void Ask();
    /// The checks that the save hasn't made yet.
    TSqlText TakeChecks();

private:
    using TColumn = std::pair<QString, QString>; // a table and its column, in small letters

    void ReadColumns();

    std::optional<QSet<TColumn>> FColumns;     // that name others
    QMap<TColumn, QStringList> FNamed, FAsked; // by the save that is going on
};
