#include "PagePainter.h"

#include <cmath>

namespace {

// Pages are drawn in 1/720 inch: a letter of 8 points is then 80 dots high, a whole number as fonts want it.
constexpr double Dots = 720.0 / 96;
constexpr double PointDots = 10;
constexpr double Unlimited = 1e6;
constexpr double SmallestLetters = 0.6; // of the size asked for
constexpr double ThinnestLine = 0.2;    // points; printers lose what is thinner
constexpr int DrawingDotsPerInch = 300;

QFont DotFont(const TReportLook &look, double scale = 1)
{
    thread_local QHash<std::pair<QString, quint32>, QFont> fonts;
    const int size = std::max(1, qRound(look.FontSize * PointDots * scale));
    const quint32 kind = quint32(size) << 3 | look.Bold << 2 | look.Italic << 1 | look.Underline;
    QFont &font = fonts[{look.FontName, kind}];
    if (font.pixelSize() != size) {
        font.setFamily(look.FontName);
        font.setPixelSize(size);
        font.setBold(look.Bold);
        font.setItalic(look.Italic);
        font.setUnderline(look.Underline);
        font.setHintingPreference(QFont::PreferNoHinting);
    }
    return font;
}

/// Digits with their signs and separators: also dates, numbers of documents and telephones.
bool IsNumberText(const QString &text)
{
    bool digits = false;
    for (const QChar c : text) {
        digits |= c.isDigit();
        if (!c.isDigit() && !c.isSpace() && !QStringView(u"+-−.,:/%").contains(c))
            return false;
    }
    return digits;
}

QString Paragraphs(QString text)
{
    return text.replace(QLatin1String("\r\n"), QLatin1String("\n"))
        .replace(QLatin1Char('\r'), QLatin1Char('\n'))
        .replace(QLatin1Char('\n'), QChar::LineSeparator);
}

/// Lines of a text, broken at a width. Everything here is in dots.
class TLines
{
public:
    TLines(const TTextLook &look, const QString &text, double width, double scale = 1)
        : FLook(look), FWidth(width), FLayout(Paragraphs(text), DotFont(look, scale))
    {
        QTextOption option(look.HAlign == TTextLook::Justify ? Qt::AlignJustify : Qt::AlignLeft);
        option.setWrapMode(look.WordWrap ? QTextOption::WrapAtWordBoundaryOrAnywhere : QTextOption::ManualWrap);
        option.setTabStopDistance(FLook.FontSize * PointDots * 4);
        FLayout.setTextOption(option);
        FLayout.beginLayout();
        for (QTextLine line = FLayout.createLine(); line.isValid(); line = FLayout.createLine()) {
            line.setLineWidth(look.WordWrap ? width : Unlimited);
            line.setPosition({0, FHeight});
            FHeight += line.height();
            FNaturalWidth = std::max(FNaturalWidth, line.naturalTextWidth());
        }
        FLayout.endLayout();
    }

    double Height() const { return FHeight; }
    double NaturalWidth() const { return FNaturalWidth; }
    int Count() const { return FLayout.lineCount(); }
    QString Text() const { return FLayout.text(); }

    /// Lines that fit into the height.
    int CountWithin(double height) const
    {
        int count = 0;
        for (double used = 0; count < Count(); ++count)
            if ((used += FLayout.lineAt(count).height()) > height + 1)
                break;
        return count;
    }
    qsizetype EndOf(int count) const
    {
        if (count == 0)
            return 0;
        const QTextLine last = FLayout.lineAt(count - 1);
        return last.textStart() + last.textLength();
    }

    void Draw(QPainter &painter, QPointF at)
    {
        for (int i = 0; i < Count(); ++i) {
            QTextLine line = FLayout.lineAt(i);
            line.setPosition({Indent(line), line.y()});
        }
        FLayout.draw(&painter, at);
    }

private:
    double Indent(const QTextLine &line) const
    {
        const double free = FWidth - line.naturalTextWidth();
        switch (FLook.HAlign) {
        case TTextLook::Right:
            return free;
        case TTextLook::Center:
            return free / 2;
        case TTextLook::Decimal:
            return std::clamp(free - Reserve() + AfterPoint(line), 0.0, std::max(0.0, free));
        default:
            return 0;
        }
    }
    /// Width kept free for the point and what follows it.
    double Reserve() const
    {
        const int places = FLook.Decimals < 0 ? 2 : FLook.Decimals;
        return places == 0 ? 0
                           : QFontMetricsF(FLayout.font())
                                 .horizontalAdvance(QLocale().decimalPoint() + QString(places, QLatin1Char('0')));
    }
    double AfterPoint(const QTextLine &line) const
    {
        const QStringView text = QStringView(FLayout.text()).mid(line.textStart(), line.textLength());
        const qsizetype point = text.lastIndexOf(QLocale().decimalPoint());
        return point < 0 ? 0 : line.naturalTextWidth() - line.cursorToX(int(line.textStart() + point));
    }

