#include "C_PriceRules.h"

#include "documents/values/C_Rounding.h"
#include "platform/data/Collation.h"
#include "platform/data/Formats.h"

TDecimal TListPrice::PriceOn(QDate day, bool promotions) const
{
    const bool within = PromotionFrom.isValid() && PromotionFrom <= day && day <= PromotionTo;
    return promotions && within && Promotional > 0 ? Promotional : Price;
}

const TListPrice *ListPriceOfClass(const QList<TListPrice> &prices, int priceClass, int currency)
{
    const auto rank = [&](const TListPrice &row) {
        return std::pair(row.Currency.Currency != currency, row.Currency.Currency);
    };
    const TListPrice *best = nullptr;
    for (const TListPrice &row : prices)
        if (row.PriceClass == priceClass && (!best || rank(row) < rank(*best)))
            best = &row;
    return best;
}

bool PathCovers(const QString &branch, const QString &path)
{
    const QString parts = branch.endsWith('|') ? branch : branch + '|';
    return !branch.isEmpty() && SameText((path + '|').left(parts.size()), parts);
}

bool UsesSalePrices(const TDocKindRec &kind, int kontrPriceClass)
{
    if (kind.StockDir == sdOrder)
        return kind.IsOneOf({dkZamowienieOdbiorcy, dkZamowienieEksportowe, dkOferta});
    if (kind.IsOneOf({dkRW, dkMinusRW, dkMinusPW}))
        return kontrPriceClass != 0;
    return kind.StockDir != sdReceipt || kind.IsOneOf({dkZwrot, dkKorektaZbiorcza});
}

namespace {

struct TPricing
{
    const TPriceQuestion &Question;
    const TPriceFacts &Facts;
    const TPricePolicy &Policy;

    /// A list price with the discount that goes with it.
    struct TTerms
    {
        const TListPrice *Row = nullptr;
        int PriceClass = 0;
        TDecimal Discount;
        const TMatrixRow *Matrix = nullptr;
        bool ByDiscountClass = false;
    };

    TPriceAnswer Sale() const
    {
        if (const auto offer = Policy.HierarchicalDiscounts ? Offer(Question.PriceClass) : std::nullopt)
            return *offer;
        const TTerms terms = MatrixOrClass();
        return Answer(terms.Matrix ? terms : ByDiscountClass(terms), Policy.ForeignPlaces);
    }

    TPriceAnswer Purchase() const
    {
        if (TakesEvidencePrice())
            return {.Price = Facts.EvidencePrice};
        return Offer(0).value_or(PurchaseList());
    }

    TPriceAnswer PurchaseList() const
    {
        for (const TListPrice &row : Facts.Prices)
            if (row.Currency.Currency == Question.Currency)
                return {.Price = row.Price, .Discount = row.Discount};
        // Nobody else names a price, and the goods would enter stock for nothing.
        if (TDocKindRec{Question.Kind}.IsOneOf({dkPW, dkInwentaryzacja, dkNadwyzka}) && Question.Currency == 0 &&
            Facts.LastPurchasePrice > 0)
            return {.Price = Facts.LastPurchasePrice};
        return {};
    }

    bool TakesEvidencePrice() const
    {
        const TDocKindRec kind{Question.Kind};
        return (Policy.EvidencePriceOnPW && kind.IsOneOf({dkPW, dkMinusPW})) ||
               (Policy.EvidencePriceOnRW && kind.IsOneOf({dkRW, dkMinusRW})) ||
               (Policy.EvidencePriceOnStockTaking && kind.IsOneOf({dkInwentaryzacja, dkNadwyzka, dkNiedobor}));
    }

    std::optional<TPriceAnswer> Offer(int priceClass) const
    {
        if (Facts.Offers.isEmpty())
            return {};
        const TOffer &offer = Facts.Offers.first();
        TDecimal amount = offer.Price, units = offer.ForUnits.IsZero() ? 1 : offer.ForUnits;
        if (offer.Currency.Currency != Question.Currency) {
            amount *= offer.Currency.Rate(Question.Date);
            units *= Facts.DocumentCurrency.Rate(Question.Date);
        }
        const TDecimal price = amount.DividedBy(units, Policy.ForeignPlaces);
        if (!offer.Condition.isEmpty() &&
            !Policy.Ask(
                QString("Warunek zastosowania ceny specjalnej:\n\"%1\"\nCzy przepisać następującą cenę:\nCena: %2 ?")
                    .arg(offer.Condition, PriceText(price))))
            return {};
        return TPriceAnswer{price, offer.Discount, priceClass, offer.Gross, true};
    }

    TTerms MatrixOrClass() const
    {
        for (const TTerms &terms : MatrixCandidates())
            if (AcceptDiscountMatrixRow(terms))
                return terms;
        const bool acquirerGivesMore = !Question.AkwizytorGUID.isEmpty() && Facts.AcquirerDiscount > Question.Discount;
        return OfClass(Question.PriceClass, acquirerGivesMore ? Facts.AcquirerDiscount : Question.Discount);
    }

