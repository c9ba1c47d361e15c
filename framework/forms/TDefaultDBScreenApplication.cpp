#include "TDefaultDBScreenApplication.h"

#include "platform/data/LockWait.h"
#include "platform/data/TSQLConnection.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TypedWork.h"

#include "TFCOMProgress.h"
#include "TFProgressWizard.h"
#include "TMessageDialog.h"

TDefaultDBScreenApplication::TDefaultDBScreenApplication()
{
    DBScreenApp = this;
    FShowErrorBefore = std::exchange(TApplication::ShowError, [this](const std::exception &error) {
        ProgressEnd(); // of the work that failed
        ShowErrorReport({}, &error);
    });
    AskToKeepWork = [this] {
        return MessageBoxKind("Dane uległy zmianie!", "Czy chcesz zachować dokonane zmiany ?", mkYesNoCancel);
    };
    TLockWait::Question = [](qint64 connection) { return TSqlText("SELECT Row_Lock_Holder(?)", connection); };
    TRoutineEnd::Command = [](qint64 connection) { return TSqlText("CALL End_Statement(?)", connection); };
    TLockWait::Tell = [this](const QString &holder) {
        ProgressText(QStringLiteral("Te same dane zapisuje właśnie %1. Zapis nastąpi, gdy skończy.")
                         .arg(holder.isEmpty() ? QStringLiteral("ktoś inny") : holder));
    };
}

TDefaultDBScreenApplication::~TDefaultDBScreenApplication()
{
    AskToKeepWork = [] { return mrNo; };
    TLockWait::Question = nullptr;
    TLockWait::Tell = nullptr;
    TRoutineEnd::Command = nullptr;
    TApplication::ShowError = FShowErrorBefore;
    DBScreenApp = nullptr;
}

// Messages and questions

void TDefaultDBScreenApplication::Tell(const QString &text, TMessageKind kind)
{
    if (!text.isEmpty())
        MessageBoxKind(text, {}, kind);
}

void TDefaultDBScreenApplication::ShowHelpMessage(const QString &text, const QString &topic, TMessageKind kind)
{
    TSaveScope::AfterEnd([=] {
        TMessageDialog message(text, {}, kind);
        if (!HelpServer.isEmpty())
            message.AddSideButton(
                QStringLiteral("Pomoc online"), [topic] { OpenHelpWikiPage(topic); }, QStringLiteral("help-contents"));
        message.Ask();
    });
}

bool TDefaultDBScreenApplication::AskYesNo(const QString &text, bool defaultYes)
{
    TSaveScope::CheckMayAsk(text);
    TMessageDialog question(text, {}, mkYesNo);
    question.SetDefaultResult(defaultYes ? mrYes : mrNo);
    question.setProperty(Signs::Tells, !defaultYes); // a habitual Enter would leave it unread
    return question.Ask() == mrYes;
}

TModalResult TDefaultDBScreenApplication::MessageBoxKind(const QString &text, const QString &detail, TMessageKind kind)
{
    if (kind == mkInfo || kind == mkWarning || kind == mkError) {
        TSaveScope::AfterEnd([=] { TMessageDialog(text, detail, kind).Ask(); });
        return mrOk;
    }
    TSaveScope::CheckMayAsk(text);
    return TMessageDialog(text, detail, kind).Ask();
}

void TDefaultDBScreenApplication::SetProcessInfo(const QString &text, QObject *module)
{
    if (!text.isEmpty())
        FProcessText = text;
    FModule = module;
}

void TDefaultDBScreenApplication::ClearProcessModule()
{
    FProcessText.clear();
    FModule = nullptr;
}

QString TDefaultDBScreenApplication::ErrorSurroundings() const
{
    QStringList lines;
    if (!FProcessText.isEmpty())
        lines += QStringLiteral("Podczas procesu: \"%1\" wystąpił błąd...").arg(FProcessText);
    if (FModule) {
        const QString name = FModule->objectName();
        lines += QStringLiteral("Zgłasza moduł: \"%1\"")
                     .arg(name.isEmpty() ? QString::fromLatin1(FModule->metaObject()->className()) : name);
    }
    return lines.join(QLatin1Char('\n'));
}

static QString MessageOf(const std::exception &error)
{
    if (const auto *const known = dynamic_cast<const EError *>(&error))
        return known->Message();
    if (dynamic_cast<const std::bad_alloc *>(&error))
        return QStringLiteral("Zabrakło pamięci. Zamknij część okien i spróbuj ponownie.");
    return QStringLiteral("Nieoczekiwany błąd programu (%1).").arg(QString::fromUtf8(error.what()));
}

static QString CurrentErrorMessage()
{
    try {
        if (std::current_exception())
            throw;
    } catch (const std::exception &error) {
        return MessageOf(error);
    }
    return {};
}

