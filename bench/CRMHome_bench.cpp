#include "TBench.h"
#include "TBenchCompany.h"
#include "TStart.h"

#include "crm/events/C_CommisionRegisters.h"
#include "framework/forms/TParentAppForm.h"
#include "framework/props/IUser.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"

namespace {

/// The company of SqlWork has had so many events, the first of 200,000 ten years ago. All but the newest 2,000 are
/// finished. The user's are the newest 300, and of those every fifth; the others are his colleagues'.
void NeedEvents(int count)
{
    if (SqlWork->GetIntegerValue("SELECT COUNT(*) FROM crm_commisions WHERE nrwewn LIKE 'H%'") >= count)
        return;
    const TSqlText numbers("(SELECT seq AS nr, CONCAT('{', MD5(CONCAT('H', seq)), '}') AS event, "
                           "NOW() - INTERVAL 26 * seq MINUTE AS begins, seq % 4 = 0 OR seq > 2000 AS finished "
                           "FROM seq_1_to_1000000 WHERE seq <= ?) n",
                           count);
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(
        "INSERT INTO crm_commisions (GUID, nrwewn, Rodzaj, Temat, Data, StartTime, EndTime, DeadLine, "
        "Duration, `Status`, Progress) SELECT event, CONCAT('H', nr), IF(nr % 3 = 0, 4, 8), CONCAT('Sprawa "
        "nr ', nr), begins, begins, begins + INTERVAL 2 HOUR, begins - INTERVAL 20 DAY + INTERVAL nr % 100 DAY, 2, "
        "IF(finished, 3, 1), IF(finished, 100, 0) FROM " +
        numbers);
    SqlWork->ExecSQL(
        TSqlText("INSERT INTO crm_usr_links (commisionGUID, osoba, poziom, w_terminarzu) "
                 "SELECT event, IF(nr <= 300 OR nr > 2000 AND nr % 5 = 0, ?, o.GUID), l.seq, l.seq = 2 AND nr % 3 = 0 "
                 "FROM ",
                 User->GetUserGUID()) +
        numbers +
        TSqlText(" JOIN seq_0_to_2 l JOIN osoby o ON o.GUID = (SELECT MIN(GUID) FROM osoby WHERE rodzaj = 1 "
                 "AND GUID <> ?)",
                 User->GetUserGUID()));
    save.Commit();
    SqlWork->ExecSQL("ANALYZE TABLE crm_commisions, crm_usr_links");
}

/// Until they are on the screen.
double OpenHome(const TConnectionParams &company, int events)
{
    const TStart program;
    const TBenchCompany connection(company);
    NeedEvents(events);
    const auto open = [] {
        const std::unique_ptr<TFormMerge> home(AppCenter->Find(siCRMHome)->NewWindow());
        TParentAppForm::Instance()->MergeChild(home.get());
        QCoreApplication::processEvents();
        TShlTasks tasks;
        tasks.SetOpenParam(TCommisionView{.StatusView = svOpen, .Role = TCommisionView::Performer}.OpenParam(), false);
        tasks.Reopen();
    };
    open(); // the first time has its icons to load
    return Milliseconds(open);
}

double HomeTrips()
{
    const TStart program;
    return TripsOfStartPage();
}

const TBench Home(
    "home page and open tasks of one person with 200,000 events against 2,000, ms", 1.5,
    [] { return OpenHome(BenchParams(), 200'000); }, [] { return OpenHome(SmallBenchParams(), 2'000); });
const TBench Trips("home page, round trips to the server", 1, HomeTrips, [] { return 15; });

} // namespace
