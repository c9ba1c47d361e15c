#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "production/brigades/C_RDB.h"
#include "production/brigades/C_WorkTimeStatements.h"
#include "production/brigades/E_AgregatorWizard.h"
#include "production/brigades/E_RDB.h"
#include "production/technology/FR_WizardRows.h"
#include "shell/places/SysIds.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"
#include "support/TTestMasterdata.h"
#include "support/TTestTable.h"

namespace {

class TBrigadeReports : public TTestMasterdata
{
protected:
    explicit TBrigadeReports(const QString &login = "mistrz") : TTestMasterdata(login) {}
    void TearDown() override { ExpectBooksInOrder(); }

    static QString BeginReport(TShellEAkordDRPNg &report, const QDate &day)
    {
        report.Start = {.DivisionGUID = "W-2",
                        .BrigadeGUID = "{41000000-0000-4000-8000-000000000002}",
                        .Account = "O-002",
                        .Kind = 2,
                        .Day = day};
        EXPECT_TRUE(report.OpenForKeyWithDetails({}, omNew));
        return report.KeyValueAsString();
    }
    static void AddWorker(TShellEAkordDRPNg &report, const char *login, const char *hours)
    {
        report.Workers.Append();
        report.Workers["GUID_pracownika"]->SetValue(
            SqlWork->GetValue({"SELECT GUID FROM osoby WHERE idnuser = ? AND rodzaj = 1", login}));
        report.Workers["godz"]->SetText(hours);
        report.Workers.Post();
    }
    /// On the server alone, where a month's steps are checked.
    static void ActAs(const char *login)
    {
        SqlWork->ExecSQL(
            {"SET @session.CurrOsobaGUID = (SELECT GUID FROM osoby WHERE idnuser = ? AND rodzaj = 1)", login});
    }
    static void Step(int operation, const QDate &month, const QString &rate = {})
    {
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"CALL pr_agregator_tools('SET_STATUS', ?, ?, ?, '', '1', ?, '', '')", operation, month.year(),
                          month.month(), rate});
        save.Commit();
    }

    /// Number and minutes of the only worker, who has 450 of them, after that was done in the column of the numbers.
    static QString WorkerAfter(const std::function<void(TEData &card)> &work)
    {
        TShellEAkordDRPNg report;
        const QString key = BeginReport(report, QDate::currentDate());
        AddWorker(report, "lsliwa", "7,5");
        EXPECT_TRUE(report.ApplyChanges());
        TTestCard::With([&] { TPlaces::Place(siAkordDRP)->ModifyItem(key, omEdit); },
                        [&](TEData &card) {
                            card.findChild<TGridList *>()->setFocus();
                            card.findChild<TGridList *>()->FocusFieldColumn("nr_ewid");
                            work(card);
                            TTestCard::Save(card);
                        });
        return SqlWork->GetStringValue(
            {"SELECT CONCAT_WS(' ', NrEwidencyjny, godz) FROM akord_drp_po JOIN Pracownicy P "
             "ON P.GUID = GUID_pracownika WHERE GUID_ng = ?",
             key});
    }
};

