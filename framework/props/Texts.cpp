#include "Texts.h"

#include <QStringDecoder>
#include <QVariantList>

#include "platform/data/Formats.h"

QString ConcatWithSeparator(const QString &a, const QString &b, const QString &separator)
{
    return a.isEmpty() ? b : b.isEmpty() ? a : a + separator + b;
}

QString NamesInLines(qsizetype count, const std::function<QString(qsizetype)> &nameOf)
{
    constexpr qsizetype mostNamed = 8;
    QStringList lines;
    for (qsizetype i = 0; i < qMin(count, mostNamed); ++i)
        lines += nameOf(i);
    if (count > mostNamed)
        lines += QString("... i jeszcze %1").arg(count - mostNamed);
    return lines.join(u'\n');
}

QString DeleteCharSet(QString text, QStringView set)
{
    return text.removeIf([set](QChar c) { return set.contains(c); });
}

QString ReplaceCharSet(QString text, QStringView set, QChar replacement)
{
    std::replace_if(
        text.begin(), text.end(), [set](QChar c) { return set.contains(c); }, replacement);
    return text;
}

QString DigitsOnly(QString text)
{
    return text.removeIf([](QChar c) { return c < u'0' || c > u'9'; });
}

QString CapitalizeFirst(QString text)
{
    return text.isEmpty() ? text : text.replace(0, 1, text.left(1).toUpper());
}

bool CharsAllIn(QStringView text, QStringView allowed)
{
    return std::all_of(text.begin(), text.end(), [allowed](QChar c) { return allowed.contains(c); });
}

QString FixedWidthLeft(const QString &text, int width, QChar fill)
{
    return text.leftJustified(width, fill, true);
}

QString FixedWidthRight(const QString &text, int width, QChar fill)
{
    return text.right(width).rightJustified(width, fill);
}

QString PadLeftNonEmpty(const QString &text, int width, QChar fill)
{
    return text.isEmpty() ? text : text.rightJustified(width, fill);
}

// Wildcards

/// A set of a pattern as one of a regular expression; empty when it is damaged. Moves behind it.
static QString CharacterSet(const QString &pattern, qsizetype &at)
{
    // Characters and ranges; a "-" behind a character must have its upper end.
    static const QRegularExpression whole(QStringLiteral(R"(\[([!^]?)((?:[^\]](?:-[^\]]|(?!-)))+)\])"));
    static const QRegularExpression special(QStringLiteral(R"(([\\^\[]))"));
    const auto found =
        whole.match(pattern, at, QRegularExpression::NormalMatch, QRegularExpression::AnchorAtOffsetMatchOption);
    if (!found.hasMatch())
        return {};
    at = found.capturedEnd();
    QString members = found.captured(2).replace(special, QStringLiteral("\\\\1"));
    if (members.startsWith(u'-'))
        members.prepend(u'\\');
    return (found.capturedLength(1) ? QStringLiteral("[^") : QStringLiteral("[")) + members + u']';
}

QRegularExpression WildcardExpression(const QString &pattern)
{
    static const QString nothing = QStringLiteral("(?!)");
    QString expression;
    for (qsizetype at = 0; at < pattern.size();) {
        const QChar c = pattern[at];
        if (c == u'[') {
            const QString set = CharacterSet(pattern, at);
            if (set.isEmpty())
                return QRegularExpression(nothing);
            expression += set;
            continue;
        }
        expression += c == u'*'   ? QStringLiteral(".*")
                      : c == u'?' ? QStringLiteral(".")
                                  : QRegularExpression::escape(c);
        ++at;
    }
    return QRegularExpression(QRegularExpression::anchoredPattern(expression),
                              QRegularExpression::CaseInsensitiveOption |
                                  QRegularExpression::DotMatchesEverythingOption |
                                  QRegularExpression::UseUnicodePropertiesOption);
}

bool IsMatch(const QString &pattern, const QString &text)
{
    return WildcardExpression(pattern).match(text).hasMatch();
}

// Older files

static QString PolishCodePage()
{
    QByteArray bytes;
    for (int code = 0x80; code <= 0xff; ++code)
        bytes += char(code);
    QStringDecoder decoder("windows-1250");
    return decoder(bytes);
}

QString FromPolishCodePage(QString text)
{
    static const QString letters = PolishCodePage();
    for (QChar &c : text) {
        const QChar letter = c >= u'\x80' && c <= u'\xff' ? letters[c.unicode() - 0x80] : c;
        if (letter != QChar::ReplacementCharacter)
            c = letter;
    }
    return text;
}

// Passwords

QString CheckPasswordPolicy(const QString &password, int minLength, int maxLength)
{
    static const struct
    {
        QString Characters;
        QString Missing;
    } classes[] = {
        {"ABCDEFGHIJKLMNOPQRSTUVWXYZ", "Ciąg nie zawiera dużej litery"},
        {"abcdefghijklmnopqrstuvwxyz", "Ciąg nie zawiera małej litery"},
        {"1234567890", "Ciąg nie zawiera cyfry"},
        {"!@#$%^&*()_-.?[]<>", "Ciąg nie zawiera znaku specjalnego"},
    };
    QStringList lacks;
    if (maxLength >= 0 && password.size() > maxLength)
        lacks += QStringLiteral("Ciąg jest za długi");
    else if (password.size() < minLength)
        lacks += QStringLiteral("Ciąg jest za krótki");
    QString allowed;
    for (const auto &one : classes) {
        if (std::none_of(password.begin(), password.end(), [&](QChar c) { return one.Characters.contains(c); }))
            lacks += one.Missing;
        allowed += one.Characters;
    }
    if (!CharsAllIn(password, allowed))
        lacks += QStringLiteral("Ciąg zawiera niedozwolone znaki");
    return lacks.join(u'\n');
}

// Document numbers

static QString NumberingValue(int index, const QVariant &value, int length)
{
    enum TKind { Number, Text, Year };
    static constexpr TKind kinds[] = {Number, Number, Number, Year, Text, Number, Text, Text, Number, Text, Text};
    const TKind kind = index < int(std::size(kinds)) ? kinds[index] : Number;
    const QString text = PlainText(value);
    if (kind == Year)
        return text.right(length);
    const auto number = kind == Number ? ReadNumber(value) : std::nullopt;
    return number ? QString::number(number->ToInt64()).rightJustified(length, u'0') : text;
}

QString FormatNumberingMask(const QString &mask, const QString &placeholders, const QVariantList &values)
{
    static const QRegularExpression placeholder(QStringLiteral(R"(%(\w)\1*)"));
    QString result;
    qsizetype written = 0;
    for (auto found = placeholder.globalMatch(mask); found.hasNext();) {
        const auto one = found.next();
        const qsizetype index = placeholders.indexOf(one.capturedView(1));
        if (index < 0)
            continue;
        result += QStringView(mask).mid(written, one.capturedStart() - written);
        result += NumberingValue(int(index), values.value(index), int(one.capturedLength() - 1));
        written = one.capturedEnd();
    }
    return result + mask.mid(written);
}
