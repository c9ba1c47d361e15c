#include "F_ADPersistSimple.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "shell/places/SysIds.h"

namespace {

/// What was sold of a goods item, when and to whom.
class TFADTowar : public TFADPersistSimple
{
public:
    explicit TFADTowar(const TSalesSubject &subject)
        : TFADPersistSimple("TFADTowar", "Centrum zestawień dla karty towarowej ", subject)
    {
        const QList<TSalesView> buyers{
            {"Zbiorczo", "select_sprzedaz_wg_kontrahentow", {}, {}, false, true},
            {"Miesięcznie", "select_sprzedaz_wg_miesiecznie_kontrahentow", {}, {"datasprzed_Ms"}, false, true},
            {"W dni tygodnia Pn,Wt,...",
             "select_sprzedaz_wg_dnityg_kontrahentow",
             {},
             {"datasprzed_DzienTy"},
             false,
             true}};
        setWindowTitle(windowTitle() + "- " + TPlaces::Place(siTowary)->GetDisplayText(subject.Key));
        ShowPages({StatementPage("Sprzedaż z zamówieniami zbiorczo", sfWithOrders, SalesByPeriod(), true),
                   StatementPage("Kontrahenci - sprzedaż z zamówieniami ", sfWithOrders, buyers)},
                  PeriodChoice());
    }
};

} // namespace

bool ShowGoodsCentre(const QString &goods, int period)
{
    return TFADTowar({.Key = goods, .IsGoods = true, .Period = period}).exec() == mrOk;
}
