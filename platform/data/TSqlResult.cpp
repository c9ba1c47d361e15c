#include "TSqlResult.h"

#include <mysql.h>

#include "EError.h"
#include "TDecimal.h"

namespace {

/// Without TZ the C library looks whether /etc/localtime has changed for every single moment that is decoded, which
/// takes ten times as long as the decoding.
[[maybe_unused]] const bool TimeZoneStays = qEnvironmentVariableIsSet("TZ") || qputenv("TZ", ":/etc/localtime");

constexpr unsigned BinaryCharset = 63;
constexpr int BytesPerCharacter = 4; // utf8mb4, which every connection speaks

TFieldType TypeOf(const MYSQL_FIELD &field)
{
    const bool isUnsigned = field.flags & UNSIGNED_FLAG;
    switch (field.type) {
    case MYSQL_TYPE_TINY:
    case MYSQL_TYPE_YEAR:
        return ftSmallint;
    case MYSQL_TYPE_SHORT:
        return isUnsigned ? ftInteger : ftSmallint;
    case MYSQL_TYPE_INT24:
        return ftInteger;
    case MYSQL_TYPE_LONG:
        return isUnsigned ? ftLargeint : ftInteger;
    case MYSQL_TYPE_LONGLONG:
        return ftLargeint;
    case MYSQL_TYPE_FLOAT:
    case MYSQL_TYPE_DOUBLE:
        return ftFloat;
    case MYSQL_TYPE_DECIMAL:
    case MYSQL_TYPE_NEWDECIMAL:
        return ftFMTBcd;
    case MYSQL_TYPE_DATE:
    case MYSQL_TYPE_NEWDATE:
        return ftDate;
    case MYSQL_TYPE_TIME:
        return ftTime;
    case MYSQL_TYPE_DATETIME:
    case MYSQL_TYPE_TIMESTAMP:
        return field.decimals ? ftTimeStamp : ftDateTime;
    case MYSQL_TYPE_BIT:
        return field.length == 1 ? ftBoolean : ftBlob;
    case MYSQL_TYPE_TINY_BLOB:
    case MYSQL_TYPE_MEDIUM_BLOB:
    case MYSQL_TYPE_LONG_BLOB:
    case MYSQL_TYPE_BLOB:
        return field.charsetnr == BinaryCharset ? ftBlob : ftMemo;
    case MYSQL_TYPE_GEOMETRY:
        return ftBlob;
    default:
        return field.charsetnr == BinaryCharset && field.type != MYSQL_TYPE_NULL ? ftBlob : ftString;
    }
}

int SizeOf(const MYSQL_FIELD &field, TFieldType type)
{
    if (type == ftString)
        return int(field.length / BytesPerCharacter);
    return type == ftFMTBcd ? int(field.decimals) : 0;
}

TSqlResult::TColumn ColumnFrom(const MYSQL_FIELD &field)
{
    const TFieldType type = TypeOf(field);
    return {.Name = QString::fromUtf8(field.name, field.name_length),
            .Table = QString::fromUtf8(field.table, field.table_length),
            .OriginTable = QString::fromUtf8(field.org_table, field.org_table_length),
            .OriginColumn = QString::fromUtf8(field.org_name, field.org_name_length),
            .OriginDatabase = QString::fromUtf8(field.db, field.db_length),
            .Type = type,
            .Size = SizeOf(field, type),
            .PrimaryKey = bool(field.flags & PRI_KEY_FLAG),
            .Unique = bool(field.flags & UNIQUE_KEY_FLAG),
            .AutoIncrement = bool(field.flags & AUTO_INCREMENT_FLAG),
            .NotNull = bool(field.flags & NOT_NULL_FLAG)};
}

qint64 WholeNumber(TSqlResult::TRaw raw)
{
    const char *at = raw.Data, *end = raw.Data + raw.Length;
    const bool negative = at < end && *at == '-';
    quint64 value = 0;
    for (at += negative; at < end; ++at)
        value = value * 10 + quint64(*at - '0');
    return qint64(negative ? 0 - value : value);
}

/// The digits from a place on, "2026" of "2026-12-26".
int Digits(const char *at, int count)
{
    int value = 0;
    for (; count > 0; --count)
        value = value * 10 + (*at++ - '0');
    return value;
}

/// "2026-12-26"; the server's zero dates are none.
QDate DateOf(TSqlResult::TRaw raw)
{
    return raw.Length < 10 ? QDate() : QDate(Digits(raw.Data, 4), Digits(raw.Data + 5, 2), Digits(raw.Data + 8, 2));
}

/// "14:30:05" with up to six decimals; a QTime keeps three.
QTime TimeOf(TSqlResult::TRaw raw)
{
    if (raw.Length < 8 || raw.Data[2] != ':')
        return {};
    int fraction = 0;
    for (quint32 i = 9; i < 12; ++i)
        fraction = fraction * 10 + (i < raw.Length ? raw.Data[i] - '0' : 0);
    return QTime(Digits(raw.Data, 2), Digits(raw.Data + 3, 2), Digits(raw.Data + 6, 2), fraction);
}

QVariant Valid(const auto &value)
{
    return value.isValid() ? QVariant(value) : QVariant();
}

} // namespace

