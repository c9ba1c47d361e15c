#pragma once

#include <QString>

// Texts as the server compares them (utf8mb4_polish_ci), so that a filter finds the same rows here and there: neither
// case nor foreign accents count ("Müller" is "muller"), nor blanks at the end; Polish letters are letters of their
// own.

char16_t ForeignCollationLetter(char16_t c);

/// A letter that is the same for all characters that LIKE takes for one another.
inline char16_t CollationLetter(QChar c)
{
    const char16_t code = c.unicode();
    return code >= 128 ? ForeignCollationLetter(code) : code >= 'A' && code <= 'Z' ? code + 32 : code;
}

/// A key that is the same for all texts that are equal.
QString CollationKey(QStringView text);
bool SameText(QStringView a, QStringView b);
/// Negative, 0 or positive.
int CollationOrder(QStringView a, QStringView b);
/// As LIKE finds a part.
bool ContainsCollated(QStringView text, QStringView part);
