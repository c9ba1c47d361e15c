#include "TGridList.h"

#include "RowsClipboard.h"
#include "TAutoFieldFilter.h"
#include "TGridFilterRow.h"
#include "TGridHeaderFilterCombo.h"
#include "TGridSearch.h"
#include "TGridSwitches.h"
#include "framework/data/FieldFormats.h"
#include "framework/data/JDB.h"
#include "framework/data/SeenFields.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/forms/TEditTarget.h"
#include "framework/props/JClasses.h"
#include "platform/data/FieldLabels.h"
#include "platform/data/Formats.h"
#include "platform/data/HiddenRows.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TCellDelegate.h"
#include "platform/forms/TFormLayout.h"
#include "platform/forms/TTitleHeader.h"
#include "platform/forms/TViewSearch.h"
#include "platform/forms/TypedRow.h"
#include "platform/forms/ViewColours.h"

IDBExport *DBExport = nullptr;

/// Tables inside editors and dialogs are lists as well.
static const auto ListsInForms =
    TFormLayout::NewGrid = [](QWidget *owner) -> TDBGridMT * { return new TGridList(owner); };

const TFieldDefsItem *DefinitionOf(const TField &field)
{
    const auto *const rows = qobject_cast<TJClientDataSet *>(field.DataSet());
    return rows ? rows->FieldDefs.FindFieldDef(field.FieldName()) : nullptr;
}

/// Cells are edited as their column's definition says.
static void DescribeColumn(TElementProps &column, const TField &field)
{
    if (const TFieldDefsItem *const known = DefinitionOf(field))
        known->Describe(column, field);
}

static bool CanSortBy(const TField &field)
{
    const TFieldDefsItem *const known = DefinitionOf(field);
    return field.FieldKind() != fkCalculated && (!known || known->ExtOptions.Sorting);
}

/// Headings would show the values of a column that another user may have grouped by in a shared arrangement.
static QStringList ThoseForHim(const TDataSetModel &rows, QStringList fieldNames)
{
    fieldNames.removeIf([&](const QString &name) {
        const TField *const field = rows.DataSet() ? rows.DataSet()->FindField(name) : nullptr;
        return field && !MayBeSeen(*field);
    });
    return fieldNames;
}

TGridList::TGridList(QWidget *owner)
    : TDBGridMT(owner), FSearch(new TGridSearch(this)), FSwitches(new TGridSwitches(this)),
      FHeaderFilter(std::make_unique<TAutoFieldFilter>())
{
    SetIndicators(inOrdinal);
    Model()->OnDescribe = DescribeColumn;
    OnFooterText = [this](TField *column, int row) {
        const TField *const sum = row == 0 && OnAggregateField ? OnAggregateField(column) : nullptr;
        return !sum ? QString() : DataSet()->IsComplete() ? FormatByDisplayField(sum, column) : QStringLiteral("…");
    };
    Model()->OnGroupText = [this](TField &column, const std::vector<int> &rows, bool isFooter) {
        return GroupText(column, rows, isFooter);
    };
    Model()->HasGroupFooter = [this](TField &column) { return !GroupSumOf(column, true).first.isEmpty(); };
    Titles()->SortMarker = [this](int column) -> std::optional<Qt::SortOrder> {
        const TField *const field = Model()->FieldAt(column);
        const auto state = field ? FSortAgent.GetFieldSortState(field->FieldName()) : TDBSortAgent::NotSorted;
        if (state == TDBSortAgent::NotSorted)
            return std::nullopt;
        return state == TDBSortAgent::Ascending ? Qt::AscendingOrder : Qt::DescendingOrder;
    };
    Titles()->IsFiltered = [this](int column) {
        return (FHeaderFilter->Active() && Model()->ColumnOf(FHeaderFilter->FieldName()) == column) ||
               (FFilterRow && FFilterRow->IsFiltering(Model()->Column(column).Name));
    };
    connect(this, &TDBGridMT::OptionsChanged, this, &TGridList::FollowOptions);
    connect(this, &TDBGridMT::TitleClick, this, &TGridList::ClickTitle);
    connect(this, &TDBGridMT::TitleMouseUp, this, [this](int column, Qt::MouseButton button) {
        button == Qt::RightButton ? ShowTitleMenu(column) : ShowHeaderFilter(column);
    });
    connect(Titles(), &TTitleHeader::DraggedOut, this, [this](int column) {
        const TField *const field = Model()->FieldAt(column);
        if (field && GroupableFields().contains(field->FieldName()) && !Model()->Groups().contains(field->FieldName()))
            SetGroups(Model()->Groups() + QStringList{field->FieldName()});
    });
    connect(Model(), &QAbstractItemModel::layoutChanged, Titles()->viewport(), qOverload<>(&QWidget::update));
    connect(Model(), &TDataSetModel::ActiveChanged, this, [this] {
        FSortAgent.SetDataSet(GetDataSet());
        FHeaderFilter->SetDataSet(GetDataSet());
        if (const QStringList groups = Model()->Groups(); groups != ThoseForHim(*Model(), groups))
            SetGroups(groups);
        viewport()->update();
    });
    connect(Model(), &TDataSetModel::Notified, this, [this](int note) {
        if (note != ShowHiddenRows)
            return;
        FHeaderFilter->Clear();
        if (FFilterRow)
            FFilterRow->Clear();
    });
}

