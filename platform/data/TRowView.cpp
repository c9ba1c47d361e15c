#include "TRowView.h"

#include <QVariantList>

#include "EError.h"
#include "Formats.h"
#include "TDataSetPrivate.h"
#include "TKeyIndex.h"

TRowView::TRowView(TDataSet::TPrivate &owner, std::shared_ptr<TRowStore> rows) : FOwner(owner), FStore(std::move(rows))
{
    FStore->Watch(this);
}

TRowView::~TRowView()
{
    FStore->Unwatch(this);
}

const TRowView *TRowView::Of(const TDataSet &dataSet)
{
    return dataSet.D->View.get();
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
    return row == FHeld || (FStore->Exists(row) && (row == FVisited || FOwner.Accepts(row)));
}

void TRowView::Rebuild()
{
    QList<TRowId> rows;
    rows.reserve(qsizetype(FStore->Order().size()));
    for (const TRowId row : FStore->Order())
        if (Accepts(row))
            rows.push_back(row);
    Sort(rows);
    if (FHeld != NoRow && std::find(rows.begin(), rows.end(), FHeld) == rows.end())
        rows.insert(std::clamp(PlaceOf(FHeld), 0, int(rows.size())), FHeld);
    FRows = std::move(rows);
    Number();
    ForgetKeys();
}

void TRowView::ForgetKeys()
{
    for (const auto &index : FKeyIndexes)
        index->Reset();
}

void TRowView::Sort(QList<TRowId> &rows) const
{
    if (FSortFields.isEmpty() || rows.isEmpty())
        return;
    // By row: the keys of each sort field, turned round where it runs downwards.
    std::vector<std::vector<quint64>> keys;
    for (const TSortField &by : FSortFields) {
        keys.push_back(FOwner.SortKeysOf(by.Field));
        if (by.Descending)
            for (quint64 &key : keys.back())
                key = ~key;
    }
    std::vector<std::pair<quint64, TRowId>> order;
    order.reserve(rows.size());
    for (const TRowId row : std::as_const(rows))
        order.emplace_back(keys[0][row], row);
    std::sort(order.begin(), order.end(), [&](const auto &a, const auto &b) {
        if (a.first != b.first)
            return a.first < b.first;
        for (size_t i = 1; i < keys.size(); ++i)
            if (const quint64 left = keys[i][a.second], right = keys[i][b.second]; left != right)
                return left < right;
        return a.second < b.second;
    });
    std::transform(order.begin(), order.end(), rows.begin(), [](const auto &row) { return row.second; });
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
    FRows.insert(place, row);
    FPlaces[row] = place;
}

void TRowView::Release()
{
    const TRowId row = std::exchange(FHeld, NoRow);
    const bool counted = FStore->Exists(row);
    Place(row);
    if (counted && PlaceOf(row) < 0)
        FOwner.Aggregates.RowLeaves(row);
    SortAgain();
}

void TRowView::Visit(TRowId row)
{
    FVisited = row;
    if (row == NoRow)
        return SortAgain();
    if (PlaceOf(row) >= 0 || !FStore->Exists(row))
        return;
    Place(row);
    FOwner.Aggregates.RowComes(row);
    FUnsorted = true;
}

void TRowView::KeepOrder(const TDataSet &dataSet, bool typed)
{
    TRowView *const view = dataSet.D->View.get();
    if (!view || std::exchange(view->FTyped, typed) == typed || typed || view->FHeld != NoRow)
        return;
    view->SortAgain();
    dataSet.D->TellNews();
}

bool TRowView::KeepsOrder(const TDataSet &dataSet)
{
    return dataSet.D->View && dataSet.D->View->FTyped;
}

void TRowView::KeepOrder(const TDataSet &dataSet, const std::vector<int> &places)
{
    TDataSet::TPrivate &owner = *dataSet.D;
    TRowView &view = *owner.View;
    const TRowId row = owner.CurrentRow();
    QList<TRowId> rows;
    for (const int place : places)
        rows += view[place];
    view.FRows = std::move(rows);
    view.Number();
    view.FTyped = view.FUnsorted = true;
    owner.Row = view.PlaceOf(row);
    owner.News.Rows = 2;
    owner.TellNews();
}

