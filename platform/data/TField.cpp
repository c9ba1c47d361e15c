#include "TField.h"

#include "Durations.h"
#include "EError.h"
#include "FieldLabels.h"
#include "Formats.h"
#include "TClientDataSet.h"
#include "TDataSetPrivate.h"

EError::EError(const QString &message, const TField &field) : EError(message, field.FieldName())
{
    Rows = field.DataSet();
}

namespace {

/// The nearest whole number, unless a text or the range says otherwise.
bool ToWhole(QVariant &value, const TDecimal &number, qint64 least, qint64 most)
{
    const TDecimal whole = number.Rounded(0);
    if (whole < least || whole > most || (value.typeId() == QMetaType::QString && whole != number))
        return false;
    value = most > std::numeric_limits<int>::max() ? QVariant(whole.ToInt64()) : QVariant(int(whole.ToInt64()));
    return true;
}

bool ToNumber(QVariant &value, TFieldType type)
{
    const bool isText = value.typeId() == QMetaType::QString;
    if (type == ftFloat && !isText && value.canConvert<double>())
        return value.convert(QMetaType::fromType<double>());
    const std::optional<TDecimal> number = isText ? ParseNumber(value.toString()) : ToDecimal(value);
    if (!number)
        return false;
    switch (type) {
    case ftSmallint:
    case ftInteger:
        return ToWhole(value, *number, std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
    case ftLargeint:
        return ToWhole(value, *number, std::numeric_limits<qint64>::min(), std::numeric_limits<qint64>::max());
    case ftBoolean:
        value = !number->IsZero();
        return true;
    case ftFloat:
        value = number->ToDouble();
        return true;
    default:
        value = QVariant::fromValue(type == ftCurrency ? number->Rounded(4) : *number);
        return true;
    }
}

template <class T>
bool Take(QVariant &value, const std::optional<T> &read)
{
    if (read)
        value = *read;
    return read.has_value();
}

bool ReadMoment(QVariant &value, TFieldType type)
{
    const QString text = value.toString();
    if (type == ftTime)
        return Take(value, ParseTime(text));
    const std::optional<QDateTime> moment = ParseDateTime(text);
    if (type != ftDate)
        return Take(value, moment);
    return moment && !IsTimeAlone(text) && Take(value, std::optional(moment->date()));
}

bool ToMoment(QVariant &value, TFieldType type)
{
    switch (value.typeId()) {
    case QMetaType::QString:
        return ReadMoment(value, type);
    case QMetaType::QDate:
        return type == ftDate || (type != ftTime && Take(value, std::optional(QDateTime(value.toDate(), QTime(0, 0)))));
    case QMetaType::QTime:
        return type == ftTime;
    case QMetaType::QDateTime:
        return Take(value, type == ftDate   ? std::optional<QVariant>(value.toDate())
                           : type == ftTime ? std::optional<QVariant>(value.toTime())
                                            : std::optional<QVariant>(value));
    default:
        return false;
    }
}

QString NameOfType(TFieldType type)
{
    switch (type) {
    case ftDate:
    case ftDateTime:
    case ftTimeStamp:
        return QStringLiteral("data");
    case ftTime:
        return QStringLiteral("godzina");
    default:
        return QStringLiteral("liczba");
    }
}

} // namespace

bool ConvertValue(QVariant &value, TFieldType type)
{
    const bool isText = type == ftString || type == ftMemo;
    if (value.isNull() || (!isText && value.typeId() == QMetaType::QString && value.toString().trimmed().isEmpty())) {
        value = QVariant();
        return true;
    }
    switch (type) {
    case ftUnknown:
        return true;
    case ftString:
    case ftMemo:
        if (value.typeId() == QMetaType::QString && !Held<QString>(value).isNull())
            return true;
        value = QLatin1String("") +
                (value.typeId() == QMetaType::QByteArray ? QString::fromUtf8(value.toByteArray()) : PlainText(value));
        return true;
    case ftBlob:
        if (value.typeId() != QMetaType::QByteArray)
            value = PlainText(value).toUtf8();
        return true;
    case ftDate:
    case ftTime:
    case ftDateTime:
    case ftTimeStamp:
        return ToMoment(value, type);
    default:
        return ToNumber(value, type);
    }
}

TField::TField(TFieldType type, QObject *owner) : QObject(owner), FDataType(type) {}

TField::~TField()
{
    SetDataSet(nullptr);
}

void TField::SetDataSet(TDataSet *dataSet)
{
    if (dataSet == FDataSet)
        return;
    if (FDataSet)
        FDataSet->D->Remove(this);
    FDataSet = nullptr;
    if (!dataSet)
        return;
    dataSet->D->Add(this);
    FDataSet = dataSet;
    if (!parent())
        setParent(dataSet);
}

void TField::SetFieldName(const QString &name)
{
    FFieldName = name;
    if (FDataSet)
        FDataSet->D->Names.reset();
}

int TField::Index() const
{
    return FDataSet ? int(FDataSet->D->Fields.indexOf(this)) : -1;
}

void TField::SetIndex(int index)
{
    const int from = Index();
    if (from < 0 || from == index)
        return;
    QList<TField *> &fields = FDataSet->D->Fields;
    fields.move(from, std::clamp(index, 0, int(fields.size()) - 1));
    PropertyChanged(true);
}

// The value

QVariant TField::Value() const
{
    return FDataSet ? FDataSet->D->ValueIn(FDataSet->D->Current(), this) : QVariant();
}

QVariant TField::OldValue() const
{
    return FDataSet ? FDataSet->D->OldValueOf(this) : QVariant();
}

bool TField::IsTyped() const
{
    return FDataSet && std::ranges::any_of(FDataSet->D->StepsSinceSave(), [this](const auto &step) {
               return step.Hand != hdNone && step.Field == FFieldName;
           });
}

void TField::SetValue(const QVariant &value)
{
    if (!FDataSet)
        return;
    QVariant converted = value;
    if (!ConvertValue(converted, FDataType))
        throw EDatabaseError(QStringLiteral("Pole \"%1\": \"%2\" to nie %3.")
                                 .arg(LabelInText(*this), PlainText(value), NameOfType(FDataType)));
    if (FDataType == ftFMTBcd && FSize > 0 && converted.isValid())
        converted = QVariant::fromValue(ToDecimal(converted)->Rounded(FSize));
    if (FDataType == ftString && FSize > 0 && converted.toString().size() > FSize)
        throw EDatabaseError(
            QStringLiteral("Pole \"%1\" mieści najwyżej %2 znaków.").arg(LabelInText(*this)).arg(FSize));
    FDataSet->D->SetValue(this, converted);
}

QString TField::AsString() const
{
    return PlainText(Value());
}

qint64 TField::AsInt64() const
{
    return AsDecimal().ToInt64();
}

int TField::AsInteger() const
{
    return int(AsInt64());
}

TDecimal TField::AsDecimal() const
{
    QVariant value = Value();
    ConvertValue(value, ftFMTBcd);
    return ToDecimal(value).value_or(TDecimal());
}

double TField::AsFloat() const
{
    const QVariant value = Value();
    return value.typeId() == QMetaType::Double ? value.toDouble() : AsDecimal().ToDouble();
}

bool TField::AsBoolean() const
{
    return !AsDecimal().IsZero();
}

QDateTime TField::AsDateTime() const
{
    QVariant value = Value();
    ConvertValue(value, ftDateTime);
    return value.toDateTime();
}

QDate TField::AsDate() const
{
    return AsDateTime().date();
}

// Its text

QString TField::TextOf(bool display) const
{
    QString text;
    GetText(text, display);
    if (OnGetText)
        OnGetText(const_cast<TField *>(this), text, display);
    return text;
}

void TField::GetText(QString &text, bool display) const
{
    const QVariant value = Value();
    if (ShowsDurations() && !display) {
        text = value.isValid() ? FormatDurationText(FDisplayFormat, AsDecimal(), false) : QString();
        return;
    }
    const QString &format = display ? FDisplayFormat : FEditFormat;
    switch (value.typeId()) {
    case QMetaType::Bool:
        text = value.toBool() ? QStringLiteral("Tak") : QStringLiteral("Nie");
        break;
    case QMetaType::Double:
        text = FormatNumber(format, value.toDouble());
        break;
    case QMetaType::QByteArray:
        text = QStringLiteral("(dane binarne)");
        break;
    default:
        text = FormatVariant(format, value);
    }
}

void TField::SetText(const QString &text)
{
    if (FReadOnly)
        throw EDatabaseError(QStringLiteral("Pola \"%1\" nie można zmieniać.").arg(LabelInText(*this)));
    if (OnSetText)
        OnSetText(this, text);
    else
        SetTextValue(text);
}

bool TField::ShowsDurations() const
{
    return IsNumeric() && IsDurationFormat(FDisplayFormat);
}

void TField::SetTextValue(const QString &text)
{
    if (ShowsDurations() && !text.trimmed().isEmpty()) {
        const std::optional<TDecimal> value = ParseDurationText(text, FDisplayFormat);
        if (!value)
            throw EDatabaseError(QStringLiteral("Pole \"%1\": \"%2\" to nie czas, na przykład 2 godz. 30 min.")
                                     .arg(LabelInText(*this), text));
        return SetValue(QVariant::fromValue(*value));
    }
    if (FDataType == ftBoolean && !text.trimmed().isEmpty())
        for (const QString &word : {QStringLiteral("Tak"), QStringLiteral("Nie")})
            if (word.startsWith(text.trimmed(), Qt::CaseInsensitive))
                return SetValue(word == u"Tak");
    SetValue(text);
}

// What it is and how it is shown

bool TField::IsNumeric() const
{
    return FDataType >= ftSmallint && FDataType <= ftFMTBcd && FDataType != ftBoolean;
}

bool TField::IsDateOrTime() const
{
    return FDataType >= ftDate && FDataType <= ftTimeStamp;
}

bool TField::CanModify() const
{
    if (!FDataSet || !FDataSet->CanModify() || FReadOnly)
        return false;
    if (FFieldKind != fkLookup)
        return FFieldKind == fkData;
    // What is looked up is changed through its key.
    const QList<TField *> keys = FDataSet->FieldList(FLookup.KeyFields);
    return std::all_of(keys.begin(), keys.end(), [](const TField *key) { return key->CanModify(); });
}

int TField::DisplayWidth() const
{
    if (HasDisplayWidth())
        return FDisplayWidth;
    switch (FDataType) {
    case ftBoolean:
        return 5;
    case ftDate:
    case ftSmallint:
    case ftInteger:
        return 10;
    case ftTime:
        return 8;
    case ftDateTime:
    case ftTimeStamp:
        return 16;
    case ftString:
        return FSize > 0 ? FSize : 20;
    case ftMemo:
        return 40;
    default:
        return 12;
    }
}

Qt::Alignment TField::Alignment() const
{
    return HasAlignment() ? FAlignment : IsNumeric() ? Qt::AlignRight : Qt::AlignLeft;
}

namespace {

/// Takes the new value of a property; false when it is the old one.
template <class T>
bool Change(T &property, const T &value)
{
    return std::exchange(property, value) != value;
}

} // namespace

void TField::SetDisplayLabel(const QString &label)
{
    if (Change(FDisplayLabel, label))
        PropertyChanged(true);
}

void TField::SetDisplayWidth(int characters)
{
    if (Change(FDisplayWidth, characters))
        PropertyChanged(true);
}

void TField::SetAlignment(Qt::Alignment alignment)
{
    if (Change(FAlignment, alignment))
        PropertyChanged(false);
}

void TField::SetDisplayFormat(const QString &format)
{
    if (Change(FDisplayFormat, format))
        PropertyChanged(false);
}

void TField::SetEditFormat(const QString &format)
{
    if (Change(FEditFormat, format))
        PropertyChanged(false);
}

void TField::SetVisible(bool visible)
{
    if (Change(FVisible, visible))
        PropertyChanged(true);
}

void TField::PropertyChanged(bool layoutAffected)
{
    if (!FDataSet || !FDataSet->Active())
        return;
    TDataSet::TPrivate &d = *FDataSet->D;
    if (layoutAffected)
        d.News.Layout = true;
    else
        d.News.Rows = 2;
    d.TellNews();
}

// Sums

void TAggregateField::SetExpression(const QString &expression)
{
    if (Change(FExpression, expression))
        PropertyChanged(false);
}

QVariant TAggregateField::Value() const
{
    return DataSet() && DataSet()->D->Aggregates.Active ? DataSet()->D->Aggregates.Value(FExpression) : QVariant();
}
