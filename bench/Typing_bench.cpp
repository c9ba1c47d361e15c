#include "TBench.h"
#include "TStart.h"

#include "documents/buffer/D_OpngE.h"
#include "documents/sales/D_Sprzedaz.h"

namespace {

/// A clerk writes an invoice for a customer with a matrix, discount classes and offers. The goods are in stock.
template <class TDocument>
struct TTypist
{
    TTypist()
    {
        const QVariantList stock =
            SqlWork->GetRowValues("SELECT idntowr, magazyn FROM TowrPo JOIN TowrNg T ON T.GUID = idntowr "
                                  "WHERE T.symbol = 'SRU-0001' AND magazyn <> 0 ORDER BY ilosc DESC LIMIT 1");
        Goods = stock[0].toString();
        Document.NewDocument({.Kind = dkFaktura,
                              .KontrGUID = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'HALMET'"),
                              .SourceWarehouse = stock[1].toInt()});
        if constexpr (std::is_same_v<TDocument, TDSprzedaz>)
            Document.GetDocObject().Interactive = true;
        Type(1); // what is read once a day
    }
    ~TTypist()
    {
        if constexpr (std::is_same_v<TDocument, TDOpngE>)
            Document.Close();
    }
    void Type(int positions)
    {
        while (positions-- > 0)
            Document.AddPosition(Goods, 2);
    }

    const TStart Program;
    TDocument Document;
    QString Goods;
};

template <class TDocument>
double TripsOfOne()
{
    TTypist<TDocument> clerk;
    const int before = RoundTrips();
    clerk.Type(1);
    return RoundTrips() - before - 1;
}

template <class TDocument>
double TenAfter(int positions)
{
    TTypist<TDocument> clerk;
    clerk.Type(positions);
    return Milliseconds([&] { clerk.Type(10); }) / 10;
}

const TBench Trips("typing a position, round trips to the server", 1, TripsOfOne<TDSprzedaz>, [] { return 6; });
const TBench Late(
    "typing the 500th position against the first, ms", 1.5, [] { return TenAfter<TDSprzedaz>(495); },
    [] { return TenAfter<TDSprzedaz>(0); });
const TBench BufferTrips("typing a position into the server's buffer, round trips", 1, TripsOfOne<TDOpngE>,
                         [] { return 6; });
const TBench LateInBuffer(
    "typing the 500th position into the server's buffer against the first, ms", 1.5,
    [] { return TenAfter<TDOpngE>(495); }, [] { return TenAfter<TDOpngE>(0); });

} // namespace
