#pragma once

#include <QStringList>

class QWidget;

/// What of a shown window does not fit a screen of 1366x768 with a task bar: the window itself, or pages that would
/// have to be scrolled there.
QStringList TooLargeForSmallScreens(QWidget &window);
