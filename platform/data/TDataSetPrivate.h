#pragma once

#include "TAggregates.h"
#include "TDataSet.h"
#include "TDataSource.h"
#include "TExpression.h"
#include "TRowView.h"
#include "TellAll.h"

/// What TDataSet and TClientDataSet keep behind their headers.
struct TDataSet::TPrivate
{
    /// The row whose values fields read and write: the cursor's, or one being painted, tested, worked out or saved.
    struct TReading
    {
        TRowId Row = NoRow;
        QVariantList *Values = nullptr;     // of a row being changed
        QVariantList *Calculated = nullptr; // while CalcFields fills them in
    };
    class TReadingScope;

    explicit TPrivate(TDataSet &owner) : Owner(owner) {}

    // Rows and fields
    void Attach(const std::shared_ptr<TRowStore> &rows);
    void Detach();
    void MakeFields();
    void Bind(TField *field);
    void Remove(TField *field);

    // Values
    TReading Current() const;
    TReading ReadingAt(int place) const;
    QVariant ValueIn(const TReading &reading, const TField *field) const;
    QVariant ValueOf(TRowId row, const TField *field) const { return ValueIn({row}, field); }
    QVariant LookupValue(const TReading &reading, const TField *field) const;
    QVariantList CalculatedOf(const TReading &reading) const;
    void SetValue(TField *field, const QVariant &value);
    std::vector<quint64> SortKeysOf(const TField *field) const;
    int Find(const QString &fields, const QVariant &values, TLocateOptions options) const;

    // The cursor
    void CheckActive() const;
    void CheckCanModify() const;
    void Scroll(int place, const std::function<void()> &after = {});
    void StartInsert(bool append);
    void CheckRow() const;
    void StopEditing();
    TRowId CurrentRow() const { return Row < 0 ? NoRow : (*View)[Row]; }

    // What the view of the rows asks and tells
    bool Accepts(TRowId row) const;
    void RowLeaves(TRowId row);
    void RowMoved(TRowId row, int from, int to);
    void Rebuild();

    // Links
    void SetState(TDataSetState state);
    void TellRows();
    template <class F>
    void TellLinks(F tell)
    {
        TellAll(Sources, [&](TDataSource *source) { TellAll(source->FLinks, tell); });
    }

    TDataSet &Owner;
    std::shared_ptr<TRowStore> Store;
    std::unique_ptr<TRowView> View;
    std::unique_ptr<TAggregates> Aggregates;
    QList<TField *> Fields;
    bool OwnFields = false; // made from the rows, gone with them
    QList<TDataSource *> Sources;

    TDataSetState State = dsInactive;
    int Row = -1; // place of the cursor
    bool Bof = true, Eof = true;
    QVariantList Edited;     // values of the row being edited
    QVariantList EditedFrom; // the same when editing began
    bool Modified = false;

    QString Filter;
    TExpression FilterExpression;
    QList<const TField *> FilterFields;
    std::function<bool(TDataSet *)> OnFilterRecord;
    bool Filtered = false;

    bool AutoCalcFields = true;
    int CalculatedCount = 0;
    mutable QHash<TRowId, QVariantList> Calculated; // what CalcFields gave for rows read lately
    mutable QVariantList EditedCalculated;
    mutable TReading *Reading = nullptr;

    int Disabled = 0;
    // Rows not yet told of
    int ChangedRows = 0;
    int ChangedFrom = -1, ChangedTo = -1;
};
