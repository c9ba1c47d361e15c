#include <QLocalSocket>
#include <QTcpServer>
#include <QTcpSocket>

#include "integration/outside/C_OutsideDatabase.h"
#include "platform/data/EError.h"
#include "platform/data/TDecimal.h"
#include "platform/data/TSQLConnection.h"
#include "support/TTestOutsideFile.h"
#include "support/TTestServer.h"

namespace {

/// The same on the two kinds of database whose drivers can be had everywhere.
void KeepsWhatItIsGiven(TOutsideDatabase &database)
{
    database.Execute("CREATE TABLE parts (id INTEGER PRIMARY KEY, name VARCHAR(50), size DECIMAL(12,4), shape BLOB)");
    const QByteArray shape = QByteArray::fromHex("01000000ff27");
    const TDecimal size = TDecimal::FromUnits(125, 1);
    EXPECT_EQ(database.Execute("INSERT INTO parts VALUES (?, ?, ?, ?)",
                               {1, "Żeberko O'Hara; \"5\"", QVariant::fromValue(size), shape}),
              1);
    database.Together([&] { database.Execute("INSERT INTO parts VALUES (2, ?, ?, ?)", {QString(), {}, {}}); });
    EXPECT_THROW(database.Together([&] {
        database.Execute("UPDATE parts SET name = 'x'");
        database.Execute("INSERT INTO parts VALUES (?, 'twice', 0, NULL)", {1});
    }),
                 EDatabaseError);

    TOutsideRows rows = database.Query("SELECT name, size, shape FROM parts WHERE id > ? ORDER BY id", {0});
    ASSERT_TRUE(rows.next());
    EXPECT_EQ(rows.value("name").toString(), "Żeberko O'Hara; \"5\"");
    EXPECT_EQ(TDecimal::Parse(rows.value("size").toString()), size);
    EXPECT_EQ(rows.value("shape").toByteArray(), shape);
    ASSERT_TRUE(rows.next());
    EXPECT_TRUE(rows.value("size").isNull());
    EXPECT_TRUE(rows.value("shape").isNull());
    EXPECT_FALSE(rows.next());
    TOutsideRows exact = database.Query("SELECT id FROM parts WHERE name = ?", {"Żeberko O'Hara; \"5\""});
    EXPECT_TRUE(exact.next()) << "nothing is added to a text";
    EXPECT_EQ(database.Execute("UPDATE parts SET size = 1"), 2);
}

TEST(OutsideDatabase, KeepsWhatItIsGivenInAFile)
{
    const TTestOutsideFile file;
    TOutsideDatabase database(file.Source());
    KeepsWhatItIsGiven(database);
}

TEST(OutsideDatabase, KeepsWhatItIsGivenOnAServer)
{
    const TTestServer &server = TTestServer::Instance();
    server.Administer("CREATE DATABASE outside");
    const QString password = "a};b{c=d";
    server.Administer({"CREATE USER outsider IDENTIFIED BY ?", password});
    server.Administer("GRANT ALL ON outside.* TO outsider");
    const QString source = DataSource("DRIVER=MariaDB Unicode;DATABASE=outside;SOCKET=" + server.Socket());
    TOutsideDatabase database(source, "outsider", password);
    KeepsWhatItIsGiven(database);
    EXPECT_THROW(database.Execute("INSERT INTO parts VALUES (3, 'x', ?, NULL)", {"12.5x"}), EDatabaseError);
    EXPECT_THROW(database.Execute("UPDATE parts SET size = ? WHERE id = 1", {"12.5x"}), EDatabaseError);
    EXPECT_THROW(database.Query("SELECT id FROM parts WHERE nothing = ?", {1}), EDatabaseError);
    EXPECT_THROW(database.Execute("UPDATE parts SET id = ? WHERE id = 1", {2}), EDatabaseError);
    TOutsideDatabase stranger(source, "outsider", "wrong");
    EXPECT_THROW(stranger.Open(), EDatabaseError);
}

TEST(OutsideDatabase, ASlowStatementCanBeEnded)
{
    const TTestServer &server = TTestServer::Instance();
    server.Administer("CREATE OR REPLACE USER waiting IDENTIFIED BY 'x'");
    TOutsideDatabase database(DataSource("DRIVER=MariaDB Unicode;SOCKET=" + server.Socket()), "waiting", "x");
    QElapsedTimer since;
    since.start();
    database.Cancelled = [&] { return since.hasExpired(200); };
    EXPECT_THROW(database.Query("SELECT SLEEP(60) + SLEEP(60)"), EAbort);
    EXPECT_LT(since.elapsed(), 20000);
    database.Cancelled = {};
    EXPECT_TRUE(database.Query("SELECT 1").next());
}

TEST(OutsideDatabase, NobodyHasToWaitForASilentServer)
{
    QTcpServer silent;
    ASSERT_TRUE(silent.listen(QHostAddress::LocalHost));
    TOutsideDatabase database(
        DataSource(QString("DRIVER=MariaDB Unicode;SERVER=127.0.0.1;PORT=%1").arg(silent.serverPort())), "a");
    QElapsedTimer since;
    since.start();
    database.Cancelled = [&] { return since.hasExpired(200); };
    EXPECT_THROW(database.Open(), EAbort);
    EXPECT_FALSE(database.IsOpen());
}

TEST(OutsideDatabase, NobodyHasToWaitForAServerThatDies)
{
    const TTestServer &server = TTestServer::Instance();
    server.Administer("CREATE OR REPLACE USER waiting IDENTIFIED BY 'x'");
    bool isDead = false;
    QTcpServer way;
    ASSERT_TRUE(way.listen(QHostAddress::LocalHost));
    QObject::connect(&way, &QTcpServer::newConnection, [&] {
        auto *const client = way.nextPendingConnection();
        auto *const there = new QLocalSocket(client);
        there->connectToServer(server.Socket());
        const auto pass = [&isDead](QIODevice *from, QIODevice *to) {
            QObject::connect(from, &QIODevice::readyRead, to, [=, &isDead] {
                if (!isDead)
                    to->write(from->readAll());
            });
        };
        pass(client, there);
        pass(there, client);
    });
    TOutsideDatabase database(
        DataSource(QString("DRIVER=MariaDB Unicode;SERVER=127.0.0.1;PORT=%1").arg(way.serverPort())), "waiting", "x");
    QElapsedTimer dead;
    database.Cancelled = [&] {
        QCoreApplication::processEvents();
        return isDead && dead.hasExpired(200);
    };
    const auto die = [&] {
        isDead = true;
        dead.start();
    };
    EXPECT_THROW(database.Together([&] {
        database.Execute("SET @x = 1");
        die();
    }),
                 EDatabaseError)
        << "nobody knows whether it has committed";
    EXPECT_LT(dead.elapsed(), 20000);

    isDead = false;
    database.Open();
    die();
    EXPECT_THROW(database.Execute("SET @x = 1"), EAbort);
    EXPECT_LT(dead.elapsed(), 20000);
}

TEST(OutsideDatabase, SaysWhyItCannotBeReached)
{
    try {
        TOutsideDatabase("rozkroj").Open();
        FAIL();
    } catch (const EDatabaseError &error) {
        EXPECT_TRUE(error.Message().contains("/etc/odbc.ini")) << qPrintable(error.Message());
    }
    EXPECT_THROW(TOutsideDatabase("").Open(), EDatabaseError);
}

/// The settings of a company can be changed from any workstation.
TEST(OutsideDatabase, NoSettingNamesALibraryToLoad)
{
    const TTestOutsideFile file;
    EXPECT_TRUE(TOutsideDatabase("DSN=" + file.Source() + ";UID=a;PWD=b;").Query("SELECT 1").next());
    const QString own = DataSource("DRIVER=SQLite3\nDatabase=" + QDir::tempPath() + "/none/x.db");
    for (const QString &source :
         QStringList{"DRIVER=SQLite3;Database=:memory:", "DSN=" + own + ";DRIVER=/tmp/x.so", own + ";Driver={SQLite3}",
                     "UID=a;DRIVER=SQLite3", "/tmp/x.dsn", "FILEDSN=/tmp/x", own + ";LoadExt=/tmp/x.so",
                     own + ";PLUGIN_DIR=/tmp", own + ";DBQ={;};DRIVER=SQLite3"})
        try {
            TOutsideDatabase(source).Open();
            FAIL() << qPrintable(source);
        } catch (const EDatabaseError &error) {
            EXPECT_TRUE(error.Message().contains("odbc.ini")) << qPrintable(source + ": " + error.Message());
        }
}

} // namespace
