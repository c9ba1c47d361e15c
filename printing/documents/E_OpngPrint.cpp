#include "E_OpngPrint.h"

#include "framework/forms/TEOkCancelDlg.h"
#include "reports/print/TFRCollector.h"

namespace {

const char *const PrintingTitle = "Drukowanie dokumentów";
constexpr int MostCopies = 99;

class TEOpngPrint : public TEOkCancelDlg
{
public:
    explicit TEOpngPrint(TPrintCopies &copies) : TEOkCancelDlg(PrintingTitle)
    {
        SetForm(Form{Group{"Dokument", Input(copies.PrintsDocument, "Drukować dokument ?"),
                           CopiesField(copies.Document, copies.PrintsDocument)},
                     Group{"Dokument Magazynowy", Input(copies.PrintsWarehouse, "Drukować dokument magazynowy ?"),
                           CopiesField(copies.Warehouse, copies.PrintsWarehouse)}});
    }

private:
    static TFormElement CopiesField(int &copies, const bool &prints)
    {
        return Input(copies, "Liczba kopii:").As(ekSpin).Range(0, MostCopies).Enabled([&prints] { return prints; });
    }
};

/// One section while it is being decided about.
struct TChosenSection
{
    bool Prints;
    int Copies;
};

class TSTZTMGPrintPresentDlg : public TEOkCancelDlg
{
public:
    TSTZTMGPrintPresentDlg(const TFRCollector &collector, std::vector<TChosenSection> &chosen)
        : TEOkCancelDlg(PrintingTitle)
    {
        Form form{Text("Ustaw drukowanie sekcji ...").Heading()};
        for (size_t i = 0; i < chosen.size(); ++i) {
            TChosenSection &section = chosen[i];
            // What is ticked is meant to be printed.
            const auto follow = [this, &section] {
                section.Copies = section.Prints ? qMax(section.Copies, 1) : 0;
                View()->Refresh();
            };
            form.Children.push_back(
                Group{collector.Items[i].Descr,
                      Row{Input(section.Prints, "Czy drukować dokument ?").OnChange(follow),
                          Input(section.Copies, "Liczba kopii:").As(ekSpin).Range(0, MostCopies).Enabled([&section] {
                              return section.Prints;
                          })}});
        }
        SetForm(form);
    }
};

} // namespace

bool EditPrintCopies(TPrintCopies &copies)
{
    TPrintCopies edited = copies;
    if (!TEOpngPrint(edited).Execute())
        return false;
    copies = edited;
    if (!copies.PrintsDocument)
        copies.Document = 0;
    if (!copies.PrintsWarehouse)
        copies.Warehouse = 0;
    return true;
}

bool EditCollectorCopies(TFRCollector &collector)
{
    std::vector<TChosenSection> chosen;
    for (const TFRCollectorItem &item : collector.Items)
        chosen.push_back({item.Copies > 0, item.Copies});
    if (!TSTZTMGPrintPresentDlg(collector, chosen).Execute())
        return false;
    for (size_t i = 0; i < chosen.size(); ++i)
        collector.Items[i].Copies = chosen[i].Prints ? chosen[i].Copies : 0;
    return true;
}
