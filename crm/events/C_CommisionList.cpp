#include "C_CommisionList.h"

#include "crm/links/C_UserLinks.h"
#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"

namespace {

/// What an expression gives for the links of the event on one level, with commas. The link goes by "l", its person by
/// "o" and its contractor by "k".
TSqlText OfLinks(int level, const char *expression)
{
    return "(SELECT LEFT(GROUP_CONCAT(DISTINCT NULLIF(" + TSqlText(expression) +
           ", '') SEPARATOR ', '), 250) FROM crm_usr_links l LEFT JOIN osoby o ON o.GUID = l.osoba "
           "LEFT JOIN kontrah k ON k.GUID = IF(l.KontrGUID = '', o.kontrGUID, l.KontrGUID) " +
           TSqlText("WHERE l.commisionGUID = C.GUID AND l.poziom = ?)", level);
}

/// The same for the links by which the user sees it, which go by "v".
TSqlText OfOwnLinks(const char *aggregate)
{
    return "(SELECT " + TSqlText(aggregate) +
           TSqlText(" FROM v_crm_visible v WHERE v.commisionGUID = C.GUID AND v.osobaGUID = ?)", User->GetUserGUID());
}

/// The same for the order document of an offer, "z", and the goods on it, "t".
TSqlText OfOfferedGoods(const char *expression)
{
    return "IF(z.GUID IS NULL, NULL, (SELECT LEFT(GROUP_CONCAT(DISTINCT NULLIF(" + TSqlText(expression) +
           ", '') SEPARATOR ', '), 250) FROM zmpo p JOIN TowrNg t ON t.GUID = p.idntowr WHERE p.idnNG = z.GUID))";
}

QList<std::pair<const char *, TSqlText>> ComputedEventColumns()
{
    const char *const name = "TRIM(CONCAT(o.Nazwisko, ' ', o.Imiona))";
    return {
        {"wnioski", "C.conclusion"},
        {"Duration_Left", "C.Duration_ToDo"},
        {"RodzajNazwa", "(SELECT Nazwa FROM crm_rodzaje WHERE Rodzaj = C.Rodzaj AND PodRodzaj = C.PodRodzaj)"},
        {"NameStatus", "(SELECT statusName FROM `status` WHERE statusID = C.Status)"},
        {"PriorytetLK", "(SELECT sevName FROM severity WHERE sevID = C.Priorytet)"},
        {"TypZgloszenia", "(SELECT typeName FROM `type` WHERE typeID = C.typ)"},
        {"NameSource", "(SELECT foundInName FROM foundIn WHERE foundInID = C.source)"},
        {"IleDoc", "(SELECT COUNT(*) FROM dokumenty WHERE Tabela = 'crm_commisions' AND Klucz = C.GUID)"},

        {"Poziom", OfOwnLinks("MIN(v.poziom)")},
        {"CzyOdpowiadam", OfOwnLinks("IF(MAX(v.poziom = 1), '1', '0')")},
        {"CzyMoje", OfOwnLinks("IF(MAX(v.poziom = 2), '2', '0')")},
        {"Odczytany", OfOwnLinks("MIN(IF(v.osoba = v.osobaGUID, v.stan, 1))")},

        {"kreator", OfLinks(plCreator, name)},
        {"OsobyOdpowiedzialne", OfLinks(plResponsible, name)},
        {"DzialyOdpowiedzialne", OfLinks(plResponsible, "o.nazwa_dzialu")},
        {"OsobyWykonawcy", OfLinks(plPerformer, name)},
        {"DzialyWykonawcy", OfLinks(plPerformer, "o.nazwa_dzialu")},
        {"NazwiskoImie", OfLinks(plClient, name)},
        {"DzialyPostulujace", OfLinks(plClient, "o.nazwa_dzialu")},
        {"osoba", "SUBSTRING_INDEX(" + OfLinks(plClient, "l.osoba") + ", ',', 1)"},
        {"KontrGUID", "SUBSTRING_INDEX(" + OfLinks(plClient, "k.GUID") + ", ',', 1)"},
        {"KontrahSymbol", OfLinks(plClient, "k.Symbol")},
        {"KontrahNazwa", OfLinks(plClient, "k.nazwa")},
        {"wojewodztwo", OfLinks(plClient, "(SELECT nazwa FROM wojewodztwa WHERE idn = k.wojewodztwo)")},
        {"branze_hontrah",
         OfLinks(plClient,
                 "(SELECT GROUP_CONCAT(treenode SEPARATOR ', ') FROM kontrah_branze WHERE kontrGUID = k.GUID)")},

        {"wartnettowal", "IFNULL(z.NettoWal, 0)"},
        {"walutastr", "IFNULL((SELECT symbol FROM waluty WHERE idn = z.waluta), '.')"},
        {"klasa_rabat", OfOfferedGoods("(SELECT nazwa FROM klasyrabatowe WHERE idn = t.klasarabatowa)")},

        {"ost_zmiana", "(SELECT MAX(modify_date) FROM crm_log WHERE commissionguid = C.GUID)"},
        {"ost_komentarz",
         {"(SELECT LEFT(jest, 250) FROM crm_log WHERE commissionguid = C.GUID AND jest <> '' AND zmiana_dotyczy IN "
          "('ADD_COMMENT', 'TIME_SHEET') AND (log_private = 0 OR osobaguid = ?) ORDER BY modify_date DESC LIMIT 1)",
          User->GetUserGUID()}},
    };
}

} // namespace

