#pragma once

#include "platform/data/TSqlText.h"

#include <set>

class TDataSet;
class TField;

// Statements and conditions put together from pieces. Values go into them as values, never as text.

/// What stands between an old and a new term.
enum TOrAnd { oaOR, oaAND };

// A term added to a clause of the outer statement; the clause is made when it is missing. An empty term changes
// nothing. Behind a UNION only ORDER BY is reached: conditions go into the first SELECT.
TSqlText AddSQLWhere(const TSqlText &sql, const TSqlText &condition, TOrAnd connector = oaAND);
TSqlText AddSQLHaving(const TSqlText &sql, const TSqlText &condition, TOrAnd connector = oaAND);
TSqlText AddSQLGroupBy(const TSqlText &sql, const TSqlText &term);
TSqlText AddSQLOrderBy(const TSqlText &sql, const TSqlText &term);
/// Another WHERE clause, or none for an empty condition.
TSqlText SetSQLWhere(const TSqlText &sql, const TSqlText &condition);
/// The condition of the WHERE clause.
TSqlText ExtractSQLClausePart(const TSqlText &sql);
/// The statement on lines of at most that width, a clause and a join on each, for people to read.
QString FormatSelectSQL(const TSqlText &sql, int lineWidth = 80);

/// "field = value"; without a value "field IS NULL" for "=" and nothing for other operators.
TSqlText BuildSQLComparison(const TSqlText &field, const QVariant &value, const char *comparison = "=");
/// A condition over key fields (names with ";" between, values as a list when there are several), joined by AND.
TSqlText BuildSQLKeyCondition(const QString &keyFields, const QVariant &keyValues, const QString &tableAlias = {},
                              const char *comparison = "=");
/// The fields of one table, or with countOnly the number of its rows as COUNT_VALUE.
TSqlText BuildSelectSQL(const QString &table, const QString &fields, const QString &alias, const TSqlText &condition,
                        bool countOnly = false);
/// Many rows at once, each with a value for every column.
TSqlText BuildInsertSQL(const QString &table, const QStringList &columns, const QList<QVariantList> &rows);
/// "field IN (..)" with those members of a set that lie between the bounds; nothing when there are none.
TSqlText IntSetToSQLIn(int low, int high, const std::set<int> &members, const char *field);

// Periods of a date for grouping. Weeks are those of the calendar: they begin on Monday, and the first one of a year
// has its first Thursday.
enum TSQLPeriod { spWeek, spMonth, spQuarter, spYear, spDay };
/// "2026 tydz. 53", "2026 m-c 12", "2026 kwar. 4", "2026r.", the day itself.
TSqlText SQLPeriodText(TSQLPeriod period, const TSqlText &date);

/// Whether a save would write another value into the field than the one it had; always for new and deleted rows.
bool IsFieldValueChanged(const TDataSet &dataSet, const QString &fieldName);
/// The current value, or the one before the changes (none for a new row); without one 0 or an empty text.
QVariant GetFieldValueOrDefault(const TField &field, bool useCurrent);
