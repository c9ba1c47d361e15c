#include "TBench.h"
#include "TBenchCompany.h"
#include "TShopHistory.h"
#include "TStart.h"

#include "framework/lists/TFDBChild.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"

namespace {

/// Foreman's and supervision desk, each until it is on the screen, in a company with so many cards behind it.
double OpenDesks(const TConnectionParams &company, int cards)
{
    const TStart program;
    const TBenchCompany connection(company);
    SqlWork->ExecSQL("SET @session.CurrOsobaGUID = (SELECT GUID FROM osoby WHERE idnuser = 'mistrz')");
    NeedShopHistory(cards);
    const auto open = [] {
        for (const int desk : {siMistrzowka, siNadzorProd}) {
            const std::unique_ptr<QWidget> window(AppCenter->Find(desk)->NewWindow());
            window->show();
            QCoreApplication::processEvents();
        }
    };
    open(); // the first time has its icons to load
    return Milliseconds(open);
}

const TBench Desks(
    "opening both desks with 1,000,000 bookings behind them against 10,000, ms", 1.5,
    [] { return OpenDesks(BenchParams(), 100000); }, [] { return OpenDesks(SmallBenchParams(), 1000); });

} // namespace
