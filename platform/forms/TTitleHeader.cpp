#include "TTitleHeader.h"

#include "RequiredCells.h"
#include "ViewColours.h"

TTitleHeader::TTitleHeader(QWidget *owner) : QHeaderView(Qt::Horizontal, owner)
{
    setSectionsClickable(true);
    setSectionsMovable(true);
    setHighlightSections(false);
    setMouseTracking(true);
    setContextMenuPolicy(Qt::PreventContextMenu); // the right button belongs to the titles, not to the list's menu
    viewport()->setMouseTracking(true);
    connect(this, &QHeaderView::sectionResized, this, [this] { Remeasure(); });
    connect(this, &QHeaderView::sectionMoved, this, [this] { Remeasure(); });
}

/// Other widths let titles wrap into more lines or fewer.
void TTitleHeader::Remeasure()
{
    if (FSizing)
        return;
    if (FHeight != sizeHint().height())
        Q_EMIT geometriesChanged();
    viewport()->update();
}

void TTitleHeader::SetSizes(const std::vector<int> &sizes)
{
    {
        const QScopedValueRollback sizing(FSizing, true);
        for (size_t section = 0; section < sizes.size(); ++section)
            if (sizes[section] >= 0)
                resizeSection(int(section), sizes[section]);
    }
    Remeasure();
}

void TTitleHeader::SetFrozenCount(int count)
{
    FFrozen = count;
    viewport()->update();
}

int TTitleHeader::FrozenWidth() const
{
    if (FFrozen <= 0 || FFrozen >= count())
        return 0;
    const int frozen = sectionPosition(logicalIndex(FFrozen));
    return frozen <= width() * 3 / 4 ? frozen : 0;
}

int TTitleHeader::LeftOf(int section) const
{
    return IsFrozen(section) ? sectionPosition(section) : sectionViewportPosition(section);
}

int TTitleHeader::SectionAt(int x) const
{
    return logicalIndexAt(x < FrozenWidth() ? x - offset() : x);
}

void TTitleHeader::SetStrip(QWidget *strip)
{
    FStrip = strip;
    if (strip) {
        strip->setParent(this);
        strip->show();
    }
    Remeasure();
}

void TTitleHeader::resizeEvent(QResizeEvent *event)
{
    QHeaderView::resizeEvent(event);
    if (FStrip)
        FStrip->setGeometry(0, height() - StripHeight(), width(), StripHeight());
}

/// A column that has to be filled in, of a table that is typed into.
static bool IsToBeFilled(const QHeaderView &titles, int section)
{
    const auto *const table = qobject_cast<const QAbstractItemView *>(titles.parentWidget());
    const auto *const rows = qobject_cast<const TDataSetModel *>(titles.model());
    return table && table->editTriggers() && rows && IsRequiredColumn(*rows, section);
}

QStringList TTitleHeader::WordsOf(int visual) const
{
    const int section = logicalIndex(visual);
    QString caption = model()->headerData(section, Qt::Horizontal).toString();
    if (IsToBeFilled(*this, section))
        caption.insert(caption.lastIndexOf(u'|') + 1, "* ");
    const QStringList words = caption.split(u'|', Qt::SkipEmptyParts);
    return words.size() > 1 ? words : QStringList(caption);
}

std::vector<TTitleHeader::TTitle> TTitleHeader::Titles() const
{
    std::vector<TTitle> titles;
    if (!model())
        return titles;
    const int frozen = FrozenWidth() > 0 ? FFrozen : 0;
    AddTitles(titles, 0, frozen - 1, 0);
    AddTitles(titles, frozen, count() - 1, 0);
    return titles;
}

/// Only columns below the same title are joined, so the same word may stand on several levels.
void TTitleHeader::AddTitles(std::vector<TTitle> &titles, int first, int last, int level) const
{
    for (int visual = first; visual <= last; ++visual) {
        if (isSectionHidden(logicalIndex(visual)))
            continue;
        const QStringList words = WordsOf(visual);
        if (words.size() <= level + 1) {
            titles.push_back({words.value(level), visual, visual, level, logicalIndex(visual)});
            continue;
        }
        const auto isBeside = [&](int other) {
            const QStringList others = WordsOf(other);
            return isSectionHidden(logicalIndex(other)) || (others.size() > level + 1 && others[level] == words[level]);
        };
        int end = visual;
        while (end < last && isBeside(end + 1))
            ++end;
        titles.push_back({words[level], visual, end, level, -1});
        AddTitles(titles, visual, end, level + 1);
        visual = end;
    }
}

