#include "../TTestFinance.h"
#include "documents/buffer/D_OpngE.h"
#include "documents/corrections/C_CorrectionSource.h"
#include "documents/orders/D_Zamowienia.h"
#include "documents/sources/C_InvoiceSource.h"
#include "documents/sources/C_OrderSource.h"
#include "masterdata/settings/C_OPNGInfo.h"

namespace {

/// Goods ordered from two warehouses, delivered in three notes, of which one piece came back, are invoiced in euro,
/// corrected after their month was closed, and paid. Notes and corrections are typed in memory or in the server's
/// buffer.
class OrderToPayment : public TTestFinance
{
protected:
    static constexpr int Euro = 978;

    void Buy(int warehouse, const TDecimal &price)
    {
        ASSERT_TRUE(Sale.NewDocument({.Kind = dkFakturaZakupu,
                                      .KontrGUID = Contractor("STAHLWALD"),
                                      .TargetWarehouse = warehouse,
                                      .Date = Day.addDays(-5)}));
        Sale.AddPosition(Goods, 10, price);
        ASSERT_TRUE(Sale.GetDocObject().ApplyChanges());
    }

    /// Six from the first warehouse and five from the second, at 25 euro.
    QStringList Order()
    {
        TDZamowienia order;
        EXPECT_TRUE(order.NewDocument({.Kind = dkZamowienieOdbiorcy,
                                       .KontrGUID = Contractor("WIELBUD"),
                                       .Currency = Euro,
                                       .Rate = Rate,
                                       .SourceWarehouse = 1,
                                       .TargetWarehouse = 1}));
        QStringList positions;
        for (const auto &[warehouse, quantity] : {std::pair(1, 6), {2, 5}}) {
            order.AddPosition(Goods, quantity, 25);
            for (const char *const field : {"idnmagazyn", "magazynwys"})
                order.Positions().Set(field, warehouse);
            order.Positions().PostIfEditing();
            positions += order.Positions()["GUID"]->AsString();
        }
        EXPECT_TRUE(order.GetDocObject().ApplyChanges());
        return positions;
    }

    /// The key of the note.
    QString Deliver(const QString &ordered, int quantity)
    {
        const QVariant order = SqlWork->GetValue({"SELECT idnNG FROM zmpo WHERE GUID = ?", ordered});
        const auto header = SqlWork->OpenClientDataSet({"SELECT * FROM zmng WHERE GUID = ?", order});
        const auto rows = SqlWork->OpenClientDataSet(
            {"SELECT *, ilosc - zrealizowano AS DoRealizacji, ilosc - zrealizowano AS MogeZrealizowac FROM zmpo WHERE "
             "GUID = ?",
             ordered});
        TOrderSource source(*header, *rows);
        TNgTransact start = source.Start();
        start.Kind = dkWZ;
        start.Date = Day;
        if (!InBuffer) {
            EXPECT_TRUE(Sale.NewDocument(start, &source));
            Sale.Positions().Set("ilosc", quantity);
            EXPECT_TRUE(Sale.GetDocObject().ApplyChanges());
            return Sale.GetDocObject().GetHeaderGUID();
        }
        TDOpngE buffer;
        EXPECT_TRUE(buffer.NewDocument(start));
        TShellOpngE::Change({"CALL oppo_E_Let_Insert('From.zmng.NEW', '', ?, '', 0, 0, ?, '0', ?, '')",
                             buffer.Header.KeyValue(), order, ordered});
        buffer.Header.RefreshAll();
        buffer.Positions.ReopenKeepGuid();
        buffer.Positions.Set("ilosc", quantity);
        buffer.Positions.PostIfEditing();
        EXPECT_TRUE(buffer.ApplyChanges());
        const QString note = buffer.Header.KeyValueAsString();
        buffer.Close();
        return note;
    }

    /// One position of the document gets another quantity or price; the key of the correction.
    QString Correct(const QString &document, const QString &position, const char *field, int value)
    {
        TCorrectionSource source(document);
        if (!InBuffer) {
            EXPECT_TRUE(Sale.NewDocument(source.Start(), &source));
            TShellKorektaPo &changes = *Sale.GetDocObject().Changes();
            EXPECT_TRUE(changes.LocateKey(position));
            changes.Set(field, value);
            changes.Post();
            EXPECT_TRUE(Sale.GetDocObject().ApplyChanges());
            return Sale.GetDocObject().GetHeaderGUID();
        }
        TDOpngE buffer;
        EXPECT_TRUE(buffer.NewDocument(source.Start(), &source));
        EXPECT_TRUE(buffer.Corrections.GetDataSet()->Locate("GUID_orig", position));
        buffer.Corrections.Set(QString("j_") + field, value);
        buffer.Corrections.Post();
        EXPECT_TRUE(buffer.ApplyChanges());
        const QString correction = buffer.Header.KeyValueAsString();
        buffer.Close();
        return correction;
    }

