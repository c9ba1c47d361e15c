#include "C_Wazenia.h"

#include "framework/data/Columns.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"

TShellWeighing::TShellWeighing()
{
    SetupShell(kmList, "wp", "GUID");
    FieldDefs() = {Col("Nr_rej", "Nr rejestracyjny", 14),  Col("kierowca", "Kierowca", 18),
                   Col("KontrSymbol", "Kontrahent", 14),   Col("TowrSymb", "Symbol", 13),
                   Col("TowrNazwa", "Towar", 26),          Quantity("waga_brutto", "Waga brutto"),
                   Quantity("waga_tara", "Tara"),          Quantity("waga_netto", "Waga netto").Sum(),
                   Col("Last_At", "Ostatnie ważenie", 18), Col("uwagi", "Uwagi", 24)};
}

TSqlText TShellWeighing::GetDefaultSQL()
{
    static const char *const states[]{"wp.State NOT IN ('END', 'CANCEL')",
                                      "wp.State IN ('END', 'CANCEL') AND wp.Last_At > CURRENT_DATE - INTERVAL 6 HOUR",
                                      "wp.State IN ('END', 'CANCEL')"};
    return "SELECT wp.* FROM v_wazenia_po wp WHERE _Sees_Group(wp.ugrpguid) AND " + TSqlText(states[GetOpenParam()]) +
           " ORDER BY wp.IDN DESC";
}

QString ChooseWeighedDocument()
{
    const QStringList which{"Ważenia w toku", "Zakończone od wczorajszego wieczora", "Archiwum ważeń"};
    const int chosen = DBScreenApp->ChooseRadio("Ważenia", which);
    if (chosen < 0)
        return {};
    TShellWeighing weighings;
    weighings.SetOpenParam(chosen, false);
    weighings.Reopen();
    if (!weighings.HasRecords()) {
        DBScreenApp->ShowMessage("Nie ma takich ważeń.");
        return {};
    }
    return EDBChoiceExecute(which[chosen], weighings, {.Size = QSize(1000, 460)}) ? weighings["opngGUID"]->AsString()
                                                                                  : QString();
}
