#pragma once

#include <QStringList>
#include <QVariant>
#include <QVariantList>

#include <functional>
#include <memory>
#include <vector>

#include "TPrintOutput.h"

class TReport;
class TReportDataSet;

/// Whoever prints answers what the templates ask.
class IReportOwner
{
public:
    virtual ~IReportOwner() = default;
    // Both leave the value of a name that they do not know. The second one is asked last.
    virtual void GetVariable(const QString &name, QVariant &value) = 0;
    virtual void GetReportValue(const QString &name, QVariant &value) = 0;
    virtual QVariant CallScriptFunction(const QString &name, const QVariantList &arguments) = 0;
    virtual void CollectorItemEvent(TFRCollectorItem &item, TCollectorEvent event) = 0;
    /// The template has been read and can still be changed.
    virtual void DoBeforePrepareReport(TFRCollectorItem &item, TReport &report) = 0;
    virtual QList<TReportDataSet *> ReportDataSets() = 0;
    virtual QStringList ReportFunctions() = 0;
};

/// The templates of one printout: fills them one after another and hands the pages on.
class TFRCollector
{
public:
    explicit TFRCollector(IReportOwner &owner);

    std::vector<TFRCollectorItem> Items;
    bool RunNow = true; // else the pages wait for the others in PresentAgent

    /// The place of the last item of that section; -1 without one.
    int IndexOfSekcja(const QString &sekcja) const;
    /// False when nothing came out, or the user gave up.
    bool Execute(TPresentMode mode);
    /// The one being filled; null otherwise.
    const TFRCollectorItem *GetCurrentItem() const { return FCurrent; }
    /// Documents that were really printed, in all runs.
    int GetPrintedCount() const { return FOutput.PrintedCount; }
    /// What the last run has written.
    const QStringList &Files() const { return FOutput.Files; }

private:
    /// Items whose pages go together.
    struct TJob
    {
        std::vector<TFRCollectorItem *> Items;
        TPresentMode Mode;
    };

    std::vector<TJob> Jobs(TPresentMode mode);
    void Fill(const TJob &job, TReport &report);
    void Load(TFRCollectorItem &item, TReport &report);
    void CheckVersion(const TReport &report) const;
    void ApplyPaper(const TFRCollectorItem &item, TReport &report) const;
    bool Preview(const TJob &job);
    TPrintout Prepare(const TJob &job);

    IReportOwner &FOwner;
    const std::shared_ptr<TFRCollectorItemPrintEvent> FListener; // the owner, for pages that may outlive him
    TFRCollectorItem *FCurrent = nullptr;
    TPrintOutput FOutput;
};
