#include "C_Area_Nodes.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "masterdata/AccountingYear.h"

static TSqlText Tool(const char *action, const QVariant &place = QString(), const QVariant &year = QString())
{
    return TSqlText("CALL erp_area_nodes_ext_tools(?, ?, ?, '', '', '')", QString::fromLatin1(action), place, year);
}

/// Rows go back whole, so only those with another value do.
static void MarkChanged(TField *month)
{
    if (month->Value() != month->OldValue())
        month->DataSet()->FieldByName("modified")->SetValue(1);
}

TShellErp_Area_NodesExt::TShellErp_Area_NodesExt()
{
    SetupShell(kmList, {}, "areaGUID");
    Permissions |= spDelete;
    FieldDefs() = {
        Col("Symbol", "Symbol", 12).ReadOnly(),
        Col("Nazwa", "Nazwa", 28).ReadOnly(),
    };
    const QStringList months{"Styczeń", "Luty",     "Marzec",   "Kwiecień",    "Maj",      "Czerwiec",
                             "Lipiec",  "Sierpień", "Wrzesień", "Październik", "Listopad", "Grudzień"};
    for (int month = 1; month <= 12; ++month) {
        *FieldDefs().Add() =
            Col(QString("msc_proc%1").arg(month), months[month - 1], 10).Format("##0.00##").OnChange(MarkChanged);
    }
    DefaultSQL = "SELECT * FROM erp_area_nodes_extRtoC ORDER BY Symbol";
}

TSqlText TShellErp_Area_NodesExt::GetPreOpenSQL()
{
    return Tool("area_nodes_ext.select", QString(), AccountingYear());
}

void TShellErp_Area_NodesExt::ApplyRecord()
{
    TDBAppShellModify::ApplyRecord();
    SqlWork->ExecSQL(Tool("area_nodes_ext.update"));
}

void TShellErp_Area_NodesExt::AddPlace(const QVariant &place)
{
    SqlWork->ExecSQL(Tool("area_nodes_ext.add", place, AccountingYear()));
    Reopen();
    LocateKey(place);
}

void TShellErp_Area_NodesExt::AddAllPlaces()
{
    SqlWork->ExecSQL(Tool("area_nodes_ext.add", QString(), AccountingYear()));
    Reopen();
}

void TShellErp_Area_NodesExt::RemoveCurrent()
{
    SqlWork->ExecSQL(Tool("area_nodes_ext.delete", KeyValue(), AccountingYear()));
    Reopen();
}

void TShellErp_Area_NodesExt::CopyMonth(int from, int to)
{
    SqlWork->ExecSQL(TSqlText("UPDATE erp_area_nodes_ext d JOIN erp_area_nodes_ext s ON s.areaGUID = d.areaGUID "
                              "AND s.rok = d.rok SET d.proc_premii = s.proc_premii "
                              "WHERE d.rok = ? AND s.miesiac = ? AND d.miesiac = ?",
                              AccountingYear(), from, to));
    Reopen();
}
