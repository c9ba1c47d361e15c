#include "ReportPrinting.h"

#include <QFileDialog>
#include <QTemporaryFile>

#include <cups/cups.h>

#include "EReportError.h"
#include "ReportExport.h"
#include "TPreparedPages.h"
#include "platform/forms/TFormDialog.h"

namespace {

constexpr int StateStopped = 5; // as IPP numbers them
constexpr int StatePrinting = 4;
constexpr double CupsLength = 100; // per millimetre

/// The printers of the print system, freed with the list.
class TDestinations
{
public:
    TDestinations() : FCount(cupsGetDests2(CUPS_HTTP_DEFAULT, &FItems)) {}
    ~TDestinations() { cupsFreeDests(FCount, FItems); }
    TDestinations(const TDestinations &) = delete;
    TDestinations &operator=(const TDestinations &) = delete;

    cups_dest_t *begin() const { return FItems; }
    cups_dest_t *end() const { return FItems + FCount; }

    /// The one of that name, or the default one.
    cups_dest_t &Find(const QString &name) const
    {
        for (cups_dest_t &item : *this)
            if (name.isEmpty() ? item.is_default != 0
                               : QString::fromUtf8(item.name).compare(name, Qt::CaseInsensitive) == 0)
                return item;
        if (name.isEmpty())
            throw EReportError(QStringLiteral("Nie ma drukarki domyślnej."));
        throw EReportError(QStringLiteral("Drukarka: %1 nie została znaleziona").arg(name));
    }

private:
    cups_dest_t *FItems = nullptr;
    int FCount;
};

struct TInfoDeleter
{
    void operator()(cups_dinfo_t *info) const { cupsFreeDestInfo(info); }
};
using TInfo = std::unique_ptr<cups_dinfo_t, TInfoDeleter>;

QString OptionOf(const cups_dest_t &item, const char *name)
{
    return QString::fromUtf8(cupsGetOption(name, item.num_options, item.options));
}

QStringList KeywordsOf(cups_dest_t &item, cups_dinfo_t *info, const char *name)
{
    QStringList words;
    ipp_attribute_t *attribute = cupsFindDestSupported(CUPS_HTTP_DEFAULT, &item, info, name);
    for (int i = 0; i < ippGetCount(attribute); ++i)
        words += QString::fromUtf8(ippGetString(attribute, i, nullptr));
    return words;
}

QString StateOf(const cups_dest_t &item)
{
    const int state = OptionOf(item, "printer-state").toInt();
    return state == StateStopped    ? QStringLiteral("zatrzymana")
           : state == StatePrinting ? QStringLiteral("drukuje")
                                    : QStringLiteral("gotowa");
}

/// Options of a job as the print system takes them.
class TJobOptions
{
public:
    ~TJobOptions() { cupsFreeOptions(FCount, FItems); }
    void Set(const char *name, const QString &value)
    {
        FCount = cupsAddOption(name, value.toUtf8().constData(), FCount, &FItems);
    }
    int Count() const { return FCount; }
    cups_option_t *Items() const { return FItems; }

private:
    cups_option_t *FItems = nullptr;
    int FCount = 0;
};

/// Pages one after another on the same paper: a job has one size and one source of it.
struct TJob
{
    int Bin;
    QSizeF Paper; // upright, in millimetres
    QList<int> Pages;
};

QList<TJob> JobsOf(const TPreparedPages &pages, const TPrintOptions &options)
{
    QList<TJob> jobs;
    const int count = options.Pages.isEmpty() ? pages.PageCount() : int(options.Pages.size());
    for (int i = 0; i < count; ++i) {
        const int page = options.Pages.isEmpty() ? i : options.Pages[i];
        const int bin = pages.Bin(page) >= 0 ? pages.Bin(page) : options.Bin;
        QSizeF paper = pages.PageSize(page) / ReportMm;
        if (paper.width() > paper.height())
            paper.transpose();
        if (jobs.isEmpty() || jobs.constLast().Bin != bin || jobs.constLast().Paper != paper)
            jobs += TJob{bin, paper, {}};
        jobs.last().Pages += page;
    }
    return jobs;
}

/// The job's paper as the printer calls it.
QString MediaOf(cups_dest_t &printer, const TJob &job)
{
    const TInfo info(cupsCopyDestInfo(CUPS_HTTP_DEFAULT, &printer));
    cups_size_t size;
    const bool known =
        info && cupsGetDestMediaBySize(CUPS_HTTP_DEFAULT, &printer, info.get(), qRound(job.Paper.width() * CupsLength),
                                       qRound(job.Paper.height() * CupsLength), 0, &size);
    const QString paper = known ? QString::fromUtf8(size.media)
                                : QStringLiteral("Custom.%1x%2mm").arg(job.Paper.width()).arg(job.Paper.height());
    const QStringList bins = job.Bin < 0 || !info ? QStringList() : KeywordsOf(printer, info.get(), CUPS_MEDIA_SOURCE);
    return job.Bin >= 0 && job.Bin < bins.size() ? paper + u',' + bins[job.Bin] : paper;
}

} // namespace

