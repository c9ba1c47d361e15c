#include "TPrintOutput.h"

#include <QTemporaryDir>

#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/reports/TPrintProgress.h"
#include "framework/reports/TPrintViewer.h"
#include "platform/reports/EReportError.h"
#include "platform/reports/ReportExport.h"
#include "platform/reports/ReportPrinting.h"

static const TSetting<int> JoiningMode("Wydruki\\FR", "Tryb_Laczenia_Wydrukow", 1);
static const TSetting<bool> AlwaysAsksForPrinter("Wydruki\\FR", "Zawsze_wymuszaj_pytanie_o_drukarke", false);

bool PrinterMakesCopies()
{
    return JoiningMode() == -1;
}

void TPrintout::DoEvent(TCollectorEvent event)
{
    const QScopedValueRollback<const IDBExtRecord *> current(CurrentPrintObject, Record ? &*Record : nullptr);
    if (const auto listener = Listener.lock())
        (*listener)(Item, event);
}

// ---- The store of documents

static QString PdfName(const TFRCollectorItem &item)
{
    return QString("%1_p%2.pdf").arg(QFileInfo(item.FrxExportBaseName).fileName()).arg(item.Part + 1);
}

static void Store(const TPrintout &printout)
{
    if (!PrintStore || !printout.Record)
        throw EReportError("Tego wydruku nie można zapisać w dokumentach.");
    QBuffer pdf;
    pdf.open(QIODevice::WriteOnly);
    ExportPdf(*printout.Pages, pdf);
    PrintStore->StorePrintedPdf(*printout.Record, pdf.data(), PdfName(printout.Item), printout.Item.Descr);
}

static bool IsAttached(const TPrintout &printout)
{
    return printout.Item.AddToDoc && printout.Record && PrintStore;
}

static const TSetting<bool> KeepsPrintedOriginals("", "DodajDoDokumentowPDFPoWydruku", false);

static void AttachOriginal(const TPrintout &printout)
{
    if (!IsAttached(printout) || printout.Item.Sekcja != "ORG" || !KeepsPrintedOriginals())
        return;
    const QTemporaryDir folder;
    const QString file = folder.filePath(PdfName(printout.Item));
    ExportPdf(*printout.Pages, file);
    PrintStore->AttachFiles(*printout.Record, {file});
}

// ---- Printers, the screen and files

bool TPrintOutput::Output(TPrintout printout, TPresentMode mode)
{
    printout.DoEvent(ceBeforeOutput);
    if (!Deliver(printout, mode))
        return false;
    printout.DoEvent(ceAfterOutput);
    return true;
}

bool TPrintOutput::Deliver(const TPrintout &printout, TPresentMode mode)
{
    if (mode == pmPrint)
        return Print(printout);
    if (mode == pmPreview) {
        TPrintViewer viewer(printout.Item.PrinterName);
        const bool shown = viewer.Show(printout.Pages);
        PrintedCount += viewer.PrintedCount();
        Files += viewer.Files();
        return shown;
    }
    if (mode == pmToDB)
        Store(printout);
    else
        Export(printout, mode);
    if (mode == pmPDF && IsAttached(printout))
        PrintStore->AttachFiles(*printout.Record, {Files.constLast()});
    return true;
}

static bool HasPrinter(const QList<TPrinter> &printers, const QString &name)
{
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
    const QList<TPrinter> printers = ListPrinters();
    const bool found = HasPrinter(printers, options.Printer);
    if (!found) {
        DBScreenApp->ShowWarning(
            !options.Printer.isEmpty() ? QString("Drukarka: %1 nie została znaleziona").arg(options.Printer)
            : printers.isEmpty() ? "Na tym komputerze nie ma żadnej drukarki. Dokument można zapisać w pliku PDF."
                                 : "Domyślna drukarka zniknęła?");
        options.Printer.clear();
    }
    const bool always = AlwaysAsksForPrinter();
    if ((!found || always || printout.Item.ShowDialogBeforePrint) && !AskPrintOptions(*printout.Pages, options))
        return false;
    TPrintProgress progress("Drukowanie...");
    options.OnProgress = progress.TellPages("Drukuje stronę");
    PrintPages(*printout.Pages, options);
    ++PrintedCount;
    AttachOriginal(printout);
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
