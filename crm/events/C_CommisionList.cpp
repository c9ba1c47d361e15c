#include "C_CommisionList.h"

#include "C_WorkCosts.h"
#include "crm/links/C_UserLinks.h"
#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/registers/C_FirstKeys.h"
#include "masterdata/registers/C_Register.h"
#include "platform/data/EachRow.h"
#include "platform/data/TSqlClauses.h"

/// An aggregate over the links by which the user sees the event; they go by "v".
static TSqlText OfOwnLinks(const char *aggregate)
{
    return "(SELECT " + TSqlText(aggregate) +
           TSqlText(" FROM v_crm_visible v WHERE v.commisionGUID = C.GUID AND v.osobaGUID = ?)", User->GetUserGUID());
}

/// On which they are linked to the user.
static std::optional<int> LevelOfRole(int role)
{
    switch (role) {
    case TCommisionView::Performer:
        return plPerformer;
    case TCommisionView::Responsible:
        return plResponsible;
    default:
        return {};
    }
}

/// What an event has together with all below it. Of events that are added up only the topmost count: they include the
/// others.
static TColumnDef WithAllBelow(TColumnDef column)
{
    column.Item.SummaryOptions.AggExpression = QString("Sum(%1 * Najwyzszy)").arg(column.Item.FieldName);
    return column;
}

static TFieldDefsCollection CommisionColumns()
{
    const char *const moment = "ddd d-mm-yyyy, hh:nn", *const hours = "TH#d#w##pd##pw\"(brak)\"";
    return {Col("idn", "Id", 7),
            Col("nrwewn", "Nr wewn.", 14),
            Col("Data", "Data").Format("ddd yyyy-mm-dd"),
            Col("RodzajNazwa", "Nazwa zdarzenia", 20),
            Col("Temat", "Temat", 40),
            Col("NameStatus", "Stan", 14),
            Col("PriorytetLK", "Priorytet", 14),
            Col("KontrahSymbol", "Symbol kontrah.", 12).Hidden(),
            Col("KontrahNazwa", "Kontrahent", 24),
            Col("NazwiskoImie", "Zgłosił", 20),
            Col("OsobyOdpowiedzialne", "Osoby odpowiedzialne", 20),
            Col("OsobyWykonawcy", "Wykonawcy zadania", 20),
            Col("kreator", "Kreator", 20).Hidden(),
            Col("StartTime", "Rozpoczęcie ...").Format(moment),
            Col("EndTime", "Zakończenie").Format(moment).Hidden(),
            Col("DeadLine", "Ostateczny termin").Format(moment),
            Col("Work_StartTime", "Fakt. rozpoczęcie").Hidden(),
            Col("Work_EndTime", "Fakt. zakończenie").Hidden(),
            Col("Duration", "Szac. czas zdarz.").Format(hours).Sum().Hidden(),
            WithAllBelow(Col("Agg_Duration", "Szac.czas całk.").Format(hours)),
            Col("Work_Duration", "Fakt. czas").Format(hours).Sum().Hidden(),
            WithAllBelow(Col("Duration_ToDo", "Pozostało").Format("###,##0.00\"h\"").Hidden()),
            Col("work_time_def", "Szacunkowy czas zadania").Format(hours).Hidden(),
            Col("work_time_total", "Całkowity czas zadania").Format(hours).Hidden(),
            Col("Progress", "Postęp").Format(ProgressFormat).Hidden(),
            Col("Agg_Progress", "Postęp całk.").Format(ProgressFormat),
            Money("Kwota", "Kwota").Format(CostFormat).Hidden(),
            Money("Koszt", "Koszt").Needs(CostRights).Format(CostFormat).Hidden(),
            Money("koszt_wlasny", "Koszt własny").Needs(CostRights).Format(CostFormat).Sum().Hidden(),
            WithAllBelow(Money("koszt_calkowity", "Koszt całkowity").Needs(CostRights).Format(CostFormat).Hidden()),
            WithAllBelow(
                Money("koszt_calkowity_progress", "Koszt całk.wyk.").Needs(CostRights).Format(CostFormat).Hidden()),
            Unseen("sprzedaz"),
            Unseen("Nadrzedne").Optional(),
            Unseen("Najwyzszy").Calculated(ftInteger),
            WithAllBelow(Money("sprzedaz_calkowita", "Sprzedaż").Needs(TurnoverRights).Format(CostFormat).Hidden()),
            WithAllBelow(Money("kwota_zysk", "Kwota zysku").Needs(ProfitRights).Format(ProfitFormat).Hidden()),
            Col("IleDoc", "Dok.").Format("0;-0;\"\""),
            Col("TypZgloszenia", "Typ zgłoszenia", 16).Hidden(),
            Col("NameSource", "Forma zgł.", 12).Hidden(),
            Col("keywords", "Słowa kluczowe", 20).Hidden(),
            Unseen("ParentGUID"),
            Col("NrNadrzednego", "Podlega pod...", 14).Hidden().Optional(),
            Col("sackGUID", "Przepisz do ID").Format("0;-0;\"\"").Hidden(),
            Col("CzyMoje", "Czy moje?").OneOf({"Nie", "Tak"}, {"0", "2"}).Hidden().Optional(),
            Col("Poziom", "Poziom").Hidden().Optional().OnGetText([](TField *level, QString &text, bool) {
                text = PersonLevelCode(level->AsInteger());
            }),
            Col("ost_zmiana", "Ostatnia zmiana").Format(moment).Hidden(),
            Col("ost_komentarz", "Ostatni komentarz", 40).Hidden().Optional()};
}

