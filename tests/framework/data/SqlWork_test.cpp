#include <QVariantList>

#include "framework/data/SqlWork.h"

#include "framework/data/ConnectionFile.h"
#include "framework/data/JSql.h"
#include "framework/data/ProgramSchema.h"
#include "framework/data/SqlErrorLog.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSetProvider.h"
#include "platform/data/TSQLDataSet.h"
#include "support/TTestServer.h"
#include "support/TTestUser.h"

namespace {

class SqlWork : public testing::Test
{
protected:
    void SetUp() override
    {
        TConnectionParams params = TTestServer::Instance().AdministratorParams();
        Connection.SetParams(params);
        Connection.Open();
        Connection.Execute("CREATE DATABASE IF NOT EXISTS test_work");
        Connection.Close();
        params.Database = "test_work";
        Connection.SetParams(params);
        Work.SetConnection(&Connection);
        Connection.MarkSave = nullptr; // this database has no routines
        Connection.Open();
        Connection.Execute("CREATE OR REPLACE TABLE dok (GUID CHAR(38) PRIMARY KEY, zajety INT NOT NULL DEFAULT 0, "
                           "netto DECIMAL(18,4))");
        Connection.Execute("INSERT INTO dok (GUID, netto) VALUES ('{1}', 12.5), ('{2}', NULL)");
    }

    TSQLConnection Connection;
    TSqlWork Work;
};

TEST_F(SqlWork, ReadsSingleValues)
{
    EXPECT_EQ(Work.GetIntegerValue("SELECT COUNT(*) FROM dok"), 2);
    EXPECT_EQ(Work.GetIntegerValue("SELECT 1 FROM dok WHERE GUID = 'x'", 7), 7);
    EXPECT_EQ(Work.GetFloatValue("SELECT netto FROM dok WHERE GUID = '{1}'"), TDecimal::FromUnits(125, 1));
    EXPECT_EQ(Work.GetFloatValue("SELECT netto FROM dok WHERE GUID = '{2}'", 3), 3);
    EXPECT_EQ(Work.GetIntegerValue("SELECT '12'"), 12) << "user variables hold numbers as texts";
    EXPECT_EQ(Work.GetIntegerValue("SELECT ''", 5), 5);
    EXPECT_THROW(Work.GetIntegerValue("SELECT 'dwa'"), EDatabaseError);
    EXPECT_THROW(Work.GetIntegerValue("SELECT 1 FROM nie_ma", 5), ESqlError);
    EXPECT_EQ(Work.GetStringValue("SELECT netto FROM dok WHERE GUID = '{1}'"), "12.5000");
    EXPECT_EQ(Work.GetDateTimeValue("SELECT '2026-12-26 10:00'"), QDateTime(QDate(2026, 12, 26), QTime(10, 0)));
    EXPECT_EQ(Work.GetRowValues("SELECT 1, 'a'"), (QVariantList{1, "a"}));
}

TEST_F(SqlWork, ALockBelongsToWhoTookItFirst)
{
    EXPECT_FALSE(Work.RecordExists("dok", "GUID", "zajety", "{1}"));
    EXPECT_TRUE(Work.TryLockRecord("dok", "GUID", "zajety", "{1}"));
    EXPECT_FALSE(Work.TryLockRecord("dok", "GUID", "zajety", "{1}"));
    EXPECT_FALSE(Work.TryLockRecord("dok", "GUID", "zajety", "nie ma"));
    EXPECT_TRUE(Work.RecordExists("dok", "GUID", "zajety", "{1}"));
    EXPECT_EQ(Work.ReleaseStaleLocks("dok", 60, "zajety"), 0);
    Work.ExecSQL("UPDATE dok SET zajety = UNIX_TIMESTAMP() - 90000 WHERE GUID = '{1}'"); // since yesterday
    EXPECT_EQ(Work.ReleaseStaleLocks("dok", 3600, "zajety"), 1);
    EXPECT_TRUE(Work.TryLockRecord("dok", "GUID", "zajety", "{1}"));
    Work.UnlockRecord("dok", "GUID", "zajety", "{1}");
    EXPECT_FALSE(Work.RecordExists("dok", "GUID", "zajety", "{1}"));
}

TEST_F(SqlWork, TheSessionKnowsWhoWorksAlsoAfterAReconnect)
{
    Work.SetSessionVariable("CurrOsobaGUID", "{O'Hara}");
    EXPECT_EQ(Work.GetStringValue("SELECT @session.CurrOsobaGUID"), "{O'Hara}");
    TSQLConnection other;
    other.SetParams(Connection.Params());
    other.Open();
    other.Execute(TSqlText("KILL ?", Connection.ConnectionId()));
    EXPECT_EQ(Work.GetIntegerValue("SELECT COUNT(*) FROM dok"), 2);
    EXPECT_EQ(Work.GetStringValue("SELECT @session.CurrOsobaGUID"), "{O'Hara}");
}

TEST_F(SqlWork, TheUserSaysHowLongToWaitForTheServer)
{
    TDefaultDBScreenApplication screen;
    TTestUser user;
    const auto answers = [&](const char *text, const char *button, bool serverIsBack = false) {
        user.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, text)) << text;
            if (serverIsBack)
                TTestServer::Instance().Start();
            TTestUser::Press(dialog, button);
        });
    };
    TTestServer::Instance().Kill();
    answers("Sprawdź swoje połączenia sieciowe", "OK");
    answers("Połączenie z serwerem uległo zerwaniu!", "Nie");
    answers("Nadal brak dostępu do serwera!", "Nie", true);
    EXPECT_EQ(Work.GetIntegerValue("SELECT 1"), 1);
}

