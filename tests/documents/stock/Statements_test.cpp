#include <QDialog>

#include "documents/stock/C_Stan.h"
#include "documents/stock/C_StockTurnover.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/lists/TFDBChild.h"
#include "masterdata/stock/E_EdycjaStanowMin.h"
#include "platform/data/TSQLDataSet.h"
#include "support/Decimals.h"
#include "support/TTestBooks.h"
#include "support/TTestMasterdata.h"

namespace {

class StockStatements : public TTestMasterdata
{
protected:
    explicit StockStatements(const QString &login = "biuro") : TTestMasterdata(login) {}

    /// Takes what so many dialogs propose.
    void Agree(int dialogs, const QString &button = "OK")
    {
        while (dialogs--)
            Person.Expect([=](QDialog &dialog) { TTestUser::Press(dialog, button); });
    }
    /// In the next list that opens to choose from.
    void ChooseProposed()
    {
        auto *const look = new QTimer(&Person);
        look->callOnTimeout([look] {
            auto *const list = qobject_cast<TFDBChild *>(QApplication::activeModalWidget());
            if (!list || !list->Shell()->HasRecords() || list->cursor().shape() == Qt::BusyCursor)
                return;
            look->stop();
            TTestUser::Press(*list, "Wybierz");
        });
        look->start(10);
    }
    static TDecimal Footer(const TStatementShell &statement, const QString &column)
    {
        return TFieldDefsCollection::FindAggregateField(*statement.GetDataSet(), column)->AsDecimal();
    }
    static TDecimal InStock(const char *amount, const TSqlText &where = "TRUE")
    {
        return SqlWork->GetFloatValue("SELECT SUM(" + TSqlText(amount) +
                                      ") FROM TowrPo P JOIN TowrNg T ON "
                                      "T.GUID = P.idntowr WHERE " +
                                      where);
    }
    /// The server knows all that they name.
    static void TryEveryFilter(TStatementShell &statement)
    {
        for (const auto &filter : statement.GetFilters()->Filters) {
            const TFilterItem before = *filter;
            filter->Active = true;
            filter->ValueDown = filter->GetEditorKind() == vkDate ? QVariant(QDate::currentDate()) : QVariant("1");
            filter->GetLookUpDataSet();
            EXPECT_NO_THROW(statement.Reopen()) << qPrintable(filter->Name);
            filter->TakeState(before);
        }
        statement.Reopen();
    }
    static QString StockedInFirstWarehouse()
    {
        return SqlWork->GetStringValue("SELECT MIN(idntowr) FROM oppo WHERE zmagazynu = 1 AND usluga = 0 AND "
                                       "datawplywu > CURRENT_DATE - INTERVAL 20 DAY");
    }

    const TSqlText Listed = "T.deleted = 0 AND T.promocja_status <> 2";
};

class StockOfProduction : public StockStatements
{
protected:
    StockOfProduction() : StockStatements("mistrz") {}
};

} // namespace

TEST_F(StockStatements, TurnoverAddsUpToTheStockOfAnyDay)
{
    TShellAll all;
    all.Reopen();
    EXPECT_EQ(Footer(all, "ilosc_r"), InStock("P.ilosc"));
    ASSERT_TRUE(all.Locate("symbol", "BLG-0001"));
    EXPECT_GT(all["waga_r"]->AsDecimal(), 0);
    EXPECT_EQ(all["waga_r"]->AsDecimal(), all["ilosc_r"]->AsDecimal()) << "it is counted in kilograms";
    all.GetFilters()->Filters.FindByField("DataWplywu")->ValueDown = QDate::currentDate().addDays(-31);
    all.Reopen();
    EXPECT_EQ(
        Footer(all, "ilosc_r"),
        SqlWork->GetFloatValue("SELECT SUM(ilosc) FROM oppo_mag WHERE datawplywu <= CURRENT_DATE - INTERVAL 31 DAY"));
    all.GetFilters()->Filters.SetAllActive(false);
    all.SetOpenParam(svWithoutZeros, true);
    EXPECT_EQ(Footer(all, "ilosc_r"), InStock("P.ilosc"));
    EXPECT_EQ(Footer(all, "wartosc"), InStock("P.wartosc"));
    TryEveryFilter(all);

    TShellLista byWarehouse;
    byWarehouse.GetFilters()->Filters.SetAllActive(false);
    Agree(1);
    byWarehouse.Reopen();
    EXPECT_EQ(Footer(byWarehouse, "wartosc_r"), InStock("P.wartosc"));
    EXPECT_EQ(Footer(byWarehouse, "ilosc_2"), InStock("P.ilosc", "P.magazyn = 2"));
    EXPECT_EQ(Footer(byWarehouse, "wartosc_1"), InStock("P.wartosc", "P.magazyn = 1"));
}

