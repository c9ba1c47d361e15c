#include "TViewCursor.h"

#include "platform/data/TDataSet.h"

#include "TApplication.h"
#include "TDataSetModel.h"
#include "TypedRow.h"

static const char TypedRow[] = "typedRow";

bool IsNewAndEmpty(const TDataSet *rows)
{
    return rows && rows->State() == dsInsert && !rows->Modified();
}

bool IsJustTyped(const TDataSetModel &rows)
{
    return rows.property(TypedRow).isValid();
}

void ComesToRow(TDataSetModel &rows)
{
    if (rows.DataSet() && rows.DataSet()->State() != dsInsert)
        rows.setProperty(TypedRow, {});
}

QString NoFieldIsClear()
{
    return QStringLiteral("Wskaż pole, które trzeba poprawić.");
}

QString NoRowFollows()
{
    return QStringLiteral("Dalej nie ma już nic do wpisania. Aby poprawić tę wartość, naciśnij F2.");
}

static QVariant RowNow(const TDataSet *rows)
{
    const int place = rows ? rows->RecNo() - 1 : -1;
    return place < 0 ? QVariant() : rows->RowIdAt(place);
}

void TypesOn(TDataSetModel &rows)
{
    rows.setProperty(TypedRow, RowNow(rows.DataSet()));
}

static void FollowTyping(TDataSetModel &rows)
{
    if (rows.DataSet() && rows.DataSet()->State() == dsInsert)
        TypesOn(rows);
    else if (rows.property(TypedRow) != RowNow(rows.DataSet()))
        rows.setProperty(TypedRow, {});
}

TViewCursor::TViewCursor(QAbstractItemView *view) : QObject(view), FView(view)
{
    connect(Model(), &TDataSetModel::EditingChanged, this, [this] { FollowTyping(*Model()); });
    connect(Model(), &TDataSetModel::CursorMoved, this, [this] { FollowTyping(*Model()); });
    connect(Model(), &TDataSetModel::CursorMoved, this, [this](bool isSought) { FollowDataSet(isSought); });
    connect(Model(), &TDataSetModel::Folded, this, [this] { FLine.reset(); });
    connect(view->selectionModel(), &QItemSelectionModel::currentChanged, this, &TViewCursor::MoveDataSet);
}

TDataSetModel *TViewCursor::Model() const
{
    return static_cast<TDataSetModel *>(FView->model());
}

static int LinesIn(const QItemSelection &selection)
{
    int count = 0;
    for (const QItemSelectionRange &range : selection)
        count += range.height();
    return count;
}

QList<int> TViewCursor::SelectedPlaces() const
{
    QList<int> lines, places;
    for (const QItemSelectionRange &range : FView->selectionModel()->selection())
        for (int line = range.top(); line <= range.bottom(); ++line)
            lines += line;
    std::sort(lines.begin(), lines.end());
    const auto add = [&](const QModelIndex &heading) {
        for (const int place : Model()->PlacesOf(heading))
            places += place;
    };
    for (const int line : std::as_const(lines))
        if (const QModelIndex index = Model()->index(line, 0); !Model()->IsHeading(index))
            places += Model()->PlaceOf(index);
        else if (Model()->CountAt(index) > 0)
            add(index);
    if (const QModelIndex now = FView->currentIndex(); places.isEmpty() && Model()->IsHeading(now))
        add(now);
    return places;
}

int TViewCursor::SelectedCount() const
{
    return int(Model()->HasLevels() ? SelectedPlaces().size() : LinesIn(FView->selectionModel()->selection()));
}

