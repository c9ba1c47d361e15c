#pragma once

#include "framework/lists/TFDBChild.h"
#include "framework/reports/IDBReportOwner.h"
#include "platform/reports/TReportDataSet.h"

class TClientDataSet;
class TShlKontrah;

/// The register of contractors: what belongs to each of them, changes to many at once, merging, and their printouts.
class TFDBCKontrahent : public TFDBChild, public IDBReportOwner
{
    Q_OBJECT
public:
    explicit TFDBCKontrahent(TShlKontrah &list);
    ~TFDBCKontrahent() override;

    // A company's own template of the printed list may show contacts in the footers of groups.
    void ReportPrepared(TReport &report) override;
    void ReportObjectPrint(TReportObject &object) override;

protected:
    void LoadReportMenu() override;
    void PresentReport(int number, TPrintKind kind) override;

private:
    void SetUpGrid();
    void AddContractorCommands();
    void AddStatements();
    void AddToolCommands();
    void AddBulkCommands();
    /// Greyed while there is no current contractor.
    TCommand PlaceCommand(const QString &caption, const QString &key, const QString &icon, int command) const;
    /// Leads to another place, which gets the contractor as its context; hidden while that is missing.
    TCommand OtherPlace(const QString &caption, const QString &key, const Right &needs, int place) const;

    void ShowTurnover(int command);
    void Attach(const QStringList &files);
    void ShowInfo();
    void FindSimilar();
    void Merge();

    // Many at once
    /// Asks whether the marked ones are meant, or all in the view.
    void SetInView(const QString &column, const QVariant &value, const QString &logText);
    void SetCategories();
    void SetClass();
    void SetResponsible();
    void SetRepresentative();
    void SetNextContact();

    TShlKontrah &FList;
    QPointer<QWidget> FInfo;
    std::unique_ptr<TClientDataSet> FContacts;
    TDBReportDataSet FPrintedContacts{"frxDBDatasetKontrahKontakty"};
};
