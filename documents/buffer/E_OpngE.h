#pragma once

#include <QSet>
#include <QTimer>

#include "C_VatE.h"
#include "documents/editors/E_TradeHeader.h"

class TDOpngE;
class TShellOpngE;

/// The editor of a document that lies in the server's buffer. Whatever is typed is the server's as soon as the field is
/// left, and the server works out what follows; the document itself changes only when it is saved. Every way of saving
/// it goes through ApplyUpdates.
class TEOpngE : public TETradeHeader
{
    Q_OBJECT
public:
    /// The document is open.
    explicit TEOpngE(TDOpngE &module);
    ~TEOpngE() override;

    bool HasChanges() const override;
    void CancelUpdates() override;

protected:
    void Describe(TEditorPages &pages) override;
    void PrepareRecord(const QVariant &key, TEditMode mode) override;
    void AfterFormShow() override;

private:
    TDataSet &PositionRows() const override;
    QString State(const char *column) const;

    void AddOwnCommands();
    TFormElement Counters();
    void DrawCounter(int counter);
    QString HeadText() const override;
    QString Faults() const;

    // What is typed goes to the server
    void HeaderChanged(const TField *field);
    /// With what follows from the fields that have changed.
    void TakeChanges();
    void SendVat();
    bool TakeContractor();
    void ChooseContractor();
    void TakeRate();
    /// The server has the header, too.
    bool PostHeader() override;
    bool SaveDocument() override;
    void ShowServersAnswer();
    void ShowAnswer();
    void Run(const QString &action, const QString &value = {}, const QString &option = {});
    void CheckMessages();

    // Commands
    bool TypePositions() override;
    void PickFromOrders();
    void EditVatTable();
    void RecalcTotals() override;
    void SetCurrency(int currency, bool converts) override;
    void SetSettlementCurrency(int currency) override;
    void ChangeWarehouse(bool issuing) override;
    void ReadSettled() override;
    void EditTrip();
    void GiveNumber(const QString &field) override;
    void WorkOutVat(const QString &field);
    void TakeDeliveryTerms();

    TDOpngE &FModule;
    TShellOpngE &FDocument;
    TShellVatE &FVatRows;
    QSet<QString> FChanged; // fields that the server has not heard of yet
    QMap<int, QString> FCounters;
    QTimer FTakeSoon, FMessages;
    bool FTaking = false, FWasRefused = false, FIsJustSaved = false;
    bool FHasSentVat = false; // and not read yet what has followed
};

/// Shows an open document of the buffer in its editor; true when it was saved. Its buffer is gone afterwards.
bool EditBufferedDocument(TDOpngE &module);
