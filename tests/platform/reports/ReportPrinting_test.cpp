#include "ReportPages.h"

#include <platform/reports/EReportError.h>
#include <platform/reports/ReportPrinting.h>

#include "support/TTestPrintServer.h"
#include "support/TTestUser.h"

namespace {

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
    TTestPrintServer server;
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
