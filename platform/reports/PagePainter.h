#pragma once

#include "TPreparedPages.h"

class QPainter;
class QTextLayout;

/// A picture from its bytes; drawings are turned into dots fine enough for print.
QImage ReadPicture(const QByteArray &bytes);

/// Text as typesetters treat it: lines broken between words, numbers never cut, points below each other. The engine
/// measures with it what the painter draws. Sizes are in 1/96 inch.
class TTypesetter
{
public:
    /// Size of the text with its padding; words wrap at the width when the look says so.
    static QSizeF Measure(const TTextLook &look, const QString &text, double width);
    /// The part of a wrapped text that fits into the height, cut between lines. May be 0 characters.
    static qsizetype LengthThatFits(const TTextLook &look, const QString &text, double width, double height);
    /// What does not fit is shortened with "…"; a number gets smaller letters, and "###" when even those don't help.
    static void Draw(QPainter &painter, const TTextLook &look, const QRectF &box, const QString &text);
};

/// Draws finished pages on any device. Frames of neighbouring cells become single lines.
class TPagePainter
{
public:
    TPagePainter(const TPreparedPages &pages, QPainter &painter) : FPages(pages), FPainter(painter) {}
    void Paint(const TPreparedPage &page);

private:
    struct TSegment
    {
        QRgb Color;
        float Width;
        bool Vertical;
        float Place; // across
        float From, To;
    };
    void PaintItem(const TPageItem &item);
    void PaintBackground(const TPreparedPage &page, size_t &upTo, size_t from);
    void PaintPicture(const TPageItem &item);
    void PaintDrawing(const TPageItem &item);
    void AddFrame(const TPageItem &item, const TPrintedLook &look);
    void PaintFrames();

    const TPreparedPages &FPages;
    QPainter &FPainter;
    std::vector<TSegment> FSegments;
};
