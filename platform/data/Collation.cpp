#include "Collation.h"

#include <array>

#include "Formats.h"

namespace {

bool IsIgnored(QChar c)
{
    return c.category() == QChar::Mark_NonSpacing || c.category() == QChar::Other_Format ||
           (c.category() == QChar::Other_Control && !c.isSpace());
}

/// The plain small letters that a character stands for: "ü" for one, "ß" for two, an accent by itself for none.
QString Spelling(QChar c)
{
    const QChar small = c.toLower();
    if (c.isSurrogate() || QStringView(u"ąćęłńóśźżйїѓќў").contains(small))
        return small;
    if (small == u'ß')
        return "ss";
    if (small == u'œ')
        return "oe";
    QString letters = QString(c).normalized(QString::NormalizationForm_KD).toCaseFolded();
    letters.removeIf(IsIgnored);
    return letters == " " && !c.isSpace() ? QString(c) : letters;
}

char16_t LetterOf(QChar c)
{
    const QString letters = Spelling(c);
    return (letters.size() == 1 ? letters[0] : c.toLower()).unicode();
}

bool IsPlain(QChar c)
{
    return c.unicode() >= ' ' && c.unicode() < 127;
}

/// The Latin, Greek and Cyrillic letters, worked out once.
struct TAlphabets
{
    static constexpr char16_t End = 0x500;
    std::array<QString, End> Spellings;
    std::array<char16_t, End> Letters;

    TAlphabets()
    {
        for (char16_t c = 0; c < End; ++c) {
            Spellings[c] = Spelling(c);
            Letters[c] = LetterOf(c);
        }
    }
};

const TAlphabets &Alphabets()
{
    static const TAlphabets alphabets;
    return alphabets;
}

} // namespace

char16_t ForeignCollationLetter(char16_t c)
{
    return c < TAlphabets::End ? Alphabets().Letters[c] : LetterOf(c);
}

QString CollationKey(QStringView text)
{
    QString key;
    key.reserve(text.size());
    for (const QChar c : text) {
        if (IsPlain(c))
            key += QChar(CollationLetter(c));
        else
            key += c.unicode() < TAlphabets::End ? Alphabets().Spellings[c.unicode()] : Spelling(c);
    }
    while (key.endsWith(u' '))
        key.chop(1);
    return key;
}

bool SameText(QStringView a, QStringView b)
{
    // Most texts differ soon, in plain letters.
    const auto [left, right] = std::ranges::mismatch(a, b, {}, CollationLetter, CollationLetter);
    if (left != a.end() && right != b.end() && IsPlain(*left) && IsPlain(*right))
        return false;
    return CollationKey({left, a.end()}) == CollationKey({right, b.end()});
}

int CollationOrder(QStringView a, QStringView b)
{
    return CompareValues(CollationKey(a), CollationKey(b));
}

bool ContainsCollated(QStringView text, QStringView part)
{
    return part.isEmpty() || !std::ranges::search(text, part, {}, CollationLetter, CollationLetter).empty();
}
