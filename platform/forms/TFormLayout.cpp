#include "TFormLayout.h"

#include <QAbstractSpinBox>
#include <QGroupBox>

#include "Mnemonics.h"
#include "Signs.h"
#include "TBlocksLayout.h"
#include "TDBGridMT.h"
#include "TFormView.h"
#include "TPageArea.h"
#include "TTextBlock.h"

TDBGridMT *(*TFormLayout::NewGrid)(QWidget *owner) = [](QWidget *owner) { return new TDBGridMT(owner); };

/// A place in a grid, and the columns it may take.
struct TFormLayout::TCell
{
    QGridLayout *Grid;
    int Row, Column, Span;
    int ControlColumn; // behind the caption, if this grid has captions at all
    // The edges that fields end at, where they have neighbours to be in line with.
    bool LongOnesFill = false, ShortOnesFill = false;
};

/// Wide enough to show all its titles.
class TTabs : public QTabWidget
{
public:
    using QTabWidget::QTabWidget;
    QSize sizeHint() const override
    {
        const QSize usual = QTabWidget::sizeHint();
        return {qMax(usual.width(), tabBar()->sizeHint().width() + tabBar()->height()), usual.height()};
    }
};

static bool IsTall(const TElementProps &element)
{
    return element.Kind == feGrid || element.Edit == ekMemo || element.Edit == ekList || element.Edit == ekCheckList ||
           element.Edit == ekPicture;
}

static bool GrowsWide(const TElementProps &element)
{
    if (element.Kind == feWidget)
        return element.Widget->sizePolicy().horizontalPolicy() & QSizePolicy::ExpandFlag;
    return element.Wide || IsTall(element) || element.Kind == feText || element.Kind == feColumn ||
           element.Kind == feGroup;
}

/// A row that is one cell has the whole width if one of its fields wants it.
static bool GrowsWide(const TFormElement &element)
{
    const auto isWide = [](const TFormElement &cell) { return cell.P.Kind == feField && GrowsWide(cell.P); };
    return GrowsWide(element.P) ||
           (element.P.Kind == feRow && std::any_of(element.Children.begin(), element.Children.end(), isWide));
}

static bool GrowsDown(const TFormElement &element)
{
    if (element.P.Kind == feWidget)
        return element.P.Widget->sizePolicy().verticalPolicy() & QSizePolicy::ExpandFlag;
    return IsTall(element.P) || std::any_of(element.Children.begin(), element.Children.end(), GrowsDown);
}

/// Without a caption it needs no place for one: it takes the whole width.
static bool IsTable(const TFormElement &element)
{
    return (element.P.Kind == feGrid || element.P.Kind == feWidget) && element.P.Caption.isEmpty() &&
           GrowsDown(element);
}

/// Rows are worth more room than the lines of a remark below them.
static int StretchOf(const TFormElement &element)
{
    constexpr int rows = 4, lines = 1;
    const auto hasRows = [](const TFormElement &child) { return StretchOf(child) == rows; };
    return element.P.Kind == feGrid || IsTable(element) ||
                   std::any_of(element.Children.begin(), element.Children.end(), hasRows)
               ? rows
               : lines;
}

/// A row named as a whole is one field with several parts.
static bool HasOwnCaption(const TFormElement &element)
{
    return element.P.Kind == feRow && !element.P.Caption.isEmpty();
}

/// Stands in the columns of its neighbours; other elements have the whole width and a grid of their own.
static bool IsCell(const TFormElement &element)
{
    switch (element.P.Kind) {
    case feField:
    case feButton:
    case feWidget:
    case feGrid:
        return true;
    case feRow:
        return HasOwnCaption(element) || std::all_of(element.Children.begin(), element.Children.end(), IsCell);
    default:
        return false;
    }
}

/// Buttons and check boxes carry their captions themselves.
static bool HasCaptionBeside(const TFormElement &element)
{
    const TElementProps &field = element.P;
    if (field.Kind == feRow)
        return HasOwnCaption(element) ||
               std::any_of(element.Children.begin(), element.Children.end(), HasCaptionBeside);
    const bool checkBox = field.Edit == ekCheck || (field.Get && field.Get().typeId() == QMetaType::Bool);
    return !field.Caption.isEmpty() && (field.Kind == feWidget || (field.Kind == feField && !checkBox));
}

/// Has a grid of its own, and may go below its neighbours.
static bool IsBlock(const TFormElement &element)
{
    return element.P.Kind == feColumn || element.P.Kind == feGroup;
}

