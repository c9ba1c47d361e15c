#include "TPlannerView.h"

#include <QHelpEvent>

#include "TFieldNote.h"
#include "TFormView.h"

using namespace std::chrono_literals;

TPlannerView::TPlannerView()
{
    setFocusPolicy(Qt::StrongFocus);
    setFrameShape(StyledPanel);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    viewport()->setMouseTracking(true);
    setAccessibleName(QStringLiteral("Kalendarz"));
    FMinute.callOnTimeout(viewport(), qOverload<>(&QWidget::update));
    FMinute.start(1min);
    const QDateTime now = QDateTime::currentDateTime();
    const QDateTime start(now.date(), QTime(now.time().hour(), 0));
    FChosen = {start, start.addSecs(TPlannerSheet::SlotMinutes * 60)};
}

QSize TPlannerView::sizeHint() const
{
    return QSize(50, 30) * fontMetrics().height();
}

void TPlannerView::SetFreeDays(const std::function<bool(QDate day)> &isFree)
{
    FSheet.IsFree = isFree;
    viewport()->update();
}

void TPlannerView::SetEvents(std::vector<TPlannerEvent> events)
{
    EndDrag(false); // it gives the event in hand its former time back
    FSheet.Events = std::move(events);
    LeaveUnseen();
    Arrange();
}

void TPlannerView::SetMode(TPlannerMode mode)
{
    if (FSheet.Mode == mode)
        return;
    EndDrag(false);
    FSheet.Mode = mode;
    LeaveUnseen();
    Arrange();
    ShowHour(TPlannerSheet::WorkBegins);
}

void TPlannerView::SetDate(QDate date)
{
    if (!date.isValid() || FSheet.Date == date)
        return;
    EndDrag(false);
    LoseTopic();
    FSheet.Date = date;
    const int days = int(FChosen.Start.date().daysTo(date));
    FChosen = {FChosen.Start.addDays(days), FChosen.End.addDays(days)};
    LeaveUnseen();
    Arrange();
}

// What is current

TPlannerEvent *TPlannerView::CurrentEvent()
{
    const auto found = std::ranges::find(FSheet.Events, FCurrent, &TPlannerEvent::Key);
    return FCurrent.isValid() && found != FSheet.Events.end() ? &*found : nullptr;
}

bool TPlannerView::IsOnSheet(const TPlannerEvent &event) const
{
    const QDate first = FSheet.FirstDay();
    return event.LastDay() >= first && event.FirstDay() < first.addDays(FSheet.DayCount());
}

/// Commands are about the current event, so nobody turns the page and keeps it.
void TPlannerView::LeaveUnseen()
{
    const TPlannerEvent *const event = CurrentEvent();
    if (FCurrent.isValid() && !(event && IsOnSheet(*event)))
        MakeCurrent({}, TPlannerSpan(FChosen));
}

/// Nothing scrolls: what is under the mouse stays there.
void TPlannerView::MakeCurrent(const QVariant &key, const TPlannerSpan &when)
{
    LoseTopic();
    const bool changed = FCurrent != key;
    FCurrent = key;
    FChosen = when;
    viewport()->update();
    if (changed)
        Q_EMIT CurrentChanged();
}

void TPlannerView::SetCurrentKey(const QVariant &key)
{
    const auto event = std::ranges::find(FSheet.Events, key, &TPlannerEvent::Key);
    MakeCurrent(key, key.isValid() && event != FSheet.Events.end() ? event->When : FChosen);
    ShowChosen();
}

void TPlannerView::Choose(const TPlannerSpan &span)
{
    MakeCurrent({}, span);
    ShowChosen();
}

void TPlannerView::Turn(int periods)
{
    SetDate(FSheet.DateAfter(periods));
    Q_EMIT DateChanged();
}

// Arranging

void TPlannerView::Arrange()
{
    const QRect area = viewport()->rect();
    FSheet.Arrange(area, font(), 1, 0);
    const int room = FSheet.Hours().height(), hour = TPlannerSheet::HourHeight(font(), room);
    verticalScrollBar()->setRange(0, FSheet.Mode == pmMonth ? 0 : std::max(0, 24 * hour + 1 - room));
    verticalScrollBar()->setPageStep(room);
    verticalScrollBar()->setSingleStep(hour / 2);
    FSheet.Arrange(area, font(), hour, verticalScrollBar()->value());
    viewport()->update();
}