/// The filter offers clients from the recycle bin only if they have events.
TFilterItem ClientFilter(const QString &alias)
{
    const TSqlText contractors = "SELECT K.GUID, K.nazwa, K.Symbol FROM kontrah K WHERE (K.deleted = 0 OR K.GUID IN "
                                 "(SELECT kontrGUID FROM v_crm_named_clients)) AND " +
                                 VisibleContractors() + " ORDER BY K.Symbol";
    return Among(
        Filter(alias + ".kontrGUID", "Kontrahent").Flags({ffEqu, ffIN}).LookUp("GUID", "nazwa;Symbol", contractors),
        "v_crm_clients " + TSqlText::Name(alias) + " WHERE commisionGUID = C.GUID");
}

TSqlText IsForContractor(const QString &contractor)
{
    // The few that name him are found first: otherwise every event would be asked whom it is for.
    return {"C.GUID IN (SELECT commisionGUID FROM v_crm_named_clients WHERE kontrGUID = ?) "
            "AND C.GUID IN (SELECT commisionGUID FROM v_crm_clients WHERE kontrGUID = ?)",
            contractor, contractor};
}

TShlComsPersist::TShlComsPersist(const TKindSet &kinds, TKindKey defaultKind)
    : TShlComsPersist_(kmList, defaultKind), TColumnsOnDemand(static_cast<TClientDataSetBrowseShell &>(*this)),
      FKinds(kinds)
{
    DeletedFieldName = "Deleted";
    TimeFieldName = "alocaltime";
    FieldDefs() = CommisionColumns();
    for (const char *const name :
         {"RodzajNazwa", "NameStatus", "PriorytetLK", "KontrahSymbol", "KontrahNazwa", "NazwiskoImie",
          "OsobyOdpowiedzialne", "OsobyWykonawcy", "kreator", "IleDoc", "TypZgloszenia", "NameSource", "ost_zmiana"})
        ReadOnDemand(name, TSqlText::Name(QString("E.%1").arg(name)));
    ReadOnDemand("NrNadrzednego", "(SELECT IFNULL(NULLIF(N.nrwewn, ''), N.idn) FROM crm_commisions N "
                                  "WHERE N.GUID = C.ParentGUID)");
    for (const char *const name : {"CzyMoje", "Poziom", "ost_komentarz"})
        ReadOnDemand(name, "NULL"); // GetDefaultSQL says it of the user
    if (kinds.empty() || std::any_of(kinds.begin(), kinds.end(), IsPersonalCostKind))
        for (const auto &[column, rights] : WorkCostColumns)
            FieldDefs().Protect({column}, rights);
}

/// By the bare number the server would read through all events from the last one back, which is good for the first few.
static const TSqlText NewestFirst = "C.idn + 0 DESC";

