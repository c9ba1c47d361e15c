#pragma once

#include <QString>

class TDecimal;

enum TWordsMode {
    wmDigits = -1, // each digit in Polish, the name standing for the point: "jeden dwa PLN pięć zero"
    wmPolish = 0,  // "dwanaście zł. 50 gr.", "dwanaście EUR 50/100"
    wmEnglish = 1  // "twelve EUR and fifty /100", "twelve EUR only"
};

/// An amount in words as documents show it, with the name of its currency. Rounded to hundredths; amounts from
/// 1 000 000 000 000 on raise EError.
QString AmountToWords(TWordsMode mode, const QString &name, const TDecimal &value);
/// Without its sign, as Polish papers have it: nobody can write a number before "zero zł. 45 gr.".
QString AmountOnPaper(const QString &currency, const TDecimal &value);
/// As customers abroad write it: "zwölf EUR 50/100" in German, "twelve EUR 50/100" in any other language.
QString AmountAbroad(const QString &language, const QString &currency, const TDecimal &value);
