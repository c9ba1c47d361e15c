#include <QVariantList>

#include "reports/print/TRPresentRepPersist.h"

#include "TPresentTest.h"
#include "framework/props/Files.h"
#include "framework/props/Host.h"
#include "framework/reports/C_PrinterOper.h"
#include "reports/print/TRCallPresentRep.h"
#include "support/TTestPost.h"

namespace {

using TRPresentRepPersistTest = TPresentTest;

TEST_F(TRPresentRepPersistTest, ThePriceListOfAGroupOfGoods)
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

TEST_F(TRPresentRepPersistTest, TemplatesAskAndAreAnswered)
{
    AddSection("proba1.fr3",
               "[V_Wystawil]; [V_Kolor]; [Get_Slownie(-12.5)]; [Rnd2(1.005)]; [V_PrintMode]; [V_Scenario]",
               "V_Kolor=czerwony");
    AddSection("proba2.fr3", "[ConcatStr('', 'b', ', ')]; [Get_SlownieWal(2, 'EUR', 'EN')]");
    EXPECT_EQ(Print("PROBA"), "Próba Anna Nowak; czerwony; dwanaście PLN 50/100; 1,01; EXPORT; PROBA "
                              "Próba b; two EUR only");
}

TEST_F(TRPresentRepPersistTest, StatementsOfSectionsGetTheirValues)
{
    struct TPresenter : TRPresentRepPersist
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

TEST_F(TRPresentRepPersistTest, QuestionsHavePolishNames)
{
    AddSection("proba1.fr3", "[frxDBUniversalOne.\"m\"] [IPS_miesiąc]");
    SqlWork->ExecSQL("REPLACE INTO ips_ng (guid, data_sql) VALUES ('{IPS}', 'SELECT CONCAT(#miesiąc#, 1) m')");
    SqlWork->ExecSQL("DELETE FROM ips_params WHERE guid_ng = '{IPS}'");
    SqlWork->ExecSQL("INSERT INTO ips_params (guid_ng, lp, nazwa, parametr, rodzaj, get_sql) VALUES "
                     "('{IPS}', 1, 'Miesiąc', 'miesiąc', 1, 'SELECT ''maj''')");
    SqlWork->ExecSQL("UPDATE rep_sekcje SET ips_guid = '{IPS}' WHERE scenario = 'PROBA'");
    EXPECT_EQ(Print("PROBA"), "Próba maj1 maj");
}

TEST_F(TRPresentRepPersistTest, ANewerTemplateReplacesTheOldOne)
{
    AddSection("proba1.fr3", "old");
    const QString program = QCoreApplication::applicationDirPath(), inUse = program + "/Reports/proba1.fr3",
                  delivered = program + "/New/proba1.fr3", kept = program + "/Reports/old_proba1.fr3";
    QDir().mkpath(program + "/New");
    ASSERT_TRUE(QFile::copy(inUse, delivered));
    QFile file(delivered);
    ASSERT_TRUE(file.open(QFile::Append));
    file.write("<!-- new -->");
    file.close();
    EXPECT_TRUE(file.open(QFile::ReadWrite) &&
                file.setFileTime(QDateTime::currentDateTime().addDays(1), QFile::FileModificationTime));

    TTestUser user;
    for (const char *const answer : {"Nie", "Tak"}) {
        user.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, "Istnieje nowsza wersja szablonu"));
            TTestUser::Press(dialog, answer);
        });
        EXPECT_EQ(UpdateTemplateFromNew("proba1.fr3"), answer == QString("Tak"));
    }
    EXPECT_EQ(QFileInfo(inUse).size(), QFileInfo(delivered).size());
    EXPECT_LT(QFileInfo(kept).size(), QFileInfo(inUse).size());
    QFile::remove(delivered);
    QFile::remove(kept);
}

TEST_F(TRPresentRepPersistTest, EverySectionPrintsItsOwnRows)
{
    for (const QString which : {"1", "2"}) {
        AddSection("proba" + which + ".fr3", "[frxDBUniversalOne.\"m\"]");
        SqlWork->ExecSQL(
            {"REPLACE INTO ips_ng (guid, data_sql) VALUES (?, ?)", which, "SELECT 'rows " + which + "' m"});
        SqlWork->ExecSQL({"UPDATE rep_sekcje SET ips_guid = ? WHERE scenario = 'PROBA' AND ips_guid = ''", which});
    }
    EXPECT_EQ(Print("PROBA"), "Próba rows 1 Próba rows 2");
    SqlWork->ExecSQL("DELETE FROM ips_ng WHERE guid IN ('1', '2')");
}

