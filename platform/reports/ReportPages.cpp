// How the runner fills pages: bands below each other, with headers and footers anew on each page.

#include "EReportError.h"
#include "PagePainter.h"
#include "TReportRunner.h"

namespace {

constexpr double Hair = 0.05;          // lengths that differ by less are equal
constexpr double LeastRoom = ReportCm; // for the contents of a page
constexpr int ProgressMilliseconds = 50;

QList<TReportBand *> ChildBands(const TReportBand *band)
{
    QList<TReportBand *> bands = ReportChildren<TReportBand>(band);
    bands.removeIf([](const TReportBand *inner) { return inner->Kind != TReportBand::Child; });
    return bands;
}

double HeightOf(const QList<TReportBand *> &bands)
{
    double height = 0;
    for (const TReportBand *band : bands)
        if (band->Visible)
            height += band->Height + HeightOf(ChildBands(band));
    return height;
}

bool IsInSubreport(const QObject *object)
{
    while (object && !qobject_cast<const TSubreportView *>(object))
        object = object->parent();
    return object != nullptr;
}

} // namespace

void TReportRunner::RunPage(TReportPage *page, bool last)
{
    FPage = page;
    FSheet = &FSheets.at(page);
    FHeaders.clear();

    FScale = ScaleOf(*page);
    StartPage();
    if (FFlow.Width < LeastRoom || FFlow.Bottom - FFlow.Top < LeastRoom)
        throw EReportError(QStringLiteral("Na kartce %1 × %2 mm marginesy, nagłówki i stopki nie zostawiają miejsca na "
                                          "treść wydruku.")
                               .arg(page->PaperWidth)
                               .arg(page->PaperHeight));
    RunSheet(*FSheet);
    FTotals.Settle();
    FinishPage(last);
}

/// Contents wider than the sheet get smaller: columns beyond its edge would be lost.
double TReportRunner::ScaleOf(const TReportPage &page)
{
    double widest = 0;
    for (const TReportView *view : page.findChildren<TReportView *>())
        if (view->Visible && !IsInSubreport(view->parent()))
            widest = std::max(widest, view->Right());
    const double room = (page.PaperWidth - page.LeftMargin - page.RightMargin) * ReportMm;
    const double edge = (page.PaperWidth - page.LeftMargin) * ReportMm;
    return widest > edge && room > 0 ? room / widest : 1;
}

void TReportRunner::PrintBand(TReportBand *band)
{
    Announce(band);
    if (!IsVisible(band))
        return;
    if (band->StartNewPage)
        StartNewPage(band);
    PrintShown(band);
}

void TReportRunner::PrintShown(TReportBand *band)
{
    Place(Compose(band), band->AtBottom);
    ++FBandNumber;
    for (TReportBand *child : ChildBands(band))
        PrintBand(child);
    if (FReport.OnAfterPrint)
        FReport.OnAfterPrint(*band);
}

/// The first row and the first group go on where the page stands.
void TReportRunner::StartNewPage(const TReportBand *band)
{
    const bool repeats = band->Kind == TReportBand::Data || band->Kind == TReportBand::GroupHeader;
    const bool first = repeats && !std::exchange(FBegun[band], true);
    if (first || !FFlow.Paged || FFlow.Y <= FFlow.Top + Hair)
        return;
    BreakOverflow();
    Hold(true);
    BreakPage(band->ResetPageNumbers);
}

void TReportRunner::PrintHeader(TReportBand *band)
{
    Hold();
    const int number = FBandNumber;
    PrintBand(band);
    FFlow.Holding = true;
    if (band->Repeat && FFlow.Paged)
        FHeaders += {band, number};
}

void TReportRunner::CloseHeader(const TReportBand *band)
{
    for (TOpenHeader &header : FHeaders)
        if (header.Band == band && header.Closed < 0)
            header.Closed = FBandNumber;
}

