#include "D_Area_Nodes.h"

TModule<TDArea_Nodes> DArea_Nodes{ssModules};

const TLookupSql
    Lookups::AreaNodes("SELECT GUID, Symbol, Nazwa FROM erp_area_nodes WHERE `Type` <> 'LOC' ORDER BY Nazwa", "GUID",
                       "Nazwa;Symbol", "deleted = 0");

const TLookupSql
    Lookups::Divisions("SELECT GUID, CONCAT(Symbol, ' - ', Nazwa) AS symbol_nazwa FROM erp_division_schema "
                       "ORDER BY Nazwa",
                       "GUID", "symbol_nazwa");

const TLookupSql
    Lookups::ProductionDivisions("SELECT GUID, CONCAT(Symbol, ' - ', Nazwa) AS symbol_nazwa FROM erp_division_schema "
                                 "WHERE `Type` = 'WPROD' ORDER BY Nazwa",
                                 "GUID", "symbol_nazwa");
