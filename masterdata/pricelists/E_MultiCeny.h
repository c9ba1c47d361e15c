#pragma once

#include "C_EECeny.h"
#include "framework/editors/TEData.h"

class QTreeWidget;

/// The price list: its rows, and below them the one that is being edited.
class TEMultiCeny : public TEData
{
    Q_OBJECT
public:
    explicit TEMultiCeny(TShlEECeny &prices);

protected:
    void Describe(TEditorPages &pages) override;
    void DoNew() override;
    void DoDelete() override;

private:
    enum TGoodsColumn { gcSymbol, gcName, gcPath };

    TFormElement LeftPanel();
    TFormElement PriceFields();
    void ListGoods();
    void ApplyGoodsFilter();
    bool IsPurchase() const;
    void ChargePrices();

    TShlEECeny &FPrices;
    QTreeWidget *const FGoods;
    int FSide = -1; // 1 purchase, 0 sale, else both
    TGoodsColumn FOrder = gcSymbol;
    bool FShowsPanel;
};