/// Puts a row beside the one before it.
void TReportRunner::PrintLabel(TLevel &level)
{
    TReportBand *data = level.Data;
    Announce(data);
    if (!IsVisible(data))
        return;
    ++level.Line;
    ++level.LineInAll;
    FTotals.Count(data, *this);
    TBlock label = Compose(data);
    const double width = data->ColumnWidth > 0 ? data->ColumnWidth
                                               : (FFlow.Width - (data->Columns - 1) * data->ColumnGap) / data->Columns;
    for (TPageItem &item : label.Items) {
        item.X += float(level.Column * (width + data->ColumnGap));
        level.Labels.Items.push_back(std::move(item));
    }
    level.Labels.Height = std::max(level.Labels.Height, label.Height);
    if (++level.Column == data->Columns)
        PrintLabels(level);
}

void TReportRunner::PrintLabels(TLevel &level)
{
    if (level.Column == 0)
        return;
    Hold();
    Place(std::exchange(level.Labels, {}), false);
    FTotals.Placed();
    level.Column = 0;
    ++FBandNumber;
    FFlow.Holding = false;
}

/// From here on bands are new ones: if the next does not fit, those before it stay on the page.
void TReportRunner::Hold(bool always)
{
    if (!FFlow.Paged || (!always && FFlow.Holding))
        return;
    if (!always && FFlow.IsLocked()) {
        FFlow.Breaks.push_back({FFlow.Items.size(), FFlow.Y, FBandNumber, FTotals.Divide()});
        return;
    }
    FTotals.Settle();
    FFlow.Breaks.clear();
    FFlow.HeldItems = FFlow.Items.size();
    FFlow.HeldY = FFlow.Y;
    FFlow.HeldFrom = FBandNumber;
    FFlow.HoldsRow = false;
    FHeaders.removeIf([](const TOpenHeader &header) { return header.Closed >= 0; });
}

/// What stands below the last row, such as remarks and signatures, never goes to the next page without it, unless there
/// is much of it.
bool TReportRunner::FollowsRow() const
{
    constexpr double most = 0.25;
    return FFlow.HoldsRow && FFlow.Y - FFlow.HeldY < most * (FFlow.Bottom - FFlow.Top);
}

void TReportRunner::Unlock()
{
    const bool wasLocked = FFlow.IsLocked();
    --FFlow.Locked;
    FFlow.Broken = std::min(FFlow.Broken, FFlow.Locked);
    if (wasLocked && !FFlow.IsLocked())
        BreakOverflow();
}

/// What was kept together is complete: it moves to the next page.
void TReportRunner::BreakOverflow()
{
    if (!FFlow.Paged || FFlow.Y <= FFlow.Bottom + Hair)
        return;
    BreakPage();
    if (FFlow.Y > FFlow.Bottom + Hair) // headers are repeated there
        BreakLocked();
}

/// What should be kept together is longer than a page: it is broken like everything else.
void TReportRunner::BreakLocked()
{
    FFlow.Broken = FFlow.Locked;
    for (;;) {
        const auto last = std::find_if(FFlow.Breaks.rbegin(), FFlow.Breaks.rend(), [this](const TBreak &place) {
            return place.Y > FFlow.Top + Hair && place.Y <= FFlow.Bottom + Hair;
        });
        if (last == FFlow.Breaks.rend())
            return;
        const TBreak place = *last;
        FFlow.HeldItems = place.Items;
        FFlow.HeldY = place.Y;
        FFlow.HeldFrom = place.From;
        FTotals.Settle(place.Rows);
        FFlow.Breaks.erase(FFlow.Breaks.begin(), last.base());
        for (TBreak &later : FFlow.Breaks)
            later.Rows -= place.Rows;
        if (FFlow.Y <= FFlow.Bottom + Hair)
            return;
        BreakPage();
    }
}

