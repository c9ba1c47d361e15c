#include "reports/querysets/TSQD.h"

#include "framework/data/SqlWork.h"
#include "reports/querysets/TPivotModel.h"
#include "reports/querysets/TSqdbExecutorPresenter.h"
#include "support/TTestLogin.h"
#include "support/TTestUser.h"

namespace {

QString Table(const QAbstractItemModel &model)
{
    QStringList lines;
    for (int row = -1; row < model.rowCount(); ++row) {
        QStringList cells{row < 0 ? QString() : model.headerData(row, Qt::Vertical).toString()};
        for (int column = 0; column < model.columnCount(); ++column)
            cells += row < 0 ? model.headerData(column, Qt::Horizontal).toString()
                             : model.index(row, column).data().toString();
        lines += cells.join('|');
    }
    return lines.join('\n').replace(QChar::Nbsp, ' ');
}

void Write(const QString &name, const QByteArray &text)
{
    QFile file(name);
    ASSERT_TRUE(file.open(QFile::WriteOnly));
    file.write(text);
}

} // namespace

TEST(TSQD, AsksReadsCleansUpAndCounts)
{
    TTestLogin login;
    const QTemporaryDir folder;
    TSQD query;
    query.Properties.Title = "Sprzedaż";
    query.Properties.SQLInit = {"CREATE TEMPORARY TABLE t_sqd (kto TEXT, rok INT, ile DECIMAL(9,2));",
                                "INSERT INTO t_sqd VALUES ('Ewa', 2025, 1.5), ('Jan', 2026, 2), ('Ewa', 2026, #ile#)"};
    query.Properties.SQL = {"SELECT * FROM t_sqd WHERE ile > :od"};
    query.Properties.SQLFinal = {"DROP TEMPORARY TABLE t_sqd"};
    query.Params.Add()->Name = "od";
    query.ParamsHash.Add()->Name = "ile";
    query.ParamsHash[0].DisplayLabel = "Ile:";
    query.SaveToFile(folder.filePath("a.SQD"));

    TSqdbExecutorPresenter saved(folder.filePath("a.SQD"));
    TTestUser user;
    const auto answer = [&](const char *button) {
        user.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, "Ile:"));
            TTestUser::Type(dialog, "1");
            TTestUser::Key(dialog, Qt::Key_Tab);
            TTestUser::Type(dialog, "4");
            TTestUser::Press(dialog, button);
        });
    };
    answer("Anuluj");
    saved.Shell.Reopen();
    EXPECT_FALSE(saved.Shell.IsActive());
    for (int time = 0; time < 2; ++time) { // the table of the first time is gone
        answer("OK");
        saved.Shell.Reopen();
        EXPECT_EQ(saved.Rows.RecordCount(), 3);
    }

    TPivotModel pivot;
    pivot.Fill(saved.Rows, {"kto"}, {"rok"}, "ile", "0.00");
    EXPECT_EQ(Table(pivot), "|2025|2026|Razem\nEwa|1,50|4,00|5,50\nJan||2,00|2,00\nRazem|1,50|6,00|7,50");
    pivot.Fill(saved.Rows, {"kto"}, {}, {});
    EXPECT_EQ(Table(pivot), "|Razem\nEwa|2\nJan|1\nRazem|3");
}

TEST(TSQD, OlderFilesKeepTheirPolishLetters)
{
    const QTemporaryDir folder;
    const QString name = folder.filePath("a.SQD");
    Write(name, "<?xml version=\"1.0\" encoding=\"iso-8859-1\"?>\r\n<FORM><TSQD><Properties>"
                "<Title>&#x8c;ruby i k&#xb9;towniki</Title><SQL>\"SELECT 1\"</SQL></Properties></TSQD></FORM>");
    TSQD query;
    query.LoadFromFile(name);
    EXPECT_EQ(query.Properties.Title, "Śruby i kątowniki");
    Write(name, "<FORM><TSQD><Prop");
    EXPECT_THROW(query.LoadFromFile(name), EError);
    EXPECT_EQ(query.Properties.Title, "Śruby i kątowniki");
}
