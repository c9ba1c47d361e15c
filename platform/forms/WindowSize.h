#pragma once

#include <QSize>

class QWidget;

/// The one that a new window belongs above.
QWidget *WindowInUse();

/// The most that a window may measure inside its frame and title, on a screen with that much room.
QSize LargestSize(const QWidget *window, const QSize &room);
QSize LargestSize(const QWidget *window);
/// How wide a window must be for the desktop to show its whole title; very long ones are cut all the same.
int WidthForTitle(const QWidget *window);

// Windows with an object name come back in the size their user gave them, measured in lines of their type.

void RestoreWindowSize(QWidget *window);
void StoreWindowSize(const QWidget *window);