/// Blocks and long rows of fields continue below where there is no room; "3 x 5" stays together.
static bool MayBreak(const TFormElement &row)
{
    const auto isText = [](const TFormElement &element) { return element.P.Kind == feText; };
    return std::any_of(row.Children.begin(), row.Children.end(), IsBlock) ||
           (row.Children.size() > 3 && std::none_of(row.Children.begin(), row.Children.end(), isText));
}

static std::function<bool()> Both(const std::function<bool()> &one, const std::function<bool()> &other)
{
    if (!one || !other)
        return one ? one : other;
    return [one, other] { return one() && other(); };
}

/// Nothing is left of a row or box whose parts are all hidden, neither a title nor a gap.
static std::function<bool()> VisibleWithParts(const TFormElement &element)
{
    std::vector<std::function<bool()>> parts;
    if (element.P.Kind == feRow || element.P.Kind == feColumn || element.P.Kind == feGroup)
        for (const TFormElement &part : element.Children)
            parts.push_back(VisibleWithParts(part));
    if (parts.empty() || !std::all_of(parts.begin(), parts.end(), [](const auto &part) { return bool(part); }))
        return element.P.Visible;
    return Both(element.P.Visible,
                [parts] { return std::any_of(parts.begin(), parts.end(), [](const auto &part) { return part(); }); });
}

static std::vector<TFormElement> CellsOf(const TFormElement &element)
{
    if (element.P.Kind != feRow || !IsCell(element) || HasOwnCaption(element))
        return {element};
    // Such a row has no widget of its own to be hidden or disabled.
    std::vector<TFormElement> cells = element.Children;
    for (TFormElement &cell : cells) {
        cell.P.Visible = Both(element.P.Visible, cell.P.Visible);
        cell.P.Enabled = Both(element.P.Enabled, cell.P.Enabled);
    }
    return cells;
}

/// One of several fields in the row takes the width that is left, and pushes the others apart.
static bool GrowsWithin(const TFormElement &element)
{
    const std::vector<TFormElement> cells = CellsOf(element);
    return std::any_of(cells.begin(), cells.end() - 1, [](const TFormElement &cell) { return GrowsWide(cell.P); });
}

/// Check boxes or buttons beside each other have nothing to be in line with.
static bool IsPlainRow(const TFormElement &element)
{
    return element.P.Kind == feRow && IsCell(element) && !HasCaptionBeside(element);
}

/// The row as one cell: its first caption in line with the others, the rest close behind it.
static TFormElement Packed(TFormElement row)
{
    TElementProps &first = row.Children.front().P;
    row.P.Caption = std::exchange(first.Caption, QString());
    row.P.Visible = Both(row.P.Visible, first.Visible);
    return row;
}

/// A caption as it stands beside its field: long ones in lines of about equal length.
static QString Wrapped(const QString &caption)
{
    constexpr int longest = 34;
    QString result = caption.simplified();
    const int lines = int(result.size()) / longest + 1;
    const int wanted = int(result.size()) / lines;
    for (int line = 1, from = wanted; line < lines; ++line, from += wanted) {
        const int gap = int(result.indexOf(QLatin1Char(' '), from));
        if (gap < 0)
            break;
        result[gap] = QLatin1Char('\n');
        from = gap;
    }
    return result;
}

/// What the Alt key of a caption leads to.
static QWidget *FirstToFill(QWidget *control)
{
    if (control->focusPolicy() != Qt::NoFocus)
        return control;
    for (QWidget *const inner : control->findChildren<QWidget *>())
        if (inner->focusPolicy() & Qt::TabFocus)
            return inner;
    return control;
}

/// Typed or chosen in one line: it may be wider than it asks for.
static bool IsLine(const QWidget *control)
{
    return qobject_cast<const QLineEdit *>(control) || qobject_cast<const QComboBox *>(control) ||
           qobject_cast<const QAbstractSpinBox *>(control);
}

/// Names and descriptions, unlike numbers, dates and codes.
static bool IsLong(const TElementProps &field, const QWidget &control)
{
    constexpr int characters = 23;
    return field.Edit == ekLookup ||
           control.sizeHint().width() > control.fontMetrics().horizontalAdvance(u'x') * characters;
}

TFormLayout::TFormLayout(QWidget *root, const std::vector<TFormElement> &elements, const TFieldMaker &makeField)
    : FRoot(root), FMakeField(makeField)
{
    Fill(root, elements);
}

