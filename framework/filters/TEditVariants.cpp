#include "TEditVariants.h"

#include "platform/data/TDecimal.h"

// Types as stored lists of values number them.
static constexpr int MemoType = -256, CheckListType = -13, FirstChoiceType = -8, LastChoiceType = -5;

static const QHash<int, TFieldType> NumberedTypes{
    {2, ftSmallint}, {3, ftInteger},  {5, ftFloat},     {6, ftCurrency}, {7, ftDateTime},
    {8, ftString},   {11, ftBoolean}, {20, ftLargeint}, {256, ftString}, {258, ftString},
};

static TFieldType TypeOfValue(const QVariant &value)
{
    if (value.metaType() == QMetaType::fromType<TDecimal>())
        return ftFMTBcd;
    switch (value.typeId()) {
    case QMetaType::Bool:
        return ftBoolean;
    case QMetaType::Int:
        return ftInteger;
    case QMetaType::LongLong:
        return ftLargeint;
    case QMetaType::Double:
        return ftFloat;
    case QMetaType::QDate:
        return ftDate;
    case QMetaType::QTime:
        return ftTime;
    case QMetaType::QDateTime:
        return ftDateTime;
    default:
        return ftString;
    }
}

TFieldType TEditVarItem::FieldType() const
{
    if (VarType == MemoType)
        return ftMemo;
    if (VarType == CheckListType || (VarType >= FirstChoiceType && VarType <= LastChoiceType))
        return ftString;
    return VarType == 0 ? TypeOfValue(Value) : NumberedTypes.value(VarType, ftString);
}

TEditVarItem *TEditVariants::FindValue(const QString &id, const QString &page) const
{
    for (int i = Count() - 1; i >= 0; --i) {
        TEditVarItem &item = *FItems[i];
        if (item.VarEditItemType == eitValue && item.PageName() == page && item.VarId() == id)
            return &item;
    }
    return nullptr;
}
