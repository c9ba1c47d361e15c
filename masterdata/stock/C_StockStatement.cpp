#include "C_StockStatement.h"

#include "C_StockRights.h"
#include "framework/filters/TFilterConteners.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/goods/C_Towary.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "shell/places/SysIds.h"

constexpr int CategoriesOfRecord = 5;

QStringList StockViews()
{
    return {"Wartości z wyzerowanymi", "Wartości bez wyzerowanych"};
}

TSqlText StockedGoods(const QString &alias)
{
    return TSqlText(QString("%1.deleted = 0 AND %1.usluga NOT IN (1, 5, 6, 7) AND %1.promocja_status <> 2 AND ")
                        .arg(alias)) +
           GoodsOfUser(alias);
}

const char *const MinimumStock = "IF(P.stan_minimalny > 0, P.stan_minimalny, T.min_stan_alert)";
const char *const WarehouseSymbolSQL = "IF(M.symbol = '', M.IdnMagazynu, M.symbol)";

TSqlText StockOutlook()
{
    const TSqlText minimum = MinimumStock, missing = "(" + minimum + " - (P.ilosc - P.zamowiono_OO + P.zamowiono))";
    return "P.ilosc - P.zamowiono_OO AS Dostepne, " + missing +
           " AS Braki, P.zamowiono, P.zarezerwowano, P.zamowiono_OO, "
           "P.ilosc - P.zamowiono_OO + P.zamowiono AS Potencjalnie, " +
           minimum + " AS Minimalnie, IF(" + missing + " > 0 AND T.default_na_zam > 0, CEILING(" + missing +
           " / T.default_na_zam) * T.default_na_zam, 0) AS Zamowic";
}

// Columns

void TStatementColumns::Add(const TColumnDef &column, const TSqlText &expression)
{
    *FDefinitions.Add() = column;
    FExpressions.emplace_back(column.Item.FieldName, expression);
}

void TStatementColumns::AddGuarded(bool allowed, TColumnDef column, const TSqlText &expression)
{
    column.Item.ExtOptions.NeverVisible = !allowed;
    Add(column, allowed ? expression : "IF(FALSE, " + expression + ", NULL)");
}

void TStatementColumns::AddCost(const TColumnDef &column, const TSqlText &expression)
{
    AddGuarded(HasPurchasePriceRight(), column, expression);
}

void TStatementColumns::AddCategories(int type, const QString &alias, int first)
{
    for (int number = 0; number < CategoriesOfRecord; ++number) {
        TRareColumn category = CategoryColumn(type, alias, number);
        category.Column.Item.FieldName = QString("katcol%1").arg(first + number);
        if (const QString name = DSlownPierw->GetCatColName(type, number); name.isEmpty())
            category.Column.Hidden();
        else
            category.Column.Item.DisplayLabel = name;
        Add(category.Column, category.Expression);
    }
}

// The statement

void TStatementShell::AskAndReopen()
{
    const QScopedValueRollback asks(FAsksAgain, true);
    Reopen(true);
}

TSqlText TStatementShell::PrepareBaseSQL()
{
    Cancelled = (FAsksAgain || !IsActive()) && !AskQuestions();
    return Cancelled ? TSqlText() : GetDefaultSQL();
}

TSqlText TStatementShell::GetDefaultSQL()
{
    FColumns = {};
    const TSqlText rest = Describe(FColumns);
    QList<TSqlText> columns;
    for (const auto &[name, expression] : FColumns.Expressions())
        columns +=
            IsOnDemand(name) ? ColumnSQL(name, expression, IsRead(name)) : expression + " AS " + TSqlText::Name(name);
    return "SELECT " + TSqlText::Joined(columns, ", ") + IsWholeSQL() + rest;
}

bool TStatementShell::IsOnDemand(const QString &column) const
{
    return !FColumns.Definitions().FindFieldDef(column)->Visible && !KeyFieldName.split(u';').contains(column);
}

TSqlText TStatementShell::ReadExpressions() const
{
    QList<TSqlText> read;
    for (const auto &[name, expression] : FColumns.Expressions())
        if (!IsOnDemand(name) || IsRead(name))
            read += expression;
    return TSqlText::Joined(read, ", ");
}

TSqlText TStatementShell::GetSQLOfKeys(const QVariantList &keys)
{
    const QScopedValueRollback only(FOnly, keys);
    return TableAlias.isEmpty()
               ? CurrentSQL()
               : AddSQLWhere(CurrentSQL(), TSqlText::Name(TableAlias + '.' + KeyFieldName) + TSqlText(" IN (?)", keys));
}

