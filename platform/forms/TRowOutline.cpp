#include "TRowOutline.h"

#include <algorithm>
#include <numeric>

// Building

/// Rows keep their order inside a group, so each level is one walk through them, the last one first.
static std::vector<int> SortedRows(const std::vector<TRowOutline::TLevel> &levels)
{
    std::vector<int> rows(levels.front().GroupOf.size());
    std::iota(rows.begin(), rows.end(), 0);
    for (auto level = levels.rbegin(); level != levels.rend(); ++level) {
        std::vector<int> places(level->Names.size() + 1);
        for (const int group : level->GroupOf)
            ++places[group + 1];
        std::partial_sum(places.begin(), places.end(), places.begin());
        std::vector<int> sorted(rows.size());
        for (const int row : rows)
            sorted[places[level->GroupOf[row]]++] = row;
        rows = std::move(sorted);
    }
    return rows;
}

void TRowOutline::Group(const std::vector<TLevel> &levels, bool footers)
{
    FHasFooters = footers;
    FNodes.clear();
    FHeadings.clear();
    const std::vector<int> rows = SortedRows(levels);
    FNodes.reserve(rows.size());
    std::vector<int> open(levels.size(), -1); // the headings above the row
    int before = -1;
    const auto endGroups = [&](size_t outermost) {
        for (size_t level = levels.size(); footers && before >= 0 && level-- > outermost;) {
            const THeading heading = FHeadings[-1 - FNodes[open[level]].Row];
            FHeadings.push_back({heading.Name, heading.Key + QChar::ParagraphSeparator, true});
            FNodes.push_back({-int(FHeadings.size()), open[level]});
        }
    };
    for (const int row : rows) {
        size_t level = 0;
        while (before >= 0 && level < levels.size() && levels[level].GroupOf[row] == levels[level].GroupOf[before])
            ++level;
        endGroups(level);
        for (; level < levels.size(); ++level) {
            const int above = level > 0 ? open[level - 1] : -1;
            const QString name = levels[level].Names[levels[level].GroupOf[row]];
            const QString key = above < 0 ? name : FHeadings[-1 - FNodes[above].Row].Key + QChar::LineSeparator + name;
            open[level] = int(FNodes.size());
            FHeadings.push_back({name, key});
            FNodes.push_back({-int(FHeadings.size()), above});
        }
        FNodes.push_back({row, open.back()});
        before = row;
    }
    endGroups(0);
    Finish();
}

void TRowOutline::Nest(const std::vector<int> &parents)
{
    const int count = int(parents.size());
    std::vector<int> above = parents;
    // A ring is cut where it is met.
    std::vector<int> seenFrom(count, -1);
    for (int row = 0; row < count; ++row)
        for (int at = row; at >= 0 && seenFrom[at] < 0; at = above[at]) {
            seenFrom[at] = row;
            if (above[at] >= 0 && seenFrom[above[at]] == row)
                above[at] = -1;
        }
    // Children by their parent's number, those on top by the last one.
    std::vector<int> firstChild(count + 1, -1), next(count, -1);
    for (int row = count - 1; row >= 0; --row) {
        int &first = firstChild[above[row] < 0 ? count : above[row]];
        next[row] = std::exchange(first, row);
    }
    FNodes.clear();
    FHeadings.clear();
    FHasFooters = false;
    int parent = -1;
    for (int row = firstChild[count]; row >= 0;) {
        FNodes.push_back({row, parent});
        if (firstChild[row] >= 0) {
            parent = int(FNodes.size()) - 1;
            row = firstChild[row];
            continue;
        }
        while (next[row] < 0 && parent >= 0) {
            row = FNodes[parent].Row;
            parent = FNodes[parent].Parent;
        }
        row = next[row];
    }
    Finish();
}

QString TRowOutline::KeyOfNode(const TNode &node) const
{
    return node.Row < 0 ? FHeadings[-1 - node.Row].Key : KeyOfRow ? KeyOfRow(node.Row) : QString();
}

