#include "TReportPreview.h"

#include "TReport.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/forms/TApplication.h"

namespace {

constexpr int Gap = 12; // around the pages
constexpr int SmallestPercent = 20, LargestPercent = 400;
constexpr int PictureCacheMegabytes = 128;
constexpr int ProblemsShown = 3;

} // namespace

TReportPreview::TReportPreview(QWidget *parent)
    : QAbstractScrollArea(parent), FTops(1, 0), FPictures(PictureCacheMegabytes), FProblems(new QLabel(this))
{
    viewport()->setBackgroundRole(QPalette::Dark);
    setFocusPolicy(Qt::StrongFocus);
    FProblems->setWordWrap(true);
    FProblems->setAutoFillBackground(true);
    FProblems->setBackgroundRole(QPalette::ToolTipBase);
    FProblems->setForegroundRole(QPalette::ToolTipText);
    FProblems->setMargin(6);
    FProblems->hide();
}

TReportPreview::~TReportPreview() = default;

void TReportPreview::SetPages(const std::shared_ptr<TPreparedPages> &pages)
{
    FPages = pages;
    FTops.assign(1, 0);
    FWidest = 0;
    FFound = {};
    FPictures.clear();
    FLastPage = 0;
    PagesAdded();
    ShowProblems();
    verticalScrollBar()->setValue(0);
}

bool TReportPreview::Prepare(TReport &report, const std::function<void()> &fill)
{
    const QPointer<TReportPreview> alive(this);
    const auto told = report.OnProgress;
    const auto restore = qScopeGuard([&] {
        report.OnProgress = told;
        if (!alive)
            return;
        FPreparing = false;
        FPictures.clear(); // the pages know their total now
        PagesAdded();
        ShowProblems();
        viewport()->update();
    });
    report.OnProgress = [&](int pages) {
        if (FPages != report.Pages())
            SetPages(report.Pages());
        else
            PagesAdded();
        QCoreApplication::processEvents();
        return alive && !FCancelled && (!told || told(pages));
    };
    FPreparing = true;
    FCancelled = false;
    try {
        fill ? fill() : report.Prepare();
    } catch (const EAbort &) {
        return false;
    }
    if (alive && FPages != report.Pages())
        SetPages(report.Pages());
    return true;
}

void TReportPreview::PagesAdded()
{
    const int count = FPages ? FPages->PageCount() : 0;
    for (int page = int(FTops.size()) - 1; page < count; ++page) {
        const QSizeF size = FPages->PageSize(page);
        FTops.push_back(FTops.back() + size.height());
        FWidest = std::max(FWidest, size.width());
    }
    UpdateSize();
    viewport()->update();
    Q_EMIT PageChanged(CurrentPage());
}

void TReportPreview::ShowProblems()
{
    const QStringList problems = FPages ? FPages->Problems : QStringList();
    QStringList shown = problems.mid(0, ProblemsShown);
    if (problems.size() > ProblemsShown)
        shown += QStringLiteral("… i jeszcze %1").arg(problems.size() - ProblemsShown);
    FProblems->setText(shown.join(u'\n'));
    FProblems->setToolTip(problems.join(u'\n'));
    FProblems->setVisible(!problems.isEmpty());
    UpdateSize();
}

double TReportPreview::Scale() const
{
    const double screen = logicalDpiX() / 96.0;
    if (FZoom == Percent || FWidest == 0)
        return FPercent / 100.0 * screen;
    const double width = (viewport()->width() - 2 * Gap) / FWidest;
    const int page = std::max(1, FLastPage) - 1;
    const double height = (viewport()->height() - 2 * Gap) / FPages->PageSize(page).height();
    return std::clamp(FZoom == PageWidth ? width : std::min(width, height), SmallestPercent / 100.0 * screen,
                      LargestPercent / 100.0 * screen);
}

int TReportPreview::ZoomPercent() const
{
    return qRound(Scale() * 100 * 96 / logicalDpiX());
}

