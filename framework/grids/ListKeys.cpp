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
    const int key = static_cast<QKeyEvent *>(event)->key();
    if (key != Qt::Key_Up && key != Qt::Key_Down && key != Qt::Key_PageUp && key != Qt::Key_PageDown)
        return false;
    QCoreApplication::sendEvent(FList, event);
    return true;
}
