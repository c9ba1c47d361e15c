#include "TBench.h"
#include "framework/data/SqlWork.h"
#include "platform/data/TSQLDataSet.h"
#include "production/execution/C_KRz.h"

namespace {

/// A foreman in one of the two companies, whose shop has settled so many cards before, ten times each.
class TForeman
{
public:
    TForeman(const TConnectionParams &company, int cards)
    {
        FConnection.SetParams(company);
        FConnection.Open();
        SqlWork->SetConnection(&FConnection);
        SqlWork->ExecSQL("SET @session.CurrOsobaGUID = (SELECT GUID FROM osoby WHERE idnuser = 'mistrz')");
        if (SqlWork->GetIntegerValue("SELECT COUNT(*) FROM pr_krng WHERE NrWewn LIKE 'H%'") < cards)
            Fill(cards);
        FPosition = SqlWork->GetStringValue("SELECT IDN FROM pr_krpo WHERE `Status` = 0 ORDER BY IDN LIMIT 1");
        Settle(); // the tables are read, and the routines are known
    }
    ~TForeman() { SqlWork->SetConnection(FFormer); }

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
    static void Fill(int cards)
    {
        const TSqlText numbers = "(SELECT seq AS nr, CONCAT('{', MD5(seq), '}') AS card, CONCAT('{', MD5(-seq), '}') AS "
                                 "position FROM seq_1_to_1000000 WHERE seq <= " +
                                 TSqlText("?", cards) + ") n";
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL("INSERT INTO pr_krng (GUID, NrWewn, PodZlecGUID, AreaGUID, DataWyst, `Status`, TypKarty, divGUID) "
                         "SELECT card, CONCAT('H', nr), CONCAT('{', MD5(nr DIV 20), '}'), "
                         "'{40000000-0000-4000-8000-000000000011}', NOW() - INTERVAL nr MINUTE, 2, 'D', 'W-1' FROM " +
                         numbers);
        SqlWork->ExecSQL("INSERT INTO pr_krpo (GUID, krngGUID, PodzlecGUID, TobGUID, AreaGUID, `Status`, Seria, SeriaDone, "
                         "TimeCaps, TimeDone, Progress) SELECT position, card, CONCAT('{', MD5(nr DIV 20), '}'), position, "
                         "'{40000000-0000-4000-8000-000000000011}', 2, 10, 10, 5, 5, 1 FROM " +
                         numbers);
        SqlWork->ExecSQL("INSERT INTO pr_krpo_r (krngGUID, krpoGUID, logtype, DateDone, Seria, SeriaDone, TimeDone) "
                         "SELECT card, position, 'ROZLICZENIE', NOW() - INTERVAL nr MINUTE, 10, 1, 0.5 FROM " +
                         numbers + " JOIN seq_1_to_10");
        save.Commit();
        SqlWork->ExecSQL("ANALYZE TABLE pr_krng, pr_krpo, pr_krpo_r");
    }

    TSQLConnection *const FFormer = SqlWork->GetConnection();
    TSQLConnection FConnection;
    QString FPosition;
};

const TBench Booking(
    "booking a scanned position among 1,000,000 bookings against 10,000, ms", 1.5,
    [] { return TForeman(BenchParams(), 100000).Settle(); }, [] { return TForeman(SmallBenchParams(), 1000).Settle(); });

} // namespace
