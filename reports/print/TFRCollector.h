#pragma once

#include <QStringList>
#include <QVariant>

#include <functional>
#include <memory>
#include <vector>

#include "TPrintParams.h"

class TPreparedPages;
class TReport;
class TReportDataSet;

/// Where a printout goes.
enum TPresentMode {
    pmPrint = 0,
    pmPreview = 1,
    pmPict = 2,
    pmPDF = 3,
    pmHTML = 4,
    pmRTF = 5,
    pmNone = 7, // as the whole printout does
    pmMail = 8
};

/// One template of a printout: how it is filled and printed.
struct TFRCollectorItem
{
    QString FileName;           // of the template, with its path
    QString Descr;              // told while it is being made
    int Part = 0;               // its place in the printout, from 0; files are numbered by it
    int Copies = 1;             // 0: not printed
    bool PrintWithPrev = false; // its pages follow those of the item before
    TPresentMode PresentMode = pmNone;

    QString PrinterName; // empty for the default one
    int Podajnik = -1;   // paper source from 0; -1 leaves it to the template
    bool Landscape = false;
    bool ShowDialogBeforePrint = true;

    bool PageFooterAutoCreate = true;
    double PageFooterTop = 10; // millimetres
    bool LocalPageEnum = false;

    QString Sekcja;
    int RodzajObj = -1;
    TPrintParams Params;        // known to the template by their names
    QString SygnaturaDodatkowa; // added to the template's signature
    QString FrxExportBaseName = QStringLiteral("Plik");
};

/// Whoever prints answers what the templates ask.
class IReportOwner
{
public:
    virtual ~IReportOwner() = default;
    // Both leave the value of a name that they do not know. The second one is asked last.
    virtual void GetVariable(const QString &name, QVariant &value) = 0;
    virtual void GetReportValue(const QString &name, QVariant &value) = 0;
    virtual QVariant CallScriptFunction(const QString &name, const QVariantList &arguments) = 0;
    /// The template has been read and can still be changed.
    virtual void DoBeforePrepareReport(TFRCollectorItem &item, TReport &report) = 0;
    virtual QList<TReportDataSet *> ReportDataSets() = 0;
    virtual QStringList ReportFunctions() = 0;
};

/// The templates of one printout: fills them one after another and hands the pages on.
class TFRCollector
{
public:
    explicit TFRCollector(IReportOwner &owner) : FOwner(owner) {}

    std::vector<TFRCollectorItem> Items;

    /// False when nothing came out, or the user gave up.
    bool Execute(TPresentMode mode);
    /// The one being filled; null otherwise.
    const TFRCollectorItem *GetCurrentItem() const { return FCurrent; }
    /// Documents that were really printed, in all runs.
    int GetPrintedCount() const { return FPrinted; }
    /// What the last run has written.
    const QStringList &Files() const { return FFiles; }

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
    bool Output(const TJob &job);
    bool Print(const TJob &job, const TPreparedPages &pages);
    void Export(const TJob &job, const TPreparedPages &pages);
    QString ExportName(const TFRCollectorItem &item, const QString &ending) const;

    IReportOwner &FOwner;
    TFRCollectorItem *FCurrent = nullptr;
    int FPrinted = 0;
    QStringList FFiles;
};
