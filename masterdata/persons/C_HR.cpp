#include "C_HR.h"

#include "framework/data/JSql.h"
#include "framework/props/IUser.h"
#include "framework/props/TDRegOvra.h"

TShellHR::TShellHR(TClientDataSet *dataSet)
{
    SetupShell(dataSet, kmList, "O", "GUID");
    RightName = "HR_KD_NDE";
    CheckFieldName = "Checked";
    DeletedFieldName = "deleted";
    TimeFieldName = "aLocaltime";
}

TSqlText TShellHR::GetDefaultSQL()
{
    // Where people live is not everybody's business.
    const bool sees = User && User->HasRight("HR_SECURE_DATA_ACCESS");
    return "SELECT O.idn, O.GUID, 0 AS Checked, O.rodzaj, O.idnuser, "
           "TRIM(CONCAT(O.Nazwisko, ' ', O.Imiona)) AS NazwiskoImie, O.stanowisko, O.nazwa_dzialu, K.symbol, "
           "M.adres AS mail1, O.pracownik, O.nieaktywny, O.niewidoczna_w_HR, O.kontrGUID, O.aLocaltime" +
           TSqlText(sees ? ", O.AZAM_Adres, O.AZAM_Miejscowosc" : "") +
           " FROM osoby O LEFT JOIN kontrah K ON K.GUID = O.kontrGUID "
           "LEFT JOIN kontakty M ON M.GUID = (SELECT GUID FROM kontakty WHERE osobaGUID = O.GUID AND typ_medium = 3 "
           "ORDER BY priorytet DESC, idn LIMIT 1)";
}

TSqlText TShellHR::PrepareBaseSQL()
{
    TSqlText sql = TClientDataSetBrowseShell::PrepareBaseSQL();
    if (!SettingsRegistry->ReadBool("Pokaz_nieaktywne_osoby_w_HR", false, "HR"))
        sql = AddSQLWhere(sql, "O.nieaktywny = 0");
    const QString whose = GetFilterText();
    if (whose == QLatin1String("__"))
        return AddSQLWhere(sql, "(O.pracownik = 1 OR O.rodzaj = 0)");
    return whose.isEmpty() || whose == QLatin1String("_") ? sql : AddSQLWhere(sql, TSqlText("O.kontrGUID = ?", whose));
}

TShellKontakty::TShellKontakty(TClientDataSet *dataSet, TClientDataSetBrowseShell *master,
                               const QString &masterLinkField)
{
    SetupShell(dataSet, kmList, {}, "GUID");
    MasterLinkField = masterLinkField;
    SetMasterShell(master);
}

TSqlText TShellKontakty::GetDefaultSQL()
{
    return "SELECT GUID, idn, typ_medium, adres, opis, priorytet, kontrGUID, osobaGUID FROM kontakty "
           "WHERE nieaktywny = 0 ORDER BY priorytet DESC, typ_medium, idn";
}
