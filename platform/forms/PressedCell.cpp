#include "PressedCell.h"

#include <QAbstractItemView>
#include <QMouseEvent>
#include <QPointer>

#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"

#include "TDataSetModel.h"

namespace {

/// What tells one row from the others, also when all are read anew.
QStringList KeyAt(const TDataSet &rows, int place)
{
    const QList<TField *> fields = rows.Fields();
    const auto isKey = [](const TField *field) {
        return field->FieldKind() == fkData && field->ProviderFlags().testFlag(pfInKey);
    };
    const bool hasKey = std::ranges::any_of(fields, isKey);
    QStringList key;
    for (const TField *const field : fields)
        if (hasKey ? isKey(field) : field->FieldKind() == fkData)
            key += PlainText(rows.ValueAt(place, field));
    return key;
}

struct TPress
{
    QPointer<const QAbstractItemView> Table;
    QPersistentModelIndex Cell;
    QStringList Key;
    int Column = 0;
    quint64 Time = 0;
    bool IsTaken = false, IsGone = false;
};

TPress Seen;

const QAbstractItemView *TableAround(const QObject *widget)
{
    while (widget && !qobject_cast<const QAbstractItemView *>(widget))
        widget = widget->parent();
    return static_cast<const QAbstractItemView *>(widget);
}

} // namespace

void SeePress(const QObject &receiver, const QMouseEvent &press)
{
    if (Seen.Time > 0 && Seen.Time == press.timestamp())
        return; // it is passed on by a list that has closed
    Seen = {};
    const QAbstractItemView *const table = TableAround(&receiver);
    const auto *const model = table ? qobject_cast<const TDataSetModel *>(table->model()) : nullptr;
    if (!model || !model->DataSet())
        return;
    const QPoint point = table->viewport()->mapFromGlobal(press.globalPosition().toPoint());
    const QModelIndex cell = table->indexAt({qMax(0, point.x()), point.y()}); // the marks at the left are its, too
    const int place = model->PlaceOf(cell);
    Seen = {table, cell, place < 0 ? QStringList() : KeyAt(*model->DataSet(), place), cell.column(), press.timestamp()};
}

QModelIndex PressedCell(const QAbstractItemView &table, const QPoint &point)
{
    const QModelIndex there = table.indexAt(point);
    if (Seen.Table != &table || std::exchange(Seen.IsTaken, true))
        return there;
    QModelIndex cell = Seen.Cell;
    const auto &model = static_cast<const TDataSetModel &>(*table.model());
    const TDataSet *const rows = model.DataSet();
    const auto isIt = [&](int place) { return place >= 0 && KeyAt(*rows, place) == Seen.Key; };
    if (!cell.isValid() && !Seen.Key.isEmpty() && rows && !rows->IsEmpty()) {
        int place = isIt(model.PlaceOf(there)) ? model.PlaceOf(there) : 0;
        while (place < rows->RecordCount() && !isIt(place))
            ++place;
        cell = place < rows->RecordCount() ? model.IndexOf(place, Seen.Column) : QModelIndex();
    }
    Seen.IsGone = cell != there;
    return cell;
}

bool IsSlip(const QObject &receiver, const QMouseEvent &move)
{
    return Seen.IsGone && move.buttons() && Seen.Table == TableAround(&receiver);
}
