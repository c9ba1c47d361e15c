#include "documents/register/C_Operacje.h"
#include "documents/register/OperacjeColumns.h"
#include "documents/stock/C_StockRows.h"
#include "documents/stock/C_StockTurnover.h"
#include "documents/turnover/C_SalesStatement.h"
#include "documents/turnover/C_SprzedZysk.h"
#include "documents/turnover/C_ZObrotyTowaru.h"
#include "documents/turnover/E_ObrotyTowKontr.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "masterdata/contractors/C_Kontrahent.h"
#include "platform/data/TSQLDataSet.h"
#include "support/TTestDocuments.h"

namespace {

/// The sample company, to which comes what is easily counted wrong: a correction, a delivery note with its invoice, and
/// documents that are deleted or provisional.
class SumsOfStatements : public TTestDocuments
{
protected:
    SumsOfStatements()
    {
        Add("s-correction", 3, "netto = -100, ewidenc = -60",
            "zmagazynu = 0, domagazynu = 3, ilosc = -1, wartnet = -100, wartmag = 60, "
            "guidkorpo = (SELECT GUID FROM (SELECT GUID FROM oppo WHERE rodzaj = 1 AND usluga = 0 LIMIT 1) sold)");
        Add("s-invoice", 1, "netto = 500, ewidenc = 300, FVRUdoWZ = 1", {});
        Add("s-note", 10, "netto = 500", "zmagazynu = 3, ilosc = 5, wartnet = 500, wartmag = 300, idnWZ = 's-invoice'",
            "s-invoice");
        Add("s-deleted", 1, "netto = 7, deleted = 1", "zmagazynu = 3, ilosc = 1, wartnet = 7");
        Add("s-provisional", 1, "netto = 9, Tymczasowa = 1", "zmagazynu = 3, ilosc = 1, wartnet = 9, Tymczasowa = 1");
        Sold = Ask("SELECT SUM(netto) FROM v_sprzedaz_kontrah");
    }

    /// Goods on a delivery note are paid by an invoice of its own.
    static void Add(const char *key, int kind, const TSqlText &header, const TSqlText &position,
                    const char *invoice = nullptr)
    {
        SqlWork->ExecSQL(
            TSqlText(
                "INSERT INTO opng SET GUID = ?, rodzaj = ?, grupaoper = ?, datasprzed = CURRENT_DATE, datawystaw = "
                "CURRENT_DATE, KontrGUID = ?, kontrsymbol = 'WIELBUD', katcol0 = 1, katcol2 = 1, ",
                key, kind, kind == 10 ? 2 : 0, Contractor("WIELBUD")) +
            header + ", netto_bez_zaliczki = netto");
        if (!position.IsEmpty())
            SqlWork->ExecSQL(
                TSqlText("INSERT INTO oppo SET GUID = ?, idnoper = ?, idnoperfin = ?, rodzaj = ?, idntowr = "
                         "(SELECT MIN(idntowr) FROM (SELECT idntowr FROM oppo WHERE rodzaj = 1) sold), "
                         "datawplywu = CURRENT_DATE, ",
                         key, key, invoice ? invoice : key, kind) +
                position);
    }
    static TDecimal Ask(const TSqlText &sql) { return SqlWork->GetFloatValue(sql); }
    static TDecimal Sum(TClientDataSetBrowseShell &list, const char *column)
    {
        return list.GetDataSet()->Aggregate(QString("Sum(%1)").arg(column)).value<TDecimal>();
    }
    static QStringList Keys(const char *select)
    {
        QStringList keys;
        const auto rows = SqlWork->OpenQuery(select);
        for (; !rows->Eof(); rows->Next())
            keys += rows->Fields()[0]->AsString();
        return keys;
    }
    static void SetLevels(std::initializer_list<std::pair<const char *, int>> levels)
    {
        for (const auto &[right, level] : levels) {
            TTestServer::Instance().Administer({"INSERT IGNORE INTO uprawnienia_dict (miejsce) VALUES (?)", right});
            TTestServer::Instance().Administer(
                {"REPLACE INTO uprawnienia (osobaguid, miejsce, poziom) VALUES (?, ?, ?)", User->GetUserGUID(), right,
                 level});
        }
        DVerolan->RefreshModel();
    }

    const TSaveScope Undone{*SqlWork->GetConnection()};
    TDecimal Sold; // by the headers of documents
};

} // namespace

