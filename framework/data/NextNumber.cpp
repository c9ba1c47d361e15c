#include "NextNumber.h"

#include "platform/data/HiddenRows.h"
#include "platform/data/TDataSet.h"

int NextNumber(const TDataSet &rows, const QString &column, const std::function<bool(int row)> &isOfKind)
{
    const TField *const number = rows[column];
    int last = 0;
    const auto look = [&](int row) {
        if (!isOfKind || isOfKind(row))
            last = std::max(last, rows.ValueAt(row, number).toInt());
    };
    for (int row = 0; row < rows.RecordCount(); ++row)
        look(row);
    for (const int row : HiddenRows(rows))
        look(row);
    return last + 1;
}
