#pragma once

#include <QColor>

class QPalette;

// The program and its users name colours as they look on white paper. These make them fit the desktop's palette.

bool IsDark(const QPalette &palette);
/// From 1 for equal colours to 21 for black on white.
qreal Contrast(const QColor &a, const QColor &b);
/// That colour, as much darker or lighter as it takes to read it on the ground.
QColor LegibleOn(const QColor &ground, const QColor &text);
/// Behind a row or a note: a tint, which leaves the text on it legible.
QColor GroundOf(const QPalette &palette, const QColor &colour);
/// The colour of what explains and is no data: quieter than the text.
QColor HintColour(const QPalette &palette);

/// Behind what is not in the database yet, and behind the reason of a refusal.
constexpr QColor UnsavedGround(0xff, 0xf3, 0xc4), ErrorGround(0xff, 0xdd, 0xd9);
constexpr QColor ErrorColour(0xb7, 0x1c, 0x1c);
