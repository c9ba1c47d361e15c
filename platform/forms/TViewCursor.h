#pragma once

#include <QObject>

#include <optional>

class QAbstractItemView;
class QModelIndex;
class TDataSetModel;

/// Keeps the current row of a table or tree and that of its dataset the same. A row that cannot be left stays current
/// in both.
class TViewCursor : public QObject
{
public:
    explicit TViewCursor(QAbstractItemView *view);

    /// Places of the selected rows, in the order shown. A heading stands for those of its group that it hides, and
    /// alone for all of them.
    QList<int> SelectedPlaces() const;
    int SelectedCount() const;
    /// The current row is one of those that are seen selected: who takes it out of them with Ctrl goes to another, and
    /// the last one stays.
    void StayOnSelected();

    void BeginInFirstColumn();

private:
    TDataSetModel *Model() const;
    /// What is sought and hidden comes into sight.
    void FollowDataSet(bool isSought = false);
    void MoveDataSet(const QModelIndex &current);
    void SelectOnly(const QModelIndex &row);

    QAbstractItemView *const FView;
    bool FFollowing = false, FMoving = false; // each after the other
    int FPlace = 0;                           // of the current row when it was last shown
    int FColumn = 0;                          // where people stand, also after the rows have been read anew
    std::optional<QString> FLine;             // where people stand: empty on a row, else the heading's key
};
