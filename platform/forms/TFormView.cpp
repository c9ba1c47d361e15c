#include "TFormView.h"

#include "platform/data/EError.h"

#include "TApplication.h"
#include "TFormControl.h"
#include "TTextBlock.h"

/// A field with its value and its control.
struct TFormView::TEntry
{
    TElementProps Field;
    std::unique_ptr<TFormValue> Value;
    TFormControl *Control = nullptr;
    QVariant Before;
    bool Typed = false;
    // Where the reason of a refusal is shown.
    QGridLayout *Grid = nullptr;
    int ReasonRow = 0, Column = 0;
    TTextBlock *Reason = nullptr;
};

/// Widgets whose looks follow the values.
struct TFormView::TPart
{
    TElementProps Element;
    QList<QWidget *> Widgets;
    QTabWidget *Pages = nullptr; // that the page belongs to
    int Page = 0;
};

/// A place in a grid. A row of the description has two there: the lower one is for the reasons of refusals.
struct TFormView::TCell
{
    QGridLayout *Grid;
    QWidget *Owner;
    int Row, Column, Span;
    int ControlColumn; // behind the caption, if this grid has captions at all
};

/// A page that scrolls on small screens only.
class TPageArea : public QScrollArea
{
public:
    explicit TPageArea(QWidget *page)
    {
        setFrameShape(QFrame::NoFrame);
        setWidgetResizable(true);
        setWidget(page);
        viewport()->setAutoFillBackground(false);
        page->setAutoFillBackground(false);
    }
    QSize sizeHint() const override { return widget()->sizeHint(); }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        if (watched == widget() && event->type() == QEvent::LayoutRequest)
            updateGeometry();
        return QScrollArea::eventFilter(watched, event);
    }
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

// What the description leaves to the form

static TEditKind KindOf(const QVariant &value)
{
    if (value.typeId() == qMetaTypeId<TDecimal>())
        return ekNumber;
    switch (value.typeId()) {
    case QMetaType::Bool:
        return ekCheck;
    case QMetaType::Int:
        return ekInteger;
    case QMetaType::QDate:
        return ekDate;
    case QMetaType::QTime:
        return ekTime;
    case QMetaType::QDateTime:
        return ekDateTime;
    default:
        return ekText;
    }
}

static bool IsTall(const TElementProps &element)
{
    return element.Edit == ekMemo || element.Edit == ekList || element.Edit == ekCheckList;
}

static bool GrowsWide(const TElementProps &element)
{
    if (element.Kind == feWidget)
        return element.Widget->sizePolicy().horizontalPolicy() & QSizePolicy::ExpandFlag;
    return element.Wide || IsTall(element) || element.Kind == feText || element.Kind == feColumn ||
           element.Kind == feGroup;
}

static bool GrowsDown(const TFormElement &element)
{
    if (element.P.Kind == feWidget)
        return element.P.Widget->sizePolicy().verticalPolicy() & QSizePolicy::ExpandFlag;
    return IsTall(element.P) || std::any_of(element.Children.begin(), element.Children.end(), GrowsDown);
}

/// Stands in the columns of its neighbours; other elements have the whole width and a grid of their own.
static bool IsCell(const TFormElement &element)
{
    switch (element.P.Kind) {
    case feField:
    case feButton:
    case feWidget:
        return true;
    case feRow:
        return std::all_of(element.Children.begin(), element.Children.end(), IsCell);
    default:
        return false;
    }
}

/// Buttons and check boxes carry their captions themselves.
static bool HasCaptionBeside(const TFormElement &element)
{
    const TElementProps &field = element.P;
    if (field.Kind == feRow)
        return std::any_of(element.Children.begin(), element.Children.end(), HasCaptionBeside);
    const bool checkBox = field.Edit == ekCheck || (field.Get && field.Get().typeId() == QMetaType::Bool);
    return !field.Caption.isEmpty() && (field.Kind == feWidget || (field.Kind == feField && !checkBox));
}

static std::vector<TFormElement> CellsOf(const TFormElement &element)
{
    return element.P.Kind == feRow && IsCell(element) ? element.Children : std::vector{element};
}

/// One of several fields in the row takes the width that is left, and pushes the others apart.
static bool GrowsWithin(const TFormElement &element)
{
    const std::vector<TFormElement> cells = CellsOf(element);
    return std::any_of(cells.begin(), cells.end() - 1, [](const TFormElement &cell) { return GrowsWide(cell.P); });
}

