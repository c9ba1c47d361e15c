#pragma once

#include <QApplication>

#include <functional>

#include "TModalResult.h"

class QKeyEvent;

/// Asks whether what somebody has typed is to be kept, the same in every window that is being closed: mrYes keeps it as
/// the window's own button does, mrNo gives it up, and mrCancel goes on typing.
inline std::function<TModalResult()> AskToKeepWork = [] { return mrNo; };

/// Something was typed there that goes with it: a long text, or cells that wait to be saved. Single lines count where
/// there are many; the few of a question are quickly typed again.
bool HoldsWork(const QWidget &window, bool alsoLines);

/// Does what still waits for more letters. Where a search or a condition has found nothing, whoever goes on doesn't
/// mean the row that happens to be current: he is led back to his text, and it is false. Else the next text replaces
/// it.
bool EndSearches(const QWidget &window);

/// Where somebody has just gone by a click, or by Alt with its letter, for whoever takes over a field that is being
/// left so; null while other keys lead on. He means that place: whatever follows from the field's value leaves the
/// keyboard there.
inline QWidget *GoneTo()
{
    const bool chooses = QGuiApplication::mouseButtons() || QGuiApplication::keyboardModifiers() == Qt::AltModifier;
    return chooses ? QApplication::focusWidget() : nullptr;
}

/// Who presses the number of the page that is in front already knows where he is.
bool NamesItsPage(const QObject &place, const QKeyEvent &key);