QList<TPrinter> ListPrinters()
{
    QList<TPrinter> printers;
    for (const cups_dest_t &item : TDestinations()) {
        TPrinter printer;
        printer.Name = QString::fromUtf8(item.name);
        printer.Comment = OptionOf(item, "printer-info");
        printer.Location = OptionOf(item, "printer-location");
        printer.Driver = OptionOf(item, "printer-make-and-model");
        printer.Port = OptionOf(item, "device-uri");
        printer.NetAddress = QUrl(printer.Port).host();
        printer.State = StateOf(item);
        printer.IsDefault = item.is_default != 0;
        printer.Ready = OptionOf(item, "printer-is-accepting-jobs") != QLatin1String("false");
        printers.insert(printer.IsDefault ? 0 : printers.size(), printer);
    }
    return printers;
}

TPrinterAbilities PrinterAbilities(const QString &name)
{
    const TDestinations printers;
    cups_dest_t &printer = printers.Find(name);
    const TInfo info(cupsCopyDestInfo(CUPS_HTTP_DEFAULT, &printer));
    TPrinterAbilities abilities;
    if (!info)
        return abilities;
    for (int i = 0; i < cupsGetDestMediaCount(CUPS_HTTP_DEFAULT, &printer, info.get(), 0); ++i) {
        cups_size_t size;
        if (cupsGetDestMediaByIndex(CUPS_HTTP_DEFAULT, &printer, info.get(), i, 0, &size))
            abilities.Papers +=
                {QString::fromUtf8(cupsLocalizeDestMedia(CUPS_HTTP_DEFAULT, &printer, info.get(), 0, &size)),
                 QSizeF(size.width, size.length) / CupsLength};
    }
    abilities.Bins = KeywordsOf(printer, info.get(), CUPS_MEDIA_SOURCE);
    abilities.Duplex = KeywordsOf(printer, info.get(), CUPS_SIDES).contains(CUPS_SIDES_TWO_SIDED_PORTRAIT);
    if (ipp_attribute_t *copies = cupsFindDestSupported(CUPS_HTTP_DEFAULT, &printer, info.get(), CUPS_COPIES))
        ippGetRange(copies, 0, &abilities.MaxCopies);
    ipp_attribute_t *resolutions = cupsFindDestSupported(CUPS_HTTP_DEFAULT, &printer, info.get(), "printer-resolution");
    for (int i = 0; i < ippGetCount(resolutions); ++i) {
        int y = 0;
        ipp_res_t units;
        const int x = ippGetResolution(resolutions, i, &y, &units);
        abilities.Resolutions += QStringLiteral("%1 %2").arg(x).arg(y);
    }
    return abilities;
}

void PrintPages(const TPreparedPages &pages, const TPrintOptions &options)
{
    if (!options.FileName.isEmpty()) {
        ExportPdf(pages, options.FileName, {options.Pages, options.OnProgress});
        return;
    }
    const TDestinations printers;
    cups_dest_t &printer = printers.Find(options.Printer);
    for (const TJob &part : JobsOf(pages, options)) {
        QTemporaryFile file;
        if (!file.open())
            throw EReportError(QStringLiteral("Nie można przygotować wydruku: %1").arg(file.errorString()));
        ExportPdf(pages, file, {part.Pages, options.OnProgress});
        if (!file.flush() || file.error() != QFileDevice::NoError)
            throw EReportError(QStringLiteral("Nie można przygotować wydruku: %1").arg(file.errorString()));

        TJobOptions job;
        job.Set(CUPS_COPIES, QString::number(options.Copies));
        job.Set("multiple-document-handling", options.Collate ? QStringLiteral("separate-documents-collated-copies")
                                                              : QStringLiteral("separate-documents-uncollated-copies"));
        job.Set(CUPS_SIDES,
                options.Duplex ? QStringLiteral(CUPS_SIDES_TWO_SIDED_PORTRAIT) : QStringLiteral(CUPS_SIDES_ONE_SIDED));
        job.Set("print-scaling", QStringLiteral("none"));
        job.Set(CUPS_MEDIA, MediaOf(printer, part));
        if (cupsPrintFile2(CUPS_HTTP_DEFAULT, printer.name, file.fileName().toUtf8().constData(),
                           pages.Title.toUtf8().constData(), job.Count(), job.Items()) == 0)
            throw EReportError(QStringLiteral("Drukarka %1 nie przyjęła wydruku: %2")
                                   .arg(QString::fromUtf8(printer.name), QString::fromUtf8(cupsLastErrorString())));
    }
}

