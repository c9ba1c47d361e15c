#include "TSqlText.h"

#include <QUuid>
#include <QVariantList>

#include "EError.h"
#include "TDecimal.h"
#include "TParams.h"
#include "TSqlScanner.h"

namespace {

/// The text with every mark's number raised, to stand behind that many other values.
QString Shifted(const QString &text, int by)
{
    QString result;
    result.reserve(text.size());
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (SqlMark::At(text, i))
            SqlMark::Append(result, SqlMark::Number(text, i++) + by);
        else
            result += text[i];
    }
    return result;
}

QByteArray Quoted(const QString &text)
{
    const QByteArray utf8 = text.toUtf8();
    QByteArray result;
    result.reserve(utf8.size() + 2);
    result += '\'';
    for (const char c : utf8) {
        switch (c) {
        case '\0':
            result += "\\0";
            break;
        case '\n':
            result += "\\n";
            break;
        case '\r':
            result += "\\r";
            break;
        case '\x1a':
            result += "\\Z";
            break;
        case '\'':
        case '"':
        case '\\':
            result += '\\';
            [[fallthrough]];
        default:
            result += c;
        }
    }
    result += '\'';
    return result;
}

QByteArray Quoted(QTime time)
{
    return time.toString(time.msec() ? QStringLiteral("HH:mm:ss.zzz") : QStringLiteral("HH:mm:ss")).toLatin1();
}

QByteArray ListLiteral(const QVariantList &values)
{
    if (values.isEmpty())
        return "NULL";
    QByteArray result;
    for (const QVariant &value : values) {
        if (!result.isEmpty())
            result += ',';
        result += SqlLiteral(value);
    }
    return result;
}

QByteArray DoubleLiteral(double value)
{
    if (!qIsFinite(value))
        throw EDatabaseError(QStringLiteral("Wynik obliczenia nie jest liczbą, nie można go zapisać."));
    return QByteArray::number(value, 'g', QLocale::FloatingPointShortest);
}

} // namespace

TSqlText::TSqlText(const QString &sql, const QVariantList &values)
{
    TSqlScanner scanner(sql);
    for (TSqlToken token = scanner.Next(); token.Kind != TSqlToken::End; token = scanner.Next()) {
        if (token.Kind != TSqlToken::Gap) {
            FText += token.Text;
            continue;
        }
        if (FValues.size() < values.size())
            SqlMark::Append(FText, int(FValues.size()));
        FValues += values.value(FValues.size());
    }
    if (FValues.size() != values.size())
        throw EDatabaseError(QStringLiteral("Polecenie SQL ma %1 miejsc na wartości, a podano ich %2: %3")
                                 .arg(FValues.size())
                                 .arg(values.size())
                                 .arg(sql));
}

TSqlText::TSqlText(const QString &sql) : FText(sql)
{
    for (qsizetype i = 0; i < sql.size(); ++i)
        if (SqlMark::At(sql, i))
            throw EDatabaseError(QStringLiteral("Polecenie SQL zawiera niedozwolone znaki: %1").arg(sql));
}

TSqlText TSqlText::Value(const QVariant &value)
{
    TSqlText result;
    SqlMark::Append(result.FText, 0);
    result.FValues += value;
    return result;
}

TSqlText TSqlText::Name(const QString &name)
{
    // What the server calls a column that nobody has named, "SUM(o.netto)", is no path.
    static const QRegularExpression path(QStringLiteral("^[\\w$ ]+(\\.[\\w$ ]+)*$"),
                                         QRegularExpression::UseUnicodePropertiesOption);
    const QString plain = QString(name).remove(u'`');
    QStringList parts = path.match(plain).hasMatch() ? plain.split(u'.') : QStringList(plain);
    for (QString &part : parts)
        part = u'`' + part + u'`';
    return TSqlText(parts.join(u'.'));
}

TSqlText TSqlText::Joined(const QList<TSqlText> &pieces, const char *separator)
{
    TSqlText result;
    for (qsizetype i = 0; i < pieces.size(); ++i) {
        if (i > 0)
            result.FText += QLatin1String(separator);
        result += pieces[i];
    }
    return result;
}

TSqlText TSqlText::WithText(const QString &text) const
{
    TSqlText result;
    result.FText.reserve(text.size());
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (!SqlMark::At(text, i)) {
            result.FText += text[i];
            continue;
        }
        SqlMark::Append(result.FText, int(result.FValues.size()));
        result.FValues += FValues.at(SqlMark::Number(text, i++));
    }
    return result;
}

