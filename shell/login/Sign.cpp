#include "Sign.h"

/// In a square of 100 units.
static void DrawArm(QPainter &painter, const QPointF &top, const QColor &colour)
{
    const QPointF foot(42, 88);
    painter.setPen(QPen(colour, 16, Qt::SolidLine, Qt::RoundCap));
    painter.drawLine(top, foot);
}

void DrawSign(QPainter &painter, const QRectF &place, const QColor &colour)
{
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.translate(place.topLeft());
    painter.scale(place.width() / 100, place.height() / 100);
    QColor quiet = colour;
    quiet.setAlphaF(0.5F);
    DrawArm(painter, {12, 40}, quiet);
    DrawArm(painter, {76, 31}, colour);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(SignLamp));
    painter.drawEllipse(QPointF(89, 10), 10, 10);
    painter.restore();
}

QIcon SignIcon()
{
    QIcon icon;
    for (const int side : {16, 24, 32, 48, 64, 128, 256}) {
        QPixmap picture(side, side);
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(SignGround));
        painter.drawRoundedRect(picture.rect(), side * 0.2, side * 0.2);
        const qreal margin = side * 0.14;
        DrawSign(painter, QRectF(picture.rect()).adjusted(margin, margin, -margin, -margin), Qt::white);
        painter.end();
        icon.addPixmap(picture);
    }
    return icon;
}