void TPlannerView::ShowHour(int hour)
{
    verticalScrollBar()->setValue(hour * TPlannerSheet::HourHeight(font(), FSheet.Hours().height()));
}

void TPlannerView::ShowChosen()
{
    const QRect place = FSheet.RectOf(FChosen), hours = FSheet.Hours();
    if (FSheet.Mode != pmMonth && !TPlannerEvent{.When = FChosen}.IsWholeDay() && place.isValid()) {
        if (place.top() < hours.top())
            verticalScrollBar()->setValue(verticalScrollBar()->value() + place.top() - hours.top());
        else if (place.bottom() > hours.bottom())
            verticalScrollBar()->setValue(verticalScrollBar()->value() +
                                          std::min(place.bottom() - hours.bottom(), place.top() - hours.top()));
    }
    viewport()->update();
}

void TPlannerView::resizeEvent(QResizeEvent *event)
{
    QAbstractScrollArea::resizeEvent(event);
    // The hour on top stays there, however high hours are now.
    const int hour = TPlannerSheet::HourHeight(font(), FSheet.Hours().height());
    const double top = double(verticalScrollBar()->value()) / hour;
    Arrange();
    const double wanted = FPlaced ? top : TPlannerSheet::WorkBegins;
    verticalScrollBar()->setValue(qRound(wanted * TPlannerSheet::HourHeight(font(), FSheet.Hours().height())));
    FPlaced = true;
}

void TPlannerView::scrollContentsBy(int, int)
{
    Arrange();
}

void TPlannerView::changeEvent(QEvent *event)
{
    QAbstractScrollArea::changeEvent(event);
    if (event->type() == QEvent::FontChange)
        Arrange();
}

void TPlannerView::paintEvent(QPaintEvent *)
{
    QPainter painter(viewport());
    FSheet.Paint(painter, {.Palette = palette(),
                           .Current = FCurrent,
                           .Chosen = FChosen,
                           .Now = QDateTime::currentDateTime(),
                           .Focused = hasFocus()});
    if (!FTopic.isEmpty() && !FCurrent.isValid())
        PaintTopic(painter);
}

void TPlannerView::PaintTopic(QPainter &painter) const
{
    const int margin = fontMetrics().height() / 4;
    const QRect place = FSheet.RectOf(FChosen).adjusted(1, 0, 0, 0);
    painter.fillRect(place, palette().color(QPalette::Base));
    painter.setPen(palette().color(QPalette::Highlight));
    painter.drawRect(place.adjusted(0, 0, -1, -1));
    painter.setPen(palette().color(QPalette::Text));
    painter.drawText(place.adjusted(margin, 0, -margin, 0), Qt::AlignVCenter,
                     fontMetrics().elidedText(FTopic, Qt::ElideLeft, place.width() - 2 * margin));
}

// Mouse

static QString TipFor(const TPlannerEvent &event)
{
    QString text = event.Title + u'\n' + event.PeriodText("ddd d MMM");
    if (!event.Note.isEmpty())
        text += "\n\n" + event.Note.left(500);
    return text;
}

bool TPlannerView::viewportEvent(QEvent *event)
{
    if (event->type() == QEvent::ToolTip) {
        const auto *const piece = FSheet.PieceAt(static_cast<QHelpEvent *>(event)->pos());
        viewport()->setToolTip(piece ? TipFor(FSheet.Events[piece->Event]) : QString());
    }
    return QAbstractScrollArea::viewportEvent(event);
}

TPlannerView::TDragKind TPlannerView::DragKindAt(const TPlannerSheet::TPiece &piece, const QPoint &point) const
{
    const int edge = std::max(4, fontMetrics().height() / 4);
    const QRect &place = piece.Rect;
    if (piece.IsBar) {
        if (!FSheet.Events[piece.Event].IsWholeDay())
            return dkMove;
        return piece.Ends && point.x() > place.right() - edge    ? dkEnd
               : piece.Begins && point.x() < place.left() + edge ? dkStart
                                                                 : dkMove;
    }
    return piece.Ends && point.y() > place.bottom() - edge                               ? dkEnd
           : piece.Begins && place.height() > 4 * edge && point.y() < place.top() + edge ? dkStart
                                                                                         : dkMove;
}

