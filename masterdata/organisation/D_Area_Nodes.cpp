#include "D_Area_Nodes.h"

#include "framework/data/SqlWork.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "masterdata/dictionaries/DictionaryColumns.h"
#include "masterdata/dictionaries/E_EditRecord.h"
#include "shell/places/SysIds.h"

TModule<TDArea_Nodes> DArea_Nodes;

static TFieldDefsItem Kind(const QStringList &texts, const QStringList &values)
{
    TFieldDefsItem column = Col("Type", "Typ", 18);
    column.EditorOptions = {ekChoice, texts, values};
    return column;
}

static TDictionary Places()
{
    return {.SysId = siErp_Area_Nodes,
            .Caption = "Edycja miejsc",
            .Group = "Organizacja",
            .Icon = "go-home",
            // Contractors' delivery locations stand in the same table.
            .Select = "SELECT * FROM erp_area_nodes WHERE `Type` <> 'LOC'",
            .Key = "GUID",
            .Order = "Symbol",
            .Columns = {Needed("Symbol", "Symbol miejsca", 12), Col("Nazwa", "Nazwa miejsca", 40),
                        Kind({"<BRAK>", "WYDZIAŁ", "GNIAZDO", "NAWA", "MAGAZYN", "REGAŁ", "SEKCJA", "PIĘTRO", "REWIR",
                              "PRODUKCJA"},
                             {"", "W", "G", "N", "MAG", "REG", "SEK", "POL", "REW", "PROD"})},
            .Fields = [](TEEditRecord &card) {
                return Form{Field("Symbol", "Symbol:").Required(), Field("Nazwa", "Nazwa:").Wide(),
                            card.FieldOf("Type"), Lookup("Dzial", "Dział:", DArea_Nodes->Divisions()).Wide()};
            }};
}

static TDictionary Divisions()
{
    return {.SysId = siErp_Division_Schema,
            .Caption = "Edycja struktury organizacji",
            .Group = "Organizacja",
            .Icon = "distribute-graph-directed",
            .Select = "SELECT * FROM erp_division_schema",
            .Key = "GUID",
            .Order = "Nazwa",
            .Columns = {Needed("Symbol", "Symbol", 12), Col("Nazwa", "Nazwa", 40),
                        WithDefault(Kind({"-", "Produkcyjny", "Handlowy", "Finansowo-księgowy", "Marketing",
                                          "Zaopatrzenie", "Zarząd"},
                                         {"-", "WPROD", "HANDL", "FK", "MAR", "ZAOP", "ZARZ"}),
                                    "'-'")}};
}

/// A brigade belongs to the department of its work centre.
static void TakeDivision(TField *place)
{
    place->DataSet()
        ->FieldByName("GUID_division")
        ->SetValue(
            SqlWork->GetStringValue(TSqlText("SELECT Dzial FROM erp_area_nodes WHERE GUID = ?", place->Value())));
}

static TDictionary Workgroups()
{
    TFieldDefsItem place = Unseen("areaGUID", "''");
    place.OnChange = TakeDivision;
    return {.SysId = siErp_Workgroups,
            .Caption = "Brygady robocze",
            .Group = "Organizacja",
            .Icon = "group",
            .Select = "SELECT W.*, A.Symbol AS area, D.Symbol AS GUID_division_LK FROM erp_workgroups W "
                      "LEFT JOIN erp_area_nodes A ON A.GUID = W.areaGUID "
                      "LEFT JOIN erp_division_schema D ON D.GUID = W.GUID_division",
            .Alias = "W",
            .Key = "GUID",
            .Order = "Symbol",
            .Columns = {Needed("Symbol", "Symbol", 12), Col("Nazwa", "Nazwa", 40), Made(Col("area", "Gniazdo", 12)),
                        Made(Col("GUID_division_LK", "Wydział", 12)), place},
            .Fields = [](TEEditRecord &card) {
                return Form{Field("Symbol", "Symbol:").Required(), Field("Nazwa", "Nazwa:").Wide(),
                            Lookup("areaGUID", "Gniazdo:", DArea_Nodes->Places())
                                .Wide()
                                .Choose(card.FromPlace(siErp_Area_Nodes, "areaGUID", "Wybierz gniazdo")),
                            Lookup("GUID_division", "Wydział:", DArea_Nodes->Divisions()).Wide().ReadOnly()};
            }};
}

TDArea_Nodes::TDArea_Nodes()
    : Erp_Area_Nodes(::Places(), "Symbol;Nazwa;AddrGUID;Dzial"), Erp_Division_Schema(::Divisions(), "Symbol;Nazwa"),
      Erp_workgroups(Workgroups())
{
    Erp_Area_Nodes.DeletedFieldName = "deleted";
    for (TShlSlownik *const dictionary : {static_cast<TShlSlownik *>(&Erp_Area_Nodes),
                                          static_cast<TShlSlownik *>(&Erp_Division_Schema), &Erp_workgroups})
        connect(dictionary, &TShlSlownik::Saved, &*DSlowniki, &TDSlowniki::Refresh);
}

TLookupList TDArea_Nodes::Places()
{
    return DSlowniki->List("SELECT GUID, Symbol, Nazwa FROM erp_area_nodes WHERE deleted = 0 AND `Type` <> 'LOC' "
                           "ORDER BY Nazwa",
                           "GUID", "Nazwa;Symbol");
}

TLookupList TDArea_Nodes::Divisions()
{
    return DSlowniki->List("SELECT GUID, CONCAT(Symbol, ' - ', Nazwa) AS symbol_nazwa FROM erp_division_schema "
                           "ORDER BY Nazwa",
                           "GUID", "symbol_nazwa");
}

TLookupList TDArea_Nodes::ProductionDivisions()
{
    return DSlowniki->List("SELECT GUID, CONCAT(Symbol, ' - ', Nazwa) AS symbol_nazwa FROM erp_division_schema "
                           "WHERE `Type` = 'WPROD' ORDER BY Nazwa",
                           "GUID", "symbol_nazwa");
}
