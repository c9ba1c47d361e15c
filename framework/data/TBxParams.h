#pragma once

#include <QStringList>
#include <QVariant>

#include "platform/data/TField.h"
#include "platform/data/TSqlText.h"

/// A typed value that people see and type as a text.
class TBxParamValue
{
public:
    TFieldType DataType() const { return FDataType; }
    /// The value goes along when it can be read as one of the new type, else it is gone.
    void SetDataType(TFieldType type);
    const QVariant &Value() const { return FValue; }
    /// What cannot be read as the type leaves no value.
    void SetValue(const QVariant &value);
    bool IsEmpty() const;

    /// "(NULL)" without a value.
    QString InputValue() const;
    /// As typed; "(NULL)" and "NULL" take the value away. EError when it cannot be read.
    void SetInputValue(const QString &text);

private:
    TFieldType FDataType = ftString;
    QVariant FValue;
};

/// What stands for a parameter that was left empty.
class TBxEmptyValues : public TBxParamValue
{
    Q_GADGET
    Q_PROPERTY(TValueEmptyType EmptyType READ EmptyType WRITE SetEmptyType)
    Q_PROPERTY(QString EmptyValue READ EmptyValue WRITE SetEmptyValue)
public:
    enum TValueEmptyType {
        svetDefault, // an empty text, 0, today, now: by the type
        svetValue,   // the value given here
        svetEmptyString,
        svetZero,
        svetCurrentDate,
        svetCurrentDateTime,
        svetCurrentYear,
        svetCurrentMonth,
        svetNULL
    };
    Q_ENUM(TValueEmptyType)

    /// The default as long as no value is given.
    TValueEmptyType EmptyType() const;
    void SetEmptyType(TValueEmptyType type) { FEmptyType = type; }
    QString EmptyValue() const { return IsEmpty() ? QString() : InputValue(); }
    void SetEmptyValue(const QString &text);

    /// On the workstation's clock, for the parameter window.
    QVariant ForEditor() const;
    /// On the server's clock.
    TSqlText ForSQL() const;

private:
    enum TStandIn { siNothing, siOwn, siText, siZero, siToday, siNow, siYear, siMonth };
    TStandIn StandIn() const;

    TValueEmptyType FEmptyType = svetDefault;
};

/// A parameter of a saved query: what was typed or comes from a filter of the list, and what stands for it when it is
/// empty.
class TBxParamPersist : public TBxParamValue
{
    Q_GADGET
    Q_PROPERTY(TFieldType DataType READ DataType WRITE SetDataType)
    Q_PROPERTY(QString Name MEMBER Name)
    Q_PROPERTY(QVariant Value READ Value WRITE SetValue)
    Q_PROPERTY(TBxEmptyValues *IfEditorEmptyValue READ IfEditorEmptyValue)
    Q_PROPERTY(TBxEmptyValues *IfSQLEmptyValue READ IfSQLEmptyValue)
    Q_PROPERTY(QString FilterName MEMBER FilterName)
    Q_PROPERTY(TParamFilterValueKind FilterValueKind MEMBER FilterValueKind)
public:
    enum TParamFilterValueKind { pfvkFilterDownValue, pfvkFilterUpValue };
    Q_ENUM(TParamFilterValueKind)

    QString Name;
    /// The list's filter that the value is taken from, and which of its bounds.
    QString FilterName;
    TParamFilterValueKind FilterValueKind = pfvkFilterDownValue;
    QVariant FilterValue;

    void SetDataType(TFieldType type);
    /// What the parameter window shows and what the statement gets when nothing was typed.
    TBxEmptyValues *IfEditorEmptyValue() { return &FIfEditorEmpty; }
    TBxEmptyValues *IfSQLEmptyValue() { return &FIfSQLEmpty; }

    QVariant ValueEditor() const;
    TSqlText ValueSQL() const;

private:
    /// The filter's value, or the one typed; none when it is empty.
    QVariant Given() const;

    TBxEmptyValues FIfEditorEmpty, FIfSQLEmpty;
};

using TBxParams = QList<const TBxParamPersist *>;

/// Puts the parameters' values into the placeholders of a statement: names between two "#", also inside a quoted text.
/// EError for one that no parameter has.
TSqlText SubstituteSQLParams(const QString &sql, const TBxParams &params);