void TReportRunner::Place(TBlock block, bool atBottom)
{
    const auto fits = [&] { return !FFlow.Paged || FFlow.Y + block.Height <= FFlow.Bottom + Hair; };
    const auto atTop = [&] { return FFlow.Y <= FFlow.Top + Hair; };
    if (!fits() && FFlow.IsLocked()) {
        if (FFlow.HeldY > FFlow.Top + Hair && FFlow.Y + block.Height - FFlow.HeldY <= FFlow.Bottom - FFlow.Top)
            return Append(block);
        BreakLocked();
    }
    if (!fits() && !atTop())
        BreakPage();
    if (!fits() && !atTop()) { // those that moved along leave too little room
        Hold(true);
        BreakPage();
    }
    while (!fits()) {
        if (!std::isfinite(block.Height) || FFlow.Bottom - FFlow.Y < LeastRoom)
            throw EReportError(QStringLiteral("Wstęga nie mieści się na żadnej stronie: jest za wysoka albo powtarzane "
                                              "nagłówki nie zostawiają jej miejsca."));
        TBlock part = SplitOff(block, FFlow.Bottom - FFlow.Y);
        Append(part);
        Hold(true);
        BreakPage();
    }
    if (atBottom && FFlow.Paged)
        FFlow.Y = std::max(FFlow.Y, FFlow.Bottom - block.Height);
    Append(block);
}

void TReportRunner::Append(TBlock &block)
{
    for (TPageItem &item : block.Items) {
        item.X += float(FFlow.Left);
        item.Y += float(FFlow.Y);
        FFlow.Items.push_back(std::move(item));
    }
    FFlow.Y += block.Height;
}

/// Bands at the edges of pages: their totals know nothing of rows that go to the next page.
void TReportRunner::AppendAll(const QList<TReportBand *> &bands)
{
    const QScopedValueRollback edge(FAtPageEdge, true);
    for (TReportBand *band : bands) {
        Announce(band);
        if (!IsVisible(band))
            continue;
        TBlock block = Compose(band);
        Append(block);
        AppendAll(ChildBands(band));
        if (FReport.OnAfterPrint)
            FReport.OnAfterPrint(*band);
    }
}

void TReportRunner::BreakPage(bool newNumbers)
{
    // Held bands that began at the top of the page would not fit on the next one either.
    if (FFlow.HeldY <= FFlow.Top + Hair)
        Hold(true);
    TFlow old = std::move(FFlow);
    const auto held = old.Items.begin() + qsizetype(old.HeldItems);
    FFlow.Items.assign(std::make_move_iterator(old.Items.begin()), std::make_move_iterator(held));
    FFlow.Y = old.HeldY;
    FinishPage(false);
    if (newNumbers)
        FPages.BeginDocument();
    StartPage();

    const QList<TOpenHeader> headers = FHeaders;
    for (const TOpenHeader &header : headers)
        if (header.Number < old.HeldFrom && (header.Closed < 0 || header.Closed > old.HeldFrom))
            AppendAll({header.Band});
    FFlow.Top = FFlow.Y;
    FFlow.HeldItems = FFlow.Items.size();
    FFlow.HeldY = FFlow.Y;
    FFlow.HeldFrom = old.HeldFrom;
    FFlow.HoldsRow = old.HoldsRow;
    FFlow.Holding = old.Holding;
    FFlow.Locked = old.Locked;
    FFlow.Broken = old.Broken;
    const float down = float(FFlow.Y - old.HeldY);
    for (const TBreak &place : old.Breaks)
        FFlow.Breaks.push_back(
            {place.Items - old.HeldItems + FFlow.HeldItems, place.Y + double(down), place.From, place.Rows});
    for (auto item = held; item != old.Items.end(); ++item) {
        item->Y += down;
        FFlow.Items.push_back(std::move(*item));
    }
    FFlow.Y += old.Y - old.HeldY;
}

