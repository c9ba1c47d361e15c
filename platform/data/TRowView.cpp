#include "TRowView.h"

#include "Formats.h"
#include "SortKeys.h"
#include "TKeyIndex.h"

TRowView::TRowView(TDataSet &owner, std::shared_ptr<TRowStore> rows) : FOwner(owner), FStore(std::move(rows))
{
    FStore->Watch(this);
}

TRowView::~TRowView()
{
    FStore->Unwatch(this);
}

void TRowView::Number() const
{
    FPlaces.assign(FStore->End(), -1);
    for (int place = 0; place < Count(); ++place)
        FPlaces[FRows[place]] = place;
}

int TRowView::PlaceOf(TRowId row) const
{
    if (row >= FPlaces.size() || FPlaces[row] < 0)
        return -1;
    const int start = std::min(FPlaces[row], Count() - 1);
    const auto isAt = [&](int place) { return place >= 0 && place < Count() && FRows[place] == row; };
    int distance = 0;
    while (!isAt(start - distance) && !isAt(start + distance))
        ++distance;
    constexpr int far = 1000;
    if (distance > far)
        Number();
    else
        FPlaces[row] = isAt(start - distance) ? start - distance : start + distance;
    return FPlaces[row];
}

bool TRowView::Accepts(TRowId row) const
{
    return row == FHeld || (FStore->Exists(row) && FOwner.Accepts(row));
}

void TRowView::Rebuild()
{
    std::vector<TRowId> rows;
    rows.reserve(FStore->Order().size());
    for (const TRowId row : FStore->Order())
        if (Accepts(row))
            rows.push_back(row);
    Sort(rows);
    if (FHeld != NoRow && std::find(rows.begin(), rows.end(), FHeld) == rows.end())
        rows.insert(rows.begin() + std::min(qsizetype(PlaceOf(FHeld)), qsizetype(rows.size())), FHeld);
    FRows = std::move(rows);
    Number();
    ForgetKeys();
}

void TRowView::ForgetKeys()
{
    for (const auto &index : FKeyIndexes)
        index->Reset();
}

void TRowView::Sort(std::vector<TRowId> &rows) const
{
    if (FSortFields.isEmpty() || rows.empty())
        return;
    // By row: the keys of each sort field, turned round where it runs downwards.
    std::vector<std::vector<quint64>> keys;
    for (const TSortField &by : FSortFields) {
        keys.push_back(FOwner.SortKeysOf(by.Field));
        if (by.Descending)
            for (quint64 &key : keys.back())
                key = ~key;
    }
    std::vector<std::pair<quint64, TRowId>> order(rows.size());
    for (size_t i = 0; i < rows.size(); ++i)
        order[i] = {keys[0][rows[i]], rows[i]};
    std::sort(order.begin(), order.end(), [&](const auto &a, const auto &b) {
        if (a.first != b.first)
            return a.first < b.first;
        for (size_t i = 1; i < keys.size(); ++i)
            if (const quint64 left = keys[i][a.second], right = keys[i][b.second]; left != right)
                return left < right;
        return a.second < b.second;
    });
    for (size_t i = 0; i < rows.size(); ++i)
        rows[i] = order[i].second;
}

int TRowView::Compare(TRowId a, TRowId b) const
{
    for (const TSortField &by : FSortFields)
        if (const int order = CompareValues(FOwner.ValueOf(a, by.Field), FOwner.ValueOf(b, by.Field)))
            return by.Descending ? -order : order;
    return a < b ? -1 : a > b;
}

int TRowView::PlaceFor(TRowId row) const
{
    if (FSortFields.isEmpty())
        return NaturalPlaceFor(row);
    const auto place =
        std::partition_point(FRows.begin(), FRows.end(), [&](TRowId other) { return Compare(other, row) < 0; });
    return int(place - FRows.begin());
}

/// Behind the nearest row before it that is shown.
int TRowView::NaturalPlaceFor(TRowId row) const
{
    const std::vector<TRowId> &order = FStore->Order();
    auto before = std::find(order.rbegin(), order.rend(), row);
    while (before != order.rend())
        if (const int place = PlaceOf(*before++); place >= 0)
            return place + 1;
    return 0;
}

/// Whether the row there still stands between its neighbours.
bool TRowView::FitsAt(int place) const
{
    return FSortFields.isEmpty() || ((place == 0 || Compare(FRows[place - 1], FRows[place]) < 0) &&
                                     (place == Count() - 1 || Compare(FRows[place], FRows[place + 1]) < 0));
}

void TRowView::Hold(TRowId row, int place)
{
    FHeld = row;
    if (PlaceOf(row) >= 0)
        return;
    FPlaces.resize(FStore->End(), -1);
    FRows.insert(FRows.begin() + place, row);
    FPlaces[row] = place;
}

void TRowView::Release()
{
    const TRowId row = std::exchange(FHeld, NoRow);
    const int place = PlaceOf(row);
    if (place >= 0 && !FStore->Exists(row)) {
        FRows.erase(FRows.begin() + place);
        FPlaces[row] = -1;
    }
}

void TRowView::RowChanging(TRowId row)
{
    if (PlaceOf(row) >= 0 && FStore->Exists(row))
        FOwner.RowLeaves(row);
}

void TRowView::RowChanged(TRowId row)
{
    const int from = PlaceOf(row);
    const bool accepted = Accepts(row);
    int to = accepted ? from : -1;
    FPlaces.resize(FStore->End(), -1);
    if (from >= 0 && !(accepted && FitsAt(from))) {
        FRows.erase(FRows.begin() + from);
        FPlaces[row] = to = -1;
    }
    if (accepted && to < 0) {
        to = PlaceFor(row);
        FRows.insert(FRows.begin() + to, row);
        FPlaces[row] = to;
    }
    for (const auto &index : FKeyIndexes)
        index->RowChanged(row);
    FOwner.RowMoved(row, from, to);
}

void TRowView::RowsReset()
{
    FOwner.Rebuild();
}

void TRowView::Announce()
{
    FOwner.TellRows();
}

int TRowView::Find(const QList<TField *> &fields, const QVariantList &values, TLocateOptions options)
{
    const bool caseInsensitive = options.testFlag(loCaseInsensitive);
    const auto read = [this](TRowId row, const TField *field) { return FOwner.ValueOf(row, field); };
    if (options.testFlag(loPartialKey))
        return FindPartial(fields, values, caseInsensitive);
    auto index = std::find_if(FKeyIndexes.begin(), FKeyIndexes.end(),
                              [&](const auto &index) { return index->IsFor(fields, caseInsensitive); });
    const bool searchedBefore = index != FKeyIndexes.end();
    if (!searchedBefore)
        index = FKeyIndexes.insert(index, std::make_unique<TKeyIndex>(fields, caseInsensitive, read));
    TKeyIndex &keys = **index;
    if (!searchedBefore) {
        const auto found =
            std::find_if(FRows.begin(), FRows.end(), [&](TRowId row) { return keys.Matches(row, values); });
        return found == FRows.end() ? -1 : int(found - FRows.begin());
    }
    if (!keys.IsBuilt())
        keys.Build(FRows, FStore->End());
    int first = -1;
    for (const TRowId row : keys.Find(values))
        if (const int place = PlaceOf(row); place >= 0 && (first < 0 || place < first))
            first = place;
    return first;
}