TGridList::~TGridList()
{
    FHeaderFilter->LetGo();
}

TDataSet *TGridList::GetDataSet() const
{
    return DataSource() ? DataSource()->DataSet() : nullptr;
}

void TGridList::SetDataSource(TDataSource *source)
{
    TDBGridMT::SetDataSource(source);
    FSortAgent.SetDataSet(GetDataSet());
}

// Texts instead of rows

void TGridList::SetEmptyText(const QString &text)
{
    FEmptyText = text;
    viewport()->update();
}

void TGridList::SetInactiveText(const QString &text)
{
    FInactiveText = text;
    viewport()->update();
}

void TGridList::SetBusy(bool busy, const QString &caption)
{
    if (busy == !FBusyText.isEmpty())
        return;
    FBusyText = !busy ? QString() : caption.isEmpty() ? QStringLiteral("Przetwarzam") : caption;
    if (TDataSet *const dataSet = GetDataSet())
        busy ? dataSet->DisableControls() : dataSet->EnableControls();
    viewport()->repaint();
}

QString TGridList::EmptyReason() const
{
    if (!FBusyText.isEmpty())
        return FBusyText;
    if (!GetDataSet())
        return QStringLiteral("(Brak źródła danych)");
    if (!DataSet())
        return FInactiveText.isEmpty() ? QStringLiteral("(Nieaktywna)") : FInactiveText;
    if (const QStringList conditions = Conditions(); !conditions.isEmpty())
        return "Żadna pozycja nie spełnia warunków:\n" + conditions.join(u'\n');
    return FEmptyText.isEmpty() ? QStringLiteral("Aktywna, ale brak pozycji w tym zestawieniu") : FEmptyText;
}

void TGridList::paintEvent(QPaintEvent *event)
{
    if (FBusyText.isEmpty() && HasData())
        return TDBGridMT::paintEvent(event);
    QPainter painter(viewport());
    const int line = fontMetrics().height();
    const int above =
        qBound(0, (viewport()->height() - line) / 2, line); // in sight also where there is room for a line only
    const QRect place = viewport()->rect().adjusted(line, above, -line, 0);
    painter.setPen(palette().color(QPalette::PlaceholderText));
    painter.drawText(place, Qt::AlignHCenter | Qt::AlignTop | Qt::TextWordWrap, EmptyReason());
}

// Order and search

void TGridList::ClickTitle(int column)
{
    const TField *const field = Model()->FieldAt(column);
    if (!field)
        return;
    if (SortWhenTitleClick && CanSortBy(*field))
        FSortAgent.ToggleField(field->FieldName());
    Q_EMIT TitleClicked(column, FSortAgent.GetFieldSortState(field->FieldName()) != TDBSortAgent::Descending);
}

bool TGridList::IsOpenedBy(const QEvent &event) const
{
    return event.type() == QEvent::KeyPress && IsPlainEnter(static_cast<const QKeyEvent &>(event)) &&
           !FSearch->IsLost();
}

void TGridList::SearchText(const QString &text)
{
    FSearch->Type(text);
}

