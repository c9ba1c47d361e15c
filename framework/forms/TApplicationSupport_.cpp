#include "TApplicationSupport_.h"

#include "framework/props/Host.h"

QString TApplicationSupport_::GetTitle() const
{
    return QGuiApplication::applicationDisplayName();
}

QString TApplicationSupport_::GetPrintedByText(bool withDate, const QString &extra) const
{
    const QDateTime built = QFileInfo(QCoreApplication::applicationFilePath()).lastModified();
    const QString version = QCoreApplication::applicationVersion() + built.toString(QStringLiteral("-yyMMdd-HHmm")) +
                            QLatin1Char('-') + extra;
    const QString date =
        withDate ? QDateTime::currentDateTime().toString(QStringLiteral("   yyyy-MM-dd HH:mm")) : QString();
    return QStringLiteral(" (OvraNet) Wydrukowano programem %1 %2 firmy %3 (wer.%4) %5")
        .arg(GetTitle(), QString(), QCoreApplication::organizationName(), version, date);
}

bool TApplicationSupport_::SendErrorReport(const QString &report, const QString &title)
{
    return DeliverErrorReport(GetDiagnosticReport(), report, title);
}

bool TApplicationSupport_::DeliverErrorReport(const QString &, const QString &, const QString &)
{
    return false;
}

QString TApplicationSupport_::GetHostInfo(int kind) const
{
    return kind == 0 ? GetLocalIPAddress() : kind == 1 ? GetComputerNameStr() : HostInfoText();
}

void TApplicationSupport_::Terminate()
{
    QCoreApplication::quit(); // unless a window with unsaved edits refuses
}
