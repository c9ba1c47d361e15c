#pragma once

#include <QHash>
#include <QStringList>

/// What one person may do: his own levels, and for places where he has none the highest of his groups.
class TUprawnieniaList
{
public:
    void Load(const QString &personGUID);

    /// -1 for a place about which nothing is said.
    int LevelOf(const QString &place) const { return FLevels.value(place.toCaseFolded(), -1); }
    /// Whether the right only says yes or no to some change.
    bool IsOfChange(const QString &place) const { return FOfChanges.contains(place.toCaseFolded()); }
    /// The rights to the records that are changed then; none where whoever changes them asks for himself.
    QStringList RecordsOf(const QString &place) const { return FOfChanges.value(place.toCaseFolded()); }

private:
    QHash<QString, int> FLevels;
    QHash<QString, QStringList> FOfChanges;
};

/// Makes a right known, so that administrators can give it. Kind 0 has the levels from "Nieaktywna" to "Usuwanie".
void EnsurePlace(const QString &place, const QString &description, int kind = 0);