QRect TGridList::TitlePlace(int column) const
{
    const QRect title = Titles()->TitleRect(column);
    return {Titles()->viewport()->mapToGlobal(title.topLeft()), title.size()};
}

void TGridList::ShowHeaderFilter(int column)
{
    TField *const field = Model()->FieldAt(column);
    if (!DataSet() || !field || field->IsBlob())
        return;
    const TChoices values = FHeaderFilter->Values(*Model(), column);
    const auto choose = [this, field = QPointer(field), values](int index) {
        if (index < 0)
            FHeaderFilter->Clear();
        else if (field)
            FHeaderFilter->Apply(*field, values[index]);
        Titles()->viewport()->update();
    };
    (new TGridHeaderFilterCombo(this, values, choose))->ShowBelow(TitlePlace(column));
}

/// Conditions that nobody sees hide no rows.
void TGridList::FollowOptions()
{
    const bool isShown = Options().testFlag(dgFilterRow) && Options().testFlag(dgTitles);
    if (isShown == bool(FFilterRow))
        return;
    if (isShown) {
        FFilterRow = new TGridFilterRow(*this);
        connect(FFilterRow, &TGridFilterRow::Changed, this,
                [this](const TSqlText &condition) { FHeaderFilter->SetTyped(condition); });
    } else {
        FFilterRow->Clear();
        FFilterRow->hide();
        std::exchange(FFilterRow, nullptr)->deleteLater();
    }
    Titles()->SetStrip(FFilterRow);
}

void TGridList::EditFilterRow()
{
    FSwitches->ShowFilterRow();
    if (FFilterRow)
        FFilterRow->Edit(IsRowSelect() ? Model()->ColumnOf(FSortAgent.GetSortField()) : CurrentColumnIndex());
}

QString TGridList::FilterRowText() const
{
    return FFilterRow ? FFilterRow->InfoText() : QString();
}

QStringList TGridList::Conditions() const
{
    QStringList conditions = FConditionsRead + FHeaderFilter->Captions() + QStringList{FilterRowText()};
    conditions.removeAll(QString());
    return conditions;
}

void TGridList::ShowTitleMenu(int column)
{
    TField *const field = Model()->FieldAt(column);
    if (!DataSet() || !field)
        return;
    auto *const menu = new QMenu(this);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    const auto add = [&](const char *icon, const QString &caption, const std::function<void()> &action) {
        connect(menu->addAction(QIcon::fromTheme(QString::fromLatin1(icon)), caption), &QAction::triggered, this,
                [action] { TApplication::Safely(action); });
    };
    const auto sort = [this, name = field->FieldName()](TDBSortAgent::TState order) {
        return [this, name, order] { FSortAgent.SortByField(name, order); };
    };
    if (CanSortBy(*field)) {
        add("view-sort-ascending", QStringLiteral("Ustaw &rosnąco"), sort(TDBSortAgent::Ascending));
        add("view-sort-descending", QStringLiteral("Ustaw &malejąco"), sort(TDBSortAgent::Descending));
    }
    add("view-filter", QStringLiteral("&Filtruj wg wartości..."), [this, column] { ShowHeaderFilter(column); });
    const QString key = QKeySequence(Qt::ALT | Qt::Key_Up).toString(QKeySequence::NativeText);
    add("view-filter", "&Wiersz filtra\t" + key, [this, column] {
        EditFilterRow();
        FFilterRow->Edit(column);
    });
    if (const int count = Titles()->visualIndex(column) + 1; count <= FrozenCols())
        add("object-unlocked", "Od&blokuj kolumny", [this] { FSwitches->Freeze(0); });
    else
        add("object-locked", "Za&blokuj kolumny do tej", [this, count] { FSwitches->Freeze(count); });
    AddGroupActions(*menu, field->FieldName());
    if (!Model()->HasOwnColumns())
        AddColumnActions(*menu, *field);
    menu->popup(TitlePlace(column).bottomLeft());
}

