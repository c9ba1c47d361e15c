#include "TFilterLookUpManager.h"

#include "JDB.h"
#include "JSql.h"

TFilterLookUpManager::TFilterLookUpManager(QObject *owner) : TLocalFilterPersist(owner)
{
    auto *const key = CreateDataSetField<TStringField>(&FKeyRow, QStringLiteral("Key"));
    FKeyRow.CreateDataSet();
    Reset();
    key->OnChange = [this](TField *) { KeyFieldChanged(); };
}

QString TFilterLookUpManager::Key() const
{
    const QString key = FKeyRow[QStringLiteral("Key")]->AsString();
    return key.isEmpty() ? QStringLiteral("ALL") : key;
}

void TFilterLookUpManager::SetKey(const QString &key)
{
    DataSetEditIfNeeded(&FKeyRow);
    FKeyRow[QStringLiteral("Key")]->SetValue(key);
    FKeyRow.Post();
}

void TFilterLookUpManager::KeyFieldChanged()
{
    SetFilterText(BuildSQLComparison(TSqlText::Name(FilterFieldName), Key()));
    SetActive(Key() != u"ALL");
    ApplyToShell();
}
