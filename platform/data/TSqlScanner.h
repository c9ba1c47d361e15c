#pragma once

#include <QStringView>

/// A piece of a statement's text.
struct TSqlToken
{
    enum TKind {
        End,
        Blank,
        Comment,
        Word,     // names, keywords and numbers
        Name,     // `in backquotes`
        Quoted,   // 'text' or "text"
        Variable, // @name, @@name
        Param,    // :name
        Gap,      // ?
        Value,    // the mark of a value inside a TSqlText
        Symbol    // any other single character
    };
    TKind Kind;
    QStringView Text;
    qsizetype Start;

    qsizetype Stop() const { return Start + Text.size(); }
    bool IsSymbol(char c) const { return Kind == Symbol && Text.front() == QLatin1Char(c); }
    bool IsWord(const char *word) const
    {
        return Kind == Word && !Text.compare(QLatin1String(word), Qt::CaseInsensitive);
    }
    /// Neither blank nor comment.
    bool Matters() const { return Kind != Blank && Kind != Comment; }
};

/// Cuts a statement into its pieces, so that nobody takes a word inside quotes or a comment for SQL.
class TSqlScanner
{
public:
    explicit TSqlScanner(QStringView text) : FText(text) {}

    TSqlToken Next();
    /// The next piece that is neither blank nor comment.
    TSqlToken NextThatMatters();

private:
    TSqlToken::TKind Scan();
    void SkipQuoted(QChar quote);
    void SkipWord(bool dots);
    QChar At(qsizetype place) const { return place < FText.size() ? FText[place] : QChar(); }

    QStringView FText;
    qsizetype FPlace = 0;
};

/// Values stand in a text as marks of two private characters that hold the value's number.
namespace SqlMark {
constexpr int First = 0xE000, Second = 0xF000, Base = 0x800, Most = 0x1000 * Base;

inline bool At(QStringView text, qsizetype place)
{
    return place + 1 < text.size() && text[place].unicode() >= First && text[place].unicode() < First + 0x1000 &&
           text[place + 1].unicode() >= Second && text[place + 1].unicode() < Second + Base;
}
inline int Number(QStringView text, qsizetype place)
{
    return (text[place].unicode() - First) * Base + (text[place + 1].unicode() - Second);
}
inline void Append(QString &text, int number)
{
    text += QChar(First + number / Base);
    text += QChar(Second + number % Base);
}
} // namespace SqlMark
