#include "TBench.h"
#include "TBenchCompany.h"
#include "TShopHistory.h"
#include "production/execution/C_KRz.h"

namespace {

/// A foreman in one of the two companies, whose shop has settled so many cards before, ten times each.
class TForeman
{
public:
    TForeman(const TConnectionParams &company, int cards) : FConnection(company)
    {
        SqlWork->ExecSQL("SET @session.CurrOsobaGUID = (SELECT GUID FROM osoby WHERE idnuser = 'mistrz')");
        NeedShopHistory(cards);
        FPosition = SqlWork->GetStringValue("SELECT IDN FROM pr_krpo WHERE `Status` = 0 ORDER BY IDN LIMIT 1");
        Settle(); // the tables are read, and the routines are known
    }

    /// Scans a position, and books a piece that is taken back afterwards.
    double Settle()
    {
        TSaveScope unsaved(FConnection);
        return Milliseconds([&] {
            TShellKRzRozlicz rows;
            rows.Prepare(FPosition, ksSettle, klPositions);
            rows.EditIfNeeded();
            rows["New_SeriaDone"]->SetValue(1);
            if (!rows.ApplyChanges())
                throw EError("The piece was not booked.");
        });
    }

private:
    TBenchCompany FConnection;
    QString FPosition;
};

const TBench Booking(
    "booking a scanned position among 1,000,000 bookings against 10,000, ms", 1.5,
    [] { return TForeman(BenchParams(), 100000).Settle(); },
    [] { return TForeman(SmallBenchParams(), 1000).Settle(); });

} // namespace
