#include <QMimeDatabase>

#include "PagePainter.h"
#include "ReportExportTools.h"

using namespace ReportExport;

namespace {

constexpr const char *PageStyle = R"(
  body { margin: 0; background: #e8eaec; }
  .page { position: relative; margin: 24px auto; background: white; box-shadow: 0 1px 6px #0004; overflow: hidden; }
  .page div, .page img, .page svg { position: absolute; }
  .page div { white-space: pre; line-height: normal; }
  @media print { body { background: none; } .page { margin: 0; box-shadow: none; break-after: page; } }
)";

class THtmlWriter
{
public:
    explicit THtmlWriter(const TPreparedPages &pages) : FPages(pages) {}

    QByteArray Head() const
    {
        return QStringLiteral(
                   "<!DOCTYPE html>\n<html lang=\"pl\">\n<head>\n<meta charset=\"utf-8\">\n<title>%1</title>\n"
                   "<style>%2</style>\n</head>\n<body>\n")
            .arg(FPages.Title.toHtmlEscaped(), QLatin1String(PageStyle))
            .toUtf8();
    }

    QByteArray Page(int index) const
    {
        const TPreparedPage page = FPages.Page(index);
        QString text = QStringLiteral("<section class=\"page\" style=\"width:%1px;height:%2px\">\n")
                           .arg(page.Width)
                           .arg(page.Height);
        if (page.Scale != 1)
            text += QStringLiteral("<div style=\"transform:scale(%1);transform-origin:0 0\">\n").arg(page.Scale);
        for (const TPageItem &item : page.Items)
            text += Item(item);
        text += Lines(page);
        if (page.Scale != 1)
            text += QStringLiteral("</div>\n");
        return (text + QStringLiteral("</section>\n")).toUtf8();
    }

private:
    static QString Box(double x, double y, double width, double height)
    {
        return QStringLiteral("left:%1px;top:%2px;width:%3px;height:%4px")
            .arg(QString::number(x, 'f', 1), QString::number(y, 'f', 1), QString::number(width, 'f', 1),
                 QString::number(height, 'f', 1));
    }

    QString Item(const TPageItem &item) const
    {
        switch (item.Kind) {
        case TPageItem::TKind::Text:
            return Text(item, FPages.Look(item.Look));
        case TPageItem::TKind::Picture:
            return Image(item, FPages.PictureBytes(item.Picture));
        case TPageItem::TKind::Drawing:
            return Image(item, PngOf(FPages, item));
        case TPageItem::TKind::Line:
            break;
        }
        return {};
    }

    static QString Image(const TPageItem &item, const QByteArray &bytes)
    {
        return QStringLiteral("<img style=\"%1\" alt=\"%2\" src=\"data:%3;base64,%4\">\n")
            .arg(Box(item.X, item.Y, item.Width, item.Height), item.Text.toHtmlEscaped(),
                 QMimeDatabase().mimeTypeForData(bytes).name(), QString::fromLatin1(bytes.toBase64()));
    }

    QString Text(const TPageItem &item, const TPrintedLook &look) const
    {
        QString html;
        if (look.Color.isValid())
            html = QStringLiteral("<div style=\"%1;background:%2\"></div>\n")
                       .arg(Box(item.X, item.Y, item.Width, item.Height), look.Color.name());
        if (item.Text.isEmpty())
            return html;
        QSizeF size(item.Width, item.Height);
        if (look.Rotation % 180 != 0)
            size.transpose();
        const TTypesetter::TFitted fitted = TTypesetter::Fit(look, size, item.Text);
        const QPointF corner =
            QPointF(item.X + item.Width / 2, item.Y + item.Height / 2) - QPointF(size.width() / 2, size.height() / 2);
        const double padding = look.PaddingX * 96 / 72;
        QStringList style{Box(corner.x() + padding, corner.y() + (look.Rotation ? 0 : fitted.Top),
                              size.width() - 2 * padding, size.height()),
                          QStringLiteral("font:%1%2%3pt '%4',sans-serif")
                              .arg(look.Italic ? "italic " : "", look.Bold ? "bold " : "")
                              .arg(look.FontSize * fitted.Scale)
                              .arg(QString(look.FontName).remove(u'\'')),
                          QStringLiteral("color:%1").arg(look.TextColor.name())};
        static const char *const alignments[] = {"", "right", "center", "justify", "right"};
        if (look.HAlign != TTextLook::Left)
            style += QStringLiteral("text-align:%1").arg(QLatin1String(alignments[look.HAlign]));
        if (look.WordWrap)
            style += QStringLiteral("white-space:pre-wrap");
        if (look.Underline)
            style += QStringLiteral("text-decoration:underline");
        if (look.Rotation)
            style += QStringLiteral("transform:rotate(%1deg)").arg(look.Rotation);
        return html + QStringLiteral("<div style=\"%1\">%2</div>\n")
                          .arg(style.join(u';').toHtmlEscaped(), fitted.Text.toHtmlEscaped());
    }

    QString Lines(const TPreparedPage &page) const
    {
        QString paths;
        for (const TPageLines &lines : LinesOf(FPages, page)) {
            QString path;
            for (const QLineF &line : lines.Lines)
                path += QStringLiteral("M%1 %2L%3 %4").arg(line.x1()).arg(line.y1()).arg(line.x2()).arg(line.y2());
            paths += QStringLiteral("<path stroke=\"%1\" stroke-width=\"%2\" d=\"%3\"/>")
                         .arg(lines.Color.name())
                         .arg(lines.Width)
                         .arg(path);
        }
        return paths.isEmpty() ? QString()
                               : QStringLiteral("<svg style=\"left:0;top:0\" width=\"%1\" height=\"%2\">%3</svg>\n")
                                     .arg(page.Width / page.Scale)
                                     .arg(page.Height / page.Scale)
                                     .arg(paths);
    }

    const TPreparedPages &FPages;
};

} // namespace

void ExportHtml(const TPreparedPages &pages, const QString &fileName, const TExportOptions &options)
{
    const THtmlWriter html(pages);
    SaveFile(fileName, [&](QIODevice &device) {
        device.write(html.Head());
        for (const int index : Chosen(pages, options)) {
            Announce(options, index);
            device.write(html.Page(index));
        }
        device.write("</body>\n</html>\n");
    });
}