int TTitleHeader::LineHeight() const
{
    return fontMetrics().height() + fontMetrics().height() / 3;
}

int TTitleHeader::TopOf(const TTitle &title) const
{
    return title.Level * LineHeight();
}

QRect TTitleHeader::RectOf(const TTitle &title) const
{
    const int left = LeftOf(logicalIndex(title.First));
    int right = left;
    for (int visual = title.First; visual <= title.Last; ++visual)
        right += sectionSize(logicalIndex(visual));
    const int top = TopOf(title);
    return {left, top, right - left, title.Section < 0 ? LineHeight() : height() - StripHeight() - top};
}

int TTitleHeader::HeightOf(const TTitle &title) const
{
    constexpr int mostLines = 3;
    const int marker = SortMarker && SortMarker(title.Section) ? IconSizeOf(this) : 0;
    const int width = qMax(1, sectionSize(title.Section) - 2 * MarginOf(this) - marker);
    const int text = fontMetrics().boundingRect(0, 0, width, QWIDGETSIZE_MAX, Qt::TextWordWrap, title.Text).height();
    return qMin(text, mostLines * fontMetrics().lineSpacing()) + fontMetrics().height() / 2;
}

QSize TTitleHeader::sizeHint() const
{
    FHeight = LineHeight();
    for (const TTitle &title : Titles())
        FHeight = qMax(FHeight, TopOf(title) + (title.Section < 0 ? LineHeight() : HeightOf(title)));
    FHeight += StripHeight();
    return {QHeaderView::sizeHint().width(), FHeight};
}

int TTitleHeader::WidthOfTitle(int section) const
{
    int widest = 0;
    for (const QString &word : WordsOf(visualIndex(section)).last().simplified().split(u' '))
        widest = qMax(widest, fontMetrics().horizontalAdvance(word));
    return widest + 2 * MarginOf(this) + IconSizeOf(this);
}

QRect TTitleHeader::TitleRect(int section) const
{
    for (const TTitle &title : Titles())
        if (title.Section == section)
            return RectOf(title);
    return {};
}

void TTitleHeader::PaintTitle(QPainter &painter, const TTitle &title, const QRect &rect) const
{
    const int margin = MarginOf(this);
    const bool isLeaf = title.Section >= 0;
    if (isLeaf && title.Section == FHovered)
        painter.fillRect(rect, Mixed(palette(), QPalette::Window, QPalette::Highlight, 0.15));
    QRect text = rect.adjusted(margin, 0, -margin, 0);
    const auto order = isLeaf && SortMarker ? SortMarker(title.Section) : std::nullopt;
    const auto addIcon = [&](const char *name) {
        const QIcon icon = QIcon::fromTheme(QString::fromLatin1(name));
        const int size = IconSizeOf(this), small = size * 5 / 8;
        // Where it would cut a word it stands small in the corner.
        if (WidthOfTitle(title.Section) - 2 * margin > text.width())
            return icon.paint(&painter, QRect(rect.right() - small, rect.top(), small, small));
        icon.paint(&painter, QRect(text.right() - size + 1, rect.center().y() - size / 2, size, size));
        text.setRight(text.right() - size);
    };
    if (order)
        addIcon(*order == Qt::AscendingOrder ? "arrow-up" : "arrow-down");
    if (isLeaf && IsFiltered && IsFiltered(title.Section))
        addIcon("view-filter");
    const auto alignment =
        isLeaf ? Qt::Alignment(model()->headerData(title.Section, Qt::Horizontal, Qt::TextAlignmentRole).toInt())
               : Qt::Alignment(Qt::AlignCenter);
    painter.setPen(palette().color(QPalette::WindowText));
    const bool fits = fontMetrics().horizontalAdvance(title.Text) <= text.width();
    // One above several columns has a single line.
    painter.drawText(
        text, int(Qt::AlignVCenter | (alignment & Qt::AlignHorizontal_Mask)) | (fits || !isLeaf ? 0 : Qt::TextWordWrap),
        isLeaf ? title.Text : fontMetrics().elidedText(title.Text, Qt::ElideRight, text.width()));
    painter.fillRect(rect.right(), rect.top(), 1, rect.height(), LineColour(palette()));
    painter.fillRect(rect.left(), rect.bottom(), rect.width(), 1, LineColour(palette()));
}

