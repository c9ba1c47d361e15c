#pragma once

#include "platform/data/TFieldRef.h"

class TClientDataSet;

/// Several values of a dictionary in one text: the user ticks them. The dictionary has the columns "value",
/// "DisplayValue" and "checked". False leaves the text as it was; a value that the dictionary lacks is dropped.
bool EditMultiChecked(const TFieldRef &list, TClientDataSet &dictionary, const QString &caption,
                      QChar separator = u';');
