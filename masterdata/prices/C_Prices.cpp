#include "C_Prices.h"

#include "C_PriceSettings.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "platform/data/TSQLDataSet.h"

bool UsesSalePrices(const TDocKindRec &kind, int kontrPriceClass)
{
    return kind.SalePrices == 1 || (kind.SalePrices == 2 && kontrPriceClass != 0);
}

namespace {

constexpr int PriceOfOffer = 8; // "RabatType"

/// The best first. One with a question is the user's to accept.
auto PriceCandidates(const TPriceQuestion &question)
{
    const TSqlText header("CALL kelt_ceny_tool('CALC_CENA_RABAT_SET_NG', ?, ?, ?, ?, ?, ?, ?); ", question.KontrGUID,
                          question.Kind, int(question.SalePrices), int(HierarchicalDiscounts() == 1), question.Date,
                          question.AkwizytorGUID, question.RateTable);
    const TSqlText position("CALL kelt_ceny_tool('CALC_CENA_RABAT_SET_PO', ?, ?, 0, ?, ?, ?, ''); ", question.Goods,
                            question.PriceClass, question.Discount, question.Currency, question.PositionRate);
    const TSqlText answer("CALL kelt_ceny_tool('CALC_CENA_RABAT_CALC_ALL', ?, '', ?, '', '', '', ''); ",
                          int(question.ClassIsChosen), int(question.Kind != dkPZ));
    return SqlWork->OpenQuery("BEGIN NOT ATOMIC " + header + position + answer + "END");
}

} // namespace

std::optional<TPriceAnswer> GetPositionPrice(const TPriceQuestion &question, bool inPositionsEditor)
{
    const auto candidates = PriceCandidates(question);
    for (const TDataSet &row = *candidates; !candidates->Eof(); candidates->Next()) {
        const bool fromOffer = row["RabatType"]->AsInteger() == PriceOfOffer;
        const bool asks = row["AskExist"]->AsInteger() != 0 && (inPositionsEditor || fromOffer);
        if (asks && !DBScreenApp->AskYesNo(row["AskMsg"]->AsString()))
            continue;
        TPriceAnswer answer{.Discount = row["Rabat"]->AsDecimal(),
                            .PriceClass = row["KlasaCenowa"]->AsInteger(),
                            .Gross = row["czy_ceny_brt"]->AsInteger() != 0,
                            .FromOffer = fromOffer};
        if (!row["Cena"]->IsNull())
            answer.Price = row["Cena"]->AsDecimal();
        return answer;
    }
    return {};
}

TDiscountSpan GetCatalogueDiscount(const TPriceQuestion &question)
{
    if (!question.SalePrices)
        return {question.Discount, question.Discount};
    // The first condition that is met ends the asking: it may be any of them, or none.
    const auto candidates = PriceCandidates(question);
    std::optional<TDiscountSpan> span;
    for (bool isOpen = true; isOpen && !candidates->Eof(); candidates->Next()) {
        const TDecimal discount = (*candidates)["Rabat"]->AsDecimal();
        span = span ? TDiscountSpan{std::min(span->Least, discount), std::max(span->Most, discount)}
                    : TDiscountSpan{discount, discount};
        isOpen = (*candidates)["AskExist"]->AsInteger() != 0;
    }
    return span.value_or(TDiscountSpan{question.Discount, question.Discount});
}

/// The path itself and the branches above it, however they end.
QVariantList BranchesOver(const QString &path)
{
    QVariantList branches;
    for (QString branch = path; !branch.isEmpty(); branch = branch.section('|', 0, -2)) {
        branches << branch << QString(branch + '|');
        if (!branch.contains('|'))
            break;
    }
    return branches;
}

TSqlText BuildDiscountMatrixListSQL(TMatrixListMode mode, const QString &guid, const QString &path)
{
    const TSqlText all = "SELECT T.Symbol as TowrSymbol, K.Symbol AS KontrSymbol, M.* FROM matrab M "
                         "LEFT JOIN TowrNg T ON T.GUID = M.GuidT LEFT JOIN kontrah K ON K.GUID = M.GuidK ";
    // Rows for a discount class have neither key nor path, and are listed for everybody.
    const QVariantList branches = BranchesOver(path) << QString("");
    if (mode == mlOfGoods)
        return all + TSqlText("WHERE (M.towar IN (?) AND M.GuidT = '' OR M.GuidT = ?)", branches, guid);
    if (mode == mlOfContractor)
        return all + TSqlText("WHERE (M.kontrahent IN (?) AND M.GuidK = '' OR M.GuidK = ?)", branches, guid);
    return all;
}
