#pragma once

#include "platform/data/TField.h"

#include "TDataSetModel.h"

/// The user has to fill in the cells of that column.
inline bool IsRequiredColumn(const TDataSetModel &rows, int column)
{
    const TField *const field = rows.FieldAt(column);
    return field && field->Required() && !field->AutoIncrement() && !field->ReadOnly() && !rows.Column(column).ReadOnly;
}

/// The first one of that row; invalid when none is left.
inline QModelIndex EmptyRequiredCell(const TDataSetModel &rows, const QModelIndex &row)
{
    for (int column = 0; row.isValid() && column < rows.columnCount(); ++column)
        if (IsRequiredColumn(rows, column) && rows.FieldAt(column)->IsNull())
            return row.siblingAtColumn(column);
    return {};
}
