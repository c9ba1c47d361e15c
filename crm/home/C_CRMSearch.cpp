#include "C_CRMSearch.h"

#include "crm/events/C_CommisionQueries.h"
#include "framework/data/JSql.h"

std::optional<int> EventNumberIn(const QString &phrase)
{
    static const QRegularExpression number(R"(\A\s*idn?\s*=\s*(\d{1,9})\s*\z)",
                                           QRegularExpression::CaseInsensitiveOption);
    const QRegularExpressionMatch match = number.match(phrase);
    return match.hasMatch() ? std::optional(match.captured(1).toInt()) : std::nullopt;
}

TSqlText TShlSearch::PrepareBaseSQL()
{
    const auto number = EventNumberIn(Phrase);
    return AddSQLWhere(TShlZdarzeniaKontrahenta::PrepareBaseSQL(),
                       number ? TSqlText("C.idn = ?", *number) : EventsThatSay(Phrase));
}
