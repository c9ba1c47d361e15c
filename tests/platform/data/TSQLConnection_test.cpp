#include <QSignalSpy>
#include <QVariantList>

#include "platform/data/LockWait.h"
#include "platform/data/TConnectionRest.h"
#include "platform/data/TDecimal.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlResult.h"

#include "support/TTestServer.h"
#include "support/Waits.h"

namespace {

/// One server for all, one connection and an empty table of accounts for each test.
class TSQLConnection : public testing::Test
{
protected:
    void SetUp() override
    {
        TConnectionParams params = Server.AdministratorParams();
        ::TSQLConnection creator;
        creator.SetParams(params);
        creator.Open();
        creator.Execute("CREATE DATABASE IF NOT EXISTS test_connection");
        params.Database = "test_connection";
        Connection.SetParams(params);
        Connection.Open();
        Connection.Execute("DROP TABLE IF EXISTS konta");
        Connection.Execute(
            "CREATE TABLE konta (idn INT AUTO_INCREMENT PRIMARY KEY, nazwa VARCHAR(20) NOT NULL DEFAULT '', "
            "saldo DECIMAL(18,4) NOT NULL DEFAULT 0) ENGINE=InnoDB");
        Connection.Execute("INSERT INTO konta (nazwa, saldo) VALUES ('kasa', 100), ('bank', 0)");
    }

    QVariant One(const TSqlText &sql)
    {
        const auto result = Connection.Select(sql);
        return result->RowCount() ? result->Value(result->Rows()[0], 0) : QVariant();
    }
    QString Balances() { return One("SELECT GROUP_CONCAT(ROUND(saldo) ORDER BY idn) FROM konta").toString(); }

