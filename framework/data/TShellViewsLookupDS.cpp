#include "TShellViewsLookupDS.h"

#include "JDB.h"

TShellViewsLookupDS::TShellViewsLookupDS(TClientDataSetBrowseShell &shell, QObject *owner) : QObject(owner)
{
    auto *const id = CreateDataSetField<TStringField>(&LookupDataSet, QStringLiteral("ID"));
    id->SetVisible(false);
    id->OnChange = [shell = QPointer(&shell)](TField *id) {
        if (shell)
            shell->SetFilterText(id->AsString());
    };
    LookupDataSet.CreateDataSet();
    LookupDataSet.Append();
    LookupDataSet.Post();
}

void TShellViewsLookupDS::SetID(const QString &id)
{
    LookupDataSet.Edit();
    LookupDataSet["ID"]->SetValue(id);
    LookupDataSet.Post();
}
