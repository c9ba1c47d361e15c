#pragma once

#include "C_PrzekazyMW.h"
#include "crm/contracts/FR_ZlecInfo.h"
#include "framework/editors/TEData.h"

/// The card of a transfer: how many pieces each of its lines gains or loses.
class TEPrzekazyMW : public TEData
{
    Q_OBJECT
public:
    explicit TEPrzekazyMW(TShellE_PrzekazyMW &transfer);

protected:
    void PrepareRecord(const QVariant &key, TEditMode mode) override;
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;
    bool CanShow(const TDataSet &list, int place) const override;

private:
    TShellE_PrzekazyMW &FTransfer;
    QPointer<TFRZlecInfo> FOrder;
};
