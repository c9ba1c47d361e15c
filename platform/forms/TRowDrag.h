#pragma once

#include <QObject>

#include <functional>
#include <optional>

class QRubberBand;
class TDBGridMT;

/// Rows of a tree are dragged onto others, below which they stand from then on, or between them. No row goes below
/// itself.
class TRowDrag : public QObject
{
public:
    /// Is told where the rows dragged are to go: below the one at that place, or on top (-1).
    using TMove = std::function<void(const QList<int> &rows, int parent)>;
    TRowDrag(TDBGridMT *view, TMove move);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    /// The row below which things dropped there go; nothing where they cannot.
    std::optional<int> ParentAt(const QPoint &point) const;
    /// Where that is: the row itself, or a line beside it.
    void ShowTarget(const QPoint &point);
    void Drop(const QPoint &point);

    TDBGridMT *const FView;
    QRubberBand *const FTarget;
    const TMove FMove;
    QPoint FFrom;
    bool FDragging = false;
};