void TPlannerView::mousePressEvent(QMouseEvent *event)
{
    const QPoint point = event->position().toPoint();
    EndDrag(false);
    const auto *const piece = FSheet.PieceAt(point);
    const TPlannerSpan span = FSheet.SpanAt(point);
    if (piece) {
        FDrag = OnChange && event->button() == Qt::LeftButton ? DragKindAt(*piece, point) : dkNone;
        const TPlannerEvent &grabbed = FSheet.Events[piece->Event];
        FBefore = grabbed.When;
        MakeCurrent(QVariant(grabbed.Key), TPlannerSpan(grabbed.When));
    } else if (span.Start.isValid()) {
        FDrag = OnNew && event->button() == Qt::LeftButton ? dkDraw : dkNone;
        MakeCurrent({}, span);
    }
    FGrabbed = span;
    FPressed = point;
    FDragging = false;
    FByMouse = FDrag != dkNone;
}

void TPlannerView::mouseMoveEvent(QMouseEvent *event)
{
    const QPoint point = event->position().toPoint();
    if (!(event->buttons() & Qt::LeftButton) || FDrag == dkNone) {
        const auto *const piece = FSheet.PieceAt(point);
        const TDragKind kind = piece && OnChange ? DragKindAt(*piece, point) : dkNone;
        viewport()->setCursor(kind == dkStart || kind == dkEnd ? piece->IsBar ? Qt::SizeHorCursor : Qt::SizeVerCursor
                                                               : Qt::ArrowCursor);
        return;
    }
    const int slip = fontMetrics().height() * 3 / 2; // of a hand that only clicks
    if (!FDragging && (point - FPressed).manhattanLength() < std::max(slip, QApplication::startDragDistance()))
        return;
    FDragging = true;
    // Beyond the edge the hours move on.
    const QRect hours = FSheet.Hours();
    QPoint inside = point;
    if (!TPlannerEvent{.When = FGrabbed}.IsWholeDay()) {
        if (point.y() < hours.top() || point.y() > hours.bottom())
            verticalScrollBar()->triggerAction(point.y() < hours.top() ? QScrollBar::SliderSingleStepSub
                                                                       : QScrollBar::SliderSingleStepAdd);
        inside.setY(std::clamp(point.y(), hours.top(), hours.bottom()));
    } else if (FSheet.Mode != pmMonth) {
        inside.setY(std::min(point.y(), hours.top() - 1));
    }
    if (const TPlannerSpan span = FSheet.SpanAt(inside); span.Start.isValid())
        DragTo(span);
}

void TPlannerView::DragTo(const TPlannerSpan &span)
{
    if (FDrag == dkDraw) {
        FChosen = {std::min(FGrabbed.Start, span.Start), std::max(FGrabbed.End, span.End)};
        viewport()->update();
        return;
    }
    TPlannerEvent *const event = CurrentEvent();
    if (!event)
        return;
    event->When = FBefore;
    const int days = int(FGrabbed.Start.date().daysTo(span.Start.date()));
    Shift(FDrag, days, int(FGrabbed.Start.time().secsTo(span.Start.time()) / 60));
}

/// Nothing gets shorter than a slot, or than a day where there are no hours.
void TPlannerView::Shift(TDragKind kind, int days, int minutes)
{
    TPlannerEvent *const event = CurrentEvent();
    if (!event)
        return;
    const bool wholeDay = event->IsWholeDay();
    const auto shifted = [&](const QDateTime &moment) { return moment.addDays(days).addSecs(minutes * 60); };
    const auto least = [&](const QDateTime &moment, int direction) {
        return wholeDay ? moment.addDays(direction) : moment.addSecs(direction * TPlannerSheet::SlotMinutes * 60);
    };
    TPlannerSpan &when = event->When;
    if (kind == dkMove)
        when = {shifted(when.Start), shifted(when.End)};
    else if (kind == dkStart)
        when.Start = std::min(shifted(when.Start), least(when.End, -1));
    else
        when.End = std::max(shifted(when.End), least(when.Start, 1));
    FChosen = when;
    Arrange();
}

/// Beside the planner there is no time to drop anything at; close to its edge the hours were moving on.
void TPlannerView::mouseReleaseEvent(QMouseEvent *event)
{
    const int edge = 3 * fontMetrics().height();
    const QRect around = viewport()->rect().adjusted(-edge, -edge, edge, edge);
    if (event->button() == Qt::LeftButton)
        EndDrag(FDragging && around.contains(event->position().toPoint()));
}

