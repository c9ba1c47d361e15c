#include "C_Case_Zlecenia.h"

#include "crm/contracts/C_KontraktyZlecenia.h"
#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "production/closing/C_Lista_Zlecen_Czynnych.h"
#include "shell/places/SysIds.h"

TShellCase_zlecenia::TShellCase_zlecenia()
{
    SetupShell(kmList, "C", "GUID");
    FieldDefs() = {
        Col("idn", "Id", 7),
        Col("nrwewn", "Nr wewn.", 16),
        Col("Temat", "Temat", 34),
        Col("NameStatus", "Status", 16),
        Col("Wydzial_Symbol", "Wydział", 8).Optional(),
        Col("WydzialMiejsce", "Wydział miejsce", 26).Optional(),
        Col("Operacje", "Operacje", 16).Optional(),
        Col("Duration", "Godz. techn.", 10).Format(MoneyFormat).Sum().Optional(),
        Col("Work_Duration", "Godz. wykonane", 10).Format(MoneyFormat).Sum().Optional(),
        Percent("Realizacja", "Realizacja").Optional(),
        Col("PriorytetLK", "Priorytet", 14).Optional(),
        Col("PrzekazRodzaj", "Rodzaj", 12).Optional(),
        Col("PrzekazZWydzal", "Z wydziału", 9).Optional(),
        Col("PrzekazDoWydzal", "Do wydziału", 9).Optional(),
        Quantity("PrzekazIlosc", "Ilość").Sum().Optional(),
        Money("PrzekazMasa", "Masa [kg]").Sum().Optional(),
        Col("PrzekazOpis", "Opis", 24).Optional(),
        Col("SpedNrWysylki", "Nr wysyłki", 12).Optional(),
        Col("SpedNr_wz", "Nr WZ", 14).Optional(),
        Col("SpedRodzajSpedycji", "Rodzaj spedycji", 10).Optional(),
        Money("SpedMasa", "Masa kolii [kg]").Sum().Optional(),
        Money("SpedMasaReal", "Masa rzeczywista [kg]", 14).Sum().Optional(),
        Col("Data", "Data", 10).Format("yyyy-mm-dd"),
        Col("DeadLine", "Termin", 10).Format("yyyy-mm-dd"),
        YesNo("IleDoc", "Dok.", 5).Hidden(),
        Unseen("Rodzaj"),
        Unseen("PodRodzaj"),
        Unseen("Status"),
        Unseen("Progress"),
        Unseen("Priorytet"),
        Unseen("case_guid"),
    };
    // Whoever works in a production department begins with what is his.
    TFilterItem department =
        Filter("C.GUID", "Wydział").Named("Wydzial").LookUp("GUID", "Symbol;Nazwa", Departments).Flags({ffEqu});
    department.OnCustomSQLStatement = [](const TFilterItem &item, TSqlText &condition) {
        condition = {
            "(C.areaGUID IN (SELECT GUID FROM v_pr_centre WHERE divGUID = ?) OR C.GUID IN "
            "(SELECT GUID_Ng FROM pr_przesuniecie_mw WHERE ? IN (DivisionGUIDFrom, DivisionGUIDTo)) OR C.Rodzaj = 13)",
            item.ValueDown, item.ValueDown};
    };
    DefineFilters("cdsCase_zlecenia", {BeginningWithOwn(department)});
}

bool TShellCase_zlecenia::Is(int kind, const QList<int> &subKinds) const
{
    return HasRecords() && FieldByName("Rodzaj")->AsInteger() == kind && subKinds.contains(SubKind());
}

bool TShellCase_zlecenia::ChooseCase()
{
    QVariant key = Context;
    if (!ChooseFromChoiceList(key, "P", "Wybierz podzlecenie"))
        return false;
    Context = key;
    FOrderGUID = SqlWork->GetStringValue({"SELECT crm_GetZlecenie_ForCase_GUID(?)", key});
    Reopen();
    return true;
}

/// Without a sub-order the list stays closed.
void TShellCase_zlecenia::PrepareFilterHook()
{
    TClientDataSetBrowseShell::PrepareFilterHook();
    Cancelled = Cancelled || CaseGUID().isEmpty();
}

void TShellCase_zlecenia::SetState(TState state)
{
    if (std::exchange(FState, state) != state && IsActive())
        ReopenKeepPosition();
}

