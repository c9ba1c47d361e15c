#include "E_SelTowrInst.h"

#include "framework/data/Columns.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "masterdata/goods/C_Instancje.h"

namespace {

class TESelTowrInst : public TEOkCancelDlg
{
public:
    TESelTowrInst(const QString &goods, const QString &contractor, int warehouse, const QString &instance)
        : TEOkCancelDlg("Wybór egzemplarza")
    {
        const char *const actions[]{"Choice.Instancja.For.Towar", "Choice.Zamiennik.For.Towar"};
        for (int page = 0; page < 2; ++page) {
            TFlatCDSShell &list = FLists[page];
            list.DefaultSQL = {"CALL towrng_instancje_serwis(?, ?, ?, '0', ?, '-1', '-1', '', '')", actions[page],
                               goods, contractor, QString::number(warehouse)};
            list.KeyFieldName = "guid";
            list.FieldDefs() = {Col("opis", "Opis", 30),
                                Col("kod_kreskowy", "Kod kreskowy", 14),
                                Col("nr_seryjny", "Nr seryjny", 14),
                                Col("status_info", "Magazyn", 16),
                                Col("NazwiskoImiona", "Osoba", 20),
                                Col("uwagi", "Uwagi", 20),
                                YesNo("show_alert", "Alarm", 7)};
            list.Reopen();
            list.LocateKey(instance);
        }
        SetForm(Pages{Page("Egzemplarze", Grid(FLists[0].DS()).Lines(14).ReadOnly()),
                      Page("Zamienniki", Grid(FLists[1].DS()).Lines(14).ReadOnly())}
                    .Current(FPage));
        for (TGridList *const list : findChildren<TGridList *>()) {
            list->SetEmptyText("<Brak danych>");
        }
    }

    TFlatCDSShell &Chosen() { return FLists[FPage]; }

protected:
    bool CanAccept() override { return Chosen().HasRecords(); }

private:
    TFlatCDSShell FLists[2];
    int FPage = 0;
};

} // namespace

bool ChooseInstance(const QString &goods, const QString &contractor, int warehouse, QString &instance,
                    QString &itsGoods)
{
    TESelTowrInst dialog(goods, contractor, warehouse, instance);
    if (!dialog.Execute() || !dialog.Chosen().HasRecords())
        return false;
    instance = dialog.Chosen().KeyValueAsString();
    itsGoods = dialog.Chosen()["idntowr"]->AsString();
    ShowInstanceAlerts(iaInstance, instance);
    return true;
}
