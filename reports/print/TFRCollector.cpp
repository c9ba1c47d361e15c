#include "TFRCollector.h"

#include "framework/data/SqlWork.h"
#include "framework/props/Files.h"
#include "framework/props/JClasses.h"
#include "framework/props/TDRegOvra.h"
#include "framework/props/Texts.h"
#include "platform/reports/ReportExport.h"
#include "platform/reports/ReportPrinting.h"
#include "platform/reports/TReport.h"

#include "framework/reports/PageFooter.h"
#include "framework/reports/TPrintViewer.h"

static const QString PrintSettings = QStringLiteral("Wydruki\\FR");

std::vector<TFRCollector::TJob> TFRCollector::Jobs(TPresentMode mode)
{
    std::vector<TJob> jobs;
    for (TFRCollectorItem &item : Items) {
        if (item.Copies <= 0)
            continue;
        if (!item.PrintWithPrev || jobs.empty())
            jobs.push_back({{}, item.PresentMode == pmNone ? mode : item.PresentMode});
        jobs.back().Items.push_back(&item);
    }
    return jobs;
}

bool TFRCollector::Execute(TPresentMode mode)
{
    FFiles.clear();
    bool done = false;
    for (const TJob &job : Jobs(mode))
        done = Output(job) || done;
    return done;
}

/// Copies are separate documents, each with its own page numbers, unless the company wants the printer to make them.
static bool PrinterMakesCopies()
{
    return SettingsRegistry && SettingsRegistry->ReadInteger("Tryb_Laczenia_Wydrukow", 1, PrintSettings) == -1;
}

void TFRCollector::Fill(const TJob &job, TReport &report)
{
    const auto leave = qScopeGuard([this] { FCurrent = nullptr; });
    bool append = false;
    for (TFRCollectorItem *const item : job.Items) {
        FCurrent = item;
        Load(*item, report);
        const int times = PrinterMakesCopies() ? 1 : item->Copies;
        for (int i = 0; i < times; ++i)
            report.Prepare(std::exchange(append, true));
    }
}

void TFRCollector::Load(TFRCollectorItem &item, TReport &report)
{
    report.LoadFromFile(item.FileName);
    CheckVersion(report);
    report.ClearDataSets();
    for (TReportDataSet *const dataSet : FOwner.ReportDataSets())
        report.AddDataSet(dataSet);
    for (const QString &function : FOwner.ReportFunctions())
        report.AddFunction(function);
    report.OnUserFunction = [this](const QString &name, const QVariantList &arguments) {
        return FOwner.CallScriptFunction(name, arguments);
    };
    report.OnGetValue = [this, &item, &report](const QString &name, QVariant &value) {
        if (name.compare(u"Report_Signature", Qt::CaseInsensitive) == 0)
            value = ConcatWithSeparator(GetReportSignature(report), item.SygnaturaDodatkowa, " - ");
        FOwner.GetVariable(name, value);
        FOwner.GetReportValue(name, value);
    };
    report.OnFindFile = [](const QString &name) { return FindReportFile(name, false, true); };
    if (item.PageFooterAutoCreate)
        AddPageFooter(report, {item.PageFooterTop, item.LocalPageEnum, AppLanguages->TargetLanguage});
    ApplyPaper(item, report);
    FOwner.DoBeforePrepareReport(item, report);
}

/// Printouts of later versions of the program may ask for things that an older template lacks.
void TFRCollector::CheckVersion(const TReport &report) const
{
    const QString name = QFileInfo(report.FileName()).fileName();
    const int wanted = SqlWork->GetIntegerValue({"SELECT PresVer FROM system_files WHERE FileName = ?", name});
    if (report.Version.section('.', 0, 0).toInt() < wanted)
        DBScreenApp->ShowWarning(QString("Szablon wydruku (%1) wymaga nowszej wersji pliku (szablonu).\n"
                                         "Bieżąca wersja wydruku może nie działać prawidłowo.")
                                     .arg(name));
}

