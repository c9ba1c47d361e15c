#include "TJDBTreeView.h"

#include "framework/props/Values.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/forms/TCellDelegate.h"
#include "platform/forms/TTitleHeader.h"
#include "platform/forms/TViewCursor.h"
#include "platform/forms/TViewSearch.h"
#include "platform/forms/ViewColours.h"

TJDBTreeView::TJDBTreeView(QWidget *owner) : QTreeView(owner), FModel(new TDataSetModel(this))
{
    setHeader(new TTitleHeader(this));
    setModel(FModel);
    FCells = new TCellDelegate(this);
    FCells->RowLines = false;
    setItemDelegate(FCells);
    FCursor = new TViewCursor(this);
    setUniformRowHeights(true);
    setAllColumnsShowFocus(true);
    setEditTriggers(NoEditTriggers);
    (new TViewSearch(this))->Field = [this] { return FModel->FieldAt(0); };
    connect(FModel, &QAbstractItemModel::modelReset, this, [this] { SizeColumns(); });
    connect(FModel, &TDataSetModel::UpdateData, this, [this] { FCells->TakeOver(); });
}

void TJDBTreeView::SetFields(const QString &masterField, const QString &detailField,
                             const std::vector<TFormElement> &columns)
{
    FMasterField = masterField;
    FDetailField = detailField;
    setHeaderHidden(columns.size() < 2);
    header()->setStretchLastSection(columns.size() < 2);
    FModel->SetTree(masterField, detailField);
    FModel->SetColumns(columns);
}

void TJDBTreeView::SizeColumns()
{
    constexpr int first = 40; // with what stands before the texts
    for (int column = 0; column < FModel->columnCount(); ++column) {
        const int characters = FModel->Column(column).Width > 0 ? FModel->Width(column)
                               : column == 0                    ? first
                                                                : qMin(FModel->Width(column), first);
        header()->resizeSection(column, fontMetrics().horizontalAdvance(u'0') * characters + 2 * MarginOf(this));
    }
}

// Ticks

static bool HoldsTicks(const TField &field)
{
    return field.IsNumeric() || field.DataType() == ftString || field.DataType() == ftBoolean;
}

void TJDBTreeView::SetCheckField(const QString &fieldName)
{
    const TField *const known = FModel->DataSet() ? FModel->DataSet()->FindField(fieldName) : nullptr;
    if (known && !HoldsTicks(*known))
        throw EError(QStringLiteral("Pole \"%1\" nie może przechowywać zaznaczeń.").arg(fieldName));
    FCheckField = fieldName;
    FModel->IsChecked = [this](int row) {
        const TField *const field = FModel->DataSet()->FindField(FCheckField);
        const QVariant value = field ? FModel->DataSet()->ValueAt(row, field) : QVariant();
        return value.typeId() == QMetaType::Bool ? value.toBool() : !ReadNumber(value).value_or(TDecimal()).IsZero();
    };
    FModel->SetChecked = [this](int row, bool checked) { SetChecked(row, checked); };
    viewport()->update();
}

void TJDBTreeView::SetChecked(int row, bool checked)
{
    TDataSet &dataSet = *FModel->DataSet();
    dataSet.SetRecNo(row + 1);
    TField *const field = dataSet.FieldByName(FCheckField);
    dataSet.Edit();
    field->SetValue(field->DataType() == ftBoolean ? QVariant(checked) : QVariant(int(checked)));
    dataSet.Post();
}

// Nodes

void TJDBTreeView::AddNode(bool below)
{
    TDataSet *const dataSet = FModel->DataSet();
    if (!dataSet)
        return;
    const QVariant above = dataSet->IsEmpty() ? QVariant() : dataSet->FieldValues(below ? FMasterField : FDetailField);
    dataSet->DisableControls();
    {
        const auto enable = qScopeGuard([dataSet] { dataSet->EnableControls(); });
        dataSet->Append();
        TField *const key = dataSet->FieldByName(FMasterField);
        if (key->IsText() && key->IsNull())
            key->SetValue(NewGUIDString());
        dataSet->FieldByName(FDetailField)->SetValue(above);
    }
    QTreeView::edit(currentIndex().siblingAtColumn(0));
}

void TJDBTreeView::DeleteNode()
{
    TDataSet *const dataSet = FModel->DataSet();
    if (!dataSet || dataSet->IsEmpty())
        return;
    QStringList rows;
    QModelIndexList nodes{currentIndex().siblingAtColumn(0)};
    while (!nodes.isEmpty()) {
        const QModelIndex node = nodes.takeFirst();
        rows.prepend(dataSet->BookmarkAt(FModel->PlaceOf(node)));
        for (int row = 0; row < FModel->rowCount(node); ++row)
            nodes += FModel->index(row, 0, node);
    }
    dataSet->DisableControls();
    const auto enable = qScopeGuard([dataSet] { dataSet->EnableControls(); });
    for (const QString &row : std::as_const(rows)) {
        dataSet->GotoBookmark(row);
        dataSet->Delete();
    }
}

// What standard actions ask

int TJDBTreeView::GetSelectedCount() const
{
    return HasData() ? FCursor->SelectedCount() : 0;
}

bool TJDBTreeView::IsGUIEnabled(TDBGUIType) const
{
    return false; // searching is all that a tree has
}

void TJDBTreeView::UpdateGUIAction(QAction *action, TDBGUIType, bool execute)
{
    if (!execute)
        action->setEnabled(false);
}