namespace {

/// "1-3, 5" as places from 0; an empty text means all pages.
QList<int> PagesOf(const QString &text, int count)
{
    static const QRegularExpression range(QStringLiteral(R"(^\s*(\d{1,9})\s*(?:[-–]\s*(\d{1,9})\s*)?$)"));
    QList<int> pages;
    if (text.trimmed().isEmpty())
        return pages;
    for (const QString &part : text.split(u',')) {
        const QRegularExpressionMatch match = range.match(part);
        const int first = match.captured(1).toInt();
        const int last = match.captured(2).isEmpty() ? first : match.captured(2).toInt();
        if (first < 1 || last < first || last > count)
            throw EReportError(QStringLiteral("Podaj numery stron od 1 do %1, na przykład 1-3, 5.").arg(count));
        for (int page = first; page <= last; ++page)
            pages += page - 1;
    }
    return pages;
}

/// What stands for a file in the list of printers.
const QString IntoFile = QStringLiteral("\x1fPDF");

TChoices PrinterChoices()
{
    TChoices choices;
    for (const TPrinter &printer : ListPrinters()) {
        QStringList about{printer.Name, printer.Comment == printer.Name ? QString() : printer.Comment,
                          printer.Ready ? QString() : QStringLiteral("nie przyjmuje wydruków")};
        about.removeAll(QString());
        choices += TChoice{printer.Name, about.join(QStringLiteral(", ")), {}};
    }
    return choices << TChoice{IntoFile, QStringLiteral("Zapisz w pliku PDF"), {}};
}

} // namespace

bool AskPrintOptions(const TPreparedPages &pages, TPrintOptions &options)
{
    const TChoices printers = PrinterChoices();
    QString printer = options.Printer.isEmpty() ? printers.constFirst().Value.toString() : options.Printer;
    QString range = pages.PageCount() > 1 ? QStringLiteral("1-%1").arg(pages.PageCount()) : QStringLiteral("1");
    const auto onPaper = [&printer] { return printer != IntoFile; };
    TFormDialog dialog(QStringLiteral("Drukowanie"));
    dialog.SetForm(Form{
        Input(printer, "&Drukarka:").As(ekChoice).Choices(printers).Wide().Width(40),
        Input(range, "&Strony:").Width(20).Check([&pages](const QVariant &value) {
            PagesOf(value.toString(), pages.PageCount());
        }),
        Input(options.Copies, "&Kopie:").As(ekSpin).Range(1, 999).Enabled(onPaper),
        Input(options.Collate, "S&ortuj kopie").Enabled([&] { return onPaper() && options.Copies > 1; }),
        Input(options.Duplex, "D&wustronnie").Enabled(onPaper),
    });
    dialog.View()->EnterMovesOn = false; // most people print at once
    dialog.AddButton(QStringLiteral("Drukuj"), mrOk);
    dialog.AddButton(QStringLiteral("Anuluj"), mrCancel);
    if (dialog.exec() != mrOk)
        return false;
    options.Pages = PagesOf(range, pages.PageCount());
    options.FileName.clear();
    options.Printer = printer;
    if (onPaper())
        return true;
    options.Printer.clear();
    options.FileName = QFileDialog::getSaveFileName(QApplication::activeWindow(), QStringLiteral("Zapisz w pliku PDF"),
                                                    QString(pages.Title).replace(u'/', u'_') + QStringLiteral(".pdf"),
                                                    QStringLiteral("Dokumenty PDF (*.pdf)"));
    return !options.FileName.isEmpty();
}
