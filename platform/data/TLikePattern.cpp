#include "TLikePattern.h"

#include "Collation.h"
#include "TExpression.h"

inline char16_t TLikePattern::Folded(QChar c) const
{
    return FSensitivity == Qt::CaseSensitive ? c.unicode() : CollationLetter(c);
}

static int CharacterLength(QStringView text, qsizetype at)
{
    return text[at].isHighSurrogate() && at + 1 < text.size() ? 2 : 1;
}

TLikePattern::TLikePattern(QStringView pattern, Qt::CaseSensitivity sensitivity) : FSensitivity(sensitivity)
{
    for (qsizetype i = 0; i < pattern.size(); ++i) {
        const char16_t c = pattern[i].unicode();
        if (c == u'%' || c == u'_')
            FSigns.push_back({c == u'%' ? TSign::Run : TSign::One, 0});
        else {
            const bool escapes = c == u'\\' && i + 1 < pattern.size();
            FSigns.push_back({TSign::Exact, Folded(escapes ? pattern[++i] : pattern[i])});
        }
    }
}

bool TLikePattern::Matches(QStringView text) const
{
    size_t sign = 0, afterRun = 0;
    qsizetype at = 0, runEnd = -1;
    while (at < text.size()) {
        if (sign < FSigns.size() && FSigns[sign].Kind == TSign::Run) {
            afterRun = ++sign;
            runEnd = at;
        } else if (sign < FSigns.size() && (FSigns[sign].Kind == TSign::One || FSigns[sign].Code == Folded(text[at]))) {
            at += FSigns[sign].Kind == TSign::One ? CharacterLength(text, at) : 1;
            ++sign;
        } else if (runEnd >= 0) {
            // The last "%" takes one character more.
            sign = afterRun;
            at = ++runEnd;
        } else
            return false;
    }
    return std::all_of(FSigns.begin() + sign, FSigns.end(), [](const TSign &s) { return s.Kind == TSign::Run; });
}
