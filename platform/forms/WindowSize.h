#pragma once

class QWidget;

/// The one that a new window belongs above.
QWidget *WindowInUse();

// Windows with an object name come back in the size their user gave them, measured in lines of their type.

void RestoreWindowSize(QWidget *window);
void StoreWindowSize(const QWidget *window);
