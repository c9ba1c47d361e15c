#pragma once

#include <QIcon>

class QPainter;
class QRectF;

// The product's sign: a "V" that is also a check mark, under the signal lamp of a machine.

void DrawSign(QPainter &painter, const QRectF &place, const QColor &colour);
/// On its dark ground, for windows and task bars.
QIcon SignIcon();

// The sign's colours.
inline constexpr QRgb SignGround = 0xff12323f, SignDepth = 0xff0a1f28, SignLamp = 0xfff2a93b;
