#pragma once

#include <QSet>

#include "framework/data/Columns.h"
#include "framework/data/IColumnsOnDemand.h"
#include "framework/data/RowKeys.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/filters/TFilterItem.h"

class TFGridList;

/// A column that few people show.
struct TRareColumn
{
    TColumnDef Column;
    /// Empty for a column of the main table. Any other is read only once somebody shows it.
    TSqlText Expression = {};
};

/// Columns that are gathered from other tables, and read only for those who show them. The shell of a long list derives
/// from this, too.
class TColumnsOnDemand : public IColumnsOnDemand
{
public:
    /// Columns that are seen, or that the rows are grouped by. True when the rows had to be read again for one.
    bool ReadShownColumns(const QStringList &groups = {});
    void ReadColumns(const QStringList &names, const QStringList &rows) override;
    /// Reads the columns that come in sight in that list, whoever shows them.
    void FollowColumnsOf(TFGridList &list);

protected:
    explicit TColumnsOnDemand(TClientDataSetBrowseShell &list) : FList(list) {}

    /// Set before rare columns are added: also those of the main table are read only for those who show them. Until
    /// then they come from a row of the same table that never is, joined as "Unread": with 200,000 rows that costs the
    /// server a fifth less.
    bool ReadsOwnOnDemand = false;

    /// The SELECT of that list as it would be read now, with its filters.
    virtual TSqlText CurrentSQL() = 0;
    /// Adds them behind the columns that are there, hidden.
    void AddRareColumns(const std::vector<TRareColumn> &columns);
    /// Makes a rare one of a column that is there. What everybody sees is read from the beginning.
    void ReadOnDemand(const QString &name, const TSqlText &expression);
    /// The expression of a rare column that depends on the user's rights: said before each reading.
    void SetRareExpression(const QString &name, const TSqlText &expression);
    /// For a list that names its rare columns anew before each reading.
    void ForgetRareColumns() { FRare.clear(); }
    bool IsRead(const QString &name) const { return FReadsWhole || FGathered.contains(name); }
    /// The columns for the SELECT, each behind a comma. A SELECT without this has all of them.
    TSqlText RareColumnsSQL() const;
    /// The end of the SELECT's columns, which tells whether the row has them all.
    TSqlText IsWholeSQL() const;
    /// The user gets no values of a column that he may not see.
    TSqlText ColumnSQL(const QString &name, const TSqlText &expression, bool read = true) const;

private:
    TClientDataSetBrowseShell &FList;
    std::vector<std::pair<QString, TSqlText>> FRare;
    QSet<QString> FOwn, FGathered;
    bool FReadsWhole = false;
};

/// One of the company's big lists: tens of thousands of records with a hundred columns, changed many at once.
class TRegisterShell : public TClientDataSetBrowseShell, public TColumnsOnDemand
{
    Q_OBJECT
public:
    QVariantList ShownKeys() const { return ShownKeysOf(*this); }
    /// One value for many records, in one save; the log tells of each. Returns how many there were.
    int BulkUpdateField(const QVariantList &keys, const QString &column, const QVariant &value, const QString &logText);
    /// Changes many records with a statement for each portion of their keys.
    void BulkChange(const QVariantList &keys, const std::function<TSqlText(const QVariantList &some)> &statement,
                    const QString &logText);

protected:
    /// The progress of a change counts the records by that name: "Kontrahent".
    TRegisterShell(int place, const QString &recordName)
        : TColumnsOnDemand(static_cast<TClientDataSetBrowseShell &>(*this)), FPlace(place), FRecordName(recordName)
    {
    }

    TSqlText CurrentSQL() override { return PrepareFilteredSQL(PrepareBaseSQL()); }
    /// "katcol0" to "katcol4" are called as the company calls the categories of that type.
    void NameCategoryColumns(int type);

private:
    const int FPlace;
    const QString FRecordName;
};

// Columns and filters that registers have in common

/// "Tak" or "Nie".
TColumnDef IsSet(const QString &name, const QString &label);
/// " FROM ... WHERE ..." of the values that a category column offers this year.
TSqlText CategoryValuesOf(int type, int column);
/// The name of the value that a record has in a category column, counted from 0.
TRareColumn CategoryColumn(int type, const QString &alias, int column);

/// Values for the category columns of many records. Columns in which the user chooses nothing are left out.
QList<std::pair<QString, QVariant>> AskCategories(int type);

/// A condition on the rows of another table: it holds when one of them obeys it, and denied when none does.
TFilterItem Among(TFilterItem filter, const TSqlText &rows);
/// A condition whose value is a path, chosen in the tree of that place.
TFilterItem InTree(TFilterItem filter, int place);
/// A condition on a number that has a name. The names come as "idn" and "nazwa".
TFilterItem NumberFilter(const QString &field, const QString &label, const TSqlText &names);
/// A condition on a code of that dictionary.
TFilterItem CodeFilter(const QString &field, const QString &label, const char *dictionary);
TFilterItem CategoryFilter(int type, const QString &alias, int column);
