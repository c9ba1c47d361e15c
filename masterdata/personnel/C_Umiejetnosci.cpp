#include "C_Umiejetnosci.h"

#include "C_SlownikiHR.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterItem.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/E_EditRecord.h"
#include "masterdata/persons/C_Osoby.h"
#include "shell/places/SysIds.h"

static TSqlText SelectSkills(const TSqlText &more)
{
    return "SELECT U.*, P.NrEwidencyjny, KP.nazwa AS kategoria, HW.nazwa AS WyroznNazwa, O.Nazwisko, O.Imiona, "
           "DS.symbol AS Dzial_nazwa, WG.symbol AS brygada, S.stanowisko AS nazwa_stanowiska, OC.opis AS OC_opis, "
           "OKC.ma_date1, OKC.ma_date2, OKC.tekst_data1, OKC.tekst_data2" +
           more +
           " FROM umiejetnosci U JOIN osoby O ON U.GUID_Pracownika = O.GUID "
           "JOIN osoby_cechy OC ON U.IdnDetalu = OC.idn JOIN osoby_klasy_cech OKC ON OC.klasa_cech = OKC.idn "
           "LEFT JOIN Pracownicy P ON U.GUID_Pracownika = P.GUID LEFT JOIN stanowiska S ON P.stanowisko = S.GUID "
           "LEFT JOIN kategorie_pracownikow KP ON P.KategoriaPracownicza = KP.idn "
           "LEFT JOIN erp_workgroups WG ON P.GUID_workgroup = WG.GUID "
           "LEFT JOIN erp_division_schema DS ON P.GUID_division = DS.GUID "
           "LEFT JOIN pl_hr_wyrozniki HW ON P.dozor = HW.idn";
}

/// The class of a feature says which of the two dates it has.
static TColumnDef SkillDate(const char *name, const char *label, const char *applies)
{
    return Col(name, label, 12).OnGetText([applies](TField *date, QString &text, bool display) {
        const bool hasDate = date->DataSet()->FieldByName(applies)->AsBoolean();
        if (display && (!hasDate || date->IsNull()))
            text = hasDate ? "brak" : "nie dotyczy";
    });
}

static void TakeDatesOfClass(TField *feature)
{
    const QVariantList row =
        SqlWork->GetRowValues({"SELECT K.ma_date1, K.ma_date2, K.tekst_data1, K.tekst_data2 FROM osoby_cechy C "
                               "JOIN osoby_klasy_cech K ON K.idn = C.klasa_cech WHERE C.idn = ?",
                               feature->Value()});
    if (!row.isEmpty())
        feature->DataSet()->SetFieldValues("ma_date1;ma_date2;tekst_data1;tekst_data2", row);
}

static TFormElement SkillFields(TEEditRecord &card)
{
    const TLookupSql persons("SELECT GUID, CONCAT(Nazwisko, ' ', Imiona) AS Osoba, stanowisko FROM osoby O", "GUID",
                             "Osoba;stanowisko");
    const auto date = [&card](const char *name, const char *caption, const QString &number) {
        return Row{Field(name, caption), Shown("tekst_data" + number)}.Visible(
            [&card, number] { return card.DataSet()->FieldByName("ma_date" + number)->AsBoolean(); });
    };
    return Form{Lookup("GUID_Pracownika",
                       "Pracownik:", persons.Searched("rodzaj = 1 AND deleted = 0 AND " + VisiblePersons("O")))
                    .Width(40)
                    .Required()
                    .Choose(card.FromPlace(siHR, "GUID_Pracownika")),
                Lookup("IdnDetalu", "Opis cechy:", Lookups::PersonFeatures)
                    .Width(40)
                    .Required()
                    .Choose(card.FromPlace(siCechyPrac, "IdnDetalu")),
                Field("Opis", "Opis:").Wide(),
                date("DataNadania", "Data od:", "1"),
                date("DataWaznosci", "Data do:", "2"),
                Lookup("ugrpGUID", "Grupa upr.:", Lookups::AccessGroups).Required(),
                Field("fullopis", "Uwagi:").Lines(3)};
}

