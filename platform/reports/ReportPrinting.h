#pragma once

#include <QList>
#include <QSizeF>
#include <QString>
#include <QStringList>

#include <functional>

class TPreparedPages;

/// A printer as the print system lists it.
struct TPrinter
{
    QString Name;
    QString Comment;
    QString Location;
    QString Driver;
    QString Port;       // its address in the print system
    QString NetAddress; // host name or IP address, empty for a local one
    QString State;
    bool IsDefault = false;
    bool Ready = false; // accepts jobs
};

/// What a printer can do. Lists are empty when it does not tell.
struct TPrinterAbilities
{
    struct TPaper
    {
        QString Name;
        QSizeF Size; // millimetres
    };
    QList<TPaper> Papers;
    QStringList Bins;
    QStringList Resolutions;
    bool Duplex = false;
    int MaxCopies = 1;
};

/// Every printer, the default one first. Empty also when there is no print system.
QList<TPrinter> ListPrinters();
/// Raises EReportError when the printer is gone.
TPrinterAbilities PrinterAbilities(const QString &printer);

struct TPrintOptions
{
    QString Printer;  // empty for the default one
    QString FileName; // a PDF file to print into instead
    int Copies = 1;
    bool Collate = true;
    bool Duplex = false;
    int Bin = -1;     // of pages that name none; a place in the printer's list
    QList<int> Pages; // places from 0; empty for all
    std::function<bool(int page)> OnProgress;
};

/// Hands the pages to a printer; EReportError when it is gone or refuses them.
void PrintPages(const TPreparedPages &pages, const TPrintOptions &options);
/// Lets people choose printer, pages and copies; false when they change their mind.
bool AskPrintOptions(const TPreparedPages &pages, TPrintOptions &options);