    const TTextLook &FLook;
    double FWidth;
    double FHeight = 0, FNaturalWidth = 0;
    QTextLayout FLayout;
};

double PaddedWidth(const TTextLook &look, double width)
{
    return std::max(0.0, width * Dots - 2 * look.PaddingX * PointDots);
}

/// The text as it can be shown in its box: letters made smaller, or shortened.
std::unique_ptr<TLines> Fitted(const TTextLook &look, const QString &text, QSizeF box)
{
    auto lines = std::make_unique<TLines>(look, text, box.width());
    const auto fits = [&box](const TLines &l) {
        return l.NaturalWidth() <= box.width() + 1 && (l.Count() == 1 || l.Height() <= box.height() + 1);
    };
    if (fits(*lines))
        return lines;

    const bool number = !look.WordWrap && IsNumberText(text);
    if (number || look.Shrink)
        for (double scale = 0.95; scale >= SmallestLetters; scale -= 0.05) {
            auto smaller = std::make_unique<TLines>(look, text, box.width(), scale);
            if (fits(*smaller))
                return smaller;
        }

    const QFontMetricsF metrics(DotFont(look));
    if (number) // half of a number would be another number
        return std::make_unique<TLines>(
            look,
            QString(std::max(1, int(box.width() / metrics.horizontalAdvance(QLatin1Char('#')))), QLatin1Char('#')),
            box.width());

    const int shown = std::max(1, lines->CountWithin(box.height()));
    QString kept;
    const QStringList all = look.WordWrap ? QStringList() : lines->Text().split(QChar::LineSeparator);
    if (look.WordWrap) {
        const qsizetype lastStart = lines->EndOf(shown - 1);
        kept = lines->Text().left(lastStart);
        const QString rest = lines->Text().mid(lastStart).replace(QChar::LineSeparator, QLatin1Char(' '));
        kept += metrics.elidedText(rest, Qt::ElideRight, box.width());
    } else {
        for (int i = 0; i < shown; ++i)
            kept += (i ? QString(QChar::LineSeparator) : QString()) +
                    metrics.elidedText(all[i], Qt::ElideRight, box.width());
    }
    return std::make_unique<TLines>(look, kept, box.width());
}

} // namespace

QImage ReadPicture(const QByteArray &bytes)
{
    QBuffer buffer;
    buffer.setData(bytes);
    QImageReader reader(&buffer);
    reader.setAutoTransform(true);
    if (reader.format().startsWith("svg") && !reader.size().isEmpty())
        reader.setScaledSize(reader.size() * (DrawingDotsPerInch / 96.0));
    return reader.read();
}

QSizeF TTypesetter::Measure(const TTextLook &look, const QString &text, double width)
{
    const bool upright = look.Rotation % 180 == 0;
    const TLines lines(look, text, upright ? PaddedWidth(look, width) : Unlimited);
    const QSizeF size(lines.NaturalWidth() + 2 * look.PaddingX * PointDots,
                      lines.Height() + 2 * look.PaddingY * PointDots);
    return (upright ? size : size.transposed()) / Dots;
}

qsizetype TTypesetter::LengthThatFits(const TTextLook &look, const QString &text, double width, double height)
{
    const TLines lines(look, text, PaddedWidth(look, width));
    return lines.EndOf(lines.CountWithin(height * Dots - 2 * look.PaddingY * PointDots));
}

void TTypesetter::Draw(QPainter &painter, const TTextLook &look, const QRectF &box, const QString &text)
{
    if (text.isEmpty())
        return;
    QRectF room(box.topLeft() * Dots, box.size() * Dots);
    if (look.Rotation != 0) {
        painter.save();
        painter.translate(room.center());
        painter.rotate(look.Rotation);
        const QSizeF size = look.Rotation % 180 == 0 ? room.size() : room.size().transposed();
        room = QRectF(QPointF(-size.width() / 2, -size.height() / 2), size);
    }
    room.adjust(look.PaddingX * PointDots, look.PaddingY * PointDots, -look.PaddingX * PointDots,
                -look.PaddingY * PointDots);

    const std::unique_ptr<TLines> lines = Fitted(look, text, room.size());
    const double free = room.height() - lines->Height();
    const double down = look.VAlign == TTextLook::Middle ? free / 2 : look.VAlign == TTextLook::Bottom ? free : 0;
    painter.setPen(look.TextColor);
    lines->Draw(painter, room.topLeft() + QPointF(0, lines->Count() == 1 ? down : std::max(0.0, down)));
    if (look.Rotation != 0)
        painter.restore();
}

void TPagePainter::Paint(const TPreparedPage &page)
{
    FPainter.save();
    FPainter.scale(page.Scale / Dots, page.Scale / Dots);
    FSegments.clear();
    size_t filled = 0;
    for (size_t i = 0; i < page.Items.size(); ++i) {
        if (i >= filled)
            PaintBackground(page, filled, i);
        PaintItem(page.Items[i]);
    }
    PaintFrames();
    FPainter.restore();
}

