#include "C_CommisionQueries.h"

#include "framework/data/JSql.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/persons/C_Osoby.h"
#include "masterdata/registers/C_Register.h"

TShlComsQuery::TShlComsQuery() : TShlComsPersist(TKindSet())
{
    TimeFieldName.clear();
}

void TShlComsQuery::RecordsChanged(int place, const QVariantList &)
{
    if (place == AnyCommisionPlace)
        ReopenKeepPosition();
}

/// What has been noted about an event stands in its log. Log_memo has it too, but between the codes of formatted text.
TSqlText EventsThatSay(const QString &words)
{
    const TSqlText inEvent = BuildSearchCondition("C.Temat;C.Opis;C.nrwewn", words);
    if (inEvent.IsEmpty())
        return {};
    return "((" + inEvent + ") OR C.GUID IN (SELECT L.commissionguid FROM crm_log L WHERE " +
           TSqlText("L.zmiana_dotyczy IN ('ADD_COMMENT', 'TIME_SHEET') AND (L.log_private = 0 OR L.osobaguid = ?) AND (",
                    User->GetUserGUID()) +
           BuildSearchCondition("L.jest", words) + ")))";
}

void TShlComsTree::SetRootGUID(const QString &root)
{
    FRoot = root;
    Reopen();
}

TSqlText TShlComsTree::GetDefaultSQL()
{
    return {"CALL crm_GetComsTree(?, ?, ?, FALSE, ?, 0)", WithDescendants ? 3 : 0, FRoot, User->GetUserGUID(),
            int(WithDescendants)};
}

TShlCRMSearch::TShlCRMSearch()
{
    const auto day = [](const QString &field, const QString &label) {
        return Filter(field, label).Type(ftDate).Flags({ffEqu, ffLess, ffGreater, ffBetween}, ffBetween);
    };
    DefineFilters(
        "CRMSearch",
        {Filter("C.idn", "ID zdarzenia").Type(ftInteger).Flags({ffEqu, ffLess, ffGreater, ffBetween}),
         day("C.StartTime", "Data rozpoczęcia"), day("C.EndTime", "Data zakończenia"),
         day("C.Data", "Data rejestracji zdarzenia"), ClientFilter("o"),
         Among(Filter("o.osoba", "Osoba postulująca (kontrahenta)")
                   .Flags({ffEqu, ffIN})
                   .LookUp("GUID", "NazwiskoImie",
                           "SELECT O.GUID, TRIM(CONCAT(O.Nazwisko, ' ', O.Imiona)) AS NazwiskoImie FROM osoby O "
                           "WHERE O.deleted = 0 AND O.kontrGUID <> '' AND " +
                               VisiblePersons("O") + " ORDER BY 2"),
               {"v_crm_persons o WHERE o.commisionGUID = C.GUID AND o.poziom = ?", int(plClient)}),
         NumberFilter("C.typ", "Typ", "SELECT typeID AS idn, typeName AS nazwa FROM `type`"),
         NumberFilter("C.Status", "Status", "SELECT statusID AS idn, statusName AS nazwa FROM `status`")});
}

/// The number in "id=15" or "IDN = 15"; nothing for any other phrase.
static std::optional<int> EventNumberIn(const QString &phrase)
{
    static const QRegularExpression number(R"(\A\s*idn?\s*=\s*(\d{1,9})\s*\z)",
                                           QRegularExpression::CaseInsensitiveOption);
    const QRegularExpressionMatch match = number.match(phrase);
    return match.hasMatch() ? std::optional(match.captured(1).toInt()) : std::nullopt;
}

TSqlText TShlCRMSearch::GetDefaultSQL()
{
    const auto number = EventNumberIn(Phrase);
    const TSqlText words = number ? TSqlText("C.idn = ?", *number) : EventsThatSay(Phrase);
    const TSqlText filters = GetFilters() ? GetFilters()->GetSQLWhere() : TSqlText();
    // Whoever looks for nothing finds nothing, and not all there is.
    QList<TSqlText> conditions{TSqlText(words.IsEmpty() && filters.IsEmpty() ? "FALSE" : "TRUE")};
    for (const TSqlText &condition : {words, filters, IntSetToSQLIn(0, CommisionKindCount - 1, Kinds(), "C.Rodzaj"),
                                      StatusCondition(TCommisionView::Of(GetOpenParam()).StatusView)})
        if (!condition.IsEmpty())
            conditions += "(" + condition + ")";
    return {"CALL crm_Select_Tools('CRM_SEARCH', '', ?, ?, FALSE, '', '')", TSqlText::Joined(conditions, " AND "),
            User->GetUserGUID()};
}

void TShellCRMDetal::SetEventGUID(const QString &event)
{
    FEvent = event;
    Reopen();
}

TSqlText TShellCRMDetal::GetDefaultSQL()
{
    return {"CALL crm_Select_Tools('CRM_SELECT_DETAILS', ?, ?, ?, FALSE, '', '')", FEvent,
            IntSetToSQLIn(0, CommisionKindCount - 1, Kinds(), "C.Rodzaj"), User->GetUserGUID()};
}
