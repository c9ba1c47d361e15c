#pragma once

#include <QDate>

#include "masterdata/dictionaries/C_Slowniki.h"

/// Currencies with their latest rates. Number 0 is the home currency, whose rate is always 1.
class TShlWaluty : public TShlSlownik
{
    Q_OBJECT
public:
    explicit TShlWaluty(QObject *owner = nullptr);

    /// A company may use the tables of several banks; 0 is the usual one.
    int GetTable() const { return FTable; }
    void SetTable(int table);

protected:
    TSqlText GetDefaultSQL() override;

private:
    int FTable = 0;
};

/// The rates of the current currency in its table. They are shown and typed as they are published, for as many units as
/// the currency says, and kept for one.
class TShlKursy : public TShlSlownik
{
    Q_OBJECT
public:
    explicit TShlKursy(TShlWaluty &currencies, QObject *owner = nullptr);

    /// Of new rates; invalid: today.
    QDate NewRateDate;

protected:
    TSqlText PrepareBaseSQL() override;
    void NewRecordHook() override;

private:
    TShlWaluty &FCurrencies;
};
