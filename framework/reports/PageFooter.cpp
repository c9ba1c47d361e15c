#include "PageFooter.h"

#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "platform/reports/TReport.h"

namespace {

constexpr double FooterRow = 3.8 * ReportMm, PageCell = 35 * ReportMm;

struct TFooterText
{
    const char *Name;
    QString Text;
    double Left, Top, Width, Letters;
    TTextLook::THAlign Align;
    bool Framed;
};

void AddText(TReportBand *band, const TFooterText &text)
{
    TMemoView *memo = band->findChild<TMemoView *>(text.Name);
    if (!memo) {
        memo = new TMemoView(band);
        memo->setObjectName(text.Name);
    }
    memo->SetBounds(text.Left, text.Top, text.Width, FooterRow);
    memo->Text = text.Text;
    memo->Look.FontSize = text.Letters;
    memo->Look.HAlign = text.Align;
    memo->Look.VAlign = TTextLook::Middle;
    if (text.Framed) {
        memo->Look.Frame = TReportLook::All;
        memo->Look.FrameWidth = 0.1;
    }
}

} // namespace

void AddPageFooter(TReport &report, const TPageFooter &footer)
{
    QString numbers = AppLanguages->TranslateOrKeep("Strona %s z %s", footer.Language);
    for (const QString value : {"[Page", "[TotalPages"})
        numbers.replace(numbers.indexOf("%s"), 2, value + (footer.LocalPageEnum ? "]" : "#]"));
    for (const TReportPage *page : report.Sheets()) {
        const double width =
            footer.Width > 0 ? footer.Width : (page->PaperWidth - page->LeftMargin - page->RightMargin) * ReportMm;
        const double top = footer.Top * ReportMm, textWidth = width - PageCell;
        for (TReportBand *band : ReportChildren<TReportBand>(page)) {
            if (band->Kind != TReportBand::PageFooter)
                continue;
            AddText(band, {"MFooterText", "[FooterText]", 0, top, textWidth, 5, TTextLook::Left, true});
            AddText(band, {"MPageCell", numbers, textWidth, top, PageCell, 7, TTextLook::Right, true});
            AddText(band, {"MReport_Signature", "[Report_Signature]", 0, top + FooterRow + 2, textWidth, 6,
                           TTextLook::Left, false});
            band->Height = std::max(band->Height, top + 2 * FooterRow + 4);
        }
    }
}

static const TSetting<bool> PrintsLogin("Wydruki", "LoginWStopceWydrukow", false);
static const TSetting<bool> PrintsFullName("Wydruki", "ImieNazwiskoWStopceWydrukow", false);

QString GetPrintingUser()
{
    QString text;
    if (User && PrintsLogin())
        text += '-' + User->GetLogin();
    if (User && PrintsFullName())
        text += " wydrukował: " + User->GetFullName();
    return text;
}

QString GetReportSignature(const TReport &report)
{
    return QString("%1 wer. %2 / VEROLAN").arg(QFileInfo(report.FileName()).completeBaseName(), report.Version);
}
