#include "TSQBFilters.h"

#include "framework/props/PublishedProps.h"

[[maybe_unused]] static const bool FiltersPublished = [] {
    PublishEnum(QMetaType::fromType<TKindFilter>(), {{"kfLocal", kfLocal},
                                                     {"kfSQL", kfSQL},
                                                     {"kfBoth", kfBoth},
                                                     {"kfParam", kfParam},
                                                     {"kfSQLSub_A", kfBoth},
                                                     {"kfSQLSub_B", kfBoth}});
    PublishEnum(QMetaType::fromType<TOrAnd>(), {{"oaOR", oaOR}, {"oaAND", oaAND}});
    return true;
}();

static QList<TFilterFlag> FlagsOf(const QStringList &names)
{
    QList<TFilterFlag> flags;
    const QMetaEnum members = QMetaEnum::fromType<TFilterFlag>();
    for (const QString &name : names) {
        bool isKnown = false;
        const int flag = members.keyToValue(name.toLatin1(), &isKnown);
        if (isKnown)
            flags += TFilterFlag(flag);
    }
    return flags.isEmpty() ? QList<TFilterFlag>{ffEqu} : flags;
}

TFilterItem TSQBFilterItem::Condition() const
{
    TFilterItem item(FieldName, DisplayLabel);
    item.FieldName = FieldName;
    item.AliasName = AliasName;
    item.Name = !Name.isEmpty() ? Name : AliasName.isEmpty() ? FieldName : AliasName + '_' + FieldName;
    item.Visible = Visible;
    item.KindFilter = KindFilter;
    item.LookUpFieldName = LookUpFieldName;
    item.LookUpResultFieldName = LookUpResultFieldName;
    item.LookUpSQL = TSqlText(SQLLookUp.isEmpty() ? LookUpSQL : SQLLookUp.join('\n'));
    item.SubSelectSQL = TSqlText(SubSelectSQL);
    item.ExtraAndStatement = TSqlText(ExtraAndStatement);
    item.NestedOrAnd = NestedOrAnd;
    for (const auto &nested : NestedFilters)
        *item.NestedFilters.Add() = nested->Condition();

    const QList<TFilterFlag> flags = FlagsOf(AvaibleFlags);
    item.Flags(flags, flags.contains(Flag) ? Flag : flags.first());
    item.Active = Active;
    item.Neg = Neg;
    item.CaseSensitive = CaseSensitive;
    item.ValueDown = ValueDown;
    item.ValueUp = ValueUp;
    item.ValueArrayIN = ValueArrayIN;
    item.Type(FieldType);
    return item;
}

void TSQBFilterItem::TakeState(const TFilterItem &condition)
{
    Active = condition.Active;
    Flag = condition.Flag;
    Neg = condition.Neg;
    CaseSensitive = condition.CaseSensitive;
    ValueDown = condition.ValueDown;
    ValueUp = condition.ValueUp;
    ValueArrayIN = condition.ValueArrayIN;
    for (const auto &nested : NestedFilters) {
        if (const TFilterItem *const set = condition.NestedFilters.FindByName(nested->Condition().Name))
            nested->TakeState(*set);
    }
}

TFilterCollection TSQBFilters::Conditions() const
{
    TFilterCollection conditions;
    for (const auto &item : Filters)
        *conditions.Add() = item->Condition();
    return conditions;
}

void TSQBFilters::TakeState(const TFilterCollection &conditions)
{
    for (const auto &item : Filters) {
        if (const TFilterItem *const set = conditions.FindByName(item->Condition().Name))
            item->TakeState(*set);
    }
}