void TPlannerView::EndDrag(bool apply)
{
    const TDragKind kind = std::exchange(FDrag, dkNone);
    const bool dragged = std::exchange(FDragging, false);
    FByMouse = false;
    TPlannerEvent *const event = CurrentEvent();
    if (kind == dkNone || !dragged)
        return;
    if (kind == dkDraw) {
        if (apply)
            OnNew(TPlannerSpan(FChosen));
        return;
    }
    if (!event)
        return;
    // It stands where it is only when whoever keeps the events says so.
    const TPlannerSpan wanted = std::exchange(event->When, FBefore);
    FChosen = FBefore;
    Arrange();
    if (apply && wanted != FBefore)
        OnChange(QVariant(event->Key), wanted);
}

void TPlannerView::mouseDoubleClickEvent(QMouseEvent *event)
{
    const QPoint point = event->position().toPoint();
    if (event->button() != Qt::LeftButton)
        return;
    if (const auto *const piece = FSheet.PieceAt(point)) {
        if (OnOpen)
            OnOpen(QVariant(FSheet.Events[piece->Event].Key));
        return;
    }
    if (const QDate day = FSheet.DayTitleAt(point); day.isValid() && FSheet.Mode != pmDay) {
        SetMode(pmDay);
        SetDate(day);
        Q_EMIT DateChanged();
    } else if (const TPlannerSpan span = FSheet.SpanAt(point); span.Start.isValid() && OnNew) {
        OnNew(span);
    }
}

void TPlannerView::wheelEvent(QWheelEvent *event)
{
    if (FSheet.Mode != pmMonth)
        return QAbstractScrollArea::wheelEvent(event);
    // A touchpad tells of one step in many small parts.
    constexpr int step = QWheelEvent::DefaultDeltasPerStep;
    FWheel += event->angleDelta().y();
    if (const int steps = FWheel / step; steps != 0) {
        FWheel %= step;
        Turn(-steps);
    }
}

// Keyboard

static bool IsArrow(int key)
{
    return key == Qt::Key_Left || key == Qt::Key_Right || key == Qt::Key_Up || key == Qt::Key_Down;
}

bool TPlannerView::ChangesByKey(const QKeyEvent &event) const
{
    return IsArrow(event.key()) && (event.modifiers() & (Qt::ControlModifier | Qt::ShiftModifier)) &&
           !(event.modifiers() & Qt::AltModifier);
}

/// These keys are the calendar's own while it has the focus, whatever commands the window has for them.
bool TPlannerView::event(QEvent *event)
{
    if (event->type() == QEvent::ShortcutOverride) {
        const auto &key = static_cast<QKeyEvent &>(*event);
        const bool plain = !(key.modifiers() & ~Qt::KeypadModifier);
        const bool opens = key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
        const bool takesBack = key.key() == Qt::Key_Escape && (FDragging || !FTopic.isEmpty());
        if (ChangesByKey(key) || (plain && (IsArrow(key.key()) || opens)) || takesBack)
            event->accept();
    }
    return QAbstractScrollArea::event(event);
}

void TPlannerView::MoveChosen(QKeyEvent &event)
{
    const int key = event.key();
    const bool inMonth = FSheet.Mode == pmMonth;
    const int days = key == Qt::Key_Left              ? -1
                     : key == Qt::Key_Right           ? 1
                     : inMonth && key == Qt::Key_Up   ? -7
                     : inMonth && key == Qt::Key_Down ? 7
                                                      : 0;
    const int minutes = inMonth || days     ? 0
                        : key == Qt::Key_Up ? -TPlannerSheet::SlotMinutes
                                            : TPlannerSheet::SlotMinutes;
    if (event.modifiers() & (Qt::ControlModifier | Qt::ShiftModifier)) {
        const TPlannerEvent *const current = CurrentEvent();
        if (!current || !OnChange)
            return;
        if (!FDragging) {
            FBefore = current->When;
            FDragging = true;
        }
        FDrag = event.modifiers() & Qt::ControlModifier ? dkMove : dkEnd;
        if (FDrag == dkMove || !current->IsWholeDay() || days)
            Shift(FDrag, days, current->IsWholeDay() ? 0 : minutes);
        ShowChosen();
        return;
    }
    // From an event it goes on from the slot in which that begins.
    const QDateTime at = FChosen.Start;
    QDateTime start(at.date(), QTime(at.time().hour(),
                                     at.time().minute() / TPlannerSheet::SlotMinutes * TPlannerSheet::SlotMinutes));
    start = start.addDays(days).addSecs(minutes * 60);
    if (const QDate day = start.date();
        day < FSheet.FirstDay() || day >= FSheet.FirstDay().addDays(FSheet.DayCount())) {
        FSheet.Date = day;
        Arrange();
        Q_EMIT DateChanged();
    }
    Choose({start, start.addSecs(TPlannerSheet::SlotMinutes * 60)});
}

