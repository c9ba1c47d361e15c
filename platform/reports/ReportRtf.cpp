#include "PagePainter.h"
#include "ReportExportTools.h"
#include "RtfText.h"

using namespace ReportExport;

namespace {

constexpr double Twips = 1440.0 / 96;
constexpr float Overlap = 1; // overlaps that are no neighbourhood

/// A page as rows of a table: what stands side by side becomes cells, what stands below each other in one cell becomes
/// its paragraphs. So everything can be read and changed in the order it was printed.
struct TCell
{
    float Left, Right;
    std::vector<const TPageItem *> Items;
};

struct TRow
{
    float Top, Bottom;
    std::vector<TCell> Cells;
};

std::vector<TCell> CellsOf(std::vector<const TPageItem *> items)
{
    std::sort(items.begin(), items.end(), [](auto *a, auto *b) { return a->X < b->X; });
    std::vector<TCell> cells;
    for (const TPageItem *item : items) {
        if (cells.empty() || item->X >= cells.back().Right - Overlap)
            cells.push_back({item->X, item->Right(), {}});
        cells.back().Right = std::max(cells.back().Right, item->Right());
        cells.back().Items.push_back(item);
    }
    for (TCell &cell : cells)
        std::stable_sort(cell.Items.begin(), cell.Items.end(), [](auto *a, auto *b) { return a->Y < b->Y; });
    return cells;
}

std::vector<TRow> RowsOf(const TPreparedPage &page)
{
    std::vector<const TPageItem *> items;
    for (const TPageItem &item : page.Items)
        if (item.Kind != TPageItem::TKind::Line)
            items.push_back(&item);
    std::stable_sort(items.begin(), items.end(), [](auto *a, auto *b) { return a->Y < b->Y; });
    std::vector<TRow> rows;
    std::vector<std::vector<const TPageItem *>> contents;
    for (const TPageItem *item : items) {
        if (rows.empty() || item->Y >= rows.back().Bottom - Overlap) {
            rows.push_back({item->Y, item->Bottom(), {}});
            contents.emplace_back();
        }
        rows.back().Bottom = std::max(rows.back().Bottom, item->Bottom());
        contents.back().push_back(item);
    }
    for (size_t i = 0; i < rows.size(); ++i)
        rows[i].Cells = CellsOf(contents[i]);
    return rows;
}

class TRtfWriter
{
public:
    explicit TRtfWriter(const TPreparedPages &pages) : FPages(pages) {}

    /// Fonts and colours stand before the text, so every page is looked through for them first.
    QByteArray Head(const QList<int> &chosen)
    {
        for (const int index : chosen)
            for (const TPageItem &item : FPages.Page(index).Items)
                if (item.Look >= 0)
                    Learn(FPages.Look(item.Look));
        QByteArray text = "{\\rtf1\\ansi\\ansicpg1250\\deff0\\uc1\n{\\fonttbl";
        for (qsizetype i = 0; i < FFonts.size(); ++i)
            text += "{\\f" + QByteArray::number(i) + "\\fcharset238 " + RtfEscaped(FFonts[i]) + ";}";
        text += "}\n{\\colortbl;";
        for (const QRgb color : FColors)
            text += "\\red" + QByteArray::number(qRed(color)) + "\\green" + QByteArray::number(qGreen(color)) +
                    "\\blue" + QByteArray::number(qBlue(color)) + ';';
        return text + "}\n{\\info{\\title " + RtfEscaped(FPages.Title) + "}}\n";
    }

    QByteArray Page(int index, bool first) const
    {
        const TPreparedPage page = FPages.Page(index);
        const std::vector<TRow> rows = RowsOf(page);
        float left = page.Width / page.Scale;
        for (const TRow &row : rows)
            left = std::min(left, row.Cells.front().Left);
        const float top = rows.empty() ? 0 : rows.front().Top;
        const auto twips = [&page](float length) { return QByteArray::number(qRound(length * page.Scale * Twips)); };

        QByteArray text = first ? "\\sectd" : "\\sect\\sectd";
        text += "\\sbkpage\\pgwsxn" + twips(page.Width / page.Scale) + "\\pghsxn" + twips(page.Height / page.Scale) +
                "\\marglsxn" + twips(left) + "\\margrsxn0\\margtsxn" + twips(top) + "\\margbsxn0\n" +
                Gap("20"); // a table alone does not begin a page
        float bottom = top;
        for (const TRow &row : rows) {
            if (row.Top > bottom + Overlap)
                text += Gap(twips(row.Top - bottom));
            text += Row(row, left, twips);
            bottom = row.Bottom;
        }
        return text + "\\pard\\sl-20\\slmult0\\fs2";
    }

private:
    /// An empty paragraph of that height.
    static QByteArray Gap(const QByteArray &twips) { return "\\pard\\sl-" + twips + "\\slmult0\\fs2\\par\n"; }

