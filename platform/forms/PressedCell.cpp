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
    QStringList key, all;
    for (const TField *const field : rows.Fields()) {
        if (field->FieldKind() != fkData)
            continue;
        const QString text = PlainText(rows.ValueAt(place, field));
        (field->ProviderFlags().testFlag(pfInKey) ? key : all) += text;
    }
    return key.isEmpty() ? all : key;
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
    for (int place = 0; !cell.isValid() && !Seen.Key.isEmpty() && rows && place < rows->RecordCount(); ++place)
        if (KeyAt(*rows, place) == Seen.Key)
            cell = model.IndexOf(place, Seen.Column);
    Seen.IsGone = cell != there;
    return cell;
}

bool IsSlip(const QObject &receiver, const QMouseEvent &move)
{
    return Seen.IsGone && move.buttons() && Seen.Table == TableAround(&receiver);
}
