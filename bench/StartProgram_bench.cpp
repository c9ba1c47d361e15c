#include "TBench.h"
#include "TStart.h"

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "masterdata/prices/C_Prices.h"
#include "shell/places/SysIds.h"

namespace {

/// A customer with a matrix, discount classes and offers buys a gate.
double PricingTrips()
{
    const TStart program;
    const TPriceQuestion question{.Date = QDate::currentDate(),
                                  .Goods = SqlWork->GetStringValue("SELECT GUID FROM TowrNg WHERE symbol = 'BRA-0001'"),
                                  .KontrGUID =
                                      SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'HALMET'"),
                                  .PriceClass = 2};
    const int before = RoundTrips();
    PositionPrices(question);
    return RoundTrips() - before - 1;
}

/// The first card of the day, until it is on the screen.
double ContractorCardTrips()
{
    const TStart program;
    const QVariant key = SqlWork->GetValue("SELECT GUID FROM kontrah WHERE deleted = 0 ORDER BY idn LIMIT 1");
    int trips = -RoundTrips() - 1;
    QTimer::singleShot(0, [&] {
        trips += RoundTrips();
        QApplication::activeModalWidget()->close();
    });
    TPlaces::Place(siKontrahent)->ModifyItem(key, omEdit);
    return trips;
}

// Both sides are what people may be asked to bear.
const TBench Window(
    "login to main window, ms", 1, [] { return TStart().Milliseconds; }, [] { return 300; });
const TBench Server(
    "start without its first page, round trips to the server", 1,
    [] {
        const TStart program;
        return program.Trips - TripsOfStartPage();
    },
    [] { return 25; });
const TBench Pricing("pricing one position, round trips to the server", 1, PricingTrips, [] { return 4; });
const TBench Card("opening a contractor's card, round trips to the server", 1, ContractorCardTrips, [] { return 15; });

} // namespace