TEST_F(SqlWork, ASaveDuringWhichTheServerDiesIsUndoneAndCanBeRepeated)
{
    TDefaultDBScreenApplication screen;
    TTestUser user;
    const auto list = Work.OpenClientDataSet("SELECT GUID, netto FROM dok ORDER BY GUID");
    for (; !list->Eof(); list->Next()) {
        list->Edit();
        list->FieldByName("netto")->SetValue(7);
        list->Post();
    }
    const auto save = [&](bool serverDies) {
        TSaveScope scope(Connection);
        list->ApplyUpdates();
        if (serverDies)
            TTestServer::Instance().Kill();
        Work.ExecSQL("UPDATE dok SET zajety = 0");
        scope.Commit();
    };
    const TSqlText stored = "SELECT GROUP_CONCAT(IFNULL(netto, '-') ORDER BY GUID) FROM dok";

    EXPECT_THROW(save(true), EConnectionLost);
    EXPECT_EQ(list->ChangeCount(), 2);
    EXPECT_EQ(list->FieldByName("netto")->AsInteger(), 7) << "what was typed stays";
    user.Expect([](QDialog &dialog) {
        TTestServer::Instance().Start();
        TTestUser::Press(dialog, "OK");
    });
    user.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Nie"); });
    EXPECT_EQ(Work.GetStringValue(stored), "12.5000,-");
    save(false);
    EXPECT_EQ(Work.GetStringValue(stored), "7.0000,7.0000");
    EXPECT_EQ(list->ChangeCount(), 0);
}

TEST_F(SqlWork, FailedStatementsAreLoggedWithoutSecrets)
{
    Work.ExecSQL("USE verolan");
    QFile::remove(SqlErrorLog().FileName());
    {
        TSaveScope save(Connection);
        EXPECT_THROW(Work.ExecSQL({"SELEKT ?, ?", TSecret{"xyz"}, "a:b"}), ESqlError);
    }
    EXPECT_EQ(Work.GetStringValue("SELECT tresc FROM _db_errors"), "SELEKT '***', 'a:b'");
    QFile file(SqlErrorLog().FileName());
    ASSERT_TRUE(file.open(QFile::ReadOnly));
    const QString text = QString::fromUtf8(file.readAll());
    EXPECT_TRUE(text.contains("SELEKT '***', 'a:b'\n----")) << text.toStdString();
}

