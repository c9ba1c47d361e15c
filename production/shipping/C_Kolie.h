#pragma once

#include "framework/data/TDBAppShellModify.h"
#include "platform/data/TDecimal.h"

// Parcels ("kolie") of an order and what they hold: elements and details of its sub-orders, or things that stand in no
// construction.

inline constexpr char ParcelsRight[] = "Tesmar_Kolie_NDE";

enum TParcelType { ptElements, ptAdditional };

/// The parcels of an order, whose key is the Context. Without one the user chooses a sub-order, whose order it is then.
class TShellkolie : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellkolie();

    /// False when he chose none.
    bool ChooseOrder();

protected:
    TSqlText GetDefaultSQL() override;
    int AskFilters() override;
    void RecordsChanged(int place, const QVariantList &keys) override;
};

/// What can be packed: objects of the order with the pieces that parcels hold already, as far as is known here.
class TShellTOBDoKoliowania : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellTOBDoKoliowania();

    TDecimal FreePieces(const QString &objectGUID) const;
    /// Takes pieces, or gives them back.
    void Pack(const QString &objectGUID, const TDecimal &pieces);
    using TClientDataSetBrowseShell::RefreshAllRows;

protected:
    TSqlText GetPreOpenSQL() override { return {"CALL pr_CreateTemp_pod_zlec(?)", Context}; }
};

/// What a parcel holds.
class TShellEKoliePo : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellEKoliePo(TDBAppShellModify &parcel, TShellTOBDoKoliowania &objects);

    /// All pieces that are left of the object. One that is here already stays as it is.
    void AddObject(const QString &objectGUID);
    /// Takes the pieces that are packed here and not saved yet from those that the server knows of.
    void PackChanges();
    bool UndoLastChange() override;

protected:
    void CreateExtraFields() override;
    void NewRecordHook() override;
    void BeforePostHook() override;
    void BeforeDeleteHook() override;
    bool CanApply() override;

private:
    void CheckPieces(const TDecimal &pieces) const;
    void FollowPieces();
    TDecimal Booked() const;
    QMap<QString, TDecimal> Packed() const;

    TShellTOBDoKoliowania &FObjects;
};

/// One parcel. The Context of a new one is its order.
class TShellEKolieNg : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellEKolieNg();

    QString OrderGUID() const { return FieldByName("case_GUID")->AsString(); }
    bool IsAdditional() const { return HasRecords() && FieldByName("TypKolii")->AsInteger() == ptAdditional; }
    bool IsShipped() const { return HasRecords() && !FieldByName("GUID_WZ")->AsString().isEmpty(); }

    TParcelType ParcelType = ptElements; // of a new one
    TShellTOBDoKoliowania Objects;
    TShellEKoliePo Content{*this, Objects};

    void RefreshRecord() override;

protected:
    void NewRecordHook() override;
    void BeforeOpenDetails() override;
    bool CanApply() override;
    void ApplyRecord() override;
    void AfterApplyErrors(const EDatabaseError &error) override;
    void ApplyEnded(bool ok) override;

private:
    void RefreshObjects();

    QString FProposedNumber, FGivenNumber; // until the parcel is saved
};
