#include "TFRCollector.h"

#include <QVariantList>

#include "framework/data/SqlWork.h"
#include "framework/props/Files.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/props/Texts.h"
#include "framework/reports/PageFooter.h"
#include "framework/reports/TPrintProgress.h"
#include "framework/reports/TPrintViewer.h"
#include "platform/reports/TReport.h"

#include "CompanyLogo.h"
#include "TPresentAgent.h"

static const TSetting<bool> UsesOwnMargins("Wydruki\\FR", "Niestandardowe marginesy", false);

static const QString PrintSettings = QStringLiteral("Wydruki\\FR");

TFRCollector::TFRCollector(IReportOwner &owner)
    : FOwner(owner),
      FListener(std::make_shared<TFRCollectorItemPrintEvent>(
          [&owner](TFRCollectorItem &item, TCollectorEvent event) { owner.CollectorItemEvent(item, event); }))
{
}

int TFRCollector::IndexOfSekcja(const QString &sekcja) const
{
    int index = int(Items.size()) - 1;
    while (index >= 0 && Items[index].Sekcja != sekcja)
        --index;
    return index;
}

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
    FOutput.Files.clear();
    bool done = false;
    for (const TJob &job : Jobs(mode)) {
        if (!RunNow) {
            PresentAgent.Add(Prepare(job));
            done = true;
        } else if (job.Mode == pmPreview) {
            done = Preview(job) || done;
        } else {
            done = FOutput.Output(Prepare(job), job.Mode) || done;
        }
    }
    return done;
}

void TFRCollector::Fill(const TJob &job, TReport &report)
{
    const auto leave = qScopeGuard([this] { FCurrent = nullptr; });
    bool append = false;
    for (TFRCollectorItem *const item : job.Items) {
        FCurrent = item;
        FOwner.CollectorItemEvent(*item, ceBeforeLoad);
        FOwner.CollectorItemEvent(*item, ceBeforePrepare);
        Load(*item, report);
        const int times = PrinterMakesCopies() ? 1 : item->Copies;
        for (int i = 0; i < times; ++i)
            report.Prepare(std::exchange(append, true));
        FOwner.CollectorItemEvent(*item, ceAfterPrepare);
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
    PlaceLogo(report);
    FOwner.CollectorItemEvent(item, ceLoaded);
    FOwner.DoBeforePrepareReport(item, report);
}

/// Printouts of later versions of the program may ask for things that an older template lacks.
void TFRCollector::CheckVersion(const TReport &report) const
{
    const QString name = QFileInfo(report.FileName()).fileName();
    const int wanted = SqlWork->GetIntegerValue({"SELECT PresVer FROM system_files WHERE FileName = ?", name});
    if (!report.Version.isEmpty() && report.Version.section('.', 0, 0).toInt() < wanted)
        DBScreenApp->ShowWarning(QString("Szablon wydruku (%1) wymaga nowszej wersji pliku (szablonu).\n"
                                         "Bieżąca wersja wydruku może nie działać prawidłowo.")
                                     .arg(name));
}

/// Margins are the template's, or those the company has set for its printers.
void TFRCollector::ApplyPaper(const TFRCollectorItem &item, TReport &report) const
{
    const bool ownMargins = SettingsRegistry && !item.Params.IsOn("DomysleMarginesy") && UsesOwnMargins();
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

/// The first page is there before the others are made.
bool TFRCollector::Preview(const TJob &job)
{
    TReport report;
    TFRCollectorItem &first = *job.Items.front();
    TPrintViewer viewer(first.PrinterName);
    const bool shown = viewer.Show(report, [&] {
        Fill(job, report);
        FOwner.CollectorItemEvent(first, ceBeforeOutput); // only now can it be printed or saved
    });
    FOutput.PrintedCount += viewer.PrintedCount();
    FOutput.Files += viewer.Files();
    if (shown)
        FOwner.CollectorItemEvent(first, ceAfterOutput);
    return shown;
}

TPrintout TFRCollector::Prepare(const TJob &job)
{
    TReport report;
    TPrintProgress progress(job.Mode == pmPrint || job.Mode == pmPreview ? "Przygotowanie stron do wydruku"
                                                                         : "Przygotowanie stron do eksportu");
    report.OnProgress = [&](int pages) {
        return progress.Tell(QString("%1, strona %2").arg(FCurrent->Descr).arg(pages));
    };
    Fill(job, report);
    TPrintout printout{*job.Items.front(), report.Pages(), {}, FListener};
    if (CurrentPrintObject)
        printout.Record.emplace(*CurrentPrintObject);
    return printout;
}