TSqlResult::TSqlResult(void *result) : FResult(result)
{
    auto *const rows = static_cast<MYSQL_RES *>(result);
    if (!rows)
        return;
    QSet<QString> names; // of "k.nazwa, t.nazwa" the second one is "nazwa_2"
    for (unsigned i = 0; i < mysql_num_fields(rows); ++i) {
        TColumn column = ColumnFrom(rows->fields[i]);
        const QString name = column.Name;
        for (int number = 2; names.contains(column.Name.toLower()); ++number)
            column.Name = name + '_' + QString::number(number);
        names += column.Name.toLower();
        FColumns += column;
    }
    FRows.reserve(mysql_num_rows(rows));
    while (const MYSQL_ROW row = mysql_fetch_row(rows))
        FRows.push_back(row);
}

TSqlResult::~TSqlResult()
{
    mysql_free_result(static_cast<MYSQL_RES *>(FResult));
}

int TSqlResult::ColumnOf(const QString &name) const
{
    for (int i = 0; i < FColumns.size(); ++i)
        if (FColumns[i].Name.compare(name, Qt::CaseInsensitive) == 0)
            return i;
    return -1;
}

QVariant TSqlResult::Value(int row, const QString &column) const
{
    const int place = ColumnOf(column);
    if (place < 0)
        throw EDatabaseError(QStringLiteral("Wynik zapytania nie ma kolumny \"%1\".").arg(column));
    return Value(FRows.at(row), place);
}

QVariant TSqlResult::Decode(TFieldType type, TRaw raw)
{
    if (!raw.Data)
        return {};
    switch (type) {
    case ftSmallint:
    case ftInteger:
        return int(WholeNumber(raw));
    case ftLargeint:
        return WholeNumber(raw);
    case ftBoolean:
        return raw.Length > 0 && *raw.Data != '\0' && *raw.Data != '0';
    case ftFloat:
        return QByteArray::fromRawData(raw.Data, raw.Length).toDouble();
    case ftCurrency:
    case ftFMTBcd:
        if (const auto value = TDecimal::Parse(raw.Data, raw.Length))
            return QVariant::fromValue(*value);
        break;
    case ftDate:
        return Valid(DateOf(raw));
    case ftTime:
        // Sums of times go beyond a day, which no QTime holds: they stay texts.
        if (const QTime time = TimeOf(raw); time.isValid())
            return time;
        break;
    case ftDateTime:
    case ftTimeStamp:
        if (const QDate date = DateOf(raw); date.isValid())
            return QDateTime(date, raw.Length > 10 ? TimeOf({raw.Data + 11, raw.Length - 11}) : QTime(0, 0));
        return {};
    case ftBlob:
        return QByteArray(raw.Data, raw.Length);
    default:
        break;
    }
    return QString::fromUtf8(raw.Data, raw.Length);
}
