#pragma once

#include <QList>
#include <QString>
#include <QVariant>

#include <vector>

#include "TField.h"

/// A result set in the memory the client library read it into.
class TSqlResult
{
public:
    struct TColumn
    {
        QString Name;
        QString Table;       // what the table goes by in the statement
        QString OriginTable; // table and column behind it, empty for expressions
        QString OriginColumn;
        QString OriginDatabase;
        TFieldType Type = ftUnknown;
        int Size = 0; // characters of a text, places of a decimal
        bool PrimaryKey = false;
        bool Unique = false; // alone a key of its table
        bool AutoIncrement = false;
        bool NotNull = false;
    };
    /// One value as sent; Data is null for NULL.
    struct TRaw
    {
        const char *Data = nullptr;
        quint32 Length = 0;
    };
    /// A row as the client library keeps it; valid as long as the result lives.
    using TRow = const char *const *;

    /// Takes over what the library read.
    explicit TSqlResult(void *result = nullptr);
    ~TSqlResult();
    TSqlResult(const TSqlResult &) = delete;
    TSqlResult &operator=(const TSqlResult &) = delete;

    const QList<TColumn> &Columns() const { return FColumns; }
    int ColumnOf(const QString &name) const;
    const std::vector<TRow> &Rows() const { return FRows; }
    /// In another order, and with some of another result, which must live as long.
    void SetRows(std::vector<TRow> rows) { FRows = std::move(rows); }
    int RowCount() const { return int(FRows.size()); }

    TRaw Raw(TRow row, int column) const
    {
        const char *const data = row[column];
        if (!data)
            return {};
        // Values lie one after another with a zero between them; behind the last one stands where the row ends.
        int next = column + 1;
        while (!row[next])
            ++next;
        return {data, quint32(row[next] - data - 1)};
    }
    QVariant Value(TRow row, int column) const { return Decode(FColumns[column].Type, Raw(row, column)); }
    QVariant Value(int row, const QString &column) const;
    static QVariant Decode(TFieldType type, TRaw raw);

private:
    void *FResult;
    QList<TColumn> FColumns;
    std::vector<TRow> FRows;
};
