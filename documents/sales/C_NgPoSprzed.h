#pragma once

#include "C_EOpPo.h"
#include "documents/corrections/C_KorektaPo.h"
#include "documents/engine/C_NgPo.h"
#include "documents/positions/C_PositionColumns.h"
#include "documents/vat/C_ShellVatTable.h"

/// A sale, a purchase or a warehouse document, and the way of its save:
///
/// 1. CanApply, in memory: the positions are completed and summed, and everything is checked and asked.
/// 2. ApplyRecord, one transaction: the server gets what has changed, and saves it by the rules of its own editor.
/// 3. AfterApplyChanges: it reads what the server has made of it, and asks about purchase prices.
///
/// Its fields follow one another only when a TDSprzedaz owns it.
class TINgPoCOMSprzed : public TINgPoCOMDokumenty
{
    Q_OBJECT
public:
    TINgPoCOMSprzed();

    TShlEOpPo Positions{*this};
    TShellVatTable VatTable;

    /// What it corrects, position by position; null for a document that corrects none.
    TShellKorektaPo *Changes() const { return FChanges.get(); }
    /// The correction has been told which document it corrects: all positions of that one can be corrected.
    void BeginCorrection();

    /// The positions take over the header's changes and share its costs; the VAT table and the totals follow them.
    void RecalcHeaderTotals();
    bool ComputeStockDelta() override;
    /// The user chooses another warehouse for the header and all positions.
    void ChangeWarehouse(bool issuing);
    /// Raises when the user may not use it, or a transfer would leave its class of warehouses.
    void SetWarehouse(bool issuing, int warehouse);
    /// The columns that the positions of this kind show.
    QString GetPoFieldList() const { return PositionFieldsOf(Kind()); }

    void CancelChanges() override;

protected:
    bool AfterActivate() override;
    bool CanApply() override;
    void ApplyRecord() override;
    void AfterApplyChanges() override;

private:
    TSqlText LendCalls() const;
    bool PassesServersChecks(const QString &about);
    bool AcceptsStock(bool saves);
    void ReadChanges();
    QString StoredFingerprint() const;
    bool CheckUnchangedByOthers() const;
    bool AcceptsContractor() const;
    bool CheckWarehouses() const;
    void CompleteHeader();

    std::unique_ptr<TShellKorektaPo> FChanges;
    QString FFingerprint; // when it was read
    QString FAgreed;      // of what the save would refuse, from the check to its end
    bool FPositionsChanged = false;
};

/// Other documents correct its positions, or on an invoice those of the delivery notes that it stands on.
bool HasCorrectedPositions(const QString &document);
