#pragma once

#include <QSet>

#include "documents/values/C_PositionValues.h"
#include "framework/forms/TActionCore.h"
#include "platform/data/TDecimal.h"

class TGUI_EOppoZmpo;
class TINgPoCOM;
class TShlPo;
struct TDiscountChange;

/// The parts into which a quantity or a price is divided: all equal but the first, which is the rest. Empty when no
/// part would be left for it, or the parts would be nothing.
QList<TDecimal> SplitIntoParts(const TDecimal &whole, int count, int places);

/// What the editor of positions does to the ticked ones at once, and how it makes several out of one.
class TGUI_ManyPositions
{
public:
    TGUI_ManyPositions(TINgPoCOM &document, TGUI_EOppoZmpo &position) : FDocument(document), FPosition(position) {}

    /// For the menu "Dla zaznacz."
    QList<TCommand> OfTagged();
    /// One for each category of contractors and goods that the company uses.
    QList<TCommand> Categories();

    void DeleteTagged(bool tagged);
    void SplitPosition();
    void ExtractQuantity();
    void RenumberAsShown();
    /// Symbol, quantity, warehouse and notes of each line.
    void ImportFromCsv();

private:
    TShlPo &Positions() const;
    QSet<QString> TaggedKeys() const;
    /// Changes the ticked positions. Those that a warehouse document or an invoice keeps as they are stay out.
    void ForTagged(const QString &busy, const QString &field, const std::function<void()> &change);
    void SetForTagged(const QString &busy, const QString &field, const QVariant &value);
    void TypeDiscounts(const TDiscountChange &change);
    void SetPriceClass();
    void SetVat();
    void SetRecalcMode(bool all);
    void SetSymbols();
    void SetWarehouse(const QString &field, const QString &caption);
    void MoveOrdered(const QString &field, const QVariant &warehouse);
    void SetCategory(int column);

    /// What keeps some of the current position here: realised, issued, invoiced.
    TDecimal BoundQuantity() const;
    TRecalcMode RecalcMode() const;
    /// Makes as many positions of the current one, which keeps the first part.
    void Divide(const QString &field, const QList<TDecimal> &parts);

    TINgPoCOM &FDocument;
    TGUI_EOppoZmpo &FPosition;
};
