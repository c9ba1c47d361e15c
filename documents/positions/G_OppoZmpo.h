#pragma once

#include "platform/data/TDecimal.h"

class TDataSet;
class TINgPoCOM;

/// What the editor of positions does with the current position of a document or an order, apart from any window.
class TGUI_EOppoZmpo
{
public:
    explicit TGUI_EOppoZmpo(TINgPoCOM &document) : FDocument(document) {}

    bool IsOrder() const;
    /// Whose stock counts when goods are chosen; 0 for none.
    int Warehouse() const;
    /// Empty for a field that such positions lack.
    QString Value(const QString &field) const;
    bool HasGoods() const { return !Value("idntowr").isEmpty(); }

    // What keeps it as it is
    /// Part of it has been issued.
    bool IsIssued() const;
    bool IsInvoiced() const;
    bool IsFixed(const QString &field) const;
    /// Tells the user when an invoice is the reason.
    bool MayChange(const QString &field) const;

    /// Without any position it begins one.
    void SetGoods(const QVariant &goods);
    /// A symbol, a barcode, words of a name, or "#" and the barcode of an instance. False when nothing has changed.
    bool SetTypedGoods(const QString &text, bool verifyInstance);
    bool ChooseGoods(const QString &text = {});
    /// Such documents take goods from deliveries: the clerk may choose them by the wizard.
    bool TakesFromDeliveries() const;
    bool ChooseDeliveries(const QString &text = {});
    bool SearchGoods();
    bool ChooseSubstitute();
    /// The delivery from which the position is issued, and with it the goods.
    bool ChooseBatch();
    /// The price of the position's price class; the discount stays.
    void TakePriceOfClass();
    void CalcBackwardDiscount();

    void EditNotes();
    void EditSerialNumbers();
    void ChooseRecipe();
    bool HasOrderPosition() const { return !IsOrder() && !Value("GUIDzm").isEmpty(); }
    void TakeQuantityFromOrder();
    void DetachFromOrder();

private:
    TDataSet &Position() const;
    void Post(const QString &field, const QVariant &value);

    TINgPoCOM &FDocument;
};

/// As the company stores a note: with or without the line break at its end.
QString NoteAsStored(QString note);
