#include "C_SlownPierw.h"
#include "E_SlownPierw.h"
#include "F_SlownPierw.h"
#include "framework/data/Columns.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"

static TDictionary Definitions(int sysId, const char *caption, const char *icon, const TSqlText &which)
{
    return {.SysId = sysId,
            .Caption = QString::fromUtf8(caption),
            .Icon = QString::fromLatin1(icon),
            .Right = "SL_OGOLNE",
            .Select = "SELECT * FROM slowniki_pierwotne_def WHERE Unvisible = 0 AND " + which,
            .Key = "GUID",
            .Order = "Nazwa",
            .Columns = {Col("Nazwa", "Dostępne słowniki ...", 50), Col("Opis", "Opis", 40)}};
}

/// Documents and orders show those of contractors, and no other records show any.
static TDictionary CategoryColumns()
{
    TDictionary columns =
        Definitions(siKatColsName, "Kategorie kolumnowe", "object-columns", "IsCatCol = 1 AND Typ IN (0, 1)");
    const TColumnDef records =
        Col("Typ", "Czego dotyczy", 26).OneOf({"Kontrahenci, dokumenty", "Towary, pozycje"}, {"0", "1"});
    columns.Right = "Slow_katcol_widoczny_w_systemie";
    columns.Order = "Typ;ColNr";
    columns.Columns = {records, ColumnNumber(), Col("Nazwa", "Nazwa kategorii", 40), Col("Opis", "Opis", 40)};
    return columns;
}

static TAreaPlaces CodeListPlaces([](TAreaPlaces &places) {
    const auto add = [&](const TDictionary &list, TShellESlownPierwDef::TKind kind) {
        TPlace place =
            PlaceOf(list, ListOf<TFSlownPierw, TShlSlownik>(list), CardOf<TESlownPierw, TShellESlownPierwDef>(kind));
        place.CanDelete = false; // records may refer to their values
        places.Add(place);
    };
    add(Definitions(siSlownikiPierw, "Słowniki ogólne (pierwotne)", "view-list-text", "IsCatCol = 0"),
        TShellESlownPierwDef::Dictionary);
    add(Definitions(siSlownikiPierwParams, "Parametry dla asortymentów", "view-list-details",
                    "Kategorie LIKE '%ASORTYMENT%'"),
        TShellESlownPierwDef::Dictionary);
    add(Definitions(siAtestyStali, "Atesty stali", "view-certificate",
                    "(GUID = 'ATESTY_STALI' OR Kategorie LIKE 'ASORTYMENT;Tesmar%')"),
        TShellESlownPierwDef::Dictionary);
    add(CategoryColumns(), TShellESlownPierwDef::CategoryColumn);
});
