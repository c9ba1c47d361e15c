#include "TFieldNote.h"

#include "Colours.h"
#include "TFormView.h"

TFieldNote::TFieldNote(QWidget *field, const QString &text) : QLabel(field->window()), FField(field)
{
    setTextFormat(Qt::PlainText);
    setText(text);
    setMargin(fontMetrics().height() / 4);
    setAttribute(Qt::WA_TransparentForMouseEvents);
    QPalette colours = palette();
    colours.setColor(QPalette::Window, GroundOf(colours, ErrorGround));
    colours.setColor(QPalette::WindowText, LegibleOn(colours.color(QPalette::Window), ErrorColour));
    setPalette(colours);
    setAutoFillBackground(true);
    for (QWidget *widget = field; widget; widget = widget->isWindow() ? nullptr : widget->parentWidget())
        widget->installEventFilter(this);
    connect(qApp, &QApplication::focusChanged, this, &TFieldNote::Follow);
    Follow();
}

bool TFieldNote::eventFilter(QObject *, QEvent *event)
{
    const QEvent::Type type = event->type();
    if (type == QEvent::Move || type == QEvent::Resize || type == QEvent::Show || type == QEvent::Hide)
        Follow();
    return false;
}

void TFieldNote::Follow()
{
    if (!FField || !FField->isVisible() || FField->window() != parentWidget())
        return hide();
    const QRect room = parentWidget()->rect();
    setWordWrap(false);
    const int wide = qMin(sizeHint().width(), qMin(room.width(), fontMetrics().averageCharWidth() * 80));
    setWordWrap(wide < sizeHint().width());
    const QSize size(wide, wordWrap() ? heightForWidth(wide) : sizeHint().height());

    const auto placeOf = [this](const QWidget *widget) {
        return widget ? QRect(widget->mapTo(parentWidget(), QPoint()), widget->size()) : QRect();
    };
    const QRect field = placeOf(FField), inUse = placeOf(parentWidget()->focusWidget());
    const int left = qMax(0, qMin(field.left(), room.width() - wide));
    const QRect places[] = {{{left, field.bottom() + 1}, size},
                            {{left, field.top() - size.height()}, size},
                            {{field.right() + 1, field.top()}, size}};
    const auto free = std::find_if(std::begin(places), std::end(places), [&](const QRect &place) {
        return room.contains(place) && !place.intersects(inUse);
    });
    QRect place = free == std::end(places) ? places[0] : *free;
    place.moveBottom(qMin(place.bottom(), room.bottom()));
    setGeometry(place);
    show();
    raise();
}

void TFieldNote::paintEvent(QPaintEvent *event)
{
    QLabel::paintEvent(event);
    QPainter painter(this);
    painter.setPen(palette().color(QPalette::WindowText));
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
}

bool TRefusal::IsTypedOn(const QKeyEvent &key)
{
    constexpr int look = 1000;
    const TKeyUse use = UseOf(key);
    if (!FLastKey.isValid() || use == kuModifier)
        return false;
    const bool leadsOn = IsPlainEnter(key) || key.key() == Qt::Key_Tab;
    if (FLastKey.elapsed() > look || (use == kuOther && !leadsOn)) {
        End();
        return false;
    }
    Begin();
    return true;
}
