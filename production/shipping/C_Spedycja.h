#pragma once

#include "crm/links/C_UserLinks.h"
#include "framework/data/TDBAppShellModify.h"

// Shipments: events of kind 13/3 with an extension in spedycje and the parcels that ride on them.

inline constexpr char ShipmentsRight[] = "Tesmar_Spedycja_NDE";

/// A new shipment of the order, or of a sub-order's order. Its key.
QString CreateShipmentCommission(const QString &orderGUID);
/// Only while it is empty: somebody may have loaded it meanwhile.
void DeleteShipmentCommission(const QString &guid);

/// What a shipment has beside other events: papers, receiver, vehicle.
class TShellESpedycjaEx : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellESpedycjaEx(TDBAppShellModify &shipment);

private:
    void ReceiverChosen();
};

/// The parcels of the order that are free or on this shipment.
class TShellKolieNgWSped : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellKolieNgWSped(TDBAppShellModify &shipment);

    void AttachParcel(const QVariant &parcel, bool attached);
    /// In a save: raises when a colleague has loaded meanwhile what is attached here.
    void CheckStillFree();

protected:
    TSqlText GetDefaultSQL() override;

private:
    TDBAppShellModify &FShipment;
};

class TShellESpedycja : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellESpedycja();

    QString OrderGUID() const { return FieldByName("case_guid")->AsString(); }
    TShellESpedycjaEx Extension{*this};
    TShellKolieNgWSped Parcels{*this};

protected:
    bool IsOwnRecord() override { return IsCommisionCreator(KeyValue().toString()); }
    void BeforeOpenDetails() override;
    void ApplyRecord() override;
    void ApplyEnded(bool ok) override;
};