QWidget *TFormLayout::Fill(QWidget *holder, const std::vector<TFormElement> &elements, bool padded)
{
    auto *const grid = new QGridLayout(holder);
    holder->setProperty("padded", padded);
    FGrids += grid;
    Space(grid);
    const int captions = std::any_of(elements.begin(), elements.end(), HasCaptionBeside);
    const bool growsWide = std::any_of(elements.begin(), elements.end(), GrowsWithin);
    int columns = 2;
    for (const TFormElement &element : elements)
        columns = qMax(columns, 2 * int(CellsOf(element).size()));

    // Unless a field in the middle of a row takes the width that is left, a column behind the others does.
    if (!growsWide)
        grid->setColumnStretch(columns++, 1);
    const auto hasFields = [](const TFormElement &element) { return IsCell(element) && HasCaptionBeside(element); };
    const bool several = std::count_if(elements.begin(), elements.end(), hasFields) > 1;
    TCell row{grid, 0, 0, columns, captions, several, several && !growsWide};

    bool growsDown = false;
    for (const TFormElement &element : elements) {
        if (HasOwnCaption(element) || IsPlainRow(element))
            AddCell(row, element);
        else if (element.P.Kind == feRow && IsCell(element) && growsWide && !GrowsWithin(element))
            AddCell(row, Packed(element));
        else
            AddRow(row, element);
        if (GrowsDown(element)) {
            grid->setRowStretch(row.Row, StretchOf(element));
            growsDown = true;
        }
        ++row.Row;
    }
    if (!growsDown)
        grid->setRowStretch(row.Row, 1);
    return holder;
}

void TFormLayout::AddRow(const TCell &row, const TFormElement &element)
{
    const std::vector<TFormElement> cells = CellsOf(element);
    TCell place = row;
    for (const TFormElement &cell : cells) {
        const bool last = &cell == &cells.back();
        place.Span = last ? row.Span - place.Column : 2;
        AddCell(place, cell);
        if (!last && GrowsWide(cell.P))
            row.Grid->setColumnStretch(place.ControlColumn, 1);
        place.Column += 2;
        place.ControlColumn += 2;
    }
}

namespace {

/// Whoever comes to a field by its letter types it anew, also when he is there already.
class TFieldCaption : public QLabel
{
public:
    using QLabel::QLabel;

protected:
    bool event(QEvent *event) override
    {
        if (event->type() == QEvent::Shortcut && buddy() && buddy()->isAncestorOf(window()->focusWidget())) {
            buddy()->setProperty(Signs::Chosen, true); // and what he types next is for this one
            SelectText(buddy());
        }
        return QLabel::event(event);
    }
};

} // namespace

void TFormLayout::AddCell(const TCell &cell, const TFormElement &element)
{
    if (!IsCell(element)) {
        QWidget *const block = Make(element, cell);
        cell.Grid->addWidget(block, cell.Row, cell.Column, 1, cell.Span);
        Parts.push_back({element.P, {block}});
        Parts.back().Element.Visible = VisibleWithParts(element);
        return;
    }
    QWidget *const control = Make(element, cell), *const first = FirstToFill(control);
    if (IsTable(element)) {
        cell.Grid->addWidget(control, cell.Row, cell.Column, 1, cell.Span);
        Parts.push_back({element.P, {control}});
        return;
    }
    int span = cell.Column + cell.Span - cell.ControlColumn;
    bool fills = GrowsWide(element);
    if (!fills && element.P.Kind == feField && IsLine(first)) {
        const bool isLong = IsLong(element.P, *first) && span > 1;
        fills = isLong ? cell.LongOnesFill : cell.ShortOnesFill;
        if (fills)
            first->setSizePolicy(QSizePolicy::Preferred, first->sizePolicy().verticalPolicy());
        if (fills && !isLong)
            span = 1;
    }
    cell.Grid->addWidget(control, cell.Row, cell.ControlColumn, 1, span, fills ? Qt::Alignment() : Qt::AlignLeft);
    Parts.push_back({element.P, {control}});
    if (element.P.Caption.isEmpty() || qobject_cast<QAbstractButton *>(control))
        return;
    const QString mark = first->property(Signs::Required).toBool() ? "* " : "";
    auto *const caption = new TFieldCaption(mark + Wrapped(element.P.Caption), cell.Grid->parentWidget());
    caption->setBuddy(first);
    caption->setAlignment(Qt::AlignRight | (GrowsDown(element) ? Qt::AlignTop : Qt::AlignVCenter));
    // A long row may continue below.
    if (element.P.Kind == feRow)
        caption->setMinimumHeight(caption->buddy()->sizeHint().height());
    cell.Grid->addWidget(caption, cell.Row, cell.Column, element.P.Kind == feRow ? Qt::AlignTop : Qt::Alignment());
    Parts.back().Widgets += caption;
}

