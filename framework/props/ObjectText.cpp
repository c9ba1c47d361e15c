#include "ObjectText.h"

#include "platform/data/TDecimal.h"

static constexpr int LineLength = 64; // of texts
static constexpr int LineDigits = 64; // of bytes
static constexpr int MaxDepth = 100;

static const QString LineEnd = QStringLiteral("\r\n");
static const QString Step = QStringLiteral("  ");

// ---- Writing

static bool StandsForItself(const QString &text, qsizetype i)
{
    const QChar c = text[i];
    if (c.isHighSurrogate())
        return i + 1 < text.size() && text[i + 1].isLowSurrogate();
    if (c.isLowSurrogate())
        return i > 0 && text[i - 1].isHighSurrogate();
    return c >= u' ' && c != u'\'' && (c < u'\x7f' || c > u'\x9f') && c < u'\xfffe';
}

/// Characters that a reader could mistake stand outside the quotes, by their codes. A long text goes over several lines
/// when it is given a line break.
static QString Quoted(const QString &text, const QString &lineBreak)
{
    if (text.isEmpty())
        return QStringLiteral("''");
    const bool long_ = !lineBreak.isEmpty() && text.size() > LineLength;
    QString result = long_ ? lineBreak : QString();
    bool inQuotes = false;
    const auto setQuotes = [&](bool wanted) {
        if (inQuotes != wanted)
            result += '\'';
        inQuotes = wanted;
    };
    qsizetype lineStart = 0;
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (long_ && i - lineStart >= LineLength && !text[i].isLowSurrogate()) {
            setQuotes(false);
            result += " +" + lineBreak;
            lineStart = i;
        }
        const bool itself = StandsForItself(text, i);
        setQuotes(itself);
        result += itself ? QString(text[i]) : '#' + QString::number(text[i].unicode());
    }
    setQuotes(false);
    return result;
}

static QString WithoutZeros(QString number)
{
    if (number.contains('.')) {
        while (number.endsWith('0'))
            number.chop(1);
        if (number.endsWith('.'))
            number.chop(1);
    }
    return number;
}

static QString BytesText(const QString &digits, const QString &lineBreak)
{
    if (lineBreak.isEmpty() || digits.size() < LineDigits)
        return '{' + digits + '}';
    QString result = "{";
    for (qsizetype i = 0; i < digits.size(); i += LineDigits)
        result += lineBreak + digits.mid(i, LineDigits);
    return result + '}';
}

static QString PropertiesText(const TPropNode &object, const QString &indent, const QString &prefix = {});

/// Without an indentation everything stands on one line.
static QString ValueText(const TPropNode &value, const std::optional<QString> &indent)
{
    const QString lineBreak = indent ? LineEnd + *indent + Step : QString();
    switch (value.Kind) {
    case pkNumber:
    case pkWord:
        return value.Text;
    case pkMoney:
        return WithoutZeros((*TDecimal::Parse(value.Text) * 10000).ToString()) + 'c';
    case pkDate:
        return value.Text + 'd';
    case pkSet:
        return '[' + value.Lines.join(", ") + ']';
    case pkBinary:
        return BytesText(value.Text, lineBreak);
    case pkLines: {
        QString text = "(";
        for (const QString &line : value.Lines)
            text += (indent ? lineBreak : " ") + Quoted(line, indent ? lineBreak + Step : QString());
        return text + ')';
    }
    case pkItems: {
        QString text = "<";
        for (const TPropNode &item : value.Nodes)
            text += lineBreak + "item" + LineEnd + PropertiesText(item, *indent + Step + Step) + *indent + Step + "end";
        return text + '>';
    }
    default:
        return Quoted(value.Text, lineBreak);
    }
}

static QString PropertiesText(const TPropNode &object, const QString &indent, const QString &prefix)
{
    QString text;
    for (const TPropNode &node : object.Nodes) {
        const QString name = prefix + node.Name;
        if (node.Kind == pkObject)
            text += PropertiesText(node, indent, name + '.');
        else
            text +=
                indent + name + (node.Kind == pkLines ? ".Strings" : "") + " = " + ValueText(node, indent) + LineEnd;
    }
    return text;
}

static QString Header(const QString &name, const QString &className)
{
    return "object " + (name.isEmpty() ? QString() : name + ": ") + className;
}

static QString ObjectText(const TPropNode &object, const QString &indent)
{
    QString text = indent + Header(object.Name, object.ClassName) + LineEnd + PropertiesText(object, indent + Step);
    for (const TPropNode &child : object.Children)
        text += ObjectText(child, indent + Step);
    return text + indent + "end" + LineEnd;
}

static TPropNode ReadComponent(const TPublished &component, bool withChildren)
{
    TPropNode node = ReadProps(component);
    if (withChildren) {
        for (QObject *const child : component.Children())
            node.Children.push_back(ReadComponent(child, true));
    }
    return node;
}

QString ComponentToText(const TPublished &component, bool withChildren)
{
    return ObjectText(ReadComponent(component, withChildren), {});
}

