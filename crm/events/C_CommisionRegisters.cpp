#include "C_CommisionRegisters.h"

#include "framework/data/Columns.h"
#include "framework/filters/TFilterConteners.h"
#include "masterdata/codelists/C_KeyWords.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/persons/C_Osoby.h"
#include "masterdata/registers/C_Register.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "shell/places/SysIds.h"

namespace {

TFilterItem PersonFilter(const QString &name, const QString &label, int level)
{
    const TSqlText persons = "SELECT O.GUID, TRIM(CONCAT(O.Nazwisko, ' ', O.Imiona)) AS NazwiskoImie FROM osoby O "
                             "WHERE O.deleted = 0 AND " +
                             VisiblePersons("O") + " ORDER BY 2";
    return Among(Filter("P.osoba", label).Named(name).Flags({ffEqu, ffIN}).LookUp("GUID", "NazwiskoImie", persons),
                 {"v_crm_persons P WHERE P.commisionGUID = C.GUID AND P.poziom = ?", level});
}

TFilterItem EventDayFilter(const QString &field, const QString &label)
{
    TFilterItem filter = Filter(field, label).Type(ftDate).Flags({ffEqu, ffLess, ffGreater, ffBetween}, ffBetween);
    filter.ValueDown = -OPNGInfo.ViewLastDni();
    return filter;
}

TFilterItem KeyWordFilter()
{
    TFilterItem filter = Filter("C.keywords", "Słowa kluczowe").Flags({ffAND, ffLike}, ffAND);
    filter.OnCustomSettings = [](TFilterItem &item) {
        if (QString words = item.ValueDown.toString(); ChooseKeyWords("CRM_KEYWORDS", item.DisplayLabel, words))
            item.ValueDown = words;
    };
    return filter;
}

/// What a register calls the filters that differ.
struct TFilterCaptions
{
    QString Client = "Osoba", Responsible = "Osoba odpowiedzialna", Registered = "Data zgłoszenia";
};

void DefineEventFilters(TShlComsPersist &list, const QString &storedId, const TFilterCaptions &captions = {})
{
    list.DefineFilters(
        storedId,
        {ClientFilter(), PersonFilter("wykonawca", "Wykonawca", plPerformer),
         PersonFilter("osoba", captions.Client, plClient),
         PersonFilter("odpowiedzialny", captions.Responsible, plResponsible),
         PersonFilter("kreator", "Kreator", plCreator), Filter("C.nrwewn", "Nr wewnęt.").Flags({ffEqu, ffLike}),
         NumberFilter("C.status", "Status", "SELECT statusID AS idn, statusName AS nazwa FROM `status`"),
         NumberFilter("C.typ", "Typ", "SELECT typeID AS idn, typeName AS nazwa FROM `type`"), KeyWordFilter(),
         EventDayFilter("C.StartTime", "Data rozpoczęcia"), EventDayFilter("C.EndTime", "Data zakończenia"),
         EventDayFilter("C.data", captions.Registered), Filter("C.temat", "Temat").Flags({ffEqu, ffLike}, ffLike),
         EventDayFilter("C.alocaltime", "Czas modyfikacji")});
}

/// For those who sell: where the client is, and what he does.
void AddMarketFilters(TShlComsPersist &list)
{
    list.GetFilters()->Filters.Define(
        {Among(NumberFilter("P.wojewodztwo", "Wojewodztwo", "SELECT idn, nazwa FROM wojewodztwa ORDER BY nazwa"),
               "v_crm_clients P WHERE P.commisionGUID = C.GUID"),
         InTree(Among(Filter("B.TreeNode", "Branża kontrah...").Flags({ffEqu, ffLike}, ffLike),
                      "v_crm_clients P JOIN kontrah_branze B ON B.kontrGUID = P.kontrGUID "
                      "WHERE P.commisionGUID = C.GUID"),
                siDrzewoBranz)});
}

/// On a value in the form that goes with an agreement.
TFilterItem FormValueFilter(const QString &name, const QString &label, const char *column)
{
    TFilterItem filter = Filter(column, label).Named(name);
    filter.ExtraAndStatement = {"Pak_FieldName = ?", name};
    return filter;
}

} // namespace

TSqlText TShlCommisionRegister::PrepareBaseSQL()
{
    if (Context.isValid())
        KontrGUID = Context.toString();
    return TShlComsPersist::PrepareBaseSQL();
}

TShlPlany::TShlPlany() : TShlCommisionRegister({rzPlan}, {rzPlan})
{
    DefineEventFilters(*this, "cdsPlany");
}

