#pragma once

#include <QElapsedTimer>
#include <QPointer>

#include <memory>

#include "framework/props/JClasses.h"
#include "platform/data/TSQLConnection.h"

class TFCOMProgress;

/// The UI service of the program. Made at the beginning of main, it is DBScreenApp until it goes, and shows all errors.
class TDefaultDBScreenApplication : public IDBScreenApplication, private IStatementWait
{
public:
    TDefaultDBScreenApplication();
    ~TDefaultDBScreenApplication() override;

    void ShowMessage(const QString &text) override { Tell(text, mkInfo); }
    void ShowInfo(const QString &text) override { Tell(text, mkInfo); }
    void ShowWarning(const QString &text) override { Tell(text, mkWarning); }
    void ShowError(const QString &text) override { Tell(text, mkError); }
    void ShowHelpMessage(const QString &text, const QString &topic, TMessageKind kind) override;
    bool AskYesNo(const QString &text, bool defaultYes) override;
    TModalResult MessageBoxKind(const QString &text, const QString &detail, TMessageKind kind) override;
    void ShowErrorReport(const QString &text, const std::exception *error) override;
    void SetProcessInfo(const QString &text, QObject *module) override;
    void ClearProcessModule() override;

    void ShowStrings(const QString &caption, const QStringList &lines) override;
    void ShowText(const QString &caption, const QString &text) override;
    void ShowHTML(const QString &caption, const QString &body) override;

    bool InputQuery(const QString &caption, const QString &prompt, QString &text) override;
    bool EditString(QString &text, const QString &caption, bool hidden) override;
    bool EditInteger(int &value, const QString &caption, const QString &hint) override;
    bool EditFloat(TDecimal &value, const QString &caption) override;
    bool EditDate(const QString &caption, QDate &date, bool calendar) override;
    bool EditPlannedDate(const QString &caption, QDate &date) override;
    bool EditMonth(int &month, const QString &caption) override;
    bool ChooseYearMonth(QDate &date, const QString &caption, QDate initial) override;
    bool ChooseYear(QDate &date, const QString &caption, QDate initial) override;
    bool EditMemo(QString &text, const QString &caption) override;
    bool EditComboBox(const QString &caption, QString &text, const QStringList &items) override;
    bool EditValueList(QString &text, const QString &caption, bool editNames, const QStringList &titles) override;

    int ChooseRadio(const QString &caption, const QStringList &items, int index) override;
    int ChooseRadioValues(const QString &caption, const QString &lines, QString &name) override;
    bool ChooseCheckList(QStringList &value, const QStringList &items, const QString &caption) override;
    bool ChooseReportFromMenu(int &tag, QMenu *menu, const QString &caption, const QIcon &icon) override;
    bool ChooseReportFromList(int &tag, const QString &items, const QString &caption, const QIcon &icon) override;

    bool OpenFileDialog(QString &fileName, const QString &extension, const QString &filter) override;
    bool SaveFileDialog(QString &fileName, const QString &extension, const QString &filter) override;
    int RunAndWait(const QString &program, const QStringList &arguments, const QString &folder) override;
    bool ShellOpen(const QString &target) override;

    void ProgressShow() override;
    void ProgressStart(TAnimationKind kind, const QString &title) override;
    void ProgressWait(const QString &title) override;
    void ProgressEnd() override;
    void ProgressSetRange(int minimum, int maximum) override;
    void ProgressSetPosition(int position, const QString &text) override;
    void ProgressStepBy(int amount, const QString &text) override;
    void ProgressText(const QString &text) override;
    void ProgressShowBar(bool visible) override;
    void ProgressSetCancelVisible(bool visible) override;
    bool ProgressCancelled() const override;
    void ProgressSetCancelled(bool cancelled) override;
    void ProcessMessages() override;
    IStatementWait *StatementWait() override { return this; }

private:
    void Tell(const QString &text, TMessageKind kind);

    // A statement that takes long
    void Begin(const std::function<void()> &cancel) override;
    void Step() override { ProcessMessages(); }
    void End() override;

    /// What went on, where, when the error happened.
    QString ErrorSurroundings() const;

    std::function<void(const std::exception &)> FShowErrorBefore;
    QString FProcessText;
    QPointer<QObject> FModule;
    TFCOMProgress &Progress();
    void ProgressShow(TAnimationKind kind, const QString &title, bool bar);

    std::unique_ptr<TFCOMProgress> FProgress;
    bool FProgressOfStatement = false;
    QElapsedTimer FPainted;
};