static void ShowReport(const QString &message, const QString &detail, const QString &technical)
{
    TMessageDialog report(message, detail, mkError);
    if (!technical.isEmpty())
        report.AddTechnicalText(technical);
    if (AppSupport && AppSupport->CanSendErrorReport())
        report.AddSideButton(
            QStringLiteral("Wyślij"),
            [&] { AppSupport->SendErrorReport(message + QStringLiteral("\n\n") + detail, AppSupport->GetTitle()); },
            QStringLiteral("mail-send"));
    report.Ask();
}

void TDefaultDBScreenApplication::ShowErrorReport(const QString &text, const std::exception *error)
{
    QStringList parts = {error ? MessageOf(*error) : CurrentErrorMessage(), text, ErrorSurroundings()};
    parts.removeAll(QString());
    const QString message = parts.isEmpty() ? QStringLiteral("Wystąpił błąd...") : parts.takeFirst();
    const QString detail = parts.join(QStringLiteral("\n\n"));

    const auto *const refusal = dynamic_cast<const ESqlError *>(error);
    const QString technical = refusal ? (refusal->ServerText + "\n\n" + refusal->Statement).trimmed() : QString();
    TSaveScope::AfterEnd([=] { ShowReport(message, detail, technical); });
}

// Progress

/// The window gets its contents before it is shown: window managers misplace a window that changes its size while it
/// appears.
TFCOMProgress &TDefaultDBScreenApplication::Progress()
{
    if (!FProgress)
        FProgress = std::make_unique<TFCOMProgress>();
    return *FProgress;
}

void TDefaultDBScreenApplication::ProgressShow()
{
    Progress().SetDescription(QStringLiteral("Inicjowanie połączenia z serwerem..."));
    FProgress->show();
    ProcessMessages();
}

void TDefaultDBScreenApplication::ProgressShow(TAnimationKind kind, const QString &title, bool bar)
{
    Progress().SetAnimation(kind);
    if (!title.isEmpty())
        FProgress->SetTitle(title);
    FProgress->ShowBar(bar);
    ProgressShow();
}

void TDefaultDBScreenApplication::ProgressStart(TAnimationKind kind, const QString &title)
{
    ProgressShow(kind, title, true);
}

void TDefaultDBScreenApplication::ProgressWait(const QString &title)
{
    ProgressShow(akStopwatch, title, false);
}

void TDefaultDBScreenApplication::ProgressEnd()
{
    FProgress.reset();
}

void TDefaultDBScreenApplication::ProgressSetRange(int minimum, int maximum)
{
    if (FProgress)
        FProgress->SetRange(minimum, maximum);
}

void TDefaultDBScreenApplication::ProgressSetPosition(int position, const QString &text)
{
    if (!FProgress)
        return;
    FProgress->SetPosition(position);
    ProgressText(text);
}

void TDefaultDBScreenApplication::ProgressStepBy(int amount, const QString &text)
{
    if (FProgress)
        ProgressSetPosition(FProgress->Position() + amount, text);
}

void TDefaultDBScreenApplication::ProgressText(const QString &text)
{
    if (!FProgress)
        return;
    // A bar that moves a thousand times a second need not be painted as often; a new text is to be read.
    const bool same = !FProgress->SetDescription(text);
    if (same && FPainted.isValid() && !FPainted.hasExpired(40))
        return;
    FPainted.start();
    ProcessMessages();
}

void TDefaultDBScreenApplication::ProgressShowBar(bool visible)
{
    if (!FProgress)
        return;
    FProgress->ShowBar(visible);
    ProcessMessages();
}

void TDefaultDBScreenApplication::ProgressSetCancelVisible(bool visible)
{
    if (FProgress)
        FProgress->SetCancelVisible(visible);
}

bool TDefaultDBScreenApplication::ProgressCancelled() const
{
    return FProgress && FProgress->Cancelled();
}

void TDefaultDBScreenApplication::ProgressSetCancelled(bool cancelled)
{
    if (FProgress)
        FProgress->SetCancelled(cancelled);
}

void TDefaultDBScreenApplication::ProcessMessages()
{
    // Without a progress window in front, clicks and keys would begin something new in the middle of the old.
    QEventLoop::ProcessEventsFlags events = QEventLoop::X11ExcludeTimers;
    const auto *const log = qobject_cast<TFProgressWizard *>(QApplication::activeModalWidget());
    if (!FProgress && !(log && log->IsRunning()))
        events |= QEventLoop::ExcludeUserInputEvents;
    QCoreApplication::processEvents(events);
}

void TDefaultDBScreenApplication::Begin(const std::function<void()> &cancel)
{
    FProgressOfStatement = !FProgress;
    Progress().OfferCancel(cancel);
    if (FProgressOfStatement) {
        ProgressWait(QStringLiteral("Proszę czekać..."));
        ProgressText(QStringLiteral("Serwer przygotowuje dane."));
    }
}

void TDefaultDBScreenApplication::End()
{
    if (FProgressOfStatement)
        ProgressEnd();
    else if (FProgress)
        FProgress->OfferCancel({});
}
