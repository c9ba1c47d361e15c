#pragma once

#include "FR_HeaderPages.h"
#include "framework/editors/TEData.h"

class TFRVat;
class THeaderRules;
class TVatRows;

/// What the editors of a trade or warehouse document have in common, whoever keeps it while it is typed: its pages and
/// commands, where the work begins, and what has to be done first.
class TEDocumentHeader : public TEData
{
    Q_OBJECT
public:
    ~TEDocumentHeader() override;

    bool ExecuteWindowCommand(const QString &command) override;

protected:
    TEDocumentHeader(const QString &name, TDataSet &header, const THeaderRules &rules, bool isNew);

    void UpdateCaption() override;
    void AfterFormShow() override;
    void AfterShowModal(const QVariant &key, TEditMode mode) override;
    bool GetPresentEnabled(TGUIPresentType type) const override;
    void DoPresent(int kind) override;

    // What each does in its own way
    virtual bool IsNew() const = 0;
    virtual const TDataSet &PositionRows() const = 0;
    /// What is being typed has been taken over, and the header posted.
    virtual bool PostHeader() = 0;
    virtual void ShowPozycje() = 0;
    virtual void RecalcVatTable() = 0;
    virtual void ChangeWaluta() = 0;
    virtual void ChangeWalutaRozliczen() = 0;
    virtual void GetKurs() = 0;
    virtual void ChangeWarehouse(bool issuing) = 0;

    /// For the end of the constructor, with the command that takes positions from other documents.
    void AddDocumentCommands(const TCommand &source);
    void AddEdiCommand();

    bool HasVatTable(bool isReadOnly) const;
    void PlaceVatTable(TVatRows &rows);
    void DescribeHeader(TEditorPages &pages);

    /// Receipts begin with their usual buyer; where there is nobody to name, the work begins with the goods.
    void BeginWork(bool hasItsGoods, bool isCorrection);
    void GoOnWithGoods();
    bool IsFree() const { return CanModify() && !FIsCorrected; }

    /// A new one without positions is most likely a mistake.
    bool MayStayEmpty() const;

    // Nothing when it has to stay as it is; the user has been told why.
    bool MayTypePositions();
    std::optional<int> ChooseCurrency();
    std::optional<int> ChooseSettlementCurrency();

    TFEditNgKontrah FParty;
    THeaderEditing FEditing;
    TFRVat *FVat = nullptr;
    const bool FIsCorrected; // other documents correct its positions
    const bool FCorrects;    // its customer and currency are those of what it corrects

private:
    void TakePostingTemplateOfOrder();
    void AppendNumberToDescription();

    TDataSet &FHeader;
};