/// Margins are the template's, or those the company has set for its printers.
void TFRCollector::ApplyPaper(const TFRCollectorItem &item, TReport &report) const
{
    const bool ownMargins = SettingsRegistry && !item.Params.IsOn("DomysleMarginesy") &&
                            SettingsRegistry->ReadBool("Niestandardowe marginesy", false, PrintSettings);
    for (TReportPage *const page : report.Sheets()) {
        if (item.Landscape)
            page->SetOrientation(TReportPage::Landscape);
        if (item.Podajnik >= 0)
            page->Bin = item.Podajnik;
        if (!ownMargins)
            continue;
        for (const auto &[name, margin] : {std::pair("Wysokosc gornego marginesu", &page->TopMargin),
                                           {"Wysokosc dolnego marginesu", &page->BottomMargin},
                                           {"Wysokosc lewego marginesu", &page->LeftMargin},
                                           {"Wysokosc prawego marginesu", &page->RightMargin}})
            *margin = SettingsRegistry->ReadFloat(name, TDecimal::FromDouble(*margin, 2), PrintSettings).ToDouble();
    }
}

bool TFRCollector::Output(const TJob &job)
{
    TReport report;
    if (job.Mode == pmPreview) {
        TPrintViewer viewer(job.Items.front()->PrinterName);
        const bool shown = viewer.Show(report, [&] { Fill(job, report); });
        FPrinted += viewer.PrintedCount();
        return shown;
    }
    DBScreenApp->ProgressStart(akStopwatch, job.Mode == pmPrint ? "Przygotowanie stron do wydruku"
                                                                : "Przygotowanie stron do eksportu");
    DBScreenApp->ProgressShowBar(false);
    DBScreenApp->ProgressSetCancelVisible(true);
    const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
    report.OnProgress = [&](int pages) {
        DBScreenApp->ProgressText(QString("%1, strona %2").arg(FCurrent->Descr).arg(pages));
        DBScreenApp->ProcessMessages();
        return !DBScreenApp->ProgressCancelled();
    };
    Fill(job, report);
    if (job.Mode == pmPrint)
        return Print(job, *report.Pages());
    Export(job, *report.Pages());
    return true;
}

bool TFRCollector::Print(const TJob &job, const TPreparedPages &pages)
{
    const TFRCollectorItem &first = *job.Items.front();
    TPrintOptions options;
    options.Printer = first.PrinterName;
    options.Copies = PrinterMakesCopies() ? first.Copies : 1;
    DBScreenApp->ProgressEnd();
    if (first.ShowDialogBeforePrint && !AskPrintOptions(pages, options))
        return false;
    PrintPages(pages, options);
    ++FPrinted;
    return true;
}

void TFRCollector::Export(const TJob &job, const TPreparedPages &pages)
{
    const TFRCollectorItem &item = *job.Items.front();
    if (job.Mode == pmPict) {
        FFiles += ExportPictures(pages, ExportName(item, ".jpg"));
        return;
    }
    static const struct
    {
        TPresentMode Mode;
        const char *Ending;
        void (*Write)(const TPreparedPages &pages, const QString &fileName, const TExportOptions &options);
    } formats[] = {{pmPDF, ".pdf", ExportPdf}, {pmHTML, ".html", ExportHtml}, {pmRTF, ".rtf", ExportRtf}};
    for (const auto &format : formats) {
        if (format.Mode != job.Mode)
            continue;
        FFiles += ExportName(item, format.Ending);
        format.Write(pages, FFiles.back(), {});
    }
}

/// "Plik_p1.pdf". A name that the user chose himself stays as it is for the first file.
QString TFRCollector::ExportName(const TFRCollectorItem &item, const QString &ending) const
{
    const QString &base = item.FrxExportBaseName;
    const bool chosen = base.endsWith(ending, Qt::CaseInsensitive);
    if (chosen && FFiles.isEmpty())
        return base;
    return (chosen ? base.chopped(ending.size()) : base) + (ending == ".pdf" ? "_p" : "_") +
           QString::number(item.Part + 1) + ending;
}
