// How the runner turns the views of a band into what stands on a page.

#include "PagePainter.h"
#include "ReportDrawings.h"
#include "ReportProperties.h"
#include "TReportRunner.h"
#include "TReportScript.h"
#include "platform/data/Formats.h"

/// A view that is higher than the template drew it, or that follows its band.
struct TReportRunner::TGrown
{
    size_t Item, ItemCount;
    const TReportView *View;
    double Extra;
    bool FillHeight;
};

namespace {

constexpr double Slack = 0.05;

/// Whether the first thing a format holds is a part of a date, and not a digit.
bool IsDateFormat(const QString &format)
{
    QChar quote;
    for (const QChar c : format) {
        if (!quote.isNull())
            quote = c == quote ? QChar() : quote;
        else if (c == u'\'' || c == u'"')
            quote = c;
        else if (QStringView(u"#0ymdhnsc").contains(c))
            return c != u'#' && c != u'0';
    }
    return false;
}

/// Places after the point that a format of numbers leaves room for.
int DecimalsOf(const QString &format)
{
    const QString first = format.section(u';', 0, 0);
    const qsizetype point = first.indexOf(u'.');
    return point < 0
               ? 0
               : int(std::count_if(first.begin() + point, first.end(), [](QChar c) { return c == u'0' || c == u'#'; }));
}

} // namespace

void TReportRunner::Announce(TReportObject *object)
{
    if (FReport.OnBeforePrint)
        FReport.OnBeforePrint(*object);
    if (!object->BeforePrint.isEmpty())
        Script().CallWith(object->BeforePrint, object);
}

bool TReportRunner::IsVisible(TReportObject *object)
{
    return object->Visible &&
           (object->VisibleIf.isEmpty() || Read(PlanOf(object).VisibleIf, object->VisibleIf, object).Test(*this));
}

TReportRunner::TBlock TReportRunner::Compose(TReportBand *band)
{
    TBlock block;
    block.Height = band->Height;
    std::vector<TGrown> grown;
    const QList<TReportView *> views = PlanOf(band).Views;
    for (TReportView *view : views) {
        Announce(view);
        if (!IsVisible(view))
            continue;
        if (auto *memo = qobject_cast<TMemoView *>(view))
            ComposeMemo(memo, block, grown);
        else
            ComposeView(view, block, grown);
        if (FReport.OnAfterPrint)
            FReport.OnAfterPrint(*view);
    }
    if (!grown.empty())
        Stretch(band, block, grown);
    return block;
}

void TReportRunner::ComposeMemo(TMemoView *memo, TBlock &block, std::vector<TGrown> &grown)
{
    TPlan &plan = PlanOf(memo);
    TPageItem item;
    item.Text = MemoText(*memo, plan);
    item.Look = LookOf(*memo, plan);
    item.X = float(memo->Left);
    item.Y = float(memo->Top);
    item.Width = float(memo->Width);
    item.Height = float(memo->Height);

    const TTextLook &look = FPages.Look(item.Look);
    double extra = 0;
    if (memo->AutoWidth) {
        const double width = TTypesetter::Measure(look, item.Text, item.Width).width();
        if (look.HAlign == TTextLook::Right)
            item.X += float(item.Width - width);
        item.Width = float(width);
    }
    if (memo->Grow && !FPageEnds)
        extra = std::max(0.0, TTypesetter::HeightOf(look, item.Text, item.Width) - memo->Height);
    item.Height += float(extra);
    if (extra > 0 || memo->FillHeight)
        grown.push_back({block.Items.size(), 1, memo, extra, memo->FillHeight});
    if (!item.Text.isEmpty() || look.Frame || look.Color.isValid() || memo->FillHeight)
        block.Items.push_back(std::move(item));
}

void TReportRunner::ComposeView(TReportView *view, TBlock &block, std::vector<TGrown> &grown)
{
    const size_t first = block.Items.size();
    double extra = 0;
    if (const auto *line = qobject_cast<TLineView *>(view)) {
        TPrintedLook look;
        look.Object = line->Name();
        look.FrameWidth = line->LineWidth;
        look.FrameColor = line->Color;
        block.Items.push_back({TPageItem::TKind::Line, FPages.AddLook(look), float(line->Left), float(line->Top),
                               float(line->Width), float(line->Height)});
    } else if (const auto *picture = qobject_cast<TPictureView *>(view)) {
        ComposePicture(*picture, block);
    } else if (const auto *barcode = qobject_cast<TBarcodeView *>(view)) {
        ComposeBarcode(*barcode, block);
    } else if (const auto *chart = qobject_cast<TChartView *>(view)) {
        ComposeChart(*chart, block);
    } else if (auto *subreport = qobject_cast<TSubreportView *>(view)) {
        extra = std::max(0.0, ComposeSubreport(subreport, block) - subreport->Height);
    }
    if (extra > 0)
        grown.push_back({first, block.Items.size() - first, view, extra, false});
}

