#include "R_Obun.h"

#include <QTemporaryDir>

#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/reports/IApplicationMailSender.h"
#include "platform/data/TSQLDataSet.h"
#include "production/statements/C_PrintTOB.h"
#include "production/statements/R_TOBPresentRep.h"

static bool PresentDeviation(const QString &scenario, const QString &caseGUID, const QString &cardGUID,
                             const QString &params, TPresentMode mode)
{
    TShellPrintTOB rows(StatementById(scenario), caseGUID, cardGUID);
    return RTOBPresentRep->PresentShell(scenario, &rows, params, "NoDialog", {}, mode);
}

void PrintDeviationCard(const QString &scenario, const QString &caseGUID, const QString &cardGUID, TPrintKind kind)
{
    PresentDeviation(scenario, caseGUID, cardGUID, {}, TPresentMode(PrintKindToReportMode(kind)));
}

bool CanMailDeviationCard()
{
    return ApplicationMailSender;
}

/// The file lies in a folder that nobody else sees, and goes with it.
void MailDeviationCard(const QString &cardGUID)
{
    const auto card = SqlWork->OpenQuery({"SELECT * FROM pr_tob WHERE GUID = ?", cardGUID});
    if (card->IsEmpty())
        throw EError("Tej karty odstępstw już nie ma: ktoś ją usunął.");
    const auto text = [&card](const char *field) { return (*card)[field]->AsString(); };
    const QTemporaryDir folder;
    if (!folder.isValid())
        throw EError("Nie można utworzyć folderu na wydruk.");
    if (!PresentDeviation(ConstructionDeviationPaper, text("Case_GUID"), cardGUID,
                          "PrintMode=PDF;OutputPath=" + folder.path() + ";ExportFilename=Karta odstępstw", pmPDF))
        return;
    const QStringList lines{"Nr zmiany: " + text("nr_zmiany"),
                            "Nazwa: " + text("Nazwa"),
                            "Data zmiany: " + (*card)["date_loco"]->AsDateTime().toString("yyyy-MM-dd"),
                            "Nr rysunku: " + text("ParamA"),
                            "",
                            "Uwagi: " + text("Uwagi")};
    ApplicationMailSender->SendInteractive(
        {.Subject = "OBUN: " + text("Nazwa"),
         .Body = lines.join('\n'),
         .Attachments = {QDir(folder.path()).entryInfoList(QDir::Files).value(0).filePath()},
         .FromCompany = true});
}
