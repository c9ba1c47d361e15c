#pragma once

#include "framework/data/TLookupSql.h"
#include "framework/props/TSetting.h"

// What is chosen on a contractor's card, and again on each of his documents.

inline const TSetting<bool> HasSeveralRateTables("", "wiele_tabel_kursow", false);

inline const TChoices KindsOfSymbols{
    {0, "Symbol z karty"},         {1, "Symbol producenta "},           {2, "Symbol producenta 2"},
    {3, "Symbol dla kontrahenta"}, {4, "Symbol alternatywny z oferty"},
};

namespace Lookups {

inline const TLookupSql RateTables("SELECT idn, nazwa FROM tabele_kursowe ORDER BY idn", "idn", "nazwa");
inline const TLookupSql Forwardings("SELECT S.idn, S.Opis, K.nazwa "
                                    "FROM spedycje S LEFT JOIN kontrah K ON K.GUID = S.Spedytor "
                                    "WHERE S.RodzajSpedycji IS NOT NULL ORDER BY S.Opis",
                                    "idn", "Opis;nazwa");

} // namespace Lookups