void TReportPreview::UpdateSize()
{
    const int problems = FProblems->isHidden() ? 0 : FProblems->heightForWidth(width() - 2 * frameWidth());
    setViewportMargins(0, problems, 0, 0);
    FProblems->setGeometry(frameWidth(), frameWidth(), width() - 2 * frameWidth(), problems);

    const double scale = Scale();
    const int pages = int(FTops.size()) - 1;
    const int height = int(FTops.back() * scale) + Gap * (pages + 1);
    const int width = int(FWidest * scale) + 2 * Gap;
    verticalScrollBar()->setRange(0, std::max(0, height - viewport()->height()));
    verticalScrollBar()->setPageStep(viewport()->height());
    verticalScrollBar()->setSingleStep(fontMetrics().height() * 2);
    horizontalScrollBar()->setRange(0, std::max(0, width - viewport()->width()));
    horizontalScrollBar()->setPageStep(viewport()->width());
    horizontalScrollBar()->setSingleStep(fontMetrics().height() * 2);
}

QRect TReportPreview::PageRect(int page) const
{
    const double scale = Scale();
    const QSize size = (FPages->PageSize(page) * scale).toSize();
    const int free = viewport()->width() - int(FWidest * scale);
    const int left = std::max(Gap, free / 2) + int((FWidest * scale - size.width()) / 2);
    return {QPoint(left - horizontalScrollBar()->value(),
                   int(FTops[size_t(page)] * scale) + Gap * (page + 1) - verticalScrollBar()->value()),
            size};
}

int TReportPreview::PageAt(int y) const
{
    int first = 0, last = int(FTops.size()) - 2;
    while (first < last) {
        const int middle = (first + last) / 2;
        if (PageRect(middle).bottom() + Gap < y)
            first = middle + 1;
        else
            last = middle;
    }
    return first;
}

int TReportPreview::CurrentPage() const
{
    return FTops.size() < 2 ? 0 : PageAt(viewport()->height() / 3) + 1;
}

void TReportPreview::SetCurrentPage(int page)
{
    if (FTops.size() < 2)
        return;
    page = std::clamp(page, 1, int(FTops.size()) - 1);
    verticalScrollBar()->setValue(verticalScrollBar()->value() + PageRect(page - 1).top() - Gap);
}

void TReportPreview::SetZoom(TZoom zoom, int percent)
{
    const int page = CurrentPage();
    const double within = page ? -double(PageRect(page - 1).top()) / PageRect(page - 1).height() : 0;
    FZoom = zoom;
    FPercent = std::clamp(percent, SmallestPercent, LargestPercent);
    FPictures.clear();
    UpdateSize();
    if (zoom == WholePage) {
        SetCurrentPage(page);
    } else if (page) {
        const QRect rect = PageRect(page - 1);
        verticalScrollBar()->setValue(verticalScrollBar()->value() + rect.top() + int(within * rect.height()));
    }
    viewport()->update();
    Q_EMIT ZoomChanged();
}

const QPixmap &TReportPreview::Picture(int page)
{
    if (const QPixmap *known = FPictures.object(page))
        return *known;
    const double ratio = devicePixelRatioF();
    auto *picture = new QPixmap(QPixmap::fromImage(FPages->ToImage(page, 96 * Scale() * ratio)));
    picture->setDevicePixelRatio(ratio);
    const int megabytes = 1 + picture->width() * picture->height() / (1 << 18);
    FPictures.insert(page, picture, std::min<qsizetype>(megabytes, FPictures.maxCost()));
    return *picture;
}

void TReportPreview::paintEvent(QPaintEvent *event)
{
    if (FTops.size() < 2)
        return;
    TApplication::Safely([this, area = event->rect()] {
        QPainter painter(viewport());
        for (int page = PageAt(area.top()); page < int(FTops.size()) - 1; ++page) {
            const QRect rect = PageRect(page);
            if (rect.top() > area.bottom())
                break;
            painter.drawPixmap(rect.topLeft(), Picture(page));
            if (!FSought.isEmpty())
                PaintMarks(painter, page);
        }
    });
}

static bool Holds(const QString &shown, const QString &sought)
{
    const auto isDigit = [](QChar letter) { return letter.isDigit(); };
    const auto isLetter = [](QChar letter) { return letter.isLetter(); };
    const bool isNumber = std::ranges::any_of(sought, isDigit) && std::ranges::none_of(sought, isLetter);
    return AsTyped(shown, isNumber).contains(AsTyped(sought, isNumber), Qt::CaseInsensitive);
}

