#include "TGridList.h"

#include "IDBExport.h"
#include "RowsClipboard.h"
#include "TGridSearch.h"
#include "framework/data/FieldFormats.h"
#include "framework/data/JDB.h"
#include "framework/props/JClasses.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TCellDelegate.h"
#include "platform/forms/TFormLayout.h"
#include "platform/forms/TTitleHeader.h"
#include "platform/forms/ViewColours.h"

IDBExport *DBExport = nullptr;

/// Tables inside editors and dialogs are lists as well.
static const auto ListsInForms =
    TFormLayout::NewGrid = [](QWidget *owner) -> TDBGridMT * { return new TGridList(owner); };

TGridList::TGridList(QWidget *owner) : TDBGridMT(owner), FSearch(new TGridSearch(this))
{
    SetIndicators(inOrdinal);
    OnFooterText = [this](TField *column, int row) {
        const TField *const sum = row == 0 && OnAggregateField ? OnAggregateField(column) : nullptr;
        return sum ? FormatByDisplayField(sum, column) : QString();
    };
    Titles()->SortMarker = [this](int column) -> std::optional<Qt::SortOrder> {
        const TField *const field = Model()->FieldAt(column);
        const auto state = field ? FSortAgent.GetFieldSortState(field->FieldName()) : TDBSortAgent::NotSorted;
        if (state == TDBSortAgent::NotSorted)
            return std::nullopt;
        return state == TDBSortAgent::Ascending ? Qt::AscendingOrder : Qt::DescendingOrder;
    };
    Titles()->IsFiltered = [this](int column) {
        return !FFilterFieldName.isEmpty() && Model()->ColumnOf(FFilterFieldName) == column;
    };
    connect(this, &TDBGridMT::TitleClick, this, &TGridList::ClickTitle);
    connect(Model(), &QAbstractItemModel::layoutChanged, Titles()->viewport(), qOverload<>(&QWidget::update));
    connect(Model(), &TDataSetModel::ActiveChanged, this, [this] {
        FSortAgent.SetDataSet(GetDataSet());
        if (DataSet())
            FInfoText.clear();
        viewport()->update();
    });
}

TGridList::~TGridList() = default;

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

void TGridList::SetInfoText(const QString &text)
{
    FInfoText = text;
    viewport()->repaint();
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
    return FEmptyText.isEmpty() ? QStringLiteral("Aktywna, ale brak pozycji w tym zestawieniu") : FEmptyText;
}

void TGridList::paintEvent(QPaintEvent *event)
{
    if (FBusyText.isEmpty() && HasData())
        return TDBGridMT::paintEvent(event);
    QPainter painter(viewport());
    const int line = fontMetrics().height();
    const QRect place = viewport()->rect().adjusted(line, line, -line, -line);
    painter.setPen(palette().color(QPalette::Disabled, QPalette::Text));
    painter.drawText(place, Qt::AlignHCenter | Qt::AlignTop | Qt::TextWordWrap, EmptyReason());
    painter.setPen(palette().color(QPalette::Text));
    painter.drawText(place.adjusted(0, 2 * line, 0, 0), Qt::AlignLeft | Qt::AlignTop | Qt::TextWordWrap, FInfoText);
}

// Order and search

void TGridList::ClickTitle(int column)
{
    const TField *const field = Model()->FieldAt(column);
    if (!field)
        return;
    if (SortWhenTitleClick && field->FieldKind() != fkCalculated)
        FSortAgent.ToggleField(field->FieldName());
    Q_EMIT TitleClicked(column, FSortAgent.GetFieldSortState(field->FieldName()) != TDBSortAgent::Descending);
}

void TGridList::SearchText(const QString &text)
{
    FSearch->Type(text);
}

void TGridList::SetFilterFieldName(const QString &fieldName)
{
    FFilterFieldName = fieldName;
    Titles()->viewport()->update();
}

bool TGridList::ShowGraphics() const
{
    return Cells()->ShowGraphics;
}

void TGridList::SetShowGraphics(bool show)
{
    Cells()->ShowGraphics = show;
    viewport()->update();
}

bool TGridList::EditValueInline(const QString &caption, QString &value)
{
    return DBScreenApp && DBScreenApp->EditString(value, caption);
}

void TGridList::DragOverMoveRow(const QPoint &point)
{
    if (!HasData())
        return;
    // At the upper and lower edge the rows move on.
    const int edge = Cells()->RowHeight();
    if (point.y() < edge)
        DataSet()->Prior();
    else if (point.y() > viewport()->height() - edge)
        DataSet()->Next();
    else if (const QModelIndex index = indexAt(point); index.isValid())
        setCurrentIndex(index.siblingAtColumn(qMax(0, CurrentColumnIndex())));
}

bool TGridList::ConfirmDelete(int count)
{
    return !DBScreenApp || DBScreenApp->AskYesNo(count > 1 ? QStringLiteral("Usunąć wszystkie zaznaczone pozycje?")
                                                           : QStringLiteral("Usunąć pozycję?"));
}

// What standard actions ask

void TGridList::CopyToClipboard()
{
    if (!HasData())
        return;
    if (DBExport)
        DBExport->CopySelectedRows(DataSet(), SelectedRows());
    else
        CopyRowsToClipboard(DataSet(), SelectedRows());
}

void TGridList::PasteFromClipboard()
{
    PasteRowsFromClipboard(DataSet());
}

bool TGridList::IsGUIEnabled(TDBGUIType type) const
{
    switch (type) {
    case gtEditSelectAll:
    case gtEditCopy:
    case gtEditPaste:
        return IsFocused();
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
        action->setEnabled(IsFocused() && GetSelectedCount() > 0);
        break;
    case gtEditPaste:
        action->setEnabled(IsFocused() && DataSet() && DataSet()->CanModify());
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
    dataSet->SetFiltered(!dataSet->Filtered());
    if (!dataSet->Filtered())
        dataSet->SetFilter({});
}

/// Only the checked rows when there are any.
void TGridList::Export()
{
    if (!DBExport || !HasData())
        return;
    TDataSet &dataSet = *DataSet();
    const TDataSetPosition position(&dataSet);
    const QString filter = dataSet.Filter();
    const bool filtered = dataSet.Filtered();
    const auto restore = qScopeGuard([&] {
        TApplication::Safely([&] {
            dataSet.SetFilter(filter);
            dataSet.SetFiltered(filtered);
        });
    });
    if (dataSet.FindField(QStringLiteral("checked"))) {
        const QString checked = QStringLiteral("checked <> '0'");
        const bool both = filtered && !filter.isEmpty();
        dataSet.SetFilter(both ? QStringLiteral("(%1) AND %2").arg(filter, checked) : checked);
        dataSet.SetFiltered(true);
        if (dataSet.IsEmpty()) {
            dataSet.SetFilter(filter);
            dataSet.SetFiltered(filtered);
        }
    }
    if (BeforeExport)
        BeforeExport();
    DBExport->ExportWithDialog(&dataSet, DataSource());
}
