#include "TSQB.h"

#include "framework/props/ObjectText.h"

TSQB TSQB::FromText(const QString &text)
{
    TSQB sqb;
    TextToComponent(&sqb, text);
    if (sqb.SQL.isEmpty())
        sqb.SQL = sqb.SQLText.split('\n');
    return sqb;
}

QString TDimItem::GetDisplayFormat() const
{
    const bool isNumber = FieldType == ftInteger || FieldType == ftFloat || FieldType == ftCurrency;
    if (DimType == dtDate || (!IsValue() && !isNumber))
        return {};
    const bool counts = IsValue() && AggType == atCount;
    QString format = TousandSep || counts ? "#,##0" : "0";
    if (IsValue() && !counts && !DisplayFormat.isEmpty())
        format = DisplayFormat;
    else if (Precision > 0 && !counts)
        format += '.' + QString(Precision, '0');
    return format + PostFix;
}

TViewDimItem TDimItem::ViewDimension() const
{
    TViewDimItem item;
    item.FieldName = FieldName;
    item.DisplayName = DisplayLabel;
    item.DisplayFormat = GetDisplayFormat();
    item.ViewDimPane = IsValue()            ? TViewDimItem::dvpSum
                       : DimGroup == jdgRow ? TViewDimItem::dvpRow
                                            : TViewDimItem::dvpCol;
    item.IsPage = !IsValue() && DimGroup == jdgPage;
    item.Include = Include && DimGroup != jdgNone;
    item.Group = Group;
    item.AggType = AggType;
    item.SQLDateRangeType = SQLDateRangeType;
    return item;
}

// ---- The newer form

static TFieldDefsCollection ColumnsOf(const TSQB &sqb)
{
    TFieldDefsCollection columns = sqb.FieldDefsCollection.Count() ? sqb.FieldDefsCollection : sqb.Fields;
    for (const auto &sum : sqb.AggFields) {
        TFieldDefsItem *const column = columns.FindFieldDef(sum->LinkedFieldName);
        if (!column)
            continue;
        TFieldDefsSummaryOptions &options = column->SummaryOptions;
        options.AggExpression = sum->AggExpression;
        options.FooterKind = options.GroupFooterKind = options.GroupKind = jskSum;
        options.FooterFormat = options.GroupFooterFormat = options.GroupFormat = sum->DisplayFormat;
    }
    return columns;
}

/// The dimensions of a set. The last one of a group that is in use excludes the others.
static TCollectionOf<TViewDimItem> DimensionsOf(const TSQB &sqb)
{
    if (sqb.PivotCollection.Count() == 0)
        return sqb.ViewDimCollection;
    TCollectionOf<TViewDimItem> dimensions;
    for (const auto &item : sqb.PivotCollection) {
        for (const auto &other : dimensions)
            other->Include = other->Include && !(item->Include && item->Group > 0 && other->Group == item->Group);
        *dimensions.Add() = item->ViewDimension();
    }
    return dimensions;
}

void TSQD::AssignFromSQB(const TSQB &sqb)
{
    *this = {};
    Properties = sqb;
    Params = sqb.Params;
    ParamsHash = sqb.ParamsHash;
    FilterConteners = sqb.FilterConteners;
    FieldDefsCollection = ColumnsOf(sqb);
    ViewDimCollection = DimensionsOf(sqb);
    IndexInfo = !sqb.IndexInfo.isEmpty()         ? sqb.IndexInfo
                : !sqb.IndexFieldNames.isEmpty() ? sqb.IndexFieldNames
                                                 : sqb.IndexName;
}
