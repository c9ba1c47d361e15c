#pragma once

#include <QString>

/// A display format put together from a few answers: what kind of value, how many places, which currency.
struct TFieldFormat
{
    enum TKind { General, Number, Accounting, Date, Percent, Text };

    int Kind = General;
    int Decimals = 2;
    bool Separator = true; // between thousands; amounts of money always have it
    QString Currency, DatePattern = QStringLiteral("yyyy-mm-dd");
    QString PostFix; // a text behind the value

    QString Format() const;
    QString Example() const;
};

/// "Format pola". False, and the format as it was, when the user changed his mind.
bool EditFieldFormat(QString &format);