    /// The highest priority first, and within it the best for the customer.
    QList<TTerms> MatrixCandidates() const
    {
        QList<TTerms> candidates;
        for (const TMatrixRow &row : Facts.Matrix)
            if (const TListPrice *const price = ListPrice(row.PriceClass); price && Applies(row))
                candidates += {price, row.PriceClass, row.Percent, &row};
        // A price without a rate comes first, so that the missing rate is told and not passed over.
        std::ranges::stable_sort(candidates, {}, [&](const TTerms &terms) {
            const TCurrencyRate &currency = terms.Row->Currency;
            const TDecimal home = Listed(*terms.Row) * (currency.Currency < 1 ? 1 : currency.Known.Trimmed());
            return std::pair(-terms.Matrix->Priority, LessPercent(home, terms.Discount));
        });
        return candidates;
    }

    bool Applies(const TMatrixRow &row) const
    {
        const auto names = [](const QString &key, const QString &other) {
            return !key.isEmpty() && SameText(key, other);
        };
        // A row that names a card is for that card alone, whatever branch it was filed under.
        const bool goods = names(row.Goods, Question.Goods) ||
                           (row.Goods.isEmpty() && PathCovers(row.GoodsPath, Facts.TreeNode)) ||
                           (row.GoodsDiscountClass != 0 && row.GoodsDiscountClass == Facts.GoodsDiscountClass);
        const bool contractor = names(row.Contractor, Question.KontrGUID) ||
                                names(row.Contractor, Question.AkwizytorGUID) ||
                                (row.Contractor.isEmpty() && PathCovers(row.ContractorPath, Question.KontrPattern));
        const bool expired = Policy.DiscountsExpire && row.ValidUntil.isValid() && row.ValidUntil < Question.Date;
        return Policy.HierarchicalDiscounts && goods && contractor && !expired;
    }

    bool AcceptDiscountMatrixRow(const TTerms &terms) const
    {
        return !Policy.AsksDiscountCondition || terms.Matrix->Condition.isEmpty() ||
               Policy.Ask(QString("Warunek udzielenia rabatu:\n\"%1\"\nCzy przepisać następujące wartości:\n"
                                  "Rabat: %2%\nCena: %3 ?")
                              .arg(terms.Matrix->Condition, FormatNumber("0.##", terms.Discount),
                                   PriceText(Listed(*terms.Row))));
    }

    /// The price found so far stays when the table's class has none.
    TTerms ByDiscountClass(const TTerms &soFar) const
    {
        if (Facts.KontrDiscountClass == 0)
            return soFar;
        const TClassDiscount table = Facts.ClassDiscount.value_or(TClassDiscount{soFar.PriceClass, soFar.Discount});
        TTerms terms = OfClass(table.PriceClass, table.Percent);
        terms.ByDiscountClass = terms.Row;
        terms.Row = terms.Row ? terms.Row : soFar.Row;
        return terms;
    }

    TTerms OfClass(int priceClass, const TDecimal &discount) const
    {
        const TListPrice *row = ListPrice(priceClass);
        if (!row && Policy.FallsBackToFirstClass && !Facts.Prices.isEmpty())
            row = ListPrice(std::ranges::min(Facts.Prices, {}, &TListPrice::PriceClass).PriceClass);
        return {row, row ? row->PriceClass : priceClass, discount};
    }

    const TListPrice *ListPrice(int priceClass) const
    {
        return ListPriceOfClass(Facts.Prices, priceClass, Question.Currency);
    }

    /// From the list's currency to the home one by the day's rate, and on to the document's by the position's own.
    TPriceAnswer Answer(const TTerms &terms, int foreignPlaces) const
    {
        if (!terms.Row)
            return {.Discount = terms.Discount, .PriceClass = terms.PriceClass};
        const TDecimal rate = terms.Row->Currency.Rate(Question.Date);
        const int places = terms.ByDiscountClass ? 2 : rate == 1 ? Policy.HomePlaces : Policy.ForeignPlaces;
        TDecimal price = RoundToDecimals(places, Listed(*terms.Row) * rate);
        const TDecimal positionRate =
            Question.PositionRate > 0 ? Question.PositionRate : Facts.DocumentCurrency.Rate(Question.Date);
        if (positionRate != 1)
            price = RoundToDecimals(foreignPlaces, Quotient(price, positionRate));
        return {price, terms.Discount, terms.PriceClass, terms.Row->Gross};
    }

    TDecimal Listed(const TListPrice &row) const { return row.PriceOn(Question.Date, Policy.Promotions); }
    static QString PriceText(const TDecimal &price) { return FormatNumber("#,##0.00##", price); }
};

} // namespace

TPriceAnswer PriceByRules(const TPriceQuestion &question, const TPriceFacts &facts, const TPricePolicy &policy)
{
    const TPricing pricing{question, facts, policy};
    return question.SalePrices ? pricing.Sale() : pricing.Purchase();
}

TDiscountSpan CatalogueByRules(const TPriceQuestion &question, const TPriceFacts &facts, TPricePolicy policy)
{
    if (!question.SalePrices)
        return {question.Discount, question.Discount};
    // The first condition that is met ends the asking: it may be any of them, or none.
    std::optional<TDiscountSpan> span;
    for (int refused = 0, asked = 0; !span || asked >= refused; ++refused) {
        asked = 0;
        policy.Ask = [&](const QString &) { return ++asked > refused; };
        const TDecimal discount = PriceByRules(question, facts, policy).Discount;
        span = span ? TDiscountSpan{std::min(span->Least, discount), std::max(span->Most, discount)}
                    : TDiscountSpan{discount, discount};
    }
    return *span;
}
