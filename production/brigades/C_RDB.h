#pragma once

#include "framework/data/TDBAppShellModify.h"

// Daily reports of the brigades: who worked how long on which order account. Hours are kept in minutes.

inline constexpr char BrigadeReportsRight[] = "PL_KD_AKORD_DRP_NDE", ReopenReportsRight[] = "PL_KD_AKORD_DRP_OTWORZ";

/// What the work was, by its number.
extern const QStringList KindsOfWork;

/// A report tells of a day near today; older ones belong to whoever holds the right to correct them. What the user is
/// to be told of a day that is too far away.
QString CheckReportDay(const QDate &day);
bool MayCorrectOldReports();

/// The accounts of a kind of work: the general ones for "PP", "PZ" and "PZS", those of the jobs for all others.
TSqlText ReportAccounts(int kindOfWork);

/// The user sees the reports of the groups he belongs to.
TSqlText VisibleReports(const QString &alias);

/// A row for each worker of each report, and for a report that has none yet.
class TShellAkordDRP : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellAkordDRP();

    QString ReportGUID() const { return HasRecords() ? FieldByName("GUID")->AsString() : QString(); }
    bool IsClosed() const { return HasRecords() && FieldByName("zamkniety")->AsInteger() != 0; }
    /// The reports in the view that are open, each once.
    QVariantList OpenReports() const;

protected:
    TSqlText GetDefaultSQL() override;
    void ProposeFilterHook() override;
    TSqlText GetFirstKeysSQL(const QString &order) override;
    TSqlText GetSQLOfKeys(const QVariantList &keys) override;
    void RecordsChanged(int place, const QVariantList &keys) override;
};

/// Whose hours are told: people who work now or come from cooperating firms, or anybody who ever did. It is open.
class TShellWorkers : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    explicit TShellWorkers(bool anybody = false);

    /// How many are meant by a number as it is written on paper (without its zeros it may be somebody's hours), or by a
    /// name or its beginning. Only they are left; all are when it is nobody.
    int KeepTyped(const QString &typed);
};

/// The workers of one report.
class TShellEAkordDRPPo : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellEAkordDRPPo(TDBAppShellModify &report);

    /// In minutes, over all rows.
    int Minutes(const char *field) const;

    /// The window has the user choose a worker for the current row, beginning with what was typed. False when he gave
    /// up.
    std::function<bool(const QString &typed)> OnChooseWorker;

protected:
    void NewRecordHook() override;
    void BeforePostHook() override;
    void ApplyRecord() override;
    bool IsOwnRecord() override;

private:
    void FollowWorker();
};

/// What a new report begins with.
struct TBrigadeReportStart
{
    QString DivisionGUID, BrigadeGUID, Account;
    int Kind = 0;
    QDate Day;
};

class TShellEAkordDRPNg : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellEAkordDRPNg();

    bool IsClosed() const { return HasRecords() && FieldByName("zamkniety")->AsInteger() != 0; }

    TBrigadeReportStart Start; // of a new one
    TShellEAkordDRPPo Workers{*this};

protected:
    void NewRecordHook() override;
    bool IsOwnRecord() override;
    void BeforeOpenDetails() override;
    bool CanApply() override;
    void ApplyRecord() override;

private:
    void FollowAccount();
    bool IsAccountOfKind() const;
    bool AcceptsLongDays();
};
