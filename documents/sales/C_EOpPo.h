#pragma once

#include "documents/engine/C_ShlPo.h"
#include "platform/forms/Form.h"

/// What a user is told who puts other goods on an invoice for delivery notes: they have moved all its goods.
inline constexpr char OnlyServicesBesideNotes[] = "Wybrany towar nie jest usługą. Towar zostaje anulowany";

/// The positions of a sale, a purchase or a warehouse document. Each is posted with the kind, warehouses and dates by
/// which it moves stock.
class TShlEOpPo : public TShlPo
{
    Q_OBJECT
public:
    explicit TShlEOpPo(TINgPoCOM &header);

    /// Goods that a stock-taking did not begin with: what the books have of them that day, and their purchase price.
    void TakeBooks();
    /// In a stock-taking the quantity counted and the difference follow one another.
    void SyncStockTakingQuantities(const TField &changed);
    /// The unsaved ones as statements that others follow, with what was realised of their orders when they were begun.
    TSqlText UnsentToBuffer() const;

    // An invoice for warehouse documents holds their positions, and services of its own
    /// Written in this document.
    bool IsOwn() const;
    /// Takes over all of theirs that no invoice has yet, or gives them back as they were.
    void AttachDocuments(const QStringList &documents);
    void DetachDocuments(const QStringList &documents);
    QStringList AttachedDocuments() const;
    /// What came back of their goods before they were invoiced is taken off at the price that they have now.
    void PriceReturned();
    /// Inside the save, with the goods locked: raises when they are not what this invoice has summed.
    void CheckAttached() const;
    /// The documents whose positions this invoice has taken, given back or changed since it was saved, in order.
    QStringList ChangedDocuments() const;
    /// How many goods its notes would have moved, where that is typed on this invoice: a line for each position.
    QString ChangedQuantities() const;
    /// Some of the goods on this invoice for notes, or on this correction, leave only with it.
    bool IssuesMore() const;

    /// The deposits for the goods sold become positions, if the user wants them to.
    void SyncDepositPositions();

protected:
    TSqlText PrepareBaseSQL() override;
    void CreateExtraFields() override;
    void CalcFieldsHook() override;
    void NewRecord() override;
    void CopyMasterKey() override;
    void BeforePostHook() override;
    void BeforeDeleteHook() override;

private:
    void PlaceInWarehouses();
    QVariantList GoodsKeys() const;

    TLookupList FUnits;
};
