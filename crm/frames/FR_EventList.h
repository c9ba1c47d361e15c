#pragma once

#include <QList>

class QAction;
class QWidget;
class TFRGridView;
struct TCommand;

// What the frames that list events have in common.

/// The list fills the frame, with these commands in its menu and the first of them on a bar above it. Their keys work
/// inside the frame.
QList<QAction *> FillEventFrame(QWidget &frame, TFRGridView &list, const QList<TCommand> &commands, int onBar);
