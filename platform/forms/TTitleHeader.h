#pragma once

#include <QHeaderView>
#include <QMouseEvent>
#include <QPointer>

#include <functional>
#include <optional>

/// Titles of several levels for any table or tree: neighbours whose captions begin with the same word ("Cena|netto",
/// "Cena|brutto") stand together below it. Long titles take several lines.
class TTitleHeader : public QHeaderView
{
    Q_OBJECT
public:
    explicit TTitleHeader(QWidget *owner = nullptr);

    std::function<std::optional<Qt::SortOrder>(int section)> SortMarker;
    std::function<bool(int section)> IsFiltered;
    std::function<bool(int section)> IsMovable;

    /// So many sections stay where they are while the others scroll; none when they would leave too little room.
    void SetFrozenCount(int count);
    int FrozenWidth() const;
    bool IsFrozen(int section) const { return FFrozen > 0 && visualIndex(section) < FFrozen && FrozenWidth() > 0; }
    /// Where it is seen.
    int LeftOf(int section) const;
    int SectionAt(int x) const;

    /// A widget below the titles, as wide as they are and as high as it wants; null for none.
    void SetStrip(QWidget *strip);

    /// The narrowest a section may start with: its longest word and the sort marker.
    int WidthOfTitle(int section) const;

    /// Many at once, by section; -1 leaves one as it is.
    void SetSizes(const std::vector<int> &sizes);
    /// Where a column's own title stands in the header.
    QRect TitleRect(int section) const;

    QSize sizeHint() const override;

Q_SIGNALS:
    /// The right or middle button was released where it was pressed.
    void MouseUp(int section, Qt::MouseButton button);
    /// A title was dragged out of the header, upwards.
    void DraggedOut(int section);

protected:
    void paintEvent(QPaintEvent *event) override;
    void paintSection(QPainter *painter, const QRect &rect, int section) const override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    /// A title of its own, or one above several columns.
    struct TTitle
    {
        QString Text;
        int First, Last; // visual
        int Level;
        int Section; // -1 above several
    };

    std::vector<TTitle> Titles() const;
    QStringList WordsOf(int visual) const;
    void AddTitles(std::vector<TTitle> &titles, int first, int last, int level) const;
    int LineHeight() const;
    int TopOf(const TTitle &title) const;
    QRect RectOf(const TTitle &title) const;
    int HeightOf(const TTitle &title) const;
    void PaintTitle(QPainter &painter, const TTitle &title, const QRect &rect) const;
    const TTitle *TitleAt(const std::vector<TTitle> &titles, const QPoint &point) const;

    void Remeasure();
    bool IsAbove(const QMouseEvent &event) const;
    int StripHeight() const { return FStrip ? FStrip->sizeHint().height() : 0; }
    /// As the header itself needs it, which takes all sections to scroll.
    QMouseEvent Scrolled(const QMouseEvent &event, QPointF place) const;

    int FPressed = -1, FHovered = -1, FFrozen = 0;
    QPointer<QWidget> FStrip;
    QPointF FPressedAt;
    bool FSizing = false;
    mutable int FHeight = 0;
};