TEST_F(TBrigadeReports, HoursAreKeptInMinutesAndWhoeverWasNotChosenDoesNotCount)
{
    TShellEAkordDRPNg report;
    const QString key = BeginReport(report, QDate::currentDate());
    EXPECT_EQ(report["podzlecGUID"]->AsString(), "{60000000-0000-4000-8000-000000000092}");
    AddWorker(report, "lsliwa", "1,5");
    EXPECT_TRUE(report.Workers["nazwisko_imiona"]->AsString().startsWith("Śliwa"));
    EXPECT_EQ(report.Workers["godz"]->Value().toInt(), 90);
    EXPECT_EQ(report.Workers["godz"]->Text(), "1,5");
    EXPECT_THROW(report.Workers["godz"]->SetText("osiem"), EDatabaseError);
    report.Workers.CancelIfEditing();
    report.Workers.Append();
    report.Workers["godz"]->SetText("1:30");
    EXPECT_EQ(report.Workers["godz"]->Value().toInt(), 90);
    EXPECT_THROW(report.Workers.Post(), EDatabaseError); // whose hours?
    report.Workers["godz"]->SetText("0");
    report.Workers.Post();
    ASSERT_TRUE(report.ApplyChanges());

    TShellAkordDRP list;
    list.Reopen();
    ASSERT_TRUE(list.LocateKey(key));
    EXPECT_EQ(list["PZ"]->AsDecimal(), TDecimal::FromUnits(15, 1));
    EXPECT_EQ(list["PP"]->AsDecimal(), 0);
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM akord_drp_po WHERE GUID_ng = ?", key}), 1);

    AddWorker(report, "admin", "2");
    ASSERT_TRUE(report.ApplyChanges());
    ASSERT_TRUE(list.LocateKey(key));
    QStringList names;
    for (; list["GUID"]->AsString() == key && !list.GetDataSet()->Eof(); list.GetDataSet()->Next())
        names += list["Nazwisko"]->AsString();
    EXPECT_EQ(names, QStringList({"Śliwa", "Nowak"}));
    const int count = list.GetDataSet()->RecordCount();
    ASSERT_TRUE(list.LocateKey(key));
    list.GetDataSet()->Next();
    list.RefreshRowsByKeys({list.KeyValue()}); // as who comes back to the list and sees this row alone
    EXPECT_EQ(list.GetDataSet()->RecordCount(), count);
}

TEST_F(TBrigadeReports, TheListBeginsWithTheLastDaysUnlessSomebodyHasSetAPeriod)
{
    const auto oldest = [](TShellAkordDRP &list) {
        list.Reopen();
        list.GetDataSet()->Last();
        return list["data_wykonania"]->AsDate();
    };
    TShellEAkordDRPNg report;
    BeginReport(report, QDate::currentDate().addDays(2));
    AddWorker(report, "lsliwa", "8");
    ASSERT_TRUE(report.ApplyChanges());
    TShellAkordDRP list;
    const QDate begin = QDate::currentDate().addDays(-OPNGInfo.ViewLastDni());
    EXPECT_GE(oldest(list), begin);
    list.GetDataSet()->First();
    EXPECT_EQ(list["data_wykonania"]->AsDate(), QDate::currentDate().addDays(2)); // made ahead
    TFilterItem &day = *list.GetFilters()->Filters.FindByName("data_wykonania");
    Person.Expect([](QDialog &preview) { TTestUser::Key(preview, Qt::Key_Escape); });
    EXPECT_TRUE(PrintWorkTimeStatement(14, list, pkPreview));
    EXPECT_TRUE(day.Active) << "as the list shows them";
    day.Active = false;
    EXPECT_LT(oldest(list), begin);

    TShellAkordDRP another;
    TFilterItem &month = *another.GetFilters()->Filters.FindByName("MONTH(A.data_wykonania)");
    month.Active = true;
    month.ValueDown = begin.addDays(-5).month();
    EXPECT_LT(oldest(another), begin);
}

TEST_F(TBrigadeReports, HoursThatCannotBeAreRefused)
{
    TShellEAkordDRPNg report;
    const QString key = BeginReport(report, QDate::currentDate());
    AddWorker(report, "lsliwa", "16");
    for (const char *const hours : {"-1", "24,5"})
        EXPECT_THROW(report.Workers["godz"]->SetText(hours), EDatabaseError);
    report.Workers.CancelIfEditing();

    // General accounts are for other kinds of work than those of the jobs.
    report.EditIfNeeded();
    report["rodzaj"]->SetValue(0);
    EXPECT_THROW(report.ApplyChanges(), EError);
    report.EditIfNeeded();
    report["rodzaj"]->SetValue(2);
    ASSERT_TRUE(report.ApplyChanges());

    // A day has 24 hours, whoever reports them.
    TShellEAkordDRPNg another;
    BeginReport(another, QDate::currentDate());
    AddWorker(another, "lsliwa", "8,5");
    EXPECT_THROW(another.ApplyChanges(), EError);
    another.Workers.EditIfNeeded();
    another.Workers["godz"]->SetText("6");
    another.Workers.Post();
    EXPECT_TRUE(another.ApplyChanges());

    // A report that has lost its workers can go; others stay.
    EXPECT_EQ(SqlWork->GetIntegerValue({"CALL pr_drp_Delete_Empty(?)", key}), 0);
    ASSERT_TRUE(report.OpenForKeyWithDetails(key, omEdit));
    EXPECT_TRUE(report.Workers.Permissions.testFlag(spDelete));
    report.Workers.GetDataSet()->Delete();
    ASSERT_TRUE(report.ApplyChanges());
    EXPECT_EQ(SqlWork->GetIntegerValue({"CALL pr_drp_Delete_Empty(?)", key}), 1);
}

