#pragma once

#include <QSet>
#include <QTimer>

#include "C_VatE.h"
#include "documents/editors/FR_HeaderPages.h"
#include "framework/editors/TEData.h"

class TDOpngE;
class TFRVat;
class TShellOpngE;

/// The editor of a document that lies in the server's buffer. Whatever is typed is the server's as soon as the field is
/// left, and the server works out what follows; the document itself changes only when it is saved. Every way of saving
/// it goes through ApplyUpdates.
class TEOpngE : public TEData
{
    Q_OBJECT
public:
    /// The document is open.
    explicit TEOpngE(TDOpngE &module);
    ~TEOpngE() override;

    bool HasChanges() const override;
    bool ApplyUpdates() override;
    bool ExecuteWindowCommand(const QString &command) override;

protected:
    void Describe(TEditorPages &pages) override;
    void PrepareRecord(const QVariant &key, TEditMode mode) override;
    void UpdateCaption() override;
    void AfterFormShow() override;
    bool GetPresentEnabled(TGUIPresentType type) const override;
    void DoPresent(int kind) override;

private:
    bool IsNew() const;
    bool IsFree() const { return CanModify() && !FIsCorrected; }
    QString State(const char *column) const;

    void AddDocumentCommands();
    void AddStoredCommands();
    TFormElement Counters();
    void DrawCounter(int counter);
    QString HeadText() const;
    QString Faults() const;

    // What is typed goes to the server
    void HeaderChanged(const TField *field);
    /// With what follows from the fields that have changed.
    void TakeChanges();
    bool TakeContractor();
    void TakeRate();
    /// Nothing is being typed any more, and the server has the header.
    bool PostHeader();
    void ShowServersAnswer();
    void Run(const QString &action, const QString &value = {}, const QString &option = {});
    void CheckMessages();

    // Commands
    void ShowPozycje();
    void PickFromOrders();
    void EditVatTable();
    void RecalcVatTable();
    void ChangeWaluta();
    void ChangeWalutaRozliczen();
    void GetKurs();
    void Settle();
    void EditTrip();
    void DrawNumber(const QString &field);
    void WorkOutVat(const QString &field);
    void TakeDeliveryTerms();

    TDOpngE &FModule;
    TShellOpngE &FDocument;
    TFEditNgKontrah FParty;
    THeaderEditing FEditing;
    TShellVatE &FVatRows;
    TFRVat *FVat = nullptr;
    QSet<QString> FChanged; // fields that the server has not heard of yet
    QMap<int, QString> FCounters;
    QTimer FTakeSoon, FMessages;
    bool FTaking = false, FIsCorrected = false, FWasRefused = false;
};

/// Shows an open document of the buffer in its editor; true when it was saved. Its buffer is gone afterwards.
bool EditBufferedDocument(TDOpngE &module);
