#pragma once

#include <QObject>

class QAbstractItemView;
class QModelIndex;
class TDataSetModel;

/// Keeps the current row of a table or tree and that of its dataset the same. A row that cannot be left stays current
/// in both.
class TViewCursor : public QObject
{
public:
    explicit TViewCursor(QAbstractItemView *view);

    int SelectedCount() const;

private:
    TDataSetModel *Model() const;
    void FollowDataSet();
    void MoveDataSet(const QModelIndex &current);

    QAbstractItemView *const FView;
    bool FFollowing = false;
    int FPlace = 0; // of the current row when it was last shown
};
