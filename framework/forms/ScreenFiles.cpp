#include <QFileDialog>
#include <QProcess>

// The UI service's way to files, other programs and texts to read.

#include "TDefaultDBScreenApplication.h"

#include "platform/data/TSQLConnection.h"

#include "EChoicePrintReport.h"
#include "TShowStringsDlg.h"

/// "Pliki tekstowe|*.TXT|Wszystkie pliki|*.*" as Qt has it.
static QStringList NameFilters(const QString &filter)
{
    const QStringList parts = filter.split(QLatin1Char('|'));
    QStringList result;
    for (int i = 0; i + 1 < parts.size(); i += 2) {
        QString patterns = parts[i + 1];
        patterns.replace(QLatin1Char(';'), QLatin1Char(' ')).replace(QLatin1String("*.*"), QLatin1String("*"));
        const QString shown = QStringLiteral("(%1)").arg(patterns);
        result += parts[i].endsWith(shown) ? parts[i] : parts[i] + QLatin1Char(' ') + shown;
    }
    return result;
}

static bool AskFile(QFileDialog &dialog, QString &fileName, const QString &extension, const QString &filter)
{
    TSaveScope::CheckMayAsk(dialog.windowTitle());
    dialog.setNameFilters(NameFilters(filter));
    dialog.setDefaultSuffix(extension.section(QLatin1Char('.'), -1));
    const QFileInfo file(fileName);
    if (!fileName.isEmpty() && file.isAbsolute())
        dialog.setDirectory(file.path());
    dialog.selectFile(file.fileName());
    if (dialog.exec() != QDialog::Accepted)
        return false;
    fileName = dialog.selectedFiles().first();
    return true;
}

bool TDefaultDBScreenApplication::OpenFileDialog(QString &fileName, const QString &extension, const QString &filter)
{
    QFileDialog dialog(QApplication::activeWindow());
    dialog.setFileMode(QFileDialog::ExistingFile);
    return AskFile(dialog, fileName, extension, filter);
}

bool TDefaultDBScreenApplication::SaveFileDialog(QString &fileName, const QString &extension, const QString &filter)
{
    QFileDialog dialog(QApplication::activeWindow());
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    QString name = fileName;
    if (name.isEmpty())
        name = QStringLiteral("Nowy.") + extension.section(QLatin1Char('.'), -1);
    else if (!QFileInfo(name).isAbsolute()) // what is saved may be called "Plan 1/2027"
        name.replace(u'/', u'_');
    if (!AskFile(dialog, name, extension, filter))
        return false;
    fileName = name;
    return true;
}

int TDefaultDBScreenApplication::RunAndWait(const QString &program, const QStringList &arguments, const QString &folder)
{
    QProcess process;
    process.setWorkingDirectory(folder);
    process.setProcessChannelMode(QProcess::ForwardedChannels);
    QEventLoop waiting;
    QObject::connect(&process, &QProcess::finished, &waiting, &QEventLoop::quit);
    QObject::connect(&process, &QProcess::errorOccurred, &waiting, &QEventLoop::quit);
    process.start(program, arguments);
    if (process.state() != QProcess::NotRunning)
        waiting.exec();
    return process.error() == QProcess::UnknownError ? process.exitCode() : -1;
}

bool TDefaultDBScreenApplication::ShellOpen(const QString &target)
{
    return QDesktopServices::openUrl(QUrl::fromUserInput(target, QDir::currentPath(), QUrl::AssumeLocalFile));
}

void TDefaultDBScreenApplication::ShowStrings(const QString &caption, const QStringList &lines)
{
    ShowText(caption, lines.join(QLatin1Char('\n')));
}

void TDefaultDBScreenApplication::ShowText(const QString &caption, const QString &text)
{
    TSaveScope::AfterEnd([=] { TShowStringsDlg(caption, text, TShowStringsDlg::Plain).exec(); });
}

void TDefaultDBScreenApplication::ShowHTML(const QString &caption, const QString &body)
{
    TSaveScope::AfterEnd([=] { TShowStringsDlg(caption, body, TShowStringsDlg::HTML).exec(); });
}

bool TDefaultDBScreenApplication::ChooseReportFromMenu(int &tag, QMenu *menu, const QString &caption, const QIcon &icon)
{
    return menu && TEChoicePrintReport(menu, caption, icon).Choose(tag);
}

bool TDefaultDBScreenApplication::ChooseReportFromList(int &tag, const QString &items, const QString &caption,
                                                       const QIcon &icon)
{
    QMenu menu;
    int place = 0;
    for (const QString &item : items.split(QLatin1Char(';'), Qt::SkipEmptyParts))
        menu.addAction(item.section(QLatin1Char('='), 0, 0))->setData(place++);
    return !menu.isEmpty() && ChooseReportFromMenu(tag, &menu, caption, icon);
}
