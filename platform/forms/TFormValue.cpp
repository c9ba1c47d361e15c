#include "TFormValue.h"

#include <QVariantMap>

#include "platform/data/Durations.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"

namespace {

class TVariable : public TFormValue
{
public:
    explicit TVariable(const TElementProps &field)
        : FGet(field.Get), FDayOfHour(field.DayOfHour), FSet(field.Set),
          FKind(IsDurationFormat(field.Format) ? ekDuration : field.Edit), FFormat(field.Format),
          FRequired(field.Required), FPlanned(field.Planned)
    {
    }

    QVariant Value() const override { return FGet(); }
    void SetValue(const QVariant &value) override { FSet(value); }

    QString Text(bool display) const override
    {
        const QVariant value = FGet();
        if (FKind == ekDuration)
            return value.isValid() ? FormatDurationText(FFormat, ToDecimal(value).value_or(0), display) : QString();
        switch (value.typeId()) {
        case QMetaType::QDate:
        case QMetaType::QTime:
        case QMetaType::QDateTime:
            break;
        default:
            if (value.typeId() != qMetaTypeId<TDecimal>())
                return value.toString();
        }
        const QString shown = FormatVariant(FFormat, value);
        return display || CanBeTyped(shown, value) ? shown : FormatVariant({}, value);
    }

    void SetText(const QString &text) override
    {
        if (FRequired && text.trimmed().isEmpty())
            throw EError(QStringLiteral("To pole trzeba wypełnić."));
        if (const auto day = FPlanned ? ReadPlanned(BareText(text, {}, false)) : std::nullopt)
            return FSet(*day);
        FSet(FKind == ekDuration ? ReadDuration(text, FFormat)
                                 : ReadTyped(text, FKind, FormatNumber(FFormat, TDecimal(1))));
    }

    bool ReadsTexts() const override { return FPlanned; }

private:
    std::optional<QDateTime> ReadPlanned(const QString &text) const
    {
        const QDateTime before = FGet().toDateTime();
        const bool isOfDay = !before.isValid() && FDayOfHour && IsTimeAlone(text);
        return ParsePlanned(text, isOfDay ? FDayOfHour().toDateTime() : before);
    }

    std::function<QVariant()> FGet, FDayOfHour;
    std::function<void(const QVariant &)> FSet;
    TEditKind FKind;
    QString FFormat;
    bool FRequired, FPlanned;
};

template <class T>
QVariant Found(const std::optional<T> &value, const QString &text, const char *expected)
{
    if (!value)
        throw EError(QStringLiteral("„%1” to nie jest %2").arg(text, QString::fromUtf8(expected)));
    return QVariant::fromValue(*value);
}

QVariant WholeNumber(const QString &text)
{
    const std::optional<TDecimal> number = ParseNumber(text);
    if (!number || number->Rounded(0) != *number || number->Abs() > TDecimal(INT_MAX))
        throw EError(QStringLiteral("„%1” to nie jest liczba całkowita, na przykład 12.").arg(text));
    return int(number->ToInt64());
}

} // namespace

/// "wt. 2026-12-29"
static QString WithoutWeekday(const QString &text)
{
    static const QRegularExpression weekday(QStringLiteral(R"(^\s*\p{L}+[.,]*\s+(?=\d))"));
    return QString(text).remove(weekday);
}

/// A day as quick hands type it: "221226", "23.12."
static QString WithPoints(QString day)
{
    static const QRegularExpression figuresAlone(QStringLiteral(R"(^(\d\d)(\d\d)(\d{4}|\d\d)$)"));
    static const QRegularExpression withoutYear(QStringLiteral(R"(^(\d\d?)([.,])(\d\d?)\2$)"));
    return day.replace(figuresAlone, QStringLiteral("\\1.\\2.\\3")).replace(withoutYear, QStringLiteral("\\1\\2\\3"));
}

QString BareText(const QString &text, const QString &sample, bool isNumber)
{
    if (!isNumber)
        return WithPoints(WithoutWeekday(text).trimmed());
    const QString number = WithoutUnit(sample, text);
    static const QRegularExpression oneGroup(QStringLiteral(R"(^[-+]?[1-9]\d{0,2}\.\d{3}$)"));
    if (IsCode(number))
        throw EError(QStringLiteral("„%1” to numer, a tu wpisuje się ilość.").arg(text.trimmed()));
    if (oneGroup.match(number).hasMatch())
        throw EError(QStringLiteral("„%1” można odczytać na dwa sposoby. Wpisz %2 albo %3.")
                         .arg(text.trimmed(), FormatNumber({}, *ParseNumber(number)), QString(number).remove(u'.')));
    return number;
}

bool CanBeTyped(const QString &shown, const QVariant &value)
{
    switch (value.typeId()) {
    case QMetaType::UnknownType:
        return shown.isEmpty();
    case QMetaType::QTime:
        return ParseTime(shown).has_value();
    case QMetaType::QDate:
    case QMetaType::QDateTime:
        return shown.isEmpty() || ParseDateTime(WithoutWeekday(shown));
    }
    const auto number = ToDecimal(value);
    if (!number)
        return shown == PlainText(value);
    const auto read = ParseNumber(WithoutUnit(shown, shown));
    return number->IsZero() || (read && *read == number->Rounded(read->Scale())); // for zero a word may stand
}

QVariant ReadTyped(const QString &text, TEditKind kind, const QString &sample)
{
    const bool isNumber = kind == ekInteger || kind == ekSpin || kind == ekNumber;
    const bool isDay = kind == ekDate || kind == ekDateTime;
    const QString typed = isNumber || isDay ? BareText(text, sample, isNumber) : text.trimmed();
    switch (kind) {
    case ekInteger:
    case ekSpin:
        return typed.isEmpty() ? QVariant() : WholeNumber(typed);
    case ekNumber:
        return typed.isEmpty() ? QVariant() : Found(ParseNumber(typed), typed, "liczba, na przykład 1 234,50.");
    case ekDate:
        return typed.isEmpty() ? QVariant() : Found(ParseDate(typed), typed, "data, na przykład 26.12.2026.");
    case ekTime:
        return typed.isEmpty() ? QVariant() : Found(ParseTime(typed), typed, "godzina, na przykład 14:30.");
    case ekDateTime:
        return typed.isEmpty() ? QVariant()
                               : Found(ParseDateTime(typed), typed, "data z godziną, na przykład 26.12.2026 14:30.");
    default:
        return text;
    }
}

QVariant ReadDuration(const QString &text, const QString &format)
{
    const QString typed = text.trimmed();
    return typed.isEmpty()
               ? QVariant()
               : Found(ParseDurationText(typed, format), typed, "czas trwania, na przykład 2 godz. 30 min.");
}

std::unique_ptr<TFormValue> VariableOf(const TElementProps &field)
{
    return std::make_unique<TVariable>(field);
}

TFormSource ValuesOf(QVariantMap &map)
{
    return [&map](TElementProps &field) {
        field.Get = [&map, name = field.Name] { return map.value(name); };
        field.Set = [&map, name = field.Name](const QVariant &value) { map[name] = value; };
        return VariableOf(field);
    };
}
