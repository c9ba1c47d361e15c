#pragma once

#include <QWidget>

#include <functional>

class QAbstractItemView;
class QHeaderView;
class TDataSetModel;

/// A strip beside the rows of any table or tree that stays where it is while they scroll.
class TViewEdge : public QWidget
{
    Q_OBJECT
public:
    enum TSide { Left, Bottom };

    TViewEdge(QAbstractItemView *view, TSide side);

protected:
    /// How much of the view it takes; nothing hides it.
    virtual int Extent() const = 0;
    /// The extent may have changed.
    void Relayout();
    bool eventFilter(QObject *watched, QEvent *event) override;

    QAbstractItemView *View() const { return FView; }
    QHeaderView *Titles() const;

private:
    bool TakePlace();
    void Place();

    QAbstractItemView *const FView;
    const TSide FSide;
};

/// Marks on the left of each row; several together.
enum TIndicator {
    inOrdinal = 1,   // the row's number
    inRowMarker = 2, // which row is the current one, and whether it is being edited
    inCheck = 8
};
Q_DECLARE_FLAGS(TIndicators, TIndicator)
Q_DECLARE_OPERATORS_FOR_FLAGS(TIndicators)

class TIndicatorEdge : public TViewEdge
{
    Q_OBJECT
public:
    /// The view shows a TDataSetModel.
    explicit TIndicatorEdge(QAbstractItemView *view);

    TIndicators Indicators() const { return FIndicators; }
    void SetIndicators(TIndicators indicators);

Q_SIGNALS:
    /// The row clicked is the current one by then.
    void Clicked(TIndicator indicator);

protected:
    int Extent() const override;
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;

private:
    TDataSetModel *Model() const;
    int WidthOf(TIndicator indicator) const;
    void PaintRow(QPainter &painter, const QModelIndex &index, const QRect &row) const;
    void PaintMarker(QPainter &painter, const QRect &cell) const;

    TIndicators FIndicators;
};

/// Sums below the columns.
class TFooterEdge : public TViewEdge
{
    Q_OBJECT
public:
    explicit TFooterEdge(QAbstractItemView *view);

    int RowCount() const { return FRowCount; }
    void SetRowCount(int count);
    /// What stands below a column; rows count from the top.
    std::function<QString(int column, int row)> Text;

protected:
    int Extent() const override;
    void paintEvent(QPaintEvent *event) override;

private:
    int RowHeight() const;

    int FRowCount = 0;
};
