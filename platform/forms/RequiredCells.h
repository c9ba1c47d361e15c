#pragma once

#include "platform/data/TField.h"

#include "TDataSetModel.h"

/// The user has to fill in the cells of that column.
inline bool IsRequiredColumn(const TDataSetModel &rows, int column)
{
    const TField *const field = rows.FieldAt(column);
    return field && field->Required() && !field->AutoIncrement() && !field->ReadOnly() && !rows.Column(column).ReadOnly;
}

/// Where the user goes on when the current row is refused: to a required cell that he left empty, else he stays.
inline QModelIndex CellToMend(const TDataSetModel &rows, const QModelIndex &current)
{
    for (int column = 0; current.isValid() && column < rows.columnCount(); ++column)
        if (IsRequiredColumn(rows, column) && rows.FieldAt(column)->IsNull())
            return current.siblingAtColumn(column);
    return current;
}