TShlZgloszenia::TShlZgloszenia()
    : TShlCommisionRegister({rzRequest, rzConclusion, rzMeeting, rzVisit, rzNote, rzLetter, rzAgreement, rzOrder,
                             rzOther, rzCorrespondence},
                            {rzRequest})
{
    DefineEventFilters(*this, "cdsZgloszenia", {.Client = "Zgłosił", .Responsible = "Odpowiedzialny"});
}

TShlPismaZgloszenia::TShlPismaZgloszenia() : TShlCommisionRegister({rzRequest, rzLetter}, {rzLetter})
{
    DefineEventFilters(*this, "cdsPismaZgloszenia");
}

TShlZdarzeniaKontrahenta::TShlZdarzeniaKontrahenta() : TShlCommisionRegister({}, {rzLetter})
{
    DefineEventFilters(*this, "cdsZdarzeniaKontrahenta");
}

TShlWizytySpotkania::TShlWizytySpotkania() : TShlCommisionRegister({rzMeeting, rzVisit}, {rzMeeting})
{
    DefineEventFilters(*this, "cdsWizytySpotkania");
    AddMarketFilters(*this);
}

TShlUmowy::TShlUmowy() : TShlCommisionRegister({rzAgreement, rzOrder}, OfferKind)
{
    CheckFieldName = "Checked";
    FieldDefs()["wartnettowal"] = Money("wartnettowal", "Wartość oferty").Format(CostFormat);
    FieldDefs()["walutastr"] = Col("walutastr", "Waluta", 6);
    for (const char *const name : {"wartnettowal", "walutastr"})
        ReadOnDemand(name, TSqlText::Name(QString("E.%1").arg(name)));
    // What kind of client it is for, and where he is.
    AddRareColumns(
        {{Col("katcol0Str", "Kategoria towaru", 16), "E.katcol0Str"},
         {Col("klasa_rabat", "Klasa rabatowa", 16), "E.klasa_rabat"},
         {Col("KontrahRegion", "Region", 12),
          "(SELECT LEFT(GROUP_CONCAT(DISTINCT v.valuex SEPARATOR ', '), 250) FROM v_crm_clients k JOIN katcols v "
          "ON v.typ = 0 AND v.colnr = 1 AND v.klucz = k.katcol0 AND v.rok IN (0, YEAR(CURRENT_DATE)) "
          "WHERE k.commisionGUID = C.GUID)"},
         {Col("wojewodztwo", "Województwo", 16),
          "(SELECT MIN(w.nazwa) FROM v_crm_clients k JOIN wojewodztwa w ON w.idn = k.wojewodztwo "
          "WHERE k.commisionGUID = C.GUID)"},
         {Col("branze_hontrah", "Branża kontrahenta", 20),
          "(SELECT LEFT(GROUP_CONCAT(DISTINCT b.treenode SEPARATOR ', '), 250) FROM v_crm_clients k "
          "JOIN kontrah_branze b ON b.kontrGUID = k.kontrGUID WHERE k.commisionGUID = C.GUID)"}});
    DefineEventFilters(*this, "cdsUmowy", {.Registered = "Data powstania"});
    AddMarketFilters(*this);
    GetFilters()->Filters.Define(
        {Filter("Zlecenia", "Zlecenia")
             .Nested(
                 {FormValueFilter("Nazwa_Inwestycji", "Nazwa inwestycji", "ftString").Flags({ffEqu, ffLike}, ffLike),
                  FormValueFilter("Inwestor", "Inwestor", "ftString").Flags({ffEqu, ffLike}, ffLike),
                  FormValueFilter("Ilosc_Zlec", "Ilość na zleceniu", "ftFloat")
                      .Type(ftFloat)
                      .Flags({ffEqu, ffLess, ffGreater, ffBetween})},
                 oaOR, "(SELECT COUNT(Distinct Pak_FieldName) FROM xml_form_values WHERE Parent_GUID = C.GUID) = %d")});
}

TShlTasks::TShlTasks() : TShlCommisionRegister({rzTask}, {rzTask})
{
    AddRareColumns(
        {{Unseen("ParentIDNs"), "(SELECT LEFT(GROUP_CONCAT(CP.idn), 150) FROM crm_commision_link CPL "
                                "JOIN crm_commisions CP ON CP.GUID = CPL.Link_To WHERE CPL.Link_From = C.GUID)"}});
    DefineEventFilters(*this, "cdsTasks");
}

TShlTerminarz::TShlTerminarz() : TShlCommisionRegister({rzWorkTime, rzTerm}, {rzTerm})
{
    DefineEventFilters(*this, "cdsETerminy");
}
