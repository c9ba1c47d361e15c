#include "C_CRMSearch.h"

#include "framework/data/JSql.h"
#include "framework/filters/TFilterCollection.h"
#include "framework/props/IUser.h"

std::optional<int> EventNumberIn(const QString &phrase)
{
    static const QRegularExpression number(R"(\A\s*idn?\s*=\s*(\d{1,9})\s*\z)",
                                           QRegularExpression::CaseInsensitiveOption);
    const QRegularExpressionMatch match = number.match(phrase);
    return match.hasMatch() ? std::optional(match.captured(1).toInt()) : std::nullopt;
}

/// The history that an event keeps has the same comments, but as formatted text that hides Polish letters.
TSqlText TShlSearch::PrepareBaseSQL()
{
    const TSqlText sql = TShlZdarzeniaKontrahenta::PrepareBaseSQL();
    if (const auto number = EventNumberIn(Phrase))
        return AddSQLWhere(sql, {"C.idn = ?", *number});
    const TSqlText inEvent = BuildSearchCondition("C.Temat;C.Opis;C.Log_memo;C.nrwewn", Phrase);
    if (inEvent.IsEmpty())
        return sql;
    return AddSQLWhere(sql, "((" + inEvent + ") OR C.GUID IN (SELECT L.commissionguid FROM crm_log L WHERE " +
                                TSqlText("L.zmiana_dotyczy = 'ADD_COMMENT' AND (L.log_private = 0 OR L.osobaguid = ?) "
                                         "AND (",
                                         User->GetUserGUID()) +
                                BuildSearchCondition("L.jest", Phrase) + ")))");
}
