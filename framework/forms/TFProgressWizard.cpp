#include "TFProgressWizard.h"

#include <QProgressBar>

#include "platform/data/EError.h"

#include "TextFiles.h"

TFProgressWizard &ProgressWizard()
{
    static TFProgressWizard *window = nullptr;
    if (!window) {
        window = new TFProgressWizard;
        QObject::connect(qApp, &QCoreApplication::aboutToQuit, window, &QObject::deleteLater);
        QObject::connect(window, &QObject::destroyed, [] { window = nullptr; });
    }
    return *window;
}

TFProgressWizard::TFProgressWizard()
    : TFormDialog(QGuiApplication::applicationDisplayName()), FLog(new QListWidget), FBar(new QProgressBar),
      FSubBar(new QProgressBar), FIcon(new QLabel)
{
    setObjectName(QStringLiteral("FProgressWizard"));
    setWindowModality(Qt::ApplicationModal);
    const int line = fontMetrics().height();
    FLog->setMinimumSize(line * 36, line * 16);
    FLog->setWordWrap(true);
    FLog->setSelectionMode(QAbstractItemView::ExtendedSelection);
    SetForm(Form{
        Row{Control(FIcon).Visible([this] { return !FIcon->pixmap().isNull(); }),
            Text([this] { return FTitle; }).Heading()},
        Control(FLog),
        Column{Text([this] { return FSubText; }), Control(FSubBar)}.Visible(
            [this] { return FRunning && FSubBar->maximum() > 0; }),
        Text([this] { return FProgressText; }).Visible([this] { return FRunning && !FProgressText.isEmpty(); }),
        Control(FBar).Visible([this] { return FRunning && FBar->maximum() > 0; }),
    });
    FSave = AddSideButton(
        QStringLiteral("Zachowaj zawartość do pliku"), [this] { SaveLog(); }, "document-save");
    FSave->setShortcut(QKeySequence::Save);
    FStop = AddButton(QStringLiteral("&Przerwij"), mrOk);
    connect(FStop, &QPushButton::pressed, this, [this] { // a key lets go by a timer, and those rest during the work
        if (FRunning)
            done(mrOk);
    });
}

void TFProgressWizard::Start(const QString &title, const QString &firstLine, int steps, bool canCancel)
{
    FLog->clear();
    FErrors.clear();
    FIcon->setPixmap({});
    FTitle = title;
    FProgressText.clear();
    FSubText.clear();
    FSubBar->setRange(0, 0);
    FRunning = true;
    FCancelled = false;
    FCanCancel = canCancel;
    FBar->setRange(0, steps);
    FBar->setValue(0);
    setWindowTitle(QStringLiteral("Proszę czekać..."));
    ShowState();
    show();
    AddLine(firstLine);
    DBScreenApp->ProcessMessages();
}

void TFProgressWizard::ShowState()
{
    FStop->setText(FRunning ? QStringLiteral("&Przerwij") : QStringLiteral("OK"));
    FStop->setVisible(!FRunning || FCanCancel);
    FStop->setEnabled(!FRunning || !FCancelled);
    // What is typed while the window comes was meant for another one.
    FStop->setDefault(!FRunning);
    FStop->setFocusPolicy(FRunning ? Qt::NoFocus : Qt::StrongFocus);
    FSave->setVisible(!FRunning);
    View()->Refresh();
}

// How far it is

void TFProgressWizard::SetMax(int steps)
{
    FBar->setMaximum(steps);
    View()->Refresh();
}

void TFProgressWizard::SetPosition(int position)
{
    FBar->setValue(position);
    DBScreenApp->ProcessMessages();
}

void TFProgressWizard::StepBy(int steps)
{
    SetPosition(FBar->value() + steps);
}

void TFProgressWizard::SetProgressText(const QString &text)
{
    FProgressText = text;
    View()->Refresh();
    DBScreenApp->ProcessMessages();
}

void TFProgressWizard::SetSubMax(int steps)
{
    FSubBar->setRange(0, steps);
    View()->Refresh();
    SetSubPosition(0);
}

void TFProgressWizard::SetSubPosition(int position)
{
    FSubBar->setValue(position);
    DBScreenApp->ProcessMessages();
}

