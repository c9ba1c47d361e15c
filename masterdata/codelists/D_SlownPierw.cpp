#include "D_SlownPierw.h"

#include <QVariantList>

#include "framework/filters/TFilterConteners.h"
#include "masterdata/AccountingYear.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "masterdata/dictionaries/DictionaryColumns.h"
#include "shell/places/SysIds.h"

TModule<TDSlownPierw> DSlownPierw;

static TDictionary Definitions(int sysId, const char *caption, const char *icon, const TSqlText &which)
{
    return {.SysId = sysId,
            .Caption = QString::fromUtf8(caption),
            .Icon = QString::fromLatin1(icon),
            .Select = "SELECT * FROM slowniki_pierwotne_def WHERE Unvisible = 0 AND " + which,
            .Key = "GUID",
            .Order = "Nazwa",
            .Columns = {Col("Nazwa", "Nazwa", 50), Col("Opis", "Opis", 40)}};
}

static TDictionary CategoryColumns()
{
    TDictionary columns = Definitions(siKatColsName, "Kategorie kolumnowe", "object-columns",
                                      "IsCatCol = 1 AND Typ IN (0, 1, 4, 5, 6, 7, 8)");
    TFieldDefsItem number = Col("ColNr", "Kolumna", 10);
    number.OnGetText = [](TField *field, QString &text, bool) { text = QString::number(field->AsInteger() + 1); };
    TFieldDefsItem records = Col("Typ", "Czego dotyczy", 26);
    records.Alignment = taLeftJustify;
    records.EditorOptions = {
        ekChoice,
        {"Kontrahenci", "Towary", "Plan kont", "Dokumenty", "Zapisy księgowe", "Zamówienia", "Osoby"},
        {"0", "1", "4", "5", "6", "7", "8"}};
    columns.Order = "Typ;ColNr";
    columns.Columns = {records, number, Col("Nazwa", "Nazwa kategorii", 40), Col("Opis", "Opis", 40)};
    return columns;
}

TDSlownPierw::TDSlownPierw()
    : Slowniki(Definitions(siSlownikiPierw, "Słowniki ogólne (pierwotne)", "view-list-text", "IsCatCol = 0")),
      Params(Definitions(siSlownikiPierwParams, "Parametry dla asortymentów", "view-list-details",
                         "Kategorie LIKE '%ASORTYMENT%'")),
      KatColsName(CategoryColumns())
{
    Slowniki.RightName = Params.RightName = ESlownikiDef.DefinitionRight = "Definicja_SlowPierw_modyfi";
    EKatColsName.DefinitionRight = "Definicja_KatCol_modyfi";
    EKatColsName.RightName = "KatCol_Edycja";
    ESlownikiDef.LogId = siSlownikiPierwDef;
    ESlownikiDef.WriteChangeLog = true;
    CatCol.SetupShell(&cdsCatCol);
    CatCol.DefaultSQL = TSqlText("SELECT typ, colnr, klucz, valuex, descr, nieaktywna FROM katcols WHERE rok IN (0, ?)",
                                 AccountingYear());
}

QString TDSlownPierw::GetCatColName(int type, int column)
{
    KatColsName.OpenIfClosed();
    return KatColsName.GetDataSet()->Lookup("Typ;ColNr", QVariantList{type, column}, "Nazwa").toString();
}

TLookupList TDSlownPierw::CatColValues(int type, int column)
{
    CatCol.OpenIfClosed();
    TClientDataSetBrowseShell *&values = FColumns[{type, column}];
    if (!values) {
        auto *const rows = new TClientDataSet(this);
        rows->SetFilter(TSqlText("typ = ? AND colnr = ? AND nieaktywna = 0", type, column + 1).ToString());
        rows->SetFiltered(true);
        rows->SetIndexFieldNames("valuex");
        values = new TClientDataSetBrowseShell(this);
        values->SetupShell(rows);
        values->SetCloneSource(&CatCol);
    }
    return {values->GetDataSet(), "klucz", "valuex;descr"};
}

void TDSlownPierw::ApplyCatColCaptions(TFilterConteners &filters, int type, int firstFilter)
{
    constexpr int columnsOfRecords = 5;
    for (int column = 0; column < columnsOfRecords; ++column) {
        TFilterItem *const filter = filters.Filters.FindByField(QString("katcol%1").arg(firstFilter + column));
        if (!filter)
            continue;
        filter->DisplayLabel = GetCatColName(type, column);
        filter->Visible = !filter->DisplayLabel.isEmpty();
        filter->Active = filter->Active && filter->Visible;
    }
}

void TDSlownPierw::NotifyChanged()
{
    if (KatColsName.IsActive())
        KatColsName.CloseReopenKeepPosition();
    if (CatCol.IsActive())
        CatCol.CloseReopenKeepPosition();
    DSlowniki->Refresh();
    TPlaces::Broadcast(CATCOLCHANGED);
}
