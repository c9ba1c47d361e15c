#pragma once

#include <QSet>
#include <QStringList>

#include <functional>
#include <vector>

/// The lines of a list whose rows stand in groups below headings, or below each other. What is below a closed line is
/// not shown.
class TRowOutline
{
public:
    /// One level of groups: their names in order, and which of them each row belongs to.
    struct TLevel
    {
        QStringList Names;
        std::vector<int> GroupOf;
    };
    /// A footer is the last line of its group, in sight while that is open.
    void Group(const std::vector<TLevel> &levels, bool footers = false);
    /// By row the one above it, -1 for none. Rows that would stand below themselves are on top.
    void Nest(const std::vector<int> &parents);
    /// What a row that has others below it is known by when the rows are read again.
    std::function<QString(int row)> KeyOfRow;

    // Lines as they are shown
    int Count() const { return int(FShown.size()); }
    /// Negative for a heading: a number of its own.
    int RowAt(int line) const { return At(line).Row; }
    /// -1 for a row that is not shown.
    int LineOf(int row) const;
    /// The row's own, or the closed one that hides it.
    int LineShowing(int row) const;
    int LevelOf(int line) const;
    /// -1 on top.
    int LineAbove(int line) const;
    /// Among the rows of its group.
    int NumberOf(int line) const;

    /// The line's own and all below it, whatever is closed; of a footer those of its group.
    std::vector<int> RowsOf(int line) const;
    std::vector<int> Rows() const { return RowsIn(0, int(FNodes.size())); }

    // Headings and footers
    bool IsFooter(int line) const { return RowAt(line) < 0 && Heading(line).IsFooter; }
    bool HasFooters() const { return FHasFooters; }
    const QString &NameOf(int line) const { return Heading(line).Name; }
    /// By what RowAt has said of it, which holds while lines are opened and closed.
    QString KeyOfHeading(int number) const { return FHeadings[-1 - number].Key; }
    int LineOfKey(const QString &key) const;

    bool HasBelow(int line) const { return At(line).End > FShown[line] + 1; }
    bool IsOpen(int line) const { return At(line).Open; }
    /// How many lines come into sight, or go, with it.
    int CountBelow(int line) const;
    void Toggle(int line);
    void SetOpenLevels(int count);
    /// What nobody has opened or closed yet is open; takes effect with the next rows.
    void SetOpenAtFirst(bool open);
    bool HasBranches() const { return FHasBranches; }
    /// Opens everything above the row.
    void Reveal(int row);

private:
    /// In the order of reading.
    struct TNode
    {
        int Row;
        int Parent;  // -1 on top
        int End = 0; // behind all that is below it
        bool Open = false;
    };
    struct THeading
    {
        QString Name, Key;
        bool IsFooter = false;
    };

    const TNode &At(int line) const { return FNodes[FShown[line]]; }
    const THeading &Heading(int line) const { return FHeadings[-1 - At(line).Row]; }
    QString KeyOfNode(const TNode &node) const;
    std::vector<int> RowsIn(int first, int end) const;
    void Finish();
    void SetOpen(TNode &node, bool open);
    void Show();
    /// The nodes below one that are in sight while it is open.
    template <class T>
    void WalkBelow(int first, int end, const T &visit) const;

    std::vector<TNode> FNodes;
    std::vector<THeading> FHeadings;
    std::vector<int> FNodeOf; // by row
    std::vector<int> FShown;
    QSet<QString> FToggled; // what is not as it is at first
    bool FHasBranches = false, FHasFooters = false, FOpenAtFirst = false;
};