TSqlText TSqlText::Bound(const TParams &params) const
{
    TSqlText result;
    TSqlScanner scanner(FText);
    for (TSqlToken token = scanner.Next(); token.Kind != TSqlToken::End; token = scanner.Next()) {
        const TParam *param = token.Kind == TSqlToken::Param ? params.Find(token.Text.mid(1).toString()) : nullptr;
        if (param || token.Kind == TSqlToken::Value) {
            SqlMark::Append(result.FText, int(result.FValues.size()));
            result.FValues += param ? param->Value : FValues.at(SqlMark::Number(token.Text, 0));
        } else {
            result.FText += token.Text;
        }
    }
    return result;
}

QByteArray TSqlText::Written(bool secrets) const
{
    if (FValues.isEmpty())
        return FText.toUtf8();
    QByteArray result;
    result.reserve(FText.size() + 16 * FValues.size());
    qsizetype start = 0;
    for (qsizetype i = 0; i < FText.size(); ++i) {
        if (!SqlMark::At(FText, i))
            continue;
        result += QStringView(FText).mid(start, i - start).toUtf8();
        const QVariant &value = FValues.at(SqlMark::Number(FText, i++));
        const bool hidden = !secrets && value.metaType() == QMetaType::fromType<TSecret>();
        result += hidden ? "'***'" : SqlLiteral(value);
        start = i + 1;
    }
    return result += QStringView(FText).mid(start).toUtf8();
}

TSqlText &TSqlText::operator+=(const TSqlText &other)
{
    if (FValues.size() + other.FValues.size() > SqlMark::Most)
        throw EDatabaseError(QStringLiteral("Polecenie SQL ma za dużo wartości."));
    FText += FValues.isEmpty() || other.FValues.isEmpty() ? other.FText : Shifted(other.FText, int(FValues.size()));
    FValues += other.FValues;
    return *this;
}

QByteArray SqlLiteral(const QVariant &value)
{
    const QMetaType type = value.metaType();
    switch (type.id()) {
    case QMetaType::UnknownType:
    case QMetaType::Nullptr:
        return "NULL";
    case QMetaType::Bool:
        return value.toBool() ? "1" : "0";
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::Short:
    case QMetaType::UShort:
    case QMetaType::Long:
    case QMetaType::LongLong:
        return QByteArray::number(value.toLongLong());
    case QMetaType::ULong:
    case QMetaType::ULongLong:
        return QByteArray::number(value.toULongLong());
    case QMetaType::Double:
    case QMetaType::Float:
        return DoubleLiteral(value.toDouble());
    case QMetaType::QString:
    case QMetaType::QChar:
    case QMetaType::QUuid:
        return Quoted(value.toString());
    case QMetaType::QByteArray:
        return "x'" + value.toByteArray().toHex() + '\'';
    case QMetaType::QDate:
        return value.toDate().isValid() ? '\'' + value.toDate().toString(Qt::ISODate).toLatin1() + '\'' : "NULL";
    case QMetaType::QTime:
        return value.toTime().isValid() ? '\'' + Quoted(value.toTime()) + '\'' : "NULL";
    case QMetaType::QDateTime: {
        const QDateTime time = value.toDateTime();
        return time.isValid() ? '\'' + time.date().toString(Qt::ISODate).toLatin1() + ' ' + Quoted(time.time()) + '\''
                              : "NULL";
    }
    case QMetaType::QVariantList:
    case QMetaType::QStringList:
        return ListLiteral(value.toList());
    default:
        break;
    }
    if (type == QMetaType::fromType<TDecimal>())
        return value.value<TDecimal>().ToString().toLatin1();
    if (type == QMetaType::fromType<TCurrency>())
        return value.value<TCurrency>().ToString().toLatin1();
    if (type == QMetaType::fromType<TSecret>())
        return Quoted(value.value<TSecret>().Text);
    if (type == QMetaType::fromType<TSqlText>())
        return Quoted(QString::fromUtf8(value.value<TSqlText>().ToServer()));
    if (type.flags() & QMetaType::IsEnumeration)
        return QByteArray::number(value.toLongLong());
    throw EDatabaseError(QStringLiteral("Wartości typu %1 nie można zapisać w bazie.").arg(QLatin1String(type.name())));
}

QString MySQLEscapeString(const QString &text)
{
    const QByteArray quoted = Quoted(text);
    return QString::fromUtf8(quoted.constData() + 1, quoted.size() - 2);
}

QString EscapeLike(const QString &text)
{
    QString result;
    result.reserve(text.size());
    for (const QChar c : text) {
        if (c == u'%' || c == u'_' || c == u'\\')
            result += u'\\';
        result += c;
    }
    return result;
}
