#pragma once

#include <QString>

#include "platform/data/TSqlText.h"

class TDataSet;

/// How fields are filled from a row of another table that is found by a key.
struct TSetFieldsFromServer
{
    /// The row of that table whose key field has the value, unless there is a statement of its own.
    QString TableName, KeyField;
    TSqlText SQL;
    /// Names with ";" between, pair by pair.
    QString SourceFields, TargetFields;
};