void TReportRunner::StartPage()
{
    const double unit = ReportMm / FScale;
    FFirstPage = FPages.NextNumber() == 1;
    FFlow = {};
    FFlow.Paged = true;
    FFlow.Left = FPage->LeftMargin * unit;
    FFlow.Width = (FPage->PaperWidth - FPage->LeftMargin - FPage->RightMargin) * unit;
    FFlow.Y = FPage->TopMargin * unit;
    FFlow.Bottom =
        (FPage->PaperHeight - FPage->BottomMargin) * unit - HeightOf(FSheet->ColumnFooters) - HeightOf(FSheet->Footers);
    AppendAll(FSheet->Headers);
    FFlow.Top = FFlow.HeldY = FFlow.Y;
    FFlow.HeldItems = FFlow.Items.size();
}

void TReportRunner::FinishPage(bool last)
{
    {
        const QScopedValueRollback ends(FPageEnds, true);
        const QScopedValueRollback end(FLastPage, last);
        for (TReportBand *band : FSheet->ColumnFooters) {
            if (band->AtBottom)
                FFlow.Y = std::max(FFlow.Y, FFlow.Bottom);
            AppendAll({band});
        }
        FFlow.Y = (FPage->PaperHeight - FPage->BottomMargin) * ReportMm / FScale - HeightOf(FSheet->Footers);
        AppendAll(FSheet->Footers);
    }
    TPreparedPage page;
    page.Width = float(FPage->PaperWidth * ReportMm);
    page.Height = float(FPage->PaperHeight * ReportMm);
    page.Scale = float(FScale);
    page.Bin = FPage->Bin;
    page.Items = std::move(FFlow.Items);
    FPages.AddPage(page);
    FTotals.BeginPage();

    const bool first = FPages.PageCount() == 1;
    if (!FReport.OnProgress || (!first && FSinceProgress.elapsed() < ProgressMilliseconds))
        return;
    if (!FReport.OnProgress(FPages.PageCount()))
        throw EAbort();
    FSinceProgress.restart();
}

/// Takes what fits into a height off a block that is higher than a page. Texts are cut between lines, everything else
/// stays whole if it can.
TReportRunner::TBlock TReportRunner::SplitOff(TBlock &block, double height) const
{
    const auto lengthWithin = [this](const TPageItem &item, double cut) {
        return TTypesetter::LengthThatFits(FPages.Look(item.Look), item.Text, item.Width, cut - item.Y);
    };
    const auto divides = [&](const TPageItem &item, double cut) {
        return item.Kind == TPageItem::TKind::Line ||
               (item.Kind == TPageItem::TKind::Text && (item.Text.isEmpty() || lengthWithin(item, cut) > 0));
    };
    double cut = height;
    for (bool moved = true; std::exchange(moved, false);)
        for (const TPageItem &item : block.Items)
            if (item.Y > Hair && item.Y < cut && item.Bottom() > cut + Hair && !divides(item, cut)) {
                cut = item.Y;
                moved = true;
            }

    TBlock part{{}, height};
    std::vector<TPageItem> rest;
    double restHeight = block.Height - cut;
    for (TPageItem &item : block.Items) {
        if (item.Y >= cut) {
            item.Y -= float(cut);
            rest.push_back(std::move(item));
            continue;
        }
        if (item.Bottom() > cut + Hair) {
            const bool divided = divides(item, cut);
            const qsizetype length = item.Kind == TPageItem::TKind::Text ? lengthWithin(item, cut) : 0;
            TPageItem below = item;
            item.Height = float(cut) - item.Y;
            if (item.Kind == TPageItem::TKind::Picture)
                item.Width *= item.Height / below.Height;
            if (divided) {
                below.Y = 0;
                below.Height -= item.Height;
                if (length > 0) {
                    below.Text = item.Text.mid(length);
                    item.Text = item.Text.left(length).trimmed();
                    const double needed =
                        TTypesetter::Measure(FPages.Look(below.Look), below.Text, below.Width).height();
                    below.Height = std::max(below.Height, float(needed));
                    restHeight = std::max(restHeight, needed);
                }
                rest.push_back(std::move(below));
            }
        }
        part.Items.push_back(std::move(item));
    }
    block.Items = std::move(rest);
    block.Height = restHeight;
    return part;
}
