#include "C_PrintZest.h"

#include "R_TOBPresentRep.h"
#include "crm/contracts/C_KontraktyZlecenia.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/JClasses.h"
#include "production/closing/C_Lista_Zlecen_Czynnych.h"
#include "production/construction/C_TOBRules.h"
#include "production/construction/D_TOB.h"

namespace {

const QList<TFilterFlag> OneOrSeveral{ffEqu, ffIN}, Days{ffEqu, ffLess, ffGreater, ffBetween};

TFilterItem DayFilter(const char *field, const char *label)
{
    return Filter(field, label).Type(ftDate).Flags(Days, ffBetween);
}

TFilterItem OrderFilter(const char *field, const char *label, const char *kind)
{
    return Filter(field, label)
        .LookUp("NrWewn", "NrWewn;Temat", TShellKontraktyZleceniaChoice::SQLOf(kind))
        .Flags({ffEqu, ffIN, ffLike, ffLikeBegin});
}

TFilterItem KeyFilter(const char *field, const char *label, const char *shown, const TSqlText &rows)
{
    return Filter(field, label).LookUp("GUID", shown, rows).Flags(OneOrSeveral);
}

TFilterItem NumberFilter(const char *field, const char *label)
{
    return Filter(field, label).Type(ftInteger).Flags({ffEqu, ffBetween});
}

/// All that statements of the shop floor can be narrowed by. The names are those in their entries, which are also what
/// the routine calls its columns.
QList<TFilterItem> ZestFilters(const TStatement &statement, const QString &caseGUID)
{
    // Shipments and parcels belong to orders.
    const bool ofOrders = QStringList{"PR_ZEST_Z08", "PR_ZEST_Z11", "PR_ZEST_Z35"}.contains(statement.Id);
    const TSqlText centres = "SELECT GUID, Symbol, Nazwa FROM v_area_nodes WHERE `Type` = 'G' ORDER BY Symbol";
    const TSqlText works = "SELECT 'Karty pracy' AS Rodzaj UNION ALL SELECT 'Akord' UNION ALL SELECT 'PP' UNION ALL "
                           "SELECT 'PZ' UNION ALL SELECT 'PZS' UNION ALL SELECT 'Dniówka' UNION ALL "
                           "SELECT 'Zewnętrzni akord' UNION ALL SELECT 'Zewnętrzni dniówka'";
    const TSqlText states = "SELECT statusID, statusName FROM `status` ORDER BY statusID",
                   cardStates =
                       "SELECT CAST(`Value` AS int) AS statusID, DisplayValue AS statusName FROM slowniki_pierwotne "
                       "WHERE Slownik_GUID = 'PR_STATUS_KRz' ORDER BY 1";
    const auto state = [](const char *field, const TSqlText &rows) {
        return Filter(field, "Status").Type(ftInteger).LookUp("statusID", "statusName", rows).Flags(OneOrSeveral);
    };
    return {OrderFilter("z.nrwewn", "Nr zlecenia", ofOrders ? "Z" : "P"),
            OrderFilter("zlec.nrwewn", "Nr zlecenia", "P"),
            OrderFilter("podzlec.nrwewn", "Nr podzlecenia", "P"),
            OrderFilter("kontrakt.nrwewn", "Nr kontraktu", "K"),
            OrderFilter("nrzlec", "Nr zlecenia", "Z"),
            Filter("pa.nrzlecenia", "Konto zlecenia").Flags({ffEqu, ffLike, ffLikeBegin}),
            Filter("pa.rodzajpracy_str", "Rodzaj pracy").LookUp("Rodzaj", "Rodzaj", works).Flags(OneOrSeveral),
            BeginningWithOwn(KeyFilter("divguid", "Wydział", "Symbol;Nazwa", Departments)),
            BeginningWithOwn(KeyFilter("vd1.GUID_Wydzialu", "Wydział", "Symbol;Nazwa", Departments)),
            KeyFilter("vd2.GUID_Wydzialu", "Do wydziału", "Symbol;Nazwa", Departments),
            BeginningWithOwn(KeyFilter("guid", "Wydział", "Symbol;Nazwa", Departments)),
            KeyFilter("areaGUID", "Gniazdo", "Symbol;Nazwa", centres),
            KeyFilter("kn.areaguid", "Gniazdo", "Symbol;Nazwa", centres),
            KeyFilter("homeworkgroupguid", "Brygada", "Symbol;Nazwa",
                      "SELECT GUID, Symbol, Nazwa FROM erp_workgroups ORDER BY Symbol"),
            KeyFilter("rysunek_guid", "Rysunek", "Symbol;Nazwa", OrderObjects(caseGUID, tobDrawing)),
            KeyFilter("element_guid", "Element", "Symbol;Nazwa", OrderObjects(caseGUID, tobElement)),
            NumberFilter("mc", "Miesiąc"),
            NumberFilter("rok", "Rok"),
            DayFilter("starttime", "Data"),
            DayFilter("ng.starttime", "Data przekazu"),
            DayFilter("DeadLine", "Data wysyłki"),
            DayFilter("endtime", "Data zakończenia"),
            DayFilter("kn.endtime", "Data zakończenia"),
            DayFilter("DATE(kn.datawyst)", "Data wystawienia"),
            DayFilter("rr.datedone", "Data realizacji"),
            DayFilter("data_utworzenia", "Data utworzenia"),
            Filter("nr_kolii", "Nr kolii").Flags({ffEqu, ffLike, ffLikeBegin}),
            Filter("typ", "Rodzaj spedycji")
                .Type(ftInteger)
                .LookUp("Id", "Nazwa", "SELECT 0 AS Id, 'Spedycja' AS Nazwa UNION ALL SELECT 1, 'Depozyt'")
                .Flags({ffEqu}),
            state("c.status", states),
            state("kn.status", cardStates)};
}

} // namespace

