#pragma once

#include <QPointer>

#include "platform/data/TClientDataSet.h"

/// The order of a client dataset as column titles, the sort dialog and stored layouts speak of it: as a text such as
/// "nazwa=0;cena=1" (1 runs downwards; a name alone runs upwards), and by single columns. Other datasets have none.
class TDBSortAgent
{
public:
    struct TEntry
    {
        QString FieldName;
        bool Descending = false;
        bool operator==(const TEntry &) const = default;
    };
    enum TState { NotSorted = -1, Ascending, Descending };

    explicit TDBSortAgent(TDataSet *dataSet = nullptr) { SetDataSet(dataSet); }
    void SetDataSet(TDataSet *dataSet) { FDataSet = qobject_cast<TClientDataSet *>(dataSet); }

    static QList<TEntry> ParseSortText(const QString &text);
    static QString SortTextOf(const QList<TEntry> &entries);

    /// The fields of the order, from the most important one on.
    QList<TEntry> ReadCurrentSort() const;
    QString GetSortText() const { return SortTextOf(ReadCurrentSort()); }
    /// The most important field, empty without an order.
    QString GetSortField() const;
    TState GetFieldSortState(const QString &fieldName) const;
    /// The direction of the most important field; false without an order.
    bool IsSortAscending() const;

    /// Fields that are not there are left out; an empty text gives the order in which the rows came.
    void ApplySortText(const QString &text);
    /// Another order instead of the former one (names with ";" between). One that begins with the field in that
    /// direction stays, with its further fields. NotSorted leaves any order that has the field, else it runs upwards.
    void SortByField(const QString &fieldNames, TState direction = Ascending);
    /// A click on a column's title: upwards, then downwards and upwards by turns.
    void ToggleField(const QString &fieldName);
    void SetSortAscending(bool ascending);

private:
    void Apply(const QList<TEntry> &entries);

    QPointer<TClientDataSet> FDataSet;
};

inline void SortDataSetByText(TDataSet *dataSet, const QString &sortText)
{
    TDBSortAgent(dataSet).ApplySortText(sortText);
}
inline void SortDataSetByField(TDataSet *dataSet, const QString &fieldNames, bool ascending = true)
{
    TDBSortAgent(dataSet).SortByField(fieldNames, ascending ? TDBSortAgent::Ascending : TDBSortAgent::Descending);
}
