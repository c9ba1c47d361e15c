#pragma once

#include <QIcon>
#include <QWidget>

#include <functional>

class QAbstractItemView;
class QLabel;
class QToolButton;
class TDataSetModel;
class TTitleHeader;

/// A strip beside the rows of any table or tree that stays where it is while they scroll. Of several on one side the
/// one made first is next to the rows.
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
    TDataSetModel *Model() const;
    TTitleHeader *Titles() const;
    int LineHeight() const;

private:
    QList<TViewEdge *> Edges() const;
    /// The width of the strips on its side that come before that one; of all for none.
    int ExtentBefore(const TViewEdge *edge) const;
    bool TakePlace();
    void Place();

    QAbstractItemView *const FView;
    const TSide FSide;
};

/// Marks on the left of each row; several together.
enum TIndicator {
    inOrdinal = 1,   // the row's number
    inRowMarker = 2, // which row is the current one, and whether it is being edited
    inPicture = 4,
    inCheck = 8,
    inLineCaptions = 16 // there whenever the lines of a record have names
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
    /// Reads the row's fields: they hold its values meanwhile.
    std::function<QIcon()> Picture;

Q_SIGNALS:
    /// The row clicked is the current one by then.
    void Clicked(TIndicator indicator);

protected:
    int Extent() const override;
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;

private:
    int WidthOf(TIndicator indicator) const;
    void PaintRow(QPainter &painter, const QModelIndex &index, const QRect &row) const;
    void PaintMarker(QPainter &painter, const QRect &cell) const;
    void PaintPicture(QPainter &painter, int place, const QRect &cell) const;
    void PaintLineCaptions(QPainter &painter, QRect cell) const;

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
    void PaintColumn(QPainter &painter, int column) const;

    int FRowCount = 0;
};

/// Invites to add a row.
class TNewItemEdge : public TViewEdge
{
    Q_OBJECT
public:
    explicit TNewItemEdge(QAbstractItemView *view);

    void SetOffered(bool offered);

Q_SIGNALS:
    void Clicked();

protected:
    int Extent() const override { return FOffered ? LineHeight() : 0; }
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    bool FOffered = false;
};

/// Buttons that lead through the rows, and which of them is the current one.
class TNavigatorEdge : public TViewEdge
{
public:
    explicit TNavigatorEdge(QAbstractItemView *view);

    void SetShown(bool shown);

protected:
    int Extent() const override { return FShown ? LineHeight() * 5 / 4 : 0; }

private:
    void Follow();

    QList<QToolButton *> FButtons;
    QLabel *FPlace;
    bool FShown = false;
};
