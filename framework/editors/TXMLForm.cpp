#include "TXMLForm.h"

#include "framework/props/Files.h"
#include "framework/props/PublishedProps.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"

// The definition

static QStringList Entries(const QString &list)
{
    return list.isEmpty() ? QStringList() : list.split(QLatin1Char(';'));
}

TChoices TRepFieldPropsItem::Choices() const
{
    const QStringList texts = Entries(ListItems.isEmpty() ? ListValues : ListItems),
                      values = ListValues.isEmpty() ? texts : Entries(ListValues);
    TChoices choices;
    for (int i = 0; i < qMin(texts.size(), values.size()); ++i)
        choices += {values[i], texts[i], {}};
    return choices;
}

QString TSectionItem::Caption() const
{
    QStringList parts{Number, Title};
    parts.removeAll(QString());
    return parts.join(QStringLiteral(". "));
}

/// Attributes are named as the properties they stand for; a missing one leaves the property as it is.
static void ReadAttributes(const TPublished &item, const QDomElement &element)
{
    for (const QMetaProperty &property : item.Properties()) {
        const QString name = QString::fromLatin1(property.name());
        if (!element.hasAttribute(name))
            continue;
        const QString text = element.attribute(name);
        bool isNumber = false;
        const int number = text.toInt(&isNumber);
        if (property.typeId() == QMetaType::Bool) {
            static const QStringList yes{QStringLiteral("true"), QStringLiteral("1"), QStringLiteral("-1")};
            item.Write(property, yes.contains(text.toLower()));
        } else if (isNumber && property.typeId() == QMetaType::fromType<TAlignment>().id()) {
            item.Write(property, QVariant::fromValue(TAlignment(number)));
        } else if (std::optional<TPropNode> node = ReadProp(item, property)) {
            node->Text = text;
            node->Lines = {text};
            WriteProp(item, property, *node);
        }
    }
}

static QList<QDomElement> ElementsOf(const QDomElement &parent)
{
    QList<QDomElement> elements;
    for (QDomElement element = parent.firstChildElement(); !element.isNull(); element = element.nextSiblingElement())
        elements += element;
    return elements;
}

template <class TItem>
static std::vector<TItem> ReadItems(const QDomElement &parent)
{
    std::vector<TItem> items;
    for (const QDomElement &element : ElementsOf(parent))
        ReadAttributes(&items.emplace_back(), element);
    return items;
}

static std::vector<TSectionItem> ReadSections(const QDomElement &parent)
{
    std::vector<TSectionItem> sections;
    for (const QDomElement &element : ElementsOf(parent)) {
        if (element.tagName() != u"SECTION")
            continue;
        TSectionItem &section = sections.emplace_back();
        const QString number = QString::number(sections.size());
        section.Number = element.attribute(QStringLiteral("Number"), number);
        section.Title = element.attribute(QStringLiteral("Title"), QStringLiteral("Section ") + number);
        section.Fields = ReadItems<TEditFieldItem>(element.firstChildElement(QStringLiteral("EDITFIELDS")));
        section.SubSections = ReadSections(element);
    }
    return sections;
}

void TXMLForm::LoadFromFile(const QString &name, bool keepData)
{
    QFile file(FindReportFile(name, false, true));
    if (file.open(QIODevice::ReadOnly))
        LoadFromText(QString::fromUtf8(file.readAll()), keepData);
}

void TXMLForm::LoadFromText(const QString &text, bool keepData)
{
    QDomDocument document;
    QString reason;
    int line = 0;
    if (!document.setContent(text, &reason, &line))
        throw EError(QStringLiteral("Definicja formularza jest uszkodzona (wiersz %1): %2").arg(line).arg(reason));
    const QString values = keepData && StoreDataPacket ? GetDataPacket() : QString();
    FDocument = document;
    const QDomElement root = FDocument.documentElement();
    const QDomElement settings = root.firstChildElement(QStringLiteral("SETTINGS"));
    Title = settings.attribute(QStringLiteral("Title"), Title);
    Grupa = settings.attribute(QStringLiteral("Grupa"), Grupa);
    FormId = settings.attribute(QStringLiteral("FormId"), FormId);
    if (const QDomElement fields = root.firstChildElement(QStringLiteral("FIELDS")); !fields.isNull())
        Fields = ReadItems<TRepFieldPropsItem>(fields);
    if (const QDomElement sections = root.firstChildElement(QStringLiteral("SECTIONS")); !sections.isNull())
        Sections = ReadSections(sections);
    if (!values.isEmpty())
        SetDataPacket(values);
}

