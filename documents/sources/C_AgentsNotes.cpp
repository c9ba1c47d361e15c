#include "C_AgentsNotes.h"

#include "C_InvoiceSource.h"
#include "documents/register/C_Operacje.h"
#include "framework/data/Columns.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "masterdata/kinds/C_DocKinds.h"

bool SettleAgentsNotes()
{
    TFlatCDSShell agents("SELECT K.GUID, K.Symbol, K.nazwa "
                         "FROM kontrah K "
                         "WHERE K.akwizytor > 0 AND K.deleted = 0 AND _Sees_Group(K.ugrpGUID) ORDER BY K.Symbol");
    agents.FieldDefs() = {Col("Symbol", "Symbol", 16), Col("nazwa", "Nazwa", 44)};
    agents.Reopen();
    QDate since = QDate::currentDate().addDays(1 - QDate::currentDate().day());
    if (!agents.HasRecords()) {
        DBScreenApp->ShowMessage("Żaden kontrahent nie jest akwizytorem.");
        return false;
    }
    if (!EDBChoiceExecute("Wybierz akwizytora...", agents, {.Size = QSize(640, 420)}) ||
        !DBScreenApp->EditDate("Dla WZ-tek od dnia...", since))
        return false;
    TFlatCDSShell notes(
        TSqlText("SELECT O.GUID, 0 AS Checked, O.nrdokmag, O.datawplywu, O.kontrsymbol, O.netto, O.brutto, O.opis "
                 "FROM opng O "
                 "WHERE O.rodzaj = ? AND O.deleted = 0 AND O.Tymczasowa = 0 "
                 "AND O.AkwizytorGUID = ? AND O.datawplywu >= ? AND ",
                 int(dkWZ), agents.KeyValue(), since) +
        WaitsForInvoice + " AND " + VisibleDocuments("O") + " ORDER BY O.kontrsymbol, O.datawplywu, O.idn");
    notes.CheckFieldName = "Checked";
    notes.FieldDefs() = {Col("nrdokmag", "Numer", 16),         Col("datawplywu", "Data"),
                         Col("kontrsymbol", "Kontrahent", 14), Money("netto", "Netto").Sum(),
                         Money("brutto", "Brutto").Sum(),      Col("opis", "Opis", 28)};
    notes.Reopen();
    if (!notes.HasRecords()) {
        DBScreenApp->ShowMessage("Od tego dnia akwizytor nie ma WZ bez faktury.");
        return false;
    }
    if (!EDBChoiceExecuteChecked("WZ akwizytora bez faktury", notes, {.Size = QSize(900, 460), .NeedsTick = true}))
        return false;
    QStringList ticked;
    for (const int row : notes.CheckedRows())
        ticked += notes.GetDataSet()->ValueAt(row, notes["GUID"]).toString();
    return InvoiceWarehouseDocuments(ticked);
}
