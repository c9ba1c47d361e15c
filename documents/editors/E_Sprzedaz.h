#pragma once

#include "FR_HeaderPages.h"
#include "framework/editors/TEData.h"
#include "framework/props/TSetting.h"

class TDSprzedaz;
class TFRVat;
class TINgPoCOMSprzed;

/// Whom receipts are issued to, unless the clerk names somebody.
inline const TSetting<QString> ContractorOfReceipts("", "UstawDomyslnyKontrahDlaSTZS", "");

/// The editor of a trade or warehouse document: its header, with its positions and its VAT table in sight.
class TESprzedaz : public TEData
{
    Q_OBJECT
public:
    /// The document is open.
    explicit TESprzedaz(TDSprzedaz &module, const QString &name = "ESprzedaz");
    ~TESprzedaz() override;

    bool ApplyUpdates() override;
    bool ExecuteWindowCommand(const QString &command) override;

protected:
    void Describe(TEditorPages &pages) override;
    void PrepareRecord(const QVariant &, TEditMode) override {}
    void UpdateCaption() override;
    void AfterFormShow() override;
    void AfterShowModal(const QVariant &key, TEditMode mode) override;
    bool GetPresentEnabled(TGUIPresentType type) const override;
    void DoPresent(int kind) override;

private:
    void AddDocumentCommands();
    QString HeadText() const;
    /// What is being typed has been taken over, and the header posted.
    bool PostHeader();
    bool IsFree() const { return CanModify() && !FIsCorrected; }

    void ShowPozycje();
    void ChooseDeliveryNotes();
    void RecalcVatTable();
    void ChangeWaluta();
    void ChangeWalutaRozliczen();
    void GetKurs();

    void ChangeWarehouse(bool issuing);
    void AppendNumberToDescription();

    TINgPoCOMSprzed &FDocument;
    TFEditNgKontrah FParty;
    THeaderEditing FEditing;
    TDataSource FPositions;
    TFRVat *FVat = nullptr;
    bool FIsCorrected = false; // other documents correct its positions
    bool FIsStored = false;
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
/// Its editor has saved it and is closed: it may be paid at once, and a new one printed.
void FinishDocument(const QString &guid, int kind, bool isNew);
/// For the editors of headers.
TCommand EdiInvoiceCommand(const std::function<QString()> &document, const TDocKindRec &kind,
                           const std::function<bool()> &isSaved);
