#pragma once

#include <QString>

class TReport;

/// What stands at the foot of every printout.
struct TPageFooter
{
    double Top = 10;            // in the page's footer band, millimetres
    bool LocalPageEnum = false; // pages are counted anew for each document
    QString Language = {};      // of the page numbers
    double Width = 0;           // in 1/96 inch; 0 is that of the page
};

/// Puts who printed what, the number of the page and the signature of the template into the footer of every page that
/// has one.
void AddPageFooter(TReport &report, const TPageFooter &footer);

/// Who is printing, as far as the company wants it to be told: "-login wydrukował: Full Name".
QString GetPrintingUser();

/// Which template this is: its name, version and maker.
QString GetReportSignature(const TReport &report);
