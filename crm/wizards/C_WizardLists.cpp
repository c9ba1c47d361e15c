#include "C_WizardLists.h"

#include "crm/events/C_Commisions.h"
#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"

TShellKindChoice::TShellKindChoice()
{
    SetupShell(kmList, {}, "Rodzaj;PodRodzaj");
    FieldDefs() = {Col("Nazwa", "Nazwa", 44), Col("Opis", "Opis", 44)};
}

void TShellKindChoice::Open(const TSqlText &condition)
{
    const TSqlText offered = User->GetLevel(ContractsRight) >= rlCreate
                                 ? TSqlText("TRUE")
                                 : TSqlText("Rodzaj <> ? AND (Rodzaj, PodRodzaj) <> (?, ?)", int(rzOrder),
                                            ContractKind.Kind, ContractKind.SubKind);
    DefaultSQL = "SELECT Rodzaj, PodRodzaj, Nazwa, Opis, IsKontrah FROM crm_rodzaje WHERE Deleted = 0 AND " + offered +
                 " AND " + condition + " ORDER BY Rodzaj, PodRodzaj";
    Reopen();
}

void TShellKindChoice::OpenKinds(const TKindSet &kinds, int proposed)
{
    Open({"PodRodzaj = 0 AND Rodzaj IN (?)", QVariantList(kinds.begin(), kinds.end())});
    Locate("Rodzaj", proposed);
}

void TShellKindChoice::OpenSubKinds(int kind)
{
    if (!HasRecords() || Kind().Kind != kind)
        Open({"Rodzaj = ?", kind});
}

TShellTemplateChoice::TShellTemplateChoice()
{
    SetupShell(kmList, {}, "GUID");
    FieldDefs() = {Col("Temat", "Temat", 44), Col("Opis", "Opis", 44)};
}

void TShellTemplateChoice::OpenKind(TKindKey kind)
{
    DefaultSQL = {"SELECT '.' AS GUID, ' Rezygnuję z wyboru szablonu' AS Temat, '' AS Opis "
                  "UNION ALL SELECT C.GUID, C.Temat, LEFT(C.Opis, 150) FROM crm_commisions C "
                  "JOIN grupy_osob g ON g.grupaGUID = C.template_osoba WHERE g.osobaguid = ? AND Rodzaj = ? "
                  "AND PodRodzaj = ? AND C.deleted = 0 ORDER BY GUID <> '.', Temat",
                  User->GetUserGUID(), kind.Kind, kind.SubKind};
    Reopen();
}

TShellClientChoice::TShellClientChoice()
{
    SetupShell(kmList, {}, "GUID");
    FieldDefs() = {Col("Symbol", "Symbol", 16), Col("Nazwa", "Nazwa kontrahenta", 50)};
}

static TSqlText BeginsWith(const QString &text)
{
    return {"(LOCATE(NULLIF(?, ''), K.Symbol) = 1 OR LOCATE(NULLIF(?, ''), K.Nazwa) = 1)", text, text};
}

TSqlText TShellClientChoice::GetDefaultSQL()
{
    return "SELECT '' AS GUID, '' AS Symbol, '(brak)' AS Nazwa, 0 AS Blokujsprzedaz, '' AS Osoba UNION ALL "
           "SELECT * FROM (SELECT K.GUID, K.Symbol, K.Nazwa, K.Blokujsprzedaz, (SELECT O.GUID FROM osoby O "
           "WHERE K.GUID = O.KontrGUID AND O.deleted = 0 AND O.nieaktywny = 0 ORDER BY O.Priorytet DESC, O.idn "
           "LIMIT 1) AS Osoba FROM kontrah K WHERE K.deleted = 0 AND " +
           VisibleContractors() + TSqlText(" HAVING Osoba <> '' OR K.GUID = ? OR ", FAlso) + BeginsWith(FTyped) +
           ") K ORDER BY Symbol";
}

bool TShellClientChoice::Offer(const QString &contractor)
{
    if (LocateKey(contractor))
        return true;
    FAlso = contractor;
    Reopen();
    return LocateKey(contractor);
}

void TShellClientChoice::OfferTyped(const QString &text)
{
    if (std::exchange(FTyped, text) != text)
        Reopen();
}