TShellZestPrint::TShellZestPrint(const TStatement &statement, const QString &caseGUID)
    : TShellPrintStatement(statement, caseGUID)
{
    DefineFilters("cds_Zest" + statement.Id, {});
    for (const TFilterItem &filter : ZestFilters(statement, caseGUID))
        if (const QString name = filter.GetQualifiedFieldName(); statement.Filters.contains(name))
            GetFilters()->Filters.Define({TFilterItem(filter).Named(name)});
    GetFilters()->Title = QString(statement.Caption).remove(u'_');
}

/// The hours of one sub-order are reckoned quickly, and those of all take a minute.
TSqlText TShellZestPrint::CallFor(const TStatementTable &table) const
{
    TSqlText order("?", CaseGUID);
    for (const char *const name : {"podzlec.nrwewn", "zlec.nrwewn"})
        if (const TFilterItem *const number = GetFilters()->Filters.FindByName(name);
            CaseGUID.isEmpty() && number && number->Narrows() && number->Flag == ffEqu && !number->Neg)
            order = {"(SELECT IF(COUNT(*) = 1, MIN(GUID), '') FROM v_crm_podzlecenia_simple WHERE NrWewn = ?)",
                     number->ValueDown};
    return TSqlText("CALL fr_pr_ZEST(?, ", table.Code) + order + TSqlText(", ?, '', '')", GetFilters()->GetSQLWhere());
}

bool PrintZest(const TStatement &statement, const QString &caseGUID, TPrintKind kind)
{
    TShellZestPrint rows(statement, caseGUID);
    rows.Reopen(true);
    return !rows.Cancelled &&
           RTOBPresentRep->PresentShell(statement.Id, &rows, {}, {}, {}, TPresentMode(PrintKindToReportMode(kind)));
}

TCommand ZestCommand(const TStatement &statement, const TZestOrder &order, TPrintKind kind)
{
    return {QString(statement.Caption).remove(u'_'), {}, Right{statement.Id}, [&statement, order, kind] {
                if (const std::optional<QString> caseGUID = order(statement))
                    PrintZest(statement, *caseGUID, kind);
            }};
}

QList<TCommand> ZestCommands(const TZestOrder &order, TPrintKind kind)
{
    QList<TCommand> commands;
    for (const TStatement &statement : ShopFloorStatementList()) {
        if (statement.Caption.startsWith(u'_'))
            commands += TCommand{};
        commands += ZestCommand(statement, order, kind);
    }
    return commands;
}