QString ValueToText(const TPropNode &value)
{
    return ValueText(value, std::nullopt);
}

// ---- Reading

namespace {

class TReader
{
public:
    explicit TReader(const QString &text, qsizetype at = 0) : FText(text), FAt(at) {}

    TPropNode Object();
    TPropNode Value();

private:
    [[noreturn]] void Fail() const;
    /// The next character that is no blank; zero at the end.
    QChar Next();
    bool Take(char c);
    QString Word();
    QString Until(char c);

    void Properties(TPropNode &object);
    void Property(TPropNode &object, const QString &name);
    TPropNode Number();
    TPropNode Items();
    QString String();
    void Run(QString &result);

    const QString &FText;
    qsizetype FAt;
    int FDepth = 0;
};

void TReader::Fail() const
{
    const qsizetype line = QStringView(FText).left(FAt).count(u'\n') + 1;
    throw EPropsError(QStringLiteral("Zapisane ustawienia są uszkodzone (wiersz %1).").arg(line));
}

QChar TReader::Next()
{
    while (FAt < FText.size() && FText[FAt].isSpace())
        ++FAt;
    return FAt < FText.size() ? FText[FAt] : QChar();
}

bool TReader::Take(char c)
{
    if (Next() != QLatin1Char(c))
        return false;
    ++FAt;
    return true;
}

QString TReader::Word()
{
    Next();
    const qsizetype start = FAt;
    while (FAt < FText.size() && (FText[FAt].isLetterOrNumber() || FText[FAt] == '_' || FText[FAt] == '.'))
        ++FAt;
    if (FAt == start)
        Fail();
    return FText.mid(start, FAt - start);
}

QString TReader::Until(char c)
{
    const qsizetype start = FAt;
    FAt = FText.indexOf(QLatin1Char(c), start);
    if (FAt < 0) {
        FAt = FText.size();
        Fail();
    }
    return FText.mid(start, FAt++ - start);
}

TPropNode TReader::Object()
{
    if (++FDepth > MaxDepth)
        Fail();
    TPropNode object;
    object.Kind = pkObject;
    Word(); // object, inherited or inline
    QString header = Until('\n').trimmed();
    if (header.endsWith(']'))
        header = header.left(header.lastIndexOf('[')).trimmed();
    const qsizetype colon = header.lastIndexOf(':');
    object.Name = header.left(qMax<qsizetype>(colon, 0));
    object.ClassName = header.mid(colon + 1).trimmed();
    Properties(object);
    --FDepth;
    return object;
}

void TReader::Properties(TPropNode &object)
{
    static const QStringList objects{"object", "inherited", "inline"};
    for (;;) {
        Next();
        const qsizetype start = FAt;
        const QString name = Word();
        if (Take('=')) {
            Property(object, name);
        } else if (objects.contains(name)) {
            FAt = start;
            object.Children.push_back(Object());
        } else if (name == u"end") {
            return;
        } else {
            Fail();
        }
    }
}

void TReader::Property(TPropNode &object, const QString &name)
{
    TPropNode value = Value();
    QStringList path = name.split('.');
    if (value.Kind == pkLines && path.size() > 1 && path.last() == u"Strings")
        path.removeLast();
    value.Name = path.takeLast();
    TPropNode *owner = &object;
    for (const QString &part : path) {
        if (owner->Nodes.empty() || owner->Nodes.back().Name != part || owner->Nodes.back().Kind != pkObject) {
            owner->Nodes.emplace_back();
            owner->Nodes.back().Name = part;
            owner->Nodes.back().Kind = pkObject;
        }
        owner = &owner->Nodes.back();
    }
    owner->Nodes.push_back(std::move(value));
}

TPropNode TReader::Value()
{
    TPropNode value;
    const QChar first = Next();
    if (first == '\'' || first == '#') {
        value.Kind = pkText;
        value.Text = String();
    } else if (first.isDigit() || first == '-' || first == '+') {
        value = Number();
    } else if (Take('<')) {
        value = Items();
    } else if (Take('(')) {
        value.Kind = pkLines;
        while (!Take(')'))
            value.Lines.append(Next() == '\'' || Next() == '#' ? String() : Word());
    } else if (Take('[')) {
        value.Kind = pkSet;
        while (!Take(']')) {
            value.Lines.append(Word());
            Take(',');
        }
    } else if (Take('{')) {
        value.Kind = pkBinary;
        value.Text = Until('}').remove(QRegularExpression("\\s+"));
    } else {
        value.Kind = pkWord;
        value.Text = Word();
    }
    return value;
}

TPropNode TReader::Number()
{
    static const QRegularExpression form("[-+]?\\d+(?:\\.\\d+)?(?:[eE][-+]?\\d+)?");
    const auto match =
        form.match(FText, FAt, QRegularExpression::NormalMatch, QRegularExpression::AnchorAtOffsetMatchOption);
    if (!match.hasMatch())
        Fail();
    FAt = match.capturedEnd();
    TPropNode value;
    value.Kind = pkNumber;
    value.Text = match.captured();
    const QChar suffix = FAt < FText.size() ? FText[FAt].toLower() : QChar();
    if (suffix == 's' || suffix == 'c' || suffix == 'd')
        ++FAt;
    if (suffix == 'd')
        value.Kind = pkDate;
    if (suffix == 'c') {
        const auto units = TDecimal::Parse(value.Text);
        if (!units)
            Fail();
        value.Kind = pkMoney;
        value.Text = WithoutZeros((*units * TDecimal::FromUnits(1, 4)).ToString());
    }
    return value;
}

TPropNode TReader::Items()
{
    if (++FDepth > MaxDepth)
        Fail();
    TPropNode items;
    items.Kind = pkItems;
    while (!Take('>')) {
        if (Word() != u"item")
            Fail();
        if (Take('['))
            Until(']');
        TPropNode &item = items.Nodes.emplace_back();
        item.Kind = pkObject;
        Properties(item);
    }
    --FDepth;
    return items;
}

QString TReader::String()
{
    QString result;
    for (;;) {
        if (FAt < FText.size() && FText[FAt] == '\'') {
            ++FAt;
            Run(result);
        } else if (FAt < FText.size() && FText[FAt] == '#') {
            const qsizetype start = ++FAt;
            while (FAt < FText.size() && FText[FAt].isDigit())
                ++FAt;
            result += QChar(QStringView(FText).mid(start, FAt - start).toUShort());
        } else {
            const qsizetype end = FAt;
            if (!Take('+')) {
                FAt = end;
                return result;
            }
            Next();
        }
    }
}

void TReader::Run(QString &result)
{
    for (;; ++FAt) {
        if (FAt >= FText.size() || FText[FAt] == '\n')
            Fail();
        if (FText[FAt] != '\'') {
            result += FText[FAt];
            continue;
        }
        ++FAt;
        if (FAt >= FText.size() || FText[FAt] != '\'')
            return;
        // Two quotes mean one. Before a letter beyond ASCII, though, older texts end one run there and begin the next.
        if (FAt + 1 < FText.size() && FText[FAt + 1] >= u'\x80')
            continue;
        result += '\'';
    }
}

} // namespace

