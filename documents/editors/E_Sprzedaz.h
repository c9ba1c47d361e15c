#pragma once

#include "E_TradeHeader.h"

class TDSprzedaz;
class TINgPoCOMSprzed;

/// The editor of a trade or warehouse document: its header, with its positions and its VAT table in sight.
class TESprzedaz : public TETradeHeader
{
    Q_OBJECT
public:
    /// The document is open.
    explicit TESprzedaz(TDSprzedaz &module, const QString &name = "ESprzedaz");

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;

private:
    void ChooseDeliveryNotes();

    TDataSet &PositionRows() const override;
    bool SaveDocument() override;
    bool TypePositions() override;
    void RecalcTotals() override;
    void SetSettlementCurrency(int currency) override;
    void ChangeWarehouse(bool issuing) override;
    void GiveNumber(const QString &field) override;

    TINgPoCOMSprzed &FDocument;
};

/// A purchase that is only entered in the books: the same editor, for a document without positions.
class TEZakupSimple : public TESprzedaz
{
    Q_OBJECT
public:
    explicit TEZakupSimple(TDSprzedaz &module) : TESprzedaz(module, "EZakupSimple") {}

protected:
    void UpdateCaption() override { TESprzedaz::UpdateCaption(), setWindowTitle("Zakup pozostały"); }
};

/// Shows an open document in the editor of its kind; true when it was saved.
bool EditDocument(TDSprzedaz &module);
/// How a stored document is paid, and what it comes to; nothing of a new one.
QVariantList StoredPayment(const QString &guid);
/// The document's editor has saved it and is closed: it may be paid at once, a new one printed, and the register shows
/// it. Before, its payment was the "former" one.
void FinishDocument(const QString &guid, int kind, const QVariantList &former);
