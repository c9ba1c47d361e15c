#include "DroppedDown.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QMouseEvent>
#include <QWindow>

#include "PressedCell.h"

void PassOn(const QMouseEvent &press)
{
    const QPoint place = press.globalPosition().toPoint();
    const QPointer<QWidget> below = QApplication::widgetAt(place);
    const QWidget *const modal = QApplication::activeModalWidget();
    if (!below || (modal && below->window() != modal)) // it looks out beyond its window
        return;
    QWidget *entered = below; // Qt moves the keyboard for the desktop's own clicks alone
    while (!(entered->focusPolicy() & Qt::ClickFocus) && !entered->isWindow())
        entered = entered->parentWidget();
    if (entered->focusPolicy() & Qt::ClickFocus && entered->isEnabled())
        entered->setFocus(Qt::MouseFocusReason);
    if (QWindow *const window = below ? below->window()->windowHandle() : nullptr) { // at once: the release may be next
        QMouseEvent same(press.type(), window->mapFromGlobal(place), place, press.button(), press.buttons(),
                         press.modifiers());
        same.setTimestamp(press.timestamp());
        QCoreApplication::sendEvent(window, &same);
    }
}

bool PressedBeside(QWidget &list, const QMouseEvent &press, const QWidget *field, const std::function<void()> &take)
{
    const QPoint place = press.globalPosition().toPoint();
    const auto *const rows = qobject_cast<const QAbstractItemView *>(&list);
    const QPoint inRows = rows ? rows->viewport()->mapFromGlobal(place) : QPoint();
    const bool isBelowLast = rows && rows->viewport()->rect().contains(inRows) && !rows->indexAt(inRows).isValid();
    if (list.rect().contains(list.mapFromGlobal(place)) && !isBelowLast)
        return false;
    list.setAttribute(Qt::WA_NoMouseReplay); // on some desktops Qt would do the same
    list.hide();
    const QPointer<QWidget> below = QApplication::widgetAt(place);
    if (below)
        SeePress(*below, press);
    take();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest); // another field may be there now
    if (!field || !field->isAncestorOf(below))
        PassOn(press);
    return true;
}

/// A command, as Insert for a new row or Ctrl+Down to the next record, or Alt with a letter, which goes to another
/// field. Of those with Ctrl the field has its own.
static bool LeadsElsewhere(const QKeyEvent &key, QObject &field)
{
    if (key.key() == Qt::Key_Insert ||
        (key.modifiers().testFlag(Qt::ControlModifier) && (key.key() == Qt::Key_Up || key.key() == Qt::Key_Down)))
        return true;
    if (!key.modifiers().testFlag(Qt::ControlModifier) || key.key() < Qt::Key_0 || key.key() > Qt::Key_Z)
        return (key.key() >= Qt::Key_F1 && key.key() <= Qt::Key_F35 && key.key() != Qt::Key_F4) ||
               (key.modifiers().testFlag(Qt::AltModifier) && !key.text().isEmpty());
    QKeyEvent asked(QEvent::ShortcutOverride, key.key(), key.modifiers(), key.text());
    asked.ignore();
    field.event(&asked);
    return !asked.isAccepted();
}

bool GoesBeyond(QEvent &event, QWidget &list, QWidget &field, const std::function<void()> &take)
{
    if (event.type() == QEvent::MouseButtonPress)
        return PressedBeside(list, static_cast<QMouseEvent &>(event), &field, take);
    if (event.type() != QEvent::ShortcutOverride && event.type() != QEvent::KeyPress)
        return false;
    const auto &key = static_cast<QKeyEvent &>(event);
    const bool isTab = event.type() == QEvent::KeyPress && (key.key() == Qt::Key_Tab || key.key() == Qt::Key_Backtab);
    if (!isTab && !(event.type() == QEvent::ShortcutOverride && LeadsElsewhere(key, field)))
        return false;
    const QPointer<QWidget> left = &field;
    list.hide();
    take();
    if (isTab && left)
        QCoreApplication::sendEvent(left, &event);
    return isTab; // a command's key finds it now
}
