#include "SeenFields.h"

#include "Confidential.h"
#include "Rights.h"
#include "TJClientDataSet.h"

static const TFieldDefsCollection *ColumnsAround(const TField &field)
{
    const auto *const dataSet = qobject_cast<const TJClientDataSet *>(field.DataSet());
    return dataSet ? &dataSet->FieldDefs : nullptr;
}

bool MayBeSeen(const TField &field)
{
    if (!HasRights(RightsOfValue(field)))
        return false;
    const TFieldDefsCollection *const columns = ColumnsAround(field);
    if (!columns)
        return true;
    if (const TFieldDefsItem *const column = columns->FindFieldDef(field.FieldName()))
        return column->CanBeSeen();
    return field.Visible() || field.HasDisplayLabel() || !columns->HidesOthers();
}

static const TFieldDefsItem *ColumnOf(const TField &field)
{
    const TFieldDefsCollection *const columns = ColumnsAround(field);
    return columns ? columns->FindFieldDef(field.FieldName()) : nullptr;
}

bool IsNeverVisible(const TField &field)
{
    const TFieldDefsItem *const column = ColumnOf(field);
    return column && column->IsForbidden();
}

static const char WantedLater[] = "wantedLater"; // while it is not needed

bool IsWanted(const TField &field)
{
    const QVariant later = field.property(WantedLater);
    return later.isValid() ? later.toBool() : field.Visible();
}

void SetWanted(TField &field, bool isWanted)
{
    if (field.property(WantedLater).isValid())
        field.setProperty(WantedLater, isWanted);
    else
        field.SetVisible(isWanted);
}

void ShowWhileNeeded(TField &field, bool isNeeded)
{
    const bool isWanted = IsWanted(field);
    const TFieldDefsItem *const column = ColumnOf(field);
    const bool isShown = isNeeded && (!column || column->CanBeSeen());
    field.setProperty(WantedLater, isShown ? QVariant() : isWanted);
    field.SetVisible(isShown && isWanted);
}

QStringList RightsToSee(const TField &field)
{
    const TFieldDefsItem *const column = ColumnOf(field);
    const QStringList own = RightsOfValue(field);
    return column && own.isEmpty() ? column->Rights : own;
}
