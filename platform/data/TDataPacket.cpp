#include "TDataPacket.h"

#include <QDataStream>
#include <QRegularExpression>
#include <QVariantList>
#include <QXmlStreamReader>
#include <QXmlStreamWriter>

#include "EError.h"
#include "Formats.h"
#include "TRowStore.h"

namespace {

constexpr quint32 BinaryMark = 0x56445031;
constexpr auto BinaryVersion = QDataStream::Qt_6_4;

[[noreturn]] void RaiseUnreadable()
{
    throw EDatabaseError(QStringLiteral("To nie są zapisane dane albo są one uszkodzone."));
}

/// What values are called in an XML packet.
struct TTypeName
{
    TFieldType Type;
    const char *Name;
    const char *SubType;
};
constexpr TTypeName TypeNames[] = {
    {ftString, "string", ""},    {ftInteger, "i4", ""},         {ftSmallint, "i2", ""},
    {ftLargeint, "i8", ""},      {ftBoolean, "boolean", ""},    {ftFloat, "r8", ""},
    {ftCurrency, "r8", "Money"}, {ftFMTBcd, "fixed", ""},       {ftDate, "date", ""},
    {ftTime, "time", ""},        {ftDateTime, "dateTime", ""},  {ftTimeStamp, "dateTime", "TimeStamp"},
    {ftMemo, "bin.hex", "Text"}, {ftBlob, "bin.hex", "Binary"},
};

// A changed row in an XML packet: its state, and what it was before.
constexpr int RowStates[] = {0, 8, 4, 2}; // by TUpdateStatus
const QString StateAttribute = QStringLiteral("RowState");
const QString OriginalElement = QStringLiteral("ORIGINAL");

bool HasOriginal(TUpdateStatus status)
{
    return status == usModified || status == usDeleted;
}

QVariantList OriginalOf(const TRowStore &rows, TRowId row)
{
    QVariantList values;
    for (int i = 0; i < rows.Columns().size(); ++i)
        values += rows.OldValue(row, i);
    return values;
}

/// All but those that left no change behind.
std::vector<TRowId> RowsToSave(const TRowStore &rows)
{
    std::vector<TRowId> saved;
    std::copy_if(rows.Order().begin(), rows.Order().end(), std::back_inserter(saved),
                 [&](TRowId row) { return rows.Exists(row) || rows.Status(row) == usDeleted; });
    return saved;
}

// Binary

QByteArray BytesOf(const QVariant &value)
{
    if (value.isNull())
        return {};
    const QByteArray bytes = value.typeId() == QMetaType::QByteArray ? value.toByteArray() : PlainText(value).toUtf8();
    return bytes.isNull() ? QByteArray("") : bytes;
}

void WriteValues(QDataStream &stream, const QVariantList &values)
{
    for (const QVariant &value : values)
        stream << BytesOf(value);
}

QVariantList ReadValues(QDataStream &stream, const QList<TRowStore::TColumn> &columns)
{
    QVariantList values;
    for (const TRowStore::TColumn &column : columns) {
        QByteArray bytes;
        stream >> bytes;
        values +=
            TSqlResult::Decode(column.Type, {bytes.isNull() ? nullptr : bytes.constData(), quint32(bytes.size())});
    }
    return values;
}

std::shared_ptr<TRowStore> ReadBinary(const QByteArray &packet)
{
    QDataStream stream(packet);
    stream.setVersion(BinaryVersion);
    quint32 mark, columnCount, rowCount;
    stream >> mark >> columnCount >> rowCount;
    QList<TRowStore::TColumn> columns;
    for (quint32 i = 0; i < columnCount && stream.status() == QDataStream::Ok; ++i) {
        TRowStore::TColumn column;
        qint32 type, size;
        stream >> column.Name >> type >> size;
        column.Type = TFieldType(std::clamp<int>(type, ftUnknown, ftBlob));
        column.Size = size;
        columns += column;
    }
    const auto rows = std::make_shared<TRowStore>(columns);
    for (quint32 i = 0; i < rowCount && stream.status() == QDataStream::Ok; ++i) {
        quint8 status;
        stream >> status;
        const QVariantList values = ReadValues(stream, columns);
        if (status > usDeleted)
            RaiseUnreadable();
        rows->Restore(values, HasOriginal(TUpdateStatus(status)) ? ReadValues(stream, columns) : QVariantList(),
                      TUpdateStatus(status));
    }
    if (stream.status() != QDataStream::Ok || columns.isEmpty())
        RaiseUnreadable();
    return rows;
}

// XML

/// Names under which the columns stand as attributes: each once, and without characters that XML refuses there.
QStringList AttributeNames(const QList<TRowStore::TColumn> &columns)
{
    static const QRegularExpression refused(QStringLiteral("^(?=\\d)|\\W"),
                                            QRegularExpression::UseUnicodePropertiesOption);
    QStringList names;
    for (const TRowStore::TColumn &column : columns) {
        const QString name = QString(column.Name).replace(refused, QStringLiteral("_"));
        QString free = name;
        for (int i = 2; free.isEmpty() || names.contains(free); ++i)
            free = name + QString::number(i);
        names += free;
    }
    return names;
}

void WriteField(QXmlStreamWriter &xml, const TRowStore::TColumn &column, const QString &attribute)
{
    const TFieldType type = column.Type == ftUnknown ? ftString : column.Type;
    const auto &name = *std::find_if(std::begin(TypeNames), std::end(TypeNames),
                                     [type](const TTypeName &candidate) { return candidate.Type == type; });
    xml.writeEmptyElement(QStringLiteral("FIELD"));
    if (attribute != column.Name)
        xml.writeAttribute(QStringLiteral("fieldname"), column.Name);
    xml.writeAttribute(QStringLiteral("attrname"), attribute);
    xml.writeAttribute(QStringLiteral("fieldtype"), QLatin1String(name.Name));
    if (*name.SubType)
        xml.writeAttribute(QStringLiteral("SUBTYPE"), QLatin1String(name.SubType));
    if (column.Size > 0)
        xml.writeAttribute(type == ftFMTBcd ? QStringLiteral("DECIMALS") : QStringLiteral("WIDTH"),
                           QString::number(column.Size));
}

TRowStore::TColumn ReadField(const QXmlStreamAttributes &attributes)
{
    const auto text = [&](const char *name) { return attributes.value(QLatin1String(name)); };
    TRowStore::TColumn column{
        .Name = text(attributes.hasAttribute(u"fieldname"_qs) ? "fieldname" : "attrname").toString(), .Type = ftString};
    bool exact = false;
    for (const TTypeName &name : TypeNames)
        if (!exact && text("fieldtype") == QLatin1String(name.Name)) {
            exact = text("SUBTYPE") == QLatin1String(name.SubType);
            if (exact || column.Type == ftString)
                column.Type = name.Type;
        }
    column.Size = text(column.Type == ftFMTBcd ? "DECIMALS" : "WIDTH").toInt();
    return column;
}

/// XML has no place for control characters.
QString Printable(QString text)
{
    return text.removeIf([](QChar c) { return c < u' ' && c != u'\n' && c != u'\r' && c != u'\t'; });
}

void WriteValues(QXmlStreamWriter &xml, const QStringList &attributes, const QVariantList &values)
{
    for (qsizetype i = 0; i < attributes.size(); ++i)
        if (values[i].typeId() == QMetaType::QByteArray)
            xml.writeAttribute(attributes[i], QString::fromLatin1(values[i].toByteArray().toBase64()));
        else if (!values[i].isNull())
            xml.writeAttribute(attributes[i], Printable(PlainText(values[i])));
}

void WriteRow(QXmlStreamWriter &xml, const QStringList &attributes, const TRowStore &rows, TRowId row)
{
    const TUpdateStatus status = rows.Status(row);
    xml.writeStartElement(QStringLiteral("ROW"));
    if (status != usUnmodified)
        xml.writeAttribute(StateAttribute, QString::number(RowStates[status]));
    WriteValues(xml, attributes, rows.Values(row));
    if (HasOriginal(status)) {
        xml.writeStartElement(OriginalElement);
        WriteValues(xml, attributes, OriginalOf(rows, row));
        xml.writeEndElement();
    }
    xml.writeEndElement();
}

QVariantList ReadValues(const QXmlStreamAttributes &read, const QStringList &attributes,
                        const QList<TRowStore::TColumn> &columns)
{
    QVariantList values(columns.size());
    for (qsizetype i = 0; i < columns.size(); ++i) {
        if (!read.hasAttribute(attributes[i]))
            continue;
        const QString text = read.value(attributes[i]).toString();
        values[i] = columns[i].Type == ftBlob ? QVariant(QByteArray::fromBase64(text.toLatin1())) : QVariant(text);
        if (!ConvertValue(values[i], columns[i].Type))
            RaiseUnreadable();
    }
    return values;
}

void ReadRow(QXmlStreamReader &xml, const QStringList &attributes, TRowStore &rows)
{
    const int state = xml.attributes().value(StateAttribute).toInt();
    const auto known = std::find(std::begin(RowStates), std::end(RowStates), state);
    if (known == std::end(RowStates))
        RaiseUnreadable();
    const QVariantList values = ReadValues(xml.attributes(), attributes, rows.Columns());
    QVariantList original;
    while (xml.readNextStartElement()) {
        if (xml.name() == OriginalElement)
            original = ReadValues(xml.attributes(), attributes, rows.Columns());
        xml.skipCurrentElement();
    }
    rows.Restore(values, original, TUpdateStatus(known - std::begin(RowStates)));
}

std::shared_ptr<TRowStore> ReadXml(const QByteArray &packet)
{
    QXmlStreamReader xml(packet);
    QList<TRowStore::TColumn> columns;
    QStringList attributes;
    std::shared_ptr<TRowStore> rows;
    while (!xml.atEnd()) {
        if (xml.readNext() != QXmlStreamReader::StartElement)
            continue;
        if (xml.name() == u"FIELD") {
            columns += ReadField(xml.attributes());
            attributes += xml.attributes().value(QStringLiteral("attrname")).toString();
        } else if (xml.name() == u"ROWDATA")
            rows = std::make_shared<TRowStore>(columns);
        else if (xml.name() == u"ROW" && rows)
            ReadRow(xml, attributes, *rows);
    }
    if (xml.hasError() || !rows || columns.isEmpty())
        RaiseUnreadable();
    return rows;
}

} // namespace

