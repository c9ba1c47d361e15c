#include "C_PozycjeRules.h"

#include "masterdata/prices/C_Rounding.h"
#include "platform/data/Formats.h"

TPositionPlace PlaceOfPosition(const TPositionPlace &header, const TDecimal &quantity, const TDecimal &value)
{
    const TDocKindRec &document = DocKinds(header.Kind);
    int kind = header.Kind, movesAs = header.Kind;
    if (document.RaisesAs >= 0) {
        const bool counts = document.SubType == dtStockTaking;
        const bool raises = quantity > 0 || (quantity == 0 && (counts || value > 0));
        movesAs = raises ? document.RaisesAs : document.LowersAs;
        if (quantity != 0 || counts)
            kind = movesAs;
    }
    const bool receives = document.StockDir == sdReceipt;
    const int warehouse = (receives && header.Target != 0) || header.Source == 0 ? header.Target : header.Source;
    switch (DocKinds(movesAs).StockDir) {
    case sdReceipt:
        return {kind, 0, warehouse};
    case sdIssue:
        return {kind, warehouse, 0};
    case sdTransfer:
        return {kind, header.Source, header.Target};
    default:
        return {kind, 0, 0};
    }
}

bool IsOnInvoice(const QString &idnWZ)
{
    return !idnWZ.isEmpty() && idnWZ != u"PROBY_REKLAMA" && idnWZ != u"niefakturowana";
}

TDecimal CountOfPackages(const TDecimal &quantity, const TDecimal &size)
{
    if (size <= 0)
        return 1;
    const TDecimal count = quantity.DividedBy(size, 6); // a third of a package three times is one
    const TDecimal whole = count.Truncated(0);
    return whole < count ? whole + 1 : whole;
}

QString DiscountRefusal(const TDecimal &base, const TDecimal &discount, const TDiscountRange &range)
{
    const bool above = discount > base + range.Up;
    if (!above && discount >= base - range.Down)
        return {};
    return QString("Rabat tego kontrahenta wynosi %1,\nMasz uprawnienie do %2 rabatu maksymalnie o %3 %")
        .arg(FormatNumber("0.00", base), above ? "podwyższenia" : "obniżenia",
             FormatNumber("0.00", above ? range.Up : range.Down));
}

static TDecimal SumOfAll(const QList<TDecimal> &values)
{
    return std::accumulate(values.begin(), values.end(), TDecimal());
}

QList<TDecimal> ShareOut(const TDecimal &amount, const QList<TDecimal> &weights)
{
    const TDecimal total = SumOfAll(weights);
    QList<TDecimal> shares(weights.size());
    if (total == 0)
        return shares;
    // Each takes its part of what is left, so the rounding falls on the later ones. Those against the total (a
    // discount, pallets given back) go first: behind the others they could cancel the weight that is left.
    TDecimal left = amount, weightLeft = total;
    for (const int sign : {-total.Sign(), total.Sign()})
        for (int i = 0; i < weights.size(); ++i)
            if (const TDecimal &weight = weights[i]; weight.Sign() == sign) {
                shares[i] = weight == weightLeft ? left : RoundTo2(Quotient(weight * left, weightLeft));
                left -= shares[i];
                weightLeft -= weight;
            }
    return shares;
}

static TDecimal PositionDutyValue(const TPurchaseShare &position, const TDecimal &rate)
{
    return RoundTo2(Quotient(position.DutyRate * (RoundTo2(position.NetInCurrency * rate) + position.Cost), 100));
}

QList<TPurchaseShare> DistributeOverPositions(QList<TPurchaseShare> positions, const TPurchaseCosts &costs)
{
    const auto column = [&](const auto &valueOf) {
        QList<TDecimal> values;
        for (const TPurchaseShare &position : std::as_const(positions))
            values += std::invoke(valueOf, position);
        return values;
    };
    const auto share = [&](TDecimal TPurchaseShare::*part, const TDecimal &amount, const auto &weightOf) {
        const QList<TDecimal> shares = ShareOut(amount, column(weightOf));
        for (int i = 0; i < positions.size(); ++i)
            positions[i].*part = shares[i];
    };
    if (SumOfAll(column(&TPurchaseShare::Net)) == 0)
        return positions;
    const auto valueOfGoods = [](const TPurchaseShare &position) {
        return position.IsGoods ? position.NetInCurrency : 0;
    };
    const bool areGoods = SumOfAll(column(valueOfGoods)) != 0;
    const auto borne = [&](const TPurchaseShare &position) {
        return areGoods ? valueOfGoods(position) : position.NetInCurrency;
    };
    TDecimal inCurrency;
    for (TPurchaseShare &position : positions)
        if (position.FromGross)
            position.Net -= position.Cost + position.Duty;
        else
            inCurrency += position.NetInCurrency;
    share(&TPurchaseShare::Cost, costs.Cost, borne);
    share(&TPurchaseShare::Duty, costs.SharesDuty ? costs.Duty : 0, [&](const TPurchaseShare &position) {
        return borne(position) == 0 ? 0 : PositionDutyValue(position, costs.Rate);
    });
    // What no rate of duty gives to anybody is borne by value; those counted from net have their part in what is left.
    const QList<TDecimal> byValue = ShareOut(costs.Duty - SumOfAll(column(&TPurchaseShare::Duty)), column(borne));
    for (int i = 0; i < positions.size(); ++i)
        if (positions[i].FromGross)
            positions[i].Duty += byValue[i];
    TDecimal left = RoundTo2(costs.Rate * inCurrency) + costs.Duty + costs.Cost;
    for (const TPurchaseShare &position : std::as_const(positions))
        if (position.FromGross)
            left -= position.Cost + position.Duty;
    // Not by the net values of last time: a position typed since has none of the costs in it yet.
    QList<TDecimal> worth(positions.size());
    for (int i = 0; i < positions.size(); ++i)
        if (const TPurchaseShare &position = positions[i]; !position.FromGross)
            worth[i] = RoundTo2(position.NetInCurrency * costs.Rate) + position.Cost + position.Duty + byValue[i];
    const QList<TDecimal> shares = ShareOut(left, worth);
    for (int i = 0; i < positions.size(); ++i) {
        TPurchaseShare &position = positions[i];
        const TDecimal own = position.FromGross ? position.Net : RoundTo2(position.NetInCurrency * costs.Rate);
        position.Net = position.FromGross ? own + position.Cost + position.Duty : shares[i];
        if (costs.OfNote) // no supplier will charge the duty, nor its tax
            position.Cost = position.Net - own, position.Duty = 0;
    }
    return positions;
}