static TDictionary DescribeSkills()
{
    return {.SysId = siUmiejetnosci,
            .Caption = "Umiejętności",
            .Group = "Kadry",
            .Icon = "view-certificate",
            .Right = "PL_SL_CECHY_PRAC",
            .Select = SelectSkills({}),
            .Alias = "U",
            .Order = "Nazwisko;Imiona;OC_opis",
            .Columns = {Col("NrEwidencyjny", "Nr ewid.", 8), Col("Nazwisko", "Nazwisko", 16),
                        Col("Imiona", "Imiona", 14), Col("OC_opis", "Umiejętność", 30),
                        Col("Opis", "Opis umiejetn.", 20), SkillDate("DataNadania", "Data nadania", "ma_date1"),
                        SkillDate("DataWaznosci", "Data ważności", "ma_date2").OnSetText(SetEndOf("DataNadania")),
                        Col("nazwa_stanowiska", "Stanowisko", 20), Col("Dzial_nazwa", "Wydział", 10),
                        Col("brygada", "Brygada ERP", 10).Hidden(), Col("kategoria", "Kategoria", 20).Hidden(),
                        Col("WyroznNazwa", "Wyróżnik osoby", 16).Hidden(),
                        Col("AMEL_Adres", "Adres", 30).Optional().Hidden(),
                        Col("NrPesel", "PESEL", 12).Optional().Hidden(),
                        Unseen("IdnDetalu").OnChange(TakeDatesOfClass)},
            .Fields = SkillFields};
}

TShellPotencjalHR::TShellPotencjalHR() : TShlSlownik(DescribeSkills())
{
    const auto oneOf = [](const char *field, const char *label, const char *select) {
        return Filter(field, label).LookUp("id", "Nazwa", TSqlText(select) + " ORDER BY 2").Flags({ffEqu, ffIN});
    };
    const auto day = [](const char *field, const char *label) {
        return Filter(field, label).Type(ftDate).Flags({ffEqu, ffLess, ffGreater, ffBetween});
    };
    TFilterItem person =
        oneOf("U.GUID_Pracownika", "Wybrany pracownik",
              "SELECT GUID AS id, CONCAT(Nazwisko, ' ', Imiona) AS Nazwa "
              "FROM osoby "
              "WHERE niewidoczna_w_HR = 0 AND GUID IN (SELECT GUID_Pracownika FROM umiejetnosci "
              "WHERE ugrpGUID IN (SELECT grupaGUID FROM grupy_osob WHERE osobaGUID = @`session.CurrOsobaGUID`))");
    DefineFilters(
        "cdsPotencjalHR",
        {person, oneOf("P.stanowisko", "Wybrane stanowisko", "SELECT GUID AS id, stanowisko AS Nazwa FROM stanowiska"),
         oneOf("P.KategoriaPracownicza", "Wybrana kategoria",
               "SELECT idn AS id, nazwa AS Nazwa FROM kategorie_pracownikow"),
         oneOf("OC.klasa_cech", "Wybrana klasa cech", "SELECT idn AS id, nazwa_klasy AS Nazwa FROM osoby_klasy_cech"),
         oneOf("U.IdnDetalu", "Wybrana cecha", "SELECT idn AS id, opis AS Nazwa FROM osoby_cechy"),
         day("U.DataNadania", "Data nadania"), day("U.DataWaznosci", "Data ważności uprawnienia"),
         Filter("P.ToPracownik = 1", "Tylko pracownicy").Flags({ffLogic}),
         Filter("P.CzyObecniePracuje = 1", "Tylko zatrudnieni").Flags({ffLogic}),
         oneOf("P.GUID_division", "Wydział ERP", "SELECT GUID AS id, symbol AS Nazwa FROM erp_division_schema"),
         oneOf("P.GUID_workgroup", "Brygada ERP", "SELECT GUID AS id, symbol AS Nazwa FROM erp_workgroups"),
         oneOf("O.dzial", "Dział", "SELECT idn AS id, opis AS Nazwa FROM dzialy"),
         oneOf("P.dozor", "Wyróżnik osoby", "SELECT idn AS id, nazwa AS Nazwa FROM pl_hr_wyrozniki")});
}

TSqlText TShellPotencjalHR::GetDefaultSQL()
{
    const TSqlText sql =
        SelectSkills(MaySeePersonalData() ? ", O.NrPesel, O.AMEL_Adres" : "") + " WHERE " + VisiblePersons("O");
    if (User->IsAdminModeActive())
        return sql;
    return sql +
           TSqlText(" AND U.ugrpGUID IN (SELECT grupaGUID FROM grupy_osob WHERE osobaGUID = ?)", User->GetUserGUID());
}

void TShellPotencjalHR::NewRecordHook()
{
    TShlSlownik::NewRecordHook();
    FieldByName("ugrpGUID")->SetValue(PersonnelGetsUsersGroup() ? User->GetGroupGUID() : "ALL");
}
