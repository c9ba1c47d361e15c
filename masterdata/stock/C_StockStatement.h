#pragma once

#include "masterdata/registers/C_Register.h"

/// The open parameter of statements that can leave out what is not in stock.
enum TStockView { svWithZeros, svWithoutZeros };
QStringList StockViews();
/// Holds for the cards of which the user sees stock: goods and products, but no services, assets, labour or energy.
TSqlText StockedGoods(const QString &alias);
/// The minimum of the goods "T" in the warehouse of the stock row "P": its own, or that of the card.
extern const char *const MinimumStock;
/// The symbol by which people know the warehouse "M".
extern const char *const WarehouseSymbolSQL;
/// What a stock row can still promise, what it lacks to its minimum, and how much to order: Dostepne, Braki, Zamowic...
TSqlText StockOutlook();

/// The columns of a statement and what the server computes for each, said together.
class TStatementColumns
{
public:
    void Add(const TColumnDef &column, const TSqlText &expression);
    /// A column that stays hidden unless it is allowed.
    void AddGuarded(bool allowed, TColumnDef column, const TSqlText &expression);
    /// A column that tells what goods cost the company, for those who may know that.
    void AddCost(const TColumnDef &column, const TSqlText &expression);
    /// The five category columns of that table, as "katcol" with numbers from the first on. Those that the company does
    /// not use are hidden.
    void AddCategories(int type, const QString &alias, int first = 0);

    const TFieldDefsCollection &Definitions() const { return FDefinitions; }
    /// The expressions with the names of their columns.
    const std::vector<std::pair<QString, TSqlText>> &Expressions() const { return FExpressions; }

private:
    TFieldDefsCollection FDefinitions;
    std::vector<std::pair<QString, TSqlText>> FExpressions;
};

/// A list that asks what it is to be about before it opens, and whose columns follow from the answers. These hold as
/// long as it stays open. Columns that begin hidden are read once somebody shows them.
class TStatementShell : public TClientDataSetBrowseShell, public TColumnsOnDemand
{
    Q_OBJECT
public:
    TStatementShell() : TColumnsOnDemand(static_cast<TClientDataSetBrowseShell &>(*this)) {}

    /// Puts its questions once more, and then offers the filters.
    void AskAndReopen();

protected:
    /// False abandons the opening.
    virtual bool AskQuestions() { return true; }
    /// Adds the columns, and returns the rest of the SELECT from " FROM" on.
    virtual TSqlText Describe(TStatementColumns &columns) = 0;
    /// What the columns that are read ask the server for.
    TSqlText ReadExpressions() const;

    /// Filters on the category columns of that table. Their names have the column's number for "%1". With other rows
    /// they hold as those of Among.
    void AddCategoryFilters(int type, const QString &alias, const QString &names = "katcol%1", int first = 0,
                            const TSqlText &rows = {});

    TSqlText GetDefaultSQL() override;
    TSqlText PrepareBaseSQL() override;
    TSqlText CurrentSQL() override { return PrepareFilteredSQL(GetDefaultSQL()); }
    TSqlText GetSQLOfKeys(const QVariantList &keys) override;
    void PrepareFilterHook() override;
    void OpenData() override;

    /// The keys of the only rows that the SELECT is about, none for all. What it adds up needs no others.
    QVariantList FOnly;

private:
    bool IsOnDemand(const QString &column) const;

    struct TCategoryFilter
    {
        QString Name;
        int Type, Column;
    };

    TStatementColumns FColumns;
    QList<TCategoryFilter> FCategoryFilters;
    bool FAsksAgain = false;
};

// Filters that statements have in common. Those without a field are about the goods "t". Goods and contractors are
// offered to those who may see them.

/// A filter that proposes as many days as the lists of documents show.
TFilterItem PeriodFilter(const QString &field, const QString &label, TFilterFlag flag = ffBetween);
TFilterItem GoodsFilter(const QString &field, const QString &label = "Towar");
/// Offers only goods that stand for labour.
TFilterItem LabourFilter(const QString &field);
/// "dostawca" offers only suppliers.
TFilterItem ContractorFilter(const QString &field, const QString &label, const char *role = nullptr);
TFilterItem WarehouseFilter(const QString &field, const QString &label);
TFilterItem OperationFilter(const QString &field, const QString &label);
TFilterItem SupplierFilter();
TFilterItem GoodsClassFilter();
TFilterItem DistinguisherFilter(const QString &field = "t.wyroznik",
                                const QString &label = "Wyróżnik towaru/usługi ...");
