#include "C_Prices.h"

#include "C_PriceSettings.h"
#include "framework/data/SqlWork.h"
#include "platform/data/TSQLDataSet.h"

bool UsesSalePrices(const TDocKindRec &kind, int kontrPriceClass)
{
    return kind.SalePrices == 1 || (kind.SalePrices == 2 && kontrPriceClass != 0);
}

QList<TPriceAnswer> PositionPrices(const TPriceQuestion &question)
{
    constexpr int offer = 8; // "RabatType"
    const TSqlText header("CALL kelt_ceny_tool('CALC_CENA_RABAT_SET_NG', ?, ?, ?, ?, ?, ?, ?); ", question.KontrGUID,
                          question.Kind, int(question.SalePrices), int(HierarchicalDiscounts() == 1), question.Date,
                          question.AkwizytorGUID, question.RateTable);
    const TSqlText position("CALL kelt_ceny_tool('CALC_CENA_RABAT_SET_PO', ?, ?, 0, ?, ?, ?, ''); ", question.Goods,
                            question.PriceClass, question.Discount, question.Currency, question.PositionRate);
    const TSqlText answer("CALL kelt_ceny_tool('CALC_CENA_RABAT_CALC_ALL', ?, '', ?, '', '', '', ''); ",
                          int(question.ClassIsChosen), int(question.Kind != dkPZ));
    const auto rows = SqlWork->OpenQuery("BEGIN NOT ATOMIC " + header + position + answer + "END");
    QList<TPriceAnswer> prices;
    for (const TDataSet &row = *rows; !rows->Eof(); rows->Next()) {
        prices += {.Discount = row["Rabat"]->AsDecimal(),
                   .PriceClass = row["KlasaCenowa"]->AsInteger(),
                   .Gross = row["czy_ceny_brt"]->AsInteger() != 0,
                   .FromOffer = row["RabatType"]->AsInteger() == offer,
                   .Condition = row["AskMsg"]->AsString()};
        if (!row["Cena"]->IsNull())
            prices.last().Price = row["Cena"]->AsDecimal();
    }
    return prices;
}

TDiscountSpan GetCatalogueDiscount(const TPriceQuestion &question)
{
    const QList<TPriceAnswer> prices = question.SalePrices ? PositionPrices(question) : QList<TPriceAnswer>();
    if (prices.isEmpty())
        return {question.Discount, question.Discount};
    // The first condition that is met ends the asking: it may be any of them, or none.
    TDiscountSpan span{prices.first().Discount, prices.first().Discount};
    for (const TPriceAnswer &price : prices) {
        span = {std::min(span.Least, price.Discount), std::max(span.Most, price.Discount)};
        if (price.Condition.isEmpty())
            break;
    }
    return span;
}

/// The path itself and the branches above it, however they end. What nobody has put into a branch lies at the root.
QVariantList BranchesOver(const QString &path)
{
    QVariantList branches;
    for (QString branch = path.isEmpty() ? "*" : path; !branch.isEmpty(); branch = branch.section('|', 0, -2)) {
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