TEST_F(TBrigadeReports, HoursStayWithTheRowWhoseNumberIsCorrected)
{
    const QString worker = WorkerAfter([](TEData &card) {
        TTestUser::Type(card, "0017");
        TTestUser::Key(card, Qt::Key_Return);
        TTestUser::Key(card, Qt::Key_Backspace, Qt::AltModifier); // and he stands there again
        TTestUser::Type(card, "0018");
        TTestUser::Key(card, Qt::Key_Return);
    });
    EXPECT_EQ(worker, "0018 450");
}

/// Who looks at his paper types the hours behind a number that nobody has.
TEST_F(TBrigadeReports, HoursBehindARefusedNumberMeanNoOtherWorker)
{
    const QString worker = WorkerAfter([](TEData &card) {
        for (const char *const typed : {"0940", "4", "0018"}) {
            TTestUser::Type(card, typed);
            TTestUser::Key(card, Qt::Key_Return);
        }
    });
    EXPECT_EQ(worker, "0018 450");
}

TEST_F(TBrigadeReports, TheNumberOfWhoeverHasLeftIsKnown)
{
    const QString worker = WorkerAfter([](TEData &card) {
        TTestUser::Type(card, "0040");
        TTestUser::Key(card, Qt::Key_Return);
        EXPECT_TRUE(TTestUser::Sees(card, "Klon Jerzy (0040) już tu nie pracuje"));
        TTestUser::Type(card, "0018");
        TTestUser::Key(card, Qt::Key_Return);
    });
    EXPECT_EQ(worker, "0018 450");
}

