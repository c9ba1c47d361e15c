#pragma once

#include "E_DocumentHeader.h"

class TFRVat;
class THeaderRules;
class TVatRows;

/// What the editors of a trade or warehouse document have beside that: its pages, VAT table and settlement, and what is
/// corrected.
class TETradeHeader : public TEDocumentHeader
{
    Q_OBJECT
public:
    bool ExecuteWindowCommand(const QString &command) override;

protected:
    TETradeHeader(const QString &name, TDataSet &header, const THeaderRules &rules, bool isNew);

    void AfterFormShow() override;
    void AfterShowModal(const QVariant &key, TEditMode mode) override;
    bool MayTypePositions() override;
    bool MayChangeCurrency() override;

    // What each does in its own way
    virtual void SetSettlementCurrency(int currency) = 0;
    virtual void ChangeWarehouse(bool issuing) = 0;
    virtual void GiveNumber(const QString &field) = 0;
    /// It is settled in another way than before.
    virtual void ReadSettled() { RefreshRecord(); }

    /// For the end of the constructor, with the command that takes positions from other documents.
    void AddDocumentCommands(const TCommand &source);
    void AddEdiCommand();

    bool HasVatTable(bool isReadOnly) const;
    void PlaceVatTable(TVatRows &rows);
    void DescribeHeader(TEditorPages &pages);

    TFRVat *FVat = nullptr;

private:
    /// Gives the field its next number at once, where the company does not leave that to the save.
    void DrawNumber(const QString &field);
    void ChangeWalutaRozliczen();
    void Settle();
    void TakePostingTemplateOfOrder();
    void AppendNumberToDescription();

    const bool FCorrects; // its customer and currency are those of what it corrects
};
