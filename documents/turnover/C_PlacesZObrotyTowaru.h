#pragma once

#include "platform/data/TDecimal.h"
#include "shell/places/TDBPlaces.h"

class TFilterCollection;
class TShellZObrotyTowaru;

/// The place of the goods turnover. It shows somebody's turnover in a window of its own when modal, otherwise in the
/// main window's list.
class TDBPlacesZObrotyTowaru : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// A command about a contractor: a TContractorCommand, or a TSQLPeriod. Those of goods are
    /// TDBPlacesTowary::GoodsStatements higher.
    void ExecuteCommand(const QVariant &key, int command) override;

    void ShowForContractor(const QString &contractor, bool modal);
    void ShowForGoods(const QString &goods, bool modal, const TFilterCollection *others = nullptr);
    void ShowForGoodsAndContractor(const QString &goods, const QString &contractor, int warehouse, bool modal);
    void ShowForProductionOrder(const QString &order, bool modal);
    /// Among those of the goods, if any are given, beginning with the delivery given. The quantity is all of it.
    static bool ChooseDeliveryForIssue(int warehouse, QString &delivery, TDecimal &quantity, int kind, QString &goods,
                                       const QString &title = "Rw z dostawy   ");

private:
    /// Each keeps filters of its own.
    enum TEntry { enContractor, enGoods, enGoodsAndContractor, enProductionOrder };

    void Show(TEntry entry, bool modal, const std::function<void(TShellZObrotyTowaru &list)> &narrow);
};
