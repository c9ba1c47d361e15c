#include "E_Ustaw_Nawy_w_Rysunkach.h"

#include "framework/data/SqlWork.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "production/construction/C_TOB.h"
#include "production/technology/C_TOP.h"
#include "production/technology/FR_WizardRows.h"

static const TSetting<int> UsualBay("Tesmar", "Nawa_domyslna", 3);

int BayNumber(const QString &name)
{
    bool isNumber = false;
    const int number = QString(name).removeIf([](QChar letter) { return !letter.isDigit(); }).toInt(&isNumber);
    return isNumber ? number : UsualBay();
}

namespace {

class TEUstaw_Nawy_w_Rysunkach : public TEOkCancelDlg
{
public:
    explicit TEUstaw_Nawy_w_Rysunkach(const QString &caseGUID);
    ~TEUstaw_Nawy_w_Rysunkach() override { delete View(); } // before the bays that it offers

private:
    bool CanAccept() override;

    const QString FCaseGUID;
    // Bays of one name tell where they are.
    const std::unique_ptr<TClientDataSet> FBays = SqlWork->OpenClientDataSet(
        "SELECT n.GUID, n.Nazwa, IF(COUNT(*) OVER (PARTITION BY n.Nazwa) = 1, n.Nazwa, CONCAT(n.Nazwa, ' (', "
        "IFNULL(d.Symbol, n.Symbol), ')')) AS Opis FROM v_area_nodes_nawy n LEFT JOIN v_pr_centre g ON g.GUID = n.GUID "
        "LEFT JOIN erp_division_schema d ON d.GUID = g.NawaGUID ORDER BY Opis");
    TFRWizardRows *const FDrawings =
        new TFRWizardRows("EUstaw_Nawy_w_Rysunkach", "GUID",
                          {Col("Symbol", "Symbol", 12), Col("Nazwa", "Nazwa", 30),
                           Col("Masa_Elementow_w_Rysunku", "Masa elementów", 14).Format(MassFormat).Sum(),
                           Col("AreaGUID", "Miejsce/Gniazdo", 22).From(FBays.get(), "GUID", "Opis")});
};

TEUstaw_Nawy_w_Rysunkach::TEUstaw_Nawy_w_Rysunkach(const QString &caseGUID)
    : TEOkCancelDlg("Ustaw nawy w rysunkach"), FCaseGUID(caseGUID)
{
    setObjectName("EUstaw_Nawy_w_Rysunkach");
    FDrawings->Read(
        {"SELECT GUID, Def_Obj, Symbol, Nazwa, AreaGUID, Ilosc_C_Total AS Masa_Elementow_w_Rysunku FROM pr_tob "
         "WHERE Case_GUID = ? AND Def_Obj = 1 ORDER BY Symbol",
         caseGUID});
    SetForm(Form{Control(FDrawings),
                 Lookup("AreaGUID", "&Gniazdo: ", {FBays.get(), "GUID", "Opis"}).Width(30).Enabled([this] {
                     return FDrawings->Rows.HasRecords();
                 })},
            ValuesOf(FDrawings->DS()));
}

bool TEUstaw_Nawy_w_Rysunkach::CanAccept()
{
    FDrawings->Rows.PostIfEditing();
    const TDataSet &drawings = *FDrawings->GetDataSet();
    QList<TSqlText> calls{TSqlText("CALL pr_TOP_WSK_Create_TR(?)", FCaseGUID)};
    for (int row = 0; row < drawings.RecordCount(); ++row) {
        const QString bay = drawings.ValueAt(row, drawings["AreaGUID"]).toString();
        calls += TSqlText("CALL pr_TOP_TransportNaNawy(?, ?, IFNULL(?, ''), ?)", FCaseGUID,
                          drawings.ValueAt(row, drawings["GUID"]), bay,
                          bay.isEmpty() ? -1 : BayNumber(FBays->Lookup("GUID", bay, "Nazwa").toString()));
    }
    SaveTechnology(calls);
    return true;
}

} // namespace

bool ExecuteHallBays(const QString &caseGUID)
{
    return TEUstaw_Nawy_w_Rysunkach(caseGUID).Execute();
}

void DeleteTransport(const QString &caseGUID)
{
    if (DBScreenApp->AskYesNo("Czy usunąć operacje transportu ze wszystkich rysunków zlecenia?\nTe, które są już na "
                              "kartach pracy, pozostaną.",
                              false))
        SaveTechnology({TSqlText("CALL pr_TOP_WSK_Delete_TR(?)", caseGUID)});
}
