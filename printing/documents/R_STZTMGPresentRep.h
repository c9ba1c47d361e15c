#pragma once

#include "C_SpokenLanguage.h"
#include "R_STZTMGNotes.h"
#include "shell/start/TModule.h"

class TClientDataSetBrowseShell;

/// Prints trade and warehouse documents, corrections, cash documents, orders and offers, with what the company wants to
/// go along: copies, the delivery note of an invoice. Whoever has a document's key asks RAutoPresentRep:
///
///     RAutoPresentRep->PresentObject({}, document, {}, {}, {}, pmPrint);
class TRSTZTMGPresentRep : public TRSTZTMGStatements
{
    Q_OBJECT
public:
    TRSTZTMGPresentRep();

    /// "STZTMGZM_FV_SERYJNA" is a document as one of a series: nobody is asked.
    bool PresentObject(const QString &scenario, const QVariant &objectKey, const QString &params = {},
                       const QVariant &optionA = {}, const QVariant &optionB = {},
                       TPresentMode mode = pmPreview) override;
    /// With that scenario the rows are documents, each printed or mailed for itself, or all in one preview.
    bool PresentShell(const QString &scenario, TPersistentDataSetBrowseShell *shell, const QString &params = {},
                      const QVariant &optionA = {}, const QVariant &optionB = {},
                      TPresentMode mode = pmPreview) override;
    /// The series of the documents that are checked in a list, or of its current one.
    bool PresentShellAlt(TClientDataSetBrowseShell &list, TPresentMode mode);
    bool SendByMail(const QString &scenario, const QString &objectKey) override;
    /// Asks the server once.
    bool MayPrintWith(const QString &scenario);

protected:
    bool Execute() override;
    bool ResolveScenario() override;
    std::optional<TPrintScenario> LoadScenario() override;
    bool BuildCollector() override;
    void SetExportBaseNames() override;
    void CollectorItemEvent(TFRCollectorItem &item, TCollectorEvent event) override;
    void DoBeforePrepareReport(TFRCollectorItem &item, TReport &report) override;
    void GetVariable(const QString &name, QVariant &value) override;
    TMail NewMail() override;
    void FinishPresent() override;

private:
    void ReadKind();
    /// What prints a document when nobody says; empty when nothing does.
    static QString DefaultScenarioForDocument(const QString &document);

    bool ChooseScenarioOfSeries(const QString &first);
    /// A copy of the scenario: each document puts its own in place of the presenter's.
    bool PrintSeries(TPersistentDataSetBrowseShell &documents, QString scenario, const QString &params,
                     TPresentMode mode);

    // The rows. Each is false when there is nothing to print, and the user knows why.
    bool OpenDocument();
    bool OpenPositions();
    bool IsWithoutGoods() const; // its header tells what it is about
    void OpenDescription(TClientDataSet &positions);
    bool OpenOrderPositions();
    bool OpenCorrectedPositions();
    bool OpenCertificate();
    bool HasPositions();
    void OpenVatTable();
    void OpenMore();
    void OpenPostings();
    void GroupByGoods();
    void ShowGroups(bool wanted);
    void OpenOwnCalls();
    void OpenConsignment();
    void OpenSpecification();

    // What is put out
    bool IsForCustomer() const { return PresentMode == pmPDF || PresentMode == pmMail || PresentMode == pmToDB; }
    void ChooseSections();
    bool DropsWarehouseSections();
    void AskForCopies();
    QStringList Missing() const;
    bool WantsReceipt() const;
    bool ReceiptIsAll() const; // no paper comes with it
    void RegisterSale();
    void RegisterSeries();
    void OpenArrears();
    QString DuplicateMark() const;
    void MarkCopy(const TFRCollectorItem &item);

    TRCorrectionNotes FNotes;
    bool FHasOwnSections = false; // the scenario says what it consists of
    QString FKindOf;              // the key that FDocument's kind was read for
    QHash<QString, bool> FAllowed;
    bool FWasOrder = false;        // what was printed last
    bool FRegistered = false;      // a fiscal receipt has come out, or will when the series is printed
    QStringList FReceiptsOfSeries; // documents that are to be registered once it is printed
    TSpokenLanguage FLanguage;
};

extern TModule<TRSTZTMGPresentRep> RSTZTMGPresentRep;
