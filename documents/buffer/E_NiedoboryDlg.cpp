#include "E_NiedoboryDlg.h"

#include "documents/settings/C_OPNGInfo.h"
#include "framework/grids/TGridList.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TFormDialog.h"

namespace {

constexpr std::pair<const char *, const char *> ShortageColumns[]{{"LP", "L.p."},
                                                                  {"towrsymb", "Symbol"},
                                                                  {"towrnazwa", "Nazwa"},
                                                                  {"magazyn", "Magazyn"},
                                                                  {"ilosc_przed", "Ilość przed"},
                                                                  {"roznica", "Różnica"},
                                                                  {"ilosc_po", "Ilość po"}};

class TENiedoboryDlg : public TFormDialog
{
public:
    TENiedoboryDlg(TClientDataSet &shortages, bool silent) : TFormDialog("Niedobory"), FSource(nullptr, &shortages)
    {
        std::vector<TFormElement> columns;
        for (const auto &[name, label] : ShortageColumns) {
            shortages[name]->SetDisplayLabel(label);
            if (shortages[name]->DataType() == ftFMTBcd)
                shortages[name]->SetDisplayFormat("###,##0.00####");
            columns.push_back(Field(name));
        }
        SetForm(Form{Grid(&FSource, columns).Lines(8).ReadOnly()}, ValuesOf(&FSource));
        findChild<TGridList *>()->setMinimumWidth(fontMetrics().horizontalAdvance('0') * 100);
        const bool accepts = OPNGInfo.AkceptujNiedobor();
        if (!silent)
            AddButton(accepts ? "Akceptuj" : "Popraw au&tomatycznie", mrOk);
        AddButton(silent    ? "Zamknij"
                  : accepts ? "Nie akceptuję niedoboru"
                            : "Sam(a) poprawię błędne pozycje",
                  mrCancel);
    }

private:
    TDataSource FSource;
};

} // namespace

bool ShowShortagesDialog(TClientDataSet &shortages, bool silent)
{
    return TENiedoboryDlg(shortages, silent).exec() == mrOk;
}
