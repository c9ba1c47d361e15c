#include "TUpodobania.h"

#include "PublishedProps.h"
#include "TDProfile.h"

#include "platform/data/EError.h"

static const QDate FirstDay(1899, 12, 30);

static const QString EmptyPacket =
    QStringLiteral("<?xml version=\"1.0\" standalone=\"yes\"?>  <DATAPACKET Version=\"2.0\"><METADATA><FIELDS>"
                   "<FIELD attrname=\"Name\" fieldtype=\"string\" WIDTH=\"250\"/>"
                   "<FIELD attrname=\"Value\" fieldtype=\"string\" WIDTH=\"32000\"/>"
                   "<FIELD attrname=\"Type\" fieldtype=\"i4\"/>"
                   "<FIELD attrname=\"ValueList\" fieldtype=\"bin.hex\" SUBTYPE=\"Text\"/>"
                   "<FIELD attrname=\"ValueList2\" fieldtype=\"string\" WIDTH=\"250\"/>"
                   "<FIELD attrname=\"EditType\" fieldtype=\"i4\"/>"
                   "<FIELD attrname=\"ValueMemo\" fieldtype=\"bin.hex\" SUBTYPE=\"Text\"/>"
                   "<FIELD attrname=\"ValueBlob\" fieldtype=\"bin.hex\" SUBTYPE=\"Binary\"/>"
                   "<FIELD attrname=\"Adres\" fieldtype=\"string\" WIDTH=\"38\"/>"
                   "</FIELDS><PARAMS/></METADATA><ROWDATA></ROWDATA></DATAPACKET>");

TUpodobania::TUpodobania(int type, const QString &idStored) : TProfileStored(type, idStored)
{
    FValues.SetXMLData(EmptyPacket);
    FValues.SetLogChanges(false);
}

void TUpodobania::SetPropsText(const QString &text)
{
    try {
        TClientDataSet stored;
        stored.SetXMLData(text);
        FValues.EmptyDataSet();
        FValues.AppendRows(stored);
    } catch (const EDatabaseError &error) {
        ReportDamagedProps(Stored_IdStored, error.Message());
    }
}

static QString DaysOf(QDate date)
{
    return date.isValid() ? QString::number(FirstDay.daysTo(date)) : QString();
}

static const char *ValueField(TPreferenceType type)
{
    return type == upMemo || type == upFont ? "ValueMemo" : type == upBlob ? "ValueBlob" : "Value";
}

/// Leaves the row of that name open for changes.
void TUpodobania::EditRow(const QString &name)
{
    if (FValues.Locate("Name", name)) {
        FValues.Edit();
    } else {
        FValues.Append();
        FValues["Name"]->SetValue(name);
    }
}

void TUpodobania::DefineValue(const QString &name, TPreferenceType type, const QStringList &lines)
{
    EditRow(name);
    FValues["Type"]->SetValue(type);
    FValues["ValueList"]->SetValue(lines.join("\r\n"));
    FValues.Post();
}

void TUpodobania::Write(const QString &name, TPreferenceType type, const QVariant &value)
{
    EditRow(name);
    if (FValues["Type"]->IsNull())
        FValues["Type"]->SetValue(type);
    FValues[ValueField(type)]->SetValue(value);
    FValues.Post();
}

QString TUpodobania::Read(const QString &name, TPreferenceType type, const QString &value)
{
    const QVariant stored = FValues.Lookup("Name", name, ValueField(type));
    if (stored.isValid())
        return stored.toString();
    Write(name, type, value);
    return value;
}

int TUpodobania::ReadInteger(const QString &name, int value)
{
    bool isNumber = false;
    const int stored = Read(name, upChoice, QString::number(value)).toInt(&isNumber);
    return isNumber ? stored : value;
}

bool TUpodobania::ReadBool(const QString &name, bool value)
{
    bool isNumber = false;
    const int stored = Read(name, upBool, value ? "1" : "0").toInt(&isNumber);
    return isNumber ? stored != 0 : value;
}

TDecimal TUpodobania::ReadFloat(const QString &name, const TDecimal &value)
{
    return TDecimal::Parse(Read(name, upFloat, value.ToString())).value_or(value);
}

QDate TUpodobania::ReadDate(const QString &name, QDate value)
{
    bool isNumber = false;
    const double days = Read(name, upDate, DaysOf(value)).toDouble(&isNumber);
    return isNumber ? FirstDay.addDays(qint64(days)) : QDate();
}

void TUpodobania::WriteDate(const QString &name, QDate value)
{
    Write(name, upDate, DaysOf(value));
}

/// One number: red in its lowest byte, then green and blue.
static QString NumberOf(const QColor &colour)
{
    return colour.isValid() ? QString::number(colour.red() | colour.green() << 8 | colour.blue() << 16) : QString();
}

QColor TUpodobania::ReadColor(const QString &name, const QColor &value)
{
    bool isNumber = false;
    const int stored = Read(name, upColor, NumberOf(value)).toInt(&isNumber);
    return isNumber && stored >= 0 ? QColor(stored & 0xff, stored >> 8 & 0xff, stored >> 16 & 0xff) : value;
}

void TUpodobania::WriteColor(const QString &name, const QColor &value)
{
    Write(name, upColor, NumberOf(value));
}

QFont TUpodobania::ReadFont(const QString &name, const QFont &value)
{
    QFont stored;
    const QString text = Read(name, upFont, value.toString());
    return !text.isEmpty() && stored.fromString(text) ? stored : value;
}

QByteArray TUpodobania::ReadBlob(const QString &name) const
{
    return FValues.Lookup("Name", name, ValueField(upBlob)).toByteArray();
}

bool TUpodobania::Edit()
{
    return ProfileDialogs && ProfileDialogs->EditPreferences(*this);
}
