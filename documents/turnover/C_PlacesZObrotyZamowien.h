#pragma once

#include "shell/places/TDBPlaces.h"

/// The place of the order turnover. It shows somebody's orders in a window of its own when modal, otherwise in the main
/// window's list.
class TDBPlacesZObrotyZamowien : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// A command about a contractor; about goods when the command is TDBPlacesTowary::GoodsStatements or higher.
    void ExecuteCommand(const QVariant &key, int command) override;

    void ShowForContractor(const QString &contractor, bool modal);
    /// In a TOrderTurnoverView.
    void ShowForGoods(const QString &goods, bool modal, int view = 0);
    void ShowForGoodsAndContractor(const QString &goods, const QString &contractor, bool modal);

private:
    /// Each keeps filters of its own.
    void Show(const QString &filtersId, const QString &contractor, const QString &goods, int view, bool modal);
};
