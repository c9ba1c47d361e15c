#pragma once

#include <QStringList>

#include <memory>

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
    pmMail = 8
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
};

/// Finished pages, and the template that says how they want to be printed.
struct TPrintout
{
    TFRCollectorItem Item;
    std::shared_ptr<TPreparedPages> Pages;
};

/// Finished pages leave the program here.
class TPrintOutput
{
public:
    /// False when the user gave up.
    bool Output(const TPrintout &printout, TPresentMode mode);

    int PrintedCount = 0; // documents that a printer has taken
    QStringList Files;    // that were written

private:
    bool Print(const TPrintout &printout);
    void Export(const TPrintout &printout, TPresentMode mode);
    QString ExportName(const TFRCollectorItem &item, const QString &ending) const;
};

/// The company wants printers to make the copies; otherwise each is a document of its own, with its own page numbers.
bool PrinterMakesCopies();
