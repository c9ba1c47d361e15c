#pragma once

#include "documents/engine/C_ShlOperacje.h"
#include "documents/vat/C_VatTable.h"

class TINgPoCOM;

/// What a correction changes, position by position of the corrected document: how it was after the corrections before
/// this one ("ilosc_Bylo") and how it is now ("ilosc"). The correction's own positions keep the differences, and follow
/// each row that is posted.
///
///     TShellKorektaPo &changes = *sale.GetDocObject().Changes();
///     changes.LocateKey(position);
///     changes.Set("ilosc", 3);
///     changes.Post();
class TShellKorektaPo : public TShlOperacje
{
    Q_OBJECT
public:
    explicit TShellKorektaPo(TINgPoCOM &correction);

    /// Raises when there is nothing that it could correct.
    void ReadCorrected();
    /// What the corrected document comes to before this correction.
    const QList<TVatLine> &Corrected() const { return FCorrected; }
    /// The correction's positions have changed in some other way: shows what they make of each row.
    void MergeDifferences();
    /// All rows get a position, also those that stay as they were.
    void AddMissingPositions();
    /// The correction says nothing of the current row.
    void DropCorrection();

    /// Inside the save, with the goods locked: raises when the corrected document is not what it was.
    void CheckStillTrue();

    bool IsChanged() const;

    /// By the current row more goods leave the warehouse, and a delivery can be named for them.
    bool IssuesMore() const;
    /// The delivery that corrected goods come from before all others. Empty for none.
    QString Delivery();
    void SetDelivery(const QString &delivery);

protected:
    TSqlText GetDefaultSQL() override;
    void CreateExtraFields() override;
    void CalcFieldsHook() override;
    bool CanPost() override;
    void AfterPostHook() override;

private:
    TSqlText StateBefore() const;
    void QuantityChanged();
    void Recalc();
    QString Refusal() const;
    bool FindPosition();
    void NewPosition();
    void WriteDifferences();

    TINgPoCOM &FCorrection;
    QList<TVatLine> FCorrected;
    bool FFilling = false;
};
