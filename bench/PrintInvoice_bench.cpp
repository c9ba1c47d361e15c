#include "TBench.h"
#include "TStart.h"

#include <QTemporaryDir>

#include "documents/sales/D_Sprzedaz.h"
#include "platform/data/TSQLDataSet.h"
#include "reports/print/TRAutoPresentRep.h"

namespace {

/// The office has just sold twenty services, and makes PDFs of that invoice.
class TPrintedInvoice
{
public:
    TPrintedInvoice()
    {
        TDSprzedaz sale;
        sale.NewDocument({.Kind = dkFaktura,
                          .KontrGUID = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'WIELBUD'"),
                          .SourceWarehouse = 1});
        const auto services = SqlWork->OpenQuery("SELECT GUID FROM TowrNg WHERE usluga = 1 ORDER BY idn LIMIT 1");
        for (int i = 0; i < 20; ++i)
            sale.AddPosition((*services)["GUID"]->AsString(), 1 + i, 100);
        if (!sale.GetDocObject().ApplyChanges())
            throw EError("The document was not saved.");
        FInvoice = sale.GetDocObject().GetHeaderGUID();
        Print(); // settings are read once
    }

    double Print()
    {
        return Milliseconds([this] {
            if (!RAutoPresentRep->PresentObject({}, FInvoice,
                                                "PrintMode=PDF;PrintWithNoDialogs=1;ExportFilename=faktura;OutputPath=" +
                                                    FFolder.path()))
                throw EError("The document was not printed.");
        });
    }

private:
    const TStart FProgram;
    const QTemporaryDir FFolder;
    QString FInvoice;
};

double Trips()
{
    TPrintedInvoice invoice;
    const int before = RoundTrips();
    invoice.Print();
    return RoundTrips() - before - 1;
}

/// The mean of so many, after as many others.
double Mean(int after)
{
    TPrintedInvoice invoice;
    for (int i = 0; i < after; ++i)
        invoice.Print();
    double sum = 0;
    for (int i = 0; i < 20; ++i)
        sum += invoice.Print();
    return sum / 20;
}

double Growth()
{
    TPrintedInvoice invoice;
    for (int i = 0; i < 20; ++i)
        invoice.Print();
    const double before = HeldMegabytes();
    for (int i = 0; i < 480; ++i)
        invoice.Print();
    return HeldMegabytes() - before;
}

const TBench PrintTrips("an invoice to PDF, round trips to the server", 1, Trips, [] { return 20; });
const TBench Series("an invoice to PDF after 480 others, ms", 1.2, [] { return Mean(480); }, [] { return Mean(0); });
const TBench Memory("500 invoices to PDF, growth in MB", 1, Growth, [] { return 2; });

} // namespace