void TTitleHeader::paintEvent(QPaintEvent *event)
{
    QPainter painter(viewport());
    painter.fillRect(event->rect(), palette().color(QPalette::Window));
    const QRect scrolled = rect().adjusted(FrozenWidth(), 0, 0, 0);
    for (const TTitle &title : Titles())
        if (const QRect rect = RectOf(title); rect.intersects(event->rect())) {
            painter.setClipRect(title.First < FFrozen ? rect : rect & scrolled);
            PaintTitle(painter, title, rect);
        }
    painter.setClipping(false);
    painter.fillRect(0, height() - 1, width(), 1, LineColour(palette()));
}

/// The picture of a title that is being dragged.
void TTitleHeader::paintSection(QPainter *painter, const QRect &rect, int section) const
{
    const int visual = visualIndex(section);
    painter->fillRect(rect, palette().color(QPalette::Window));
    PaintTitle(*painter, {WordsOf(visual).last(), visual, visual, 0, section}, rect);
}

const TTitleHeader::TTitle *TTitleHeader::TitleAt(const std::vector<TTitle> &titles, const QPoint &point) const
{
    const auto found =
        std::find_if(titles.begin(), titles.end(), [&](const TTitle &title) { return RectOf(title).contains(point); });
    return found == titles.end() ? nullptr : &*found;
}

QMouseEvent TTitleHeader::Scrolled(const QMouseEvent &event, QPointF place) const
{
    constexpr int border = 3; // that of the last frozen section can be pulled from both sides
    // A border that is being pulled stays with the mouse.
    const qreal x = event.buttons() && cursor().shape() == Qt::SplitHCursor ? FPressedAt.x() : place.x();
    if (const int frozen = FrozenWidth(); frozen > 0 && x < frozen + border)
        place.rx() -= offset();
    return QMouseEvent(event.type(), place, event.globalPosition(), event.button(), event.buttons(), event.modifiers());
}

void TTitleHeader::mouseDoubleClickEvent(QMouseEvent *event)
{
    QMouseEvent click = Scrolled(*event, event->position());
    QHeaderView::mouseDoubleClickEvent(&click);
}

void TTitleHeader::mousePressEvent(QMouseEvent *event)
{
    const auto titles = Titles();
    const TTitle *const title = TitleAt(titles, event->position().toPoint());
    FPressed = title ? title->Section : -1;
    FPressedAt = event->position();
    // A title above several columns neither sorts nor moves one of them; over a border the columns are sized.
    QMouseEvent press = Scrolled(*event, event->position());
    if (FPressed >= 0 || cursor().shape() == Qt::SplitHCursor)
        QHeaderView::mousePressEvent(&press);
}

void TTitleHeader::mouseMoveEvent(QMouseEvent *event)
{
    const auto titles = Titles();
    const TTitle *const title = TitleAt(titles, event->position().toPoint());
    const int hovered = title && !event->buttons() ? title->Section : -1;
    if (std::exchange(FHovered, hovered) != hovered)
        viewport()->update();
    // Whoever takes a title out of the header does not move it among the others.
    const bool isFixed = FPressed >= 0 && IsMovable && !IsMovable(FPressed) && cursor().shape() != Qt::SplitHCursor;
    QMouseEvent move = Scrolled(*event, IsAbove(*event) || isFixed ? FPressedAt : event->position());
    QHeaderView::mouseMoveEvent(&move);
}

bool TTitleHeader::IsAbove(const QMouseEvent &event) const
{
    return FPressed >= 0 && event.position().y() < -fontMetrics().height() / 2;
}

void TTitleHeader::mouseReleaseEvent(QMouseEvent *event)
{
    const bool isAbove = IsAbove(*event);
    QMouseEvent release = Scrolled(*event, event->position());
    QHeaderView::mouseReleaseEvent(&release);
    const int pressed = std::exchange(FPressed, -1);
    if (isAbove && event->button() == Qt::LeftButton)
        Q_EMIT DraggedOut(pressed);
    if (event->button() != Qt::LeftButton && pressed >= 0 && SectionAt(int(event->position().x())) == pressed)
        Q_EMIT MouseUp(pressed, event->button());
}

void TTitleHeader::leaveEvent(QEvent *event)
{
    FHovered = -1;
    viewport()->update();
    QHeaderView::leaveEvent(event);
}
