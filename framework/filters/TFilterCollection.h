#pragma once

#include <QStringList>
#include <QVariant>

#include "framework/data/JSql.h"
#include "framework/props/TCollection.h"

class TBxParamPersist;
class TDataSet;
class TFilterItem;

/// What the user can narrow a list by. The program defines the conditions once, the user sets their values:
///
///     FC.Filters.Define({
///         Filter("K.symbol", "Symbol").Flags({ffEqu, ffLike, ffLikeBegin}),
///         Filter("CL1.osoba", "Wykonawca").Named("wykonawca").LookUp("GUID", "NazwiskoImie", Persons),
///         Filter("C.StartTime", "Data rozpoczęcia").Type(ftDate).Flags({ffEqu, ffBetween}, ffBetween),
///     });
class TFilterCollection : public TCollectionOf<TFilterItem>
{
public:
    /// Adds conditions behind those that are there. Two of one name cannot be told apart: an error.
    void Define(std::initializer_list<TFilterItem> items);

    // Names are compared without regard to case; null when there is none.
    TFilterItem *FindByName(const QString &name) const;
    /// The first one on the field; with an alias, on that table's field.
    TFilterItem *FindByField(const QString &fieldName, const QString &aliasName = {}) const;

    /// What the active conditions ask of the server, in brackets; empty when there are none. Raises when a value cannot
    /// be understood.
    TSqlText BuildWhere(TOrAnd connector, const QString &objectKey = {}) const;
    /// Whether the dataset's current row passes the active conditions that are tested here.
    bool AcceptRecord(const TDataSet &dataSet) const;

    // For people, without the items named in skip (with ";" between)
    QString GetDescriptionText(const QString &separator, const QString &skip = {}) const;
    /// A line each. Names that stand for keys are looked up when they are not known yet.
    QString GetInfoText();
    /// The conditions that the user has set and that leave rows out, each in its words.
    QStringList GetSentences();

    bool HasActive() const;
    bool AnyActiveOrEmpty() const { return Count() == 0 || HasActive(); }
    /// How many stand for the parameters of a saved query, and how many others there are.
    int CountParam() const;
    int CountNonParam() const { return Count() - CountParam(); }
    int CountVisible() const;

    // Set by the program. Nothing happens when there is no such field.
    void SetEqualFilter(const QString &fieldName, const QVariant &value, const QString &aliasName = {},
                        bool visible = true);
    void SetFilterNeg(const QString &fieldName, bool neg, const QString &aliasName = {});
    void SetAllActive(bool active);
    /// All that the user may switch himself.
    void SwitchOffVisible();

    /// Takes values and switches over from the items of the same name; what an item is, stays.
    void TakeState(const TFilterCollection &source);
    /// Active items first, the one changed last at the top.
    void SortActiveFirst();

    // A saved query's parameters bound to items: their values before the user sets them, and afterwards.
    void LoadFromParams(const QList<TBxParamPersist *> &params);
    void StoreToParams(const QList<TBxParamPersist *> &params) const;
};

/// The condition of a quick search: every word somewhere in one of the fields (names with ";" between). Words stand
/// with blanks or "&" between them; with "|" one of them is enough. Blanks beside "&" and "|" are looked for too.
TSqlText BuildSearchCondition(const QString &fields, const QString &text);
/// What people type stands in the text. A number may be typed in groups: 7811767696 is found by "781-176-76-96".
TSqlText ContainsTyped(const TSqlText &text, const QString &typed);
