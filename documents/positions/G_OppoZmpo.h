#pragma once

#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/TDecimal.h"

class TClientDataSet;
class TDataSet;
class TField;
struct TPriceQuestion;

/// What an editor of positions does with the current position of a document or an order, apart from any window and
/// whoever keeps the rows.
class TGUI_EOppoZmpo
{
public:
    TGUI_EOppoZmpo(TDataSet &header, TClientDataSet &positions) : Header(header), Position(positions) {}
    virtual ~TGUI_EOppoZmpo() = default;

    TDataSet &Header;
    TClientDataSet &Position;
    const TDocKindRec &Kind() const;
    bool IsInForeignCurrency() const;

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
    /// The document is an invoice for the goods of others.
    bool IsOfInvoiceFromWZ() const;
    /// The position is one of theirs.
    bool IsAttached() const;
    bool IsRealised() const;
    bool IsFixed(const QString &field) const;
    /// Tells the user when an invoice is the reason.
    bool MayChange(const QString &field) const;

    /// A figure of the position has changed, perhaps by hand.
    void NoteTyped(const TField &field);
    /// Without any position it begins one.
    virtual void SetGoods(const QVariant &goods);
    /// One has gone on to another one, or to something else.
    virtual void Finished() {}
    /// A symbol, a barcode, words of a name, or "#" and the barcode of an instance. False when nothing has changed.
    bool SetTypedGoods(const QString &text, bool verifyInstance);
    /// From the list. What is ticked there gets positions of its own in any case.
    bool ChooseGoods(bool replaces, const QString &text = {});
    /// The document takes goods from deliveries, which the clerk may choose by the wizard.
    bool TakesFromDeliveries() const;
    bool ChooseDeliveries(const QString &text = {});
    bool SearchGoods();
    bool ChooseSubstitute();
    /// The delivery from which the position is issued, and with it the goods.
    bool ChooseBatch();
    /// Somebody has said here from which figure positions are counted.
    bool CountsAsChosen = false;
    /// The position gets another quantity. What a customer pays for one is agreed with him, also where its value was
    /// typed.
    void KeepPrice();
    /// The price of the position's price class; the discount stays. False when that has none: so does the price.
    bool TakePriceOfClass();
    /// For those whose prices the server takes.
    bool LacksPriceOfClass(int priceClass) const;
    std::optional<Qt::Key> CalcBackwardDiscount(const QString &typed = {});

    void EditNotes();
    void EditSerialNumbers();
    void ChooseRecipe();
    bool HasOrderPosition() const { return !IsOrder() && !Value("GUIDzm").isEmpty(); }
    void TakeQuantityFromOrder();
    void DetachFromOrder();

protected:
    void Post(const QString &field, const QVariant &value);
    /// By hand, since the position has its goods.
    bool HasTypedPrice() const;

private:
    /// What a new position gets. Goods that wait on a stocktaking's list to be counted are counted there.
    void TakeGoods(const QVariant &goods);
    /// The present position keeps those that it has.
    void AddGoods(const QVariant &goods);
    void KeepOfGoods();
    std::optional<TPriceQuestion> QuestionOfClass(int priceClass) const;
    /// Where they are kept: with the document, whose positions may be closed meanwhile.
    QByteArray FormerOf(const QString &goods) const { return (Value("GUID") + goods).toLatin1(); }
    QByteArray TypedFigures() const { return (Value("GUID") + "typed").toLatin1(); }
};

/// As the company stores a note: with or without the line break at its end.
QString NoteAsStored(QString note);
