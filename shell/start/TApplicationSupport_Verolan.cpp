#include "TApplicationSupport_Verolan.h"

#include "framework/props/CompanySettings.h"

#include "Diagnostics.h"
#include "framework/reports/IApplicationMailSender.h"

static const TSetting<bool> ReportHasAttachment("Mail", "System_raport_zalacznik", true);

static QString Helper()
{
    return ReportAddress();
}

QString TApplicationSupport_Verolan::GetDiagnosticReport() const
{
    return GetDiagnosticSection();
}

bool TApplicationSupport_Verolan::CanSendErrorReport() const
{
    return ApplicationMailSender && !Helper().isEmpty();
}

bool TApplicationSupport_Verolan::DeliverErrorReport(const QString &diagnostics, const QString &report,
                                                     const QString &title)
{
    QString comment;
    if (!CanSendErrorReport() ||
        !DBScreenApp->EditMemo(comment,
                               QStringLiteral("Prosimy opisać czynności poprzedzające błąd (Anulowanie=nie wysyłaj)")))
        return false;
    const QString line(72, u'_'), dots(72, u'.');
    TMail mail{.Subject = QStringLiteral("ERROR firmie %1").arg(GetCustomerName()),
               .Body = QStringList{line, title, report, dots, QStringLiteral("Komentarz użytkownika"), dots, comment,
                                   line, diagnostics}
                           .join(u'\n'),
               .To = {Helper()},
               .FromCompany = true,
               .NoReadReceipt = true};
    DBScreenApp->ProcessMessages(); // the dialog is no part of the picture
    if (ReportHasAttachment())
        mail.Attachments += TakeScreenshot();
    return ApplicationMailSender->SendDirect(mail);
}
