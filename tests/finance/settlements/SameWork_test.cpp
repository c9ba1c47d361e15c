// Two clerks begin the same work and save one after the other: the second hears of the first.

#include "../TTestFinance.h"
#include "documents/corrections/C_CorrectionSource.h"
#include "documents/orders/D_Zamowienia.h"
#include "documents/sources/C_InvoiceSource.h"
#include "documents/sources/C_OrderSource.h"

namespace {

class SameWork : public TTestFinance
{
protected:
    /// What was begun lives until it is saved.
    using TSave = std::function<bool()>;

    static TSave Save(const std::shared_ptr<TDSprzedaz> &document)
    {
        return [document] { return document->GetDocObject().ApplyChanges(); };
    }

    QString Deliver(const TDecimal &quantity)
    {
        EXPECT_TRUE(Sale.NewDocument({.Kind = dkWZ, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1}));
        Sale.AddPosition(Steel, quantity, 20);
        EXPECT_TRUE(Sale.GetDocObject().ApplyChanges());
        return Sale.GetDocObject().GetHeaderGUID();
    }

    const QString Steel = NewGoods("DWAJ-" + NewGUIDString().mid(1, 8));
};

TEST_F(SameWork, IsDoneOnce)
{
    ASSERT_TRUE(Sale.NewDocument({.Kind = dkPZ, .KontrGUID = Contractor("HALMET"), .TargetWarehouse = 1}));
    Sale.AddPosition(Steel, 100, 10);
    ASSERT_TRUE(Sale.GetDocObject().ApplyChanges());
    TDZamowienia order;
    ASSERT_TRUE(
        order.NewDocument({.Kind = dkZamowienieOdbiorcy, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1}));
    order.AddPosition(Steel, 6, 20);
    ASSERT_TRUE(order.GetDocObject().ApplyChanges());
    const QString ordered = order.GetDocObject().GetHeaderGUID(), delivered = Deliver(5), corrected = Deliver(4),
                  owed = Invoice(100);

    const std::pair<const char *, std::function<TSave()>> works[]{
        {"realising an order",
         [&] {
             const auto header = SqlWork->OpenClientDataSet({"SELECT * FROM zmng WHERE GUID = ?", ordered});
             const auto positions = SqlWork->OpenClientDataSet(
                 {"SELECT P.*, R.DoRealizacji, R.MogeZrealizowac FROM zmpo P JOIN v_zmpo_realizacja R ON R.GUID = "
                  "P.GUID WHERE P.idnNG = ?",
                  ordered});
             TOrderSource source(*header, *positions);
             TNgTransact start = source.Start();
             start.Kind = dkWZ;
             const auto document = std::make_shared<TDSprzedaz>();
             EXPECT_TRUE(document->NewDocument(start, &source));
             return Save(document);
         }},
        {"invoicing a delivery",
         [&] {
             TInvoiceSource source({delivered});
             const auto document = std::make_shared<TDSprzedaz>();
             EXPECT_TRUE(document->NewDocument(source.Start(), &source));
             return Save(document);
         }},
        {"taking it back",
         [&] {
             TCorrectionSource source(corrected);
             const auto document = std::make_shared<TDSprzedaz>();
             EXPECT_TRUE(document->NewDocument(source.Start(), &source));
             document->GetDocObject().Changes()->Set("ilosc", 3);
             document->GetDocObject().Changes()->PostIfEditing();
             return Save(document);
         }},
        {"being paid",
         [&] {
             const std::shared_ptr<TINgPoCOMKasaBank> payment = DKasaBank->BeginPayment({owed}, dgCash);
             return [payment] { return payment->ApplyChanges(); };
         }},
    };
    for (const auto &[work, begin] : works) {
        SCOPED_TRACE(work);
        const TSave first = begin(), second = begin();
        EXPECT_TRUE(first());
        try {
            EXPECT_FALSE(second()) << "done twice";
        } catch (const EError &error) {
            EXPECT_TRUE(error.Message().contains("w tym czasie")) << error.what();
        }
        ExpectBooksInOrder();
    }
}

} // namespace
