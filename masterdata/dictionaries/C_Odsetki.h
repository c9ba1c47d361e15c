#pragma once

#include <QMap>

#include "C_Slowniki.h"
#include "platform/data/TDecimal.h"

/// Tables of interest rates or, each with its months, of depreciation rates. A table is edited with its rates and saved
/// with them.
class TShlOdsetkiNg : public TShlSlownik
{
    Q_OBJECT
public:
    enum TTables { Interest, Depreciation };

    explicit TShlOdsetkiNg(TTables tables, QObject *owner = nullptr);

    /// The rates of a table by the day from which each applies; "{ODSETKI}" are the statutory ones.
    static QMap<QDate, TDecimal> Rates(const QString &tableGUID);

protected:
    bool CanApply() override;
    void BeforeDeleteHook() override;

private:
    class TShlOdsetki : public TDBAppShellModify
    {
    public:
        using TDBAppShellModify::TDBAppShellModify;

    protected:
        void NewRecordHook() override;
    };

    TDictionary Describe(TTables tables);

    const TTables FTables;
    TShlOdsetki *const FRates = new TShlOdsetki(this);
};
