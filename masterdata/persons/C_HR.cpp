#include "C_HR.h"

#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/filters/TFilterItem.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"

static const TSetting<bool> ShowsInactivePersons("HR", "Pokaz_nieaktywne_osoby_w_HR", false);

TShellHR::TShellHR()
{
    SetupShell(kmList, "O", "GUID");
    CheckFieldName = "Checked";
    DeletedFieldName = "deleted";
    TimeFieldName = "aLocaltime";
    FieldDefs() = {
        Col("NazwiskoImie", "Nazwisko, imiona...", 28),
        Col("idnuser", "NIK", 14),
        Col("stanowisko", "Stanowisko", 26),
        Col("nazwa_dzialu", "Nazwa działu", 20),
        Col("symbol", "Kontrahent", 14),
        Col("mail1", "e-mail", 30),
        Col("AZAM_Adres", "Adres", 30),
        Col("AZAM_Miejscowosc", "Miasto", 16),
    };
    GetDataSet()->SetIndexFieldNames("NazwiskoImie");
    DefineFilters("cdsHR", {
                               Filter("O.Nazwisko", "Nazwisko osoby").Flags({ffEqu, ffLike, ffLikeBegin}, ffLikeBegin),
                               Filter("O.Imiona", "Imiona osoby").Flags({ffEqu, ffLike, ffLikeBegin}, ffLikeBegin),
                               Filter("O.AZAM_Miejscowosc", "Miejsce zamieszkania").Flags({ffEqu, ffLikeBegin}),
                           });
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
    if (!ShowsInactivePersons())
        sql = AddSQLWhere(sql, "O.nieaktywny = 0");
    const QString whose = GetFilterText();
    if (whose == QLatin1String("__"))
        return AddSQLWhere(sql, "(O.pracownik = 1 OR O.rodzaj = 0)");
    return whose.isEmpty() || whose == QLatin1String("_") ? sql : AddSQLWhere(sql, TSqlText("O.kontrGUID = ?", whose));
}
