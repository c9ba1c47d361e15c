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
            if (!RAutoPresentRep->PresentObject(
                    {}, FInvoice,
                    "PrintMode=PDF;PrintWithNoDialogs=1;ExportFilename=faktura;OutputPath=" + FFolder.path()))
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

/// Five hundred in a row, printed once for all runs of both figures.
struct TSeries
{
    static constexpr int Count = 500, Block = 20;

    TSeries()
    {
        TPrintedInvoice invoice;
        double before = 0;
        for (int i = 0; i < Count; ++i) {
            if (i == Block)
                before = HeldMegabytes();
            Times.push_back(invoice.Print());
        }
        Growth = HeldMegabytes() - before;
    }

    /// The fastest of twenty printouts that follow each other. The two ends lie far apart, and the machine may have
    /// been busy at one of them.
    double Fastest(int first) const { return *std::min_element(Times.begin() + first, Times.begin() + first + Block); }

    std::vector<double> Times;
    double Growth;
};

const TSeries &Series()
{
    static const TSeries series;
    return series;
}

/// Each run compares twenty of the last ones with twenty of the first.
double LastOfSeries()
{
    static int run = 0;
    return Series().Fastest(TSeries::Count - ++run * TSeries::Block);
}

double FirstOfSeries()
{
    static int run = 0;
    return Series().Fastest(run++ * TSeries::Block);
}

const TBench PrintTrips("an invoice to PDF, round trips to the server", 1, Trips, [] { return 20; });
const TBench Last("the last invoices of 500 to PDF against the first, ms", 1.2, LastOfSeries, FirstOfSeries);
const TBench Memory(
    "500 invoices to PDF, growth in MB", 1, [] { return Series().Growth; }, [] { return 2; });

} // namespace
