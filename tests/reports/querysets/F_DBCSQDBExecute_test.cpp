#include "reports/querysets/F_DBCSQDBExecute.h"

#include <QTableView>
#include <QTemporaryDir>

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