/// The row as one cell: its first caption in line with the others, the rest close behind it.
static TFormElement Packed(TFormElement row)
{
    TElementProps &first = row.Children.front().P;
    row.P.Caption = std::exchange(first.Caption, QString());
    row.P.Visible = first.Visible;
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

// From the description to widgets

TFormView::TFormView(const TFormElement &form, QWidget *owner, const TFormSource &source)
    : QWidget(owner), FSource(source)
{
    FPartsLater.setSingleShot(true);
    connect(&FPartsLater, &QTimer::timeout, this, &TFormView::Refresh);
    Fill(this, form.P.Kind == feColumn ? form.Children : std::vector{form});
    Refresh();
}

TFormView::~TFormView()
{
    // Controls lose the focus while they go, and would tell.
    for (const auto &entry : FEntries)
        entry->Control->Done = entry->Control->Typed = entry->Control->Entered = [] {};
}

QWidget *TFormView::Fill(QWidget *holder, const std::vector<TFormElement> &elements, bool padded)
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

    bool growsDown = false;
    int row = 0;
    for (const TFormElement &element : elements) {
        if (element.P.Kind == feRow && IsCell(element) && growsWide && !GrowsWithin(element))
            AddCell({grid, holder, row, 0, columns, captions}, Packed(element));
        else
            AddRow(grid, row, columns, captions, element);
        if (GrowsDown(element)) {
            grid->setRowStretch(row, 1);
            growsDown = true;
        }
        row += 2;
    }
    if (!growsWide)
        grid->setColumnStretch(columns - 1, 1);
    if (!growsDown)
        grid->setRowStretch(row, 1);
    return holder;
}

void TFormView::AddRow(QGridLayout *grid, int row, int columns, int captions, const TFormElement &element)
{
    const std::vector<TFormElement> cells = CellsOf(element);
    for (int column = 0; const TFormElement &cell : cells) {
        const bool last = &cell == &cells.back();
        AddCell({grid, grid->parentWidget(), row, column, last ? columns - column : 2, column + captions}, cell);
        if (!last && GrowsWide(cell.P))
            grid->setColumnStretch(column + captions, 1);
        column += 2;
    }
}

void TFormView::AddCell(const TCell &cell, const TFormElement &element)
{
    if (!IsCell(element)) {
        QWidget *const block = Make(element, cell);
        cell.Grid->addWidget(block, cell.Row, cell.Column, 1, cell.Span);
        FParts.push_back({element.P, {block}});
        return;
    }
    QWidget *const control = Make(element, cell);
    const Qt::Alignment place = GrowsWide(element.P) ? Qt::Alignment() : Qt::AlignLeft;
    const int span = cell.Column + cell.Span - cell.ControlColumn;
    cell.Grid->addWidget(control, cell.Row, cell.ControlColumn, 1, span, place);
    FParts.push_back({element.P, {control}});
    if (element.P.Caption.isEmpty() || qobject_cast<QAbstractButton *>(control))
        return;
    auto *const caption = new QLabel(Wrapped(element.P.Caption), cell.Owner);
    caption->setBuddy(FirstToFill(control));
    const bool tall = IsTall(element.P) || element.P.Kind == feWidget;
    caption->setAlignment(Qt::AlignRight | (tall ? Qt::AlignTop : Qt::AlignVCenter));
    // A row may become higher by a reason below one of its fields.
    if (element.P.Kind == feRow)
        caption->setMinimumHeight(caption->buddy()->sizeHint().height());
    cell.Grid->addWidget(caption, cell.Row, cell.Column, element.P.Kind == feRow ? Qt::AlignTop : Qt::Alignment());
    FParts.back().Widgets += caption;
}

QWidget *TFormView::Make(const TFormElement &element, const TCell &cell)
{
    switch (element.P.Kind) {
    case feField:
        return MakeField(element.P, cell);
    case feText:
        return new TTextBlock(cell.Owner, element.P.Heading, element.P.Lines);
    case feButton: {
        auto *const button = new QPushButton(element.P.Icon, element.P.Caption, cell.Owner);
        button->setAutoDefault(false);
        button->setToolTip(element.P.Hint);
        Connect(button, element.P.Action);
        return button;
    }
    case feWidget:
        element.P.Widget->setParent(cell.Owner);
        return element.P.Widget;
    case feGroup:
        return Fill(new QGroupBox(element.P.Caption.trimmed(), cell.Owner), element.Children, true);
    case feRow:
        return MakeRow(element, cell.Owner);
    case fePages:
        return MakePages(element, cell.Owner);
    default:
        return Fill(new QWidget(cell.Owner), element.Children);
    }
}

