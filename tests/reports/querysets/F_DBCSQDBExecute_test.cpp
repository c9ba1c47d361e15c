#include "reports/querysets/F_DBCSQDBExecute.h"

#include <QTableView>
#include <QTemporaryDir>

#include "framework/forms/TextFiles.h"
#include "platform/data/EError.h"
#include "reports/querysets/TFRPivot10.h"
#include "reports/querysets/TSQBStrings.h"
#include "support/TTestLogin.h"
#include "support/TTestUser.h"

/// What somebody does with a window once he sees it; it closes afterwards.
static void Use(TFDBCSQDBExecute &window, const std::function<void()> &steps)
{
    QTimer seen;
    seen.callOnTimeout([&] {
        if (!window.isVisible())
            return;
        seen.stop();
        steps();
        window.CloseWith(mrOk);
    });
    seen.start(20);
    ShowDBChildModal(window, TFDBChild::dmClose);
}

TEST(F_DBCSQDBExecute, ShowsTheSampleQueryAcross)
{
    TTestLogin login;
    QueryConditions()["Magazyny"] = [](const QString &column) { return TSqlText::Name(column) + " > 0"; };
    const TSQBStrings queries;
    ASSERT_EQ(queries.Count(), 1);
    EXPECT_EQ(queries.Name(0), "Wartość zapasów");
    TSqdbExecutorPresenter query(queries.FileName(0));
    TFDBCSQDBExecute window(query, true);
    TTestUser user;
    user.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "1000");
        TTestUser::Key(dialog, Qt::Key_Tab);
        TTestUser::Type(dialog, "Materiały");
        TTestUser::Press(dialog, "OK");
    });
    Use(window, [&] {
        EXPECT_EQ(window.windowTitle(), "Wartość zapasów");
        auto *const pivot = window.findChild<TFRPivot10 *>();
        ASSERT_TRUE(pivot && pivot->isVisible());
        const QAbstractItemModel &table = *pivot->findChild<QTableView *>()->model();
        EXPECT_EQ(table.headerData(0, Qt::Vertical), "Materiały");
        EXPECT_EQ(table.index(0, table.columnCount() - 1).data(),
                  table.index(table.rowCount() - 1, table.columnCount() - 1).data());
        TTestUser::TakePicture(window);
        TTestUser::Press(window, "Pokaż wykres");
        TTestUser::TakePicture(window);
    });
}

TEST(F_DBCSQDBExecute, DoesNotOpenWhenTheQuestionsAreCancelled)
{
    TTestLogin login;
    TSqdbExecutorPresenter query("Wartość zapasów.SQD");
    TFDBCSQDBExecute window(query, false);
    EXPECT_FALSE(window.GetPresentVisible(vptLoad));
    TTestUser user;
    user.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Anuluj"); });
    EXPECT_THROW(ShowDBChildModal(window, TFDBChild::dmClose), EAbort);
}

TEST(F_DBCSQDBExecute, AnOlderQueryKeepsItsOrderAndItsPages)
{
    TTestLogin login;
    const QTemporaryDir folder;
    WriteTextFile(folder.filePath("a.SQB"), R"(object SQB1: TSQB
  Title = 'Sprzedaz'
  SQL.Strings = (
    'WITH t (nr) AS (VALUES (1), (2), (3), (4), (5))'
    'SELECT nr, IF(nr < 4, ''Ewa'', ''Jan'') kto, 2025 + nr % 2 rok, nr * 10 ile FROM t')
  IndexFieldNames = 'ile'
  IndexInfo = 'kto=1;nr=1'
  PivotCollection = <
    item
      FieldName = 'kto'
    end
    item
      FieldName = 'rok'
      DimGroup = jdgPage
    end
    item
      FieldName = 'ile'
      Precision = 0
      DimGroup = jdgField
    end>
end)");
    const TTestUser user;
    TSqdbExecutorPresenter query(folder.filePath("a.SQB"));
    TFDBCSQDBExecute window(query, false);
    Use(window, [&] {
        EXPECT_EQ(query.Rows["nr"]->AsInteger(), 5);
        auto *const pivot = window.findChild<TFRPivot10 *>();
        const QAbstractItemModel &table = *pivot->findChild<QTableView *>()->model();
        const auto total = [&] { return table.index(table.rowCount() - 1, 0).data().toString(); };
        EXPECT_EQ(total(), "150");
        for (QComboBox *const box : pivot->findChildren<QComboBox *>()) {
            if (box->isVisible() && box->currentText() == "(wszystkie)")
                box->setFocus();
        }
        TTestUser::Key(window, Qt::Key_Down);
        EXPECT_EQ(total(), "60");
        TTestUser::TakePicture(window);
    });
}

