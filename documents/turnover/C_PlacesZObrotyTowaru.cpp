#include "C_PlacesZObrotyTowaru.h"

#include "C_SalesStatement.h"
#include "C_ZObrotyTowaru.h"
#include "E_KontrahRozrachInfo.h"
#include "E_ObrotyTowKontr.h"
#include "F_DBCZObrotyTowaru.h"
#include "framework/data/Rights.h"
#include "masterdata/contractors/C_PlacesKontrahent.h"
#include "masterdata/goods/C_PlacesTowary.h"

void TDBPlacesZObrotyTowaru::ExecuteCommand(const QVariant &key, int command)
{
    constexpr int goods = TDBPlacesTowary::GoodsStatements;
    const QString record = key.toString();
    switch (command) {
    case ccTurnover:
        return ShowForContractor(record, true);
    case ccCentre:
        return void(ShowContractorCentre(record));
    case ccSummary:
        return void(ShowContractorSummary(record));
    case ccSettlements:
        return void(ShowContractorSettlementWarning(record, "Zaległości kontrahenta. Czy kontynuować?"));
    case goods + gcTurnover:
        return ShowForGoods(record, true);
    case goods + gcCentre:
        return void(ShowGoodsCentre(record));
    default:
        command < goods ? ShowObrotyKontrahenta(record, TSQLPeriod(command))
                        : ShowObrotyTowaru(record, TSQLPeriod(command - goods));
    }
}

void TDBPlacesZObrotyTowaru::Show(TEntry entry, bool modal, const std::function<void(TShellZObrotyTowaru &)> &narrow)
{
    if (!CheckOperation(roOther, GetLevel(), "Obroty_Towaru"))
        return;
    if (!modal) {
        AppCenter->ExecuteSysId(GetSysId()); // first: a window that opens reads the view that it had
        return narrow(static_cast<TShellZObrotyTowaru &>(*GetShell()));
    }
    TShellZObrotyTowaru list(QString("cdsZObrotyTowaru_RodzWyw_%1").arg(entry));
    list.RememberFilters();
    narrow(list);
    TFDBCZObrotyTowaru window(list);
    window.MakeChooser([&] { list.First(); });
    window.SetStoredId(entry == enProductionOrder ? "cdsZObrotyTowaruZlecenieProdModal" : "cdsZObrotyTowaruModal");
    if (entry == enProductionOrder)
        window.setWindowTitle("Pozycje dokumentów realizujących zlecenie produkcyjne.");
    ShowDBChildModal(window, TFDBChild::dmClose);
}

void TDBPlacesZObrotyTowaru::ShowForContractor(const QString &contractor, bool modal)
{
    Show(enContractor, modal, [&](TShellZObrotyTowaru &list) { list.FilterByContractor(contractor); });
}

void TDBPlacesZObrotyTowaru::ShowForGoods(const QString &goods, bool modal, const TFilterCollection *others)
{
    Show(enGoods, modal, [&](TShellZObrotyTowaru &list) { list.FilterByGoodsFromList(goods, others); });
}

void TDBPlacesZObrotyTowaru::ShowForGoodsAndContractor(const QString &goods, const QString &contractor, int warehouse,
                                                       bool modal)
{
    Show(enGoodsAndContractor, modal,
         [&](TShellZObrotyTowaru &list) { list.FilterByGoodsAndContractor(goods, contractor, warehouse); });
}

void TDBPlacesZObrotyTowaru::ShowForProductionOrder(const QString &order, bool modal)
{
    Show(enProductionOrder, modal, [&](TShellZObrotyTowaru &list) { list.FilterByOrder(order); });
}

bool TDBPlacesZObrotyTowaru::ChooseDeliveryForIssue(int warehouse, QString &delivery, TDecimal &quantity, int kind,
                                                    QString &goods, const QString &title)
{
    TShellZObrotyTowaru list;
    list.FilterByGoods(warehouse, delivery, goods, kind);
    TFDBCZObrotyTowaru window(list);
    window.MakeChooser([&] {
        if (!list.LocateKey(delivery))
            list.First();
    });
    window.SetStoredId("cdsZObrotyForRw_z_DostwawyModal");
    window.setWindowTitle(title);
    window.HideViews();
    if (ShowDBChildModal(window, TFDBChild::dmChoose) != mrOk || !list.HasRecords())
        return false;
    delivery = list.KeyValueAsString();
    goods = list["idntowr"]->AsString();
    quantity = std::max(list["ilosc_r"]->AsDecimal(), list["ilosc_p"]->AsDecimal()); // a transfer has it in both
    return true;
}
