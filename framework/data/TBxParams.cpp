#include "TBxParams.h"

#include "SqlScript.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TDecimal.h"

namespace {

const QString NoValue = QStringLiteral("(NULL)");

bool IsText(TFieldType type)
{
    return type == ftString || type == ftMemo || type == ftUnknown;
}

bool IsNumber(TFieldType type)
{
    return type >= ftSmallint && type <= ftFMTBcd && type != ftBoolean;
}

bool IsMoment(TFieldType type)
{
    return type == ftTime || type == ftDateTime || type == ftTimeStamp;
}

} // namespace

void TBxParamValue::SetDataType(TFieldType type)
{
    FDataType = type;
    SetValue(FValue);
}

void TBxParamValue::SetValue(const QVariant &value)
{
    FValue = value;
    if (!ConvertValue(FValue, FDataType))
        FValue.clear();
}

bool TBxParamValue::IsEmpty() const
{
    return !FValue.isValid() || (!IsText(FDataType) && PlainText(FValue).isEmpty());
}

QString TBxParamValue::InputValue() const
{
    return IsEmpty() ? NoValue : PlainText(FValue);
}

void TBxParamValue::SetInputValue(const QString &text)
{
    const bool none = text == NoValue || text.compare(QLatin1String("NULL"), Qt::CaseInsensitive) == 0;
    QVariant value = none ? QVariant() : QVariant(text);
    if (!ConvertValue(value, FDataType))
        throw EError(QStringLiteral("Nie można odczytać wartości \"%1\".").arg(text));
    FValue = value;
}

TBxEmptyValues::TValueEmptyType TBxEmptyValues::EmptyType() const
{
    if (IsEmpty())
        return FEmptyType == svetValue ? svetDefault : FEmptyType;
    return FEmptyType == svetDefault ? svetValue : FEmptyType;
}

void TBxEmptyValues::SetEmptyValue(const QString &text)
{
    SetValue(text == NoValue || text.isEmpty() ? QVariant() : QVariant(text));
}

TBxEmptyValues::TStandIn TBxEmptyValues::StandIn() const
{
    const TFieldType type = DataType();
    switch (EmptyType()) {
    case svetDefault:
        return IsText(type)     ? siText
               : IsNumber(type) ? siZero
               : type == ftDate ? siToday
               : IsMoment(type) ? siNow
                                : siNothing;
    case svetValue:
        return siOwn;
    case svetEmptyString:
        return IsText(type) ? siText : siNothing;
    case svetZero:
        return siZero;
    case svetCurrentDate:
        return type == ftDate ? siToday : siNothing;
    case svetCurrentDateTime:
        return IsMoment(type) ? siNow : siNothing;
    case svetCurrentYear:
        return IsNumber(type) ? siYear : siNothing;
    case svetCurrentMonth:
        return IsNumber(type) ? siMonth : siNothing;
    case svetNULL:
        break;
    }
    return siNothing;
}

QVariant TBxEmptyValues::ForEditor() const
{
    const QVariant values[] = {QVariant(),
                               Value(),
                               QString(),
                               0,
                               QDate::currentDate(),
                               QDateTime::currentDateTime(),
                               QDate::currentDate().year(),
                               QDate::currentDate().month()};
    return values[StandIn()];
}

TSqlText TBxEmptyValues::ForSQL() const
{
    static const char *const functions[] = {
        "NULL", nullptr, "''", "0", "CURRENT_DATE", "NOW()", "YEAR(CURRENT_DATE)", "MONTH(CURRENT_DATE)"};
    const TStandIn standIn = StandIn();
    return standIn == siOwn ? TSqlText::Value(Value()) : TSqlText(functions[standIn]);
}

void TBxParamPersist::SetDataType(TFieldType type)
{
    TBxParamValue::SetDataType(type);
    FIfEditorEmpty.SetDataType(type);
    FIfSQLEmpty.SetDataType(type);
}

QVariant TBxParamPersist::Given() const
{
    return !FilterName.isEmpty() && FilterValue.isValid() ? FilterValue : IsEmpty() ? QVariant() : Value();
}

QVariant TBxParamPersist::ValueEditor() const
{
    const QVariant given = Given();
    return given.isValid() ? given : FIfEditorEmpty.ForEditor();
}

TSqlText TBxParamPersist::ValueSQL() const
{
    const QVariant given = Given();
    return given.isValid() ? TSqlText::Value(given) : FIfSQLEmpty.ForSQL();
}
