#include "C_Budzet.h"

#include "crm/events/C_Commisions.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "masterdata/goods/C_SeenStock.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/kinds/C_SeenDocuments.h"
#include "masterdata/prices/C_SeenPrices.h"

const TLookupSql TShlBudzet::Categories("SELECT klucz, valuex FROM v_kza4 ORDER BY rok DESC, valuex", "klucz", "valuex",
                                        "rok IN (0, YEAR(CURRENT_DATE))");

TShlBudzet::TShlBudzet(TShlComsPersist_ &event, QObject *owner) : TDBAppShellModify(owner)
{
    SetupShell(kmList, "b", "idn");
    Permissions |= spDelete;
    GetDataSet()->SetTempKeys(true, "idn");
    FieldDefs() = {Col("idn", "ID", 6).ReadOnly(), Col("katcol9", "Nazwa", 24),
                   Money("netto", "Netto").Sum(),  Money("nettozreal", "Netto zreal.").NotCopied().Sum(),
                   Col("uwagi", "Uwagi", 40),      Col("info", "Dodatkowe informacje", 40)};
    MasterLinkField = "idnoper";
    SetMasterShell(&event);
}

TSqlText TShlBudzet::GetDefaultSQL()
{
    return {"SELECT b.idn, b.idnoper, b.katcol9, b.netto, b.nettozreal, b.uwagi, b.info "
            "FROM oppo_budzet b "
            "WHERE b.idnoper = ? ORDER BY b.idn",
            GetMasterShell()->KeyValue().toString()};
}

TDecimal GetPlannedCost(const QString &event)
{
    return (*SqlWork->OpenClientDataSet({"CALL crm_budowy('SUM', ?, '', '', '', '', '', '')", event}))["netto"]
        ->AsDecimal();
}

// Goods and orders

/// Other lists of this workstation fill the same table.
TSqlText TShlBelowEvent::GetPreOpenSQL()
{
    return {"CALL crm_budowy(?, ?, '', '', '', '', '', '')", FFound, FEvent};
}

TShlStanMagZdarzenia::TShlStanMagZdarzenia(const QString &event)
    : TShlBelowEvent(
          "SELECT T.GUID, T.symbol AS towrsymb, T.Nazwa AS towrnazwa, S.stan, S.wart, R.ilp, R.ilr, R.wartrozch "
          "FROM (SELECT w.idntowr, SUM(IF(w.domagazynu = 0, 0, w.ilosc)) AS ilp, "
          "SUM(IF(w.zmagazynu = 0, 0, w.ilosc)) AS ilr, SUM(w.koszt) AS wartrozch FROM t_positions_below b "
          "JOIN oppo_wycena w ON w.idn = b.idn GROUP BY w.idntowr) R JOIN TowrNg T ON T.GUID = R.idntowr "
          "LEFT JOIN (SELECT idntowr, SUM(ilosc) AS stan, SUM(wartosc) AS wart FROM TowrPo P WHERE " +
              SeenStock() + " GROUP BY idntowr) S ON S.idntowr = R.idntowr ORDER BY T.symbol",
          event, "GOODS")
{
    FieldDefs() = {Col("towrsymb", "Symbol", 14),           Col("towrnazwa", "Nazwa", 36),
                   Quantity("stan", "Stan akt. ilość"),     Money("wart", "Stan akt. wart."),
                   Quantity("ilp", "Ilość przych.").Sum(),  Quantity("ilr", "Ilość rozch.").Sum(),
                   Money("wartrozch", "Wart. rozch.").Sum()};
    FieldDefs().Protect({"wart", "wartrozch"}, CostRights);
    Reopen();
}

/// Orders alone: the shop floor keeps its operations and transfers in the same table. An accepted offer is the order
/// made from it.
TShlZamowieniaZdarzenia::TShlZamowieniaZdarzenia(const QString &event)
    : TShlBelowEvent(TSqlText("SELECT P.GUID, DATE(N.datawystaw) AS datawystaw, "
                              "DATE(P.terminrealizacji) AS terminrealizacji, N.kontrsymbol, N.nrzamw, P.towrsymb, "
                              "P.towrnazwa, P.ilosc, P.zrealizowano, P.cenanet, P.wartnet AS wartnetto, "
                              "IF(P.ilosc > P.zrealizowano, "
                              "ROUND(P.wartnet * (P.ilosc - P.zrealizowano) / P.ilosc, 2), 0) AS wartpozost "
                              "FROM (SELECT GUID FROM t_events_below "
                              "UNION SELECT l.Klucz FROM t_events_below b "
                              "JOIN crm_obj_links l ON l.commisionGUID = b.GUID AND l.Tabela = 'zmng' "
                              "UNION SELECT o.GUID FROM t_events_below b "
                              "JOIN zmng o ON o.ZlecenieGUID = b.GUID AND b.GUID <> '') L "
                              "JOIN zmng N ON N.GUID = L.GUID AND N.GUID <> '' AND N.deleted = 0 AND N.`status` <> 4 "
                              "AND N.rodzaj NOT IN (?, ?) "
                              "JOIN zmpo P ON P.idnNG = N.GUID AND P.wersja = N.wersja "
                              "WHERE NOT (N.rodzaj = ? AND EXISTS (SELECT 1 FROM crm_obj_links a "
                              "JOIN zmng o ON o.GUID = a.Klucz AND o.deleted = 0 "
                              "WHERE a.commisionGUID = N.GUID AND a.Tabela = 'zmng' AND a.Klucz <> N.GUID)) AND ",
                              int(dkZlecenieProdukcyjne), int(dkPrzekazWydzialowy), int(dkOferta)) +
                         VisibleOrders("N") + " ORDER BY N.datawystaw, N.nrzamw, P.lp",
                     event)
{
    FieldDefs() = {Col("datawystaw", "Data wystaw."),
                   Col("terminrealizacji", "Termin real."),
                   Col("kontrsymbol", "Kontrahent", 14),
                   Col("nrzamw", "Nr zamów.", 16),
                   Col("towrsymb", "Symbol", 14),
                   Col("towrnazwa", "Nazwa", 30),
                   Quantity("ilosc", "Ilość"),
                   Quantity("zrealizowano", "Zrealizowano"),
                   Price("cenanet", "Cena netto"),
                   Money("wartnetto", "Wart. netto").Sum(),
                   Money("wartpozost", "Pozostało").Sum()};
    FieldDefs().Protect({"cenanet", "wartnetto", "wartpozost"}, CostRights);
    Reopen();
}
