#pragma once

#include <QHash>
#include <QString>

/// Finds things by their names, without regard to case and whatever their number. Of equal names the first one counts.
template <class T>
class TNameIndex
{
public:
    void Add(const QString &name, const T &item)
    {
        if (!FItems.contains({name}))
            FItems.insert({name}, item);
    }
    T Find(const QString &name, const T &otherwise) const { return FItems.value({name}, otherwise); }
    void Clear() { FItems.clear(); }

private:
    struct TName
    {
        QString Text;

        bool operator==(const TName &other) const { return Text.compare(other.Text, Qt::CaseInsensitive) == 0; }
        friend size_t qHash(const TName &name, size_t hash)
        {
            for (const QChar c : name.Text)
                hash = hash * 31 + (c.unicode() < 128 ? c.unicode() | 32 : c.toCaseFolded().unicode());
            return qHash(hash);
        }
    };

    QHash<TName, T> FItems;
};