TEST(F_DBCSQDBExecute, AddsUpWhatAQueryHasSummedWithoutDescribingIt)
{
    TTestLogin login;
    const QTemporaryDir folder;
    WriteTextFile(folder.filePath("a.SQB"), R"(object SQB1: TSQB
  SQL.Strings = (
    'WITH t (nr) AS (VALUES (1), (2), (3), (4), (5))'
    'SELECT IF(nr < 4, ''Ewa'', ''Jan'') kto, SUM(t.nr * 2.5), COUNT(*), COUNT(DISTINCT nr) FROM t GROUP BY kto')
end)");
    TSqdbExecutorPresenter query(folder.filePath("a.SQB"));
    TFDBCSQDBExecute window(query, false);
    Use(window, [&] {
        const auto total = [&](const char *column) {
            const TField *const sum = TFieldDefsCollection::FindAggregateField(query.Rows, column);
            return sum ? sum->DisplayText() : QString("-");
        };
        EXPECT_EQ(total("SUM(t.nr * 2.5)"), "37,50");
        EXPECT_EQ(total("COUNT(*)"), "5");
        EXPECT_EQ(total("COUNT(DISTINCT nr)"), "-") << "some are in both groups";
    });
}

TEST(F_DBCSQDBExecute, ADayAndAnAmountAreTypedAsEverywhere)
{
    TTestLogin login;
    const QTemporaryDir folder;
    WriteTextFile(folder.filePath("a.SQB"), R"(object SQB1: TSQB
  SQL.Strings = (
    'SELECT DATE(''2026-12-05'') <= :do_dnia AS day, 1200.5 = :kwota AS amount, SUM(n)'
    'FROM (SELECT 1 AS n) t GROUP BY n WITH ROLLUP')
  ShowParams = True
end)");
    TSqdbExecutorPresenter query(folder.filePath("a.SQB"));
    TFDBCSQDBExecute window(query, false);
    TTestUser user;
    user.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "5.12.26");
        TTestUser::Key(dialog, Qt::Key_Tab);
        TTestUser::Type(dialog, "1 200,50");
        TTestUser::Press(dialog, "OK");
    });
    Use(window, [&] {
        EXPECT_EQ(query.Rows["day"]->AsString() + query.Rows["amount"]->AsString(), "11");
        EXPECT_FALSE(TFieldDefsCollection::FindAggregateField(query.Rows, "SUM(n)")) << "the query adds up itself";
    });
}

TEST(F_DBCSQDBExecute, OnlyAdministratorsRunFilesOfTheirOwn)
{
    const QTemporaryDir folder;
    const QString offered = TSQBStrings().FileName(0), own = folder.filePath("Moje.SQD");
    ASSERT_TRUE(QFile::copy(offered, own));
    const QString reports = QFileInfo(offered).path();
    {
        TTestLogin clerk("biuro");
        EXPECT_NO_THROW(TSqdbExecutorPresenter{offered});
        EXPECT_THROW(ExecuteQuerySetWindow(own), EError);
        EXPECT_THROW(ExecuteQuerySetWindow(reports + '/' + QDir(reports).relativeFilePath(own)), EError);
    }
    TTestLogin administrator;
    EXPECT_NO_THROW(TSqdbExecutorPresenter{own});
}
