#include "TUprawnieniaList.h"

#include "framework/data/SqlWork.h"
#include "platform/data/TSqlResult.h"

void TUprawnieniaList::Load(const QString &personGUID)
{
    const auto rights = SqlWork->GetConnection()->Select({"SELECT u.miejsce, u.poziom FROM grupy_osob g "
                                                          "JOIN uprawnienia u ON u.osobaguid = g.grupaguid "
                                                          "JOIN uprawnienia_dict d ON d.miejsce = u.miejsce "
                                                          "WHERE g.osobaguid = ? AND u.miejsce <> '' "
                                                          "ORDER BY g.osobaguid = g.grupaguid, u.poziom",
                                                          personGUID});
    FLevels.clear();
    for (int row = 0; row < rights->RowCount(); ++row) // what counts comes last
        FLevels[rights->Value(row, "miejsce").toString().toCaseFolded()] = rights->Value(row, "poziom").toInt();
    const auto ofChanges =
        SqlWork->GetConnection()->Select("SELECT miejsce, zapisy FROM uprawnienia_dict WHERE rodzaj = 3");
    FOfChanges.clear();
    for (int row = 0; row < ofChanges->RowCount(); ++row)
        FOfChanges[ofChanges->Value(row, "miejsce").toString().toCaseFolded()] =
            ofChanges->Value(row, "zapisy").toString().split(u',', Qt::SkipEmptyParts);
}

void EnsurePlace(const QString &place, const QString &description, int kind)
{
    static const char *const levels =
        "Nieaktywna\r\nTylko oglądanie\r\nWprowadzanie\r\nEdycja poz.własnych\r\nEdycja\r\nUsuwanie";
    SqlWork->ExecSQL({"INSERT IGNORE INTO uprawnienia_dict (miejsce, rodzaj, opis, ValueList) VALUES (?, ?, ?, ?)",
                      place, kind, description, kind == 0 ? levels : ""});
}
