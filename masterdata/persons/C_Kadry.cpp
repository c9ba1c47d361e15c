#include "C_Kadry.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/Texts.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"

constexpr int MeasuresClass = 8;

static TSqlText SelectMeasures(const QVariant &personKey)
{
    return {"SELECT oc.idn AS oc_idn, oc.opis AS labelka, u.Opis FROM osoby_cechy oc "
            "LEFT JOIN umiejetnosci u ON u.idn = (SELECT MAX(idn) FROM umiejetnosci "
            "WHERE GUID_Pracownika = ? AND IdnDetalu = oc.idn) "
            "WHERE oc.klasa_cech = ? AND oc.wymagane = 1 ORDER BY oc.priorytet, oc.idn",
            personKey, MeasuresClass};
}

TShellAntropometryczne::TShellAntropometryczne(TDBAppShellModify *person) : TDBAppShellModify(person)
{
    SetupShell(kmList, {}, "oc_idn");
    SetMasterShell(person);
    Permissions = spEdit;
    FieldDefs() = {Col("labelka", "Dana", 28).ReadOnly(), Col("Opis", "Wartość", 16)};
}

TSqlText TShellAntropometryczne::GetDefaultSQL()
{
    return SelectMeasures(GetMasterShell()->KeyValue());
}

/// A measure without a value has no row.
void TShellAntropometryczne::ApplyRecord()
{
    const QVariant person = GetMasterShell()->KeyValue();
    GetDataSet()->ForEachChange([&](TUpdateStatus) {
        const TSqlText which("GUID_Pracownika = ? AND IdnDetalu = ?", person, FieldByName("oc_idn")->Value());
        const QString value = FieldByName("Opis")->AsString().trimmed();
        if (value.isEmpty())
            SqlWork->ExecSQL("DELETE FROM umiejetnosci WHERE " + which);
        else if (SqlWork->ExecSQL(TSqlText("UPDATE umiejetnosci SET Opis = ? WHERE ", value) + which) == 0)
            SqlWork->ExecSQL(
                {"INSERT INTO umiejetnosci SET Opis = ?, GUID_Pracownika = ?, IdnDetalu = ?, TypSlownika = ?", value,
                 person, FieldByName("oc_idn")->Value(), MeasuresClass});
    });
}

void TShellAntropometryczne::AfterApplyChanges()
{
    if (LastApplyOK())
        GetDataSet()->MergeChangeLog();
}

QString AnthropometricSummary(const QString &personKey)
{
    QString summary;
    int count = 0;
    for (const auto rows = SqlWork->OpenQuery(SelectMeasures(personKey)); !rows->Eof(); rows->Next())
        if (const QString value = (*rows)["Opis"]->AsString(); !value.isEmpty())
            summary += FixedWidthLeft((*rows)["labelka"]->AsString(), 20) + ": " + FixedWidthLeft(value, 10) +
                       (++count % 3 == 0 ? "\n" : "");
    return summary;
}

TShellEPlanUrlopow::TShellEPlanUrlopow(TDBAppShellModify *person) : TDBAppShellModify(person)
{
    SetupShell(kmList, {}, "idn");
    DefaultSQL = "SELECT idn, GUID_Pracownika, UrlopOd, UrlopDo FROM plan_urlopow ORDER BY UrlopOd";
    MasterLinkField = "GUID_Pracownika";
    LinkToMasterInSQL = true;
    SetMasterShell(person);
    Permissions |= spDelete;
    const auto changed = [this](TField *) { DatesChanged(); };
    // What lies far behind a leave's end is a mistake.
    const auto setEnd = [this](TField *day, const QString &text) {
        const QDate beginning = FieldByName("UrlopOd")->AsDate();
        constexpr int longLeave = 120;
        const auto read =
            ParseDate(text, (beginning.isValid() ? beginning : QDate::currentDate()).addDays(longLeave / 2));
        day->SetValue(read ? QVariant(*read) : QVariant(text));
    };
    FieldDefs() = {Col("UrlopOd", "Początek urlopu", 16).Required().OnSetText(SetPlannedDay).OnChange(changed),
                   Col("UrlopDo", "Koniec urlopu", 16).Required().OnSetText(setEnd).OnChange(changed)};
    FieldDefs()["UrlopDo"].OnValidate = [this](TField *end) {
        if (end->AsDate().isValid() && end->AsDate() < FieldByName("UrlopOd")->AsDate())
            throw EDatabaseError("Niepoprawny zakres dat !");
    };
}

void TShellEPlanUrlopow::AfterOpenHook()
{
    TDBAppShellModify::AfterOpenHook();
    GetDataSet()->SetTempKeys(true, KeyFieldName);
}

void TShellEPlanUrlopow::DatesChanged()
{
    const QDate from = FieldByName("UrlopOd")->AsDate(), to = FieldByName("UrlopDo")->AsDate();
    if (!from.isValid() || !to.isValid())
        return;
    if (from > to) { // the end is typed next
        DBScreenApp->ShowMessage("Niepoprawny zakres dat !");
        FieldByName("UrlopDo")->SetValue(from); // which comes here again
    } else if (LeaveOverlapsSubstitutes(GetMasterShell()->KeyValueAsString(), from, to)) {
        DBScreenApp->MessageBoxKind("Zachodzi kolizja między terminami urlopów pracownika",
                                    "oraz pracowników go zastępujących", mkWarning);
    }
}

bool LeaveOverlapsSubstitutes(const QString &employeeKey, QDate from, QDate to)
{
    return SqlWork->GetIntegerValue(
        {"SELECT EXISTS (SELECT 1 FROM Pracownicy P JOIN plan_urlopow U ON U.GUID_Pracownika IN (P.Zast1GUID, "
         "P.Zast2GUID) WHERE P.GUID = ? AND U.UrlopOd <= ? AND U.UrlopDo >= ?)",
         employeeKey, to, from});
}
