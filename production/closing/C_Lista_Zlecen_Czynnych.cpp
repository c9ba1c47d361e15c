#include "C_Lista_Zlecen_Czynnych.h"

#include "crm/contracts/C_KontraktyZlecenia.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"

static TColumnDef Amount(const char *name, const char *label)
{
    return Money(name, label, 9).ZeroAs("-");
}

TShellLista_Zlecen_Czynnych::TShellLista_Zlecen_Czynnych()
{
    SetupShell(kmList, "pzo", "PodzlecGUID");
    Permissions = {};
    DefaultSQL = "SELECT pzo.* FROM t_PodZelcOkres pzo";
    FieldDefs() = {
        Col("GrupaStr", "Zlecenie|Stan", 11),
        Col("NrWewn", "Zlecenie|Nr zlecenia", 12),
        Col("Temat", "Zlecenie|Nazwa", 20).Frozen(),
        Amount("Masa_Zlec_do_wyk", "M a s y  z l e c e n i a|do wykon.").Sum(),
        Amount("Masa_Zlec_wyk_okres", "M a s y  z l e c e n i a|W okresie").Sum(),
        Amount("Masa_Zlec_wyk_narast", "M a s y  z l e c e n i a|Narastająco|wykonano").Sum(),
        Amount("Masa_Zlec_wyk_proc", "M a s y  z l e c e n i a|Narastająco|%"),
        Amount("GTechnZ", "Godz. techn.|Dok.techn.").Sum(),
        Amount("GTechnOBUNZ", "Godz. techn.|OBUN").Sum(),
        Amount("GPrac_Przepr_Okres", "Godz. pracy w okresie|Z kart|Godz. przepr.").Sum(),
        Amount("GP_Okres", "Godz. pracy w okresie|Ogółem|Z raportów").Sum(),
        Amount("GPrac_Nadlicz_Okres", "Godz. pracy w okresie|Nadliczb.|Godz. nadliczb.").Sum(),
        Amount("GPrac_Przepr_Narast", "Godziny pracy narast.|Z kart").Sum(),
        Amount("GPa_Narast", "Godziny pracy narast.|Akord/dniówka|Akord").Sum(),
        Amount("GPd_Narast", "Godziny pracy narast.|Akord/dniówka|Dniówk.").Sum(),
        Amount("GPza_Narast", "Godziny pracy narast.|Zewnętrz.|Akord").Sum(),
        Amount("GPzd_Narast", "Godziny pracy narast.|Zewnętrz.|Dniówk.").Sum(),
        Amount("GP_Narast", "Godziny pracy narast.|Ogółem").Sum(),
        Amount("GPrac_Nadlicz_Narast", "Godziny pracy narast.|Nadliczb.").Sum(),
        Amount("GPrac_Przepr_Narast_Proc", "W y l i c z e n i a|Wyk.czas."),
        Amount("GTechn_na_tone", "W y l i c z e n i a|G.techn/tonę"),
        Amount("GPrac_Przepr_tone", "W y l i c z e n i a|G.prac/tonę"),
        Col("Okres", "T e r m i n y|Uruchom. - zamknięcie", 22),
        Amount("Hut_PZ", "Materiały hutnicze|PZ").Hidden(),
        Amount("Hut_RWT", "Materiały hutnicze|RWT").Hidden(),
        Amount("Hut_RW", "Materiały hutnicze|RW").Hidden(),
    };
    FieldDefs()["GrupaStr"].ExtOptions.IncSearch = false; // but the number
    TFilterItem department = Filter("WydzialGUID", "Wydział")
                                 .Named("WydzialGUID")
                                 .LookUp("GUID", "Symbol;Nazwa", Departments)
                                 .Flags({ffEqu});
    DefineFilters("976500", {BeginningWithOwn(department),
                             Filter("DataOdDo", "Okres").Named("DataOdDo").Type(ftDate).Flags({ffBetween}),
                             Filter("pzo.NrWewn", "Nr zlecenia")
                                 .Named("nrwewn")
                                 .LookUp("NrWewn", "NrWewn;Temat", TShellKontraktyZleceniaChoice::SQLOf("P"))
                                 .Flags({ffEqu, ffIN, ffLike, ffLikeBegin})});
    RememberFilters();
    GetFilters()->Title = "Zlecenia na wydziałach";
}

const TFilterItem &TShellLista_Zlecen_Czynnych::Condition(const char *name) const
{
    return *GetFilters()->Filters.FindByName(name);
}

QString TShellLista_Zlecen_Czynnych::DepartmentGUID() const
{
    const TFilterItem &department = Condition("WydzialGUID");
    return department.Narrows() ? department.ValueDown.toString() : "";
}

/// A period without an end is none.
TSqlText TShellLista_Zlecen_Czynnych::GetPreOpenSQL()
{
    const TFilterItem &period = Condition("DataOdDo");
    const auto day = [&period](const QVariant &value) {
        return period.Narrows() ? period.Typed(value).toDate() : QDate(1899, 12, 30);
    };
    return {"CALL pr_KartyPracy_Lista_Zlecen_Czynnych(2, ?, ?, ?)", DepartmentGUID(), day(period.ValueDown),
            day(period.ValueUp)};
}

/// Department and period are arguments of the call.
TSqlText TShellLista_Zlecen_Czynnych::PrepareFilteredSQL(const TSqlText &sql)
{
    const TFilterItem &number = Condition("nrwewn");
    return sql + (number.Narrows() ? " WHERE " + number.GetSQLCondition() : TSqlText()) +
           " ORDER BY pzo.GrupaStr, pzo.NrWewn";
}

static void ChangeShare(const TSqlText &call)
{
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(call);
    save.Commit();
}

void CloseAtDepartment(const QString &caseGUID, const QString &divGUID, const QDate &day)
{
    ChangeShare({"CALL pr_div_links_Tool('CLOSE', ?, ?, ?, '', '', '')", caseGUID, divGUID, day});
}

void ReopenAtDepartment(const QString &caseGUID, const QString &divGUID)
{
    ChangeShare({"CALL pr_div_links_Tool('REOPEN', ?, ?, '', '', '', '')", caseGUID, divGUID});
}

QString OwnDepartment()
{
    return SqlWork->GetStringValue("SELECT d.GUID_Wydzialu FROM Pracownicy p "
                                   "JOIN v_pr_division d ON d.GUID = p.GUID_division "
                                   "WHERE p.GUID = @session.CurrOsobaGUID",
                                   "");
}

TFilterItem BeginningWithOwn(TFilterItem department)
{
    if (const QString own = OwnDepartment(); !own.isEmpty()) {
        department.On();
        department.ValueDown = own;
    }
    return department;
}