QByteArray WriteBinaryPacket(const TRowStore &rows)
{
    QByteArray packet;
    QDataStream stream(&packet, QIODevice::WriteOnly);
    stream.setVersion(BinaryVersion);
    const std::vector<TRowId> saved = RowsToSave(rows);
    stream << BinaryMark << quint32(rows.Columns().size()) << quint32(saved.size());
    for (const TRowStore::TColumn &column : rows.Columns())
        stream << column.Name << qint32(column.Type) << qint32(column.Size);
    for (const TRowId row : saved) {
        stream << quint8(rows.Status(row));
        WriteValues(stream, rows.Values(row));
        if (HasOriginal(rows.Status(row)))
            WriteValues(stream, OriginalOf(rows, row));
    }
    return packet;
}

QString WriteXmlPacket(const TRowStore &rows)
{
    QString packet = QStringLiteral("<?xml version=\"1.0\" standalone=\"yes\"?>  ");
    QXmlStreamWriter xml(&packet);
    const QStringList attributes = AttributeNames(rows.Columns());
    xml.writeStartElement(QStringLiteral("DATAPACKET"));
    xml.writeAttribute(QStringLiteral("Version"), QStringLiteral("2.0"));
    xml.writeStartElement(QStringLiteral("METADATA"));
    xml.writeStartElement(QStringLiteral("FIELDS"));
    for (qsizetype i = 0; i < attributes.size(); ++i)
        WriteField(xml, rows.Columns()[i], attributes[i]);
    xml.writeEndElement();
    xml.writeEmptyElement(QStringLiteral("PARAMS"));
    xml.writeEndElement();
    xml.writeStartElement(QStringLiteral("ROWDATA"));
    for (const TRowId row : RowsToSave(rows))
        WriteRow(xml, attributes, rows, row);
    xml.writeEndDocument();
    return packet.trimmed();
}

std::shared_ptr<TRowStore> ReadPacket(const QByteArray &packet)
{
    return packet.trimmed().startsWith('<') ? ReadXml(packet) : ReadBinary(packet);
}
