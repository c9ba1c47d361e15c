#include "framework/data/SeenFields.h"

#include "framework/data/SqlWork.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/export/ExportFormats.h"
#include "framework/grids/RowsClipboard.h"
#include "framework/grids/TESearchIncr.h"
#include "framework/lists/TFRecord.h"
#include "platform/data/TDataSource.h"
#include "platform/data/TSQLConnection.h"
#include "support/TTestServer.h"

TEST(SeenFields, WhatIsNeverVisibleHasNoOtherWayOut)
{
    TSQLConnection connection;
    connection.SetParams(TTestServer::Instance().Params());
    connection.Open();
    SqlWork->SetConnection(&connection);
    const auto disconnect = qScopeGuard([] { SqlWork->SetConnection(nullptr); });
    TBroxSQLClientDataSet goods;
    goods.SetCommandText("SELECT 'Śruba' AS nazwa, 'stal' AS uwagi, 'tajne' AS zakup");
    goods.FieldDefs = {{.FieldName = "nazwa", .DisplayLabel = "Nazwa"},
                       {.FieldName = "uwagi", .DisplayLabel = "Uwagi", .Visible = false},
                       {.FieldName = "zakup", .DisplayLabel = "Cena zakupu", .ExtOptions = {.NeverVisible = true}}};
    goods.Open();

    TDataSource source(nullptr, &goods);
    TDBGridV viewer;
    viewer.SetDataSource(&source);
    EXPECT_EQ(viewer.AllText().simplified(), "Nazwa =Śruba Uwagi =stal");

    CopyRowsToClipboard(&goods, {goods.Bookmark()});
    const QMimeData &copied = *QGuiApplication::clipboard()->mimeData();
    EXPECT_TRUE(copied.text().contains("stal"));
    for (const QString &format : copied.formats())
        EXPECT_FALSE(copied.data(format).contains("tajne")) << format.toStdString();

    const TESearchIncr search(&goods, "zakup", {});
    const QAbstractItemModel &found = *search.findChild<QTableView *>()->model();
    EXPECT_EQ(found.columnCount(), 1);
    EXPECT_EQ(found.index(0, 0).data(), "Śruba");

    goods["zakup"]->SetVisible(true);
    EXPECT_EQ(TExportedRows::Of(goods).Columns.size(), 1u);
}
