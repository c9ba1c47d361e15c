#include "ListKeys.h"

TListKeys::TListKeys(QWidget *field, QAbstractItemView *list) : QObject(field), FList(list)
{
    field->installEventFilter(this);
    list->setFocusProxy(field);
}

bool TListKeys::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::KeyPress)
        return QObject::eventFilter(watched, event);
    const auto *const pressed = static_cast<QKeyEvent *>(event);
    const int key = pressed->key();
    // A blank belongs to the text; with Ctrl or Shift it ticks the row.
    if (key == Qt::Key_Space && pressed->modifiers() & (Qt::ControlModifier | Qt::ShiftModifier)) {
        QKeyEvent tick(event->type(), key, Qt::NoModifier);
        QCoreApplication::sendEvent(FList, &tick);
        return true;
    }
    if (key != Qt::Key_Up && key != Qt::Key_Down && key != Qt::Key_PageUp && key != Qt::Key_PageDown)
        return false;
    QCoreApplication::sendEvent(FList, event);
    return true;
}
