#pragma once

#include <QMap>

#include <array>
#include <functional>

#include "platform/data/TDecimal.h"

// The VAT of a document is worked out from the sum of each rate, and not added up from its positions: three positions
// of 0.10 at 22 % carry 0.02 each, and the document 0.07. Nothing here reads the database. The server's buffer sums the
// same way (_Buffer_Sum_Rates); database/tests/cases/vat_tables.txt holds for both.

struct TVatAmounts
{
    TDecimal Net, Vat, Gross;

    static TVatAmounts FromNet(const TDecimal &net, const TDecimal &rate);
    static TVatAmounts FromGross(const TDecimal &gross, const TDecimal &rate);
    TVatAmounts &operator+=(const TVatAmounts &other);
    TVatAmounts operator-() const { return {-Net, -Vat, -Gross}; }
    bool operator==(const TVatAmounts &) const = default;
};

/// The column "Fixed".
enum TVatEntry { veCalculated, veTypedInCurrency, veTypedAtHome };

/// What a document has at one rate.
struct TVatRow
{
    TVatAmounts Home, InCurrency;
    TVatEntry Entry = veCalculated;

    bool operator==(const TVatRow &) const = default;
};

/// By the number of the rate. Only rates that are used have a row.
using TVatTable = QMap<int, TVatRow>;

/// The values of one position; negative for what a correction takes back.
struct TVatLine
{
    int IdnVat = 0;
    TDecimal Net, Gross, NetInCurrency, GrossInCurrency;
    bool FromGross = false; // its gross value is what the customer was told
};

/// From the net sums, but of positions that are counted from gross, or as a till counts of all, from the gross ones.
TVatTable VatTableOf(const QList<TVatLine> &lines, bool fromGross, const std::function<TDecimal(int idnVat)> &rateOf);
/// The table of a correction: what it will be, less what it was before the changes. So the two documents add up.
TVatTable VatTableOfChanges(const QList<TVatLine> &before, const QList<TVatLine> &changes, bool fromGross,
                            const std::function<TDecimal(int idnVat)> &rateOf);
TVatRow VatTotals(const TVatTable &table);

/// One of the three was typed: the others follow.
TVatAmounts AfterTyping(TVatAmounts amounts, TDecimal TVatAmounts::*typed, const TDecimal &rate);
/// Amounts in a currency, in the home one.
TVatAmounts AtExchangeRate(const TVatAmounts &amounts, const TDecimal &exchangeRate);
/// And the other way.
TVatAmounts InCurrencyAt(const TVatAmounts &amounts, const TDecimal &exchangeRate);
/// What was typed at home, at another rate: who has typed the tax has not typed the net sum beside it.
TVatAmounts WithTypedTax(const TVatRow &row, const TDecimal &rateBefore, const TDecimal &rate);
/// What a row holds at home beside those of the supplier.
TVatAmounts BesideCurrency(const TVatRow &row, const TDecimal &exchangeRate);

/// The columns of the header that repeat the row of a rate. A rate that a company has added has none.
struct TVatRateSlot
{
    int IdnVat;
    int Column; // "tabwartnetto1" and its two neighbours
    bool HasVatField = true;

    QString NetField() const { return "tabwartnetto" + QString::number(Column); }
    QString VatField() const { return "tabwartvat" + QString::number(Column); }
    QString GrossField() const { return "tabwartbrutto" + QString::number(Column); }
};

enum TIdnVat { iv22, iv7, ivZero, ivExempt, iv3, ivNotTaxable, iv12, iv6, iv5, iv23 = 15, iv8 };

inline constexpr std::array<TVatRateSlot, 11> VatRateSlots{{{iv22, 1},
                                                            {iv7, 2},
                                                            {iv3, 3},
                                                            {ivNotTaxable, 4},
                                                            {ivZero, 5, false},
                                                            {ivExempt, 6, false},
                                                            {iv12, 7},
                                                            {iv6, 8},
                                                            {iv5, 9},
                                                            {iv23, 10},
                                                            {iv8, 11}}};
