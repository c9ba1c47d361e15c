#pragma once

#include <QPalette>
#include <QWidget>

// What tables, trees, their titles and edges have in common to look at. Everything grows with the type.

/// A colour of the palette with a little of another.
inline QColor Mixed(const QPalette &palette, QPalette::ColorRole base, QPalette::ColorRole other, qreal part)
{
    const QColor a = palette.color(base), b = palette.color(other);
    const auto mix = [part](int x, int y) { return int(x + (y - x) * part); };
    return {mix(a.red(), b.red()), mix(a.green(), b.green()), mix(a.blue(), b.blue())};
}
inline QColor LineColour(const QPalette &palette)
{
    return Mixed(palette, QPalette::Window, QPalette::WindowText, 0.18);
}
/// Between rows; weaker, so that the eye stays with the texts.
inline QColor RowLineColour(const QPalette &palette)
{
    return Mixed(palette, QPalette::Base, QPalette::Text, 0.09);
}
/// Between a cell's border and its text.
inline int MarginOf(const QWidget *view)
{
    return qMax(3, view->fontMetrics().height() / 3);
}
inline int IconSizeOf(const QWidget *view)
{
    return view->fontMetrics().height();
}
/// Lists may have larger type than the program.
inline int CheckBoxSizeOf(const QWidget *view)
{
    return view->fontMetrics().height() * 4 / 5;
}
