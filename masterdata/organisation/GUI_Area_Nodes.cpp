#include "D_Area_Nodes.h"
#include "E_AreaNodesExt.h"
#include "F_DBCErp_Area_Nodes.h"
#include "framework/data/Columns.h"
#include "framework/data/RecordUses.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"
#include "masterdata/trees/E_TreeNodes.h"

static TColumnDef Kind(const QStringList &texts, const QStringList &values)
{
    return Col("Type", "Typ", 18).OneOf(texts, values);
}

/// A new node begins with the symbol beside it, until somebody types its own.
static TColumnDef Symbol(const char *label, const std::function<void(TField *symbol)> &check)
{
    return Col("Symbol", label, 12).Required().OnValidate([check](TField *symbol) {
        if (ByHand != hdNone)
            check(symbol);
    });
}

/// The work done there counts for the department that the place has now.
static bool AgreesToOtherDepartment(const TDataSet &place)
{
    const TField &department = *place["Dzial"];
    const int worked =
        department.Value() == department.OldValue()
            ? 0
            : SqlWork->GetIntegerValue(
                  {"SELECT COUNT(*) FROM pr_krpo WHERE AreaGUID = ? AND TimeDone > 0", place["GUID"]->Value()});
    return worked == 0 ||
           DBScreenApp->AskYesNo(QString("W miejscu %1 rozliczono już pozycje kart pracy (%2). W zestawieniach przejdą "
                                         "one do nowego działu, także z minionych miesięcy.\nCzy zapisać?")
                                     .arg(place["Symbol"]->AsString())
                                     .arg(worked),
                                 false);
}

static TDictionary AreaNodes()
{
    return {.SysId = siErp_Area_Nodes,
            .Caption = "Edycja miejsc",
            .Group = "Organizacja",
            .Icon = "go-home",
            .Right = "SL_ERP_AREA_WYDZIALY",
            // Contractors' delivery locations stand in the same table.
            .Select = "SELECT * FROM erp_area_nodes WHERE `Type` <> 'LOC'",
            .Key = "GUID",
            .Order = "Symbol",
            .Deleted = "deleted",
            .Columns = {Symbol("Symbol miejsca", OnlyOne("erp_area_nodes", "GUID",
                                                         "`Type` NOT IN ('LOC', 'REG', 'SEK', 'POL') AND deleted = 0")),
                        Col("Nazwa", "Nazwa miejsca", 40),
                        Kind({"<BRAK>", "WYDZIAŁ", "GNIAZDO", "NAWA", "MAGAZYN", "REGAŁ", "SEKCJA", "PIĘTRO", "REWIR",
                              "PRODUKCJA"},
                             {"", "W", "G", "N", "MAG", "REG", "SEK", "POL", "REW", "PROD"})},
            .Fields =
                [](TEEditRecord &card) {
                    return Form{Field("Symbol", "Symbol:").Required(), Field("Nazwa", "Nazwa:").Wide(),
                                card.FieldOf("Type"),
                                Lookup("Dzial", "Dział:", Lookups::Divisions)
                                    .Wide()
                                    .Hint("Wydział z listy \"Edycja struktury organizacji\"")};
                },
            .CanApply = AgreesToOtherDepartment};
}

static TDictionary DivisionSchema()
{
    return {
        .SysId = siErp_Division_Schema,
        .Caption = "Edycja struktury organizacji",
        .Group = "Organizacja",
        .Icon = "distribute-graph-directed",
        .Right = "SL_ERP_WYDZIALY",
        .Select = "SELECT * FROM erp_division_schema",
        .Key = "GUID",
        .Order = "Nazwa",
        .Columns = {Symbol("Symbol", OnlyOne("erp_division_schema", "GUID")), Col("Nazwa", "Nazwa", 40),
                    Kind({"-", "Produkcyjny", "Handlowy", "Finansowo-księgowy", "Marketing", "Zaopatrzenie", "Zarząd"},
                         {"-", "WPROD", "HANDL", "FK", "MAR", "ZAOP", "ZARZ"})
                        .Default("'WPROD'")}}; // production offers no others
}

/// A brigade belongs to the department of its work centre.
static void TakeDivision(TField *place)
{
    place->DataSet()
        ->FieldByName("GUID_division")
        ->SetValue(SqlWork->GetStringValue(TSqlText("SELECT divGUID FROM v_pr_centre WHERE GUID = ?", place->Value())));
}

static TDictionary Workgroups()
{
    const TColumnDef place = Unseen("areaGUID").Default("''").OnChange(TakeDivision);
    return {.SysId = siErp_Workgroups,
            .Caption = "Brygady robocze",
            .Group = "Organizacja",
            .Icon = "group",
            .Right = "PL_SL_BRYGADY_ROBOCZE",
            .Select = "SELECT W.*, A.Symbol AS area, D.Symbol AS GUID_division_LK FROM erp_workgroups W "
                      "LEFT JOIN erp_area_nodes A ON A.GUID = W.areaGUID "
                      "LEFT JOIN erp_division_schema D ON D.GUID = W.GUID_division",
            .Alias = "W",
            .Key = "GUID",
            .Order = "Symbol",
            .Columns = {Col("Symbol", "Symbol", 12).Required().OnValidate(OnlyOne("erp_workgroups", "GUID")),
                        Col("Nazwa", "Nazwa", 40), Col("area", "Gniazdo", 12).ReadOnly(),
                        Col("GUID_division_LK", "Wydział", 12).ReadOnly(), place},
            .Fields = [](TEEditRecord &card) {
                return Form{Field("Symbol", "Symbol:").Required(), Field("Nazwa", "Nazwa:").Wide(),
                            Lookup("areaGUID", "Gniazdo:", Lookups::AreaNodes)
                                .Wide()
                                .Choose(card.FromPlace(siErp_Area_Nodes, "areaGUID", "Wybierz gniazdo")),
                            Lookup("GUID_division", "Wydział:", Lookups::Divisions).Wide().ReadOnly()};
            }};
}

static TAreaPlaces OrganisationPlaces([](TAreaPlaces &places) {
    places.Add(DictionaryPlace<TShell_Tree_Nodes, TFDBCErp_Area_Nodes, TETreeNodes>(
        AreaNodes(), QString("Symbol;Nazwa;AddrGUID;Dzial")));
    places.Add(
        DictionaryPlace<TShell_Tree_Nodes, TFDBCTreeNodes, TETreeNodes>(DivisionSchema(), QString("Symbol;Nazwa")));
    places.Add(DictionaryPlace(Workgroups()));
    // Bonuses have no list: their editor is one.
    places.Add({.SysId = siAreaNodesExt,
                .Caption = "Miejsce miesiąc - premia",
                .Icon = "office-chart-line",
                .Right = "SL_FINANSE",
                .Menu = amSlowniki,
                .Group = "Organizacja",
                .Card = SingleCardOf<TEAreaNodesExt>(
                    [] { return DArea_Nodes->BonusesEntry.Enter(DArea_Nodes->Erp_Area_NodesExt); })});
});
