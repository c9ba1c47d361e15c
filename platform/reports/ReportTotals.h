#pragma once

#include <vector>

#include "ReportExpressions.h"
#include "platform/data/TDecimal.h"

/// Values added up: what sums, counts, averages and extremes are read from.
struct TAccumulator
{
    TDecimal Sum;
    qint64 Count = 0;
    QVariant Least, Greatest;

    void Add(const QVariant &value, bool extremes);
    void Join(const TAccumulator &other);
    QVariant Result(const QString &function) const;
};

/// What a total covers: since a band (the header of a group, or the rows of a dataset) was begun, the page, everything.
enum class TTotalScope { Band, Page, Report };

/// Everything a template adds up. Rows that may still move to the next page are held back from the totals of this one.
class TReportTotals
{
public:
    /// Returns the number by which Value is asked.
    int Add(const QString &function, const QString &argument, const TReportBand *data, TTotalScope scope,
            const TReportBand *since, IReportValues &values);
    QVariant Value(int total, bool withHeld) const;

    /// The current row is about to be printed...
    void Count(const TReportBand *data, IReportValues &values);
    /// ... and stands on the page.
    void Placed();
    void Begin(const TReportBand *band);
    void BeginPage();
    /// From here on rows are held back apart from those before; returns how many such parts there are.
    int Divide();
    /// The rows held back are there to stay: all, or those of the first parts.
    void Settle(int parts = INT_MAX);
    bool HasCounted() const { return FCounted; }

private:
    struct TSums
    {
        const TReportBand *Data;
        QString Source;
        TReportExpression Argument;
        bool Extremes = false; // somebody asks for the least or greatest
        TAccumulator Report, Page, Row;
        std::vector<TAccumulator> Held{1};
        QHash<const TReportBand *, TAccumulator> Since;
    };
    struct TTotal
    {
        QString Function;
        size_t Sums;
        TTotalScope Scope;
        const TReportBand *Since;
    };
    std::vector<TSums> FSums;
    std::vector<TTotal> FTotals;
    bool FCounted = false;
};