static QStringList ReadComponentFrom(const TPublished &component, TPropNode node)
{
    AddDefaults(node, DefaultProps(component.Class()));
    QStringList failed = WriteProps(component, node);
    const QObjectList children = component.Children();
    for (const TPropNode &child : node.Children) {
        for (QObject *const candidate : children) {
            if (candidate->objectName() == child.Name)
                failed += ReadComponentFrom(candidate, child);
        }
    }
    return failed;
}

static void ReadObjectAt(const TPublished &component, const QString &text, qsizetype at)
{
    const QStringList failed = ReadComponentFrom(component, TReader(text, at).Object());
    if (!failed.isEmpty())
        ReportDamagedProps(component.ClassName(), failed.join(", "));
}

void TextToComponent(const TPublished &component, const QString &text)
{
    ReadObjectAt(component, text, 0);
}

/// The line an object begins with. One without a name is known by its class.
static QRegularExpression FirstLine(const QString &name, const char *indent)
{
    return QRegularExpression(QStringLiteral("^%1(?:object|inherited|inline) %2(?::|\\s*$)")
                                  .arg(QLatin1StringView(indent), QRegularExpression::escape(name)),
                              QRegularExpression::MultilineOption);
}

static QString NameOf(const TPublished &component)
{
    return component.Name().isEmpty() ? component.ClassName() : component.Name();
}

bool LoadComponentFromObjectText(const TPublished &component, const QString &text, const QString &name)
{
    const auto found = FirstLine(name.isEmpty() ? NameOf(component) : name, "[ \\t]*").match(text);
    if (found.hasMatch())
        ReadObjectAt(component, text, found.capturedStart());
    return found.hasMatch();
}

QString EnsureObjectTextHeader(const QString &text, const TPublished &component)
{
    const QString header = Header(component.Name(), component.ClassName());
    const qsizetype end = text.indexOf('\n');
    if (QStringView(text).left(end).contains(header))
        return text;
    return header + LineEnd + (end < 0 ? QString() : text.mid(end + 1));
}

QString WithoutObject(const QString &text, const TPublished &component)
{
    static const QRegularExpression lastLine("^end[ \\t]*\\r?(?:\\n|$)", QRegularExpression::MultilineOption);
    const QRegularExpression firstLine = FirstLine(NameOf(component), "");
    QString rest = text;
    for (auto start = firstLine.match(rest); start.hasMatch(); start = firstLine.match(rest)) {
        const auto end = lastLine.match(rest, start.capturedStart());
        rest.remove(start.capturedStart(), (end.hasMatch() ? end.capturedEnd() : rest.size()) - start.capturedStart());
    }
    return rest;
}

TPropNode TextToValue(const QString &text)
{
    return TReader(text).Value();
}