QWidget *TFormView::MakeField(const TElementProps &field, const TCell &cell)
{
    FEntries.push_back(std::make_unique<TEntry>());
    TEntry &entry = *FEntries.back();
    entry.Field = field;
    if (field.Get && field.Edit == ekAuto)
        entry.Field.Edit = KindOf(field.Get());
    Q_ASSERT_X(field.Get || FSource, "TFormView", "a named field in a form without a source of values");
    entry.Value = field.Get ? VariableOf(entry.Field) : FSource(entry.Field);
    if (entry.Field.Get)
        entry.Before = entry.Value->Value();
    entry.Grid = cell.Grid;
    entry.ReasonRow = cell.Row + 1;
    entry.Column = cell.ControlColumn;

    QWidget *const holder = field.SideButtons.empty() ? nullptr : new QWidget(cell.Owner);
    entry.Control = TFormControl::Make(entry.Field, holder ? holder : cell.Owner);
    QWidget *const control = entry.Control->Widget();
    control->setObjectName(field.Name);
    control->setToolTip(field.Hint);
    Bind(entry);
    if (!holder)
        return control;

    auto *const row = new QHBoxLayout(holder);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(fontMetrics().height() / 4);
    row->addWidget(control, field.Wide);
    for (const TElementProps::TSideButton &side : field.SideButtons) {
        auto *const button = new QToolButton(holder);
        button->setText(side.Caption);
        button->setToolTip(side.Hint);
        button->setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Minimum);
        Connect(button, side.Action);
        row->addWidget(button);
    }
    return holder;
}

QWidget *TFormView::MakeRow(const TFormElement &row, QWidget *owner)
{
    auto *const holder = new QWidget(owner);
    auto *const line = new QHBoxLayout(holder);
    FRows += line;
    Space(line);
    for (const TFormElement &element : row.Children) {
        // A text stands at the middle of the picture beside it; fields begin at the top.
        const Qt::Alignment place = element.P.Kind == feText ? Qt::AlignVCenter : Qt::Alignment();
        QWidget *const block = Fill(new QWidget(holder), {element});
        line->addWidget(block, GrowsWide(element.P), place);
        if (element.P.Kind != feGroup)
            continue;
        // Boxes beside each other are equally high.
        auto *const grid = static_cast<QGridLayout *>(block->layout());
        grid->setRowStretch(0, 1);
        grid->setRowStretch(grid->rowCount() - 1, 0);
    }
    return holder;
}

QWidget *TFormView::MakePages(const TFormElement &pages, QWidget *owner)
{
    auto *const tabs = new TTabs(owner);
    for (const TFormElement &page : pages.Children) {
        auto *const area = new TPageArea(Fill(new QWidget(tabs), page.Children, true));
        FParts.push_back({page.P, {}, tabs, tabs->addTab(area, page.P.Icon, page.P.Caption.trimmed())});
    }
    if (!pages.P.Set)
        return tabs;
    connect(tabs, &QTabWidget::currentChanged, this, [this, pages = pages.P](int page) {
        pages.Set(page);
        if (pages.OnChange)
            TApplication::Safely(pages.OnChange);
        Refresh();
    });
    return tabs;
}

void TFormView::Connect(QAbstractButton *button, const std::function<void()> &action)
{
    connect(button, &QAbstractButton::clicked, this, [this, action] {
        TApplication::Safely(action);
        Refresh();
    });
}

void TFormView::changeEvent(QEvent *event)
{
    QWidget::changeEvent(event);
    if (event->type() == QEvent::FontChange)
        FollowFont();
}

void TFormView::FollowFont()
{
    for (QGridLayout *grid : FGrids)
        Space(grid);
    for (QHBoxLayout *row : FRows)
        Space(row);
}

/// Distances are parts of a line's height, so that large type has room as well.
void TFormView::Space(QGridLayout *grid)
{
    QWidget *const holder = grid->parentWidget();
    const int line = fontMetrics().height();
    const int margin = holder->property("padded").toBool() ? line * 2 / 3 : 0;
    grid->setContentsMargins(margin, margin, margin, margin);
    grid->setHorizontalSpacing(line / 2);
    grid->setVerticalSpacing(line / 3);
    holder->updateGeometry();
}

void TFormView::Space(QHBoxLayout *row)
{
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(fontMetrics().height() * 2 / 3);
    row->parentWidget()->updateGeometry();
}

// Values

