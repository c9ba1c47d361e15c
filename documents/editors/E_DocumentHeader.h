#pragma once

#include "FR_HeaderPages.h"
#include "framework/editors/TEData.h"

class TFPositionsPreview;

/// What the editors of documents and orders have in common, whoever keeps them while they are typed: the party, the
/// positions, the currency, where the work begins, how they are saved and printed.
class TEDocumentHeader : public TEData
{
    Q_OBJECT
public:
    ~TEDocumentHeader() override;

    bool ApplyUpdates() override;
    bool IsSaved() const { return FIsSaved; }

protected:
    /// The document is open.
    TEDocumentHeader(const QString &name, TDataSet &header, int sysId, bool isNew);

    void PrepareRecord(const QVariant &, TEditMode) override {}
    void UpdateCaption() override;
    void AfterFormShow() override;
    void AfterShowModal(const QVariant &key, TEditMode mode) override;
    bool GetPresentEnabled(TGUIPresentType type) const override;
    void DoPresent(int kind) override;

    /// The menu of a document; no field of one has its letter.
    QMenu *DocumentMenu() { return Menu("Dokumen&t"); }

    // What each does in its own way
    virtual TDataSet &PositionRows() const = 0;
    /// False when nothing can have changed.
    virtual bool TypePositions() = 0;
    /// The sums of the header, from the positions.
    virtual void RecalcTotals() = 0;

    // What is done here for a document in the workstation's memory
    /// What is being typed has been taken over, and the header posted.
    virtual bool PostHeader();
    virtual bool SaveDocument() { return TEData::ApplyUpdates(); }
    virtual void SetCurrency(int currency, bool converts);
    virtual QString HeadText() const;

    // False when it has to stay as it is; the user has been told why.
    virtual bool MayTypePositions() { return !FIsCorrected && PostHeader(); }
    virtual bool MayChangeCurrency() { return true; }

    /// Receipts begin with their usual buyer; where there is nobody to name, the work begins with the goods.
    void BeginWork(bool hasItsGoods, bool isCorrection);
    void GoOnWithGoods();
    bool IsNew() const { return FBeginsNew && !FIsSaved; }
    bool IsFree() const { return CanModify() && !FIsCorrected; }
    void ShowPozycje();
    TFPositionsPreview *GoToPositions();

    TDataSet &FHeader;
    TFEditNgKontrah FParty;
    THeaderEditing FEditing;
    bool FIsCorrected = false; // other documents correct its positions

private:
    void ChangeWaluta();
    void GetKurs();
    /// A new one without positions is most likely a mistake.
    bool MayStayEmpty() const;
    /// The first field is its number, which a stray key would replace.
    void GoBehindNumber();
    TFPositionsPreview *Preview() const;

    const bool FBeginsNew;
    bool FIsSaved = false;
};