TEST_F(TRPresentRepPersistTest, SectionsBringTheirOwnCalls)
{
    AddSection("proba1.fr3", "[frxCALLCDS2.\"kto\"]", "CALL2=SELECT CONCAT('%s', '/', [Scenario]) kto");
    TRCallPresentRep presenter;
    EXPECT_EQ(Print("PROBA", "{1}", &presenter), "Próba {1}/PROBA");
}

TEST_F(TRPresentRepPersistTest, FilesStayInTheirFolder)
{
    struct TPresenter : TRPresentRepPersist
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

TEST_F(TRPresentRepPersistTest, OnlyWhatWasPrintedIsMailed)
{
    AddSection("proba1.fr3", "x");
    EXPECT_FALSE(Presenter.SendByMail("PROBA", "{D}")) << "nobody sends mail";
    TTestPost post;
    const auto sent = [&post] {
        QStringList words;
        for (const TMail &mail : std::exchange(post.Sent, {})) {
            words += mail.Subject;
            for (const QString &file : mail.Attachments)
                words += QFileInfo(file).fileName();
        }
        return words.join(u' ');
    };
    EXPECT_TRUE(Presenter.SendByMail("PROBA", "{D}"));
    EXPECT_EQ(sent(), "Próba Dokument_p1.pdf");
    EXPECT_TRUE(Presenter.SendByMail({}, {})) << "the same once more";
    EXPECT_EQ(sent(), "Próba Dokument_p1.pdf");

    SqlWork->ExecSQL("UPDATE rep_sekcje SET Params = 'PrintMode=PREVIEW' WHERE scenario = 'PROBA'");
    TTestUser user;
    user.Expect([](QDialog &preview) { preview.reject(); });
    user.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "NIe znaleziono załączników"));
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_FALSE(Presenter.SendByMail("PROBA", "{D}"));
    EXPECT_EQ(sent(), "");
}

TEST_F(TRPresentRepPersistTest, AMissingPrinterIsToldAndAnotherOneChosen)
{
    AddSection("proba1.fr3", "x");
    SqlWork->ExecSQL("UPDATE rep_sekcje SET Printer_Alias = 'ALIAS' WHERE scenario = 'PROBA'");
    SqlWork->ExecSQL("REPLACE INTO printer_alias (GUID) VALUES ('ALIAS')");
    SqlWork->ExecSQL(
        {"REPLACE INTO station_printers (MacAddress, Printer_Name, Printer_Alias) VALUES (?, 'Stara', 'ALIAS')",
         GetFirstMacAddress()});
    WritePrintersInReg({{"Próba", "Własna"}}); // the user's own, for such printouts
    TTestUser user;
    for (const QString printer : {"Stara", "Własna"}) {
        user.Expect([&](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, QString("Drukarka: %1 nie została znaleziona").arg(printer)));
            TTestUser::Press(dialog, "OK");
        });
        user.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Anuluj"); });
        EXPECT_FALSE(Presenter.PresentObject("PROBA", {}, {}, {}, {}, pmPrint));
        EXPECT_EQ(Presenter.GetPrintedCount(), 0);
        SqlWork->ExecSQL("DELETE FROM station_printers WHERE Printer_Alias = 'ALIAS'");
    }
    WritePrintersInReg({});
}

TEST_F(TRPresentRepPersistTest, SaysWhatCannotBePrinted)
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

    AddSection("proba2.fr3", "y");
    SqlWork->ExecSQL("DELETE FROM rep_sekcje WHERE scenario = 'PROBA' AND lp = 0");
    SqlWork->ExecSQL("DELETE FROM system_files WHERE GUID = 'proba2.fr3'");
    user.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Niekompletna wersja tabeli system_files w bazie (proba2.fr3)."));
        TTestUser::Press(dialog, "Tak");
    });
    user.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
    EXPECT_EQ(Print("PROBA"), "");
    EXPECT_EQ(Print("PROBA"), "Próba y");
}

} // namespace