TEST_F(TBrigadeReports, BehindTheLastWorkerStandsTheNextReport)
{
    const auto makeReport = [](int day) {
        TShellEAkordDRPNg report;
        const QString key = BeginReport(report, QDate::currentDate().addDays(day));
        for (const char *const worker : {"lsliwa", "admin"})
            AddWorker(report, worker, "8");
        EXPECT_TRUE(report.ApplyChanges());
        return key;
    };
    const QString older = makeReport(0), newer = makeReport(1);
    TClientDataSetBrowseShell &list = TPlaces::Shell(siAkordDRP);
    list.Reopen();
    const auto type = [&](std::initializer_list<std::pair<const char *, const char *>> workers, Qt::Key begin) {
        ASSERT_TRUE(list.Locate("GUID", newer));
        while (begin && (*list.GetDataSet())["GUID"]->Value() == newer) // from his last one
            list.GetDataSet()->Next();
        if (begin)
            list.GetDataSet()->Prior();
        TTestCard::With([&] { TPlaces::Place(siAkordDRP)->ModifyItem(list.KeyValue(), omEdit); },
                        [&](TEData &card) {
                            EXPECT_SOON(qobject_cast<QTableView *>(card.focusWidget()));
                            if (begin)
                                TTestUser::Key(card, begin, Qt::ControlModifier);
                            for (const auto &worker : workers) {
                                const auto &[number, hours] = worker;
                                if (*number) {
                                    TTestUser::Type(card, number);
                                    TTestUser::Key(card, Qt::Key_Return);
                                }
                                TTestUser::Type(card, hours);
                                TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
                                if (&worker != workers.end() - 1)
                                    TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
                            }
                            card.close();
                        });
    };
    const auto expect = [&](const QString &report, const char *hours) {
        EXPECT_EQ(
            SqlWork->GetStringValue(
                {"SELECT GROUP_CONCAT(godz ORDER BY idn SEPARATOR ' ') FROM akord_drp_po WHERE GUID_ng = ?", report}),
            hours);
    };
    type({{"", "1"}, {"", "2"}, {"", "3"}, {"", "4"}}, Qt::Key(0));
    expect(newer, "60 120");
    expect(older, "180 240");
    type({{"0014", "5"}, {"0014", "6"}}, Qt::Key_N); // one more in each of them
    expect(newer, "60 120 300");
    expect(older, "180 240 360");

    ASSERT_TRUE(list.Locate("GUID", newer));
    TTestCard::With([&] { TPlaces::Place(siAkordDRP)->ModifyItem(list.KeyValue(), omEdit); },
                    [](TEData &card) {
                        EXPECT_SOON(qobject_cast<QTableView *>(card.focusWidget()));
                        card.findChild<TFormView *>()->GoTo("fExt1");
                        for (const Qt::Key way : {Qt::Key_Down, Qt::Key_Up}) {
                            TTestUser::Type(card, way == Qt::Key_Down ? "A" : "C");
                            TTestUser::Key(card, Qt::Key_F9, Qt::ControlModifier);
                            TTestUser::Key(card, way, Qt::ControlModifier);
                            if (way == Qt::Key_Up)
                                break;
                            TTestUser::Type(card, "B");
                            TTestUser::Key(card, Qt::Key_Tab);
                        }
                        TTestUser::Type(card, "D");
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(fExt1, fExt2 ORDER BY data_wykonania DESC) FROM "
                                       "akord_drp_ng WHERE GUID IN (?)",
                                       QVariantList{newer, older}}),
              "AD,BC");
}

TEST_F(TBrigadeReports, AReportBeginsWithItsWizard)
{
    TBrigadeReportStart start{.DivisionGUID = "W-2",
                              .BrigadeGUID = "{41000000-0000-4000-8000-000000000002}",
                              .Account = "O-002",
                              .Kind = 2,
                              .Day = QDate::currentDate()};
    Person.Expect([](QDialog &wizard) {
        for (int page = 0; page < 5; ++page)
            TTestUser::Key(wizard, Qt::Key_Return);
    });
    EXPECT_TRUE(RunBrigadeReportWizard(start));
    EXPECT_EQ(start.Day, QDate::currentDate());

    // A refused day is not today's, however often he presses Enter.
    start.Day = QDate::currentDate().addDays(-9);
    Person.Expect([this](QDialog &wizard) {
        for (int page = 0; page < 6; ++page) {
            if (page > 3)
                ExpectTold(Person, "Data nie zawiera się w przedziale");
            TTestUser::Key(wizard, Qt::Key_Return);
        }
        TTestUser::Type(wizard, QDate::currentDate().addDays(1).toString("dd.MM.yyyy"));
        TTestUser::Key(wizard, Qt::Key_Return);
    });
    EXPECT_TRUE(RunBrigadeReportWizard(start));
    EXPECT_EQ(start.Day, QDate::currentDate().addDays(1));
}

