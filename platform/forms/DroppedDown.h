#pragma once

#include <QElapsedTimer>

#include <functional>

class QEvent;
class QMouseEvent;
class QWidget;

// What has dropped down from a field floats over the window. Qt gives it all clicks and keys, and lets none go further.

/// A click beside the list is meant for what lies there, unless that is the field from which it has dropped: the list
/// closes, what was chosen in it is taken, and the click goes on. False when it is for the list.
bool PressedBeside(
    QWidget &list, const QMouseEvent &press, const QWidget *field = nullptr, const std::function<void()> &take = [] {});

/// The same for Tab, for commands and for Alt with the letter of another field.
bool GoesBeyond(
    QEvent &event, QWidget &list, QWidget &field, const std::function<void()> &take = [] {});

/// Since Escape has only taken back what was typed into one, until another key follows.
inline QElapsedTimer TakenBack;

/// A click that came for such a list goes to what lies there now.
void PassOn(const QMouseEvent &press);
