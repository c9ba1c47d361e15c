#pragma once

#include "masterdata/stock/C_StockStatement.h"

/// Today's stock and orders of each goods item, with columns for each of the warehouses chosen. The open parameter is a
/// TStockView.
class TShellAktualnyrStanWyborMag : public TStatementShell
{
    Q_OBJECT
public:
    TShellAktualnyrStanWyborMag();

protected:
    bool AskQuestions() override;
    TSqlText Describe(TStatementColumns &columns) override;
    TSqlText GetFirstKeysSQL(const QString &order) override;

private:
    QVariantList FWarehouses;
};

/// Today's stock by classes of goods down to a depth, at the last purchase prices. Each class stands before those below
/// it, and includes them.
class TShellAktualnyrStanWyborMagWgDrzewa : public TStatementShell
{
    Q_OBJECT
public:
    TShellAktualnyrStanWyborMagWgDrzewa() { SetupShell(kmList, {}, "TN"); }

protected:
    bool AskQuestions() override;
    TSqlText Describe(TStatementColumns &columns) override;
    void BeforeOpenHook() override;

private:
    bool FOnlyNames = false;
    int FDepth = 1;
    QVariantList FWarehouses;
};

/// The stock of one warehouse at the start of a period and at the end of each day on which it changed.
class TMinusyNaDzienShell : public TStatementShell
{
    Q_OBJECT
public:
    enum { OnlyNegative, AllDays }; // the open parameter

    TMinusyNaDzienShell() { SetupShell(kmList, {}, "idntowr;datawplywu"); }

protected:
    bool AskQuestions() override;
    TSqlText Describe(TStatementColumns &columns) override;

private:
    TSqlText GoodsInQuestion() const;

    QDate FFrom, FTo;
    QVariant FWarehouse = 1;
};

/// Receipts, issues and stock of one goods item day by day. The context is the key of the goods.
class TShlZestStan_mag_towaru : public TStatementShell
{
    Q_OBJECT
public:
    TShlZestStan_mag_towaru();

protected:
    TSqlText Describe(TStatementColumns &columns) override;
    TSqlText PrepareFilteredSQL(const TSqlText &sql) override;

private:
    QString Argument(const QString &filter) const;
};

/// All goods with their prices in one class.
class TShellZestawienieCennikow : public TStatementShell
{
    Q_OBJECT
public:
    TShellZestawienieCennikow();

protected:
    bool AskQuestions() override;
    TSqlText Describe(TStatementColumns &columns) override;

private:
    int FPriceClass = 0; // that of purchase prices
};