TEST_F(TBrigadeReports, TheListStaysOnTheWorkerWhoseHoursWereMended)
{
    TShellEAkordDRPNg report;
    const QString key = BeginReport(report, QDate::currentDate());
    for (const char *const worker : {"lsliwa", "admin"})
        AddWorker(report, worker, "0,5");
    EXPECT_TRUE(report.ApplyChanges());
    TClientDataSetBrowseShell &list = TPlaces::Shell(siAkordDRP);
    list.Reopen();
    ASSERT_TRUE(list.Locate("GUID", key));
    list.GetDataSet()->Next();
    const QVariant second = list.KeyValue();
    TTestCard::With([] { TPlaces::Place(siAkordDRP)->ModifyItem({}, omEdit); },
                    [](TEData &card) {
                        EXPECT_SOON(qobject_cast<QTableView *>(card.focusWidget()));
                        TTestUser::Type(card, "0,25");
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(list.KeyValue(), second);
    EXPECT_EQ(list["godz"]->AsDecimal(), TDecimal::FromUnits(25, 2));
    list.GetDataSet()->Prior();
    TTestCard::With([] { TPlaces::Place(siAkordDRP)->ModifyItem({}, omEdit); },
                    [](TEData &card) {
                        EXPECT_SOON(qobject_cast<QTableView *>(card.focusWidget()));
                        TTestUser::Type(card, "0,5");
                        TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
                        TTestUser::Type(card, "0,75");
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(list.KeyValue(), second) << "the last one of them";
}

TEST_F(TBrigadeReports, ANumberMeansSomebodyOnlyWhileItIsHisAlone)
{
    const auto isFound = [](const char *number, const char *another) {
        SqlWork->ExecSQL({"UPDATE Pracownicy P JOIN osoby O USING (GUID) SET P.NrEwidencyjny = "
                          "CASE O.Nazwisko WHEN 'Iskra' THEN ? WHEN 'Jabłoński' THEN ? ELSE CONCAT('A', O.idn) END",
                          number, another});
        return TShellWorkers().KeepTyped("2") == 1;
    };
    EXPECT_FALSE(isFound("02", "3")) << "they are hours";
    EXPECT_TRUE(isFound("02", "2"));
    EXPECT_FALSE(isFound("2", "2"));
}

TEST_F(TBrigadeReports, ANameMeansWhoeverAloneHasIt)
{
    for (const auto &[typed, meant] : std::map<const char *, int>{
             {"mazur", 1}, {"Mazur Krzysztof", 1}, {"Adam Mazur", 1}, {"Maz", 1}, {"Kowal", 1}, {"P", 2}, {"0", 0}})
        EXPECT_EQ(TShellWorkers().KeepTyped(typed), meant) << typed;
    SqlWork->ExecSQL("UPDATE osoby SET Nazwisko = 'Kowalik' WHERE Nazwisko = 'Iskra'");
    EXPECT_EQ(TShellWorkers().KeepTyped("Kowal"), 1);
    EXPECT_EQ(TShellWorkers().KeepTyped("Kowa"), 2);
}

TEST_F(TBrigadeReports, WhoeverStandsInAReportTwiceIsAskedAbout)
{
    const auto accounts = SqlWork->OpenQuery(ReportAccounts(0));
    TShellEAkordDRPNg report;
    BeginReport(report, QDate::currentDate().addDays(2));
    report.Interactive = true;
    report["rodzaj"]->SetValue(0);
    report["konto_zlecenia"]->SetValue((*accounts)["nr_zlecenia"]->Value());
    AddWorker(report, "lsliwa", "8");
    AddWorker(report, "lsliwa", "8");
    Person.Expect([](QDialog &question) {
        EXPECT_TRUE(TTestUser::Sees(question, "16 godz. tutaj w 2 wierszach"));
        TTestUser::Press(question, "Nie");
    });
    EXPECT_THROW(report.ApplyChanges(), EAbort);
    report.Workers.GetDataSet()->Delete();

    report.Workers.EditIfNeeded();
    report.Workers["godz"]->SetText("18");
    ExpectTold(Person, "18 godz. tutaj", "Nie");
    EXPECT_THROW(report.ApplyChanges(), EAbort);
    report.Workers.EditIfNeeded();
    report.Workers["godz"]->SetText("8");

    // An order that a colleague has deleted meanwhile gets no hours.
    const QVariant order = report["podzlecGUID"]->Value();
    SqlWork->ExecSQL({"UPDATE zlec SET deleted = 1 WHERE GUID = ?", order});
    EXPECT_THROW(report.ApplyChanges(), EDatabaseError);
    SqlWork->ExecSQL({"UPDATE zlec SET deleted = 0 WHERE GUID = ?", order});
    EXPECT_TRUE(report.ApplyChanges());
}

TEST_F(TBrigadeReports, AnOrderThatAColleagueHasClosedGetsNoHours)
{
    TShellEAkordDRPNg report;
    BeginReport(report, QDate::currentDate());
    AddWorker(report, "lsliwa", "8");
    const QVariant order = report["podzlecGUID"]->Value();
    const auto close = [&](const QVariant &day, int inactive) {
        SqlWork->ExecSQL({"UPDATE zlec SET data_zamkniecia = ?, nieaktywne = ? WHERE GUID = ?", day, inactive, order});
    };
    for (const int inactive : {0, 1}) {
        close(inactive ? QVariant() : QDate::currentDate(), inactive);
        EXPECT_THROW(report.ApplyChanges(), EError);
    }
    close({}, 0);
    EXPECT_TRUE(report.ApplyChanges());
    close(QDate::currentDate(), 0);
    report.Workers.EditIfNeeded();
    report.Workers["godz"]->SetText("7"); // what was reported before may be corrected
    report.Workers.Post();
    EXPECT_TRUE(report.ApplyChanges());
    close({}, 0);
}

TEST_F(TBrigadeReports, ReportsTellOfDaysNearTodayAndOldOnesAreOnlyRead)
{
    const QDateTime now = SqlWork->GetValue("SELECT NOW()").toDateTime();
    EXPECT_NE(CheckReportDay(now.date().addDays(-5)), "");
    EXPECT_EQ(CheckReportDay(now.date().addDays(-4)), "");
    EXPECT_EQ(CheckReportDay(now.date().addDays(5)), "");

    TShellEAkordDRPNg report;
    const QVariant old = SqlWork->GetValue("SELECT GUID FROM akord_drp_ng ORDER BY data_wykonania LIMIT 1");
    SqlWork->ExecSQL({"UPDATE akord_drp_ng SET zamkniety = 0 WHERE GUID = ?", old});
    ASSERT_TRUE(report.OpenForKeyWithDetails(old, omEdit));
    EXPECT_TRUE(report.ReadOnly());
}

/// The month's steps: list, statement and sums tell of the same hours, and nothing changes behind them.
TEST_F(TBrigadeReports, ASettledMonthStaysAsItWasSummedUp)
{
    ActAs("biuro");
    const QDate month = QDate::currentDate();
    const auto summed = [&] {
        return SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', COUNT(*), SUM(godz), SUM(godz_nadl), SUM(koszt)) FROM "
                                        "pr_agregator_godz WHERE rok = ? AND mc = ?",
                                        month.year(), month.month()});
    };
    EXPECT_THROW(Step(3, month), EDatabaseError);
    EXPECT_THROW(Step(1, month, "dużo"), EDatabaseError);
    Step(1, month, "9000.00");
    Step(2, month);
    Step(3, month);
    const QString first = summed();
    Step(3, month);
    EXPECT_EQ(summed(), first);
    const QString ofMonth = // the sample has reports of the days to come, too
        QString("A.data_wykonania LIKE '%1-%'").arg(month.toString("yyyy-MM"));
    TDecimal printed;
    const auto rows = SqlWork->OpenQuery({"CALL fr_pl_CP('ZB', ?)", ofMonth});
    for (; !rows->Eof(); rows->Next())
        printed += rows->FieldByName("razem")->AsDecimal();
    EXPECT_EQ(printed, ToDecimal(SqlWork->GetValue({"SELECT SUM(godz) FROM pr_agregator_godz WHERE rok = ? AND mc = ?",
                                                    month.year(), month.month()}))
                           .value_or(-1));

    // The printed costs are those of the sums, with the month's minimum rate, also when people earn more later.
    SqlWork->ExecSQL("UPDATE osoby SET stawka_h = stawka_h + 100 WHERE rodzaj = 1");
    TDecimal costs;
    const auto costed = SqlWork->OpenQuery({"CALL fr_pl_CP('KZA', ?)", ofMonth});
    for (; !costed->Eof(); costed->Next())
        costs += costed->FieldByName("koszt")->AsDecimal();
    EXPECT_EQ(
        costs.Rounded(2),
        ToDecimal(SqlWork->GetValue({"SELECT ROUND(SUM(koszt), 2) FROM pr_agregator_godz WHERE rok = ? AND mc = ?",
                                     month.year(), month.month()}))
            .value_or(-1));

    // Whoever worked overtime is printed with all his hours.
    const auto hoursOf = [](const char *paper) {
        return SqlWork
            ->OpenQuery({"CALL fr_pl_CP(?, ?)", QString(paper),
                         QString("AP.GUID_pracownika = (SELECT GUID "
                                 "FROM osoby WHERE idnuser = 'lsliwa' AND rodzaj = 1)")})
            ->FieldByName("razem")
            ->AsDecimal();
    };
    EXPECT_EQ(hoursOf("ZB3"), hoursOf("ZB"));

    ActAs("mistrz");
    TShellEAkordDRPNg report;
    BeginReport(report, QDate::currentDate());
    AddWorker(report, "lsliwa", "8");
    EXPECT_THROW(report.ApplyChanges(), EDatabaseError);
    report.CancelChanges();
    EXPECT_THROW(Step(5, month), EDatabaseError);

    // Back to the reports: the foreman may correct them again.
    ActAs("biuro");
    Step(6, month);
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM akord_drp_ng WHERE zamkniety = 1 AND data_wykonania >= ?",
                                        QDate(month.year(), month.month(), 1)}),
              0);
}