/// To hide the column, and to show or hide any that people may see.
void TGridList::AddColumnActions(QMenu &menu, TField &field)
{
    menu.addSeparator();
    connect(menu.addAction(QStringLiteral("&Ukryj kolumnę")), &QAction::triggered, &field,
            [&field] { field.SetVisible(false); });
    QMenu *const all = menu.addMenu(QStringLiteral("&Kolumny"));
    for (TField *other : DataSet()->Fields()) {
        const TFieldDefsItem *const known = DefinitionOf(*other);
        if (!other->Visible() && !(known ? known->CanBeSeen() : other->HasDisplayLabel()))
            continue;
        QAction *const action = all->addAction(LabelInText(*other));
        action->setCheckable(true);
        action->setChecked(other->Visible());
        connect(action, &QAction::toggled, other, [other](bool on) {
            ShowWhileNeeded(*other, true); // by him
            other->SetVisible(on);
        });
    }
}

// Groups

void TGridList::SetGroups(const QStringList &fieldNames)
{
    Model()->SetGroups(ThoseForHim(*Model(), fieldNames));
    Q_EMIT GroupsChanged();
}

QStringList TGridList::GroupableFields() const
{
    QStringList names;
    for (int column = 0; column < Model()->columnCount(); ++column)
        if (const TField *const field = Model()->FieldAt(column); field && !field->IsBlob())
            if (const TFieldDefsItem *const known = DefinitionOf(*field); !known || known->ExtOptions.Grouping)
                names += field->FieldName();
    return names;
}

void TGridList::AddGroupActions(QMenu &menu, const QString &fieldName)
{
    const bool isGrouped = Model()->Groups().contains(fieldName, Qt::CaseInsensitive);
    if (!isGrouped && !GroupableFields().contains(fieldName))
        return;
    menu.addSeparator();
    QAction *const group = menu.addAction(QIcon::fromTheme("view-group"), QStringLiteral("&Grupuj wg tej kolumny"));
    group->setCheckable(true);
    group->setChecked(isGrouped);
    connect(group, &QAction::toggled, this, [this, fieldName](bool on) {
        QStringList groups = Model()->Groups();
        groups.removeIf([&](const QString &name) { return !name.compare(fieldName, Qt::CaseInsensitive); });
        SetGroups(on ? groups << fieldName : groups);
    });
}

std::pair<QString, QString> TGridList::GroupSumOf(TField &column, bool isFooter) const
{
    const auto *const sum =
        dynamic_cast<const TAggregateField *>(OnAggregateField ? OnAggregateField(&column) : nullptr);
    QString expression, format;
    if (const TFieldDefsItem *const known = DefinitionOf(column)) {
        expression = isFooter ? known->GroupFooterSum() : known->GroupSum();
        const TFieldDefsSummaryOptions &options = known->SummaryOptions;
        format = isFooter && !options.GroupFooterFormat.isEmpty() ? options.GroupFooterFormat : options.GroupFormat;
    }
    if (sum && expression.isEmpty())
        expression = sum->Expression();
    if (format.isEmpty())
        format = sum && !sum->DisplayFormat().isEmpty() ? sum->DisplayFormat() : column.DisplayFormat();
    return {expression, format};
}

QString TGridList::GroupText(TField &column, const std::vector<int> &rows, bool isFooter) const
{
    const auto *const dataSet = qobject_cast<const TClientDataSet *>(DataSet());
    const auto [expression, format] = GroupSumOf(column, isFooter);
    return dataSet && !expression.isEmpty() ? FormatVariant(format, dataSet->AggregateOf(rows, expression)) : QString();
}

void TGridList::keyPressEvent(QKeyEvent *event)
{
    if (event == QKeySequence::Copy)
        CopyToClipboard();
    else if (event->keyCombination() == (Qt::ALT | Qt::Key_Up) ||
             event->keyCombination() == (Qt::CTRL | Qt::SHIFT | Qt::Key_F)) // that one has another use in some windows
        EditFilterRow();
    else if (event->key() == Qt::Key_Down && event->modifiers() == Qt::AltModifier && IsRowSelect())
        ShowHeaderFilter(qMax(0, Model()->ColumnOf(FSortAgent.GetSortField())));
    else if (event->key() == Qt::Key_Down && event->modifiers() == (Qt::ControlModifier | Qt::AltModifier) &&
             !IsRowSelect())
        TApplication::Safely([this] { ChooseForField(); });
    else
        TDBGridMT::keyPressEvent(event);
}