/// One rectangle for all the cells of a row that have the same colour: between single ones light would shine through.
void TPagePainter::PaintBackground(const TPreparedPage &page, size_t &upTo, size_t from)
{
    const TPageItem &first = page.Items[from];
    upTo = from + 1;
    if (first.Kind != TPageItem::TKind::Text || !FPages.Look(first.Look).Color.isValid())
        return;
    const QColor color = FPages.Look(first.Look).Color;
    float right = first.Right();
    for (; upTo < page.Items.size(); ++upTo) {
        const TPageItem &next = page.Items[upTo];
        if (next.Kind != TPageItem::TKind::Text || FPages.Look(next.Look).Color != color || next.Y != first.Y ||
            next.Height != first.Height || std::abs(next.X - right) > 0.1f)
            break;
        right = next.Right();
    }
    FPainter.fillRect(QRectF(first.X * Dots, first.Y * Dots, (right - first.X) * Dots, first.Height * Dots), color);
}

void TPagePainter::PaintItem(const TPageItem &item)
{
    switch (item.Kind) {
    case TPageItem::TKind::Text: {
        const TPrintedLook &look = FPages.Look(item.Look);
        TTypesetter::Draw(FPainter, look, QRectF(item.X, item.Y, item.Width, item.Height), item.Text);
        AddFrame(item, look);
        break;
    }
    case TPageItem::TKind::Line: {
        const TPrintedLook &look = FPages.Look(item.Look);
        FPainter.setPen(
            QPen(look.FrameColor, std::max(look.FrameWidth, ThinnestLine) * PointDots, Qt::SolidLine, Qt::FlatCap));
        FPainter.drawLine(QPointF(item.X, item.Y) * Dots, QPointF(item.Right(), item.Bottom()) * Dots);
        break;
    }
    case TPageItem::TKind::Picture:
        PaintPicture(item);
        break;
    case TPageItem::TKind::Drawing:
        PaintDrawing(item);
        break;
    }
}

void TPagePainter::PaintPicture(const TPageItem &item)
{
    const QImage image = FPages.Picture(item.Picture);
    FPainter.drawImage(QRectF(item.X * Dots, item.Y * Dots, item.Width * Dots, item.Height * Dots), image);
}

void TPagePainter::PaintDrawing(const TPageItem &item)
{
    QPicture drawing;
    drawing.setData(item.Drawing.constData(), uint(item.Drawing.size()));
    FPainter.save();
    FPainter.translate(item.X * Dots, item.Y * Dots);
    // A QPicture grows with the resolution of what it is played on; here the page's own scale says it all.
    FPainter.scale(Dots * drawing.logicalDpiX() / FPainter.device()->logicalDpiX(),
                   Dots * drawing.logicalDpiY() / FPainter.device()->logicalDpiY());
    drawing.play(&FPainter);
    FPainter.restore();
}

void TPagePainter::AddFrame(const TPageItem &item, const TPrintedLook &look)
{
    if (!look.Frame)
        return;
    const float width = float(std::max(look.FrameWidth, ThinnestLine));
    const auto add = [&](TReportLook::TFrameSide side, bool vertical, float place, float from, float to) {
        if (look.Frame & side)
            FSegments.push_back({look.FrameColor.rgba(), width, vertical, place, from, to});
    };
    add(TReportLook::Left, true, item.X, item.Y, item.Bottom());
    add(TReportLook::Right, true, item.Right(), item.Y, item.Bottom());
    add(TReportLook::Top, false, item.Y, item.X, item.Right());
    add(TReportLook::Bottom, false, item.Bottom(), item.X, item.Right());
}

void TPagePainter::PaintFrames()
{
    constexpr float near = 0.2f;
    // Places a hair apart are one line, so they are sorted by their rounded values.
    const auto key = [](const TSegment &s) {
        return std::make_tuple(s.Color, s.Width, s.Vertical, std::lround(s.Place / near), s.From);
    };
    std::sort(FSegments.begin(), FSegments.end(),
              [&key](const TSegment &a, const TSegment &b) { return key(a) < key(b); });

    std::vector<QLineF> lines;
    for (size_t i = 0; i < FSegments.size();) {
        const TSegment &first = FSegments[i];
        float to = first.To;
        size_t next = i + 1;
        for (; next < FSegments.size(); ++next) {
            const TSegment &s = FSegments[next];
            if (s.Color != first.Color || s.Width != first.Width || s.Vertical != first.Vertical ||
                std::abs(s.Place - first.Place) > 2 * near || s.From > to + near)
                break;
            to = std::max(to, s.To);
        }
        const QPointF from = first.Vertical ? QPointF(first.Place, first.From) : QPointF(first.From, first.Place);
        const QPointF end = first.Vertical ? QPointF(first.Place, to) : QPointF(to, first.Place);
        lines.push_back({from * Dots, end * Dots});

        const bool lastOfPen =
            next == FSegments.size() || FSegments[next].Color != first.Color || FSegments[next].Width != first.Width;
        if (lastOfPen) {
            FPainter.setPen(QPen(QColor::fromRgba(first.Color), first.Width * PointDots, Qt::SolidLine, Qt::SquareCap));
            FPainter.drawLines(lines.data(), int(lines.size()));
            lines.clear();
        }
        i = next;
    }
}
