#include "ReportExpressions.h"

#include "EReportError.h"

namespace {

constexpr char16_t TotalMark = u'@';
/// Every sign may be one more level of nesting, which is read and calculated on the stack.
constexpr int LongestExpression = 2000;

bool IsNamePart(QChar c)
{
    return c.isLetterOrNumber() || c == u'_' || c == u'$';
}

/// Turns what only templates write into what TExpression reads: names in backquotes.
class TTranslator
{
public:
    TTranslator(const QString &text, IReportValues &values) : FText(text), FValues(values) {}

    QString Translated()
    {
        while (FAt < FText.size()) {
            const QChar c = FText[FAt];
            if (c == u'\'' || c == u'"')
                FResult += FText.mid(FAt, EndOfQuotes(FAt) - FAt), FAt = EndOfQuotes(FAt);
            else if (c == u'<' && ReadAngled())
                continue;
            else if (c.isLetter() || c == u'_')
                ReadWord();
            else
                FResult += c, ++FAt;
        }
        return FResult;
    }

private:
    qsizetype EndOfQuotes(qsizetype at) const
    {
        const QChar quote = FText[at];
        for (++at; at < FText.size() && FText[at] != quote; ++at)
            if (FText[at] == u'\\')
                ++at;
        return std::min(at + 1, FText.size());
    }

    static QString Quoted(QString name) { return u'`' + name.remove(u'"') + u'`'; }

    /// <V_Name>, <Page#> or <set."field">; anything else is a comparison.
    bool ReadAngled()
    {
        static const QRegularExpression form(QStringLiteral(R"(\G<([\p{L}_][\w$]*#?(?:\.(?:"[^"]+"|[\w$]+))?)>)"),
                                             QRegularExpression::UseUnicodePropertiesOption);
        const QRegularExpressionMatch match = form.match(FText, FAt);
        if (!match.hasMatch())
            return false;
        FResult += Quoted(match.captured(1));
        FAt = match.capturedEnd();
        return true;
    }

    void ReadWord()
    {
        qsizetype end = FAt;
        while (end < FText.size() && IsNamePart(FText[end]))
            ++end;
        const QString word = FText.mid(FAt, end - FAt);
        if (end < FText.size() && FText[end] == u'#') {
            FResult += Quoted(word + u'#');
            FAt = end + 1;
        } else if (FText.mid(end, 2) == QLatin1String(".\"")) {
            const qsizetype close = EndOfQuotes(end + 1);
            FResult += Quoted(FText.mid(FAt, close - FAt));
            FAt = close;
        } else if (!ReadTotal(word, end)) {
            FResult += word;
            FAt = end;
        }
    }

    bool ReadTotal(const QString &word, qsizetype at)
    {
        static const QStringList totals{"SUM", "COUNT", "MIN", "MAX", "AVG"};
        while (at < FText.size() && FText[at].isSpace())
            ++at;
        if (!totals.contains(word.toUpper()) || at >= FText.size() || FText[at] != u'(')
            return false;
        QStringList arguments(1);
        int depth = 1;
        for (++at; at < FText.size() && depth > 0; ++at) {
            const QChar c = FText[at];
            if (c == u'\'' || c == u'"') {
                const qsizetype end = EndOfQuotes(at);
                arguments.last() += QStringView(FText).mid(at, end - at);
                at = end - 1;
                continue;
            }
            depth += c == u'(' ? 1 : c == u')' ? -1 : 0;
            if (depth == 1 && c == u',')
                arguments += QString();
            else if (depth > 0)
                arguments.last() += c;
        }
        for (QString &argument : arguments)
            argument = argument.trimmed();
        const int total = FValues.AddTotal(word.toUpper(), arguments);
        if (total < 0)
            return false;
        FResult += Quoted(TotalMark + QString::number(total));
        FAt = at;
        return true;
    }

    const QString &FText;
    IReportValues &FValues;
    QString FResult;
    qsizetype FAt = 0;
};

/// End of the bracket that opens at a place, or -1.
qsizetype EndOfBracket(const QString &text, qsizetype at)
{
    QChar quote;
    int depth = 0;
    for (; at < text.size(); ++at) {
        const QChar c = text[at];
        if (!quote.isNull())
            quote = c == quote ? QChar() : quote;
        else if (c == u'\'' || c == u'"')
            quote = c;
        else if (c == u'[')
            ++depth;
        else if (c == u']' && --depth == 0)
            return at;
    }
    return -1;
}

} // namespace