void TRowView::SortAgain()
{
    if (FVisited == NoRow && !FTyped && std::exchange(FUnsorted, false))
        FOwner.Rebuild();
}

void TRowView::RowChanging(TRowId row)
{
    if (PlaceOf(row) >= 0 && FStore->Exists(row))
        FOwner.Aggregates.RowLeaves(row);
}

void TRowView::RowChanged(TRowId row)
{
    Place(row);
    for (const auto &index : FKeyIndexes)
        index->RowChanged(row);
    if (PlaceOf(row) >= 0 && FStore->Exists(row))
        FOwner.Aggregates.RowComes(row);
    FUnsorted |= FHeld != NoRow && FHeld != row && !FSortFields.isEmpty();
}

/// Rows are changing and nobody can stop that any more: where a hook of the program fails, the row stays in sight, and
/// the error comes up when everything is read anew afterwards.
template <class F, class T>
T TRowView::Attempt(F work, T otherwise)
{
    try {
        return work();
    } catch (const EError &) {
        FUnsorted = true;
        return otherwise;
    }
}

/// Puts a row where it belongs, or takes it out.
void TRowView::Place(TRowId row)
{
    const int from = PlaceOf(row);
    const bool stays = (FVisited != NoRow || FTyped) && from >= 0 && FStore->Exists(row);
    FUnsorted |= (stays && FOwner.Filter.HidesRows()) || ((stays || FTyped) && !FSortFields.isEmpty());
    const bool accepted = stays || Attempt([&] { return Accepts(row); }, true);
    const bool fits = from >= 0 && (stays || FTyped || row == FHeld || Attempt([&] { return FitsAt(from); }, true));
    int to = accepted && fits ? from : -1;
    FPlaces.resize(FStore->End(), -1);
    if (from >= 0 && to < 0) {
        FRows.removeAt(from);
        FPlaces[row] = -1;
    }
    if (accepted && to < 0) {
        to = Attempt([&] { return PlaceFor(row); }, std::clamp(from, 0, Count()));
        FRows.insert(to, row);
        FPlaces[row] = to;
    }
    FOwner.RowMoved(row, from, to);
}

void TRowView::RowsReset()
{
    FOwner.Rebuild();
}

void TRowView::Announce()
{
    if (FHeld == NoRow)
        SortAgain();
    FOwner.TellNews();
}

int TRowView::Find(const QList<TField *> &fields, const QVariantList &values, TLocateOptions options)
{
    const auto read = [this](TRowId row, const TField *field) { return FOwner.ValueOf(row, field); };
    const auto placeOfFirst = [this](const auto &matches) {
        const auto found = std::find_if(FRows.cbegin(), FRows.cend(), matches);
        return found == FRows.cend() ? -1 : int(found - FRows.cbegin());
    };
    if (options.testFlag(loPartialKey))
        return placeOfFirst([&](TRowId row) { return BeginsWith(row, fields, values, options); });
    const bool caseInsensitive = options.testFlag(loCaseInsensitive);
    const auto known = std::find_if(FKeyIndexes.begin(), FKeyIndexes.end(),
                                    [&](const auto &index) { return index->IsFor(fields, caseInsensitive); });
    if (known == FKeyIndexes.end()) {
        // Who searches once reads the rows until it is found; who comes back gets a table.
        FKeyIndexes.push_back(std::make_unique<TKeyIndex>(fields, caseInsensitive, read));
        return placeOfFirst([&](TRowId row) { return FKeyIndexes.back()->Matches(row, values); });
    }
    if (!(*known)->IsBuilt())
        (*known)->Build(FRows, FStore->End());
    int first = -1;
    for (const TRowId row : (*known)->Find(values))
        if (const int place = PlaceOf(row); place >= 0 && (first < 0 || place < first))
            first = place;
    return first;
}

