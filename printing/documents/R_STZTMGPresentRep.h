#pragma once

#include "C_PrintedDocument.h"
#include "C_SpokenLanguage.h"
#include "reports/print/TRPresentRepPersist.h"
#include "shell/start/TModule.h"

/// Prints trade and warehouse documents, corrections, cash documents, orders and offers, with what the company wants to
/// go along: copies, the delivery note of an invoice. Whoever has a document's key asks RAutoPresentRep:
///
///     RAutoPresentRep->PresentObject({}, document, {}, {}, {}, pmPrint);
class TRSTZTMGPresentRep : public TRPresentRepPersist
{
    Q_OBJECT
public:
    TRSTZTMGPresentRep();
    ~TRSTZTMGPresentRep() override;

    /// What prints a document when nobody says; empty when nothing does.
    static QString DefaultScenarioForDocument(const QString &document);

protected:
    bool ResolveScenario() override;
    std::optional<TPrintScenario> LoadScenario() override;
    bool BuildCollector() override;
    void SetExportBaseNames() override;
    void CollectorItemEvent(TFRCollectorItem &item, TCollectorEvent event) override;
    void GetVariable(const QString &name, QVariant &value) override;
    TMail NewMail() override;
    void FinishPresent() override;

private:
    void ReadKind();

    // Templates of scenarios that name none
    QString BuiltInTemplate() const;
    QString WarehouseTemplate() const;

    // The rows. Each is false when there is nothing to print, and the user knows why.
    bool OpenDocument();
    bool OpenBook();
    bool OpenHeader(const TSqlText &sql);
    bool OpenPositions();
    bool OpenOrderPositions();
    bool OpenCorrectedPositions();
    bool HasPositions();
    void OpenVatTable();
    void OpenMore();
    void OpenPostings();
    void GroupByGoods();
    void ShowUnder(const QStringList &names, TClientDataSet &rows);

    // What is put out
    struct TCopies
    {
        int Invoice, Warehouse;
    };
    TCopies ResolveCopies() const;
    bool IsForCustomer() const { return PresentMode == pmPDF || PresentMode == pmMail || PresentMode == pmToDB; }
    void ChooseSections();
    bool DropsWarehouseSections();
    bool IsElectronic() const;
    QString FileName(QString name) const;
    void MarkCopy(const TFRCollectorItem &item);
    void OpenArrears();

    TPrintedDocument FDocument;
    std::map<QString, std::unique_ptr<TClientDataSet>> FOnDemand;
    QString FKindOf; // the key that FDocument's kind was read for
    TSpokenLanguage FLanguage;
};

extern TModule<TRSTZTMGPresentRep> RSTZTMGPresentRep;