TEST_F(SumsOfStatements, EveryStatementOfSalesHasTheSameTotal)
{
    TSprzedZyskShell profit;
    profit.GetFilters()->Filters.SetAllActive(false);
    for (int grouping = pgContractor; grouping <= pgVoivodeship; ++grouping) {
        profit.SetOpenParam(grouping, false);
        profit.Reopen();
        EXPECT_EQ(Sum(profit, "Wartnetto"), Sold) << grouping;
    }
    for (const TSQLPeriod period : {spWeek, spMonth, spQuarter, spYear, spDay}) {
        TShlObrotyOkresami rows("(NG.grupaoper = 0 OR PO.idnWZ <> '')", period);
        rows.Reopen();
        EXPECT_EQ(Sum(rows, "wartnet"), Sold) << period;
    }
    for (const bool ofGoods : {false, true}) {
        const QStringList keys = ofGoods ? Keys("SELECT DISTINCT idntowr FROM v_sprzedaz_pozycje")
                                         : Keys("SELECT DISTINCT KontrGUID FROM v_sprzedaz_kontrah");
        const QStringList rows = ofGoods ? QStringList{"", "_kontrahentow"} : QStringList{"", "_Kat1", "_towarow"};
        for (const QString period : {"", "_tygodni", "_miesiecznie", "_kwartalnie", "_dnityg"})
            for (const QString &row : rows) {
                if (period.isEmpty() && row.isEmpty())
                    continue;
                TDecimal total;
                for (const QString &key : keys) {
                    TSalesSubject subject{.Key = key, .IsGoods = ofGoods, .Period = -1};
                    TShlSalesStatement statement(subject, sfWithOrders);
                    statement.Show({.Statement = "select_sprzedaz_wg" + period + row});
                    total += Sum(statement, "WartNetSprzed_Final");
                }
                EXPECT_EQ(total, Sold) << qPrintable(period + row);
            }
    }
}

/// The sample company has every kind of document. An advance and the invoice that takes it off stand in two periods.
TEST_F(SumsOfStatements, EveryStatementOfAPeriodTellsTheSameSalesAndTheSameProfit)
{
    const QDate begin(QDate::currentDate().year() - 1, 1, 1);
    const QString advance = SqlWork->GetStringValue("SELECT idnoper FROM oppo WHERE usluga = 8 AND ilosc > 0");
    SqlWork->ExecSQL({"UPDATE opng N JOIN oppo P ON P.idnoper = N.GUID SET N.datasprzed = ?, N.datawystaw = ?, "
                      "P.datasprzed = ?, P.datawystaw = ? WHERE N.GUID = ?",
                      begin.addDays(-9), begin.addDays(-9), begin.addDays(-9), begin.addDays(-9), advance});
    const TDecimal sold = Ask({"SELECT SUM(netto) FROM opng WHERE grupaoper = 0 AND deleted = 0 AND Tymczasowa = 0 AND "
                               "datasprzed >= ?",
                               begin}) +
                          6000; // this invoice is lower by the advance
    const TDecimal earned =
        sold - Ask("SELECT SUM(ewidenc) FROM opng WHERE grupaoper = 0 AND deleted = 0 AND Tymczasowa = 0");

    const auto expect = [&](const char *where, const TDecimal &net, const TDecimal &profit) {
        EXPECT_EQ(net, sold) << where;
        EXPECT_EQ(profit, earned) << where;
    };
    expect("contractors", Ask({"SELECT SUM(netto) FROM v_sprzedaz_kontrah WHERE datawystaw >= ?", begin}),
           Ask({"SELECT SUM(zysk) FROM v_sprzedaz_kontrah WHERE datawystaw >= ?", begin}));
    EXPECT_EQ(Ask("SELECT SUM(" + ProfitSQL() +
                  TSqlText(") FROM opng O WHERE grupaoper = 0 AND deleted = 0 AND datasprzed >= ?", begin)),
              earned);

    TSprzedZyskShell profit;
    profit.GetFilters()->Filters.SetAllActive(false);
    TFilterItem &period = *profit.GetFilters()->Filters.FindByField("datasprzed");
    period.Active = true;
    period.Flag = ffGreater;
    period.ValueDown = begin;
    profit.Reopen();
    expect("Zysk ze sprzedaży", Sum(profit, "Wartnetto"), Sum(profit, "Zysk"));

    const TSqlText isSale = "(NG.grupaoper = 0 OR PO.idnWZ <> '')";
    TShlObrotyOkresami periods(isSale + TSqlText(" AND NG.datasprzed >= ?", begin), spMonth);
    periods.Reopen();
    EXPECT_EQ(Sum(periods, "wartnet_r"), sold);

    TDecimal centres;
    for (const QString &goods : Keys("SELECT DISTINCT idntowr FROM v_sprzedaz_pozycje")) {
        TSalesSubject subject{.Key = goods, .IsGoods = true, .Period = -1};
        TShlSalesStatement statement(subject, sfSales);
        statement.Show({.Statement = "select_sprzedaz_wg_kontrahentow"});
        centres += Sum(statement, "WartNetSprzed_Final");
    }
    EXPECT_EQ(centres, sold);

    // All of them for one order, as far as its money is concerned.
    SqlWork->ExecSQL({"UPDATE opng SET zlecenieGUID = IF(grupaoper = 0 AND datasprzed >= ?, 'all', '')", begin});
    expect("events", Ask("SELECT SUM(sprzedaz) FROM v_kwoty_zdarzen WHERE zlecenieGUID = 'all'"),
           Ask("SELECT SUM(sprzedaz - koszt) FROM v_kwoty_zdarzen WHERE zlecenieGUID = 'all'"));
}

