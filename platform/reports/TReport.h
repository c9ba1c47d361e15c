#pragma once

#include <QVariantList>

#include <functional>
#include <memory>

#include "TPreparedPages.h"
#include "TReportDataSet.h"

class TReportRunner;

/// A name that a template declares: an expression, or what stands for the name when nobody answers.
struct TReportVariable
{
    Q_GADGET
    Q_PROPERTY(QString Name MEMBER Name)
    Q_PROPERTY(QString Value MEMBER Value)
    Q_PROPERTY(QString Default MEMBER Default)
public:
    QString Name;
    QString Value;
    QString Default; // null when there is none
};

/// A printout: a template, the data it is filled with, and the pages made of them.
///
///     TReport report;
///     report.LoadFromFile(path);
///     report.AddDataSet(new TDBReportDataSet("frDBPo", positions, &report));
///     report.Prepare();
///     ExportPdf(*report.Pages(), "faktura.pdf");
class TReport : public QObject
{
    Q_OBJECT
    Q_PROPERTY(QString Title MEMBER Title)
    Q_PROPERTY(QString Version MEMBER Version)
public:
    explicit TReport(QObject *owner = nullptr);
    ~TReport() override;

    // The template. README.md beside this file tells how one is written.
    /// Raises EReportError, and leaves the report as it was, when the template cannot be read.
    void LoadFromFile(const QString &fileName);
    void LoadFromText(const QByteArray &xml) { Load(xml, {}); }
    /// Forgets the template; prepared pages and data sets stay.
    void Clear();
    QString FileName() const { return FFileName; }

    QString Title;
    QString Version;
    QString Script;
    int ScriptMilliseconds = 5000; // a single call may take; longer ones are interrupted
    TReportStyles Styles;
    QList<TReportVariable> Variables;

    QList<TReportPage *> Sheets() const { return ReportChildren<TReportPage>(this); }
    /// A page, band or view by its name; null when there is none of that kind.
    template <class T = TReportObject>
    T *Find(const QString &name) const
    {
        return findChild<T *>(name);
    }

    // The data
    /// The report does not own it. Of two with one name the later one counts.
    void AddDataSet(TReportDataSet *dataSet);
    void ClearDataSets() { FDataSets.clear(); }
    TReportDataSet *FindDataSet(const QString &name) const;
    /// Asked for every name that is neither a field nor the report's own. Leaves the value as it is when it does not
    /// know the name.
    std::function<void(const QString &name, QVariant &value)> OnGetValue;
    /// "function Rnd2(V: Double): Double" or the name alone: calls of it go to OnUserFunction.
    void AddFunction(const QString &declaration);
    const QStringList &Functions() const { return FFunctions; }
    std::function<QVariant(const QString &name, const QVariantList &arguments)> OnUserFunction;
    /// The full path of a picture, or an empty one. Without it templates reach no files.
    std::function<QString(const QString &name)> OnFindFile;

    // Events of the run
    std::function<void(TReportObject &object)> OnBeforePrint;
    std::function<void(TReportObject &object)> OnAfterPrint;
    /// Told now and then how many pages there are; false cancels, which raises EAbort.
    std::function<bool(int pages)> OnProgress;

    // The pages
    /// Fills the template. With append the pages follow those prepared before, else they replace them.
    void Prepare(bool append = false);
    /// Lives as long as somebody holds it, also when the report is gone or prepared anew.
    std::shared_ptr<TPreparedPages> Pages() const { return FPages; }
    bool IsPreparing() const { return FRunner != nullptr; }

private:
    friend class TReportRunner;

    void Load(const QByteArray &xml, const QString &folder);

    QString FFileName;
    QStringList FFunctions;
    QList<QPointer<TReportDataSet>> FDataSets;
    std::shared_ptr<TPreparedPages> FPages;
    TReportRunner *FRunner = nullptr;
};
