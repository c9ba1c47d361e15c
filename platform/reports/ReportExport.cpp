#include "ReportExport.h"

#include <QImageWriter>
#include <QPageLayout>
#include <QPageSize>
#include <QPdfWriter>
#include <QSaveFile>

#include "EReportError.h"
#include "PagePainter.h"
#include "ReportExportTools.h"

namespace {

constexpr int PdfDotsPerInch = 720;
constexpr int PictureDotsPerInch = 300;
constexpr int PictureQuality = 95;

} // namespace

namespace ReportExport {

[[noreturn]] void Fail(const QString &fileName, const QString &reason)
{
    throw EReportError(
        QStringLiteral("Nie można zapisać wydruku w pliku %1: %2").arg(QDir::toNativeSeparators(fileName), reason));
}

/// A file that takes its name when everything has been written.
void SaveFile(const QString &fileName, const std::function<void(QIODevice &device)> &write)
{
    QSaveFile file(fileName);
    if (!file.open(QIODevice::WriteOnly))
        Fail(fileName, file.errorString());
    write(file);
    // commit() alone takes a last piece that the disk had no room for as written.
    if (!file.flush() || !file.commit())
        Fail(fileName, file.errorString());
}

QList<int> Chosen(const TPreparedPages &pages, const TExportOptions &options)
{
    if (!options.Pages.isEmpty())
        return options.Pages;
    QList<int> all(pages.PageCount());
    std::iota(all.begin(), all.end(), 0);
    return all;
}

void Announce(const TExportOptions &options, int page)
{
    if (options.OnProgress && !options.OnProgress(page))
        throw EAbort();
}

QByteArray PngOf(const TPreparedPages &pages, const TPageItem &item)
{
    const double scale = PictureDotsPerInch / 96.0;
    QImage image((QSizeF(item.Width, item.Height) * scale).toSize(), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter.scale(scale, scale);
    TPreparedPage alone;
    alone.Items = {item};
    alone.Items[0].X = alone.Items[0].Y = 0;
    pages.Paint(painter, alone);
    painter.end();
    QBuffer png;
    image.save(&png, "PNG");
    return png.data();
}

} // namespace ReportExport

using namespace ReportExport;

void ExportPdf(const TPreparedPages &pages, QIODevice &device, const TExportOptions &options)
{
    QPdfWriter writer(&device);
    writer.setResolution(PdfDotsPerInch);
    writer.setTitle(pages.Title);
    writer.setCreator(QCoreApplication::applicationName());
    QPainter painter;
    TPagePainter drawing(pages, painter);
    for (const int index : Chosen(pages, options)) {
        Announce(options, index);
        const QSizeF size = pages.PageSize(index) * (72 / 96.0);
        writer.setPageLayout(
            QPageLayout(QPageSize(size, QPageSize::Point, {}, QPageSize::ExactMatch), QPageLayout::Portrait, {}));
        if (!painter.isActive())
            painter.begin(&writer);
        else
            writer.newPage();
        painter.save();
        painter.scale(PdfDotsPerInch / 96.0, PdfDotsPerInch / 96.0);
        drawing.Paint(pages.Page(index));
        painter.restore();
    }
}

void ExportPdf(const TPreparedPages &pages, const QString &fileName, const TExportOptions &options)
{
    SaveFile(fileName, [&](QIODevice &device) { ExportPdf(pages, device, options); });
}

QStringList ExportPictures(const TPreparedPages &pages, const QString &fileName, int dotsPerInch,
                           const TExportOptions &options)
{
    const QFileInfo info(fileName);
    const QByteArray format = info.suffix().toLatin1();
    const QList<int> chosen = Chosen(pages, options);
    QStringList names;
    for (const int index : chosen) {
        Announce(options, index);
        names += chosen.size() == 1 ? fileName
                                    : QStringLiteral("%1/%2_Str_%3.%4")
                                          .arg(info.path(), info.completeBaseName())
                                          .arg(index + 1)
                                          .arg(info.suffix());
        SaveFile(names.constLast(), [&](QIODevice &device) {
            QImageWriter writer(&device, format);
            writer.setQuality(PictureQuality);
            if (!writer.write(pages.ToImage(index, dotsPerInch)))
                Fail(names.constLast(), writer.errorString());
        });
    }
    return names;
}
