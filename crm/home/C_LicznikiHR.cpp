#include "C_LicznikiHR.h"

#include "crm/events/C_Commisions.h"
#include "framework/data/Columns.h"
#include "framework/props/IUser.h"
#include "masterdata/persons/C_Osoby.h"

TShellOsobyTree::TShellOsobyTree()
{
    SetupShell(kmList, "T", "guid");
    const TSqlText seen = " AND o.deleted = 0 AND " + VisiblePersons("o");
    DefaultSQL = "SELECT '-' AS parentguid, '.' AS guid, 'Grupa \"Zasoby ludzkie\"' AS OsobaGrupa, 0 AS ImgIdx "
                 "UNION SELECT '.', og.GUID, CONCAT('Grupa \"', TRIM(CONCAT(og.Nazwisko, ' ', og.Imiona)), '\"'), 0 "
                 "FROM osoby og JOIN grupy_osob g ON g.grupaGUID = og.GUID AND g.grupaGUID <> g.osobaGUID "
                 "WHERE og.rodzaj = 0 AND og.deleted = 0 "
                 "UNION SELECT g.grupaGUID, o.GUID, TRIM(CONCAT(o.Nazwisko, ' ', o.Imiona)), 1 "
                 "FROM osoby o JOIN grupy_osob g ON g.osobaGUID = o.GUID "
                 "JOIN osoby og ON og.GUID = g.grupaGUID AND og.rodzaj = 0 "
                 "WHERE o.rodzaj = 1" +
                 seen + " ORDER BY parentguid, OsobaGrupa";
    FieldDefs() = {Col("OsobaGrupa", "Nazwisko i imię", 36)};
}

TShellLicznikiHR::TShellLicznikiHR()
{
    SetupShell(kmList, "cl", "osoba;rok_mc");
    FieldDefs() = {Col("osoba", "Osoba ...", 22),
                   Col("rok_mc", "Rok - miesiąc", 9),
                   Col("zdarzen", "Różn.zdarzeń").Sum(),
                   Col("zmian_razem", "Modyfikacji razem").Sum(),
                   Col("zmian_PlanyEtapy", "Modyfikacji|planów/etapów").Sum(),
                   Col("zmian_ZgloszeniaWnioski", "Modyfikacji|zgłoszeń/wniosków").Sum(),
                   Col("zmian_SpotkanWizyt", "Modyfikacji|spotkań/wizyt").Sum(),
                   Col("zmian_NotatkiDokumenty", "Modyfikacji|notatek/dokumentów").Sum(),
                   Col("zmian_Zadania", "Modyfikacji|zadań").Sum(),
                   Col("zmian_Terminow", "Modyfikacji|terminów").Sum(),
                   Col("zmian_Wszystkich", "Wszystkich modyfikacji").Sum()};
}

TSqlText TShellLicznikiHR::GetDefaultSQL()
{
    TSqlText who = "TRUE";
    if (Group != QLatin1String(TShellOsobyTree::Root))
        who = {"o.GUID IN (SELECT osobaGUID FROM grupy_osob WHERE grupaGUID = ?)", Group};
    const TSqlText seen = User->IsAdminModeActive() ? NoTemplates("cm") : VisibleCommisions("cm");
    return "SELECT TRIM(CONCAT(o.Imiona, ' ', o.Nazwisko)) AS osoba, "
           "DATE_FORMAT(cl.modify_date, '%Y-%m') AS rok_mc, COUNT(DISTINCT cl.commissionguid) AS zdarzen, "
           "COUNT(*) AS zmian_razem, SUM(cm.Rodzaj IN (0, 1)) AS zmian_PlanyEtapy, "
           "SUM(cm.Rodzaj IN (2, 3)) AS zmian_ZgloszeniaWnioski, SUM(cm.Rodzaj IN (4, 5)) AS zmian_SpotkanWizyt, "
           "SUM(cm.Rodzaj IN (6, 7)) AS zmian_NotatkiDokumenty, SUM(cm.Rodzaj IN (8, 9)) AS zmian_Zadania, "
           "SUM(cm.Rodzaj = 10) AS zmian_Terminow, SUM(cm.Rodzaj <= 10) AS zmian_Wszystkich "
           "FROM crm_log cl JOIN osoby o ON o.GUID = cl.osobaguid "
           "JOIN crm_commisions cm ON cm.GUID = cl.commissionguid "
           "WHERE " +
           who + TSqlText(" AND (cl.log_private = 0 OR cl.osobaguid = ?) AND ", User->GetUserGUID()) + seen + " AND " +
           VisiblePersons("o") + " GROUP BY o.GUID, rok_mc ORDER BY osoba, rok_mc DESC";
}
