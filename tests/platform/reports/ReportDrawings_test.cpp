#include "ReportPages.h"

#include <platform/reports/ReportExport.h>

#include <QTemporaryDir>

namespace {

/// What a scanner reads from the PDF of a label; "-" when the label shows the text instead, and says so.
QString Scanned(const QString &code, const QString &text)
{
    TReport report;
    report.OnGetValue = [&](const QString &, QVariant &value) { value = text; };
    report.LoadFromText(QString("<Report><Page PaperWidth='100' PaperHeight='50'><Data Height='25'><Barcode Width='80' "
                                "Height='25' Code='%1' Text='[V_Kod]'/></Data></Page></Report>")
                            .arg(code)
                            .toUtf8());
    report.Prepare();
    if (!report.Pages()->Problems.isEmpty())
        return report.Pages()->Page(0).Items.at(0).Kind == TPageItem::TKind::Text ? "-" : "?";
    const QTemporaryDir folder;
    ExportPdf(*report.Pages(), folder.filePath("kod.pdf"));
    OutputOf("pdftoppm", {"-r", "300", "-gray", "-singlefile", folder.filePath("kod.pdf"), folder.filePath("kod")});
    return OutputOf("zbarimg", {"--quiet", "--nodbus", "--raw", "-Supca.enable", folder.filePath("kod.pgm")}).trimmed();
}

} // namespace

TEST(ReportDrawings, AScannerReadsWhatWasGiven)
{
    const std::pair<const char *, const char *> cases[] = {
        {"EAN13", "5901234123457"},  {"EAN13", "96385074"},           {"EAN13", "036000291452"},
        {"EAN8", "96385074"},        {"EAN8", "5901234123457"},       {"UPCA", "036000291452"},
        {"ITF14", "15901234123454"}, {"Code128", "Zl-12/2026"},       {"Code39", "KP-0012/26"},
        {"Code93", "KP-0012/26"},    {"Interleaved2of5", "00123456"}, {"Codabar", "A123456B"},
        {"QR", "Łódź, ul. Żółta 5"}};
    for (const auto &[code, text] : cases)
        EXPECT_EQ(Scanned(code, text), text) << code;
    // Before the numbers of GS1-128 stands what they mean.
    for (const char *const text : {"359012341234567896", "00359012341234567896", "(00)359012341234567896"})
        EXPECT_EQ(Scanned("SSCC18", text), "00359012341234567896");
    EXPECT_EQ(Scanned("GS1-128", "(01)15901234123454(10)A12"), "011590123412345410A12");
}

TEST(ReportDrawings, WhatWouldBeReadOtherwiseGetsNoLines)
{
    const std::pair<const char *, const char *> cases[] = {{"EAN13", "5901234123450"},
                                                           {"EAN13", "590123412345"},
                                                           {"EAN13", "12345"},
                                                           {"EAN8", "9638507"},
                                                           {"EAN8", "96385070"},
                                                           {"UPCA", "03600029145"},
                                                           {"ITF14", "5901234123457"},
                                                           {"SSCC18", "35901234123456789"},
                                                           {"Code39", "kp-12"},
                                                           {"Code128", "Kraków"},
                                                           {"Interleaved2of5", "1234567"},
                                                           {"Morse", "1"}};
    for (const auto &[code, text] : cases)
        EXPECT_EQ(Scanned(code, text), "-") << code << ' ' << text;
}