TReportExpression::TName TReportExpression::NameOf(const QString &text)
{
    static const QHash<QString, TLateValue> late{{"page", TLateValue::Page},
                                                 {"page#", TLateValue::PageInAll},
                                                 {"totalpages", TLateValue::TotalPages},
                                                 {"totalpages#", TLateValue::TotalPagesInAll}};
    TName name;
    if (text.startsWith(TotalMark)) {
        name.Kind = TName::TKind::Total;
        name.Total = text.mid(1).toInt();
    } else if (const auto found = late.constFind(text.toLower()); found != late.cend()) {
        name.Kind = TName::TKind::Late;
        name.Late = *found;
    } else if (const qsizetype point = text.indexOf(u'.'); point > 0) {
        name.Kind = TName::TKind::Field;
        name.DataSet = text.left(point);
        name.Text = text.mid(point + 1);
    } else {
        name.Text = text;
    }
    return name;
}

TReportExpression::TReportExpression(const QString &text, IReportValues &values)
{
    if (text.size() > LongestExpression)
        throw EReportError(QStringLiteral("Wyrażenie w szablonie wydruku jest zbyt długie lub zagnieżdżone zbyt "
                                          "głęboko: %1…")
                               .arg(text.left(60)));
    const QString translated = TTranslator(text, values).Translated().trimmed();
    try {
        FExpression = TExpression(translated, [&values](const QString &name, TExpression::TFunction &function) {
            return values.FindFunction(name, function);
        });
    } catch (const EError &error) {
        throw EReportError(QStringLiteral("Błędne wyrażenie w szablonie wydruku: %1\n%2").arg(text, error.Message()));
    }
    for (const QString &name : FExpression.Names())
        FNames.push_back(NameOf(name));
    FSingle = FNames.size() == 1 && QString(translated).remove(u'`') == FExpression.Names().constFirst();
    for (const TName &name : FNames)
        if (name.Kind == TName::TKind::Late && name.Late >= TLateValue::TotalPages && !FSingle)
            throw EReportError(QStringLiteral("Liczba stron jest znana dopiero po ich przygotowaniu, więc musi stać w "
                                              "nawiasach sama: %1")
                                   .arg(text));
}

QVariant TReportExpression::ValueOf(const TName &name, IReportValues &values) const
{
    switch (name.Kind) {
    case TName::TKind::Field:
        return values.FieldValue(name.DataSet, name.Text);
    case TName::TKind::Total:
        return values.Total(name.Total);
    case TName::TKind::Late:
    case TName::TKind::Named:
        break;
    }
    QVariant value;
    name.Unknown =
        !values.NamedValue(name.Kind == TName::TKind::Late
                               ? (name.Late == TLateValue::Page ? QStringLiteral("Page") : QStringLiteral("Page#"))
                               : name.Text,
                           value);
    return value;
}

QVariant TReportExpression::Value(IReportValues &values) const
{
    if (FSingle)
        return ValueOf(FNames[0], values);
    return FExpression.Evaluate([this, &values](int name) { return ValueOf(FNames[name], values); });
}

bool TReportExpression::Test(IReportValues &values) const
{
    return FExpression.Test([this, &values](int name) { return ValueOf(FNames[name], values); });
}

TReportText::TReportText(const QString &text, IReportValues &values)
{
    QString literal;
    qsizetype at = 0;
    const auto flush = [&] {
        if (!literal.isEmpty())
            FPieces.push_back({std::exchange(literal, {}), {}});
    };
    while (at < text.size()) {
        const qsizetype open = text.indexOf(u'[', at);
        const qsizetype close = open < 0 ? -1 : EndOfBracket(text, open);
        literal += QStringView(text).mid(at, close < 0 ? -1 : open - at);
        if (close < 0)
            break;
        const QString source = text.mid(open + 1, close - open - 1);
        TReportExpression expression(source, values);
        if (expression.IsEmpty()) {
            literal += QStringView(text).mid(open, close + 1 - open);
        } else {
            flush();
            FPieces.push_back({u'[' + source + u']', std::move(expression)});
        }
        at = close + 1;
    }
    flush();
}

QString TReportText::Text(IReportValues &values, const TFormat &format, bool fieldsAsShown) const
{
    if (fieldsAsShown && FPieces.size() == 1 && FPieces[0].Expression.IsField())
        return FPieces[0].Expression.FieldText(values);
    QString result;
    for (const TPiece &piece : FPieces) {
        if (piece.Expression.IsEmpty())
            result += piece.Literal;
        else if (piece.Expression.IsLate())
            result += piece.Expression.Mark();
        else if (fieldsAsShown && piece.Expression.IsField())
            result += piece.Expression.FieldText(values);
        else {
            const QVariant value = piece.Expression.Value(values);
            result += piece.Expression.IsUnknown() ? piece.Literal : format(value);
        }
    }
    return result;
}
