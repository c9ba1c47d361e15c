#pragma once

#include <QStringList>

#include <functional>
#include <memory>
#include <optional>

#include "PrintObject.h"
#include "TPrintParams.h"

class TPreparedPages;

/// Where a printout goes.
enum TPresentMode {
    pmPrint = 0,
    pmPreview = 1,
    pmPict = 2,
    pmPDF = 3,
    pmHTML = 4,
    pmRTF = 5,
    pmNone = 7, // as the whole printout does
    pmMail = 8,
    pmToDB = 9 // as a PDF into the store of documents
};

/// What happens to a template of a printout, in this order. Those whose pages follow another's go out with it, and
/// hear nothing of the output.
enum TCollectorEvent {
    ceBeforeLoad = 0,
    ceBeforePrepare = 2,
    ceLoaded = 1,
    ceAfterPrepare = 3,
    ceBeforeOutput = 4,
    ceAfterOutput = 5 // only when something came out
};

/// One template of a printout: how it is filled and printed.
struct TFRCollectorItem
{
    QString FileName;           // of the template, with its path
    QString Descr;              // told while it is being made
    int Part = 0;               // its place in the printout, from 0; files are numbered by it
    int Copies = 1;             // 0: not printed
    bool PrintWithPrev = false; // its pages follow those of the item before
    TPresentMode PresentMode = pmNone;

    QString PrinterName; // empty for the default one
    int Podajnik = -1;   // paper source from 0; -1 leaves it to the template
    bool Landscape = false;
    bool ShowDialogBeforePrint = true;

    bool PageFooterAutoCreate = true;
    double PageFooterTop = 10; // millimetres
    bool LocalPageEnum = false;

    QString Sekcja;
    int RodzajObj = -1;
    TPrintParams Params;        // known to the template by their names
    QString SygnaturaDodatkowa; // added to the template's signature
    QString FrxExportBaseName = QStringLiteral("Plik");
    bool AddToDoc = false; // its PDF is kept with the print object
};

using TFRCollectorItemPrintEvent = std::function<void(TFRCollectorItem &item, TCollectorEvent event)>;

/// Finished pages, and the template that says how they want to be printed.
struct TPrintout
{
    TFRCollectorItem Item;
    std::shared_ptr<TPreparedPages> Pages;
    // Pages may wait for others, until their presenter has gone on to the next record or is no more.
    std::optional<TPresentRep_ExternalShell> Record = {};
    std::weak_ptr<TFRCollectorItemPrintEvent> Listener = {};

    /// With its record as the print object.
    void DoEvent(TCollectorEvent event);
};

/// Finished pages leave the program here.
class TPrintOutput
{
public:
    /// False when the user gave up.
    bool Output(TPrintout printout, TPresentMode mode);

    int PrintedCount = 0; // documents that a printer has taken
    QStringList Files;    // that were written

private:
    bool Deliver(const TPrintout &printout, TPresentMode mode);
    bool Print(const TPrintout &printout);
    void Export(const TPrintout &printout, TPresentMode mode);
    QString ExportName(const TFRCollectorItem &item, const QString &ending) const;
};

/// The company wants printers to make the copies; otherwise each is a document of its own, with its own page numbers.
bool PrinterMakesCopies();
