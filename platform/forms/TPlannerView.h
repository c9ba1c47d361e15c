#pragma once

#include <QAbstractScrollArea>
#include <QTimer>

#include "TPlannerSheet.h"

/// A calendar to work in: a day, some days or a month.
///
/// By mouse an event is moved, stretched by its edges and opened by a double click; a new one is drawn. By keyboard the
/// arrows go to a time and Tab from event to event, Enter opens; Ctrl with the arrows moves an event, Shift changes its
/// end, and Esc takes that back until the key is released. Page keys turn the pages, Home leads to today. What is typed
/// at a free time is the topic of a new event there, which Enter begins.
class TPlannerView : public QAbstractScrollArea
{
    Q_OBJECT
public:
    TPlannerView();

    void SetEvents(std::vector<TPlannerEvent> events);
    void SetMode(TPlannerMode mode);
    TPlannerMode Mode() const { return FSheet.Mode; }
    void SetDate(QDate date);
    QDate Date() const { return FSheet.Date; }
    QDate FirstDay() const { return FSheet.FirstDay(); }
    int DayCount() const { return FSheet.DayCount(); }
    /// For paper.
    const TPlannerSheet &Sheet() const { return FSheet; }
    void SetFreeDays(const std::function<bool(QDate day)> &isFree);

    /// No value while a stretch of time is chosen instead.
    QVariant CurrentKey() const { return FCurrent; }
    /// Scrolls there.
    void SetCurrentKey(const QVariant &key);
    TPlannerSpan ChosenTime() const { return FChosen; }
    /// What was typed there, for whoever makes the event.
    QString TakeTopic() { return std::exchange(FTopic, {}); }

    // What the user wants done; without a function it cannot be done.
    std::function<void(const QVariant &key)> OnOpen;
    std::function<void(const TPlannerSpan &when)> OnNew;
    /// An entry has been given another time.
    std::function<void(const QVariant &key, const TPlannerSpan &when)> OnChange;

    QSize sizeHint() const override;

Q_SIGNALS:
    /// The user has turned to another day or view.
    void DateChanged();
    void CurrentChanged();

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void scrollContentsBy(int dx, int dy) override;
    void changeEvent(QEvent *event) override;
    bool viewportEvent(QEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    bool event(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    bool focusNextPrevChild(bool next) override;

private:
    enum TDragKind { dkNone, dkDraw, dkMove, dkStart, dkEnd };

    void Arrange();
    void ShowHour(int hour);
    void ShowChosen();
    TPlannerEvent *CurrentEvent();
    bool IsOnSheet(const TPlannerEvent &event) const;
    void LeaveUnseen();
    void Choose(const TPlannerSpan &span);
    void MakeCurrent(const QVariant &key, const TPlannerSpan &when);
    void Turn(int periods);
    TDragKind DragKindAt(const TPlannerSheet::TPiece &piece, const QPoint &point) const;
    void DragTo(const TPlannerSpan &span);
    void Shift(TDragKind kind, int days, int minutes);
    void EndDrag(bool apply);
    void MoveChosen(QKeyEvent &event);
    bool ChangesByKey(const QKeyEvent &event) const;
    bool TypeTopic(const QKeyEvent &event);
    void LoseTopic();
    void PaintTopic(QPainter &painter) const;

    TPlannerSheet FSheet;
    QVariant FCurrent;
    TPlannerSpan FChosen;
    QString FTopic;

    TDragKind FDrag = dkNone;
    bool FDragging = false; // far enough to be meant
    bool FByMouse = false;
    int FWheel = 0; // turned, but not yet by a whole step
    QPoint FPressed;
    TPlannerSpan FGrabbed, FBefore;
    QTimer FMinute;
    bool FPlaced = false;
};
