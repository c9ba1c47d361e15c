#pragma once

#include "C_RDB.h"
#include "framework/editors/TEData.h"

/// Asks for department, brigade, kind of work, account and day, beginning with those given. False when the user gave
/// up.
bool RunBrigadeReportWizard(TBrigadeReportStart &start);

/// The card of a daily report: a row for each worker, with his hours.
class TEDRPAkord : public TEData
{
    Q_OBJECT
public:
    explicit TEDRPAkord(TShellEAkordDRPNg &report);
    ~TEDRPAkord() override;

    /// The list's rows are workers: behind the last one of a report stands the next report.
    void SetNavigateList(TPersistentDataSetShell *list) override { FList = list; }

protected:
    void Describe(TEditorPages &pages) override;
    void PrepareRecord(const QVariant &key, TEditMode mode) override;
    void AfterFormShow() override;
    void DoNew() override { AddWorker(false); }
    bool GetPresentEnabled(TGUIPresentType type) const override;
    bool CanNavigate(TNavigate where) const override;
    void Navigate(TNavigate where) override;
    bool ApplyUpdates() override;

private:
    QVariant ReportBeside(TNavigate where) const;
    void ShowNames();
    QString Sum(const char *field) const;
    void AddWorker(bool anybody);
    void GoToWorkers();
    /// Into the current row. False when nobody was chosen.
    bool ChooseWorker(const QString &typed, bool anybody);
    bool MayReplace(const QString &typed, const TShellWorkers &workers) const;

    TShellEAkordDRPNg &FReport;
    TPersistentDataSetShell *FList = nullptr;
    TClientDataSetBrowseShell FAccounts;
    QString FAccountName, FDivision, FBrigade;
    int FCount = 0;      // of its workers when he came to the report
    bool FMends = false; // their hours: else who has added one adds one to the next report, too
    QVariant FTyped;     // whose hours he has typed last
    QString FRefused;    // the number that was typed last, if it is nobody's
};