void TReportPreview::PaintMarks(QPainter &painter, int page)
{
    const TPreparedPage contents = FPages->Page(page);
    const QPoint corner = PageRect(page).topLeft();
    const double scale = Scale() * contents.Scale;
    QColor color = palette().color(QPalette::Highlight);
    for (size_t i = 0; i < contents.Items.size(); ++i) {
        const TPageItem &item = contents.Items[i];
        if (!Holds(item.Text, FSought))
            continue;
        color.setAlpha(page == FFound.Page && int(i) == FFound.Item ? 130 : 50);
        painter.fillRect(
            QRectF(item.X * scale, item.Y * scale, item.Width * scale, item.Height * scale).translated(corner), color);
    }
}

bool TReportPreview::Find(const QString &text, bool backward)
{
    if (FSought != text)
        FFound = {CurrentPage() - 1, -1};
    FSought = text;
    viewport()->update();
    const int pages = int(FTops.size()) - 1;
    if (text.isEmpty() || pages < 1)
        return false;
    const int step = backward ? -1 : 1;
    int item = FFound.Item + step;
    for (int i = 0; i <= pages; ++i) {
        const int page = ((std::max(0, FFound.Page) + i * step) % pages + pages) % pages;
        const std::vector<TPageItem> items = FPages->Page(page).Items;
        if (i > 0 || item < -1)
            item = backward ? int(items.size()) - 1 : 0;
        for (; item >= 0 && item < int(items.size()); item += step)
            if (Holds(items[size_t(item)].Text, text)) {
                ShowPlace({page, item});
                return true;
            }
    }
    return false;
}

void TReportPreview::ShowPlace(const TPlace &place)
{
    FFound = place;
    const TPreparedPage page = FPages->Page(place.Page);
    const TPageItem &item = page.Items[size_t(place.Item)];
    const double scale = Scale() * page.Scale;
    const QRect rect = QRectF(item.X * scale, item.Y * scale, item.Width * scale, item.Height * scale)
                           .translated(PageRect(place.Page).topLeft())
                           .toRect();
    if (!viewport()->rect().contains(rect)) {
        verticalScrollBar()->setValue(verticalScrollBar()->value() + rect.center().y() - viewport()->height() / 2);
        horizontalScrollBar()->setValue(horizontalScrollBar()->value() + rect.center().x() - viewport()->width() / 2);
    }
    viewport()->update();
}

void TReportPreview::resizeEvent(QResizeEvent *event)
{
    QAbstractScrollArea::resizeEvent(event);
    if (FZoom != Percent)
        FPictures.clear();
    UpdateSize();
}

void TReportPreview::scrollContentsBy(int, int)
{
    viewport()->update();
    if (const int page = CurrentPage(); page != std::exchange(FLastPage, page))
        Q_EMIT PageChanged(page);
}

void TReportPreview::wheelEvent(QWheelEvent *event)
{
    if (event->modifiers() & Qt::ControlModifier)
        SetZoom(Percent, event->angleDelta().y() > 0 ? ZoomPercent() * 5 / 4 : ZoomPercent() * 4 / 5);
    else
        QAbstractScrollArea::wheelEvent(event);
}

void TReportPreview::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Home)
        SetCurrentPage(1);
    else if (event->key() == Qt::Key_End)
        SetCurrentPage(int(FTops.size()));
    else
        QAbstractScrollArea::keyPressEvent(event);
}

void TReportPreview::mouseReleaseEvent(QMouseEvent *event)
{
    if (FTops.size() < 2)
        return;
    const int index = PageAt(event->pos().y());
    const TPreparedPage page = FPages->Page(index);
    const QPointF at = QPointF(event->pos() - PageRect(index).topLeft()) / (Scale() * page.Scale);
    for (auto item = page.Items.rbegin(); item != page.Items.rend(); ++item)
        if (item->Look >= 0 && QRectF(item->X, item->Y, item->Width, item->Height).contains(at)) {
            Q_EMIT ObjectClicked(FPages->Look(item->Look).Object, item->Text, event->button());
            return;
        }
}