/// Qt's views keep where a selection begins to themselves, and learn it only where they choose what is selected.
void TViewCursor::SelectOnly(const QModelIndex &row)
{
    FView->selectionModel()->setCurrentIndex(row, QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
    const QAbstractItemView::SelectionMode mode = FView->selectionMode();
    FView->setSelectionMode(QAbstractItemView::NoSelection); // or a key that is pressed would have its say
    FView->setCurrentIndex(row);
    FView->setSelectionMode(mode);
}

void TViewCursor::StayOnSelected()
{
    const QItemSelectionModel &selection = *FView->selectionModel();
    const QModelIndex now = FView->currentIndex();
    if (!now.isValid() || selection.isSelected(now))
        return;
    if (!selection.hasSelection())
        return SelectOnly(now);
    QModelIndex nearest;
    for (const QItemSelectionRange &range : selection.selection()) {
        const QModelIndex row = now.siblingAtRow(qBound(range.top(), now.row(), range.bottom()));
        if (!nearest.isValid() || qAbs(row.row() - now.row()) < qAbs(nearest.row() - now.row()))
            nearest = row;
    }
    FView->selectionModel()->setCurrentIndex(nearest, QItemSelectionModel::NoUpdate);
}

void TViewCursor::FollowDataSet(bool isSought)
{
    const TDataSet *const dataSet = Model()->DataSet();
    if (FFollowing)
        return;
    if (!dataSet) // its rows will be others
        return FLine.reset();
    const QScopedValueRollback following(FFollowing, true);
    const int place = dataSet->RecNo() - 1;
    if (isSought || IsJustTyped(*Model())) // it may have come into a closed group
        Model()->Reveal(place);
    else if (Model()->IsHeading(FView->currentIndex()) && FPlace == place + 1)
        return; // the user has gone to the heading, not to its first row
    const int column = qMax(0, qMin(FColumn, Model()->columnCount() - 1));
    const auto line = [&] { return Model()->IndexShowing(place, column); };
    const auto isHidden = [&](const QModelIndex &shown) { return shown.isValid() && Model()->PlaceOf(shown) != place; };
    QModelIndex now = line();
    // What has moved a row into a closed group has not chosen the group.
    if (FLine && isHidden(now) && (!Model()->IsHeading(now) || Model()->HeadingKey(now) != *FLine)) {
        Model()->Reveal(place);
        now = line();
    }
    FLine = Model()->HeadingKey(now);
    if (isHidden(now) && !Model()->IsHeading(now))
        FLine.reset(); // a closed branch stands for it
    if (!now.isValid())
        return FView->selectionModel()->clear();
    // Where the user has gone by himself the view has scrolled as far as it must: rows stay under a pressed mouse.
    const bool isGoneTo = FMoving && now == FView->currentIndex();
    // The view itself scrolls no further than it must; people look for the neighbours of a row they have jumped to.
    const bool isSeen = FView->viewport()->rect().intersects(FView->visualRect(now));
    // Where the view has gone by itself it also knows what is selected.
    if (now != FView->currentIndex() || !FView->selectionModel()->hasSelection())
        SelectOnly(now);
    // Rows that are only read again do not take the user back from where he has scrolled to.
    const int before = std::exchange(FPlace, dataSet->RecNo());
    if (FPlace == before || isGoneTo)
        return;
    FView->scrollTo(now, isSeen ? QAbstractItemView::EnsureVisible : QAbstractItemView::PositionAtCenter);
}

void TViewCursor::BeginInFirstColumn()
{
    FColumn = 0;
    FView->setCurrentIndex(FView->currentIndex().siblingAtColumn(0));
}

void TViewCursor::MoveDataSet(const QModelIndex &current)
{
    TDataSet *const dataSet = Model()->DataSet();
    const bool isHeading = Model()->IsHeading(current);
    if (current.isValid()) {
        FLine = Model()->HeadingKey(current);
        FColumn = current.column();
    }
    const int place = !isHeading                   ? Model()->PlaceOf(current)
                      : Model()->IsFooter(current) ? Model()->PlacesOf(current).back()
                                                   : Model()->PlacesOf(current).front();
    if (FFollowing || !dataSet || place < 0 || place == dataSet->RecNo() - 1)
        return;
    // Whoever goes to a heading stays there; the dataset waits at the first row below it.
    const QScopedValueRollback following(FFollowing, isHeading), moving(FMoving, true);
    if (isHeading)
        FPlace = place + 1;
    try {
        // Posting the row that is left may put it elsewhere.
        const quint64 row = dataSet->RowIdAt(place);
        dataSet->CheckBrowseMode();
        if (const int now = dataSet->RowOfId(row); now >= 0)
            dataSet->SetRecNo(now + 1);
    } catch (...) {
        TApplication::HandleException();
        QMetaObject::invokeMethod(
            this, [this] { FollowDataSet(); }, Qt::QueuedConnection);
    }
}
