#pragma once

#include <QDate>

#include "masterdata/dictionaries/C_Slowniki.h"

class TShlWaluty;

/// Whose rates are meant: the context of their place.
struct TRatesOf
{
    int Currency = 0;
    int Table = 0;
    QDate NewRateDate; // invalid: today
};

/// The rates of a currency in one table. They are shown and typed as they are published, for as many units as the
/// currency says, and kept for one.
class TShlKursy : public TShlSlownik
{
    Q_OBJECT
public:
    /// The rates of the list's current currency; without a list, those that the context names.
    explicit TShlKursy(const TShlWaluty *currencies = nullptr);

    TRatesOf Whose() const;

protected:
    TSqlText PrepareBaseSQL() override;
    void NewRecordHook() override;
    void ApplyRecord() override;
    void RecordsChanged(int place, const QVariantList &keys) override;

private:
    const TShlWaluty *const FCurrencies;
};

/// Currencies with their latest rates. Number 0 is the home currency, whose rate is always 1.
class TShlWaluty : public TShlSlownik
{
    Q_OBJECT
public:
    TShlWaluty();

    /// A company may use the tables of several banks; 0 is the usual one.
    int GetTable() const { return FTable; }
    void SetTable(int table);

    TShlKursy Kursy{this};

protected:
    TSqlText GetDefaultSQL() override;
    void RecordsChanged(int place, const QVariantList &keys) override;

private:
    int FTable = 0;
};
