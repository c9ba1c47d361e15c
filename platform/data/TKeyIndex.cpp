#include "TKeyIndex.h"

#include <QVariantList>

#include <bit>

#include "Formats.h"

TKeyIndex::TKeyIndex(const QList<TField *> &fields, bool caseInsensitive, TRead read)
    : FFields(fields), FCaseInsensitive(caseInsensitive), FRead(std::move(read))
{
}

size_t TKeyIndex::HashOf(const QVariant &value, size_t seed) const
{
    switch (value.typeId()) {
    case QMetaType::UnknownType:
        return qHash(0, seed);
    case QMetaType::Int:
    case QMetaType::LongLong:
        return qHash(value.toLongLong(), seed);
    case QMetaType::QString:
        return qHash(FCaseInsensitive ? value.toString().toCaseFolded() : value.toString(), seed);
    }
    if (const std::optional<TDecimal> number = ToDecimal(value))
        return qHash(number->ToDouble(), seed);
    return qHash(PlainText(value), seed);
}

quint32 TKeyIndex::HashOf(const QVariantList &values) const
{
    size_t hash = 0;
    for (const QVariant &value : values)
        hash = HashOf(value, hash);
    return quint32(hash);
}

void TKeyIndex::Build(const QList<TRowId> &rows, TRowId end)
{
    FChanged.clear();
    FHeads.assign(std::bit_ceil(size_t(rows.size()) + 1), NoRow);
    FLinks.resize(end);
    QVariantList values(FFields.size());
    // From the last to the first, so that each chain starts with the row that is shown first.
    for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
        for (qsizetype i = 0; i < values.size(); ++i)
            values[i] = FRead(*row, FFields[i]);
        const quint32 hash = HashOf(values);
        FLinks[*row] = {hash, std::exchange(FHeads[hash & (FHeads.size() - 1)], *row)};
    }
}

void TKeyIndex::RowChanged(TRowId row)
{
    if (!IsBuilt())
        return;
    FChanged.insert(row);
    constexpr qsizetype fewChanges = 50;
    if (FChanged.size() > fewChanges + qsizetype(std::sqrt(FLinks.size())))
        Reset();
}

bool TKeyIndex::Matches(TRowId row, const QVariantList &values) const
{
    for (qsizetype i = 0; i < FFields.size(); ++i) {
        const QVariant value = FRead(row, FFields[i]);
        if (value == values[i])
            continue;
        if (!FCaseInsensitive || value.toString().compare(values[i].toString(), Qt::CaseInsensitive) != 0)
            return false;
    }
    return true;
}

std::vector<TRowId> TKeyIndex::Find(const QVariantList &values) const
{
    std::vector<TRowId> found;
    const quint32 hash = HashOf(values);
    for (TRowId row = FHeads[hash & (FHeads.size() - 1)]; row != NoRow && found.empty(); row = FLinks[row].Next)
        if (FLinks[row].Hash == hash && !FChanged.contains(row) && Matches(row, values))
            found.push_back(row);
    for (const TRowId row : FChanged)
        if (Matches(row, values))
            found.push_back(row);
    return found;
}
