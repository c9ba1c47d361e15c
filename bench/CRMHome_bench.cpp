#include "TBench.h"
#include "TStart.h"

#include "crm/events/C_CommisionRegisters.h"
#include "framework/forms/TParentAppForm.h"
#include "framework/props/IUser.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"

namespace {

/// The company of SqlWork has so many events, of which 300 are the user's, and the others his colleagues'.
void NeedEvents(int count)
{
    if (SqlWork->GetIntegerValue("SELECT COUNT(*) FROM crm_commisions WHERE nrwewn LIKE 'B%'") >= count)
        return;
    constexpr int own = 300;
    const TSqlText numbers("(SELECT seq AS nr, CONCAT('{', MD5(CONCAT('B', seq)), '}') AS event FROM seq_1_to_1000000 "
                           "WHERE seq <= ?) n",
                           count);
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(
        "INSERT INTO crm_commisions (GUID, nrwewn, Rodzaj, Temat, Data, StartTime, EndTime, DeadLine, "
        "Duration, `Status`, Progress) SELECT event, CONCAT('B', nr), IF(nr % 3 = 0, 4, 8), CONCAT('Sprawa "
        "nr ', nr), NOW(), NOW() - INTERVAL nr % 1000 HOUR, NOW() + INTERVAL 2 HOUR - INTERVAL nr % 1000 "
        "HOUR, NOW() - INTERVAL 20 DAY + INTERVAL nr % 100 DAY, 2, IF(nr % 4 = 0, 3, 1), IF(nr % 4 = 0, "
        "100, 0) FROM " +
        numbers);
    SqlWork->ExecSQL(
        TSqlText("INSERT INTO crm_usr_links (commisionGUID, osoba, poziom, w_terminarzu) SELECT event, IF(nr <= ?, ?, "
                 "o.GUID), l.seq, l.seq = 2 AND nr % 3 = 0 FROM ",
                 own, User->GetUserGUID()) +
        numbers +
        TSqlText(" JOIN seq_0_to_2 l JOIN osoby o ON o.GUID = (SELECT MIN(GUID) FROM osoby WHERE rodzaj = 1 AND GUID "
                 "<> ?)",
                 User->GetUserGUID()));
    save.Commit();
    SqlWork->ExecSQL("ANALYZE TABLE crm_commisions, crm_usr_links");
}

/// Until they are on the screen.
double OpenHome(const TConnectionParams &company, int events)
{
    const TStart program;
    TSQLConnection connection;
    connection.SetParams(company);
    connection.Open();
    TSQLConnection *const former = SqlWork->GetConnection();
    SqlWork->SetConnection(&connection);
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
    const double time = Milliseconds(open);
    SqlWork->SetConnection(former);
    return time;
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
