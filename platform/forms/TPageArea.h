#pragma once

#include <QApplication>
#include <QScrollArea>

/// A page of a window, or all fields of a dialog, that scrolls on small screens only.
class TPageArea : public QScrollArea
{
public:
    explicit TPageArea(QWidget *page)
    {
        setFrameShape(QFrame::NoFrame);
        setWidgetResizable(true);
        setWidget(page);
        setFocusPolicy(Qt::NoFocus); // Tab leads from field to field
        viewport()->setAutoFillBackground(false);
        page->setAutoFillBackground(false);
        connect(qApp, &QApplication::focusChanged, this, [this](QWidget *, QWidget *now) {
            if (now && widget()->isAncestorOf(now))
                Show(*now);
        });
    }
    /// The page's fields lose the focus while it goes.
    ~TPageArea() override { disconnect(qApp, nullptr, this, nullptr); }
    QSize sizeHint() const override
    {
        const QSize usual = widget()->sizeHint();
        return {usual.width(), qMax(usual.height(), widget()->heightForWidth(usual.width()))};
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        if (watched == widget() && event->type() == QEvent::LayoutRequest) {
            updateGeometry();
            ChooseBar();
        }
        return QScrollArea::eventFilter(watched, event);
    }
    void resizeEvent(QResizeEvent *event) override
    {
        ChooseBar();
        QScrollArea::resizeEvent(event);
    }
    /// Qt would bring the far end of a large field into sight.
    bool focusNextPrevChild(bool next) override { return QAbstractScrollArea::focusNextPrevChild(next); }

private:
    /// The whole field, or as much as there is room for from its upper left corner.
    void Show(const QWidget &field)
    {
        const QPoint corner = field.mapTo(widget(), QPoint());
        ensureVisible(corner.x(), corner.y() + field.height());
        ensureVisible(corner.x(), corner.y());
    }
    /// A scroll bar takes width, and a narrower page is higher: Qt would keep one that is needed only because it is
    /// there.
    void ChooseBar()
    {
        const QSize room = maximumViewportSize();
        const bool fits = widget()->hasHeightForWidth() && widget()->heightForWidth(room.width()) <= room.height();
        setVerticalScrollBarPolicy(fits ? Qt::ScrollBarAlwaysOff : Qt::ScrollBarAsNeeded);
    }
};
