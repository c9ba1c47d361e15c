#pragma once

#include <QList>

class QAction;
class QToolButton;

/// A button that drops down actions of which one is checked, and says which.
QToolButton *NewViewButton(const QString &caption, const QList<QAction *> &actions);