/// For a field looked up elsewhere, the key is chosen.
void TGridList::ChooseForField()
{
    const auto *const rows = qobject_cast<TJClientDataSet *>(DataSet());
    TField *const field = Model()->FieldAt(CurrentColumnIndex());
    if (!rows || !rows->ChoiceForField || !field)
        return;
    TField *const key = field->FieldKind() == fkLookup ? rows->FindField(field->Lookup().KeyFields) : nullptr;
    rows->ChoiceForField(key ? key : field);
}

void TGridList::SetShowGraphics(bool show)
{
    Cells()->ShowGraphics = show;
    viewport()->update();
}

bool TGridList::EditValueInline(const QString &caption, QString &value)
{
    constexpr int narrowest = 24; // characters
    const QRect cell = GetCurrentCellRect();
    TEOkCancelDlg dialog(caption, Form{Input(value).Width(narrowest)});
    dialog.move(viewport()->mapToGlobal(cell.bottomLeft()));
    return dialog.Execute();
}

void TGridList::DragOverMoveRow(const QPoint &point)
{
    if (!HasData())
        return;
    // At the upper and lower edge the rows move on.
    const int edge = Cells()->RowHeight();
    QScrollBar *const bar = verticalScrollBar();
    bar->setValue(bar->value() + (point.y() > viewport()->height() - edge) - (point.y() < edge));
    if (const QModelIndex index = indexAt(point); index.isValid())
        setCurrentIndex(index.siblingAtColumn(qMax(0, CurrentColumnIndex())));
}

bool TGridList::ConfirmDelete(int count)
{
    return !DBScreenApp || DBScreenApp->AskYesNo(count > 1 ? QStringLiteral("Usunąć wszystkie zaznaczone pozycje?")
                                                           : QStringLiteral("Usunąć pozycję?"));
}

// What standard actions ask

/// The figure on which somebody stood who has copied a single row.
static struct
{
    QPointer<const QMimeData> Row;
    QPointer<const TGridList> Table;
    QPoint Cell;
    QString Text;
} Copied;

/// Null where none is typed.
static QPoint FigureIn(const TGridList &table)
{
    const QModelIndex cell = table.currentIndex();
    return cell.flags().testFlag(Qt::ItemIsEditable) && HoldsNumbers(*table.Model(), cell.column())
               ? QPoint(cell.column(), table.DataSet()->RecNo())
               : QPoint();
}

void TGridList::CopyToClipboard()
{
    if (!HasData())
        return;
    const QStringList marked = MarkedRows ? MarkedRows() : QStringList();
    CopyRowsToClipboard(DataSet(), marked.isEmpty() ? SelectedRows() : marked);
    Copied.Table = nullptr;
    if (const QPoint cell = IsRowSelect() ? QPoint() : FigureIn(*this);
        marked.isEmpty() && SelectedCount() == 1 && !cell.isNull())
        Copied = {QGuiApplication::clipboard()->mimeData(), this, cell, Model()->FieldAt(cell.x())->Text()};
}

/// He has gone to another figure of the same table, and means that one: in a new row, or where it was copied, the row
/// is meant.
static bool IsFigureMeant(const TGridList &table)
{
    if (Copied.Table != &table || !Copied.Row || Copied.Row != QGuiApplication::clipboard()->mimeData() ||
        !table.HasData() || IsNewAndEmpty(table.DataSet()))
        return false;
    const QPoint cell = FigureIn(table);
    return !cell.isNull() && cell != Copied.Cell;
}

/// Rows become new ones; a text is typed into the current cell.
void TGridList::PasteFromClipboard()
{
    if (IsFigureMeant(*this)) {
        TypeIn(Copied.Text);
    } else if (HoldsRows(QGuiApplication::clipboard()->mimeData())) {
        if (CanPaste()) {
            const int first = DataSet()->RecordCount() - IsNewAndEmpty(DataSet());
            PasteRowsFromClipboard(DataSet());
            // He types the amounts of several from the top.
            const bool goesDown = !Paper.Amounts.isEmpty() && DataSet()->RecordCount() > first + 1;
            if (goesDown)
                DataSet()->GotoBookmark(DataSet()->BookmarkAt(first));
            // What is typed next is no other name for the current one.
            BeginRow();
            PassSubject();
            FocusFirstOf(Paper.Amounts);
            if (goesDown)
                TypeDown();
            AfterPaste();
        }
    } else if (!IsRowSelect()) {
        QKeyEvent paste(QEvent::KeyPress, Qt::Key_V, Qt::ControlModifier);
        TDBGridMT::keyPressEvent(&paste);
    }
}

