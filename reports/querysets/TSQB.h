#pragma once

#include "TSQD.h"

/// A sum below the list of an older saved query.
class TSQBAggField
{
    Q_GADGET
    Q_PROPERTY(QString LinkedFieldName MEMBER LinkedFieldName)
    Q_PROPERTY(QString AggExpression MEMBER AggExpression)
    Q_PROPERTY(QString DisplayFormat MEMBER DisplayFormat)
public:
    QString LinkedFieldName; // the column it stands below
    QString AggExpression;
    QString DisplayFormat;
};

/// How an older saved query is looked at across.
class TDimItem
{
    Q_GADGET
    Q_PROPERTY(TAggType AggType MEMBER AggType)
    Q_PROPERTY(int Group MEMBER Group)
    Q_PROPERTY(QString DisplayFormat MEMBER DisplayFormat)
    Q_PROPERTY(QString PostFix MEMBER PostFix)
    Q_PROPERTY(TFieldType FieldType MEMBER FieldType)
    Q_PROPERTY(int Precision MEMBER Precision)
    Q_PROPERTY(bool TousandSep MEMBER TousandSep)
    Q_PROPERTY(QString FieldName MEMBER FieldName)
    Q_PROPERTY(TDimType DimType MEMBER DimType)
    Q_PROPERTY(bool Include MEMBER Include)
    Q_PROPERTY(TSQLPeriod SQLDateRangeType MEMBER SQLDateRangeType)
    Q_PROPERTY(bool Dimention MEMBER Dimention)
    Q_PROPERTY(QString DisplayLabel MEMBER DisplayLabel)
    Q_PROPERTY(QString OnlyDisplayLabel MEMBER DisplayLabel)
    Q_PROPERTY(TJDimGroup DimGroup MEMBER DimGroup)
public:
    enum TDimType { dtSimple, dtMultiply, dtDate };
    Q_ENUM(TDimType)
    enum TJDimGroup { jdgRow, jdgCol, jdgPage, jdgField, jdgNone };
    Q_ENUM(TJDimGroup)

    QString FieldName, DisplayLabel;
    TDimType DimType = dtSimple;
    TJDimGroup DimGroup = jdgRow;
    bool Dimention = true; // else a value to sum
    bool Include = true;
    int Group = 0; // of those with the same number one at a time is in use
    TSQLPeriod SQLDateRangeType = spYear;
    TAggType AggType = atSum;

    TFieldType FieldType = ftString;
    QString DisplayFormat, PostFix;
    int Precision = 2;
    bool TousandSep = true;

    bool IsValue() const { return !Dimention || DimGroup == jdgField; }
    QString GetDisplayFormat() const;
    TViewDimItem ViewDimension() const;
};

/// A saved query in the form of older files (.SQB), the text of a component. It is read and becomes a TSQD.
class TSQB : public TSQBInfo
{
    Q_GADGET
    Q_PROPERTY(QString SQLText MEMBER SQLText)
    Q_PROPERTY(TSQBFilters *FilterConteners READ GetFilters)
    Q_PROPERTY(TCollection *PivotCollection READ GetPivot)
    Q_PROPERTY(TCollection *ViewDimCollection READ GetDimensions)
    Q_PROPERTY(TCollection *Params READ GetParams)
    Q_PROPERTY(TCollection *ParamsHash READ GetPlaceholders)
    Q_PROPERTY(TCollection *FieldDefsCollection READ GetColumns)
    Q_PROPERTY(TCollection *Fields READ GetFields)
    Q_PROPERTY(TCollection *AggFields READ GetAggFields)
    Q_PROPERTY(QString IndexName MEMBER IndexName)
    Q_PROPERTY(QString IndexFieldNames MEMBER IndexFieldNames)
    Q_PROPERTY(QString IndexInfo MEMBER IndexInfo)
public:
    TSQB() { ShowFilters = ShowParams = false; }

    QString SQLText;
    TSQBFilters FilterConteners;
    TCollectionOf<TDimItem> PivotCollection;
    TCollectionOf<TViewDimItem> ViewDimCollection;
    TSQBParams Params, ParamsHash;
    TFieldDefsCollection FieldDefsCollection;
    TFieldDefsCollection Fields; // the same for those without FieldDefsCollection
    TCollectionOf<TSQBAggField> AggFields;
    /// The order of the rows, by the first that is there: as "nazwa=0;cena=1", as names of fields, as one name.
    QString IndexInfo, IndexFieldNames, IndexName;

    /// Raises when it is damaged.
    static TSQB FromText(const QString &text);

private:
    TSQBFilters *GetFilters() { return &FilterConteners; }
    TCollection *GetPivot() { return &PivotCollection; }
    TCollection *GetDimensions() { return &ViewDimCollection; }
    TCollection *GetParams() { return &Params; }
    TCollection *GetPlaceholders() { return &ParamsHash; }
    TCollection *GetColumns() { return &FieldDefsCollection; }
    TCollection *GetFields() { return &Fields; }
    TCollection *GetAggFields() { return &AggFields; }
};
