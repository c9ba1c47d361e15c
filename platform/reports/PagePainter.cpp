#include "PagePainter.h"

#include <QImageReader>
#include <QTextLine>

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
        AvoidLigatures(font);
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

/// Nobody wants to read "sp. z" at the end of a line and "o.o." on the next one.
QString Paragraphs(QString text)
{
    static const QRegularExpression company(QStringLiteral("\\b(sp\\.) (z) (o\\.o\\.)"),
                                            QRegularExpression::CaseInsensitiveOption);
    if (text.contains(QLatin1String("o.o."), Qt::CaseInsensitive)) // seldom, and sooner known
        text.replace(company, QStringLiteral("\\1\u00a0\\2\u00a0\\3"));
    return text.replace(QLatin1String("\r\n"), QLatin1String("\n"))
        .replace(QLatin1Char('\r'), QLatin1Char('\n'))
        .replace(QLatin1Char('\n'), QChar::LineSeparator);
}

} // namespace

/// Lines of a text, broken at a width. Everything here is in dots.
class TLines
{
public:
    TLines(const TTextLook &look, const QString &text, double width, double scale = 1)
        : Scale(scale), FAlign(look.HAlign), FDecimals(look.Decimals), FWidth(width),
          FLayout(Paragraphs(text), DotFont(look, scale))
    {
        QTextOption option(look.HAlign == TTextLook::Justify ? Qt::AlignJustify : Qt::AlignLeft);
        option.setWrapMode(look.WordWrap ? QTextOption::WrapAtWordBoundaryOrAnywhere : QTextOption::ManualWrap);
        option.setTabStopDistance(look.FontSize * PointDots * 4);
        FLayout.setTextOption(option);
        FLayout.setCacheEnabled(true); // else it shapes the letters again to draw them
        FLayout.beginLayout();
        for (QTextLine line = FLayout.createLine(); line.isValid(); line = FLayout.createLine()) {
            line.setLineWidth(look.WordWrap ? width : Unlimited);
            line.setPosition({0, FHeight});
            FHeight += line.height();
            FNaturalWidth = std::max(FNaturalWidth, line.naturalTextWidth());
        }
        FLayout.endLayout();
    }

    const double Scale; // of the letters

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
        switch (FAlign) {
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
        const int places = FDecimals < 0 ? 2 : FDecimals;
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

    TTextLook::THAlign FAlign;
    int FDecimals;
    double FWidth;
    double FHeight = 0, FNaturalWidth = 0;
    QTextLayout FLayout;
};

namespace {

double PaddedWidth(const TTextLook &look, double width)
{
    return std::max(0.0, width * Dots - 2 * look.PaddingX * PointDots);
}

/// The widths of a font's Latin letters. They tell that a text is one line much sooner than setting it does.
class TLetters
{
public:
    explicit TLetters(const TTextLook &look) : LineHeight(TLines(look, QStringLiteral("x"), Unlimited).Height())
    {
        const QFontMetricsF metrics(DotFont(look));
        const QRawFont own = QRawFont::fromFont(DotFont(look)); // letters lent by another font may be higher
        for (char16_t c = 0; c < FWidths.size(); ++c)
            FWidths[c] =
                QChar::isPrint(c) && own.supportsCharacter(QChar(c)) ? metrics.horizontalAdvance(QChar(c)) : Unlimited;
    }

    static const TLetters &Of(const TTextLook &look)
    {
        thread_local std::map<std::tuple<double, bool, bool, QString>, TLetters> known;
        return known.try_emplace({look.FontSize, look.Bold, look.Italic, look.FontName}, look).first->second;
    }

    const double LineHeight;

