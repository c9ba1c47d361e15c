#include "C_VatTable.h"

#include "masterdata/prices/C_Rounding.h"

TVatAmounts TVatAmounts::FromNet(const TDecimal &net, const TDecimal &rate)
{
    const TDecimal vat = RoundTo2(net * rate);
    return {net, vat, net + vat};
}

TVatAmounts TVatAmounts::FromGross(const TDecimal &gross, const TDecimal &rate)
{
    const TDecimal net = RoundTo2(Quotient(gross, 1 + rate));
    return {net, gross - net, gross};
}

TVatAmounts &TVatAmounts::operator+=(const TVatAmounts &other)
{
    return *this = {Net + other.Net, Vat + other.Vat, Gross + other.Gross};
}

TVatTable VatTableOf(const QList<TVatLine> &lines, bool fromGross, const std::function<TDecimal(int)> &rateOf)
{
    QMap<int, TVatRow> given; // by the rate: the net sums of some positions, the gross ones of the others
    for (const TVatLine &line : lines) {
        TVatRow &sums = given[line.IdnVat];
        const auto add = [&](TVatAmounts &to, const TDecimal &net, const TDecimal &gross) {
            if (fromGross || line.FromGross)
                to.Gross += RoundTo2(gross);
            else
                to.Net += RoundTo2(net);
        };
        add(sums.Home, line.Net, line.Gross);
        add(sums.InCurrency, line.NetInCurrency, line.GrossInCurrency);
    }
    TVatTable table;
    for (const auto &[idnVat, sums] : std::as_const(given).asKeyValueRange()) {
        const TDecimal rate = rateOf(idnVat);
        const auto worked = [&](const TVatAmounts &sum) {
            TVatAmounts amounts = TVatAmounts::FromNet(sum.Net, rate);
            return amounts += TVatAmounts::FromGross(sum.Gross, rate);
        };
        table[idnVat] = {worked(sums.Home), worked(sums.InCurrency)};
    }
    return table;
}

TVatTable VatTableOfChanges(const QList<TVatLine> &before, const QList<TVatLine> &changes, bool fromGross,
                            const std::function<TDecimal(int)> &rateOf)
{
    TVatTable table = VatTableOf(before + changes, fromGross, rateOf);
    for (const auto &[idnVat, was] : VatTableOf(before, fromGross, rateOf).asKeyValueRange()) {
        table[idnVat].Home += -was.Home;
        table[idnVat].InCurrency += -was.InCurrency;
    }
    table.removeIf([](const auto &row) { return row.value() == TVatRow(); });
    return table;
}

TVatRow VatTotals(const TVatTable &table)
{
    TVatRow totals;
    for (const TVatRow &row : table) {
        totals.Home += row.Home;
        totals.InCurrency += row.InCurrency;
    }
    return totals;
}

TVatAmounts AfterTyping(TVatAmounts amounts, TDecimal TVatAmounts::*typed, const TDecimal &rate)
{
    amounts.*typed = RoundTo2(amounts.*typed);
    if (typed == &TVatAmounts::Net)
        return TVatAmounts::FromNet(amounts.Net, rate);
    if (typed == &TVatAmounts::Gross)
        return TVatAmounts::FromGross(amounts.Gross, rate);
    return {amounts.Net, amounts.Vat, amounts.Net + amounts.Vat};
}

TVatAmounts AtExchangeRate(const TVatAmounts &amounts, const TDecimal &exchangeRate)
{
    const TDecimal net = RoundTo2(amounts.Net * exchangeRate), gross = RoundTo2(amounts.Gross * exchangeRate);
    return {net, gross - net, gross};
}

TVatAmounts InCurrencyAt(const TVatAmounts &amounts, const TDecimal &exchangeRate)
{
    if (exchangeRate.IsZero())
        return amounts;
    const TDecimal net = RoundTo2(Quotient(amounts.Net, exchangeRate));
    const TDecimal gross = RoundTo2(Quotient(amounts.Gross, exchangeRate));
    return {net, gross - net, gross};
}

TVatAmounts WithTypedTax(const TVatRow &row, const TDecimal &rateBefore, const TDecimal &rate)
{
    // Positions are rounded one by one, and so are the lines of papers: a few grosze are no other amount.
    if ((row.Home.Net - row.InCurrency.Net * rateBefore).Abs() > TDecimal::FromUnits(5, 2))
        return row.Home;
    const TDecimal net = RoundTo2(row.InCurrency.Net * rate);
    return {net, row.Home.Vat, net + row.Home.Vat};
}

TVatAmounts BesideCurrency(const TVatRow &row, const TDecimal &exchangeRate)
{
    TVatAmounts home = row.Home;
    return home += -AtExchangeRate(row.InCurrency, exchangeRate);
}
