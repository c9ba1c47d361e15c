#include "TAutoFieldFilter.h"

#include <QVariantList>

#include "framework/data/TJClientDataSet.h"
#include "framework/data/TPersistentDataSetShell.h"
#include "platform/data/FieldLabels.h"
#include "platform/data/Formats.h"
#include "platform/data/SortKeys.h"
#include "platform/forms/Later.h"

TChoices ShownValues(const TDataSetModel &rows, int column, const QList<int> &places)
{
    const TField *const field = rows.FieldAt(column);
    QList<std::pair<QVariant, int>> values; // with a place where each stands
    QSet<QString> known;
    for (const int place : places) {
        const QVariant value = rows.DataSet()->ValueAt(place, field);
        const qsizetype count = known.size();
        known += value.isNull() ? QString(QChar::Null) : PlainText(value); // an empty text is another value
        if (known.size() > count)
            values += {value, place};
    }
    // Nearly every name in a list may be another one: they are sorted by numbers.
    const std::vector<quint64> keys = SortKeys(int(values.size()), [&](int i) { return values[i].first; });
    std::vector<int> order(keys.size());
    std::iota(order.begin(), order.end(), 0);
    std::sort(order.begin(), order.end(), [&](int a, int b) { return keys[a] < keys[b]; });
    TChoices shown;
    QHash<QString, QVariantList> valuesOf;
    for (const int i : order) {
        const QString text = rows.CellText(values[i].second, column);
        QVariantList &same = valuesOf[text];
        if (same.isEmpty())
            shown += {{}, text};
        same += QVariant(values[i].first);
    }
    for (TChoice &choice : shown)
        choice.Value = valuesOf[choice.Text];
    return shown;
}

TSqlText HoldsOneOf(const QString &fieldName, const QVariantList &values)
{
    const TSqlText name = TSqlText::Name(fieldName);
    QVariantList known = values;
    known.removeIf([](const QVariant &value) { return value.isNull(); });
    if (known.size() == values.size())
        return name + TSqlText(" IN (?)", known);
    return known.isEmpty() ? name + " IS NULL" : "(" + name + TSqlText(" IN (?)", known) + " OR " + name + " IS NULL)";
}

TAutoFieldFilter::TAutoFieldFilter()
{
    QObject::connect(&FFilter, &TLocalFilterPersist::Cleared, &FFilter, [this] {
        FActive = false;
        Filter();
    });
}

void TAutoFieldFilter::LetGo()
{
    if (FDataSet && (FActive || !FTyped.IsEmpty()))
        Later(FDataSet, [rows = FDataSet.data()] {
            TAutoFieldFilter none;
            none.SetDataSet(rows);
            none.Filter();
        });
}

void TAutoFieldFilter::SetDataSet(TDataSet *dataSet)
{
    if (dataSet != FDataSet) {
        LetGo();
        FActive = false;
    }
    FDataSet = dataSet;
    const auto *const list = qobject_cast<TJClientDataSet *>(dataSet);
    FFilter.SetShell(list ? dynamic_cast<TPersistentDataSetShell *>(list->Shell()) : nullptr);
}

void TAutoFieldFilter::Switch(bool on)
{
    if (!FDataSet || (!on && !Active()))
        return;
    FActive = on;
    Filter();
}

void TAutoFieldFilter::SetTyped(const TSqlText &condition)
{
    FTyped = condition;
    if (FDataSet)
        Filter();
}

void TAutoFieldFilter::Filter()
{
    const bool on = FActive || !FTyped.IsEmpty();
    FFilter.SetFilterText(!FActive ? FTyped : FTyped.IsEmpty() ? FChosen : FChosen + " AND " + FTyped);
    FFilter.SetActive(on);
    FFilter.Caption = FActive ? FCaption : QString();
    if (FFilter.Shell())
        return FFilter.ApplyToShell();
    FDataSet->Narrow(on ? FFilter.FilterText().ToString() : QString());
}

void TAutoFieldFilter::Apply(const TField &field, const TChoice &shown)
{
    FFieldName = field.FieldName();
    FChosen = HoldsOneOf(FFieldName, shown.Value.toList());
    FCaption = LabelInText(field) + " = \"" + shown.Text + '"';
    Switch(true);
}

QStringList TAutoFieldFilter::Captions() const
{
    return FFilter.Shell() ? TLocalFilterPersist::CaptionsOf(*FFilter.Shell()) : QStringList{FFilter.Caption};
}

TChoices TAutoFieldFilter::Values(const TDataSetModel &rows, int column)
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
    QList<int> places(FDataSet->RecordCount());
    std::iota(places.begin(), places.end(), 0);
    return ShownValues(rows, column, places);
}
