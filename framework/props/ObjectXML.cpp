#include "ObjectXML.h"

#include <QXmlStreamWriter>

#include "ObjectText.h"
#include "Texts.h"

static constexpr int MaxXmlDepth = 100;

static const QString Root = QStringLiteral("FORM");
static const QString CollectionItems = QStringLiteral("CollectionItems.");
/// Marks values that XML or the rules for plain ones would change: they stand as in an object's text.
static const QString Coded = QStringLiteral("coded");

static const std::pair<const char *, const char *> Escapes[] = {{"<", "&lt;"}, {">", "&gt;"}, {"  ", "$32"}};

// ---- Writing

static QString Escaped(QString text)
{
    for (const auto &[plain, escape] : Escapes)
        text.replace(QLatin1StringView(plain), QLatin1StringView(escape));
    return text;
}

static QString Unescaped(QString text)
{
    for (const auto &[plain, escape] : Escapes)
        text.replace(QLatin1StringView(escape), QLatin1StringView(plain));
    return text;
}

static QString CommaText(const QStringList &lines)
{
    static const QRegularExpression special("[\\x00-\\x20,\"]");
    QStringList words;
    for (const QString &line : lines) {
        const bool quoted = line.contains(special) || (line.isEmpty() && lines.size() == 1);
        words.append(quoted ? '"' + QString(line).replace('"', "\"\"") + '"' : line);
    }
    return words.join(',');
}

/// An item ends at a comma or a blank; one in quotes may hold both.
static QStringList FromCommaText(const QString &text)
{
    QStringList lines;
    const qsizetype end = text.size();
    qsizetype at = 0;
    const auto skipBlanks = [&] {
        while (at < end && text[at] <= u' ')
            ++at;
    };
    for (skipBlanks(); at < end; skipBlanks()) {
        QString line;
        if (text[at] == '"') {
            for (++at; at < end; ++at) {
                if (text[at] == '"' && (++at == end || text[at] != '"'))
                    break;
                line += text[at];
            }
        } else {
            while (at < end && text[at] > u' ' && text[at] != ',')
                line += text[at++];
        }
        lines.append(line);
        skipBlanks();
        if (at < end && text[at] == ',' && ++at == end)
            lines.append(QString());
    }
    return lines;
}

static QString TypedText(const TPropNode &value)
{
    switch (value.Kind) {
    case pkLines:
        return CommaText(value.Lines);
    case pkSet:
        return value.Lines.join(',');
    case pkMoney:
        return value.OfAnyType ? value.Text + 'C' : value.Text;
    case pkNumber:
        return value.OfAnyType && value.Text.contains('.') ? value.Text + 'C' : value.Text;
    case pkDate:
        return value.OfAnyType ? value.Text + 'D' : value.Text;
    case pkText:
        return value.OfAnyType ? ToTypedText(value.Text) : value.Text;
    default:
        return value.Text;
    }
}

/// Whether the plain form would come back as something else.
static bool NeedsCode(const TPropNode &value, const QString &text)
{
    static const QRegularExpression lostInXML("[\\x{0}-\\x{8}\\x{b}-\\x{1f}\\x{fffe}\\x{ffff}]");
    if (value.Kind == pkBinary || (value.Kind == pkWord && value.Text == u"nil"))
        return true;
    if (text.contains(lostInXML) || !text.isValidUtf16())
        return true;
    return value.Kind == pkText && Unescaped(Escaped(text)) != text;
}

static void WriteNode(QXmlStreamWriter &xml, const TPropNode &node);

static void WriteNodes(QXmlStreamWriter &xml, const QString &name, const std::vector<TPropNode> &nodes)
{
    xml.writeStartElement(name);
    for (const TPropNode &node : nodes)
        WriteNode(xml, node);
    xml.writeEndElement();
}

static void WriteNode(QXmlStreamWriter &xml, const TPropNode &node)
{
    if (node.Kind == pkObject) {
        WriteNodes(xml, node.Name, node.Nodes);
        return;
    }
    xml.writeStartElement(node.Name);
    if (node.Kind == pkItems) {
        xml.writeStartElement(CollectionItems);
        for (const TPropNode &item : node.Nodes)
            WriteNodes(xml, item.ClassName, item.Nodes);
        xml.writeEndElement();
    } else {
        const QString text = TypedText(node);
        const bool coded = NeedsCode(node, text);
        if (coded)
            xml.writeAttribute(Coded, "1");
        xml.writeCharacters(coded ? ValueToText(node) : node.Kind == pkLines ? text : Escaped(text));
    }
    xml.writeEndElement();
}

QString ObjectToXML(const TPublished &object)
{
    QString text;
    QXmlStreamWriter xml(&text);
    xml.setAutoFormatting(true);
    xml.setAutoFormattingIndent(2);
    xml.writeStartDocument();
    xml.writeStartElement(Root);
    WriteNodes(xml, object.ClassName(), ReadProps(object).Nodes);
    xml.writeEndDocument();
    if (xml.hasError())
        throw EObjectReaderWriterError(QStringLiteral("Błąd odczytu z obiektu."));
    return text;
}

// ---- Reading

static TPropNode ReadText(const QString &text, bool coded)
{
    if (coded)
        return TextToValue(text);
    TPropNode value;
    value.Text = Unescaped(text);
    value.Lines = FromCommaText(text);
    return value;
}

namespace {

class TXmlReader
{
public:
    explicit TXmlReader(const QString &text) : FXml(text)
    {
        FXml.readNext();
        // Older files call their code page, the Polish one, by this name.
        FOldCodePage = FXml.documentEncoding().compare(u"iso-8859-1", Qt::CaseInsensitive) == 0;
    }

    TPropNode Object(const QString &className);

private:
    TPropNode Node(int depth = 0);
    void Child(TPropNode &owner, int depth);
    QString Decoded(const QString &text) const { return FOldCodePage ? FromPolishCodePage(text) : text; }

    QXmlStreamReader FXml;
    bool FOldCodePage;
};

TPropNode TXmlReader::Object(const QString &className)
{
    TPropNode object;
    FXml.readNextStartElement();
    while (FXml.readNextStartElement()) {
        if (FXml.name() == className)
            object = Node();
        else
            FXml.skipCurrentElement();
    }
    if (FXml.hasError())
        throw EObjectReaderWriterError(QStringLiteral("Błąd zapisu do obiektu."));
    return object;
}

TPropNode TXmlReader::Node(int depth)
{
    if (depth > MaxXmlDepth)
        FXml.raiseError();
    const QString name = FXml.name().toString();
    const bool coded = FXml.attributes().hasAttribute(Coded);
    TPropNode node;
    QString text;
    while (!FXml.atEnd() && FXml.readNext() != QXmlStreamReader::EndElement) {
        if (FXml.isStartElement())
            Child(node, depth + 1);
        else if (FXml.isCharacters())
            text += FXml.text();
    }
    if (node.Kind == pkPlain)
        node = ReadText(Decoded(text), coded);
    node.Name = name;
    return node;
}

void TXmlReader::Child(TPropNode &owner, int depth)
{
    TPropNode child = Node(depth);
    owner.Kind = child.Name == CollectionItems ? pkItems : pkObject;
    if (owner.Kind == pkItems)
        owner.Nodes = std::move(child.Nodes);
    else
        owner.Nodes.push_back(std::move(child));
}

} // namespace

void XMLToObject(const TPublished &object, const QString &xml)
{
    const QStringList failed = WriteProps(object, TXmlReader(xml).Object(object.ClassName()));
    if (!failed.isEmpty())
        ReportDamagedProps(object.ClassName(), failed.join(", "));
}
