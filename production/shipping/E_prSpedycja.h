#pragma once

#include "C_Spedycja.h"
#include "framework/editors/TEData.h"

class TFRWizardRows;

/// The card of a shipment: its papers, receiver and vehicle, and the parcels that ride on it.
class TEprSpedycja : public TEData
{
    Q_OBJECT
public:
    explicit TEprSpedycja(TShellESpedycja &shipment);

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;

private:
    TFRWizardRows *NewParcelList(const QString &storedId, const QString &filter, const QString &emptyText);
    void AttachChosen();
    void Detach();
    void Move(TFRWizardRows &from, TFRWizardRows &to);
    void EditOrder();
    void ReadBuyer();

    TShellESpedycja &FShipment;
    TFRWizardRows *const FAttached, *const FFree;
    QString FBuyer;
};
