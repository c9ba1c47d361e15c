#include "TBench.h"
#include "TStart.h"

#include "documents/sales/D_Sprzedaz.h"

namespace {

/// A clerk writes an invoice for a customer with a matrix, discount classes and offers. The goods are in stock.
struct TTypist
{
    TTypist()
    {
        const QVariantList stock =
            SqlWork->GetRowValues("SELECT idntowr, magazyn FROM TowrPo JOIN TowrNg T ON T.GUID = idntowr "
                                  "WHERE T.symbol = 'SRU-0001' AND magazyn <> 0 ORDER BY ilosc DESC LIMIT 1");
        Goods = stock[0].toString();
        Sale.NewDocument({.Kind = dkFaktura,
                          .KontrGUID = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'HALMET'"),
                          .SourceWarehouse = stock[1].toInt()});
        Sale.GetDocObject().Interactive = true;
        Type(1); // what is read once a day
    }
    void Type(int positions)
    {
        while (positions-- > 0)
            Sale.AddPosition(Goods, 2);
    }

    const TStart Program;
    TDSprzedaz Sale;
    QString Goods;
};

double TripsOfOne()
{
    TTypist clerk;
    const int before = RoundTrips();
    clerk.Type(1);
    return RoundTrips() - before - 1;
}

double TenAfter(int positions)
{
    TTypist clerk;
    clerk.Type(positions);
    return Milliseconds([&] { clerk.Type(10); }) / 10;
}

const TBench Trips("typing a position, round trips to the server", 1, TripsOfOne, [] { return 6; });
const TBench Late(
    "typing the 500th position against the first, ms", 1.5, [] { return TenAfter(495); }, [] { return TenAfter(0); });

} // namespace
