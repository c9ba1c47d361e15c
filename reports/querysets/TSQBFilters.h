#pragma once

#include "framework/filters/TFilterItem.h"

/// A condition of a saved query as its file describes it. Those of lists are described by the program, which lets no
/// stored text become SQL; here the file says everything, as it does of the query itself.
class TSQBFilterItem
{
    Q_GADGET
    Q_CLASSINFO("StoredAs", "TFilterItem")
    Q_PROPERTY(bool Active MEMBER Active)
    Q_PROPERTY(QString Name MEMBER Name)
    Q_PROPERTY(QVariant ValueDown MEMBER ValueDown)
    Q_PROPERTY(QVariant ValueUp MEMBER ValueUp)
    Q_PROPERTY(QStringList AvaibleFlags MEMBER AvaibleFlags)
    Q_PROPERTY(QString FieldName MEMBER FieldName)
    Q_PROPERTY(QString DisplayLabel MEMBER DisplayLabel)
    Q_PROPERTY(QString AliasName MEMBER AliasName)
    Q_PROPERTY(QString LookUpFieldName MEMBER LookUpFieldName)
    Q_PROPERTY(QString LookUpResultFieldName MEMBER LookUpResultFieldName)
    Q_PROPERTY(QString LookUpSQL MEMBER LookUpSQL)
    Q_PROPERTY(QStringList SQLLookUp MEMBER SQLLookUp)
    Q_PROPERTY(QString SubSelectSQL MEMBER SubSelectSQL)
    Q_PROPERTY(TFilterFlag Flag MEMBER Flag)
    Q_PROPERTY(bool Neg MEMBER Neg)
    Q_PROPERTY(bool Visible MEMBER Visible)
    Q_PROPERTY(bool CaseSensitive MEMBER CaseSensitive)
    Q_PROPERTY(TFieldType FieldType MEMBER FieldType)
    Q_PROPERTY(TKindFilter KindFilter MEMBER KindFilter)
    Q_PROPERTY(TCollection *ValueArrayIN READ GetValueArrayIN)
    Q_PROPERTY(TCollection *NestedFilters READ GetNestedFilters)
    Q_PROPERTY(QString ExtraAndStatement MEMBER ExtraAndStatement)
    Q_PROPERTY(TOrAnd NestedOrAnd MEMBER NestedOrAnd)
public:
    bool Active = false, Neg = false, Visible = true, CaseSensitive = false;
    QString Name, FieldName, AliasName, DisplayLabel;
    QVariant ValueDown, ValueUp;
    QStringList AvaibleFlags{"ffEqu", "ffLess", "ffGreater", "ffBetween", "ffLike", "ffLikeBegin"};
    TFilterFlag Flag = ffEqu;
    TFieldType FieldType = ftString;
    TKindFilter KindFilter = kfSQL;
    QString LookUpFieldName, LookUpResultFieldName, LookUpSQL;
    QStringList SQLLookUp; // goes before LookUpSQL
    QString SubSelectSQL, ExtraAndStatement;
    TArrayIN ValueArrayIN;
    TCollectionOf<TSQBFilterItem> NestedFilters;
    TOrAnd NestedOrAnd = oaAND;

    /// The condition that lists and their filter editor work with.
    TFilterItem Condition() const;
    /// What the user has set there.
    void TakeState(const TFilterItem &condition);

private:
    TCollection *GetValueArrayIN() { return &ValueArrayIN; }
    TCollection *GetNestedFilters() { return &NestedFilters; }
};

class TSQBFilters
{
    Q_GADGET
    Q_PROPERTY(TCollection *Filters READ GetFilters)
public:
    TCollectionOf<TSQBFilterItem> Filters;

    TFilterCollection Conditions() const;
    void TakeState(const TFilterCollection &conditions);

private:
    TCollection *GetFilters() { return &Filters; }
};
