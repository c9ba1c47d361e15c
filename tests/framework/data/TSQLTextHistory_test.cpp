#include <QTemporaryDir>

#include "framework/data/TSQLTextHistory.h"

TEST(TSQLTextHistory, KeepsStatementsInFiles)
{
    TSQLTextHistory history;
    EXPECT_EQ(history.Current(), -1);
    EXPECT_EQ(history.GetSQLText(), "");
    history.SetSQLText("SELECT 'ó'\nFROM t -- \"x\"");
    history.SQLTextCollection.SplitScript("DELETE FROM a; CALL b()");
    history.SetCurrent(1);
    history.SetSQLText("UPDATE a SET b = 1");

    const QTemporaryDir folder;
    const QString fileName = folder.filePath("Moje.SQH");
    EXPECT_TRUE(TSQLTextHistory::IsHistoryFile(fileName));
    EXPECT_FALSE(TSQLTextHistory::IsHistoryFile("a.sql"));
    history.SaveToFile(fileName);
    TSQLTextHistory read;
    read.LoadFromFile(fileName);
    EXPECT_EQ(read.GetSQLText(), "UPDATE a SET b = 1");
    EXPECT_EQ(read.SQLTextCollection.Count(), 3);
    EXPECT_EQ(read.SQLTextCollection[0].Text(), "SELECT 'ó'\nFROM t -- \"x\"");
    EXPECT_EQ(read.SQLTextCollection[1].SQLType, TSQLTextItem::sqlExecute);
}