    static QString PositionOf(const QString &note)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM oppo WHERE idnoper = ?", note});
    }
    void ExpectStock(int warehouse, const char *values) const
    {
        ExpectValues(*SqlWork->OpenQuery({"SELECT * FROM TowrPo WHERE idntowr = ? AND magazyn = ?", Goods, warehouse}),
                     values);
        ExpectBooksInOrder();
    }
    static TDecimal Owed(const QVariantList &documents)
    {
        return SqlWork->GetFloatValue({"SELECT SUM(CPozostaloWal) FROM v_rozrachunki WHERE GUID IN (?)", documents});
    }

    void Run();

    bool InBuffer = false;
    const QString Goods = NewGoods("S" + NewGUIDString().mid(1, 8));
    const TDecimal Rate = D("4.3017");
    const QDate Day = QDate::currentDate().addDays(-20);
};

void OrderToPayment::Run()
{
    Buy(1, 40);
    Buy(2, 50);
    const QStringList ordered = Order();
    const QString first = Deliver(ordered[0], 4), second = Deliver(ordered[0], 2), third = Deliver(ordered[1], 5);
    ExpectStock(1, "ilosc=4 wartosc=160 zamowiono_OO=0");
    ExpectStock(2, "ilosc=5 wartosc=250 zamowiono_OO=0");
    Correct(third, PositionOf(third), "ilosc", 4);
    ExpectStock(2, "ilosc=6 wartosc=300");

    // 10 at 25 euro: 430,17 + 215,09 + 537,71 - 107,54 net at home.
    TInvoiceSource source({first, second, third});
    TNgTransact start = source.Start();
    start.Date = Day.addDays(1);
    start.Rate = Rate;
    ASSERT_TRUE(Sale.NewDocument(start, &source));
    ASSERT_TRUE(Sale.GetDocObject().ApplyChanges());
    const QString invoice = Sale.GetDocObject().GetHeaderGUID();
    ExpectDocument(invoice, "nettoWal=250 BruttoWal=307.50 netto=1075.43 vat=247.35 brutto=1322.78 CKwotaWal=307.50 "
                            "ewidenc=440");
    ExpectBooksInOrder();

    const QDate before = OPNGInfo.DataZabrOperSprzedaz();
    const QScopeGuard reopen([&] { OPNGInfo.DataZabrOperSprzedaz.Set(before); });
    OPNGInfo.DataZabrOperSprzedaz.Set(Day.addDays(10));
    const QString fewer = Correct(invoice, PositionOf(third), "ilosc", 3);
    ExpectDocument(fewer, "nettoWal=-25 BruttoWal=-30.75 netto=-107.54 vat=-24.74 brutto=-132.28");
    ExpectStock(2, "ilosc=7 wartosc=350");
    ExpectStock(1, "ilosc=4 wartosc=160");
    const QString cheaper = Correct(invoice, PositionOf(first), "cenanet", 24);
    ExpectDocument(cheaper, "nettoWal=-4 BruttoWal=-4.92 netto=-17.21 vat=-3.95 brutto=-21.16");
    ExpectStock(1, "ilosc=4 wartosc=160");

    EXPECT_EQ(Owed({invoice, fewer, cheaper}), D("271.83"));
    Settle(invoice, {{fewer, D("30.75")}, {cheaper, D("4.92")}});
    EXPECT_EQ(Owed({invoice}), D("271.83"));
    const QString payment = DKasaBank->CreatePayment({invoice}, dgBank);
    ExpectDocument(payment, "zaplacono=271.83");
    EXPECT_EQ(Owed({invoice, fewer, cheaper}), 0);
    EXPECT_EQ(SqlWork->GetFloatValue({"SELECT SUM(wartnet) FROM v_sprzedaz_pozycje WHERE idntowr = ?", Goods}),
              D("950.68"));
}

TEST_F(OrderToPayment, TypedInMemoryGivesTheBookkeepersFigures)
{
    Run();
}

TEST_F(OrderToPayment, TypedInTheBufferGivesThemToo)
{
    InBuffer = true;
    Run();
}

} // namespace
