#include "framework/data/TSQBPersist.h"

#include "framework/data/TTempTables.h"
#include "framework/props/ObjectXML.h"
#include "platform/data/EError.h"
#include "platform/data/TParams.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlResult.h"
#include "support/TTestServer.h"

TEST(TSQBPersist, IsKeptAsXML)
{
    TSQBPersist query, read;
    query.Properties.Clear();
    query.Properties.Title = "Zaległe  faktury <30 dni";
    query.Properties.SQL = {"SELECT a, \"b\"", "  FROM opng WHERE data < :dzien AND kto = #kto#"};
    query.Properties.View_Header = false;
    query.FieldDefsCollection["netto"].DisplayFormat = "#,##0.00";
    query.Params.Add()->Name = "dzien";
    query.Params[0].DisplayLabel = "Do dnia";
    query.Params[0].SetDataType(ftDate);
    query.Params[0].SetValue(QDate(2026, 12, 26));
    query.ParamsHash.Add()->Name = "kto";
    query.ParamsHash.Add()->FilterName = "kontrahent";

    XMLToObject(&read, ObjectToXML(&query));
    EXPECT_EQ(read.Properties, query.Properties);
    EXPECT_EQ(read.FieldDefsCollection["netto"].DisplayFormat, "#,##0.00");
    EXPECT_EQ(read.Params[0].Value(), QDate(2026, 12, 26));
    EXPECT_EQ(read.Params[0].DisplayLabel, "Do dnia");
    EXPECT_EQ(read.ParamsHash.CountFilterParams(), 1);
    EXPECT_EQ(read.ParamsHash.CountInputParams(), 1);

    query.Properties.Clear();
    EXPECT_EQ(query.Properties.SQL, QStringList());
    EXPECT_NE(query.Properties.InternalId, read.Properties.InternalId);
}

TEST(TSQBPersist, HasTemporaryTablesMadeForIt)
{
    TSQLConnection connection;
    connection.SetParams(TTestServer::Instance().Params());
    connection.Open();
    connection.Execute("CREATE TEMPORARY TABLE `tmp a` (old INT)");
    TTempTables tables;
    tables.Add()->TableName = "tmp a";
    tables[0].TableCreateSQL = {"CREATE TEMPORARY TABLE `tmp a` (a TEXT);",
                                "INSERT INTO `tmp a` VALUES (#kto#), (:kto)"};
    TBxParamPersist who;
    who.Name = "kto";
    who.SetValue("O'Hara");
    tables.CreateTempTables(connection, {&who}, {{"kto", "Nowak"}});
    EXPECT_EQ(connection.Select("SELECT GROUP_CONCAT(a) AS a FROM `tmp a`")->Value(0, "a"), "O'Hara,Nowak");
    tables.DropTempTables(connection);
    EXPECT_THROW(connection.Execute("DELETE FROM `tmp a`"), EDatabaseError);
}
