#pragma once

#include <QVariantList>

#include "TAggregates.h"
#include "TDataSet.h"
#include "TDataSource.h"
#include "TExpression.h"
#include "TNameIndex.h"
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
    /// Makes it another row than the cursor's for a while.
    class TReadingScope
    {
    public:
        TReadingScope(TPrivate &d, const TReading &reading, TDataSetState state);
        ~TReadingScope();

    private:
        TPrivate &FPrivate;
        const TReading FReading;
        const TReading *const FOuter;
        const TDataSetState FOuterState;
    };
    /// What has changed since the links were told last. That the cursor stands elsewhere shows by itself.
    struct TNews
    {
        bool Opening = false, Layout = false, Editing = false;
        int Rows = 0; // a single one went from here to there, -1 for one that came or left
        int From = -1, To = -1;
    };

    /// What one press has changed in a row, as it can be taken back.
    struct TStep
    {
        QVariantList Before;
        bool WasModified;
        QString Field;
        int Press = HandPresses;
        THand Hand = ByHand;
        qint64 Number = TRowStore::ChangeOfPress();
    };

    struct TCondition
    {
        explicit TCondition(const QString &text = {});

        QString Text;
        std::shared_ptr<const TExpression> Expression;
        QList<const TField *> Fields; // that the expression names
    };
    struct TFilter
    {
        TCondition Own;
        std::function<bool(TDataSet *)> OnFilterRecord;
        bool On = false;      // both of them
        TCondition Narrowing; // that people have chosen
        bool HidesRows() const { return On || Narrowing.Expression; }
    };

    explicit TPrivate(TDataSet &owner) : Owner(owner) {}

    void Open();
    void Close();

    // Rows and fields
    void FetchAll();
    /// Waits for those that are still on their way.
    void AwaitRows();
    /// Shows these rows from now on; when that fails all stays as it was.
    void Attach(const std::shared_ptr<TRowStore> &rows);
    void Detach();
    void ResolveFilter();
    void MakeFields(const QList<TRowStore::TColumn> &columns);
    /// Finds the fields' columns.
    void Bind();
    void Bind(TField *field);
    void Add(TField *field);
    void Remove(TField *field);
    const TNameIndex<TField *> &FieldNames();

    // Values
    /// What was given for a list of fields: one value, or a list with one for each.
    static QVariantList AsList(const QVariant &values, const QList<TField *> &fields);
    TReading ReadingAt(int place);
    TReading Current() { return Reading ? *Reading : ReadingAt(Row); }
    QVariant ValueIn(const TReading &reading, const TField *field);
    QVariant ValueOf(TRowId row, const TField *field) { return ValueIn({row}, field); }
    QVariant ValuesIn(const TReading &reading, const QString &names);
    QVariant OldValueOf(const TField *field);
    QVariant LookupValue(const TReading &reading, const TField *field);
    QVariantList CalculatedOf(const TReading &reading);
    void CalculateAmong(const std::vector<TRowId> &rows);
    void ForgetCalculated();
    void SetValue(TField *field, const QVariant &value);
    void ChangeValue(TField *field, const QVariant &value);
    std::vector<TStep> StepsSinceSave() const;
    std::vector<TStep> StepsSinceMistyped(const TField *field, const QVariant &value) const;
    void TakeBack(const TField *choice, const std::vector<TStep> &steps);
    std::vector<quint64> SortKeysOf(const TField *field);
    /// The place of the first row with these values, or -1.
    int Find(const QString &fields, const QVariant &values, TLocateOptions options);

    /// The row at a place, or of a number that HiddenRows gave.
    TRowId RowAt(int place) const;

    // The cursor
    void CheckActive() const;
    void CheckCanModify();
    TRowId CurrentRow() const { return Row < 0 ? NoRow : (*View)[Row]; }
    /// Moves the cursor between the hooks around a scroll.
    void Scroll(const std::function<void()> &move);
    void GoTo(int place);
    void GoToRow(TRowId row);
    /// To the first one still shown from a place of these rows on, else to the last before it.
    void GoToNearest(const QList<TRowId> &rows, int place);
    void StartInsert(bool append);
    void Browse();
    /// Leaves the row as it was; one being inserted goes again.
    void StopEditing();
    /// Takes back what was done last to the row being edited; false when nothing was.
    bool UndoStep();

    /// Changes become the rows' own, with the values given.
    TRowStore::TSent Send(const std::vector<std::pair<TRowId, QVariantList>> &rows);

    // What the view of the rows asks and tells
    bool Accepts(TRowId row);
    void RowMoved(TRowId row, int from, int to);
    void RowNews(int from, int to);
    void Rebuild();
    /// When the new filter cannot be worked out, the old one stays.
    void SetFilter(TFilter filter);
    void SetCondition(TCondition TFilter::*which, const QString &text);

    // Links are told once an operation is complete, and not while controls are disabled.
    void SetState(TDataSetState state);
    void TellNews();
    /// A listener may change the rows while others have not even heard that they were opened: those hear that first.
    void TellOpening(TDataLink *link);
    bool KnowsOpening(TDataLink *link) const { return !Unaware.contains(link); }
    template <class F>
    void TellLinks(F tell)
    {
        TellAll(Sources, [&](TDataSource *source) { TellAll(source->FLinks, tell); });
    }

    TDataSet &Owner;
    std::shared_ptr<TRowStore> Store;
    std::unique_ptr<TRowView> View;
    TAggregates Aggregates{*this};
    QList<TField *> Fields;
    QList<TAggregateField *> AggregateFields;
    std::optional<TNameIndex<TField *>> Names; // of both kinds; made when somebody asks
    bool OwnFields = false;                    // made from the rows, gone with them
    QList<TDataSource *> Sources;

    TDataSetState State = dsInactive;
    int Row = -1; // place of the cursor
    bool Bof = true, Eof = true;
    QVariantList Edited;         // values of the row being edited
    QVariantList EditedFrom;     // the same when editing began
    TRowId InsertedFrom = NoRow; // where the cursor stood then
    bool Modified = false;
    bool LogChanges = true;
    std::vector<TStep> Steps;                 // of the row being edited
    bool Changing = false;                    // a value, and what follows from it
    QHash<TRowId, std::vector<TStep>> Posted; // those of rows that somebody has typed in
    int Begun = 0;                            // the press that has made a new row

    TFilter Filter;

    int CalculatedCount = 0;
    QHash<TRowId, QVariantList> Calculated; // what CalcFields gave for rows read lately
    QVariantList EditedCalculated;
    std::vector<TRowId> Among; // the rows, in order, that these were calculated for; none for all
    bool AddsUp = false;       // some rows
    const TReading *Reading = nullptr;

    int Disabled = 0;
    TNews News;
    QList<TDataLink *> Unaware; // while links are told of an opening, those whose turn is yet to come
    int ToldPlace = -1;         // of the cursor, as links know it
    TRowId ToldRow = NoRow;
};
