#include "TPrintOutput.h"

#include "framework/props/JClasses.h"
#include "framework/props/TDRegOvra.h"
#include "framework/reports/TPrintProgress.h"
#include "framework/reports/TPrintViewer.h"
#include "platform/reports/ReportExport.h"
#include "platform/reports/ReportPrinting.h"

static const QString OutputSettings = QStringLiteral("Wydruki\\FR");

bool PrinterMakesCopies()
{
    return SettingsRegistry && SettingsRegistry->ReadInteger("Tryb_Laczenia_Wydrukow", 1, OutputSettings) == -1;
}

bool TPrintOutput::Output(const TPrintout &printout, TPresentMode mode)
{
    if (mode == pmPrint)
        return Print(printout);
    if (mode == pmPreview) {
        TPrintViewer viewer(printout.Item.PrinterName);
        const bool shown = viewer.Show(printout.Pages);
        PrintedCount += viewer.PrintedCount();
        return shown;
    }
    Export(printout, mode);
    return true;
}

static bool HasPrinter(const QString &name)
{
    const QList<TPrinter> printers = ListPrinters();
    return std::any_of(printers.begin(), printers.end(), [&](const TPrinter &printer) {
        return name.isEmpty() ? printer.IsDefault : printer.Name.compare(name, Qt::CaseInsensitive) == 0;
    });
}

/// Who misses his printer chooses another one: what he prints may not fit, or not belong, on the default one.
bool TPrintOutput::Print(const TPrintout &printout)
{
    TPrintOptions options;
    options.Printer = printout.Item.PrinterName;
    options.Copies = PrinterMakesCopies() ? printout.Item.Copies : 1;
    const bool found = HasPrinter(options.Printer);
    if (!found) {
        DBScreenApp->ShowWarning(options.Printer.isEmpty()
                                     ? QStringLiteral("Domyślna drukarka zniknęła?")
                                     : QString("Drukarka: %1 nie została znaleziona").arg(options.Printer));
        options.Printer.clear();
    }
    const bool always =
        SettingsRegistry && SettingsRegistry->ReadBool("Zawsze_wymuszaj_pytanie_o_drukarke", false, OutputSettings);
    if ((!found || always || printout.Item.ShowDialogBeforePrint) && !AskPrintOptions(*printout.Pages, options))
        return false;
    TPrintProgress progress("Drukowanie...");
    options.OnProgress = progress.TellPages("Drukuje stronę");
    PrintPages(*printout.Pages, options);
    ++PrintedCount;
    return true;
}

void TPrintOutput::Export(const TPrintout &printout, TPresentMode mode)
{
    TPrintProgress progress("Zapis do pliku");
    const TExportOptions options{.Pages = {}, .OnProgress = progress.TellPages("Strona")};
    if (mode == pmPict) {
        constexpr int sharp = 150; // dots per inch
        Files += ExportPictures(*printout.Pages, ExportName(printout.Item, ".jpg"), sharp, options);
        return;
    }
    static const struct
    {
        TPresentMode Mode;
        const char *Ending;
        void (*Write)(const TPreparedPages &pages, const QString &fileName, const TExportOptions &options);
    } formats[] = {{pmPDF, ".pdf", ExportPdf}, {pmHTML, ".html", ExportHtml}, {pmRTF, ".rtf", ExportRtf}};
    for (const auto &format : formats) {
        if (format.Mode != mode)
            continue;
        const QString name = ExportName(printout.Item, format.Ending);
        format.Write(*printout.Pages, name, options);
        Files += name;
    }
}

/// "Plik_p1.pdf". A name that the user chose himself stays as it is for the first file.
QString TPrintOutput::ExportName(const TFRCollectorItem &item, const QString &ending) const
{
    const QString &base = item.FrxExportBaseName;
    const bool chosen = base.endsWith(ending, Qt::CaseInsensitive);
    if (chosen && Files.isEmpty())
        return base;
    return (chosen ? base.chopped(ending.size()) : base) + (ending == ".pdf" ? "_p" : "_") +
           QString::number(item.Part + 1) + ending;
}