TEST_F(SqlWork, OpensStatementsAndProcedureCallsAsDatasets)
{
    const auto query = Work.OpenQuery({"SELECT GUID FROM dok WHERE GUID > ? ORDER BY GUID", "{1}"});
    EXPECT_EQ(query->RecordCount(), 1);
    EXPECT_THROW(query->Edit(), EDatabaseError);
    Work.ExecSQL("CREATE OR REPLACE PROCEDURE dokumenty(od TEXT) SELECT * FROM dok WHERE GUID >= od ORDER BY GUID");
    const auto rows = Work.OpenClientDataSet({"CALL dokumenty(?)", "{2}"});
    ASSERT_EQ(rows->RecordCount(), 1);
    rows->Edit();
    rows->FieldByName("netto")->SetValue(5);
    rows->Post();
    EXPECT_THROW(rows->ApplyUpdates(), EDatabaseError) << "nobody knows which table a procedure reads";
    rows->Provider()->SetTableName("dok");
    rows->ApplyUpdates();
    rows->RefreshRecord();
    EXPECT_EQ(Work.GetIntegerValue("SELECT netto FROM dok WHERE GUID = '{2}'"), 5);
}

TEST_F(SqlWork, FindsTheDatabasesToChooseFrom)
{
    const TTestServer &server = TTestServer::Instance();
    const auto connections = ReadConnectionFile(server.SettingsFolder() + "/dbxconnections.ini");
    ASSERT_EQ(connections.size(), 1);
    EXPECT_EQ(connections[0].Name, "Firma przykładowa");
    EXPECT_EQ(connections[0].Params.Socket, server.Socket());
    EXPECT_EQ(connections[0].Params.Database, "verolan");
    EXPECT_THROW(ReadConnectionFile("/tmp/nothing-here"), EError);
}

TEST_F(SqlWork, TellsADatabaseThatItCannotWorkWith)
{
    const auto refusal = [&] {
        try {
            CheckSchema(Connection);
        } catch (const EDatabaseError &error) {
            return error.Message();
        }
        return QString();
    };
    EXPECT_TRUE(refusal().contains("nie jest bazą tego programu"));
    Work.ExecSQL("CREATE OR REPLACE TABLE _db_globals (`Key` VARCHAR(50), `Value` TEXT) "
                 "SELECT `Key`, `Value` FROM verolan._db_globals");
    Work.ExecSQL(
        "UPDATE _db_globals SET `Value` = IF(`Key` = 'SCHEMA.Version', '200', 'b') WHERE `Key` LIKE 'SCHEMA.%'");
    const auto refusalOf = [&](const TProgramSchema &built) {
        const QScopedValueRollback program(ProgramSchema, built);
        return refusal();
    };
    EXPECT_TRUE(refusalOf({200, "b"}).contains("nie została wczytana do końca"));
    Work.ExecSQL("CREATE OR REPLACE TABLE zz_whole SELECT 'b' AS digest");
    EXPECT_EQ(refusalOf({200, "b"}), "");
    EXPECT_EQ(refusalOf({100, "b"}), ""); // built before the same files were committed
    EXPECT_TRUE(refusalOf({100, "a"}).contains("jest nowsza"));
    EXPECT_TRUE(refusalOf({300, "c"}).contains("jest starsza"));
    Work.ExecSQL("DROP TABLE _db_globals, zz_whole");
}

TEST_F(SqlWork, PeriodsFollowTheCalendar)
{
    const struct
    {
        TSQLPeriod Period;
        const char *Date, *Text;
    } cases[] = {
        {spWeek, "2027-01-03", "2026 tydz. 53"}, {spWeek, "2027-01-04", "2027 tydz. 01"},
        {spMonth, "2026-10-05", "2026 m-c 10"},  {spQuarter, "2026-12-31", "2026 kwar. 4"},
        {spYear, "2026-12-31", "2026r."},        {spDay, "2026-12-31", "2026-12-31"},
    };
    for (const auto &[period, date, text] : cases)
        EXPECT_EQ(Work.GetStringValue("SELECT " + SQLPeriodText(period, TSqlText::Value(QString(date)))), text);
}

} // namespace