TShlComsPersist::TShlComsPersist(const TKindSet &kinds, TKindKey defaultKind)
    : TShlComsPersist_(kmList, defaultKind), FKinds(kinds)
{
    DeletedFieldName = "Deleted";
    TimeFieldName = "alocaltime";
    const char *const moment = "ddd d-mm-yyyy, hh:nn", *const hours = "TH#d#w##pd##pw\"(brak)\"";
    FieldDefs() = {Col("idn", "Id", 7),
                   Col("nrwewn", "Nr wewn.", 14),
                   Col("Data", "Data").Format("ddd yyyy-mm-dd"),
                   Col("RodzajNazwa", "Nazwa zdarzenia", 20),
                   Col("Temat", "Temat", 40),
                   Col("NameStatus", "Stan", 14),
                   Col("PriorytetLK", "Priorytet", 10),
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
                   Col("Agg_Duration", "Szac.czas całk.").Format(hours).Sum(),
                   Col("Work_Duration", "Fakt. czas").Format(hours).Sum().Hidden(),
                   Col("Duration_ToDo", "Pozostało").Format("###,##0.00\"h\"").Sum().Hidden(),
                   Col("work_time_def", "Szacunkowy czas zadania").Format(hours).Hidden(),
                   Col("work_time_total", "Całkowity czas zadania").Format(hours).Hidden(),
                   Col("Progress", "Postęp").Format(ProgressFormat).Hidden(),
                   Col("Agg_Progress", "Postęp całk.").Format(ProgressFormat),
                   Money("Kwota", "Kwota").Format(CostFormat).Hidden(),
                   Money("Koszt", "Koszt").Format(CostFormat).Hidden(),
                   Money("koszt_wlasny", "Koszt własny").Format(CostFormat).Sum().Hidden(),
                   Money("koszt_calkowity", "Koszt całkowity").Format(CostFormat).Sum().Hidden(),
                   Money("koszt_calkowity_progress", "Koszt całk.wyk.").Format(CostFormat).Sum().Hidden(),
                   Money("kwota_zysk", "Kwota zysku").Format(ProfitFormat).Sum().Hidden(),
                   Col("IleDoc", "Dok.").Format("0;-0;\"\""),
                   Col("TypZgloszenia", "Typ zgłoszenia", 16).Hidden(),
                   Col("NameSource", "Forma zgł.", 12).Hidden(),
                   Col("keywords", "Słowa kluczowe", 20).Hidden(),
                   Col("CzyMoje", "Czy moje?").OneOf({"Nie", "Tak"}, {"0", "2"}).Hidden(),
                   Col("Poziom", "Poziom").Hidden().OnGetText([](TField *level, QString &text, bool) {
                       text = PersonLevelCode(level->AsInteger());
                   }),
                   Col("ost_zmiana", "Ostatnia zmiana").Format(moment).Hidden(),
                   Col("ost_komentarz", "Ostatni komentarz", 40).Hidden()};
}

TSqlText TShlComsPersist::GetDefaultSQL()
{
    if (!DefaultSQL.IsEmpty())
        return DefaultSQL;
    TSqlText sql = "SELECT 0 AS Checked, C.*";
    for (const auto &[name, expression] : ComputedEventColumns())
        sql += ", " + expression + " AS " + name;
    return sql + ExtraColumns() +
           TSqlText(
               " FROM crm_commisions C LEFT JOIN zmng z ON z.GUID = C.GUID AND C.Rodzaj = ? AND C.PodRodzaj = ? WHERE ",
               OfferKind.Kind, OfferKind.SubKind) +
           VisibleCommisions();
}

TSqlText TShlComsPersist::PrepareBaseSQL()
{
    const TCommisionView view = TCommisionView::Of(GetOpenParam());
    TSqlText sql = TShlComsPersist_::PrepareBaseSQL();
    sql = AddSQLWhere(sql, IntSetToSQLIn(0, CommisionKindCount - 1, FKinds, "C.Rodzaj"));
    sql = AddSQLWhere(sql, StatusCondition(view.StatusView));
    if (view.ViewType == TCommisionView::Kancelaria || view.ViewType == TCommisionView::Reklamacja)
        sql = AddSQLWhere(sql, {"C.view_type = ?", view.ViewType});
    if (view.Role == TCommisionView::Performer)
        sql = AddSQLWhere(sql, OfOwnLinks("MAX(v.poziom = 2)"));
    if (view.Role == TCommisionView::Responsible)
        sql = AddSQLWhere(sql, OfOwnLinks("MAX(v.poziom = 1)"));
    if (!KontrGUID.isEmpty())
        sql =
            AddSQLWhere(sql, {"C.GUID IN (SELECT commisionGUID FROM crm_usr_links WHERE poziom = ? AND KontrGUID = ?)",
                              int(plClient), KontrGUID});
    return sql;
}

void TShlComsPersist::RecordsChanged(int place, const QVariantList &keys)
{
    if (place == AnyCommisionPlace)
        RefreshRowsByKeys(keys);
    else
        TShlComsPersist_::RecordsChanged(place, keys);
}

void TShlComsPersist::SetRead(bool read)
{
    const TField *const mark = FindField("Odczytany");
    if (!HasRecords() || !mark || (mark->AsInteger() != 0) == read)
        return;
    SetReadState(GetKeyValue(), read);
    GetDataSet()->MarkRow("Odczytany", int(read));
}

bool TShlComsPersist::SetDeletedFlag(const QVariant &key, bool deleted)
{
    const QVariant event = key.isValid() ? key : KeyValue();
    return event.isValid() && CanMarkDeleted(event, deleted) &&
           SetCommisionStatus(event.toString(), deleted ? csRejected : csReported);
}