/// Moves what stands below a grown view down, and lets the band end as far below its views as it was drawn.
void TReportRunner::Stretch(TReportBand *band, TBlock &block, const std::vector<TGrown> &grown)
{
    double lowest = 0;
    for (const TReportView *view : ReportChildren<TReportView>(band))
        lowest = std::max(lowest, view->Bottom());
    const double space = std::max(0.0, band->Height - lowest);

    std::vector<float> down(block.Items.size(), 0);
    for (const TGrown &above : grown) {
        const size_t last = above.Item + above.ItemCount;
        for (size_t i = 0; i < block.Items.size(); ++i) {
            const TPageItem &item = block.Items[i];
            const bool own = i >= above.Item && i < last;
            if (!own && item.Y >= above.View->Bottom() - Slack && item.X < above.View->Right() - Slack &&
                item.Right() > above.View->Left + Slack)
                down[i] = std::max(down[i], float(above.Extra) + (above.Item < last ? down[above.Item] : 0));
        }
    }
    for (const TGrown &view : grown) // also where it holds nothing
        block.Height = std::max(block.Height, view.View->Bottom() + view.Extra + space);
    for (size_t i = 0; i < block.Items.size(); ++i) {
        block.Items[i].Y += down[i];
        block.Height = std::max(block.Height, block.Items[i].Bottom() + space);
    }
    for (const TGrown &view : grown)
        if (view.FillHeight && view.Item < block.Items.size())
            block.Items[view.Item].Height =
                float(block.Height - space - (lowest - view.View->Bottom())) - block.Items[view.Item].Y;
}

QString TReportRunner::MemoText(const TMemoView &memo, TPlan &plan)
{
    const bool plain = memo.Format.isEmpty() && !memo.HideZeros && !memo.OnFormat;
    return Read(plan.Text, memo.Text, &memo)
        .Text(
            *this, [this, &memo](const QVariant &value) { return FormatValue(memo, value); }, plain);
}

QString TReportRunner::FormatValue(const TMemoView &memo, const QVariant &value) const
{
    QString text;
    if (value.typeId() == QMetaType::Bool) {
        text = value.toBool() ? QStringLiteral("tak") : QStringLiteral("nie");
    } else if (const auto number = ToDecimal(value)) {
        if (!memo.HideZeros || !number->IsZero())
            text = FormatNumber(IsDateFormat(memo.Format) ? QString() : memo.Format, *number);
    } else {
        text = FormatVariant(IsDateFormat(memo.Format) ? memo.Format : QString(), value);
    }
    if (memo.OnFormat)
        memo.OnFormat(memo, value, text, memo.Format);
    return text;
}

int TReportRunner::LookOf(const TMemoView &memo, TPlan &plan)
{
    if (plan.Conditions.empty() && plan.LookIndex >= 0 && plan.Look == memo.Look)
        return plan.LookIndex;
    TPrintedLook look;
    static_cast<TTextLook &>(look) = memo.Look;
    look.Object = memo.Name();
    if (look.HAlign == TTextLook::Decimal && look.Decimals < 0 && !memo.Format.isEmpty())
        look.Decimals = DecimalsOf(memo.Format);
    for (auto &[condition, test] : plan.Conditions)
        if (Read(test, condition->Test, &memo).Test(*this))
            Apply(*condition, look);
    plan.Look = memo.Look;
    return plan.LookIndex = FPages.AddLook(look);
}

void TReportRunner::Apply(const TLookCondition &condition, TTextLook &look)
{
    if (const TReportStyle *style = FReport.Styles.Find(condition.Style))
        static_cast<TReportLook &>(look) = *style;
    else if (!condition.Style.isEmpty())
        Tell(QStringLiteral("Szablon używa stylu %1, którego nie ma.").arg(condition.Style));
    for (const auto &[name, value] : condition.Changes)
        SetGadgetProperty(TTextLook::staticMetaObject, &look, name, value);
}

QString TReportRunner::TextOf(const TReportView &view, const QString &source)
{
    static const TMemoView plain(nullptr);
    return Read(PlanOf(&view).Text, source, &view)
        .Text(
            *this, [this](const QVariant &value) { return FormatValue(plain, value); }, true);
}