/// Where a row may be added. Rows that are only chosen from have nobody who would save or undo a new one.
bool TGridList::CanPaste() const
{
    return !IsRowSelect() && !DisableDownKeyAppend && DataSet() && DataSet()->CanModify();
}

bool TGridList::IsGUIEnabled(TDBGUIType type) const
{
    switch (type) {
    case gtEditSelectAll:
    case gtEditCopy:
    case gtEditPaste:
        return FocusBehindMenus() == this;
    case gtExport:
    case gtFilter:
    case gtSortAZ:
    case gtSortZA:
        return true;
    default:
        return false;
    }
}

void TGridList::UpdateGUIAction(QAction *action, TDBGUIType type, bool execute)
{
    if (execute)
        return ExecuteGUI(type);
    switch (type) {
    case gtEditSelectAll:
    case gtRefreshF5:
    case gtRefreshAll:
        action->setEnabled(true);
        break;
    case gtEditCopy:
        action->setEnabled(FocusBehindMenus() == this && GetSelectedCount() > 0);
        break;
    case gtEditPaste:
        action->setEnabled(FocusBehindMenus() == this && !IsRowSelect() && DataSet() && DataSet()->CanModify());
        break;
    case gtExport:
        action->setVisible(DBExport);
        action->setEnabled(DBExport && HasData());
        break;
    case gtFilter:
        action->setEnabled(DataSet());
        action->setChecked(DataSet() && DataSet()->Filtered());
        break;
    case gtSortAZ:
    case gtSortZA:
        action->setEnabled(HasData());
        action->setChecked(HasData() && !FSortAgent.GetSortField().isEmpty() &&
                           FSortAgent.IsSortAscending() == (type == gtSortAZ));
        break;
    case gtCheck:
    case gtUnCheck:
    case gtCheckAll:
    case gtUnCheckAll:
    case gtPushPin:
    case gtRepushPin:
        action->setEnabled(false);
        break;
    default:
        break;
    }
}

void TGridList::ExecuteGUI(TDBGUIType type)
{
    switch (type) {
    case gtEditSelectAll:
        if (DataSet())
            DataSet()->RecordCount(); // rows that are still on their way are meant, too
        return SelectAll();
    case gtEditCopy:
        return CopyToClipboard();
    case gtEditPaste:
        return PasteFromClipboard();
    case gtExport:
        return Export();
    case gtFilter:
        return ToggleFilter();
    case gtSortAZ:
    case gtSortZA:
        return FSortAgent.SetSortAscending(type == gtSortAZ);
    default:
        break;
    }
}

void TGridList::ToggleFilter()
{
    TDataSet *const dataSet = DataSet();
    if (!dataSet)
        return;
    if (!FilterRowText().isEmpty())
        return FFilterRow->Clear();
    dataSet->SetFiltered(!dataSet->Filtered());
    if (!dataSet->Filtered())
        dataSet->SetFilter({});
}

TExportedRows TGridList::RowsToExport() const
{
    const bool meansChecked = Model()->IsChecked && (!MeansChecked || MeansChecked());
    TExportedRows rows{.DataSet = DataSet()};
    for (int column = 0; column < Model()->columnCount(); ++column)
        if (TField *const field = Model()->FieldAt(column)) {
            rows.Columns.push_back({field, Model()->Caption(column).replace(u'|', u' ')});
            if (Model()->HasOwnTexts(column))
                rows.Columns.back().Text = [this, column](int row) { return Model()->CellText(row, column); };
        }
    std::vector<TExportedRows::TLine> checked;
    for (TDataSetModel::TLine &line : Model()->Lines()) {
        if (line.Place >= 0 && meansChecked && Model()->IsChecked(line.Place))
            checked.push_back({line.Place});
        rows.Lines.push_back({line.Place, line.Level, std::move(line.Texts)});
    }
    if (!checked.empty())
        rows.Lines = std::move(checked);
    return rows;
}

void TGridList::Export()
{
    if (!DBExport || !HasData())
        return;
    if (BeforeExport)
        BeforeExport();
    DBExport->Run(RowsToExport());
}
