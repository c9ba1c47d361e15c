#pragma once

#include <optional>

#include "platform/data/TDecimal.h"

/// The percentage that takes a price down to the target, with four places; none for a price of 0.
std::optional<TDecimal> BackwardDiscount(const TDecimal &inputPrice, const TDecimal &targetPrice);

/// The user says what the price after the discount is to be, and may have begun to type it. Both prices are in the
/// document's currency, so the rate is only shown. Gives the key that leads on, as from a cell; none leaves the
/// discount as it was.
std::optional<Qt::Key> CalcBackwardDiscount(TDecimal &discount, const QString &currencySymbol,
                                            const TDecimal &targetPrice, const TDecimal &rate,
                                            const TDecimal &inputPrice, const QString &typed);