void TReportRunner::ComposePicture(const TPictureView &view, TBlock &block)
{
    int picture = -1;
    if (!view.Content.isEmpty()) {
        picture = FPages.AddPicture(view.Content);
    } else if (!view.Field.isEmpty()) {
        const QByteArray bytes = Read(PlanOf(&view).Other, view.Field, &view).Value(*this).toByteArray();
        if (bytes.isEmpty())
            return;
        picture = FPages.AddPicture(bytes);
    } else {
        const QString name = TextOf(view, view.File);
        if (name.isEmpty())
            return;
        picture = PictureFile(name);
    }
    const QImage image = picture < 0 ? QImage() : FPages.Picture(picture);
    if (image.isNull()) {
        Tell(QStringLiteral("Nie można wydrukować obrazu %1.").arg(view.Field + view.File));
        return;
    }
    QSizeF size(view.Width, view.Height);
    if (!view.Stretch)
        size = QSizeF(image.size()).scaled(size, Qt::KeepAspectRatio);
    TPageItem item{TPageItem::TKind::Picture, -1, float(view.Left), float(view.Top), float(size.width()),
                   float(size.height())};
    item.X += float((view.Width - size.width()) * (view.HAlign == TTextLook::Right    ? 1
                                                   : view.HAlign == TTextLook::Center ? 0.5
                                                                                      : 0));
    item.Y += float((view.Height - size.height()) * (view.VAlign == TTextLook::Bottom   ? 1
                                                     : view.VAlign == TTextLook::Middle ? 0.5
                                                                                        : 0));
    item.Picture = picture;
    block.Items.push_back(std::move(item));
}

/// Files are reached through the program alone.
int TReportRunner::PictureFile(const QString &name)
{
    if (const auto known = FFiles.constFind(name); known != FFiles.cend())
        return *known;
    QFile file(FReport.OnFindFile ? FReport.OnFindFile(name) : QString());
    const bool readable = !file.fileName().isEmpty() && file.open(QIODevice::ReadOnly);
    const int picture = readable ? FPages.AddPicture(file.readAll()) : -1;
    FFiles.insert(name, picture);
    return picture;
}

void TReportRunner::ComposeBarcode(const TBarcodeView &view, TBlock &block)
{
    const QString text = TextOf(view, view.Text);
    if (text.isEmpty())
        return;
    const TReportDrawing drawing = DrawBarcode(view, text);
    TPageItem item{TPageItem::TKind::Drawing, -1, float(view.Left), float(view.Top), float(view.Width),
                   float(view.Height)};
    item.Text = text;
    if (drawing.Data.isEmpty()) {
        // What cannot be scanned can still be read.
        Tell(drawing.Error);
        TPrintedLook look;
        look.Object = view.Name();
        look.HAlign = TTextLook::Center;
        look.VAlign = TTextLook::Middle;
        item.Kind = TPageItem::TKind::Text;
        item.Look = FPages.AddLook(look);
    } else {
        item.Drawing = drawing.Data;
        item.X += float((view.Width - drawing.Size.width()) * (view.HAlign == TTextLook::Right    ? 1
                                                               : view.HAlign == TTextLook::Center ? 0.5
                                                                                                  : 0));
        item.Width = float(drawing.Size.width());
        item.Height = float(drawing.Size.height());
    }
    block.Items.push_back(std::move(item));
}

void TReportRunner::ComposeChart(const TChartView &view, TBlock &block)
{
    const TReportDrawing drawing = DrawChart(view, TextOf(view, view.Title), FReport.FindDataSet(view.DataSet), *this);
    if (!drawing.Error.isEmpty())
        Tell(drawing.Error);
    if (drawing.Data.isEmpty())
        return;
    TPageItem item{TPageItem::TKind::Drawing, -1, float(view.Left), float(view.Top), float(view.Width),
                   float(view.Height)};
    item.Drawing = drawing.Data;
    block.Items.push_back(std::move(item));
}

double TReportRunner::ComposeSubreport(TSubreportView *view, TBlock &block)
{
    const QScopedValueRollback level(FLevel);
    TFlow outer = std::exchange(FFlow, {});
    FFlow.Left = view->Left;
    FFlow.Width = view->Width;
    FFlow.Y = view->Top;
    RunSheet(FSheets.at(view));
    const double height = FFlow.Y - view->Top;
    std::move(FFlow.Items.begin(), FFlow.Items.end(), std::back_inserter(block.Items));
    FFlow = std::move(outer);
    return height;
}
