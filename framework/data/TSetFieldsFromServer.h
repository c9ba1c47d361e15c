#pragma once

#include <QString>

#include "platform/data/TSqlText.h"

/// How fields are filled from a row of another table that is found by a key.
struct TSetFieldsFromServer
{
    /// The row of that table whose key field has the value. Given a statement of its own, the row is looked for in what
    /// that one gives; without a key field it is the first.
    QString TableName, KeyField;
    TSqlText SQL;
    /// Names with ";" between, pair by pair.
    QString SourceFields, TargetFields;
};
