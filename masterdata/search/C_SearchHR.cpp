#include "C_SearchHR.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/persons/C_Osoby.h"

TSqlText SimilarPersonsSQL(const QString &text)
{
    return {"CALL erp_search_similar('SEARCH_OSOBY_LIKE', ?, '', '', '', '')", text};
}

TShell_Search_HR::TShell_Search_HR()
{
    SetupShell(kmList, "O", "GUID");
    FieldDefs() = {Col("Nick", "NICK", 12),
                   Col("NazwiskoImie", "Nazwisko imię", 28),
                   Col("symbol", "Kontrahent", 12),
                   Col("stanowisko", "Stanowisko", 20),
                   Col("nazwa_dzialu", "Nazwa ofic. działu", 16),
                   YesNo("pracownik", "Pracownik")};
    GetDataSet()->SetIndexFieldNames("Nick;idnuser");
}

QString TShell_Search_HR::ContractorKey() const
{
    return GetFilterText() == Everybody || GetFilterText() == Ours ? QString() : GetFilterText();
}

TSqlText TShell_Search_HR::GetDefaultSQL()
{
    const TSqlText whose = GetFilterText() == Ours ? TSqlText("O.kontrGUID = '' OR O.pracownik <> 0 OR O.rodzaj = 0")
                           : ContractorKey().isEmpty() ? TSqlText("TRUE")
                                                       : TSqlText("O.kontrGUID = ?", ContractorKey());
    // A key in place of a nickname tells nobody anything.
    return "SELECT O.GUID, O.rodzaj, O.idnuser, "
           "IF(O.rodzaj = 0, 'Grupa', IF(O.idnuser LIKE '{%}', O.Nazwisko, O.idnuser)) AS Nick, "
           "IF(O.rodzaj = 0, CONCAT(O.Nazwisko, ' (', " +
           MembersOf("O") +
           ", ')'), TRIM(CONCAT(O.Nazwisko, ' ', O.Imiona))) AS NazwiskoImie, "
           "O.Nazwisko, O.Imiona, O.stanowisko, O.nazwa_dzialu, O.pracownik, O.kontrGUID, K.symbol, "
           "(SELECT LEFT(GROUP_CONCAT(M.adres), 250) FROM kontakty M WHERE M.typ_medium = 3 AND M.nieaktywny = 0 "
           "AND M.osobaGUID = O.GUID) AS mail1 FROM osoby O LEFT JOIN kontrah K ON K.GUID = O.kontrGUID AND " +
           VisibleContractors("K") + " WHERE O.deleted = 0 AND " + VisiblePersons("O") +
           " AND (O.nieaktywny = 0 AND (" + whose + TSqlText(") OR O.GUID = ?)", FExtraPerson);
}

void TShell_Search_HR::FilterTextChanged()
{
    FExtraPerson.clear();
    Reopen();
}

bool TShell_Search_HR::ShowPerson(const QString &key)
{
    if (LocateKey(key))
        return true;
    FExtraPerson = key;
    ReopenKeepPosition();
    return LocateKey(key);
}

static TSqlText FilterContractorsSQL(const QString &option)
{
    return {"CALL erp_hr_tools('SEARCH_HR_FILTER_KONTRAH_DATASET', '', ?, '', '', '')", option};
}

TShell_HR_Filter_Kontrah::TShell_HR_Filter_Kontrah()
{
    SetupShell(kmList, {}, "GUID");
    DefaultSQL = FilterContractorsSQL("");
}

void TShell_HR_Filter_Kontrah::RefreshIfNeeded()
{
    if (!IsActive() || SqlWork->GetIntegerValue(FilterContractorsSQL("CHECKTIME")) != 0)
        Reopen();
}
