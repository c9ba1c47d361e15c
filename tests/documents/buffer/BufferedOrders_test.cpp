#include "../stock/TTestStock.h"
#include "TTestBuffer.h"
#include "documents/buffer/C_OrderPick.h"
#include "documents/orders/D_Zamowienia.h"
#include "documents/sources/C_OrderSource.h"
#include "framework/grids/TGridList.h"
#include "support/TTestTable.h"

namespace {

class BufferedOrders : public TTestBuffer
{
protected:
    static constexpr int Euro = 978;

    /// A customer's order of one position; its row, as it is stored.
    static std::unique_ptr<TClientDataSet> Ordered(const QString &goods, const TDecimal &price, int currency = 0,
                                                   int warehouse = 1)
    {
        TDZamowienia order;
        EXPECT_TRUE(order.NewDocument({.Kind = dkZamowienieOdbiorcy,
                                       .KontrGUID = Contractor("WIELBUD"),
                                       .Currency = currency,
                                       .Rate = currency == 0 ? 0 : 4,
                                       .SourceWarehouse = warehouse,
                                       .TargetWarehouse = warehouse}));
        order.AddPosition(goods, 4, price);
        EXPECT_TRUE(order.GetDocObject().ApplyChanges());
        return SqlWork->OpenClientDataSet({"SELECT * FROM zmpo WHERE GUID = ?", order.Positions()["GUID"]->Value()});
    }
    static void Change(const TDataSet &ordered, const char *field, const QVariant &value)
    {
        SqlWork->ExecSQL("UPDATE zmpo SET " + TSqlText::Name(field) +
                         TSqlText(" = ? WHERE GUID = ?", value, ordered["GUID"]->Value()));
    }
    static void Take(TDOpngE &document, const TDataSet &ordered, TOrderPrices prices = opOrdered)
    {
        TShellOpngE::Change({"CALL oppo_E_Let_Insert('From.zmng.NEW', '', ?, '', 0, 0, ?, ?, ?, '')",
                             document.Header.KeyValue(), ordered["idnNG"]->Value(), QString::number(prices),
                             ordered["GUID"]->Value()});
        document.Header.RefreshAll();
        document.Positions.ReopenKeepGuid();
    }
};

TEST_F(BufferedOrders, GoodsLeaveTheWarehouseThatTheyWereOrderedFrom)
{
    const QString goods = Bought("BUF-ZAM", 10);
    {
        TDSprzedaz move;
        ASSERT_TRUE(move.NewDocument({.Kind = dkMM, .SourceWarehouse = 1, .TargetWarehouse = 2}));
        move.AddPosition(goods, 5);
        ASSERT_TRUE(move.GetDocObject().ApplyChanges());
    }
    const auto ordered = Ordered(goods, 5, 0, 2);
    const QVariant position = (*ordered)["GUID"]->Value();
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    Take(sale, *ordered);
    EXPECT_THROW(Take(sale, *ordered), EError); // it stands there already
    // A colleague has taken the position out of the order.
    SqlWork->ExecSQL({"UPDATE zmpo SET GUID = 'gone' WHERE GUID = ?", position});
    EXPECT_THROW(sale.ApplyChanges(), EError);
    SqlWork->ExecSQL({"UPDATE zmpo SET GUID = ? WHERE GUID = 'gone'", position});
    ASSERT_TRUE(sale.ApplyChanges());
    EXPECT_EQ(Stock(goods, 1), 5);
    EXPECT_EQ(Stock(goods, 2), 1);
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT zrealizowano FROM zmpo WHERE GUID = ?", position}), 4);
    // Its positions go with the document.
    TShellOpngE::Let("Change.Magazyny.ZMagazynu", sale.Header.KeyValueAsString(), "1");
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT zmagazynu FROM oppo_e WHERE idnoper = ?", sale.Header.KeyValue()}), 1);
    sale.Close();
    ExpectBooksInOrder();
}

TEST_F(BufferedOrders, WhatWasPaidInAdvanceIsTakenOff)
{
    const QString goods = Bought("ZAM-ZALICZKA", 10);
    const auto ordered = Ordered(goods, 100);
    TDOpngE advance;
    ASSERT_TRUE(Begin(advance));
    advance.AddPosition("Zaliczka", 1, 150);
    advance.Header.Set("dotyczy",
                       SqlWork->GetValue({"SELECT nrzamw FROM zmng WHERE GUID = ?", (*ordered)["idnNG"]->Value()}));
    ASSERT_TRUE(advance.ApplyChanges());
    advance.Close();

    TDOpngE invoice;
    for (const int left : {250, 400}) { // the second is for what was paid without an advance
        const auto again = left == 250 ? nullptr : Ordered(goods, 100);
        ASSERT_TRUE(Begin(invoice));
        Take(invoice, again ? *again : *ordered);
        invoice.Header.Interactive = true;
        if (!again)
            ExpectTold(Person, "150,00 netto.\nCzy ją odliczyć?", "Tak");
        ASSERT_TRUE(invoice.ApplyChanges());
        EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT netto FROM opng WHERE GUID = ?", invoice.Header.KeyValue()}), left);
        invoice.Close();
    }
}

TEST_F(BufferedOrders, PositionsAreOfferedOnce)
{
    const QString goods = NewGoods("ZAM-WYBOR");
    for (int order = 0; order < 3; ++order)
        Ordered(goods, 10);
    const QVariant calledOff = (*Ordered(goods, 10))["idnNG"]->Value();
    TDOpngE sale;
    ASSERT_TRUE(Begin(sale));
    const auto pick = [&] {
        int offered = 0;
        Person.Expect([&](QDialog &list) {
            offered = list.findChild<TGridList *>()->DataSet()->RecordCount();
            TTestUser::Key(list, Qt::Key_T, Qt::ControlModifier);
            TTestUser::Press(list, "OK");
        });
        Person.Expect([](QDialog &prices) { TTestUser::Press(prices, "OK"); });
        EXPECT_TRUE(PickOrderPositions(*sale.Header.GetDataSet()));
        return offered;
    };
    const int all = pick();
    EXPECT_EQ(pick(), all - 1);
    SqlWork->ExecSQL({"UPDATE zmng SET `status` = 4 WHERE GUID = ?", calledOff});
    EXPECT_EQ(pick(), all - 3);
    sale.Close();
}

TEST_F(BufferedOrders, PricesAreConverted)
{
    const QString goods = NewGoods("ZAM-WALUTA");
    SqlWork->ExecSQL({"UPDATE kursy SET kurs = 4.25 WHERE idnwaluty = ?", Euro});
    static const struct
    {
        int Ordered, Invoiced;
        TOrderPrices Prices;
        const char *Position;
    } cases[]{{Euro, 0, opOrdered, "cenanet=40 wartnet=160"},
              {Euro, 0, opOrderedAtRateOfDay, "cenanet=42.5 wartnet=170"},
              {0, Euro, opOrdered, "cenanet=2.3529 wartnetWal=9.41"},
              {Euro, Euro, opOrdered, "cenanet=10 kurs=4 wartnet=160"},
              {Euro, Euro, opOrderedAtRateOfDay, "cenanet=10 kurs=4.25 wartnet=170"}};
    for (const auto &row : cases) {
        SCOPED_TRACE(row.Position);
        const auto ordered = Ordered(goods, 10, row.Ordered);
        TDOpngE sale;
        ASSERT_TRUE(sale.NewDocument(
            {.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .Currency = row.Invoiced, .SourceWarehouse = 1}));
        Take(sale, *ordered, row.Prices);
        ExpectValues(*sale.Positions.GetDataSet(), row.Position);
        sale.Close();

        const auto order =
            SqlWork->OpenClientDataSet({"SELECT * FROM zmng WHERE GUID = ?", (*ordered)["idnNG"]->Value()});
        TOrderSource source(*order, *ordered, row.Prices);
        TNgTransact start = source.Start();
        start.Rate = row.Ordered == row.Invoiced ? start.Rate : 0;
        start.Currency = row.Invoiced;
        start.Kind = dkFaktura;
        TDSprzedaz classic;
        ASSERT_TRUE(classic.NewDocument(start, &source));
        ExpectValues(*classic.GetDocObject().GetPoDataSet(), row.Position);
    }
}

TEST_F(BufferedOrders, WhatAnOrderSaysOfItsGoods)
{
    const auto ordered = Ordered(NewGoods("ZAM-TRESC"), 10);
    Change(*ordered, "towrnazwa", "Abonament %RRRR");
    Change(*ordered, "idnvat", 16);
    Change(*ordered, "kat5", 3);
    const auto take = [&](int kind, const QString &expected) {
        TDOpngE sale;
        ASSERT_TRUE(Begin(sale, kind));
        Take(sale, *ordered);
        EXPECT_EQ(sale.Positions["towrnazwa"]->AsString(), "Abonament " + QDate::currentDate().toString("yyyy"));
        ExpectValues(*sale.Positions.GetDataSet(), expected);
        sale.Close();
    };
    take(dkFaktura, "IdnVat=15 kat5=0");
    static const TSetting<bool> ofCustomersOrders("OPNGINFOPATH", "PrzepiszKatColeZPozycjiZM27", false);
    const TStockSetting rates("Przepisz_stawke_VAT_z_ZM", true), categories(ofCustomersOrders.Key, true);
    take(dkFaktura, "IdnVat=16 kat5=3");
    take(dkFakturaEksportowa, "IdnVat=2 kat5=3");
}

} // namespace
