#include "reports/print/TRPresentRepPersist.h"

#include "framework/data/SqlWork.h"
#include "framework/reports/IApplicationMailSender.h"
#include "reports/print/TRCallPresentRep.h"
#include "support/TTestLogin.h"
#include "support/TTestUser.h"

namespace {

class TRPresentRepPersist : public testing::Test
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
        QFile file(QCoreApplication::applicationDirPath() + "/Reports/" + name);
        ASSERT_TRUE(file.open(QFile::WriteOnly));
        file.write(QString("<Report Title=\"Próba\"><Page><Data Height=\"9\"><Memo Width=\"190\" Height=\"9\">%1</Memo>"
                           "</Data></Page></Report>")
                       .arg(body)
                       .toUtf8());
        SqlWork->ExecSQL({"INSERT INTO rep_sekcje (scenario, lp, file, Params) SELECT 'PROBA', COUNT(*), ?, ? FROM "
                          "rep_sekcje WHERE scenario = 'PROBA'",
                          name, "NoStopka=1\n" + params});
    }

    /// What was printed, as one text; empty when nothing was.
    QString Print(const QString &scenario, const QVariant &key = {}, ::TRPresentRepPersist *other = nullptr)
    {
        ::TRPresentRepPersist &presenter = other ? *other : Presenter;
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
    ::TRPresentRepPersist Presenter;
};

TEST_F(TRPresentRepPersist, ThePriceListOfAGroupOfGoods)
{
    TTestUser user;
    user.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "Bramy i ogrodzenia");
        TTestUser::Press(dialog, "OK");
    });
    const QString list = Print("CENNIK");
    EXPECT_TRUE(list.contains("Wyroby – Bramy i ogrodzenia")) << list.left(500).toStdString();
    EXPECT_TRUE(list.contains("Brzezina Konstrukcje Stalowe"));
    EXPECT_TRUE(list.contains("Brama przesuwna"));
    EXPECT_FALSE(list.contains("Blacha"));

    user.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Anuluj"); });
    EXPECT_EQ(Print("CENNIK"), "");
}

TEST_F(TRPresentRepPersist, TemplatesAskAndAreAnswered)
{
    AddSection("proba1.fr3",
               "[V_Wystawil]; [V_Kolor]; [Get_Slownie(-12.5)]; [Rnd2(1.005)]; [V_PrintMode]; [V_Scenario]",
               "V_Kolor=czerwony");
    AddSection("proba2.fr3", "[ConcatStr('', 'b', ', ')]; [Get_SlownieWal(2, 'EUR', 'EN')]");
    EXPECT_EQ(Print("PROBA"), "Próba Anna Nowak; czerwony; dwanaście PLN 50/100; 1,01; EXPORT; PROBA "
                              "Próba b; two EUR only");
}

TEST_F(TRPresentRepPersist, StatementsOfSectionsGetTheirValues)
{
    struct TPresenter : ::TRPresentRepPersist
    {
        QVariantList Read(const QString &statement)
        {
            ObjectKey = "O'Hara";
            Scenario = "PROBA";
            return SqlWork->GetRowValues(SectionStatement(statement));
        }
    } presenter;
    EXPECT_EQ(presenter.Read("SELECT '%s', [GUID], 'x [Scenario] ''y''', '%szary%', \"a\""),
              (QVariantList{"O'Hara", "O'Hara", "x PROBA 'y'", "%szary%", "a"}));
}

TEST_F(TRPresentRepPersist, SectionsBringTheirOwnCalls)
{
    AddSection("proba1.fr3", "[frxCALLCDS2.\"kto\"]", "CALL2=SELECT CONCAT('%s', '/', [Scenario]) kto");
    TRCallPresentRep presenter;
    EXPECT_EQ(Print("PROBA", "{1}", &presenter), "Próba {1}/PROBA");
}

TEST_F(TRPresentRepPersist, FilesStayInTheirFolder)
{
    struct TPresenter : ::TRPresentRepPersist
    {
        void SetExportBaseNames() override { Name = OutputBaseName; }
        bool OpenPresentData() override { return false; }
        QString Name;
    } presenter;
    AddSection("proba1.fr3", "x");
    SqlWork->ExecSQL("UPDATE kontrah SET symbol = '../..' WHERE idn = 1");
    SqlWork->ExecSQL("REPLACE INTO opng (GUID, kontrGUID) SELECT '{D}', GUID FROM kontrah WHERE idn = 1");
    presenter.PresentObject("PROBA", "{D}",
                            "PrintMode=PDF;ExportFilename=a/../b;OutputPath=" + Folder.path() + "/[kontrsymbol]");
    EXPECT_EQ(presenter.Name, Folder.path() + "/__../a_.._b");
}

TEST_F(TRPresentRepPersist, OnlyWhatWasPrintedIsMailed)
{
    AddSection("proba1.fr3", "x");
    EXPECT_FALSE(Presenter.SendByMail("PROBA", "{D}")) << "nobody sends mail";
    struct TSender : IApplicationMailSender
    {
        TSender() { ApplicationMailSender = this; }
        ~TSender() override { ApplicationMailSender = nullptr; }
        bool SendFiles(const QStringList &files, const QString &subject, bool) override
        {
            Sent = subject;
            for (const QString &file : files)
                Sent += ' ' + QFileInfo(file).fileName() + (QFile::exists(file) ? "" : " missing");
            return true;
        }
        QString Sent;
    } sender;
    EXPECT_TRUE(Presenter.SendByMail("PROBA", "{D}"));
    EXPECT_EQ(sender.Sent, "Próba Dokument_p1.pdf");
}

TEST_F(TRPresentRepPersist, SaysWhatCannotBePrinted)
{
    TTestUser user;
    user.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Nie znaleziono scenariusza \"PROBA\""));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_EQ(Print("PROBA"), "");
    AddSection("proba1.fr3", "x");
    QFile::remove(QCoreApplication::applicationDirPath() + "/Reports/proba1.fr3");
    user.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Nie odnaleziono pliku raportu: proba1.fr3"));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_EQ(Print("PROBA"), "");
}

} // namespace