void TFProgressWizard::SubStepBy(int steps)
{
    SetSubPosition(FSubBar->value() + steps);
}

void TFProgressWizard::SetSubText(const QString &text)
{
    FSubText = text;
    View()->Refresh();
    DBScreenApp->ProcessMessages();
}

// The log

void TFProgressWizard::AddStep(const QString &text)
{
    AddLine(text);
    SetPosition(0);
}

void TFProgressWizard::Add(const QString &text, TKind kind)
{
    static const char *const icons[] = {"dialog-ok-apply", "dialog-information", "dialog-warning", "dialog-error"};
    if (text.isEmpty())
        return;
    QStringList lines = text.split(QLatin1Char('\n'));
    new QListWidgetItem(QIcon::fromTheme(QString::fromLatin1(icons[kind])), lines.takeFirst(), FLog);
    for (const QString &line : lines)
        FLog->addItem(QStringLiteral("        ") + line);
    FLog->scrollToBottom();
    DBScreenApp->ProcessMessages();
}

void TFProgressWizard::AddError(const QString &text)
{
    if (!text.isEmpty())
        FErrors += text;
    Add(text, Error);
}

void TFProgressWizard::AddExceptionError(const QString &text)
{
    QString message;
    try {
        if (std::current_exception())
            throw;
    } catch (const EError &error) {
        message = error.Message();
    } catch (const std::exception &error) {
        message = QString::fromUtf8(error.what());
    }
    if (!message.isEmpty())
        message = QStringLiteral("Błąd: \"%1\"").arg(message);
    AddError(text.isEmpty() || message.isEmpty() ? text + message : text + QLatin1Char(' ') + message);
}

QStringList TFProgressWizard::Log() const
{
    QStringList lines;
    for (int row = 0; row < FLog->count(); ++row)
        lines += FLog->item(row)->text();
    return lines;
}

void TFProgressWizard::SaveLog()
{
    QString fileName = FTitle.left(40);
    if (DBScreenApp->SaveFileDialog(fileName, QStringLiteral("*.TXT"), QStringLiteral("Plik tekstowy (*.txt)|*.txt")))
        WriteTextFile(fileName, Log().join(QLatin1Char('\n')));
}

// The end

bool TFProgressWizard::Cancelled() const
{
    if (FRunning)
        DBScreenApp->ProcessMessages();
    return FCancelled;
}

bool TFProgressWizard::AskCancel(const QString &question)
{
    FCancelled = DBScreenApp->AskYesNo(question.isEmpty() ? QStringLiteral("Czy przerwać proces?") : question);
    ShowState(); // he may press the button again
    return FCancelled;
}

void TFProgressWizard::Finish(const QString &text, TKind kind)
{
    static const QStyle::StandardPixmap icons[] = {QStyle::SP_CustomBase, QStyle::SP_MessageBoxInformation,
                                                   QStyle::SP_MessageBoxWarning, QStyle::SP_MessageBoxCritical};
    if (kind == Error)
        AddError(text);
    else
        Add(text, kind);
    hide();
    setAttribute(Qt::WA_Moved, false); // after quick work it has no place of its own yet
    FRunning = false;
    if (kind != Line)
        FIcon->setPixmap(style()->standardIcon(icons[kind]).pixmap(fontMetrics().height() * 2));
    setWindowTitle(FCancelled           ? QStringLiteral("Proces przerwano!")
                   : !FErrors.isEmpty() ? QStringLiteral("Zakończono z błędami!")
                   : kind == Warning    ? QStringLiteral("Zakończono z uwagami!")
                                        : QStringLiteral("Zakończono pomyślnie!"));
    ShowState();
    // The desktop may still be closing the window of quick work, and puts this one into its corner for that.
    QTimer::singleShot(200, this, [this] {
        if (isVisible() && frameGeometry().left() <= screen()->availableGeometry().left())
            adjustPosition(parentWidget());
    });
    exec();
}

void TFProgressWizard::Close()
{
    FRunning = false;
    hide();
}

void TFProgressWizard::done(int result)
{
    if (!FRunning)
        return TFormDialog::done(result);
    // It goes when the work ends, not before.
    FCancelled = FCancelled || FCanCancel;
    ShowState();
}