TRepFieldPropsItem *TXMLForm::FindField(const QString &name)
{
    for (TRepFieldPropsItem &field : Fields)
        if (field.FieldName.compare(name, Qt::CaseInsensitive) == 0)
            return &field;
    return nullptr;
}

// The values

QString TXMLForm::GetDataPacket() const
{
    if (!StoreDataPacket)
        return FDetachedPacket;
    const QDomElement data = FDocument.documentElement().firstChildElement(QStringLiteral("DATA"));
    QString text;
    if (QTextStream stream(&text); !data.firstChildElement().isNull())
        data.firstChildElement().save(stream, 1);
    return text;
}

void TXMLForm::SetDataPacket(const QString &packet)
{
    if (!StoreDataPacket) {
        FDetachedPacket = packet;
        return;
    }
    QDomElement data = FDocument.documentElement().firstChildElement(QStringLiteral("DATA"));
    QDomDocument values;
    if (data.isNull() || (!packet.isEmpty() && !values.setContent(packet)))
        return;
    while (data.hasChildNodes())
        data.removeChild(data.firstChild());
    if (!packet.isEmpty())
        data.appendChild(FDocument.importNode(values.documentElement(), true));
}

static TField *NewField(TFieldType type)
{
    switch (type) {
    case ftString:
        return new TStringField;
    case ftInteger:
        return new TIntegerField;
    case ftFloat:
        return new TFloatField;
    case ftDate:
        return new TDateField;
    case ftDateTime:
        return new TDateTimeField;
    default:
        return new TField(type);
    }
}

void TXMLForm::BuildDataSetFields(TClientDataSet &values) const
{
    if (Fields.empty())
        return;
    values.Close();
    values.ClearFields();
    for (const TRepFieldPropsItem &item : Fields) {
        TField *const field = NewField(item.DataType);
        field->SetFieldName(item.FieldName);
        if (item.DataType == ftString)
            field->SetSize(item.Size);
        field->SetReadOnly(item.ReadOnly);
        field->SetVisible(item.Visible);
        field->SetTag(item.Tag);
        field->SetDisplayLabel(item.Label());
        field->SetDisplayWidth(item.DisplayWidth);
        field->SetDisplayFormat(item.DisplayFormat);
        if (field->IsNumeric())
            field->SetEditFormat(item.EditFormat.isEmpty() && !item.DisplayFormat.isEmpty() ? QStringLiteral("#0.#")
                                                                                            : item.EditFormat);
        field->SetDataSet(&values);
    }
    values.CreateDataSet();
}

/// Fields that the other form has by the same name; a text cut to what fits now is better than a form that won't open.
static void CopyRow(const TDataSet &from, TDataSet &to)
{
    to.Append();
    for (TField *const field : to.Fields()) {
        const TField *const source = from.FindField(field->FieldName());
        if (!source || source->IsNull())
            continue;
        QVariant value = source->Value();
        if (field->DataType() == ftString && field->Size() > 0)
            value = PlainText(value).left(field->Size());
        if (ConvertValue(value, field->DataType()))
            field->SetValue(value);
    }
    to.Post();
}

void TXMLForm::LoadIntoDataSet(TClientDataSet &values) const
{
    BuildDataSetFields(values);
    if (const QString packet = GetDataPacket(); !packet.isEmpty()) {
        TClientDataSet stored;
        stored.SetXMLData(packet);
        ReadEachRow(stored, [&] { CopyRow(stored, values); });
    }
    values.MergeChangeLog();
    values.First();
}

void TXMLForm::SaveFromDataSet(TClientDataSet &values)
{
    values.CheckBrowseMode();
    values.MergeChangeLog();
    SetDataPacket(values.XMLData());
}

// Values as rows