QWidget *TFormLayout::Make(const TFormElement &element, const TCell &cell)
{
    QWidget *const owner = cell.Grid->parentWidget();
    switch (element.P.Kind) {
    case feField:
        return FMakeField(element.P, owner);
    case feText:
        return new TTextBlock(owner, element.P.Heading, element.P.Lines);
    case feButton: {
        auto *const button = new QPushButton(element.P.Icon, element.P.Caption, owner);
        button->setObjectName(element.P.Name);
        LetEnterPress(button);
        button->setToolTip(element.P.Hint);
        return button;
    }
    case feGrid: {
        TDBGridMT *const grid = NewGrid(owner);
        grid->setObjectName(element.P.Name);
        grid->SetColumns(element.Children);
        grid->SetDataSource(element.P.Rows);
        grid->SetOption(dgEditing, true);
        grid->AllowDelete = !element.P.ReadOnly;
        grid->setMinimumHeight(owner->fontMetrics().height() * 3 / 2 * (1 + qMax(element.P.Lines, 3)));
        return grid;
    }
    case feWidget:
        element.P.Widget->setParent(owner);
        return element.P.Widget;
    case feGroup:
        return Fill(new QGroupBox(element.P.Caption.trimmed(), owner), element.Children, true);
    case feRow:
        return MakeRow(element, owner);
    case fePages:
        return MakePages(element, owner);
    default:
        return Fill(new QWidget(owner), element.Children);
    }
}

QWidget *TFormLayout::MakeRow(const TFormElement &row, QWidget *owner)
{
    auto *const holder = new QWidget(owner);
    holder->setProperty(Signs::Caption, row.P.Caption);
    const bool blocks = MayBreak(row);
    auto *const line = blocks ? nullptr : new QHBoxLayout(holder);
    auto *const columns = blocks ? new TBlocksLayout(holder) : nullptr;
    FRows += holder;
    Space(holder);
    for (const TFormElement &element : row.Children) {
        QWidget *const block = Fill(new QWidget(holder), {element});
        if (columns)
            columns->AddBlock(block, GrowsWide(element.P));
        else // a text stands at the middle of the picture beside it; fields begin at the top
            line->addWidget(block, GrowsWide(element.P), element.P.Kind == feText ? Qt::AlignVCenter : Qt::Alignment());
        if (element.P.Kind != feGroup)
            continue;
        // Boxes beside each other are equally high.
        auto *const grid = static_cast<QGridLayout *>(block->layout());
        grid->setRowStretch(0, 1);
        grid->setRowStretch(grid->rowCount() - 1, 0);
    }
    return holder;
}

QWidget *TFormLayout::MakePages(const TFormElement &pages, QWidget *owner)
{
    auto *const tabs = new TTabs(owner);
    for (const TFormElement &page : pages.Children) {
        auto *const area = new TPageArea(Fill(new QWidget(tabs), page.Children, true));
        Parts.push_back({page.P, {}, tabs, tabs->addTab(area, page.P.Icon, page.P.Caption.trimmed())});
    }
    return tabs;
}

void TFormLayout::FollowFont()
{
    for (QGridLayout *grid : FGrids)
        Space(grid);
    for (QWidget *row : FRows)
        Space(row);
}

/// Distances are parts of a line's height, so that large type has room as well.
void TFormLayout::Space(QGridLayout *grid)
{
    QWidget *const holder = grid->parentWidget();
    const int line = FRoot->fontMetrics().height();
    const int margin = holder->property("padded").toBool() ? line * 2 / 3 : 0;
    grid->setContentsMargins(margin, margin, margin, margin);
    grid->setHorizontalSpacing(line / 2);
    grid->setVerticalSpacing(line / 3);
    holder->updateGeometry();
}

void TFormLayout::Space(QWidget *row)
{
    row->layout()->setContentsMargins(0, 0, 0, 0);
    row->layout()->setSpacing(FRoot->fontMetrics().height() * 2 / 3);
    row->updateGeometry();
}
