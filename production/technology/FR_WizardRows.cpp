#include "FR_WizardRows.h"

#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "production/construction/D_TOB.h"

TFRWizardRows::TFRWizardRows(const QString &storedId, const QString &keyField, const TFieldDefsCollection &columns,
                             TChoosing choosing)
    : TFRGridView(storedId)
{
    Rows.SetupShell(kmList, {}, keyField);
    Rows.FieldDefs() = columns;
    Rows.Permissions = spEdit;
    SetShell(&Rows);
    SetCheckMarks(choosing == TickedRows);
    GL()->SetEmptyText("<Brak danych>");
    setMinimumSize(fontMetrics().averageCharWidth() * 92, fontMetrics().height() * 8);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    OnGetCellParams = [](TCellParams &cell) {
        const TField *const kind = cell.Field->DataSet()->FindField("Def_Obj");
        if (kind && cell.Field->FieldName().startsWith("symbol", Qt::CaseInsensitive))
            cell.Icon = M_Tesmar().KindIcon(kind->AsInteger());
    };
}

QSize TFRWizardRows::sizeHint() const
{
    return QSize(50, 20) * fontMetrics().height();
}

void TFRWizardRows::Read(const TSqlText &rows)
{
    const QString current = Key();
    Rows.Close();
    Rows.DefaultSQL = rows;
    Rows.Reopen();
    Rows.LocateKey(current);
}

void TFRWizardRows::TickIn(const QString &field)
{
    Rows.CheckFieldName = field;
    SetCheckMarks(!field.isEmpty());
}

static bool HoldsOrWarns(bool holds, const QString &otherwise)
{
    if (!holds)
        DBScreenApp->ShowWarning(otherwise);
    return holds;
}

bool TFRWizardRows::HasChoice(const QString &otherwise) const
{
    return HoldsOrWarns(Rows.HasRecords(), otherwise);
}

bool TFRWizardRows::HasTicks(const QString &otherwise) const
{
    return HoldsOrWarns(!Rows.CheckedRows().isEmpty(), otherwise);
}