TEST_F(StockStatements, WholeYearsAddUpToWhatTheirPositionsDo)
{
    const TSaveScope undone(*SqlWork->GetConnection());
    SqlWork->ExecSQL("UPDATE opng SET deleted = 1 WHERE rodzaj = 5 ORDER BY GUID LIMIT 3");
    TShellAll all;
    TFilterCollection &filters = all.GetFilters()->Filters;
    filters.FindByField("DataWplywu")->ValueDown = QDate::currentDate().addDays(-20);
    const auto sums = [&] {
        all.Reopen();
        QString text = QString::number(all.GetDataSet()->RecordCount());
        for (const char *const column : {"il_przych", "il_rozch", "w_przych", "w_rozch", "wartnet_p", "wartnet_r"})
            text += " " + Footer(all, column).ToString();
        return text;
    };
    const QString byYears = sums();
    filters.FindByField("usluga")->Active = true;
    filters.FindByField("usluga")->Flag = ffGreater;
    filters.FindByField("usluga")->ValueDown = -1;
    EXPECT_EQ(byYears, sums());
}

TEST_F(StockStatements, OrdersDoNotMultiplyStockAndAShortageShows)
{
    const QString goods = StockedInFirstWarehouse();
    TShellAktualnyrStanWyborMag stock;
    Agree(1);
    stock.Reopen();
    EXPECT_EQ(Footer(stock, "ilosc_1"), InStock("P.ilosc", Listed + " AND P.magazyn = 1"));
    EXPECT_EQ(stock["datadostawy"]->DisplayText(), "(brak)");
    TryEveryFilter(stock);

    const TSaveScope undone(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"DELETE FROM zmpo WHERE idntowr = ?", goods});
    SqlWork->ExecSQL("INSERT INTO zmng (GUID, rodzaj, deleted) VALUES ('order', 28, 0), ('deleted', 28, 1)");
    SqlWork->ExecSQL("INSERT INTO zmng (GUID, rodzaj, `status`) VALUES ('cancelled', 28, 4)");
    SqlWork->ExecSQL({"INSERT INTO zmpo (GUID, idnNG, rodzaj, idntowr, ilosc, terminrealizacji) VALUES "
                      "('a', 'order', 28, ?, 5, '2020-01-20'), ('b', 'order', 28, ?, 5, '2020-01-10'), "
                      "('c', 'deleted', 28, ?, 5, '2020-01-02'), ('d', 'cancelled', 28, ?, 5, '2020-01-03')",
                      goods, goods, goods, goods});
    SqlWork->ExecSQL({"UPDATE TowrPo SET ilosc = -3 WHERE idntowr = ? AND magazyn = 1", goods});
    stock.SetOpenParam(svWithoutZeros, true);
    ASSERT_TRUE(stock.LocateKey(goods));
    EXPECT_EQ(stock["ilosc_1"]->AsDecimal(), -3);
    EXPECT_TRUE(stock["IloscAll"]->IsNull()) << "nobody sees it";
    stock["IloscAll"]->SetVisible(true);
    EXPECT_TRUE(stock.ReadShownColumns());
    EXPECT_EQ(stock["IloscAll"]->AsDecimal(), InStock("P.ilosc", {"T.GUID = ?", goods}));
    EXPECT_EQ(stock["terminrealizacji"]->Value().toDate(), QDate(2020, 1, 10));
}

TEST_F(StockStatements, AClassIsCountedOnceAtEveryDepth)
{
    TShellAktualnyrStanWyborMagWgDrzewa classes;
    Person.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "3");
        TTestUser::Press(dialog, "OK");
    });
    Agree(1);
    classes.Reopen();
    EXPECT_EQ(Footer(classes, "IloscAll"), InStock("P.ilosc", Listed));
    QSet<QString> paths;
    for (classes.First(); !classes.Eof(); classes.Next())
        paths += classes["TN"]->AsString();
    EXPECT_EQ(paths.size(), classes.GetDataSet()->RecordCount());
    EXPECT_TRUE(std::ranges::any_of(paths, [](const QString &path) { return path.count('|') > 1; }));
}

