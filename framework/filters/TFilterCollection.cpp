#include "TFilterItem.h"

#include "framework/data/TBxParams.h"
#include "platform/data/EError.h"

static bool IsSame(const QString &a, const QString &b)
{
    return a.compare(b, Qt::CaseInsensitive) == 0;
}

void TFilterCollection::Define(std::initializer_list<TFilterItem> items)
{
    for (const TFilterItem &item : items) {
        if (FindByName(item.Name))
            throw EError(QStringLiteral("Filtr \"%1\" jest na liście dwa razy.").arg(item.Name));
        *Add() = item;
    }
}

// ---- Items

template <class TTest>
static TFilterItem *FindItem(const TFilterCollection &items, const TTest &test)
{
    const auto found = std::find_if(items.begin(), items.end(), [&](const auto &item) { return test(*item); });
    return found == items.end() ? nullptr : found->get();
}

template <class TTest>
static int CountItems(const TFilterCollection &items, const TTest &test)
{
    return int(std::count_if(items.begin(), items.end(), [&](const auto &item) { return test(*item); }));
}

TFilterItem *TFilterCollection::FindByName(const QString &name) const
{
    return FindItem(*this, [&](const TFilterItem &item) { return IsSame(item.Name, name); });
}

TFilterItem *TFilterCollection::FindByField(const QString &fieldName, const QString &aliasName) const
{
    return FindItem(*this, [&](const TFilterItem &item) {
        return IsSame(item.FieldName, fieldName) && (aliasName.isEmpty() || IsSame(item.AliasName, aliasName));
    });
}

bool TFilterCollection::HasActive() const
{
    return FindItem(*this, [](const TFilterItem &item) { return item.IsActive(); });
}

int TFilterCollection::CountParam() const
{
    return CountItems(*this, [](const TFilterItem &item) { return item.KindFilter == kfParam; });
}

int TFilterCollection::CountVisible() const
{
    return CountItems(*this, [](const TFilterItem &item) { return item.GetVisible(); });
}

// ---- Conditions

TSqlText TFilterCollection::BuildWhere(TOrAnd connector, const QString &objectKey) const
{
    QList<TSqlText> conditions;
    for (const auto &item : *this) {
        if (item->IsActive())
            conditions += item->GetSQLCondition(objectKey);
    }
    conditions.removeAll(TSqlText());
    const TSqlText joined = TSqlText::Joined(conditions, connector == oaOR ? " OR " : " AND ");
    return joined.IsEmpty() ? joined : "(" + joined + ")";
}

bool TFilterCollection::AcceptRecord(const TDataSet &dataSet) const
{
    return std::all_of(begin(), end(),
                       [&](const auto &item) { return !item->IsActive() || item->AcceptRecord(dataSet); });
}

// ---- For people

QString TFilterCollection::GetDescriptionText(const QString &separator, const QString &skip) const
{
    const QStringList skipped = skip.split(u';');
    QStringList lines;
    for (const auto &item : *this) {
        if (item->IsActive() && !skipped.contains(item->Name, Qt::CaseInsensitive))
            lines += item->GetDescription();
    }
    lines.removeAll(QString());
    return lines.join(separator);
}

QString TFilterCollection::GetInfoText()
{
    for (const auto &item : *this) {
        if (item->IsActive())
            item->RefreshLookupTexts();
    }
    return GetDescriptionText(QStringLiteral("\n"));
}

QStringList TFilterCollection::GetSentences()
{
    QStringList sentences;
    for (const auto &item : *this) {
        if (!item->GetVisible() || item->KindFilter == kfParam || !item->Narrows())
            continue;
        item->RefreshLookupTexts();
        sentences += item->GetSentence();
    }
    return sentences;
}

// ---- Set by the program

void TFilterCollection::SetEqualFilter(const QString &fieldName, const QVariant &value, const QString &aliasName,
                                       bool visible)
{
    if (TFilterItem *const item = FindByField(fieldName, aliasName)) {
        item->Flag = ffEqu;
        item->ValueDown = value;
        item->Active = true;
        item->Visible = visible;
    }
}

void TFilterCollection::SetFilterNeg(const QString &fieldName, bool neg, const QString &aliasName)
{
    if (TFilterItem *const item = FindByField(fieldName, aliasName))
        item->Neg = neg;
}

void TFilterCollection::SetAllActive(bool active)
{
    for (const auto &item : *this)
        item->Active = active;
}

void TFilterCollection::SwitchOffVisible()
{
    for (const auto &item : *this) {
        item->NestedFilters.SwitchOffVisible();
        item->Active &= !item->Visible || item->KindFilter == kfParam;
    }
}

void TFilterCollection::TakeState(const TFilterCollection &source)
{
    for (const auto &item : *this) {
        if (const TFilterItem *const namesake = source.FindByName(item->Name))
            item->TakeState(*namesake);
    }
}

void TFilterCollection::SortActiveFirst()
{
    std::stable_sort(FItems.begin(), FItems.end(), [](const auto &a, const auto &b) {
        const auto place = [](const auto &item) { return item->IsActive() ? item->Order() : 1; };
        return place(a) < place(b);
    });
}

// ---- Parameters of saved queries

static QVariant &BoundOf(TFilterItem &item, const TBxParamPersist &param)
{
    return param.FilterValueKind == TBxParamPersist::pfvkFilterUpValue ? item.ValueUp : item.ValueDown;
}

void TFilterCollection::LoadFromParams(const QList<TBxParamPersist *> &params)
{
    for (const TBxParamPersist *const param : params) {
        TFilterItem *const item = param->FilterName.isEmpty() ? nullptr : FindByName(param->FilterName);
        if (item && BoundOf(*item, *param).isNull())
            BoundOf(*item, *param) = param->Value();
    }
}

void TFilterCollection::StoreToParams(const QList<TBxParamPersist *> &params) const
{
    for (TBxParamPersist *const param : params) {
        TFilterItem *const item = param->FilterName.isEmpty() ? nullptr : FindByName(param->FilterName);
        if (item)
            param->FilterValue = item->Active ? BoundOf(*item, *param) : QVariant();
    }
}

// ---- Quick search

TSqlText BuildSearchCondition(const QString &fields, const QString &text)
{
    const QChar separator = text.contains(u'|') ? u'|' : text.contains(u'&') ? u'&' : u' ';
    QList<TSqlText> words;
    for (const QString &word : text.split(separator)) {
        QList<TSqlText> places;
        for (const QString &field : fields.split(u';', Qt::SkipEmptyParts))
            places += "(" + TSqlText(field.trimmed()) + " like " + TSqlText::Value(ContainsText(word)) + ")";
        if (!word.trimmed().isEmpty() && !places.isEmpty())
            words += "(" + TSqlText::Joined(places, " OR ") + ")";
    }
    return TSqlText::Joined(words, separator == u'|' ? " OR " : " AND ");
}

TSqlText ContainsTyped(const TSqlText &text, const QString &typed)
{
    static const QRegularExpression groups("^(PL ?)?\\d[\\d -]*$", QRegularExpression::CaseInsensitiveOption),
        others("\\D");
    const TSqlText asTyped = text + TSqlText(" LIKE ?", ContainsText(typed));
    const QString digits = groups.match(typed).hasMatch() ? QString(typed).remove(others) : QString();
    return digits.isEmpty() || digits == typed
               ? asTyped
               : "(" + asTyped + " OR " + text + TSqlText(" LIKE ?", ContainsText(digits)) + ")";
}
