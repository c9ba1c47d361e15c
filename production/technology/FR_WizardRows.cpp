#include "FR_WizardRows.h"

#include "framework/grids/TGridList.h"

TFRWizardRows::TFRWizardRows(const QString &storedId, const QString &keyField, const TFieldDefsCollection &columns,
                             TChoosing choosing)
    : TFRGridView(storedId), Rows(*new TClientDataSetBrowseShell(this))
{
    Rows.SetupShell(kmList, {}, keyField);
    Rows.FieldDefs() = columns;
    Rows.Permissions = spEdit;
    SetShell(&Rows);
    SetCheckMarks(choosing == TickedRows);
    GL()->SetEmptyText("<Brak danych>");
    setMinimumWidth(fontMetrics().averageCharWidth() * 92);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

QSize TFRWizardRows::sizeHint() const
{
    return {GL()->sizeHint().width(), fontMetrics().height() * 20};
}

void TFRWizardRows::Read(const TSqlText &sql)
{
    Rows.Close();
    Rows.DefaultSQL = sql;
    Rows.Reopen();
}

QStringList TFRWizardRows::TickedKeys() const
{
    QStringList keys;
    for (const int row : Rows.CheckedRows())
        keys += Rows.GetDataSet()->ValueAt(row, Rows[Rows.KeyFieldName]).toString();
    return keys;
}
