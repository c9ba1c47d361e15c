#include "TDBSortAgent.h"

#include "IColumnsOnDemand.h"

namespace {

const QString SortIndexName = QStringLiteral("CURRENT_SORT_0");

QStringList NamesIn(const QString &list)
{
    QStringList names = list.split(u';', Qt::SkipEmptyParts);
    for (QString &name : names)
        name = name.trimmed();
    return names;
}

} // namespace

QList<TDBSortAgent::TEntry> TDBSortAgent::ReadCurrentSort() const
{
    if (!FDataSet)
        return {};
    const TIndexDef *const index =
        FDataSet->IndexName().isEmpty() ? nullptr : FDataSet->FindIndex(FDataSet->IndexName());
    const QStringList descending = index ? NamesIn(index->DescFields) : QStringList();
    const bool allDescending = index && index->Options.testFlag(ixDescending);
    QList<TEntry> entries;
    for (const QString &name : NamesIn(index ? index->Fields : FDataSet->IndexFieldNames()))
        entries += {name, allDescending || descending.contains(name, Qt::CaseInsensitive)};
    return entries;
}

QList<TDBSortAgent::TEntry> TDBSortAgent::ParseSortText(const QString &text)
{
    QList<TEntry> entries;
    for (const QString &entry : NamesIn(text))
        entries += {entry.section(u'=', 0, 0).trimmed(), entry.section(u'=', 1).trimmed() == u"1"};
    return entries;
}

QString TDBSortAgent::SortTextOf(const QList<TEntry> &entries)
{
    QStringList texts;
    for (const TEntry &entry : entries)
        texts += entry.FieldName + QLatin1String(entry.Descending ? "=1" : "=0");
    return texts.join(u';');
}

QString TDBSortAgent::GetSortField() const
{
    return ReadCurrentSort().value(0).FieldName;
}

TDBSortAgent::TState TDBSortAgent::GetFieldSortState(const QString &fieldName) const
{
    for (const TEntry &entry : ReadCurrentSort())
        if (entry.FieldName.compare(fieldName, Qt::CaseInsensitive) == 0)
            return entry.Descending ? Descending : Ascending;
    return NotSorted;
}

bool TDBSortAgent::IsSortAscending() const
{
    return GetFieldSortState(GetSortField()) == Ascending;
}

void TDBSortAgent::ApplySortText(const QString &text)
{
    Apply(ParseSortText(text));
}

void TDBSortAgent::SortByField(const QString &fieldNames, TState direction)
{
    const TState state = GetFieldSortState(fieldNames);
    const bool leads = GetSortField().compare(fieldNames, Qt::CaseInsensitive) == 0;
    if (state != NotSorted && (direction == NotSorted || (leads && direction == state)))
        return;
    QList<TEntry> entries;
    for (const QString &name : NamesIn(fieldNames))
        entries += {name, direction == Descending};
    if (!entries.isEmpty())
        Apply(entries);
}

void TDBSortAgent::ToggleField(const QString &fieldName)
{
    SortByField(fieldName, GetFieldSortState(fieldName) == Ascending ? Descending : Ascending);
}

void TDBSortAgent::SetSortAscending(bool ascending)
{
    if (const QString field = GetSortField(); IsSortAscending() != ascending)
        SortByField(field, ascending ? Ascending : Descending);
}

void TDBSortAgent::Apply(const QList<TEntry> &entries)
{
    if (!FDataSet)
        return;
    QStringList fields, descending;
    for (const TEntry &entry : entries) {
        if (!FDataSet->Fields().isEmpty() && !FDataSet->FindField(entry.FieldName))
            continue;
        fields += entry.FieldName;
        if (entry.Descending)
            descending += entry.FieldName;
    }
    if (fields.isEmpty()) {
        FDataSet->SetIndexName({});
        return;
    }
    ReadColumns(FDataSet, fields);
    FDataSet->AddIndex({SortIndexName, fields.join(u';'), descending.join(u';'), {}});
    FDataSet->SetIndexName(SortIndexName);
}