/// Goods may go back to a supplier at another price than they cost.
TEST_F(SumsOfStatements, TheRegisterEarnsWhatItsPositionsEarn)
{
    SqlWork->ExecSQL("UPDATE oppo SET wartnet = wartnet - 100 WHERE rodzaj IN (7, 17) AND zmagazynu <> 0");
    EXPECT_EQ(Ask("SELECT SUM(" + ProfitSQL() + ") FROM opng O WHERE grupaoper IN (1, 2) AND deleted = 0"),
              Ask("SELECT SUM(ROUND(P.zysk, 2)) FROM v_obroty P JOIN opng O ON O.GUID = P.idnoperfin AND O.deleted = 0 "
                  "WHERE O.grupaoper IN (1, 2)"));
}

/// What was given back, corrected, counted or moved stands on the same side and with the same sign in both.
TEST_F(SumsOfStatements, TheStockOfADayAndTheListOfPositionsAgreeOnBothSidesOfEveryKind)
{
    TShellZObrotyTowaru positions;
    positions.FilterByGoods(0, {}, {}, dkFakturaZakupu); // a purchase is taken from nothing: all of them
    TShellAll stock;
    stock.GetFilters()->Filters.SetAllActive(false);
    int told = 0;
    for (const int number :
         KindsThat([](const TDocKindRec &one) { return one.Side != sdNone && one.Group != dgOrders; })) {
        for (TClientDataSetBrowseShell *const list :
             std::initializer_list<TClientDataSetBrowseShell *>{&stock, &positions}) {
            list->GetFilters()->Filters.SetEqualFilter("rodzaj", number);
            list->Reopen();
        }
        for (const char *const column : {"wartnet_r", "wartnet_p"}) {
            EXPECT_EQ(Sum(stock, column), Sum(positions, column)) << column << " of " << number;
            told += Sum(stock, column) != 0;
        }
    }
    EXPECT_GT(told, 0);
}

TEST_F(SumsOfStatements, WhoMayNotSeeAWarehouseOrProfitFindsThemInNoSum)
{
    SetLevels({{"magazyny|3|rozchod", 0}, {"magazyny|3|przychod", 0}, {"Pole_Zysk_visible", 0}});
    const TDecimal sold = Ask("SELECT SUM(wartnet) FROM v_sprzedaz_pozycje P JOIN opng N ON N.GUID = P.idnoperfin "
                              "WHERE N.deleted = 0 AND N.Tymczasowa = 0 AND (P.zmagazynu IN (1, 2) OR P.domagazynu IN "
                              "(1, 2) OR P.zmagazynu = 0 AND P.domagazynu = 0)");
    EXPECT_LT(sold, Sold);

    TSprzedZyskShell profit;
    profit.GetFilters()->Filters.SetAllActive(false);
    profit.Reopen();
    EXPECT_EQ(Sum(profit, "Wartnetto"), sold);
    TShlObrotyOkresami periods("(NG.grupaoper = 0 OR PO.idnWZ <> '')", spMonth); // its chart draws these rows
    periods.Reopen();
    EXPECT_EQ(Sum(periods, "wartnet"), sold);
    TShlStockRows stock;
    stock.Reopen();
    EXPECT_EQ(Sum(stock, "ilosc"), Ask("SELECT SUM(ilosc) FROM TowrPo WHERE magazyn IN (1, 2)"));
    TShellAll turnover;
    turnover.GetFilters()->Filters.SetAllActive(false);
    turnover.Reopen();
    EXPECT_EQ(Sum(turnover, "ilosc_r"), Ask("SELECT SUM(ilosc) FROM oppo_mag WHERE magazyn IN (1, 2)"));

    // What is exported and printed are the rows and columns that a list can show.
    TShellZObrotyTowaru positions;
    positions.FilterByGoods(0, {}, {}, 5);
    TShlKontrah contractors;
    contractors.Reopen();
    const std::pair<TClientDataSetBrowseShell *, const char *> profits[]{
        {&profit, "Zysk"}, {&positions, "zysk_r"}, {&contractors, "zysk_365"}};
    for (const auto &[shell, column] : profits) {
        TFGridList list;
        list.SetShell(shell);
        for (const auto &exported : list.GL()->RowsToExport().Columns)
            EXPECT_FALSE(
                QRegularExpression("(?i)^(zysk|mar[zż]a|narzut)").match(exported.Field->FieldName()).hasMatch());
        for (shell->First(); !shell->Eof(); shell->Next())
            ASSERT_TRUE(shell->FieldByName(column)->IsNull()) << column;
        list.SetShell(nullptr);
    }
}
