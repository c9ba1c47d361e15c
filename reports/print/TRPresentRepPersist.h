#pragma once

#include <QObject>
#include <QPointer>
#include <QVariantList>

#include <map>

#include "PrintScenarios.h"
#include "TFRCollector.h"
#include "platform/data/TSqlText.h"

class TClientDataSet;
class TPersistentDataSetBrowseShell;
struct TMail;

/// Base of everything that prints by scenarios. It is asked to present a scenario for a record or a list, makes a
/// report of each section and hands them to printer, preview or files. What a business object adds is its data and its
/// names:
///
///     class TRZlecPresentRep : public TRPresentRepPersist
///     {
///         bool OpenPresentData() override
///         {
///             OpenReportData("frDBZlec", {"SELECT * FROM zlec WHERE GUID = ?", GetObjectKeyText()});
///             return true;
///         }
///     };
class TRPresentRepPersist : public QObject, private IReportOwner
{
    Q_OBJECT
public:
    explicit TRPresentRepPersist(QObject *owner = nullptr);
    ~TRPresentRepPersist() override;

    // All are true when something came out. Parameters are "name=value" pairs with ";" between them; either option may
    // be "NoDialog", which asks nothing.
    virtual bool PresentShell(const QString &scenario, TPersistentDataSetBrowseShell *shell, const QString &params = {},
                              const QVariant &optionA = {}, const QVariant &optionB = {},
                              TPresentMode mode = pmPreview);
    virtual bool PresentObject(const QString &scenario, const QVariant &objectKey, const QString &params = {},
                               const QVariant &optionA = {}, const QVariant &optionB = {},
                               TPresentMode mode = pmPreview);
    /// For presenters that need no record's key but another value, or a text such as a statement.
    virtual bool PresentKey(const QString &scenario, const QVariant &secondKey, const QString &params = {},
                            const QVariant &optionA = {}, const QVariant &optionB = {}, TPresentMode mode = pmPreview);
    virtual bool PresentText(const QString &scenario, const QString &text, const QString &params = {},
                             const QVariant &optionA = {}, const QVariant &optionB = {}, TPresentMode mode = pmPreview);
    /// Mails the printout of a record as PDF; what is not named is that of the last printout.
    virtual bool SendByMail(const QString &scenario, const QString &objectKey);

    /// The list's record, or the one that ExternalShell names, is CurrentPrintObject while it is printed.
    void SetBindObject(bool bind);
    void SetExternalShellText(const QString &text) { ExternalShell.ExtraText = text; }
    virtual void ClearExternalShellText() { ExternalShell.ExtraText.clear(); }

    /// How far the last printout has come: pages that were only looked at stay prepared.
    enum TPresentState { psPrinted = 0, psPrepared = 1, psExported = 3, psBuilding = 7 };
    TPresentState GetPresentState() const { return FPresentState; }
    int GetPrintedCount() const { return Collector.GetPrintedCount(); }
    /// The scenario asked for, or the one chosen instead.
    bool IsScenario(const QString &scenario) const { return scenario == Scenario || scenario == GroupKey; }

protected:
    // What business objects override, in the order of a run
    virtual bool CanPresent() const { return true; }
    /// May choose another scenario; false when the user gave up.
    virtual bool ResolveScenario() { return ChooseScenarioInGroup(); }
    /// What the scenario consists of; nothing when it cannot be printed, and the user knows why.
    virtual std::optional<TPrintScenario> LoadScenario() { return ReadScenario(Scenario); }
    /// An item for each section. False when there is nothing to print, and the user knows why.
    virtual bool BuildCollector();
    virtual void SetExportBaseNames();
    virtual void BeforePresent() {}
    /// False when there is nothing to print.
    virtual bool OpenPresentData() { return true; }
    /// Each section is told here before and after it is filled and put out.
    void CollectorItemEvent(TFRCollectorItem &, TCollectorEvent) override {}
    /// Values for names in the templates; what is not known stays. Call the inherited one first.
    void GetVariable(const QString &name, QVariant &value) override;
    /// What the section and the answers to its questions say about a name.
    void GetReportValue(const QString &name, QVariant &value) override;
    QVariant CallScriptFunction(const QString &name, const QVariantList &arguments) override;
    void DoBeforePrepareReport(TFRCollectorItem &, TReport &) override {}
    /// The letter that the files are attached to. "[Nazwa_wydruku]" in its subject is what the scenario says.
    virtual TMail NewMail();
    virtual void FinishPresent();

    // What they use
    /// The two halves of every Present call, for those that run one request for many records.
    bool SetupPresent(const QString &scenario, const QString &params, const QVariant &optionA, const QVariant &optionB,
                      TPresentMode mode);
    virtual bool Execute();
    /// Empty without a record.
    virtual QString GetObjectKeyText() const;
    /// Gives templates the rows of a statement under a name.
    TClientDataSet &OpenReportData(const QString &name, const TSqlText &sql);
    /// Gives the report the rows of a list.
    void AddReportData(const QString &name, TClientDataSet *rows);
    /// The rows of the statements CALL1, CALL2... of the first section, each under its name. Gives those of the first.
    const TClientDataSet *OpenCalls(const QStringList &names);
    /// A statement as sections write it: "%s", [GUID], [Scenario] and #question# stand for values.
    TSqlText SectionStatement(const QString &text) const;
    /// What stands for a #question# that the presenter itself can answer.
    void AnswerQuestion(const QString &question, const QVariant &answer) { FAnswers[question] = answer; }
    /// Offers what else can be printed for a kind of object; false when the user gave up.
    bool ChooseScenarioByKind(int kind, int subKind) { return ChooseScenarioByType(DocumentFamily, kind, subKind); }
    bool ChooseScenarioByType(const QString &family, int kind, int subKind);
    bool IsNoDialog() const;
    /// Printouts are handed to the server, which mails them.
    static bool ServerSendsMail();

    TFRCollector Collector;
    QString Scenario, GroupKey; // GroupKey: the one first asked for
    QPointer<TPersistentDataSetBrowseShell> SourceShell;
    QVariant ObjectKey, SecondKey, DialogOptionA, DialogOptionB;
    QString TextArgument;
    /// The printed record. Key and table are the request's as far as it tells them, until a presenter knows better.
    TPresentRep_ExternalShell ExternalShell;
    TPrintParams Params;
    TPresentMode PresentMode = pmPreview;
    /// Folder and beginning of the names of files.
    QString OutputBaseName;
    TPresentState FPresentState = psPrinted;

private:
    void SetSubject(TPersistentDataSetBrowseShell *shell, const QVariant &objectKey, const QVariant &secondKey,
                    const QString &text);
    const IDBExtRecord *PrintObject() const;
    bool Run();
    bool ChooseScenarioInGroup();
    bool ChooseFrom(const QList<TScenarioOffer> &offers, const QString &caption);

    void ChooseOutput(const TPrintParams &params, const QString &prefix);
    QString OutputFolder(const QString &path) const;
    bool AddSection(const TPrintSection &section, TPresentMode &mode);
    void OpenSectionData(const TPrintSection &section);

    bool PrepareMail();
    bool SendMail();

    QList<TReportDataSet *> ReportDataSets() override;
    QStringList ReportFunctions() override;

    struct TData;
    static constexpr int NoSection = -1;
    std::map<QString, std::unique_ptr<TData>> FData;
    int FSection = NoSection; // whose data are being opened
    QHash<QString, QVariant> FAnswers;
    QStringList FFinalStatements;
    QString FMailSubject;
    bool FBindObject = false, FRunning = false;
};
