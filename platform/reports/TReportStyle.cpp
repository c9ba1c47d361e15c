#include "TReportStyle.h"

#include <QXmlStreamWriter>

#include "EReportError.h"
#include "ReportProperties.h"

namespace {

template <class T>
auto *FindByName(T &items, const QString &name)
{
    const auto found = std::find_if(items.begin(), items.end(), [&name](const auto &item) {
        return item.Name.compare(name, Qt::CaseInsensitive) == 0;
    });
    return found == items.end() ? nullptr : &*found;
}

QString AttributeText(const QMetaProperty &property, const void *gadget)
{
    const QVariant value = property.readOnGadget(gadget);
    if (property.isFlagType())
        return QString::fromLatin1(property.enumerator().valueToKeys(value.toInt())).replace(u'|', u' ');
    if (property.typeId() == QMetaType::Bool)
        return value.toBool() ? QStringLiteral("yes") : QStringLiteral("no");
    if (property.typeId() == QMetaType::QColor)
        return value.value<QColor>().isValid() ? value.value<QColor>().name() : QString();
    return value.toString();
}

} // namespace

QFont TReportLook::Font() const
{
    QFont font(FontName);
    font.setPointSizeF(FontSize);
    font.setBold(Bold);
    font.setItalic(Italic);
    font.setUnderline(Underline);
    return font;
}

void TReportLook::SetFont(const QFont &font)
{
    FontName = font.family();
    if (font.pointSizeF() > 0)
        FontSize = font.pointSizeF();
    Bold = font.bold();
    Italic = font.italic();
    Underline = font.underline();
}

TReportStyle *TReportStyles::Find(const QString &name)
{
    return FindByName(Items, name);
}

const TReportStyle *TReportStyles::Find(const QString &name) const
{
    return FindByName(Items, name);
}

TReportStyles *TReportStyleSheet::Find(const QString &name)
{
    return FindByName(Sets, name);
}

void TReportStyleSheet::LoadFromFile(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        throw EReportError(QStringLiteral("Nie można otworzyć pliku %1: %2").arg(fileName, file.errorString()));
    LoadFromText(QString::fromUtf8(file.readAll()));
}

void TReportStyleSheet::LoadFromText(const QString &text)
{
    QList<TReportStyles> sets;
    QXmlStreamReader xml(text);
    while (!xml.atEnd()) {
        if (xml.readNext() != QXmlStreamReader::StartElement)
            continue;
        if (xml.name() == QLatin1String("Styles")) {
            sets += TReportStyles{xml.attributes().value("Name").toString(), {}};
        } else if (xml.name() == QLatin1String("Style") && !sets.isEmpty()) {
            TReportStyle style;
            for (const QXmlStreamAttribute &attribute : xml.attributes())
                SetGadgetProperty(TReportStyle::staticMetaObject, &style, attribute.name().toString(),
                                  attribute.value().toString());
            sets.last().Items += style;
        }
    }
    if (xml.hasError() || sets.isEmpty())
        throw EReportError(QStringLiteral("Nie można odczytać stylów wydruku. %1").arg(xml.errorString()));
    Sets = sets;
}

QString TReportStyleSheet::ToText() const
{
    QString text;
    QXmlStreamWriter xml(&text);
    xml.setAutoFormatting(true);
    xml.writeStartElement("StyleSheet");
    for (const TReportStyles &set : Sets) {
        xml.writeStartElement("Styles");
        xml.writeAttribute("Name", set.Name);
        for (const TReportStyle &style : set.Items) {
            xml.writeEmptyElement("Style");
            const QMetaObject &type = TReportStyle::staticMetaObject;
            for (int i = type.propertyCount() - 1; i >= 0; --i)
                xml.writeAttribute(type.property(i).name(), AttributeText(type.property(i), &style));
        }
        xml.writeEndElement();
    }
    xml.writeEndElement();
    return text;
}