TSqlText TShlComsPersist::GetDefaultSQL()
{
    if (!DefaultSQL.IsEmpty())
        return DefaultSQL;
    SetRareExpression("Poziom", OfOwnLinks("MIN(v.poziom)"));
    SetRareExpression("CzyMoje", OfOwnLinks("IF(MAX(v.poziom = 2), '2', '0')"));
    SetRareExpression("ost_komentarz",
                      {"(SELECT LEFT(jest, 250) FROM crm_log WHERE commissionguid = C.GUID AND jest <> '' "
                       "AND zmiana_dotyczy IN ('ADD_COMMENT', 'TIME_SHEET') AND (log_private = 0 OR osobaguid = ?) "
                       "ORDER BY modify_date DESC LIMIT 1)",
                       User->GetUserGUID()});
    return TSqlText("SELECT 0 AS Checked, C.*, (SELECT IFNULL(MIN(stan), 1) FROM crm_usr_links "
                    "WHERE commisionGUID = C.GUID AND osoba = ?) AS Odczytany, "
                    "IF(C.ParentGUID = '', '', crm_GetLine(C.ParentGUID)) AS Nadrzedne",
                    User->GetUserGUID()) +
           RareColumnsSQL() + " FROM crm_commisions C JOIN v_crm_events E ON E.GUID = C.GUID WHERE " +
           VisibleCommisions("C", LevelOfRole(TCommisionView::Of(GetOpenParam()).Role)) + " ORDER BY " + NewestFirst;
}

TSqlText TShlComsPersist::PrepareBaseSQL()
{
    const TCommisionView view = TCommisionView::Of(GetOpenParam());
    TSqlText sql = TShlComsPersist_::PrepareBaseSQL();
    sql = AddSQLWhere(sql, IntSetToSQLIn(0, CommisionKindCount - 1, FKinds, "C.Rodzaj"));
    sql = AddSQLWhere(sql, StatusCondition(view.StatusView));
    sql = AddSQLWhere(sql, view.TypeCondition());
    if (!KontrGUID.isEmpty())
        sql = AddSQLWhere(sql, IsForContractor(KontrGUID));
    return sql;
}

/// Finding events costs little. What their columns gather from other tables does.
TSqlText TShlComsPersist::GetFirstKeysSQL(const QString &order)
{
    if (order.isEmpty() && TSqlClauses(GetSQL()).Body(scOrderBy).Text().trimmed() != NewestFirst.Text())
        return {};
    return KeysInOrder(GetSQL(), "C", order.isEmpty() ? "idn DESC" : order,
                       {"idn", "nrwewn", "Data", "Temat", "StartTime", "EndTime", "DeadLine"});
}

void TShlComsPersist::RecordsChanged(int place, const QVariantList &keys)
{
    if (place == AnyCommisionPlace)
        RefreshRowsByKeys(keys);
    else
        TShlComsPersist_::RecordsChanged(place, keys);
}

void TShlComsPersist::CalcFieldsHook()
{
    TShlComsPersist_::CalcFieldsHook();
    TDataSet &rows = *GetDataSet();
    const TField *const above = rows.FindField("Nadrzedne");
    if (!above || !rows.FindField("Najwyzszy"))
        return;
    const QStringList parents = above->AsString().split(u',', Qt::SkipEmptyParts);
    rows.SetFieldValues("Najwyzszy", int(std::ranges::none_of(parents, [&rows](const QString &parent) {
                            return rows.CountsAlong("GUID", parent);
                        })));
}

void TShlComsPersist::SetRead(bool read)
{
    const TField *const mark = FindField("Odczytany");
    if (!HasRecords() || !mark || (mark->AsInteger() != 0) == read)
        return;
    SetReadState(GetKeyValue(), read);
    GetDataSet()->MarkRow("Odczytany", int(read));
}

bool TShlComsPersist::CanSetRead(bool read) const
{
    return HasRecords() && (FieldByName("Odczytany")->AsBoolean() != read || !MarkedRows().isEmpty());
}

QVariantList TShlComsPersist::SetChosenRead(bool read)
{
    const QVariantList events = ChosenKeys();
    SavePosition();
    const auto restore = qScopeGuard([this] { RestorePosition(); });
    for (const QVariant &event : events) {
        GotoRow(*GetDataSet(), KeyFieldName, event);
        SetRead(read);
    }
    return events;
}

bool TShlComsPersist::SetDeletedFlag(const QVariant &key, bool deleted)
{
    const QVariant event = key.isValid() ? key : KeyValue();
    return event.isValid() && CanMarkDeleted(event, deleted) && SetCommisionDeleted(event.toString(), deleted);
}
