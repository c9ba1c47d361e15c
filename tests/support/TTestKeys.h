#pragma once

#include <QStringList>

class QWidget;

/// Keys that two commands of a window have: Qt runs neither then. Hidden commands count, for they may come to light.
QStringList DoubleKeys(const QWidget &window);