/// He reads the hours that he has typed, and not the minutes in which they are kept.
TEST_F(TBrigadeReports, WhoeverIsSecondReadsWhatHasBecomeOfTheHours)
{
    TShellEAkordDRPNg mine, theirs;
    const QString key = BeginReport(mine, QDate::currentDate());
    AddWorker(mine, "lsliwa", "0,5");
    ASSERT_TRUE(mine.ApplyChanges());
    ASSERT_TRUE(theirs.OpenForKeyWithDetails(key, omEdit));
    for (const auto &[report, hours] : {std::pair(&theirs, "1"), {&mine, "1,5"}}) {
        report->Workers.EditIfNeeded();
        report->Workers["godz"]->SetText(hours);
        report->Workers.Post();
    }
    ASSERT_TRUE(theirs.ApplyChanges());
    try {
        mine.ApplyChanges();
        ADD_FAILURE() << "overwritten";
    } catch (const EError &error) {
        EXPECT_TRUE(error.Message().contains("było \"30 min.\", jest \"1 godz.\"")) << qPrintable(error.Message());
    }
}

class TMonth : public TBrigadeReports
{
protected:
    TMonth() : TBrigadeReports("biuro") {}
};

TEST_F(TMonth, ItsNextStepIsProposedAndAHeadingIsNone)
{
    const QDate month = QDate::currentDate();
    Step(1, month, "9000.00");
    const auto status = [&] {
        return SqlWork->GetIntegerValue(
            {"SELECT `status` FROM pr_agregator WHERE rok = ? AND mc = ?", month.year(), month.month()});
    };
    Person.Expect([&](QDialog &wizard) {
        const auto listShown = [&]() -> TFRWizardRows & {
            const auto lists = wizard.findChildren<TFRGridView *>();
            return dynamic_cast<TFRWizardRows &>(**std::ranges::find_if(lists, &QWidget::isVisible));
        };
        EXPECT_TRUE(listShown().Rows.LocateKey(month.year() * 100 + month.month()));
        TTestUser::Press(wizard, "Następny >");
        EXPECT_EQ(listShown().Key(), "2");
        listShown().GL()->setFocus();
        TTestUser::Key(wizard, Qt::Key_Home, Qt::ControlModifier);
        ExpectTold(Person, "Zaznaczono nagłówek grupy");
        TTestUser::Press(wizard, "Następny >");
        EXPECT_EQ(status(), 1);
        wizard.close();
    });
    EXPECT_FALSE(ExecuteAggregatorWizard(amChangeState));
}

} // namespace
