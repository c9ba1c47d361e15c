#include "framework/data/TSessionTables.h"

#include <QSignalSpy>
#include <QtTest/QTest>

#include "framework/data/SqlWork.h"
#include "platform/data/TConnectionRest.h"
#include "support/TTestServer.h"

namespace {

class TSessionTablesTest : public testing::Test
{
protected:
    void SetUp() override
    {
        Connection.SetParams(TTestServer::Instance().Params());
        Connection.Open();
        SqlWork->SetConnection(&Connection);
    }
    void TearDown() override { SqlWork->SetConnection(nullptr); }

    void Rest()
    {
        QSignalSpy rest(&TConnectionRest::Of(Connection), &TConnectionRest::Begins);
        SqlWork->ExecSQL("DO 1");
        ASSERT_TRUE(rest.wait());
    }
    void Cut()
    {
        TSQLConnection other;
        other.SetParams(Connection.Params());
        other.Open();
        other.Execute({"KILL ?", Connection.ConnectionId()});
    }
    QString Chosen() { return SqlWork->GetStringValue("SELECT GROUP_CONCAT(id, ile, IFNULL(opis, '-')) FROM t_wybor"); }

    TSQLConnection Connection;
};

TEST_F(TSessionTablesTest, StandAgainAfterAReconnectAsTheyWereAtRest)
{
    const TSessionTables tables{"t_wybor", "t_nie_ma"};
    SqlWork->ExecSQL("CREATE TEMPORARY TABLE t_wybor (id INT PRIMARY KEY, ile DECIMAL(9,2) NOT NULL, opis TEXT)");
    SqlWork->ExecSQL("INSERT INTO t_wybor VALUES (1, 2.5, 'O''Hara'), (2, 0, NULL)");
    Rest();
    const QString chosen = Chosen();
    Cut();
    QTest::qWait(50);
    SqlWork->ExecSQL("UPDATE t_wybor SET ile = ile"); // nobody has to press twice
    EXPECT_EQ(Chosen(), chosen);
}

TEST_F(TSessionTablesTest, WorkThatWasHalfDoneDoesNotGoOnWithThem)
{
    const TSessionTables tables{"t_wybor"};
    SqlWork->ExecSQL("CREATE TEMPORARY TABLE t_wybor (id INT, ile INT, opis TEXT) AS SELECT 1 AS id, 1 AS ile");
    Rest();
    const QString before = Chosen();
    SqlWork->ExecSQL("UPDATE t_wybor SET ile = 5");
    Cut();
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT 1"), 1) << "a plain read is repeated";
    try {
        SqlWork->ExecSQL("UPDATE t_wybor SET opis = 'x'");
        ADD_FAILURE();
    } catch (const EConnectionLost &error) {
        EXPECT_TRUE(error.Message().contains("Powtórz operację")) << error.Message().toStdString();
    }
    Rest();
    EXPECT_EQ(Chosen(), before) << "as it was when the user pressed the key, so he may press it again";
}

} // namespace
