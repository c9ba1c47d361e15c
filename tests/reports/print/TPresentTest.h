#pragma once

#include <QLockFile>

#include <QTemporaryDir>

#include "framework/data/SqlWork.h"
#include "reports/print/TRPresentRepPersist.h"
#include "support/TTestLogin.h"
#include "support/TTestUser.h"

/// Somebody logged in prints; scenario PROBA is his own.
class TPresentTest : public testing::Test
{
protected:
    void SetUp() override
    {
        SqlWork->ExecSQL("DELETE FROM rep_sekcje WHERE scenario = 'PROBA'");
        SqlWork->ExecSQL("REPLACE INTO rep_scenariusze (GUID, nazwa) VALUES ('PROBA', 'Próba')");
    }

    /// One more template of the scenario.
    void AddSection(const QString &name, const QString &body, const QString &params = {})
    {
        // Test programs that run side by side have one folder of templates.
        FTemplates.setStaleLockTime(0);
        ASSERT_TRUE(FTemplates.isLocked() || FTemplates.lock());
        QFile file(QCoreApplication::applicationDirPath() + "/Reports/" + name);
        ASSERT_TRUE(file.open(QFile::WriteOnly));
        file.write(QString("<Report Title=\"Próba\"><Page><Data Height=\"9\"><Memo Width=\"190\" Height=\"9\">%1</Memo>"
                           "</Data></Page></Report>")
                       .arg(body)
                       .toUtf8());
        SqlWork->ExecSQL({"REPLACE INTO system_files (GUID, FileName, Type) VALUES (?, ?, 'PRN')", name, name});
        SqlWork->ExecSQL({"INSERT INTO rep_sekcje (scenario, lp, file, Params) SELECT 'PROBA', COUNT(*), ?, ? FROM "
                          "rep_sekcje WHERE scenario = 'PROBA'",
                          name, "NoStopka=1\n" + params});
    }

    /// What was printed, as one text; empty when nothing was.
    QString Print(const QString &scenario, const QVariant &key = {}, TRPresentRepPersist *other = nullptr)
    {
        TRPresentRepPersist &presenter = other ? *other : Presenter;
        const bool done =
            presenter.PresentObject(scenario, key, "PrintMode=HTML;ExportFilename=wydruk;OutputPath=" + Folder.path());
        QString text;
        for (const QFileInfo &info : QDir(Folder.path()).entryInfoList({"wydruk*"}, QDir::Files, QDir::Name)) {
            QFile file(info.filePath());
            if (file.open(QFile::ReadOnly))
                text += QString::fromUtf8(file.readAll()).remove(QRegularExpression("<style[^\\0]*?</style>|<[^>]*>"));
            file.remove();
        }
        EXPECT_EQ(done, !text.isEmpty());
        return text.simplified();
    }

    TTestLogin Login;
    QTemporaryDir Folder;
    TRPresentRepPersist Presenter;

private:
    QLockFile FTemplates{QCoreApplication::applicationDirPath() + "/Reports.lock"};
};
