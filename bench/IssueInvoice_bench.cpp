#include <gtest/gtest.h>

#include "TBench.h"
#include "TStart.h"

#include "documents/buffer/E_OpngE.h"
#include "documents/buffer/E_OppoE.h"
#include "support/TTestClerk.h"

using namespace TTestClerk;

namespace {

/// The register of documents, and a clerk who writes invoices with two positions by her keys alone.
class TOffice
{
public:
    TOffice()
    {
        FMain.MergeChild(FRegister.get());
        SqlWork->ExecSQL("UPDATE kontrah SET no_limit = 1 WHERE Symbol = 'WIELBUD'");
    }

    /// From "Nowy" to the saved document, in round trips to the server.
    int IssueInvoice()
    {
        int before = 0, trips = 0;
        ExpectWizard(FClerk, {"Sprzedaż towarów", "Faktura VAT", "2"});
        const Next<TEOpngE> header([&](TEOpngE &window) {
            const Next<TEOppoE> typing([](TEOppoE &positions) {
                Keys(positions, "SRU-0001\n2\n10\n\nSRU-0002\n3\n10\n\n");
                TTestUser::Key(positions, Qt::Key_F10, Qt::ControlModifier);
            });
            Keys(window, "wielbud");
            WaitForPause(window);
            Keys(window, "\n");
            WaitForPause(window);
            TTestUser::TurnTo(window);
            FClerk.Expect([&](QDialog &question) { // whether to print it: it is saved
                trips = RoundTrips() - before - 1;
                TTestUser::Press(question, "Nie");
            });
            TTestCard::Save(window);
        });
        TTestUser::TurnTo(FMain);
        before = RoundTrips();
        TTestUser::Key(FMain, Qt::Key_N, Qt::ControlModifier);
        return trips;
    }

private:
    const TStart FProgram;
    TTestUser FClerk;
    TParentAppForm &FMain = *TParentAppForm::Instance();
    const std::unique_ptr<TFormMerge> FRegister{AppCenter->Find(siSprzedaz)->NewWindow()};
};

double Trips()
{
    TOffice office;
    office.IssueInvoice(); // what is read once a day
    return office.IssueInvoice();
}

const TBench Issuing("from a new invoice to the saved one with two positions, round trips to the server", 1, Trips,
                     [] { return 60; });

} // namespace
