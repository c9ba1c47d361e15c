#pragma once

#include "masterdata/dictionaries/F_DBCSlowniki.h"

class TShlWaluty;

/// Currencies, and below them the rates of the current one.
class TLWalutyKursy : public TFDBCSlowniki
{
    Q_OBJECT
public:
    explicit TLWalutyKursy(TShlWaluty &currencies);

protected:
    // A new row of whatever list the keyboard is in.
    void DoNew() override;
    void DoEdit() override;
    void DoDelete() override;

private:
    bool IsAmongRates() const;
    void AddTables();
    /// Yesterday's; who may can enter it when it is missing.
    void GoToCurrentRate();

    TShlWaluty &FCurrencies;
    QAction *FNewRate, *FEditRate, *FDeleteRate;
};