TEST_F(StockStatements, TheDayBelowZeroIsFound)
{
    TMinusyNaDzienShell days;
    Agree(2);
    ChooseProposed();
    days.Reopen();
    ASSERT_TRUE(days.IsActive());
    EXPECT_FALSE(days.HasRecords());

    const TSaveScope undone(*SqlWork->GetConnection());
    SqlWork->ExecSQL("INSERT INTO TowrNg (GUID, symbol) VALUES ('short', '0')");
    SqlWork->ExecSQL("INSERT INTO oppo (GUID, idntowr, domagazynu, zmagazynu, ilosc, datawplywu) VALUES "
                     "('a', 'short', 1, 0, 5, CURRENT_DATE - INTERVAL 40 DAY), "
                     "('b', 'short', 0, 1, 7, CURRENT_DATE - INTERVAL 9 DAY), ('c', 'short', 1, 0, 4, CURRENT_DATE)");
    days.Reopen();
    ASSERT_EQ(days.GetDataSet()->RecordCount(), 1);
    EXPECT_EQ(days["datawplywu"]->AsString(), QDate::currentDate().addDays(-9).toString(Qt::ISODate));
    days.SetOpenParam(TMinusyNaDzienShell::AllDays, true);
    days.First();
    for (const int stock : {5, -2, 2}) {
        EXPECT_EQ(days["stan"]->AsDecimal(), stock);
        days.Next();
    }
}

TEST_F(StockStatements, TheDaysOfOneGoodsItemEndAtItsStock)
{
    TShlZestStan_mag_towaru days;
    days.Context = StockedInFirstWarehouse();
    days.GetFilters()->Filters.SetEqualFilter("magazyn", 1);
    days.Reopen();
    days.Last();
    EXPECT_EQ(days["stan"]->AsDecimal(), InStock("P.ilosc", {"P.magazyn = 1 AND T.GUID = ?", days.Context}));
    days.GetFilters()->Filters.SetEqualFilter("rodzaj", 99);
    days.Reopen();
    EXPECT_FALSE(days.HasRecords());
}

TEST_F(StockStatements, EveryPriceIsListedOnce)
{
    TShellZestawienieCennikow prices;
    Agree(1, "Tak");
    prices.Reopen();
    EXPECT_EQ(prices.GetDataSet()->RecordCount(),
              SqlWork->GetIntegerValue("SELECT COUNT(*) FROM TowrNg T LEFT JOIN cennik C ON C.idntowr = T.GUID AND "
                                       "C.klasa = 0 WHERE T.deleted = 0 AND T.promocja_status <> 2"));
    TryEveryFilter(prices);
}

TEST_F(StockStatements, AMinimumIsSetInAWarehouseThatNeverHadTheGoods)
{
    SqlWork->ExecSQL("INSERT INTO TowrNg (GUID, symbol, Nazwa, vat, jednostka) VALUES ('new', 'NOWY', 'Nowy', 15, 1)");
    for (const QString minimum : {"12", "7"}) {
        Person.Expect([&](QDialog &dialog) {
            ChooseProposed();
            TTestUser::Key(dialog, Qt::Key_N, Qt::ControlModifier);
            TTestUser::TurnTo(dialog);
            TTestUser::Type(dialog, minimum);
            TTestUser::Key(dialog, Qt::Key_Return);
            EXPECT_TRUE(dialog.isVisible()) << "another warehouse may follow";
            TTestUser::Key(dialog, Qt::Key_Return);
        });
        EXPECT_TRUE(EditMinimumStock("new"));
        EXPECT_EQ(InStock("P.stan_minimalny", "T.GUID = 'new'"), D(minimum));
    }
    ExpectBooksInOrder();
}

TEST_F(StockOfProduction, WhatGoodsCostIsNotRead)
{
    TShellAll all;
    all.Reopen();
    ASSERT_TRUE(all.HasRecords());
    for (const char *const cost : {"wartosc", "w_przych", "wartnet_p", "cenazkpnet", "SrCenaZakupu"})
        EXPECT_TRUE(all[cost]->IsNull() && !all[cost]->Visible()) << cost;
}
