#include "TSqlScanner.h"

namespace {

bool IsWordChar(QChar c)
{
    return c.isLetterOrNumber() || c == u'_' || c == u'$';
}

} // namespace

TSqlToken TSqlScanner::Next()
{
    const qsizetype start = FPlace;
    const TSqlToken::TKind kind = FPlace < FText.size() ? Scan() : TSqlToken::End;
    FPlace = std::min(FPlace, FText.size());
    return {kind, FText.mid(start, FPlace - start), start};
}

TSqlToken TSqlScanner::NextThatMatters()
{
    for (;;)
        if (const TSqlToken token = Next(); token.Matters())
            return token;
}

TSqlToken::TKind TSqlScanner::Scan()
{
    const QChar c = FText[FPlace], next = At(FPlace + 1);
    if (SqlMark::At(FText, FPlace)) {
        FPlace += 2;
        return TSqlToken::Value;
    }
    if (IsWordChar(c)) {
        SkipWord(false);
        return TSqlToken::Word;
    }
    if (c.isSpace()) {
        while (FPlace < FText.size() && FText[FPlace].isSpace())
            ++FPlace;
        return TSqlToken::Blank;
    }
    if (c == u'\'' || c == u'"' || c == u'`') {
        SkipQuoted(c);
        return c == u'`' ? TSqlToken::Name : TSqlToken::Quoted;
    }
    if (c == u'#' || (c == u'-' && next == u'-' && (FPlace + 2 >= FText.size() || At(FPlace + 2).isSpace()))) {
        const qsizetype end = FText.indexOf(u'\n', FPlace);
        FPlace = end < 0 ? FText.size() : end + 1;
        return TSqlToken::Comment;
    }
    if (c == u'/' && next == u'*') {
        const qsizetype end = FText.indexOf(QLatin1String("*/"), FPlace + 2);
        FPlace = end < 0 ? FText.size() : end + 2;
        return TSqlToken::Comment;
    }
    ++FPlace;
    if (c == u'@') {
        if (next == u'@')
            ++FPlace;
        if (const QChar quote = At(FPlace); quote == u'`' || quote == u'\'' || quote == u'"')
            SkipQuoted(quote);
        else
            SkipWord(true);
        return TSqlToken::Variable;
    }
    if (c == u':' && IsWordChar(next)) {
        SkipWord(false);
        return TSqlToken::Param;
    }
    return c == u'?' ? TSqlToken::Gap : TSqlToken::Symbol;
}

void TSqlScanner::SkipQuoted(QChar quote)
{
    for (++FPlace; FPlace < FText.size(); ++FPlace) {
        if (FText[FPlace] == u'\\' && quote != u'`')
            ++FPlace;
        else if (FText[FPlace] == quote && At(FPlace + 1) == quote)
            ++FPlace;
        else if (FText[FPlace] == quote)
            break;
    }
    ++FPlace;
}

void TSqlScanner::SkipWord(bool dots)
{
    while (FPlace < FText.size() && (IsWordChar(FText[FPlace]) || (dots && FText[FPlace] == u'.')))
        ++FPlace;
}
