#include "E_AreaNodesExt.h"

#include "D_Area_Nodes.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "masterdata/AccountingYear.h"
#include "shell/places/SysIds.h"

TEAreaNodesExt::TEAreaNodesExt() : TEData("EAreaNodesExt")
{
    SetSysId(siAreaNodesExt);
    resize(fontMetrics().averageCharWidth() * 190, fontMetrics().height() * 30);
    EnablePresent(vptDelete);
    AddAction({.Caption = "Przepisz premię z m-sca na m-sc",
               .Execute = [this] { CopyMonth(); },
               .Icon = "edit-copy",
               .Enabled = [this] { return CanModify() && !DataSet()->IsEmpty(); }});
}

void TEAreaNodesExt::Describe(TEditorPages &pages)
{
    pages.Page("  &1 Dane ogólne  ", Grid(DS()).Lines(16));
}

/// A row without its place would be nobody's: only "Nowa pozycja" asks for that.
void TEAreaNodesExt::AfterFormShow()
{
    TEData::AfterFormShow();
    TDBGridMT &months = *Tables().first()->GL();
    months.DisableDownKeyAppend = true;
    months.SetFrozenCols(2);
}

void TEAreaNodesExt::BindShell()
{
    TShellErp_Area_NodesExt &bonuses = DArea_Nodes->Erp_Area_NodesExt;
    if (!bonuses.HasRecords() && CanModify()) {
        DBScreenApp->ShowWarning("Uwaga brak danych dla wybranego roku!\n"
                                 "W nastąpnym kroku nastąpi uzupełnienie danych");
        bonuses.AddAllPlaces();
    }
    TEData::BindShell();
}

/// What is done on the server at once does not mix with changes that wait to be saved.
bool TEAreaNodesExt::IsSaved() const
{
    if (!HasChanges())
        return true;
    DBScreenApp->ShowWarning("Przed dodaniem nowej lokalizacji zapisz zmiany w bazie!");
    return false;
}

void TEAreaNodesExt::DoNew()
{
    if (!IsSaved())
        return;
    const auto missing = SqlWork->OpenClientDataSet(
        TSqlText("SELECT e.Symbol, e.Nazwa, e.GUID FROM erp_area_nodes e "
                 "LEFT JOIN erp_area_nodes_ext ee ON e.GUID = ee.areaGUID AND ee.rok = ? "
                 "WHERE ee.areaGUID IS NULL AND e.KontrGUID = '' AND e.deleted = 0 ORDER BY e.Symbol",
                 AccountingYear()));
    if (missing->IsEmpty())
        return DBScreenApp->ShowInfo("Wszystkie lokalizacje na ten rok są podpięte.");
    missing->FieldByName("GUID")->SetVisible(false);
    if (EDBChoiceExecuteDataSet("Wybierz brakującą lokalizację", *missing))
        DArea_Nodes->Erp_Area_NodesExt.AddPlace(missing->FieldByName("GUID")->Value());
}

void TEAreaNodesExt::DoDelete()
{
    TShellErp_Area_NodesExt &bonuses = DArea_Nodes->Erp_Area_NodesExt;
    if (IsSaved())
        for (const QVariant &place : Tables().first()->AskAboutChosen(
                 "Czy na pewno chcesz usunąć rekord?\nRekord zosatanie usunięty z serwera!", {}, true))
            if (bonuses.LocateKey(place))
                bonuses.RemoveCurrent();
}

void TEAreaNodesExt::CopyMonth()
{
    static const QStringList months{"stycznia", "lutego",   "marca",    "kwietnia",     "maja",      "czerwca",
                                    "lipca",    "sierpnia", "września", "października", "listopada", "grudnia"};
    int from = QDate::currentDate().month(), to = from;
    if (IsSaved() && DBScreenApp->EditMonth(from, "Z miesiąca") && DBScreenApp->EditMonth(to, "Na miesiąc") &&
        DBScreenApp->AskYesNo(QString("Czy jesteś pewien że chesz zastąić procent premii z msc. %1 na msc. %2 ?")
                                  .arg(months[from - 1], months[to - 1])))
        DArea_Nodes->Erp_Area_NodesExt.CopyMonth(from, to);
}
