#include <QProcess>
#include <QTemporaryDir>
#include <QThread>

#include "ReportPages.h"

#include <platform/reports/EReportError.h>
#include <platform/reports/ReportPrinting.h>

#include "support/TTestUser.h"

namespace {

/// What the print system knows of the printer: two papers, two bins, both sides.
constexpr char Driver[] = R"ppd(*PPD-Adobe: "4.3"
*FormatVersion: "4.3"
*FileVersion: "1.0"
*LanguageVersion: English
*LanguageEncoding: ISOLatin1
*PCFileName: "TEST.PPD"
*Manufacturer: "Test"
*Product: "(Test)"
*ModelName: "Test"
*ShortNickName: "Test"
*NickName: "Test"
*PSVersion: "(3010.000) 0"
*cupsFilter2: "application/pdf application/pdf 0 -"
*OpenUI *PageSize/Paper: PickOne
*DefaultPageSize: A4
*PageSize A4/A4: ""
*PageSize A5/A5: ""
*CloseUI: *PageSize
*DefaultImageableArea: A4
*ImageableArea A4/A4: "12 12 583 830"
*ImageableArea A5/A5: "12 12 408 583"
*DefaultPaperDimension: A4
*PaperDimension A4/A4: "595 842"
*PaperDimension A5/A5: "420 595"
*OpenUI *InputSlot/Source: PickOne
*DefaultInputSlot: Upper
*InputSlot Upper/Upper: ""
*InputSlot Lower/Lower: ""
*CloseUI: *InputSlot
*OpenUI *Duplex/Sides: PickOne
*DefaultDuplex: None
*Duplex None/Off: ""
*Duplex DuplexNoTumble/Long Edge: ""
*CloseUI: *Duplex
)ppd";

/// A print system of the test's own, with one printer that writes nowhere.
class TPrintServer
{
public:
    TPrintServer()
    {
        const QString folder = Folder.path();
        for (const char *name : {"root", "root/ppd", "spool", "cache", "state"})
            QDir(folder).mkdir(name);
        Write("cupsd.conf", "Listen " + folder +
                                "/socket\nBrowsing Off\nDefaultAuthType None\n"
                                "<Location />\nAllow all\n</Location>\n"
                                "<Policy default>\n<Limit All>\nAllow all\n</Limit>\n</Policy>\n");
        Write("cups-files.conf", "FileDevice Yes\nUser nobody\nGroup nogroup\nServerRoot " + folder +
                                     "/root\nRequestRoot " + folder + "/spool\nCacheDir " + folder +
                                     "/cache\nStateDir " + folder + "/state\nTempDir " + folder +
                                     "/spool\nAccessLog stderr\nErrorLog stderr\nPageLog stderr\n");
        Write("root/printers.conf", "<DefaultPrinter Magazyn>\nInfo Drukarka w magazynie\n"
                                    "DeviceURI file:///dev/null\nState Idle\nAccepting Yes\n</DefaultPrinter>\n");
        Write("root/ppd/Magazyn.ppd", QString::fromUtf8(Driver));
        Server.setStandardErrorFile(folder + "/log");
        Server.start("/usr/sbin/cupsd", {"-f", "-c", folder + "/cupsd.conf", "-s", folder + "/cups-files.conf"});
        qputenv("CUPS_SERVER", (folder + "/socket").toUtf8());
        for (int i = 0; i < 100 && ListPrinters().isEmpty(); ++i)
            QThread::msleep(50);
    }
    ~TPrintServer()
    {
        Server.terminate();
        Server.waitForFinished();
    }

    /// What the print system was given as its n-th job, and with which options.
    QByteArray Job(int number) const { return Spooled(QStringLiteral("d%1-001"), number); }
    QByteArray OptionsOf(int number) const { return Spooled(QStringLiteral("c%1"), number); }
    QTemporaryDir Folder;
    QProcess Server;

private:
    QByteArray Spooled(const QString &name, int number) const
    {
        QFile file(Folder.filePath("spool/" + name.arg(number, 5, 10, QChar(u'0'))));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }
    void Write(const char *name, const QString &text) const
    {
        QFile file(Folder.filePath(name));
        if (file.open(QIODevice::WriteOnly))
            file.write(text.toUtf8());
    }
};

QString ErrorOf(const TPreparedPages &pages, const TPrintOptions &options)
{
    try {
        PrintPages(pages, options);
    } catch (const EReportError &error) {
        return error.Message();
    }
    return {};
}

} // namespace

TEST(ReportPrinting, PagesReachThePrinterUntilItIsGone)
{
    TPrintServer server;
    const QList<TPrinter> printers = ListPrinters();
    ASSERT_EQ(printers.size(), 1) << "Is the package cups-daemon installed?";
    EXPECT_EQ(printers[0].Name, "Magazyn");
    EXPECT_EQ(printers[0].Comment, "Drukarka w magazynie");
    EXPECT_TRUE(printers[0].IsDefault);
    EXPECT_TRUE(printers[0].Ready);

    const TPrinterAbilities abilities = PrinterAbilities("Magazyn");
    ASSERT_EQ(abilities.Papers.size(), 2);
    EXPECT_NEAR(abilities.Papers[0].Size.width(), 148, 0.5);
    EXPECT_EQ(abilities.Bins, (QStringList{"top", "bottom"}));
    EXPECT_TRUE(abilities.Duplex);

    TReport report;
    report.LoadFromText("<Report Title='Etykiety'><Page Bin='1'><Data Rows='3' StartNewPage='yes' Height='10'/></Page>"
                        "<Page><Data Height='10'/></Page></Report>");
    report.Prepare();
    PrintPages(*report.Pages(), {.Printer = "magazyn", .Copies = 2});
    // Pages on another paper are a job of their own.
    EXPECT_TRUE(server.Job(1).startsWith("%PDF"));
    EXPECT_TRUE(server.Job(1).contains("/Count 3"));
    EXPECT_TRUE(server.Job(2).contains("/Count 1"));
    PrintPages(*report.Pages(), {.Pages = {0, 2}});
    EXPECT_TRUE(server.Job(3).contains("/Count 2"));

    TPrintOptions options;
    TTestUser user;
    user.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_S, Qt::AltModifier);
        TTestUser::Type(dialog, "2-9");
        TTestUser::Press(dialog, "Drukuj");
        EXPECT_TRUE(TTestUser::Sees(dialog, "Podaj numery stron od 1 do 4, na przykład 1-3, 5."));
        TTestUser::Key(dialog, Qt::Key_A, Qt::ControlModifier);
        TTestUser::Type(dialog, "1, 3-4");
        TTestUser::Press(dialog, "Drukuj");
    });
    EXPECT_TRUE(AskPrintOptions(*report.Pages(), options));
    EXPECT_EQ(options.Printer, "Magazyn");
    EXPECT_EQ(options.Pages, (QList<int>{0, 2, 3}));

    EXPECT_EQ(ErrorOf(*report.Pages(), {.Printer = "Biuro"}), "Drukarka: Biuro nie została znaleziona");
    server.Server.terminate();
    server.Server.waitForFinished();
    EXPECT_NE(ErrorOf(*report.Pages(), {.Printer = "Magazyn"}), "");
    EXPECT_NE(ErrorOf(*report.Pages(), {}), "");

    // Only now has it written down what was asked of each job.
    EXPECT_TRUE(server.OptionsOf(1).contains("iso_a4_210x297mm"));
    EXPECT_TRUE(server.OptionsOf(1).contains("bottom"));
    EXPECT_FALSE(server.OptionsOf(2).contains("bottom"));
}
