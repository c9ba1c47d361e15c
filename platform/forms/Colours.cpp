#include "Colours.h"

#include <cmath>

constexpr qreal LeastContrast = 4.5; // for type of the usual size

static QColor Between(const QColor &a, const QColor &b, qreal part)
{
    const auto mix = [part](int x, int y) { return qRound(x + (y - x) * part); };
    return {mix(a.red(), b.red()), mix(a.green(), b.green()), mix(a.blue(), b.blue())};
}

static qreal Luminance(const QColor &colour)
{
    const auto linear = [](qreal part) {
        return part <= 0.04045 ? part / 12.92 : std::pow((part + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * linear(colour.redF()) + 0.7152 * linear(colour.greenF()) + 0.0722 * linear(colour.blueF());
}

bool IsDark(const QPalette &palette)
{
    return palette.color(QPalette::Base).lightness() < palette.color(QPalette::Text).lightness();
}

qreal Contrast(const QColor &a, const QColor &b)
{
    const qreal ratio = (Luminance(a) + 0.05) / (Luminance(b) + 0.05);
    return qMax(ratio, 1 / ratio);
}

/// The first colour on the way from one to the other that stands out enough against the third.
static QColor FirstLegible(const QColor &from, const QColor &to, const QColor &against, qreal contrast)
{
    constexpr int steps = 20;
    for (int step = 0; step < steps; ++step)
        if (const QColor colour = Between(from, to, qreal(step) / steps); Contrast(colour, against) >= contrast)
            return colour;
    return to;
}

QColor LegibleOn(const QColor &ground, const QColor &text)
{
    const QColor farthest = Contrast(ground, Qt::black) > Contrast(ground, Qt::white) ? Qt::black : Qt::white;
    return FirstLegible(text, farthest, ground, LeastContrast);
}

QColor GroundOf(const QPalette &palette, const QColor &colour)
{
    const QColor base = palette.color(QPalette::Base), text = palette.color(QPalette::Text);
    // Of a pale colour it is the hue that tells: on a dark ground it would only be grey.
    const bool isPale = IsDark(palette) && colour.lightness() > 127;
    const QColor tint =
        isPale ? Between(base, QColor::fromHsl(colour.hslHue(), colour.hslSaturation(), 127), 0.25) : colour;
    return FirstLegible(tint, base, text, qMin(2 * LeastContrast, Contrast(base, text) * 0.6));
}

QColor HintColour(const QPalette &palette)
{
    const QColor ground = palette.color(QPalette::Window);
    return LegibleOn(ground, Between(ground, palette.color(QPalette::Text), 0.6));
}