void TRowOutline::Finish()
{
    const int count = int(FNodes.size());
    FNodeOf.assign(count - FHeadings.size(), -1);
    FHasBranches = false;
    for (int i = count - 1; i >= 0; --i) {
        TNode &node = FNodes[i];
        node.End = std::max(node.End, i + 1);
        FHasBranches |= node.End > i + 1;
        if (node.Parent >= 0)
            FNodes[node.Parent].End = std::max(FNodes[node.Parent].End, node.End);
        if (node.Row >= 0)
            FNodeOf[node.Row] = i;
        node.Open = node.End > i + 1 && FOpenAtFirst != (!FToggled.isEmpty() && FToggled.contains(KeyOfNode(node)));
    }
    Show();
}

// What is shown

template <class T>
void TRowOutline::WalkBelow(int first, int end, const T &visit) const
{
    for (int i = first; i < end; i = FNodes[i].Open ? i + 1 : FNodes[i].End)
        visit(i);
}

void TRowOutline::Show()
{
    FShown.clear();
    WalkBelow(0, int(FNodes.size()), [this](int node) { FShown.push_back(node); });
}

int TRowOutline::LineShowing(int row) const
{
    if (row < 0 || row >= int(FNodeOf.size()))
        return -1;
    // The last line that is not behind the row stands for it.
    return int(std::upper_bound(FShown.begin(), FShown.end(), FNodeOf[row]) - FShown.begin()) - 1;
}

int TRowOutline::LineOf(int row) const
{
    const int line = LineShowing(row);
    return line >= 0 && RowAt(line) == row ? line : -1;
}

int TRowOutline::LevelOf(int line) const
{
    int level = 0;
    for (int above = At(line).Parent; above >= 0; above = FNodes[above].Parent)
        ++level;
    return level;
}

int TRowOutline::LineAbove(int line) const
{
    const int above = At(line).Parent;
    return above < 0 ? -1 : int(std::lower_bound(FShown.begin(), FShown.end(), above) - FShown.begin());
}

int TRowOutline::NumberOf(int line) const
{
    return FShown[line] - (FHeadings.empty() ? -1 : At(line).Parent);
}

std::vector<int> TRowOutline::RowsOf(int line) const
{
    const int node = IsFooter(line) ? At(line).Parent : FShown[line];
    return RowsIn(node, FNodes[node].End);
}

std::vector<int> TRowOutline::RowsIn(int first, int end) const
{
    std::vector<int> rows;
    rows.reserve(end - first);
    for (int i = first; i < end; ++i)
        if (FNodes[i].Row >= 0)
            rows.push_back(FNodes[i].Row);
    return rows;
}

int TRowOutline::LineOfKey(const QString &key) const
{
    for (int line = 0; line < Count(); ++line)
        if (RowAt(line) < 0 && Heading(line).Key == key)
            return line;
    return -1;
}

// Opening and closing

int TRowOutline::CountBelow(int line) const
{
    int count = 0;
    WalkBelow(FShown[line] + 1, At(line).End, [&count](int) { ++count; });
    return count;
}

void TRowOutline::Toggle(int line)
{
    TNode &node = FNodes[FShown[line]];
    std::vector<int> below;
    WalkBelow(FShown[line] + 1, node.End, [&below](int node) { below.push_back(node); });
    const auto behind = FShown.begin() + line + 1;
    if (node.Open)
        FShown.erase(behind, behind + below.size());
    else
        FShown.insert(behind, below.begin(), below.end());
    SetOpen(node, !node.Open);
}

void TRowOutline::SetOpen(TNode &node, bool open)
{
    node.Open = open;
    if (open != FOpenAtFirst)
        FToggled.insert(KeyOfNode(node));
    else if (!FToggled.isEmpty())
        FToggled.remove(KeyOfNode(node));
}

void TRowOutline::SetOpenAtFirst(bool open)
{
    if (std::exchange(FOpenAtFirst, open) != open)
        FToggled.clear();
}

void TRowOutline::SetOpenLevels(int count)
{
    FToggled.clear();
    std::vector<int> levels(FNodes.size());
    for (int i = 0; i < int(FNodes.size()); ++i) {
        TNode &node = FNodes[i];
        levels[i] = node.Parent < 0 ? 0 : levels[node.Parent] + 1;
        if (node.End > i + 1)
            SetOpen(node, levels[i] < count);
    }
    Show();
}

void TRowOutline::Reveal(int row)
{
    for (int above = FNodes[FNodeOf[row]].Parent; above >= 0; above = FNodes[above].Parent)
        SetOpen(FNodes[above], true);
    Show();
}
