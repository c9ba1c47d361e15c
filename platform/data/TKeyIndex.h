#pragma once

#include <QSet>
#include <QVariantList>

#include "TRowStore.h"

/// Finds rows by the values of some fields: a hash table over the rows as one dataset shows them. Rows changed after it
/// was made are looked at one by one, until there are so many that it is worth making it anew.
class TKeyIndex
{
public:
    using TRead = std::function<QVariant(TRowId row, const TField *field)>;

    TKeyIndex(const QList<TField *> &fields, bool caseInsensitive, TRead read);

    bool IsFor(const QList<TField *> &fields, bool caseInsensitive) const
    {
        return FFields == fields && FCaseInsensitive == caseInsensitive;
    }
    bool IsBuilt() const { return !FHeads.empty(); }
    void Build(const QList<TRowId> &rows, TRowId end);
    void Reset() { FHeads.clear(); }
    void RowChanged(TRowId row);
    /// The first row that has the values and had them when the table was made, and all others that have them now.
    std::vector<TRowId> Find(const QVariantList &values) const;
    bool Matches(TRowId row, const QVariantList &values) const;

private:
    quint32 HashOf(const QVariantList &values) const;
    size_t HashOf(const QVariant &value, size_t seed) const;

    const QList<TField *> FFields;
    const bool FCaseInsensitive;
    const TRead FRead;
    struct TLink
    {
        quint32 Hash;
        TRowId Next; // row of the same chain
    };
    std::vector<TRowId> FHeads; // the first row of each chain
    std::vector<TLink> FLinks;  // by row
    QSet<TRowId> FChanged;
};
