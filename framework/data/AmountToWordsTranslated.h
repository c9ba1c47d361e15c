#pragma once

#include "framework/props/AmountToWords.h"

/// For customers whose language the program does not write: each digit is named in Polish, and its name is translated
/// as the company has it in "lang_translations". A word without a translation stays. The other modes need no language.
QString AmountToWordsTranslated(TWordsMode mode, const QString &name, const QString &language, const TDecimal &value);
