#include "TAutoFieldFilter.h"

#include "framework/data/JSql.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/data/TPersistentDataSetShell.h"
#include "platform/data/Formats.h"

void TAutoFieldFilter::SetDataSet(TDataSet *dataSet)
{
    FDataSet = dataSet;
    const auto *const list = qobject_cast<TJClientDataSet *>(dataSet);
    FFilter.SetShell(list ? dynamic_cast<TPersistentDataSetShell *>(list->Shell()) : nullptr);
}

void TAutoFieldFilter::Switch(bool on)
{
    if (!FDataSet || (!on && !Active()))
        return;
    FFilter.SetActive(on);
    if (FFilter.Shell())
        return FFilter.ApplyToShell();
    FDataSet->SetFilter(on ? FFilter.FilterText().ToString() : QString());
    FDataSet->SetFiltered(on);
}

void TAutoFieldFilter::Apply(const TField &field, const QVariant &value)
{
    FFieldName = field.FieldName();
    FFilter.SetFilterText(BuildSQLComparison(TSqlText::Name(FFieldName), value));
    Switch(true);
}

TChoices TAutoFieldFilter::Values(const TField &field)
{
    if (!FDataSet || !FDataSet->Active())
        return {};
    // Controls need not see the rows that are shown only for this.
    const bool wasActive = Active();
    FDataSet->DisableControls();
    const auto restore = qScopeGuard([&] {
        if (wasActive)
            Switch(true);
        FDataSet->EnableControls();
    });
    Switch(false);
    TChoices values;
    QSet<QString> known;
    for (int row = 0; row < FDataSet->RecordCount(); ++row) {
        const QVariant value = FDataSet->ValueAt(row, &field);
        const qsizetype count = known.size();
        known += PlainText(value);
        if (known.size() > count)
            values += {value, FDataSet->DisplayTextAt(row, &field)};
    }
    std::sort(values.begin(), values.end(),
              [](const TChoice &a, const TChoice &b) { return CompareValues(a.Value, b.Value) < 0; });
    return values;
}