void TStatementShell::OpenData()
{
    Close();
    AggLinkFields.Clear();
    FieldDefs() = FColumns.Definitions();
    ForgetRareColumns();
    for (const auto &[name, expression] : FColumns.Expressions())
        if (IsOnDemand(name))
            ReadOnDemand(name, expression);
    TClientDataSetBrowseShell::OpenData();
}

void TStatementShell::AddCategoryFilters(int type, const QString &alias, const QString &names, int first,
                                         const TSqlText &rows)
{
    for (int column = 0; column < CategoriesOfRecord; ++column) {
        const QString name = names.arg(first + column);
        const TFilterItem filter = CategoryFilter(type, alias, column).Named(name);
        GetFilters()->Filters.Define({rows.IsEmpty() ? filter : Among(filter, rows)});
        FCategoryFilters += {name, type, column};
    }
}

void TStatementShell::PrepareFilterHook()
{
    for (const TCategoryFilter &category : std::as_const(FCategoryFilters)) {
        TFilterItem &filter = *GetFilters()->Filters.FindByName(category.Name);
        filter.DisplayLabel = DSlownPierw->GetCatColName(category.Type, category.Column);
        filter.Visible = !filter.DisplayLabel.isEmpty();
        filter.Active = filter.Active && filter.Visible;
    }
}

// Filters

TFilterItem PeriodFilter(const QString &field, const QString &label, TFilterFlag flag)
{
    TFilterItem period = Filter(field, label).Type(ftDate).Flags({ffEqu, ffLess, ffGreater, ffBetween}, flag);
    period.ValueDown = -OPNGInfo.ViewLastDni();
    return period;
}

/// The user's access groups are found once, and not for each of 200,000 rows. Whoever logs in later has others.
static TSqlText SeenRowsOf(const char *table)
{
    return "deleted = 0 AND ugrpGUID IN (SELECT ugrpGUID FROM (SELECT DISTINCT ugrpGUID FROM " + TSqlText(table) +
           ") G WHERE _Sees_Group(ugrpGUID))";
}

static TFilterItem FilterAmongGoods(const QString &field, const QString &label, const TSqlText &which)
{
    return Filter(field, label)
        .Flags({ffEqu, ffIN})
        .LookUp("GUID", "symbol;Nazwa",
                "SELECT GUID, symbol, Nazwa FROM TowrNg WHERE " + SeenRowsOf("TowrNg") + which + " ORDER BY symbol");
}

TFilterItem GoodsFilter(const QString &field, const QString &label)
{
    return FilterAmongGoods(field, label, {});
}

TFilterItem LabourFilter(const QString &field)
{
    return FilterAmongGoods(field, "Robocizna", " AND usluga IN (6, 7)").Named("robocizna");
}

TFilterItem ContractorFilter(const QString &field, const QString &label, const char *role)
{
    const TSqlText all = "SELECT GUID, Symbol, nazwa FROM kontrah WHERE " + SeenRowsOf("kontrah") + " ORDER BY Symbol";
    return Filter(field, label)
        .Flags({ffEqu, ffIN})
        .LookUp("GUID", "Symbol;nazwa", role ? AddSQLWhere(all, TSqlText::Name(role) + " <> 0") : all);
}

TFilterItem WarehouseFilter(const QString &field, const QString &label)
{
    return NumberFilter(field, label, "SELECT IdnMagazynu AS idn, Opis AS nazwa FROM Magazyny ORDER BY Opis");
}

TFilterItem OperationFilter(const QString &field, const QString &label)
{
    return NumberFilter(field, label,
                        "SELECT rodzaj AS idn, CONCAT(nazwa, '  ', opis) AS nazwa FROM operdoc WHERE valid = 1 "
                        "ORDER BY grupa, rodzaj");
}

TFilterItem SupplierFilter()
{
    return ContractorFilter("t.dostawcaGUID", "Dostawca", "dostawca");
}

TFilterItem GoodsClassFilter()
{
    return InTree(Filter("t.treenode", "Klasyf. towarów").Flags({ffLike}), siKlasyTowarow);
}

TFilterItem DistinguisherFilter(const QString &field, const QString &label)
{
    return Filter(field, label)
        .Flags({ffEqu, ffIN})
        .LookUp("symbol", "symbol;nazwa", "SELECT symbol, nazwa FROM wyrozniki ORDER BY symbol");
}
