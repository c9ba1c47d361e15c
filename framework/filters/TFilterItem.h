#pragma once

#include <QVariantList>

#include <functional>
#include <memory>

#include "TFilterCollection.h"

#include "framework/data/TArrayIN.h"
#include "platform/data/TField.h"

class TClientDataSet;

/// Who tests a condition.
enum TKindFilter {
    kfLocal, // the workstation, row by row
    kfSQL,   // the server
    kfBoth,
    kfParam // nobody: it holds a parameter of a saved query
};

/// How the value of a condition is chosen.
enum TFilterValueKind { vkText, vkDate, vkNumber, vkLookUp, vkLogic };

/// One condition of a list: a field, a comparison and its values. Only what the user sets is kept in his profile: what
/// is compared, and every text that becomes SQL, comes from the program each time.
class TFilterItem
{
    Q_GADGET
    Q_PROPERTY(bool Active MEMBER Active)
    Q_PROPERTY(QString Name MEMBER Name)
    Q_PROPERTY(QVariant ValueDown MEMBER ValueDown)
    Q_PROPERTY(QVariant ValueUp MEMBER ValueUp)
    Q_PROPERTY(TFilterFlag Flag MEMBER Flag)
    Q_PROPERTY(bool Neg MEMBER Neg)
    Q_PROPERTY(bool CaseSensitive MEMBER CaseSensitive)
    Q_PROPERTY(TCollection *ValueArrayIN READ GetValueArrayIN)
    Q_PROPERTY(TCollection *NestedFilters READ GetNestedFilters)
public:
    enum TFilterFlag {
        ffEqu,
        ffLess,    // or equal
        ffGreater, // or equal
        ffBetween, // both ends included
        ffIN,
        ffAND,       // the field holds several texts with ";" between them, all of these among them
        ffLike,      // contains; "%" and "_" in the text make it a pattern
        ffLikeBegin, // begins with
        ffLogic,     // the field is the condition
        ffLogicSQL   // LookUpSQL is
    };
    Q_ENUM(TFilterFlag)

    TFilterItem() = default;
    explicit TFilterItem(const QString &field, const QString &label);

    // What it is, said by the program
    TFilterItem &Named(const QString &name) { return Name = name, *this; }
    TFilterItem &Type(TFieldType type);
    /// The comparisons offered, and the one to begin with. What contains a text may always begin with it.
    TFilterItem &Flags(const QList<TFilterFlag> &flags, std::optional<TFilterFlag> first = {});
    /// Values are keys: people see names instead (the first field of the list), from a dataset or a query.
    TFilterItem &LookUp(const QString &keyField, const QString &resultFields,
                        std::function<TClientDataSet *()> dataSet);
    TFilterItem &LookUp(const QString &keyField, const QString &resultFields, const TSqlText &sql);
    TFilterItem &Hidden() { return Visible = false, *this; }
    TFilterItem &On() { return Active = true, *this; }
    /// Made of conditions of its own. LookUpSQL may be a query that takes them up in its WHERE clause, with "%d" for
    /// how many there are.
    TFilterItem &Nested(std::initializer_list<TFilterItem> items, TOrAnd connector, const TSqlText &sql = {});

    QString Name;
    QString FieldName; // or an SQL expression
    QString AliasName;
    QString DisplayLabel;
    TKindFilter KindFilter = kfSQL;
    bool Visible = true;
    QList<TFilterFlag> AvaibleFlags{ffEqu, ffLess, ffGreater, ffBetween, ffLike, ffLikeBegin};
    QString LookUpFieldName, LookUpResultFieldName;
    TSqlText LookUpSQL;
    /// Asked before LookUpSQL.
    std::function<TClientDataSet *()> OnGetLookUpDataSet;
    /// Wraps an ffIN condition, which stands for "#FilterItem#" in it; "#objGUID#" is the field of the item this one is
    /// nested in.
    TSqlText SubSelectSQL;
    /// Always asked along with the condition.
    TSqlText ExtraAndStatement;
    TOrAnd NestedOrAnd = oaAND;
    /// Has the last word on what the server is asked.
    std::function<void(const TFilterItem &item, TSqlText &condition)> OnCustomSQLStatement;
    /// A window of the program's own in which the value is set.
    std::function<void(TFilterItem &item)> OnCustomSettings;

    // What the user sets
    bool Active = false;
    TFilterFlag Flag = ffEqu;
    bool Neg = false;
    bool CaseSensitive = false;
    // A day may also be a number: so many from today, whenever the list is read.
    QVariant ValueDown; // the only one but for ffBetween
    QVariant ValueUp;
    TArrayIN ValueArrayIN;
    TFilterCollection NestedFilters;

    TFieldType FieldType() const { return FFieldType; }
    bool HasNestedFilters() const { return NestedFilters.Count() > 0; }
    // One with nested conditions is active and visible as they are.
    bool IsActive() const;
    bool GetVisible() const;
    /// Whether the condition is active, and has been given what it needs to leave rows out.
    bool Narrows() const;
    QString GetDisplayLabel() const { return DisplayLabel.isEmpty() ? FieldName : DisplayLabel; }
    QString GetQualifiedFieldName() const;
    TFilterValueKind GetEditorKind() const;
    // As people read them; of a key the name, once it was looked up
    QString GetValueDownText() const;
    QString GetValueUpText() const;
    /// "neg. Kontrahent = "ABC""
    QString GetSentence() const;
    /// The condition in words, as a line of a list.
    QString GetDescription() const;

    /// A value as it is compared. A day that nobody chose is today. Raises EError for what is none of the field's type.
    QVariant Typed(const QVariant &value) const;
    /// Empty when there is nothing to ask. The key is the field of the item it is nested in.
    TSqlText GetSQLCondition(const QString &objectKey = {}) const;
    /// What the server is asked passes here. No comparison is true of a field without a value.
    bool AcceptRecord(const TDataSet &dataSet) const;

    /// Open, and empty without a source. A query's rows live as long as somebody holds them.
    std::shared_ptr<TClientDataSet> GetLookUpDataSet() const;
    /// Looks up the names of new values, in the dataset given or the item's own.
    void RefreshLookupTexts(const TDataSet *lookUp = nullptr);

    void TakeState(const TFilterItem &source);
    /// The user changed it: it comes first from now on.
    void MarkChanged();
    int Order() const { return FOrder; }

private:
    /// What was found for these values.
    struct TNames
    {
        QVariantList Values;
        QString Down, Up;
    };

    QVariantList Keys() const;
    QVariant DayOf(const QVariant &value) const;
    QString TextOf(const QVariant &value) const;
    TSqlText Comparison(const QString &objectKey) const;
    TSqlText NestedCondition() const;

    TCollection *GetValueArrayIN() { return &ValueArrayIN; }
    TCollection *GetNestedFilters() { return &NestedFilters; }

    TFieldType FFieldType = ftString;
    int FOrder = 0;
    TNames FNames;
};

using TFilterFlag = TFilterItem::TFilterFlag;
using enum TFilterItem::TFilterFlag;

/// A condition on a field as the list's SELECT names it: "K.symbol", or an expression.
inline TFilterItem Filter(const QString &field, const QString &label)
{
    return TFilterItem(field, label);
}

/// How people read the comparisons.
struct TFilterFlagTexts
{
    const char *Caption; // in a list of comparisons
    const char *Hint;    // with the field for "%1"
};
const TFilterFlagTexts &TextsOf(TFilterFlag flag);