/// Texts begin with the values, everything else is equal to them.
bool TRowView::BeginsWith(TRowId row, const QList<TField *> &fields, const QVariantList &values,
                          TLocateOptions options) const
{
    const auto sensitivity = options.testFlag(loCaseInsensitive) ? Qt::CaseInsensitive : Qt::CaseSensitive;
    for (qsizetype i = 0; i < fields.size(); ++i) {
        const QVariant value = FOwner.ValueOf(row, fields[i]);
        const bool matches =
            fields[i]->IsText() ? value.toString().startsWith(values[i].toString(), sensitivity) : value == values[i];
        if (!matches)
            return false;
    }
    return true;
}

int TRowView::CompareWith(TRowId row, const QVariantList &values) const
{
    for (qsizetype i = 0; i < std::min(values.size(), FSortFields.size()); ++i)
        if (const int order = CompareValues(FOwner.ValueOf(row, FSortFields[i].Field), values[i]))
            return FSortFields[i].Descending ? -order : order;
    return 0;
}

int TRowView::Nearest(const QVariantList &values) const
{
    const auto place =
        std::partition_point(FRows.begin(), FRows.end(), [&](TRowId row) { return CompareWith(row, values) < 0; });
    return int(place - FRows.begin());
}

/// What was typed as a value to compare with; nothing when it is none yet.
static QVariant ReadTyped(const TField *field, const QString &typed)
{
    if (field->IsNumeric()) {
        const std::optional<TDecimal> number = ParseNumber(typed);
        return number ? QVariant::fromValue(*number) : QVariant();
    }
    const std::optional<QDate> date = ParseDate(typed);
    return date ? QVariant(*date) : QVariant();
}

int TRowView::FindTyped(const TField *field, const QString &typed, Qt::CaseSensitivity sensitivity) const
{
    const bool sorted = !FSortFields.isEmpty() && FSortFields.front().Field == field;
    const auto valueAt = [&](int place) { return FOwner.ValueOf(FRows[place], field); };
    const auto firstOf = [&](const auto &goesWith, const auto &isWhole) {
        int first = -1;
        for (int place = 0; place < Count(); ++place)
            if (goesWith(place)) {
                if (isWhole(place))
                    return place;
                first = first < 0 ? place : first;
            }
        return first;
    };
    if (!field->IsText()) {
        const QVariant wanted = ReadTyped(field, typed);
        if (!wanted.isValid())
            return -1;
        const int place = sorted ? Nearest({wanted})
                                 : firstOf([&](int at) { return CompareValues(valueAt(at), wanted) >= 0; },
                                           [&](int at) { return CompareValues(valueAt(at), wanted) == 0; });
        return place < Count() ? place : -1;
    }
    const auto begins = [&](int place, Qt::CaseSensitivity how) {
        return place < Count() && valueAt(place).toString().startsWith(typed, how);
    };
    const auto isWhole = [&](int place) {
        return place < Count() && valueAt(place).toString().compare(typed, sensitivity) == 0;
    };
    if (!sorted) {
        // Most texts begin with another letter, which shows in their first byte.
        const quint8 small = quint8(*typed.toLower().toUtf8().constData()),
                     capital = quint8(*typed.toUpper().toUtf8().constData());
        const auto mayBegin = [&](int place) {
            const int first = field->FieldKind() == fkData ? FStore->FirstByte(FRows[place], field->FColumn) : -1;
            return first < 0 || first == small || first == capital;
        };
        return firstOf([&](int place) { return mayBegin(place) && begins(place, sensitivity); }, isWhole);
    }
    // Small letters come before capital ones, and no text comes behind the last character there is. The whole text
    // comes before those that only begin so, or behind them.
    constexpr QChar last(0xffff);
    const bool isDescending = FSortFields.front().Descending;
    const QString lastWhole = sensitivity == Qt::CaseSensitive ? typed : typed.toUpper();
    if (const int place = isDescending ? Nearest({lastWhole}) : Count(); isWhole(place))
        return place;
    int place = Nearest({isDescending ? typed + last : typed.toLower()});
    while (!begins(place, sensitivity) && begins(place, Qt::CaseInsensitive))
        ++place;
    return begins(place, sensitivity) ? place : -1;
}

void TRowView::Forget(const TField *field)
{
    FSortFields.removeIf([field](const TSortField &by) { return by.Field == field; });
    FKeyIndexes.clear();
}
