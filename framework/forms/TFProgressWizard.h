#pragma once

#include "framework/props/JClasses.h"
#include "platform/forms/TFormDialog.h"

class QListWidget;
class QProgressBar;

/// The window of long work that has something to tell: a log of what was done and what went wrong, and how far it is.
/// At the end it stays until it has been read.
///
///     ProgressWizard().Start("Wysyłanie faktur", {}, invoices.size(), true);
///     for (const TInvoice &invoice : invoices) {
///         if (ProgressWizard().Cancelled())
///             break;
///         ProgressWizard().AddLine(invoice.Number);
///         ...
///         ProgressWizard().StepBy(1);
///     }
///     ProgressWizard().Finish();
class TFProgressWizard : public TFormDialog
{
    Q_OBJECT
public:
    TFProgressWizard();

    /// Empties the log and shows the window. Without steps there is no bar.
    void Start(const QString &title, const QString &firstLine = {}, int steps = 0, bool canCancel = false);
    void SetMax(int steps);
    void SetPosition(int position);
    void StepBy(int steps);
    /// Above the bar.
    void SetProgressText(const QString &text);
    bool IsRunning() const { return FRunning; }

    // A second bar above the first, for the parts of one step. It is there while it has steps.
    void SetSubMax(int steps);
    void SetSubPosition(int position);
    void SubStepBy(int steps);
    void SetSubText(const QString &text);

    // The log. Further lines of a text are set in; an empty one adds nothing.
    void AddLine(const QString &text) { Add(text, Line); }
    /// The next piece of work: the bar begins anew.
    void AddStep(const QString &text);
    void AddNotice(const QString &text) { Add(text, Notice); }
    void AddError(const QString &text);
    /// What is being handled, behind the text.
    void AddExceptionError(const QString &text = {});

    /// The user pressed "&Przerwij". The work looks from time to time, and that lets his click through.
    bool Cancelled() const;
    void SetCancelled(bool cancelled) { FCancelled = cancelled; }
    /// Asks whether to go on: true stops.
    bool AskCancel(const QString &question = {});

    // The end: shows the log until the user has read it.
    void Finish() { Finish({}, Line); }
    void FinishInfo(const QString &text) { Finish(text, Notice); }
    void FinishWarning(const QString &text) { Finish(text, Warning); }
    void FinishError(const QString &text) { Finish(text, Error); }
    /// Without a word.
    void Close();

    QStringList Log() const;
    const QStringList &Errors() const { return FErrors; }
    /// Shows what was said in a window of its own, to be copied or printed.
    void ShowLog(const QString &caption) const { DBScreenApp->ShowStrings(caption, Log()); }

    void done(int result) override;

private:
    enum TKind { Line, Notice, Warning, Error };

    void Add(const QString &text, TKind kind);
    void Finish(const QString &text, TKind kind);
    void ShowState();
    void SaveLog();

    QString FTitle, FProgressText, FSubText;
    QListWidget *FLog;
    QProgressBar *FBar, *FSubBar;
    QLabel *FIcon;
    QPushButton *FStop, *FSave;
    QStringList FErrors;
    bool FRunning = false, FCanCancel = false, FCancelled = false;
};

/// The one that all code shares.
TFProgressWizard &ProgressWizard();
