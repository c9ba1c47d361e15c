#include "C_PrintTOB.h"

#include "crm/events/C_Commisions.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "production/construction/C_TOBRules.h"
#include "production/construction/D_TOB.h"

TShellPrintStatement::TShellPrintStatement(const TStatement &statement, const QString &caseGUID)
    : Statement(statement), CaseGUID(caseGUID)
{
    SetupShell(kmList, {}, {});
    Permissions = {};
    DefineColumns();
}

void TShellPrintStatement::DefineColumns()
{
    if (Statement.Table.Grouped)
        FieldDefs() = {Col("Grupa", "Grupa", 30)};
    int indent = Statement.Table.Grouped ? 5 : 0; // of the first column, below its group
    for (const TStatementColumn &column : Statement.Table.Columns) {
        if (column.Kind == TStatementColumn::Blank)
            continue;
        TColumnDef shown =
            Col(column.Field, column.Title, column.Width + 1 + std::exchange(indent, 0)).Format(column.Format());
        FieldDefs()[column.Field] = column.Sum == TStatementColumn::Total ? shown.Sum() : shown;
    }
    if (const QString &counted = Statement.Table.Counted; !counted.isEmpty()) {
        TFieldDefsSummaryOptions &below = FieldDefs()[0].SummaryOptions;
        below.FooterKind = jskCount;
        below.FooterFormat = u'"' + counted + "\"0";
    }
}

TShellPrintTOB::TShellPrintTOB(const TStatement &statement, const QString &caseGUID, const QString &cardGUID)
    : TShellPrintStatement(statement, caseGUID), CardGUID(cardGUID)
{
    DefineStatementFilters();
}

static QString FilterNameOf(TStatementArgument argument)
{
    static const QHash<int, QString> names{{saDrawing, "rysunek_guid"},      {saElement, "element_guid"},
                                           {saDrawings, "rysunek_symbol"},   {saElements, "element_symbol"},
                                           {saAssortment, "AsortymentGUID"}, {saCentre, "areaGUID"},
                                           {saOperation, "operacja"},        {saCondition, "nrwewn"}};
    return names.value(argument);
}

void TShellPrintTOB::DefineStatementFilters()
{
    const auto oneOf = [](TStatementArgument argument, const char *label, const char *key, const char *shown,
                          const TSqlText &rows) {
        return Filter(FilterNameOf(argument), label)
            .Named(FilterNameOf(argument))
            .LookUp(key, shown, rows)
            .Flags({ffEqu})
            .Hidden();
    };
    const TSqlText drawings = OrderObjects(CaseGUID, tobDrawing), elements = OrderObjects(CaseGUID, tobElement);
    const TSqlText operations(
        " FROM zmpo o JOIN erp_area_nodes g ON g.GUID = o.areaGUID WHERE o.idnNG = ? AND o.TobGUID <> '' ORDER BY 2",
        CaseGUID);
    DefineFilters(
        "cdsTOB_Print" + Statement.Id,
        {oneOf(saDrawing, "Rysunek", "GUID", "Symbol;Nazwa", drawings),
         oneOf(saElement, "Element", "GUID", "Symbol;Nazwa", elements),
         oneOf(saDrawings, "Rysunki", "Symbol", "Symbol;Nazwa", drawings).Flags({ffEqu, ffIN}),
         oneOf(saElements, "Elementy", "Symbol", "Symbol;Nazwa", elements).Flags({ffEqu, ffIN}),
         oneOf(saAssortment, "Asortyment", "GUID", "Nazwa", OrderAssortments(CaseGUID)),
         oneOf(saCentre, "Gniazdo", "GUID", "Symbol;Nazwa", "SELECT DISTINCT g.GUID, g.Symbol, g.Nazwa" + operations),
         oneOf(saOperation, "Operacje", "Symbol", "Symbol;Nazwa",
               "SELECT DISTINCT o.towrsymb AS Symbol, o.towrnazwa AS Nazwa" + operations),
         Filter("z.nrwewn", "Nr zlecenia")
             .Named("nrwewn")
             .LookUp("Numer", "Numer;Temat",
                     "SELECT C.nrwewn AS Numer, C.Temat FROM v_crm_sub_orders C WHERE C.deleted = 0 AND " +
                         VisibleInCases() + " ORDER BY 1")
             .Flags({ffEqu, ffIN, ffLike, ffLikeBegin})
             .Hidden(),
         Filter("tob.znacznik_tob", "Wyróżnik dokumentu")
             .Named("znacznik_tob")
             .Type(ftInteger)
             .Flags({ffEqu})
             .LookUp("Id", "Nazwa",
                     "SELECT _varINT(`Value`) AS Id, DisplayValue AS Nazwa FROM slowniki_pierwotne "
                     "WHERE Slownik_GUID = 'PR_ZNACZNIK_TOB' ORDER BY Id")});
    for (const TStatementArgument argument : Statement.Arguments)
        if (const QString name = FilterNameOf(argument); !name.isEmpty())
            GetFilters()->Filters.FindByName(name)->Visible = true;
    GetFilters()->Filters.FindByName("nrwewn")->ValueDown =
        SqlWork->GetValue({"SELECT nrwewn FROM crm_commisions WHERE GUID = ?", CaseGUID});
    GetFilters()->Title = Statement.Caption.trimmed();
    GetFilters()->HideProfileActions = true; // their values are those of one sub-order
}

/// The routines know no "other than": it is refused rather than read as its opposite.
QString TShellPrintTOB::ValueOf(const QString &filter) const
{
    const TFilterItem &item = *GetFilters()->Filters.FindByName(filter);
    if (!item.Narrows())
        return {};
    if (item.Neg)
        throw EError(QString("W tym zestawieniu nie można zanegować warunku „%1”.").arg(item.DisplayLabel));
    if (item.Flag != ffIN)
        return item.ValueDown.toString();
    return u'&' + QVariant(item.ValueArrayIN.Values()).toStringList().join("&,&") + u'&';
}

QVariant TShellPrintTOB::ArgumentFor(TStatementArgument argument) const
{
    switch (argument) {
    case saNone:
        return "";
    case saCard:
        return CardGUID;
    case saCondition: {
        const TSqlText chosen = GetFilters()->GetSQLWhere();
        return QVariant::fromValue(chosen.IsEmpty() ? chosen : chosen + " AND " + VisibleInCases("z"));
    }
    case saAllObjects:
    case saOnlyElements:
    case saOnlySubAssemblies:
        return QString::number(argument - saAllObjects);
    default:
        return ValueOf(FilterNameOf(argument));
    }
}

TSqlText TShellPrintTOB::CallFor(const TStatementTable &table) const
{
    const auto &[third, fourth, fifth] = Statement.Arguments;
    return {Statement.IsOfTechnology() ? "CALL fr_pr_TOP(?, ?, ?, ?, ?, ?)" : "CALL fr_pr_TOB(?, ?, ?, ?, ?, ?)",
            table.Code,
            CaseGUID,
            ArgumentFor(third),
            ArgumentFor(fourth),
            ArgumentFor(fifth),
            fifth == saCondition ? QString() : ValueOf("znacznik_tob")};
}
