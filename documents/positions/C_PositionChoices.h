#pragma once

#include <QVariant>

#include <optional>

#include "platform/data/TDecimal.h"

class TDataSet;
struct TDocKindRec;

// What somebody chooses for many positions at once. None when he thought better of it.

std::optional<QVariant> ChooseVatRate();
std::optional<QVariant> ChoosePriceClass();

/// One of the ways in which their discounts change.
struct TDiscountChange
{
    const char *Caption, *Question;
    const char *Action; // as the server calls it
    /// What becomes of the current position's. The server reckons likewise.
    TDecimal (*Changed)(const TDataSet &position, const TDecimal &given);
};
extern const std::initializer_list<TDiscountChange> DiscountChanges;
std::optional<TDecimal> ChooseDiscount(const TDiscountChange &change, const TDataSet &position);

/// Who may not set prices is told so.
std::optional<int> ChooseRecalcMode(int present, const TDocKindRec &kind);
/// By TRecalcMode, in words.
extern const QStringList RecalcModeCaptions;
std::optional<int> ChooseKindOfSymbols(int present);
/// Whether the company has all positions take that category from the header, which has one. Columns count from 0: five
/// categories of contractors, then five of goods.
bool IsCategoryOfHeader(int column, const TDataSet &header);
/// 0 takes the category away. That of the header is changed there.
std::optional<QVariant> ChooseCategory(int column, const QVariant &present, const TDataSet &header);
/// Empty for one that the company does not use.
QString CategoryName(int column);

/// The goods of so many have no price in the class chosen. Nothing is said of none.
void TellWithoutPrice(int positions);
/// Tells how many of the positions that were to be deleted are still there; nothing for none.
void TellKeptPositions(int kept);
