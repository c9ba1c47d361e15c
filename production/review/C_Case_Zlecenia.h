#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// What the shop floor has recorded for a sub-order, whose key is the Context, and for its order: work cards, transfers
/// between departments, shipments. The open parameter is the view.
class TShellCase_zlecenia : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellCase_zlecenia();

    enum TView { cvWorkCards, cvTransfers, cvShipments, cvAll };
    enum TState { stAll, stOpen, stWorking, stDone };

    QString CaseGUID() const { return Context.toString(); }
    /// The one that the sub-order belongs to: shipments are its.
    const QString &OrderGUID() const { return FOrderGUID; }
    TView View() const { return TView(GetOpenParam()); }

    /// Has the user choose the sub-order; false when he chose none.
    bool ChooseCase();
    TState State() const { return FState; }
    void SetState(TState state);

    // What the current record is
    bool IsWorkCard() const { return Is(14, {6, 7}); }
    bool IsTransfer() const { return Is(14, {4, 8, 9}); }
    bool IsShipment() const { return Is(13, {3}); }
    int SubKind() const { return HasRecords() ? FieldByName("PodRodzaj")->AsInteger() : 0; }

protected:
    TSqlText GetDefaultSQL() override;
    void PrepareFilterHook() override;
    void RecordsChanged(int place, const QVariantList &keys) override;

private:
    bool Is(int kind, const QList<int> &subKinds) const;

    QString FOrderGUID;
    TState FState = stAll;
};
