#include "TJDBTreeView.h"

#include "framework/props/Values.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/forms/TCellDelegate.h"

TJDBTreeView::TJDBTreeView(QWidget *owner) : TGridList(owner)
{
    SetIndicators({});
    SetOption(dgRowLines, false);
}

void TJDBTreeView::SetFields(const QString &masterField, const QString &detailField,
                             const std::vector<TFormElement> &columns)
{
    FMasterField = masterField;
    FDetailField = detailField;
    SetOption(dgTitles, columns.size() > 1);
    SetAutoFitColWidths(columns.size() == 1);
    Model()->SetTree(masterField, detailField);
    SetColumns(columns);
}

// Ticks

static bool HoldsTicks(const TField &field)
{
    return field.IsNumeric() || field.DataType() == ftString || field.DataType() == ftBoolean;
}

void TJDBTreeView::SetCheckField(const QString &fieldName)
{
    const TField *const known =
        Model()->DataSet() && !fieldName.isEmpty() ? Model()->DataSet()->FieldByName(fieldName) : nullptr;
    if (known && !HoldsTicks(*known))
        throw EError(QStringLiteral("Pole \"%1\" nie może przechowywać zaznaczeń.").arg(fieldName));
    FCheckField = fieldName;
    Model()->IsChecked = [this](int row) {
        const TField *const field = Model()->DataSet()->FindField(FCheckField);
        const QVariant value = field ? Model()->DataSet()->ValueAt(row, field) : QVariant();
        return value.typeId() == QMetaType::Bool ? value.toBool() : !ReadNumber(value).value_or(TDecimal()).IsZero();
    };
    Model()->SetChecked = [this](int row, bool checked) { SetChecked(row, checked); };
    SetIndicators(inCheck);
}

void TJDBTreeView::SetChecked(int row, bool checked)
{
    TDataSet &dataSet = *Model()->DataSet();
    dataSet.SetRecNo(row + 1);
    TField *const field = dataSet.FieldByName(FCheckField);
    dataSet.Edit();
    field->SetValue(field->DataType() == ftBoolean ? QVariant(checked) : QVariant(int(checked)));
    dataSet.Post();
}