    bool SurelyFits(const QString &text, double width) const
    {
        constexpr double kerning = 1.05; // some pairs stand further apart than their letters are wide
        double sum = 0;
        for (const QChar c : text)
            sum += c.unicode() < FWidths.size() ? FWidths[c.unicode()] : Unlimited;
        return sum * kerning < width;
    }

private:
    std::array<double, 0x180> FWidths;
};

TTextLook WithoutWrap(TTextLook look)
{
    look.WordWrap = false;
    return look;
}

/// As much of a text as its box holds, ending in "…".
QString Shortened(const TLines &lines, const TTextLook &look, QSizeF box)
{
    const QFontMetricsF metrics(DotFont(look, lines.Scale));
    const int shown = std::max(1, lines.CountWithin(box.height()));
    if (look.WordWrap) {
        const qsizetype lastLine = lines.EndOf(shown - 1);
        const QString rest = lines.Text().mid(lastLine).replace(QChar::LineSeparator, u' ');
        return lines.Text().left(lastLine) + metrics.elidedText(rest, Qt::ElideRight, box.width());
    }
    QStringList kept = lines.Text().split(QChar::LineSeparator).mid(0, shown);
    for (QString &line : kept)
        line = metrics.elidedText(line, Qt::ElideRight, box.width());
    return kept.join(QChar::LineSeparator);
}

/// The text as it can be shown in its box.
std::unique_ptr<TLines> Fitted(const TTextLook &look, const QString &text, QSizeF box)
{
    const auto fits = [&box](const TLines &l) {
        return l.NaturalWidth() <= box.width() + 1 && (l.Count() == 1 || l.Height() <= box.height() + 1);
    };
    auto lines = std::make_unique<TLines>(look, text, box.width());
    // Lists of numbers may be broken at their blanks, a single number may not.
    const bool number = IsNumberText(text) && !(look.WordWrap && text.contains(u' '));
    if (fits(*lines) && !(number && lines->Count() > 1))
        return lines;

    const TTextLook whole = WithoutWrap(look);
    if (number || look.Shrink)
        for (double scale = 0.95; scale >= SmallestLetters; scale -= 0.05) {
            lines = std::make_unique<TLines>(number ? whole : look, text, box.width(), scale);
            if (fits(*lines))
                return lines;
        }
    if (!number)
        return std::make_unique<TLines>(look, Shortened(*lines, look, box), box.width(), lines->Scale);
    // Half of a number would be another number.
    const double sign = QFontMetricsF(DotFont(look)).horizontalAdvance(u'#');
    return std::make_unique<TLines>(look, QString(std::max(1, int(box.width() / sign)), u'#'), box.width());
}

double TopOf(const TLines &lines, const TTextLook &look, double height)
{
    const double free = height - lines.Height();
    const double top = look.VAlign == TTextLook::Middle ? free / 2 : look.VAlign == TTextLook::Bottom ? free : 0;
    return lines.Count() == 1 ? top : std::max(0.0, top);
}

} // namespace

/// Letters with any space between them are not joined; this one is the least there is, and nobody sees it.
void AvoidLigatures(QFont &font)
{
    font.setLetterSpacing(QFont::AbsoluteSpacing, 1.0 / 64);
}

QImage ReadPicture(const QByteArray &bytes)
{
    QBuffer buffer;
    buffer.setData(bytes);
    QImageReader reader(&buffer);
    reader.setAutoTransform(true);
    if (reader.format().startsWith("svg")) {
        // A drawing may name further files. Nobody has looked whether it may have them.
        static const QRegularExpression outside(QStringLiteral(R"(href\s*=\s*["'](?!\s*(?:data:|#)))"));
        const bool readable = reader.format() == "svg" && !bytes.contains('\0'); // neither packed nor in 16 bits
        if (!readable || QString::fromUtf8(bytes).contains(outside))
            return {};
        if (!reader.size().isEmpty())
            reader.setScaledSize(reader.size() * (DrawingDotsPerInch / 96.0));
    }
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

double TTypesetter::HeightOf(const TTextLook &look, const QString &text, double width)
{
    const TLetters &letters = TLetters::Of(look);
    if (look.Rotation == 0 && letters.SurelyFits(text, PaddedWidth(look, width)))
        return (letters.LineHeight + 2 * look.PaddingY * PointDots) / Dots;
    return Measure(look, text, width).height();
}

qsizetype TTypesetter::LengthThatFits(const TTextLook &look, const QString &text, double width, double height)
{
    const TLines lines(look, text, PaddedWidth(look, width));
    return lines.EndOf(lines.CountWithin(height * Dots - 2 * look.PaddingY * PointDots));
}

TTypesetter::TFitted TTypesetter::Fit(const TTextLook &look, QSizeF box, const QString &text)
{
    const QSizeF room = box * Dots - QSizeF(look.PaddingX, look.PaddingY) * (2 * PointDots);
    const std::unique_ptr<TLines> lines = Fitted(look, text, room);
    return {lines->Text().replace(QChar::LineSeparator, u'\n'), lines->Scale,
            (TopOf(*lines, look, room.height()) + look.PaddingY * PointDots) / Dots};
}

namespace {

/// A piece of a line. Its place is rounded to a tenth, so that the same side of two cells is the same line.
struct TSegment
{
    QRgb Color;
    int Width; // hundredths of a point
    bool Vertical;
    int Place; // across
    int From, To;
    auto operator<=>(const TSegment &) const = default;
    bool SamePen(const TSegment &other) const { return Color == other.Color && Width == other.Width; }
    bool SameLine(const TSegment &other) const
    {
        return SamePen(other) && Vertical == other.Vertical && Place == other.Place;
    }
};

int Hundredths(double width)
{
    return int(std::max(width, ThinnestLine) * 100);
}

void AddFrame(const TPageItem &item, const TPrintedLook &look, std::vector<TSegment> &segments)
{
    const auto tenths = [](float place) { return int(place * 10 + 0.5f); };
    const int left = tenths(item.X), top = tenths(item.Y), right = tenths(item.Right()), bottom = tenths(item.Bottom());
    const int width = Hundredths(look.FrameWidth);
    const QRgb color = look.FrameColor.rgba();
    if (look.Frame & TReportLook::Left)
        segments.push_back({color, width, true, left, top, bottom});
    if (look.Frame & TReportLook::Right)
        segments.push_back({color, width, true, right, top, bottom});
    if (look.Frame & TReportLook::Top)
        segments.push_back({color, width, false, top, left, right});
    if (look.Frame & TReportLook::Bottom)
        segments.push_back({color, width, false, bottom, left, right});
}

} // namespace

QList<TPageLines> LinesOf(const TPreparedPages &pages, const TPreparedPage &page)
{
    QList<TPageLines> result;
    std::vector<TSegment> segments;
    for (const TPageItem &item : page.Items) {
        if (item.Look < 0)
            continue;
        const TPrintedLook &look = pages.Look(item.Look);
        if (item.Kind == TPageItem::TKind::Line)
            result += {look.FrameColor,
                       Hundredths(look.FrameWidth) / 75.0,
                       {QLineF(item.X, item.Y, item.Right(), item.Bottom())}};
        else if (look.Frame)
            AddFrame(item, look, segments);
    }
    std::sort(segments.begin(), segments.end());
    for (auto first = segments.cbegin(); first != segments.cend();) {
        int to = first->To;
        auto next = std::next(first);
        for (; next != segments.cend() && next->SameLine(*first) && next->From <= to + 1; ++next)
            to = std::max(to, next->To);
        if (first == segments.cbegin() || !std::prev(first)->SamePen(*first))
            result += {QColor::fromRgba(first->Color), first->Width / 75.0, {}};
        const double place = first->Place / 10.0, from = first->From / 10.0, end = to / 10.0;
        result.last().Lines += first->Vertical ? QLineF(place, from, place, end) : QLineF(from, place, end, place);
        first = next;
    }
    return result;
}

void TPagePainter::Paint(const TPreparedPage &page)
{
    constexpr size_t most = 4000; // some megabytes
    if (FTexts.size() > most)
        FTexts.clear();
    FPainter.save();
    FPainter.scale(page.Scale / Dots, page.Scale / Dots);
    FPainter.setPen(Qt::black);
    size_t filled = 0;
    for (size_t i = 0; i < page.Items.size(); ++i) {
        if (i >= filled)
            PaintBackground(page, filled, i);
        PaintItem(page.Items[i]);
    }
    FPainter.scale(Dots, Dots);
    for (const TPageLines &lines : LinesOf(FPages, page)) {
        FPainter.setPen(QPen(lines.Color, lines.Width, Qt::SolidLine, Qt::SquareCap));
        FPainter.drawLines(lines.Lines);
    }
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
    const QRectF box(item.X, item.Y, item.Width, item.Height);
    switch (item.Kind) {
    case TPageItem::TKind::Text:
        PaintText(item);
        break;
    case TPageItem::TKind::Picture:
        FPainter.drawImage(QRectF(box.topLeft() * Dots, box.size() * Dots), FPages.Picture(item.Picture));
        break;
    case TPageItem::TKind::Drawing:
        PaintDrawing(item);
        break;
    case TPageItem::TKind::Line: // drawn with the frames
        break;
    }
}

void TPagePainter::PaintText(const TPageItem &item)
{
    if (item.Text.isEmpty())
        return;
    const TTextLook &look = FPages.Look(item.Look);
    QRectF room(item.X * Dots, item.Y * Dots, item.Width * Dots, item.Height * Dots);
    if (look.Rotation != 0) {
        FPainter.save();
        FPainter.translate(room.center());
        FPainter.rotate(look.Rotation);
        const QSizeF size = look.Rotation % 180 == 0 ? room.size() : room.size().transposed();
        room = QRectF(QPointF(-size.width() / 2, -size.height() / 2), size);
    }
    room.adjust(look.PaddingX * PointDots, look.PaddingY * PointDots, -look.PaddingX * PointDots,
                -look.PaddingY * PointDots);

    std::shared_ptr<TLines> &lines = FTexts[{item.Look, room.width(), room.height(), item.Text}];
    if (!lines)
        lines = Fitted(look, item.Text, room.size());
    if (FPainter.pen().color() != look.TextColor)
        FPainter.setPen(look.TextColor);
    lines->Draw(FPainter, room.topLeft() + QPointF(0, TopOf(*lines, look, room.height())));
    if (look.Rotation != 0)
        FPainter.restore();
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
