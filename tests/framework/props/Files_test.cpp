#include "framework/data/SqlWork.h"
#include "framework/props/Files.h"
#include "framework/props/TOvraReg.h"

#include "support/TTestServer.h"

static void Write(const QString &path)
{
    QDir().mkpath(QFileInfo(path).path());
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
}

TEST(Files, FileNamesAreCleanedAndFoldersKept)
{
    EXPECT_EQ(SanitizeFileName("/dane firmy/FV 1/2026.pdf"), "/dane firmy/FV 1/2026.pdf");
    EXPECT_EQ(SanitizeFileName("/dane firmy/FV*1 \"śruba\" #2\t.pdf"), "/dane firmy/FV_1__śruba___2_.pdf");
    EXPECT_EQ(SanitizeFileName("a\\b:c;d.txt"), "a_b_c_d.txt");
}

TEST(Files, TemporaryFoldersAreMadeAndCleared)
{
    const QString folder = GetTempSubFolder("Ovra_Test\\");
    Write(folder + "/.hidden");
    Write(folder + "/druk.pdf");
    Write(folder + "/sub/kept.pdf");
    EXPECT_EQ(ListFolderFiles(folder).size(), 3);
    ClearTempSubFolder("Ovra_Test");
    EXPECT_EQ(ListFolderFiles(folder), QStringList(folder + "/sub"));
    QDir(folder).removeRecursively();
}

TEST(Files, ReportFilesAreFoundWhereTheCompanyKeepsThem)
{
    const QString program = QCoreApplication::applicationDirPath();
    const QStringList made{program + "/Test_A.fr3", program + "/Reports/PL/test_a.FR3", program + "/New/Test_B.fr3",
                           program + "/Reports/Test_B.fr3"};
    for (const QString &path : made.first(3))
        Write(path);

    EXPECT_EQ(FindReportFile("Test_A.fr3", false, true), made[1]);
    EXPECT_EQ(FindReportFile("C:\\Stare\\Test_A.fr3", false, false), made[0]);
    EXPECT_EQ(FindReportFile("Test_B.fr3", false, false), made[3]) << "copied from the delivered ones";
    EXPECT_EQ(FindReportFile("../../etc/passwd", false, false), program + "/passwd");

    for (const QString &path : made)
        EXPECT_TRUE(QFile::remove(path)) << path.toStdString();
}

TEST(Files, TheUseOfReportFilesIsNoted)
{
    TSQLConnection connection;
    connection.SetParams(TTestServer::Instance().Params());
    connection.Open();
    SqlWork->SetConnection(&connection);
    SqlWork->ExecSQL("INSERT INTO system_files (GUID, FileName, Type) VALUES ('{OWN}', 'Faktura.fr3', 'PRN')");
    for (const char *const name : {"Faktura.fr3", "Logo.JPG", "Logo.JPG"})
        FindReportFile(name, false, true);
    EXPECT_EQ(
        SqlWork->GetStringValue("SELECT GROUP_CONCAT(GUID, ' ', Type, ' ', Last_Use > NOW() - INTERVAL 1 HOUR "
                                "ORDER BY FileName) FROM system_files WHERE FileName IN ('Faktura.fr3', 'Logo.JPG')"),
        "{OWN} PRN 1,Logo.JPG jpg 1");
    SqlWork->SetConnection(nullptr);
}

TEST(Files, TheWorkstationRemembersItsOwnSettings)
{
    TOvraReg("Test\\PrintRec\\").WriteInteger("PaperSizeX", 210);
    TOvraReg settings("test\\printrec");
    EXPECT_EQ(settings.ReadInteger("papersizex"), 210);
    EXPECT_TRUE(settings.ReadBool("ShowPrintDialog", true));
    EXPECT_TRUE(TOvraReg("Test\\PrintRec").ReadBool("ShowPrintDialog", false)) << "the first reader's value stays";
    settings.WriteString("Title", "Zażółć, \"gęślą\"; jaźń\n2");
    EXPECT_EQ(TOvraReg("Test\\PrintRec").ReadString("Title"), "Zażółć, \"gęślą\"; jaźń\n2");
    settings.WriteString("", "bez klucza");
    EXPECT_EQ(TOvraReg("Test\\PrintRec").ReadString("<DefaultKey>"), "bez klucza");
    QSettings().remove("Ovra/Test");
}