namespace {

const char *const CommonColumns = "SELECT C.GUID, C.idn, C.nrwewn, C.Temat, C.Rodzaj, C.PodRodzaj, "
                                  "C.`Status`, C.Progress, C.Priorytet, C.Data, C.DeadLine, C.case_guid, "
                                  "S.statusName AS NameStatus, EXISTS (SELECT 1 FROM dokumenty "
                                  "WHERE Tabela = 'crm_commisions' AND Klucz = C.GUID) AS IleDoc, ";

const char *const Cards = "C.Duration, C.Work_Duration, C.Progress AS Realizacja, SE.sevName AS PriorytetLK, "
                          "ean.Wydzial AS Wydzial_Symbol, C.pr_symbol AS Operacje, "
                          "CONCAT_WS(' / ', ean.Wydzial, CONCAT_WS(' - ', ean.Symbol, ean.Nazwa)) AS WydzialMiejsce "
                          "FROM crm_commisions C LEFT JOIN `status` S ON S.statusID = C.`Status` "
                          "LEFT JOIN severity SE ON SE.sevID = C.Priorytet "
                          "LEFT JOIN v_pr_centre ean ON ean.GUID = C.areaGUID AND ean.deleted = 0 "
                          "WHERE C.deleted = 0";

const char *const Transfers =
    "CASE C.PodRodzaj WHEN 4 THEN 'Detal' WHEN 8 THEN 'Element' ELSE 'Korekta mas' END AS PrzekazRodzaj, "
    "w.masa AS PrzekazMasa, w.ilosc AS PrzekazIlosc, w.opis AS PrzekazOpis, "
    "f.Symbol AS PrzekazZWydzal, t.Symbol AS PrzekazDoWydzal "
    "FROM v_pr_transfers C LEFT JOIN `status` S ON S.statusID = C.`Status` "
    "LEFT JOIN (SELECT GUID_Ng, SUM(masa) AS masa, SUM(ilosc) AS ilosc, MIN(opis) AS opis, "
    "MIN(DivisionGUIDFrom) AS from_div, MIN(DivisionGUIDTo) AS to_div FROM pr_przesuniecie_mw "
    "GROUP BY GUID_Ng) w ON w.GUID_Ng = C.GUID LEFT JOIN erp_division_schema f ON f.GUID = w.from_div "
    "LEFT JOIN erp_division_schema t ON t.GUID = w.to_div "
    "WHERE C.deleted = 0";

const char *const Shipments =
    "C.nrwewn AS SpedNrWysylki, SS.nr_wz AS SpedNr_wz, IF(C.typ = 0, 'Spedycja', 'Depozyt') AS SpedRodzajSpedycji, "
    "(SELECT IFNULL(SUM(masa_nominalna), 0) FROM pr_kolie_ng WHERE GUID_WZ = C.GUID) AS SpedMasa, "
    "(SELECT IFNULL(SUM(masa_realna), 0) FROM pr_kolie_ng WHERE GUID_WZ = C.GUID) AS SpedMasaReal "
    "FROM v_crm_shipments C LEFT JOIN `status` S ON S.statusID = C.`Status` LEFT JOIN spedycje SS ON SS.GUID = C.GUID "
    "WHERE C.deleted = 0";

} // namespace

TSqlText TShellCase_zlecenia::GetDefaultSQL()
{
    TSqlText rows = CommonColumns;
    switch (View()) {
    case cvTransfers:
        rows += Transfers + TSqlText(" AND C.case_guid = ?", CaseGUID());
        break;
    case cvShipments:
        rows += Shipments + TSqlText(" AND C.case_guid = ?", OrderGUID());
        break;
    case cvAll:
        rows += Cards + TSqlText(" AND C.case_guid IN (?, ?)", CaseGUID(), OrderGUID());
        break;
    default:
        rows += Cards + TSqlText(" AND C.Rodzaj = 14 AND C.PodRodzaj IN (6, 7) AND C.case_guid = ?", CaseGUID());
    }
    const char *const states[]{"", " AND C.`Status` = 1", " AND C.`Status` IN (2, 9)", " AND C.`Status` = 3"};
    return rows + states[FState] + " ORDER BY C.Rodzaj, C.PodRodzaj, C.idn";
}

void TShellCase_zlecenia::RecordsChanged(int place, const QVariantList &keys)
{
    if (place == siKartyPracy || place == siPrzekazyMW || place == siSpedycja || place == siKolie)
        RefreshAllRows();
    else
        TClientDataSetBrowseShell::RecordsChanged(place, keys);
}