bool TPlannerView::TypeTopic(const QKeyEvent &event)
{
    const bool types = UseOf(event) == kuText && !(event.modifiers() & (Qt::ControlModifier | Qt::AltModifier)) &&
                       !(FTopic.isEmpty() && event.key() == Qt::Key_Space);
    if (!types && (FTopic.isEmpty() || (event.key() != Qt::Key_Backspace && event.key() != Qt::Key_Escape)))
        return false;
    FTopic = types ? FTopic + event.text() : event.key() == Qt::Key_Escape ? QString() : FTopic.chopped(1);
    ShowChosen();
    return true;
}

/// On an event, or where nobody has made one of it.
void TPlannerView::LoseTopic()
{
    if (!FTopic.isEmpty())
        TellUnplaced(*this, TakeTopic());
}

void TPlannerView::keyPressEvent(QKeyEvent *event)
{
    if (TypeTopic(*event))
        return;
    const bool plain = !(event->modifiers() & ~Qt::KeypadModifier);
    if (event->key() == Qt::Key_Escape && FDragging) // with the key held that moves the event
        return EndDrag(false);
    if (IsArrow(event->key()) && (plain || ChangesByKey(*event)))
        return MoveChosen(*event);
    if (!plain)
        return QAbstractScrollArea::keyPressEvent(event);
    switch (event->key()) {
    case Qt::Key_PageUp:
    case Qt::Key_PageDown:
        return Turn(event->key() == Qt::Key_PageUp ? -1 : 1);
    case Qt::Key_Home:
        SetDate(QDate::currentDate());
        Q_EMIT DateChanged();
        return;
    case Qt::Key_Return:
    case Qt::Key_Enter:
        if (FCurrent.isValid() && !FTopic.isEmpty())
            LoseTopic(); // he believes to be elsewhere
        else if (FCurrent.isValid() && OnOpen)
            OnOpen(FCurrent);
        else if (!FCurrent.isValid() && OnNew)
            OnNew(FChosen);
        return;
    default:
        break;
    }
    QAbstractScrollArea::keyPressEvent(event);
}

void TPlannerView::keyReleaseEvent(QKeyEvent *event)
{
    if (FDragging && !FByMouse && (event->key() == Qt::Key_Control || event->key() == Qt::Key_Shift))
        EndDrag(true);
    QAbstractScrollArea::keyReleaseEvent(event);
}

void TPlannerView::focusInEvent(QFocusEvent *event)
{
    QAbstractScrollArea::focusInEvent(event);
    viewport()->update();
}

void TPlannerView::focusOutEvent(QFocusEvent *event)
{
    EndDrag(false);
    if (event->reason() != Qt::PopupFocusReason && event->reason() != Qt::ActiveWindowFocusReason)
        LoseTopic();
    QAbstractScrollArea::focusOutEvent(event);
    viewport()->update();
}

/// Tab goes through the events in sight before it leaves.
bool TPlannerView::focusNextPrevChild(bool next)
{
    std::vector<const TPlannerEvent *> shown;
    for (const TPlannerEvent &event : FSheet.Events)
        if (IsOnSheet(event))
            shown.push_back(&event);
    std::ranges::stable_sort(shown, {}, [](const TPlannerEvent *event) { return event->When.Start; });
    int index = int(std::ranges::find(shown, FCurrent, &TPlannerEvent::Key) - shown.begin());
    if (index == int(shown.size())) // from a time to the event that follows it
        index = int(std::ranges::lower_bound(shown, FChosen.Start, {},
                                             [](const TPlannerEvent *event) { return event->When.Start; }) -
                    shown.begin()) -
                (next ? 1 : 0);
    index += next ? 1 : -1;
    if (!hasFocus() || index < 0 || index >= int(shown.size()))
        return QAbstractScrollArea::focusNextPrevChild(next);
    SetCurrentKey(QVariant(shown[index]->Key));
    return true;
}