    void Learn(const TPrintedLook &look)
    {
        if (!FFonts.contains(look.FontName))
            FFonts += look.FontName;
        for (const QColor &color : {look.TextColor, look.Color, look.FrameColor})
            if (color.isValid() && !FColors.contains(color.rgb()))
                FColors += color.rgb();
    }
    QByteArray ColorOf(const QColor &color) const { return QByteArray::number(FColors.indexOf(color.rgb()) + 1); }

    template <class T>
    QByteArray Row(const TRow &row, float left, const T &twips) const
    {
        QByteArray text =
            "\\trowd\\trgaph0\\trleft" + twips(row.Cells.front().Left - left) + "\\trrh" + twips(row.Bottom - row.Top);
        QByteArray contents;
        for (size_t i = 0; i < row.Cells.size(); ++i) {
            const TCell &cell = row.Cells[i];
            // Cells follow each other without gaps: a cell reaches to where the next one begins.
            const float right = i + 1 < row.Cells.size() ? row.Cells[i + 1].Left : cell.Right;
            text += CellFrame(cell) + "\\cellx" + twips(right - left);
            bool any = false;
            for (const TPageItem *item : cell.Items)
                if (item->Kind != TPageItem::TKind::Text || !item->Text.isEmpty())
                    contents += (std::exchange(any, true) ? "\\par\n" : "") + Item(*item, twips);
            if (!any)
                contents += "\\pard\\intbl";
            contents += "\\cell\n";
        }
        return text + '\n' + contents + "\\row\n";
    }

    QByteArray CellFrame(const TCell &cell) const
    {
        const auto framed = std::find_if(cell.Items.begin(), cell.Items.end(), [&](const TPageItem *item) {
            return item->Look >= 0 && (cell.Items.size() == 1 || FPages.Look(item->Look).Frame);
        });
        if (framed == cell.Items.end())
            return {};
        const TPrintedLook &look = FPages.Look((*framed)->Look);
        QByteArray text = look.VAlign == TTextLook::Middle   ? "\\clvertalc"
                          : look.VAlign == TTextLook::Bottom ? "\\clvertalb"
                                                             : "";
        const QByteArray line = "\\brdrs\\brdrw" + QByteArray::number(std::max(1, qRound(look.FrameWidth * 20))) +
                                "\\brdrcf" + ColorOf(look.FrameColor);
        for (const auto &[side, name] : {std::pair(TReportLook::Top, "\\clbrdrt"),
                                         {TReportLook::Left, "\\clbrdrl"},
                                         {TReportLook::Bottom, "\\clbrdrb"},
                                         {TReportLook::Right, "\\clbrdrr"}})
            if (look.Frame & side)
                text += name + line;
        return look.Color.isValid() ? text + "\\clcbpat" + ColorOf(look.Color) : text;
    }

    template <class T>
    QByteArray Item(const TPageItem &item, const T &twips) const
    {
        if (item.Kind != TPageItem::TKind::Text)
            return "\\pard\\intbl{\\pict\\pngblip\\picwgoal" + twips(item.Width) + "\\pichgoal" + twips(item.Height) +
                   '\n' + PngOf(FPages, item).toHex() + "}";
        const TPrintedLook &look = FPages.Look(item.Look);
        static const char *const alignments[] = {"\\ql", "\\qr", "\\qc", "\\qj", "\\qr"};
        const QByteArray padding = QByteArray::number(qRound(look.PaddingX * 20));
        return QByteArray("\\pard\\intbl") + alignments[look.HAlign] + "\\li" + padding + "\\ri" + padding + "{\\f" +
               QByteArray::number(FFonts.indexOf(look.FontName)) + "\\fs" +
               QByteArray::number(qRound(look.FontSize * 2)) + "\\cf" + ColorOf(look.TextColor) +
               (look.Bold ? "\\b" : "") + (look.Italic ? "\\i" : "") + (look.Underline ? "\\ul" : "") + ' ' +
               RtfEscaped(item.Text) + '}';
    }

    const TPreparedPages &FPages;
    QStringList FFonts;
    QList<QRgb> FColors;
};

} // namespace

void ExportRtf(const TPreparedPages &pages, const QString &fileName, const TExportOptions &options)
{
    TRtfWriter rtf(pages);
    const QList<int> chosen = Chosen(pages, options);
    SaveFile(fileName, [&](QIODevice &device) {
        device.write(rtf.Head(chosen));
        for (const int index : chosen) {
            Announce(options, index);
            device.write(rtf.Page(index, index == chosen.constFirst()));
        }
        device.write("}\n");
    });
}