void TFormView::Bind(TEntry &entry)
{
    entry.Control->Typed = [this, &entry] { Begin(entry); };
    entry.Control->Done = [this, &entry] { TApplication::Safely([&] { Take(entry); }); };
    entry.Control->Entered = [&entry] {
        if (!entry.Typed)
            entry.Control->Show(*entry.Value);
    };
    // A dataset that moves tells every field; what depends on them is looked at once.
    entry.Value->Changed = [this, &entry] {
        if (entry.Typed && !entry.Value->IsEditing()) {
            entry.Typed = false; // given up with the whole row
            Accept(entry);
        }
        Show(entry);
        FPartsLater.start(0);
    };
    entry.Value->Collect = [this, &entry] {
        if (!Take(entry)) {
            entry.Control->Widget()->setFocus();
            throw EAbort(); // the reason stands beside the field
        }
    };
}

void TFormView::Begin(TEntry &entry)
{
    Accept(entry);
    if (std::exchange(entry.Typed, true))
        return;
    try {
        entry.Value->BeginEdit();
    } catch (const EError &error) {
        entry.Typed = false;
        entry.Control->Show(*entry.Value);
        Refuse(entry, error.Message());
    }
}

bool TFormView::Take(TEntry &entry)
{
    if (!entry.Typed) {
        entry.Control->Show(*entry.Value);
        return true;
    }
    const QVariant before = entry.Value->Value();
    try {
        entry.Control->Take(*entry.Value);
        if (entry.Field.Check)
            entry.Field.Check(entry.Value->Value());
    } catch (const EError &error) {
        if (entry.Value->Value() != before)
            entry.Value->SetValue(before);
        Refuse(entry, error.Message());
        return false;
    }
    entry.Typed = false;
    Accept(entry);
    if (entry.Field.OnChange)
        entry.Field.OnChange();
    Refresh();
    Q_EMIT Changed();
    return true;
}

bool TFormView::TakeOver()
{
    for (const auto &entry : FEntries) {
        QWidget *const control = entry->Control->Widget();
        bool right = Take(*entry);
        if (right && entry->Field.Required && control->isEnabledTo(this) && control->isVisibleTo(this) &&
            entry->Value->Text(false).isEmpty()) {
            Refuse(*entry, QStringLiteral("To pole trzeba wypełnić."));
            right = false;
        }
        if (!right) {
            control->setFocus();
            return false;
        }
    }
    return true;
}

void TFormView::Refuse(TEntry &entry, const QString &reason)
{
    if (!entry.Reason) {
        entry.Reason = new TTextBlock(entry.Grid->parentWidget());
        entry.Grid->addWidget(entry.Reason, entry.ReasonRow, entry.Column, 1, -1);
    }
    QPalette colours = palette();
    const bool dark = colours.color(QPalette::Window).lightness() < 128;
    colours.setColor(QPalette::Text, dark ? QColor(0xff, 0x8a, 0x80) : QColor(0xb7, 0x1c, 0x1c));
    entry.Reason->setPalette(colours);
    entry.Reason->SetText(reason);
    entry.Reason->show();
}

void TFormView::Accept(TEntry &entry)
{
    if (entry.Reason)
        entry.Reason->hide();
}

void TFormView::Restore()
{
    for (const auto &entry : FEntries)
        if (entry->Field.Get && entry->Value->Value() != entry->Before)
            entry->Value->SetValue(entry->Before);
}

void TFormView::Refresh()
{
    ShowParts();
    for (const auto &entry : FEntries)
        Show(*entry);
}

void TFormView::Show(TEntry &entry)
{
    const TElementProps &field = entry.Field;
    if (!entry.Typed)
        entry.Control->Show(*entry.Value);
    entry.Control->Allow(!field.Enabled || field.Enabled(), !field.ReadOnly && entry.Value->CanModify());
}

/// Conditions, texts and the page in front follow the values.
void TFormView::ShowParts()
{
    for (const TPart &part : FParts) {
        const TElementProps &element = part.Element;
        if (part.Pages && element.Visible)
            part.Pages->setTabVisible(part.Page, element.Visible());
        if (element.Kind == feText)
            static_cast<TTextBlock *>(part.Widgets.first())->SetText(element.Text());
        if (element.Kind == fePages && element.Get)
            static_cast<QTabWidget *>(part.Widgets.first())->setCurrentIndex(element.Get().toInt());
        for (QWidget *widget : part.Widgets) {
            if (element.Visible)
                widget->setVisible(element.Visible());
            if (element.Enabled)
                widget->setEnabled(element.Enabled());
        }
    }
}

QWidget *TFormView::ControlOf(const QString &name) const
{
    for (const auto &entry : FEntries)
        if (entry->Field.Name == name)
            return entry->Control->Widget();
    return nullptr;
}