/// The column of xml_form_values that holds a field's value besides its text, and how the type is written there.
struct TValueColumn
{
    TFieldType Type;
    int Number;
    const char *Name, *Column;
};
static constexpr TValueColumn ValueColumns[] = {
    {ftString, 1, "ftString", nullptr},
    {ftSmallint, 2, "ftSmallint", "ftInteger"},
    {ftInteger, 3, "ftInteger", "ftInteger"},
    {ftBoolean, 5, "ftBoolean", nullptr},
    {ftFloat, 6, "ftFloat", "ftFloat"},
    {ftCurrency, 7, "ftCurrency", "ftFloat"},
    {ftFMTBcd, 37, "ftFMTBcd", "ftFloat"},
    {ftDate, 9, "ftDate", "ftDateTime"},
    {ftTime, 10, "ftTime", nullptr},
    {ftDateTime, 11, "ftDateTime", "ftDateTime"},
    {ftTimeStamp, 36, "ftTimeStamp", "ftDateTime"},
    {ftBlob, 15, "ftBlob", "ftBlob"},
    {ftMemo, 16, "ftMemo", "ftBlob"},
};

static const TValueColumn &ColumnOf(TFieldType type)
{
    const auto *const found = std::find_if(std::begin(ValueColumns), std::end(ValueColumns),
                                           [type](const auto &one) { return one.Type == type; });
    return found == std::end(ValueColumns) ? ValueColumns[0] : *found;
}

void TXMLForm::ExportValues(TDataSet &rows) const
{
    TClientDataSet values;
    LoadIntoDataSet(values);
    values.Last();
    for (const TField *const field : values.Fields()) {
        const TValueColumn &column = ColumnOf(field->DataType());
        if (rows.Locate("Pak_FieldName", field->FieldName(), loCaseInsensitive)) {
            rows.Edit();
        } else {
            rows.Append();
            rows["Pak_FieldName"]->SetValue(field->FieldName());
        }
        rows["Pak_DataType"]->SetValue(column.Number);
        rows["Pak_FieldType"]->SetValue(QString::fromLatin1(column.Name));
        if (column.Column)
            rows[QString::fromLatin1(column.Column)]->SetValue(field->Value());
        rows["ftString"]->SetValue(PlainText(field->Value()));
        rows.Post();
    }
}

void TXMLForm::ImportValues(TDataSet &rows)
{
    TClientDataSet values;
    BuildDataSetFields(values);
    values.Append();
    ReadEachRow(rows, [&] {
        TField *const field = values.FindField(rows["Pak_FieldName"]->AsString());
        if (!field)
            return;
        // The text holds every value exactly; long ones stand apart.
        QVariant value = rows[field->IsBlob() ? "ftBlob" : "ftString"]->Value();
        if (ConvertValue(value, field->DataType()))
            field->SetValue(value);
    });
    values.Post();
    SaveFromDataSet(values);
}

QStringList TXMLForm::Differences(const TXMLForm &other) const
{
    TClientDataSet own, others;
    LoadIntoDataSet(own);
    other.LoadIntoDataSet(others);
    QStringList lines;
    for (const TField *const field : own.Fields()) {
        const TField *const same = others.FindField(field->FieldName());
        const QString before = field->DisplayText(), after = same ? same->DisplayText() : QString();
        if (before != after)
            lines += QStringLiteral("%1: %2 -> %3").arg(field->DisplayLabel(), before, after);
    }
    return lines;
}

// What the window knows

void TXMLForm::PrepareLookups()
{
    for (TRepFieldPropsItem &field : Fields)
        if (Provider && !field.LookUpSource.isEmpty())
            Provider->ProvideLookup(field);
}

void TXMLForm::InitRecords(TClientDataSet &values) const
{
    const bool isNew = values.IsEmpty();
    if (isNew) {
        values.Append();
        for (const TRepFieldPropsItem &item : Fields)
            if (TField *const field = values.FieldByName(item.FieldName);
                !item.DefaultValue.isEmpty() && field->AsString().isEmpty())
                field->SetText(item.DefaultValue);
        values.Post();
    }
    if (Provider)
        ForEachRow(values, [&] { Provider->InitRecord(values, isNew); });
    values.First();
}
