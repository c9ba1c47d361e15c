#pragma once

#include "framework/data/JSql.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/lists/TEShortAnaliza.h"

class TSeriesChart;

/// The turnover of one goods item or one contractor: a row for each period in which there was any, by the day of sale.
class TShlObrotyOkresami : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    /// The condition tells whose positions they are.
    TShlObrotyOkresami(const TSqlText &subject, TSQLPeriod period);

protected:
    TSqlText GetDefaultSQL() override;
    void PrepareFilterHook() override;

private:
    const TSqlText FSubject;
    const TSQLPeriod FPeriod;
};

/// Shows it as a table and as two charts. The filters are asked for each time it is read.
class TEObrotyTowKontr : public TEShortAnaliza
{
    Q_OBJECT
public:
    TEObrotyTowKontr(const QString &name, const TSqlText &subject, TSQLPeriod period);
    ~TEObrotyTowKontr() override;

protected:
    bool BeforeReload() override;

private:
    TEObrotyTowKontr(const QString &name, const TSqlText &subject, TSQLPeriod period, QWidget *picture);

    TShlObrotyOkresami FRows;
    TSeriesChart *const FValues, *const FOperations;
};

// For those who may see profit. True when the user ended with OK.
bool ShowObrotyTowaru(const QString &goods, TSQLPeriod period);
bool ShowObrotyKontrahenta(const QString &contractor, TSQLPeriod period);
