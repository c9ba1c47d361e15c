#include "TReportObjects.h"

#include <QPageSize>

#include "TReport.h"

TReportBand::TReportBand(TKind kind, QObject *parent, const QString &name) : TReportObject(parent), Kind(kind)
{
    setObjectName(name);
}

TMemoView::TMemoView(QObject *band, const QString &name) : TReportView(band)
{
    setObjectName(name);
}

void TMemoView::SetStyle(const QString &name)
{
    FStyle = name;
    const QObject *report = parent();
    while (report && !qobject_cast<const TReport *>(report))
        report = report->parent();
    if (const TReportStyle *style = report ? static_cast<const TReport *>(report)->Styles.Find(name) : nullptr)
        static_cast<TReportLook &>(Look) = *style;
}

TReportPage::TReportPage(QObject *report, const QString &name) : QObject(report)
{
    setObjectName(name);
}

QString TReportPage::Paper() const
{
    const QSizeF upright(std::min(PaperWidth, PaperHeight), std::max(PaperWidth, PaperHeight));
    const QPageSize size(upright, QPageSize::Millimeter, {}, QPageSize::FuzzyMatch);
    return size.id() == QPageSize::Custom ? QString() : size.key();
}

void TReportPage::SetPaper(const QString &name)
{
    for (int id = 0; id <= QPageSize::LastPageSize; ++id)
        if (QPageSize::key(QPageSize::PageSizeId(id)).compare(name, Qt::CaseInsensitive) == 0) {
            const TOrientation orientation = Orientation();
            const QSizeF size = QPageSize::size(QPageSize::PageSizeId(id), QPageSize::Millimeter);
            PaperWidth = size.width();
            PaperHeight = size.height();
            SetOrientation(orientation);
            return;
        }
}

void TReportPage::SetOrientation(TOrientation orientation)
{
    if (Orientation() != orientation)
        std::swap(PaperWidth, PaperHeight);
}
