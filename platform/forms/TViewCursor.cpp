#include "TViewCursor.h"

#include "platform/data/TDataSet.h"

#include "TApplication.h"
#include "TDataSetModel.h"

TViewCursor::TViewCursor(QAbstractItemView *view) : QObject(view), FView(view)
{
    connect(Model(), &TDataSetModel::CursorMoved, this, [this] { FollowDataSet(); });
    connect(view->selectionModel(), &QItemSelectionModel::currentChanged, this, &TViewCursor::MoveDataSet);
}

TDataSetModel *TViewCursor::Model() const
{
    return static_cast<TDataSetModel *>(FView->model());
}

int TViewCursor::SelectedCount() const
{
    int count = 0;
    for (const QItemSelectionRange &range : FView->selectionModel()->selection())
        count += range.height();
    return count;
}

void TViewCursor::FollowDataSet()
{
    const TDataSet *const dataSet = Model()->DataSet();
    if (FFollowing || !dataSet)
        return;
    const QScopedValueRollback following(FFollowing, true);
    const QModelIndex now = Model()->IndexOf(dataSet->RecNo() - 1, qMax(0, FView->currentIndex().column()));
    if (!now.isValid())
        return FView->selectionModel()->clear();
    // The view itself scrolls no further than it must; people look for the neighbours of a row they have jumped to.
    const bool isSeen = FView->viewport()->rect().intersects(FView->visualRect(now));
    // Whoever walks over the selected rows leaves them selected.
    if (now != FView->currentIndex() || !FView->selectionModel()->isSelected(now))
        FView->selectionModel()->setCurrentIndex(now, SelectedCount() > 1 ? QItemSelectionModel::NoUpdate
                                                                          : QItemSelectionModel::ClearAndSelect |
                                                                                QItemSelectionModel::Rows);
    // Rows that are only read again do not take the user back from where he has scrolled to.
    const int before = std::exchange(FPlace, dataSet->RecNo());
    if (FPlace == before)
        return;
    FView->scrollTo(now, isSeen ? QAbstractItemView::EnsureVisible : QAbstractItemView::PositionAtCenter);
}

void TViewCursor::MoveDataSet(const QModelIndex &current)
{
    TDataSet *const dataSet = Model()->DataSet();
    const int place = Model()->PlaceOf(current);
    if (FFollowing || !dataSet || place < 0 || place == dataSet->RecNo() - 1)
        return;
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
