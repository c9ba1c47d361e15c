#pragma once

#include "C_PrintedDocument.h"
#include "framework/props/JClasses.h"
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
    bool Execute() override;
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
    void SpeakLanguageOfDocument();

    // Templates of scenarios that name none
    QString BuiltInTemplate() const;
    QString WarehouseTemplate() const;

    // The rows. Each is false when there is nothing to print, and the user knows why.
    bool OpenDocument();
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

    // Statements, lists and labels
    TClientDataSet &OpenUniversal(const TSqlText &sql);
    TClientDataSet &OpenCallValue(int number, const TSqlText &sql);
    std::optional<bool> OpenStatement();
    void OpenOwnCalls();
    bool OpenShownRows();
    bool OpenDeclaration();
    void TellMonth(QDate month);
    bool OpenBook();
    bool OpenYearlyBook();
    void ListOrders();
    bool OpenOrdersList();
    bool OpenDriversStatement();
    bool OpenAgentsList();
    bool OpenFundGroups();
    bool OpenFundInformation();
    bool OpenCertificate();

    // Notes that correct what others have written
    bool PrintCorrectionNotes();
    bool OpenCorrectionNote();

    // What is put out
    struct TCopies
    {
        int Invoice, Warehouse;
    };
    TCopies ResolveCopies() const;
    bool IsForCustomer() const { return PresentMode == pmPDF || PresentMode == pmMail || PresentMode == pmToDB; }
    void ChooseSections();
    void AskForCopies();
    bool DropsWarehouseSections();
    bool IsElectronic() const;
    QString FileName(QString name) const;
    void MarkCopy(const TFRCollectorItem &item);
    void OpenArrears();

    TPrintedDocument FDocument;
    std::map<QString, std::unique_ptr<TClientDataSet>> FOnDemand;
    QHash<QString, QVariant> FNote;  // what a correction note says, while one is made
    QVariantList FNoteDocuments;     // and of which documents
    bool FHasOwnSections = false;    // the scenario says what it consists of
    QString FKindOf; // the key that FDocument's kind was read for
    std::unique_ptr<TAppLanguagesPersist> FLanguages;
    std::optional<std::pair<TAppLanguagesPersist *, QString>> FUsualLanguage; // while another one is printed
};

extern TModule<TRSTZTMGPresentRep> RSTZTMGPresentRep;
