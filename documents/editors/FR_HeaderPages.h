#pragma once

#include "FR_EditNgKontrah.h"
#include "framework/data/TLookupSql.h"
#include "masterdata/kinds/C_DocKinds.h"

class TEditorPages;

namespace Lookups {

/// Contracts and orders that costs and sales are put on. Closed and deleted ones are not offered, but keep their
/// number.
extern const TLookupSql CostOrders;

} // namespace Lookups

/// What the editor of a header brings to its pages. A command that is left empty has no button.
struct THeaderEditing
{
    TDocKindRec Kind;
    bool HasPositions = false, HasVat = false, HasContractor = false;

    /// Below the header's fields, side by side: its positions, its VAT table.
    std::vector<TFormElement> Tables;

    std::function<bool()> CanChange = [] { return true; }, CanChangeCurrency = CanChange;
    std::function<void()> ChangeCurrency, GetRate;
    /// Give a field its next number, or the part of the VAT that it is about. The number of a paper goes back when the
    /// document is given up.
    std::function<void(const QString &field)> DrawNumber, DrawInternalNumber, WorkOutVat;
};

/// The pages of a document's header, whoever keeps its row: every editor of documents looks the same. They only name
/// fields; what follows from a change is the document's business. An order has pages of its own, with those fields of
/// these that it shares.
class THeaderPages
{
public:
    THeaderPages(TDataSet &header, TFEditNgKontrah &party, const THeaderEditing &editing);

    void Describe(TEditorPages &pages) const;

    // Fields that orders have, too
    TFormElement PaymentMethod(const QString &caption) const;
    TFormElement Currency() const;
    TFormElement Forwarding() const;
    /// Who answers for it, and the company's own categories.
    std::vector<TFormElement> Responsibility() const;

private:
    TFormElement Numbers() const;
    TFormElement Dates() const;
    TFormElement Payment() const;
    TFormElement Correction() const;
    TFormElement Accounting() const;
    TFormElement Tax() const;
    TFormElement Information() const;
    TFormElement Delivery() const;

    bool IsOf(const TDocGroups &groups) const { return groups.contains(FEditing.Kind.Group); }
    bool IsPurchase() const { return IsOf({dgPurchases, dgOtherPurchases}); }
    bool IsOrder() const { return IsOf({dgOrders}); }
    bool IsSale() const { return IsOf({dgSales, dgOtherSales}); }

    TDataSet &FHeader;
    TFEditNgKontrah &FParty;
    const THeaderEditing &FEditing;
};
