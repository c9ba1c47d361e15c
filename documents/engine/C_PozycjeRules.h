#pragma once

#include <QList>

#include "framework/props/TSetting.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/TDecimal.h"

/// What the header says of the contractor's categories holds for all positions.
inline const TSetting<bool> HeaderCategoriesAreForced("", "Wymus_przepisywanie_katcol_do_poz", true);

/// The kind of a position and the warehouses it moves goods between; one that it does not use is 0.
struct TPositionPlace
{
    int Kind = 0;
    int Source = 0, Target = 0;
    bool operator==(const TPositionPlace &) const = default;
};

/// The place of a position with this quantity and value, in a document of that place. Corrections and stock-takings
/// hold differences, whose sign says which way the goods go.
TPositionPlace PlaceOfPosition(const TPositionPlace &header, const TDecimal &quantity, const TDecimal &value);

/// Whether the "idnWZ" of a delivery note's position names an invoice, and does not only say that there will be none.
bool IsOnInvoice(const QString &idnWZ);

/// Whole ones; 1 when their size is not known.
TDecimal CountOfPackages(const TDecimal &quantity, const TDecimal &size);

/// By how many points a user may move a contractor's discount.
struct TDiscountRange
{
    TDecimal Down, Up;
};
/// What he is told when the discount is not allowed; empty when it is.
QString DiscountRefusal(const TDecimal &base, const TDecimal &discount, const TDiscountRange &range);

/// Shares in proportion to the weights that add up to the amount; all 0 when the weights are.
QList<TDecimal> ShareOut(const TDecimal &amount, const QList<TDecimal> &weights);

/// A position of a purchase.
struct TPurchaseShare
{
    TDecimal NetInCurrency, DutyRate; // given
    TDecimal Cost, Duty, Net;         // as they were, then as they are shared out
    bool FromGross = false;           // without costs it is worth at home what it was, whatever the rate
    bool IsGoods = true;              // others bear costs when there are none
};

/// What the header of a purchase has to share out.
struct TPurchaseCosts
{
    TDecimal Rate = 1;
    TDecimal Cost, Duty;
    bool SharesDuty = true; // else it is in the net values only
    bool OfNote = false;    // of a delivery: its duty is one of the costs
};

QList<TPurchaseShare> DistributeOverPositions(QList<TPurchaseShare> positions, const TPurchaseCosts &costs);
