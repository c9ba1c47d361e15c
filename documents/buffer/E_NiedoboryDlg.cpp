#include "E_NiedoboryDlg.h"

#include "framework/grids/TGridList.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TFormDialog.h"

namespace {

const struct
{
    const char *Name, *Label;
    int Width;
} ShortageColumns[]{{"LP", "L.p.", 4},           {"towrsymb", "Symbol", 14},         {"towrnazwa", "Nazwa", 34},
                    {"magazyn", "Magazyn", 18},  {"ilosc_przed", "Ilość przed", 11}, {"roznica", "Różnica", 11},
                    {"ilosc_po", "Ilość po", 11}};

class TENiedoboryDlg : public TFormDialog
{
public:
    TENiedoboryDlg(TClientDataSet &shortages, bool silent) : TFormDialog("Niedobory"), FSource(nullptr, &shortages)
    {
        std::vector<TFormElement> columns;
        for (const auto &[name, label, width] : ShortageColumns) {
            shortages[name]->SetDisplayLabel(label);
            if (shortages[name]->DataType() == ftFMTBcd)
                shortages[name]->SetDisplayFormat("###,##0.00####");
            columns.push_back(Field(name).Width(width));
        }
        SetForm(Form{Grid(&FSource, columns).Lines(8).ReadOnly()}, ValuesOf(&FSource));
        findChild<TGridList *>()->setMinimumWidth(fontMetrics().horizontalAdvance('0') * 118);
        const bool accepts = OPNGInfo.AkceptujNiedobor();
        if (!silent && (accepts || shortages["naprawialne"]->AsInteger() != 0))
            AddButton(accepts ? "Akceptuj" : "Popraw au&tomatycznie", mrOk);
        AddButton(silent    ? "Zamknij"
                  : accepts ? "Nie akceptuję niedoboru"
                            : "Sam(a) poprawię błędne pozycje",
                  mrCancel);
        if (!accepts)
            SetDefaultResult(mrCancel); // the repair takes away what she has typed
    }

private:
    TDataSource FSource;
};

} // namespace

bool ShowShortagesDialog(TClientDataSet &shortages, bool silent)
{
    return TENiedoboryDlg(shortages, silent).exec() == mrOk;
}
