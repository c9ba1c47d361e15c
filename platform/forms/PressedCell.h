#pragma once

#include <QModelIndex>

class QAbstractItemView;
class QMouseEvent;
class QObject;
class QPoint;

// Qt moves the keyboard before a table gets the press of a mouse, and the field that is left may move the table's rows
// or read them anew. The press is for what was seen under the mouse.

/// Before the keyboard moves.
void SeePress(const QObject &receiver, const QMouseEvent &press);
/// By the table that now gets it. Invalid when it was beside the rows, or its row is gone.
QModelIndex PressedCell(const QAbstractItemView &table, const QPoint &point);
/// The mouse still holds the press, and points at a row that has come there by itself: who slips doesn't mean it.
bool IsSlip(const QObject &receiver, const QMouseEvent &move);
