#include <QTemporaryDir>

#include "ReportPages.h"

#include <platform/reports/EReportError.h>
#include <platform/reports/ReportExport.h>

#include <sys/resource.h>

#include <csignal>

namespace {

/// Three pages with a text, a frame, a picture and a barcode on each.
class ReportExport : public testing::Test
{
protected:
    void SetUp() override
    {
        TReport report;
        report.LoadFromText(R"(<Report Title="Próba &lt;1&gt;"><Page>
            <Data Rows="3" Height="60" StartNewPage="yes">
              <Memo Width="80" Height="10" Frame="All" Color="#ffff9d">Zażółć {gęślą} &lt;jaźń&gt; \ [LINE]</Memo>
              <Picture Top="15" Width="10" Height="10">iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==</Picture>
              <Barcode Top="30" Width="40" Height="15" Text="ABC-[LINE]"/>
            </Data></Page></Report>)");
        report.Prepare();
        Pages = report.Pages();
        ASSERT_EQ(Pages->PageCount(), 3);
        ASSERT_EQ(Pages->Problems, QStringList());
    }

    QString Path(const char *name) const { return Folder.filePath(name); }
    QByteArray Read(const char *name) const
    {
        QFile file(Path(name));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

    QTemporaryDir Folder;
    std::shared_ptr<TPreparedPages> Pages;
};

} // namespace

TEST_F(ReportExport, EveryFormatHoldsThePages)
{
    ExportPdf(*Pages, Path("a.pdf"));
    EXPECT_TRUE(Read("a.pdf").startsWith("%PDF"));
    EXPECT_TRUE(Read("a.pdf").contains("/Count 3"));
    ExportPdf(*Pages, Path("b.pdf"), {{2, 0}});
    EXPECT_TRUE(Read("b.pdf").contains("/Count 2"));

    ExportHtml(*Pages, Path("a.html"));
    const QString html = QString::fromUtf8(Read("a.html"));
    EXPECT_EQ(html.count("<section"), 3);
    EXPECT_TRUE(html.contains("<title>Próba &lt;1&gt;</title>"));
    EXPECT_TRUE(html.contains(">Zażółć {gęślą} &lt;jaźń&gt; \\ 3</div>"));
    EXPECT_EQ(html.count("src=\"data:image/png;base64,"), 6);

    ExportRtf(*Pages, Path("a.rtf"));
    const QByteArray rtf = Read("a.rtf");
    EXPECT_TRUE(rtf.contains("Za\\u380?\\u243?\\u322?\\u263? \\{g\\u281?\\u347?l\\u261?\\} <ja\\u378?\\u324?> \\\\ 3"));
    EXPECT_EQ(rtf.count('{') - rtf.count("\\{"), rtf.count('}') - rtf.count("\\}"));

    const QStringList pictures = ExportPictures(*Pages, Path("a.jpg"));
    EXPECT_EQ(pictures, (QStringList{Path("a_Str_1.jpg"), Path("a_Str_2.jpg"), Path("a_Str_3.jpg")}));
    EXPECT_EQ(QImage(pictures[2]).width(), qRound(210 / 25.4 * 150));
}

TEST_F(ReportExport, AnExportThatFailsLeavesTheOldFile)
{
    ExportHtml(*Pages, Path("a.html"));
    const QByteArray before = Read("a.html");
    EXPECT_THROW(ExportHtml(*Pages, Path("a.html"), {{}, [](int page) { return page < 1; }}), EAbort);
    EXPECT_EQ(Read("a.html"), before);
    EXPECT_THROW(ExportPdf(*Pages, Path("brak/a.pdf")), EReportError);

    // A disk without room, as far as this program is concerned.
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    const rlimit small{4000, limit.rlim_max};
    signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &small);
    EXPECT_THROW(ExportPdf(*Pages, Path("a.html")), EReportError);
    EXPECT_THROW(ExportHtml(*Pages, Path("a.html")), EReportError);
    setrlimit(RLIMIT_FSIZE, &limit);
    EXPECT_EQ(Read("a.html"), before);
}

TEST_F(ReportExport, TextCopiedFromAPdfIsTheTextThatWasPrinted)
{
    const QString text = "Profil fluorowany, offline i Affiche, Zażółć FV-12/2026";
    TReport report;
    report.LoadFromText(
        ("<Report><Page><Data Height='9'><Memo Width='150' Height='9'>" + text + "</Memo></Data></Page></Report>")
            .toUtf8());
    report.Prepare();
    ExportPdf(*report.Pages(), Path("a.pdf"));
    EXPECT_EQ(OutputOf("pdftotext", {"-raw", Path("a.pdf"), "-"}).trimmed(), text);

    TRows rows({{"co", ftString}}, {{"Profile"}});
    TDBReportDataSet data("ds", &rows);
    report.AddDataSet(&data);
    report.LoadFromText(
        "<Report><Page><Data Height='80'><Barcode Width='60' Height='15' Text='fiolet'/>"
        "<Chart Top='20' Width='90' Height='60' DataSet='ds' Category='ds.co'><Series Value='1'/></Chart>"
        "</Data></Page></Report>");
    report.Prepare();
    ExportPdf(*report.Pages(), Path("a.pdf"));
    const QString drawn = OutputOf("pdftotext", {"-raw", Path("a.pdf"), "-"});
    EXPECT_TRUE(drawn.contains("fiolet") && drawn.contains("Profile")) << drawn.toStdString();
}
