#pragma once

#include <QVariantList>

#include "TRowStore.h"

class TKeyIndex;

/// The rows that one dataset shows: those its filter lets through, in its order. Follows every change of the rows
/// by moving just the row it touches.
class TRowView : public IRowWatcher
{
public:
    struct TSortField
    {
        const TField *Field;
        bool Descending = false;
        bool operator==(const TSortField &) const = default;
    };

    TRowView(TDataSet::TPrivate &owner, std::shared_ptr<TRowStore> rows);
    ~TRowView() override;

    /// Null for a closed dataset.
    static const TRowView *Of(const TDataSet &dataSet);
    const TRowStore &Store() const { return *FStore; }
    int Count() const { return int(FRows.size()); }
    TRowId operator[](int place) const { return FRows[place]; }
    /// The rows as they stand now. The list costs nothing until they change.
    const QList<TRowId> &Rows() const { return FRows; }
    /// The place of a row; -1 for one that is not shown.
    int PlaceOf(TRowId row) const;

    const QList<TSortField> &SortFields() const { return FSortFields; }
    void SetSortFields(const QList<TSortField> &fields) { FSortFields = fields; }
    /// Filters and sorts everything anew. When that fails all stays as it was.
    void Rebuild();
    /// Something that searches read has changed elsewhere.
    void ForgetKeys();

    /// New rows with the filter that was in force: it hides none of them from whoever has just typed them.
    QHash<TRowId, std::pair<QString, QString>> MadeUnder;

    /// A row being edited stays shown where it is, whatever becomes of it; one being inserted gets its place by this.
    void Hold(TRowId row, int place);
    /// The held row is about to be changed, which finds its place.
    void Unhold() { FHeld = NoRow; }
    /// The held row stays as it was and finds its place now, or goes.
    void Release();

    /// Somebody goes from row to row: until he is through (NoRow) they keep their places whatever becomes of them, and
    /// the one he is at is shown in any case.
    void Visit(TRowId row);
    /// For who goes through all rows (ForEachRow).
    static void VisitAll(TDataSet &dataSet, const std::function<void()> &work);
    /// Somebody types in the table: until he has left it, rows stand where he sees them, whatever their order would be,
    /// and also those that the filter would hide now.
    static void KeepOrder(const TDataSet &dataSet, bool typed);
    static bool KeepsOrder(const TDataSet &dataSet);
    /// The same after all rows were read anew: their places in the order in which he sees them.
    static void KeepOrder(const TDataSet &dataSet, const std::vector<int> &places);
    /// Fetches also the rows that a list has not been handed yet; returns how many there are.
    static int FetchAll(const TDataSet &dataSet);

    /// The place of the first row with these values, or -1.
    int Find(const QList<TField *> &fields, const QVariantList &values, TLocateOptions options);
    /// The first place whose sort fields do not come before the values (those of the first fields will do).
    int Nearest(const QVariantList &values) const;
    int FindTyped(const TField *field, const QString &typed, Qt::CaseSensitivity sensitivity) const;
    /// Order of a row's first sort fields and the values.
    int CompareWith(TRowId row, const QVariantList &values) const;
    /// A field is going away.
    void Forget(const TField *field);

    void RowChanging(TRowId row) override;
    void RowChanged(TRowId row) override;
    void RowsReset() override;
    void Announce() override;

private:
    bool Accepts(TRowId row) const;
    bool BeginsWith(TRowId row, const QList<TField *> &fields, const QVariantList &values,
                    TLocateOptions options) const;
    void Sort(QList<TRowId> &rows) const;
    void Number() const;
    int Compare(TRowId a, TRowId b) const;
    template <class F, class T>
    T Attempt(F work, T otherwise);
    void Place(TRowId row);
    int PlaceFor(TRowId row) const;
    int NaturalPlaceFor(TRowId row) const;
    bool FitsAt(int place) const;
    void SortAgain();

    TDataSet::TPrivate &FOwner;
    std::shared_ptr<TRowStore> FStore;
    QList<TRowId> FRows; // shared with those who show them: read it only as a constant
    // Where each row was when last looked for, -1 for rows not shown. Rows that came and went since have moved it a
    // little, so the search for it starts there.
    mutable std::vector<int> FPlaces;
    TRowId FHeld = NoRow, FVisited = NoRow;
    bool FTyped = false;
    // Rows that changed while others were held or visited may stand in the wrong place.
    bool FUnsorted = false;
    QList<TSortField> FSortFields;
    std::vector<std::unique_ptr<TKeyIndex>> FKeyIndexes;
};
