#pragma once

#include "C_EECeny.h"
#include "framework/editors/TEData.h"

class QComboBox;
class QDockWidget;
class QTreeWidget;
class QTreeWidgetItem;

/// The price list: its rows, and below them the one that is being edited.
class TEMultiCeny : public TEData
{
    Q_OBJECT
public:
    explicit TEMultiCeny(TShlEECeny &prices);

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;
    bool CanShow(const TDataSet &rows, int place) const override;
    void Navigate(TNavigate where) override;
    QString WantedField() const override;
    void DoNew() override;
    void DoDelete() override;
    bool ApplyUpdates() override;

private:
    enum TGoodsColumn { gcSymbol, gcName, gcPath, gcSupplier };

    void BuildLeftPanel();
    TFormElement PriceFields();
    void ListGoods();
    void GoToSalePrice();
    void NoteBegun();
    void ApplyGoodsFilter();
    bool ShowsOneGoods() const;
    bool IsPurchase() const;
    QVariant KindOfPrice() const;
    void ChargePrices();

    TShlEECeny &FPrices;
    QDockWidget *const FPanel;
    QComboBox *const FSide;
    QTreeWidget *const FGoods;
    QTreeWidgetItem *FShown = nullptr; // whose prices stand there
    QVariant FBegun;                   // the kind of price that he has typed first for these goods, or struck out
    TGoodsColumn FOrder = gcSymbol;
    bool FShowsPanel;
    bool FWasPurchase = false; // from which he has gone on last
    bool FIsLedPast = false;   // a price of the other kind, behind a value
};