    TTestServer &Server = TTestServer::Instance();
    ::TSQLConnection Connection;
};

/// A user who presses cancel as soon as he is shown the waiting window.
struct TImpatient : IStatementWait
{
    void Begin(const std::function<void()> &cancel) override
    {
        Calls += 'b';
        Cancel = cancel;
    }
    void Step() override
    {
        if (Cancel)
            std::exchange(Cancel, {})();
    }
    void End() override { Calls += 'e'; }
    std::function<void()> Cancel;
    QString Calls;
};

TEST_F(TSQLConnection, ReadsEveryKindOfValueBack)
{
    const auto result = Connection.Select(
        "SELECT CAST(-5 AS SIGNED) ALARGE, CAST(12.5 AS DECIMAL(10,4)) b, 'żółw 🐢' c, NULL d, "
        "CAST('2026-12-26' AS DATE) e, CAST('2026-12-26 14:30:05.25' AS DATETIME(2)) f, SEC_TO_TIME(3600 * 30) g, "
        "CAST(x'00FF' AS BINARY(2)) h, 1.5e0 i, '' j, idn, nazwa, NULL l FROM konta WHERE idn = 1");
    const auto row = result->Rows().at(0);
    const QVariantList expected = {qint64(-5),
                                   QVariant::fromValue(TDecimal::FromUnits(125, 1)),
                                   "żółw 🐢",
                                   QVariant(),
                                   QDate(2026, 12, 26),
                                   QDateTime(QDate(2026, 12, 26), QTime(14, 30, 5, 250)),
                                   "30:00:00",
                                   QByteArray("\0\xff", 2),
                                   1.5,
                                   "",
                                   1,
                                   "kasa",
                                   QVariant()};
    for (int i = 0; i < expected.size(); ++i)
        EXPECT_EQ(result->Value(row, i), expected[i]) << result->Columns()[i].Name.toStdString();
    const auto &key = result->Columns()[10], &name = result->Columns()[11];
    EXPECT_TRUE(key.PrimaryKey && key.AutoIncrement && key.OriginTable == "konta");
    EXPECT_EQ(name.Size, 20);
}

TEST_F(TSQLConnection, TextsComeBackAsTheyWereSent)
{
    for (const QString text : {"'; DROP TABLE konta; --", "50%_\\", "\\'", "\"\r\n\t", "🐢ąę", "/* */ #"}) {
        Connection.Execute({"UPDATE konta SET nazwa = ? WHERE idn = 1", text.left(20)});
        EXPECT_EQ(One({"SELECT nazwa FROM konta WHERE nazwa LIKE ?", ContainsText(text.left(20))}), text.left(20));
    }
}

TEST_F(TSQLConnection, CountsRowsFoundAndReadsCallsToTheirEnd)
{
    EXPECT_EQ(Connection.Execute("UPDATE konta SET saldo = 0"), 2);
    EXPECT_EQ(Connection.Execute("UPDATE konta SET saldo = 0"), 2);
    Connection.Execute("INSERT INTO konta (nazwa) VALUES ('nowe')");
    Connection.Execute(
        "CREATE OR REPLACE PROCEDURE dwa() BEGIN SELECT 1 a; SELECT 2 b; UPDATE konta SET saldo = 1; END");
    EXPECT_EQ(One("CALL dwa()"), 1);
    EXPECT_EQ(Balances(), "1,1,1");
    EXPECT_EQ(Connection.Select("DO 1")->Columns().size(), 0);
    const auto twins = Connection.Select("SELECT 'Jan' AS nazwa, 'śruba' AS Nazwa, 3 AS nazwa");
    EXPECT_EQ(twins->Value(0, "nazwa"), "Jan");
    EXPECT_EQ(twins->Value(0, "Nazwa_2"), "śruba") << "each column has a name of its own";
    EXPECT_EQ(twins->Value(0, "nazwa_3"), 3);
}

TEST_F(TSQLConnection, SaysInPolishWhyTheServerRefused)
{
    const auto refusal = [](::TSQLConnection &connection, const char *sql) {
        try {
            connection.Open();
            connection.Execute(sql);
        } catch (const ESqlError &error) {
            return error.Message();
        }
        return QString();
    };
    TConnectionParams nowhere = Connection.Params(), stranger = Server.Params(), wrongDatabase = nowhere;
    nowhere.Socket = "/tmp/nothing-here";
    stranger.Password = "x";
    wrongDatabase.Database = "nie_ma";
    for (const auto &[params, text] : {std::pair(nowhere, "nie odpowiada"),
                                       {stranger, "odrzucił konto programu"},
                                       {wrongDatabase, "nie ma takiej bazy"}}) {
        ::TSQLConnection connection;
        connection.SetParams(params);
        EXPECT_TRUE(refusal(connection, "").contains(text)) << text;
        EXPECT_FALSE(connection.Connected());
    }

    ::TSQLConnection colleague;
    colleague.SetParams(Connection.Params());
    colleague.Open();
    colleague.Execute("START TRANSACTION");
    colleague.Execute("UPDATE konta SET saldo = 3 WHERE idn = 2");
    Connection.Execute("SET innodb_lock_wait_timeout = 1");
    for (const auto &[sql, text] : {std::pair("INSERT INTO konta (idn) VALUES (1)", "już istnieje"),
                                    {"INSERT INTO konta (nazwa) VALUES ('123456789012345678901')", "za długi"},
                                    {"UPDATE konta SET saldo = 2 WHERE idn = 2", "ktoś inny właśnie je zapisuje"},
                                    {"SIGNAL SQLSTATE '45000' SET MESSAGE_TEXT = 'Brak towaru.'", "Brak towaru."},
                                    {"SELEKT", "odrzucił polecenie"}})
        EXPECT_TRUE(refusal(Connection, sql).contains(text)) << sql;
}

TEST_F(TSQLConnection, LongStatementsCanBeCancelled)
{
    TImpatient user;
    Connection.SetStatementWait(&user);
    One("SELECT SLEEP(0.1)");
    EXPECT_EQ(user.Calls, "");
    try {
        One("SELECT COUNT(*), SLEEP(20) FROM konta");
        ADD_FAILURE();
    } catch (const ESqlError &error) {
        EXPECT_EQ(error.Message(), "Przerwano wykonywanie polecenia.");
    }
    EXPECT_EQ(user.Calls, "be");
    EXPECT_EQ(Balances(), "100,0");
}

TEST_F(TSQLConnection, OneSaveIsOneTransaction)
{
    const auto transfer = [&](bool complete) {
        TSaveScope save(Connection);
        Connection.Execute("UPDATE konta SET saldo = saldo - 10 WHERE nazwa = 'kasa'");
        {
            TSaveScope details(Connection);
            Connection.Execute("UPDATE konta SET saldo = saldo + 10 WHERE nazwa = 'bank'");
            if (complete)
                details.Commit();
        }
        save.Commit();
    };
    EXPECT_THROW(transfer(false), EDatabaseError);
    EXPECT_EQ(Balances(), "100,0");
    transfer(true);
    EXPECT_EQ(Balances(), "90,10");
}

TEST_F(TSQLConnection, WhatWaitsForTheEndOfASaveComesAfterIt)
{
    QString told;
    QObject::connect(&Connection, &::TSQLConnection::StatementFailed,
                     [&] { told += Connection.InTransaction() ? 'x' : 'f'; });
    const auto save = [&](bool good) {
        TSaveScope save(Connection);
        TSaveScope::AfterCommit(Connection, [&] { told += 'c'; });
        TSaveScope::AfterRollback(Connection, [&] { told += 'r'; });
        EXPECT_THROW(Connection.Execute("SELEKT"), ESqlError);
        EXPECT_EQ(told, "");
        if (good)
            save.Commit();
    };
    save(false);
    EXPECT_EQ(std::exchange(told, {}), "rf");
    save(true);
    EXPECT_EQ(std::exchange(told, {}), "cf");
}

TEST_F(TSQLConnection, ASaveThatLostItsTransactionDoesNotGoOn)
{
    TSaveScope save(Connection);
    Connection.Execute("UPDATE konta SET saldo = 5");
    EXPECT_THROW(Connection.Execute("CREATE TABLE IF NOT EXISTS konta (idn INT)"), EDatabaseError);
    EXPECT_THROW(Connection.Execute("UPDATE konta SET saldo = 6"), EDatabaseError);
    EXPECT_THROW(save.Commit(), EDatabaseError);
}

TEST_F(TSQLConnection, AfterALostConnectionOnlyPlainReadsAreRepeated)
{
    Connection.Execute("CREATE OR REPLACE FUNCTION nastepny() RETURNS INT MODIFIES SQL DATA "
                       "BEGIN UPDATE konta SET saldo = saldo + 1; RETURN 1; END");
    int asked = 0;
    Connection.OnConnectionLost = [&] {
        ++asked;
        Connection.Open();
        return true;
    };
    const auto loseConnection = [&] {
        ::TSQLConnection other;
        other.SetParams(Connection.Params());
        other.Open();
        other.Execute(TSqlText("KILL ?", Connection.ConnectionId()));
    };
    loseConnection();
    EXPECT_EQ(Balances(), "100,0");
    for (const char *sql :
         {"UPDATE konta SET saldo = 1", "SELECT @x", "SELECT nastepny()", "SELECT LAST_INSERT_ID()"}) {
        loseConnection();
        EXPECT_THROW(Connection.Select(sql), EConnectionLost) << sql;
    }
    EXPECT_EQ(asked, 5);
    EXPECT_EQ(Balances(), "100,0");

    const auto save = [&] {
        TSaveScope save(Connection);
        Connection.Execute("UPDATE konta SET saldo = 7");
        loseConnection();
        EXPECT_THROW(Balances(), EConnectionLost);
        EXPECT_EQ(asked, 5) << "nobody is asked during a save";
        save.Commit();
    };
    EXPECT_THROW(save(), EDatabaseError);
    EXPECT_EQ(Balances(), "100,0");
    EXPECT_EQ(asked, 6);
}

TEST_F(TSQLConnection, WhatTheServerEndedWhileNobodyWorkedCostsNothing)
{
    Connection.OnConnectionLost = [&] {
        Connection.Open();
        return true;
    };
    const auto save = [&] {
        TSaveScope save(Connection);
        Connection.Execute("UPDATE konta SET saldo = saldo + 1");
        save.Commit();
    };
    for (const bool scope : {true, false}) {
        QSignalSpy rest(&TConnectionRest::Of(Connection), &TConnectionRest::Begins);
        Connection.Execute("DO 1");
        ASSERT_TRUE(rest.wait());
        ::TSQLConnection other;
        other.SetParams(Connection.Params());
        other.Open();
        other.Execute(TSqlText("KILL ?", Connection.ConnectionId()));
        while (other.Select({"SELECT 1 FROM information_schema.PROCESSLIST WHERE ID = ?", Connection.ConnectionId()})
                   ->RowCount())
            continue;
        scope ? save() : (void)Connection.Execute("UPDATE konta SET saldo = saldo + 1");
    }
    EXPECT_EQ(Balances(), "102,2");
}

TEST_F(TSQLConnection, ASaveSaysForWhomItWaitsAndCanBeGivenUp)
{
    Connection.Execute("CREATE OR REPLACE FUNCTION czeka_na(polaczenie BIGINT) RETURNS TEXT READS SQL DATA "
                       "RETURN (SELECT 'Jan' FROM information_schema.INNODB_TRX "
                       "WHERE trx_mysql_thread_id = polaczenie AND trx_state = 'LOCK WAIT')");
    ::TSQLConnection colleague;
    colleague.SetParams(Connection.Params());
    colleague.Open();
    TSaveScope hers(colleague);
    colleague.Execute("UPDATE konta SET saldo = 3 WHERE idn = 2");
    TImpatient user;
    QString told;
    Connection.SetStatementWait(&user);
    TLockWait::Question = [](qint64 connection) { return TSqlText("SELECT test_connection.czeka_na(?)", connection); };
    TLockWait::Tell = [&](const QString &holder) { told += holder; };
    const auto save = [&] {
        TSaveScope mine(Connection);
        Connection.Execute("UPDATE konta SET saldo = 7 WHERE idn = 1");
        Connection.Select("SELECT SLEEP(0.8)");
        EXPECT_EQ(user.Calls, "") << "a save that only takes long shows nothing";
        Connection.Execute("UPDATE konta SET saldo = 7 WHERE idn = 2");
        mine.Commit();
    };
    EXPECT_THROW(save(), ESqlError);
    EXPECT_EQ(user.Calls, "be");
    EXPECT_EQ(told, "Jan");
    TLockWait::Question = nullptr;
    TLockWait::Tell = nullptr;
    hers.Commit();
    EXPECT_EQ(Balances(), "100,3");
}

TEST_F(TSQLConnection, ASelectThatCanWaitKeepsNobodyWaiting)
{
    ::TSQLConnection observer;
    observer.SetParams(Connection.Params());
    observer.Open();
    const auto isAsked = [&] {
        return observer.Select("SELECT 1 FROM information_schema.PROCESSLIST WHERE STATE = 'User sleep'")->RowCount() >
               0;
    };
    {
        TLateSelect late(Connection, "SELECT SLEEP(60)");
        EXPECT_SOON(isAsked());
        EXPECT_EQ(One("SELECT 5"), 5);
        EXPECT_TRUE(isAsked()) << "others don't make it begin anew";
    }
    EXPECT_FALSE(isAsked()) << "nobody wants it any more";

    Connection.Execute("SET @`session.Kto` = 'O\\'Hara \\\\', @ile = 7");
    TLateSelect first(Connection, "SELECT COUNT(*), SLEEP(0.1) FROM konta"),
        second(Connection, "SELECT @`session.Kto` AS kto, @ile AS ile");
    int answers = 0;
    first.OnAnswer = second.OnAnswer = [&] { ++answers; };
    EXPECT_SOON(answers == 2);
    EXPECT_EQ(first.Rows()->RowCount(), 1);
    EXPECT_EQ(second.Rows()->Value(0, "kto"), "O'Hara \\") << "it is asked in the name of the same person";
    EXPECT_EQ(second.Rows()->Value(0, "ile").toInt(), 7);

    TLateSelect wanted(Connection, "SELECT SLEEP(0.3), 7 AS n");
    EXPECT_SOON(isAsked());
    EXPECT_EQ(wanted.Rows()->Value(0, "n"), 7);

    Connection.Execute("CREATE TEMPORARY TABLE moje SELECT 3 AS n");
    TLateSelect own(Connection, "SELECT n FROM moje");
    int told = 0;
    own.OnAnswer = [&] { told = own.Rows()->Value(0, "n").toInt(); };
    EXPECT_SOON(told == 3);

    TLateSelect faulty(Connection, "SELECT nowhere FROM konta");
    WaitForPause(Connection);
    EXPECT_THROW(faulty.Rows(), ESqlError);
    EXPECT_EQ(One("SELECT 5"), 5);
}

TEST_F(TSQLConnection, AServerThatIsGoneIsSaidSo)
{
    Server.Kill();
    EXPECT_THROW(Balances(), EConnectionLost);
    EXPECT_FALSE(Connection.Connected());
    EXPECT_THROW(Balances(), EConnectionLost);
    Server.Start();
    Connection.Open();
    EXPECT_EQ(One("SELECT 1"), 1);
}

} // namespace
