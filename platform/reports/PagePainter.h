#pragma once

#include <map>

#include "TPreparedPages.h"

class QPainter;

/// For every font of a printout: "fi" as one sign is copied from a PDF as one, and no search finds it.
void AvoidLigatures(QFont &font);

/// A picture from its bytes; drawings are turned into dots fine enough for print.
QImage ReadPicture(const QByteArray &bytes);

/// Text as typesetters treat it: lines broken between words, numbers never cut, points below each other. The engine
/// measures with it what the painter draws. Sizes are in 1/96 inch.
class TTypesetter
{
public:
    /// Size of the text with its padding; words wrap at the width when the look says so.
    static QSizeF Measure(const TTextLook &look, const QString &text, double width);
    /// The text's height alone, which is known sooner.
    static double HeightOf(const TTextLook &look, const QString &text, double width);
    /// The part of a wrapped text that fits into the height, cut between lines. May be 0 characters.
    static qsizetype LengthThatFits(const TTextLook &look, const QString &text, double width, double height);
    /// What a box shows of a text.
    struct TFitted
    {
        QString Text;
        double Scale = 1; // of the letters
        double Top = 0;   // of the first line
    };
    /// What does not fit is shortened with "…"; a number gets smaller letters, and "###" when even those don't help.
    static TFitted Fit(const TTextLook &look, QSizeF box, const QString &text);
};

/// Lines of one colour and width. Sizes are in 1/96 inch.
struct TPageLines
{
    QColor Color;
    double Width;
    QList<QLineF> Lines;
};
/// The lines and frames of a page. The same side of neighbouring cells, and those that continue it, are one line.
QList<TPageLines> LinesOf(const TPreparedPages &pages, const TPreparedPage &page);

class TLines;

/// Draws finished pages on any device. Who draws many keeps it: it knows the texts that come again.
class TPagePainter
{
public:
    TPagePainter(const TPreparedPages &pages, QPainter &painter) : FPages(pages), FPainter(painter) {}
    void Paint(const TPreparedPage &page);

private:
    void PaintBackground(const TPreparedPage &page, size_t &upTo, size_t from);
    void PaintItem(const TPageItem &item);
    void PaintText(const TPageItem &item);
    void PaintDrawing(const TPageItem &item);

    const TPreparedPages &FPages;
    QPainter &FPainter;
    /// By look and room: the cells of a column often say the same.
    std::map<std::tuple<int, double, double, QString>, std::shared_ptr<TLines>> FTexts;
};
