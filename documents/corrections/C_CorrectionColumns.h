#pragma once

#include "platform/forms/Form.h"

/// How somebody keeps the rows of a correction: by these names stands what a position was, what it is, and the change.
struct TCorrectionNames
{
    std::function<QString(const QString &field)> Was, Is, Difference;
};

/// Each position on three lines: "Było", "Jest", "Zmiana".
std::vector<TFormElement> CorrectionColumns(const TDataSet &rows, const TCorrectionNames &names, bool foreignCurrency,
                                            bool withPrices);

/// The ways of calculating, as corrections call them.
extern const TChoices CorrectionModes;
