#include "C_PrintDocument.h"

#include "C_DocumentTotals.h"
#include "C_InstanceLabels.h"
#include "R_RWPW.h"
#include "R_STZTMGPresentRep.h"
#include "documents/guards/C_DocumentStatus.h"
#include "documents/register/C_PlacesSprzedaz.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IEventLog.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "reports/print/PrintScenarios.h"
#include "reports/print/TRAutoPresentRep.h"
#include "shell/places/SysIds.h"

static const TSetting<bool> AsKindSays("Wydruki\\FV", "Domyslny tryb druku z operdoc", true);
static const TSetting<bool> AsksAfterIssue("Wydruki\\FV", "Pytaj o wydruk powystawieniu FV", true);
static const TSetting<bool> AskedBefore("Wydruki\\FV", "Pytaj o wydruk powystawieniu FV old", true);
static const TSetting<bool> AsksForPrinter("Wydruki\\FV", "Pytaj o drukarke powystawieniu FV", false);
static const TSetting<QString> KindsWithPrinterDialog("Wydruki\\FV", "Pytaj o drukarke powystawieniu dok wyjatki",
                                                      ";-1;");
static const TSetting<bool> PrintsAtOnce("Wydruki\\FV", "Szybki wydruk operacji po zapisie", false);
static const TSetting<QString> ScenarioOfReceipts("Wydruki\\FV", "Domyslny wydruk po wystawieniu paragonu",
                                                  "STPRN_PARAGON_I_DOKUMENT");
static const TSetting<QString> ScenarioOfBills("Wydruki\\FV", "Domyslny wydruk po wystawieniu ST RU",
                                               "STPRN_PARAGON_I_DOKUMENT");
static const TSetting<QString> ScenarioOfInvoices("Wydruki\\FV", "Domyslny wydruk FV", "");
static const TSetting<bool> MarksPrinted("Wydruki\\FV", "ZamknijWydrukowanaOperacje", false);

static TModule<TDocumentPrinter> OwnPrinter{ssModules};

bool TDocumentPrinter::Print(const QString &guid, TPrintKind kind, const QString &scenario)
{
    return VerifyDocumentTotals(guid) &&
           RAutoPresentRep->PresentObject(scenario, guid, {}, {}, {}, TPresentMode(PrintKindToReportMode(kind)));
}

bool TDocumentPrinter::PrintAs(const QString &guid, TPrintKind kind)
{
    return VerifyDocumentTotals(guid) && RAutoPresentRep->PresentObject({}, guid, "WybierzWydruk=1", {}, {},
                                                                        TPresentMode(PrintKindToReportMode(kind)));
}

void TDocumentPrinter::PrintChecked(TClientDataSetBrowseShell &list, TPrintKind kind)
{
    RSTZTMGPresentRep->PresentShellAlt(list, TPresentMode(PrintKindToReportMode(kind)));
}

bool TDocumentPrinter::MayPrintWith(const QString &scenario)
{
    return RSTZTMGPresentRep->MayPrintWith(scenario);
}

void TDocumentPrinter::PrintChangedLabels(TPrintKind kind)
{
    PrintInstanceLabels({}, kind, false, ilAllChanged);
}

void TDocumentPrinter::PrintAfterIssue(const QString &guid, int kind)
{
    enum { Nothing = 0, Ask = 2, WithoutDialog = 4 };
    if (constexpr int preview = 2; WantsRWPW(kind)) {
        if (SeesPricesOf(DocKinds(kind)))
            PrintRWPW(guid, preview);
        else
            Print(guid, pkPreview); // the usual one, which leaves out what he may not see
        return;
    }
    int mode = Ask;
    const QVariantList document = SqlWork->GetRowValues(
        {"SELECT d.PrintAutomat, IF(o.grupaoper = 2, o.nrdokmag, o.nrdokfin), o.rodzaj_typ FROM opng o "
         "JOIN operdoc d ON d.rodzaj = o.rodzaj WHERE o.GUID = ?",
         guid});
    if (document.isEmpty() || KindScenarios(DocumentFamily, kind, document[2].toInt()).isEmpty())
        return; // nothing to print
    if (const int ofKind = document[0].toInt(); AsKindSays() && ofKind >= 0)
        mode = ofKind;
    if (mode == Nothing)
        return;
    if (mode == Ask &&
        (AsksAfterIssue()
             ? DBScreenApp->MessageBoxKind(
                   "Czy chcesz teraz drukować dokument" +
                       (document[1].toString().isEmpty() ? "?" : QString("\n\"%1\"").arg(document[1].toString())),
                   {}, mkOffer) != mrYes
             : AskedBefore()))
        return;

    QString params = QString("aFirstPrint=1;aAutomatic=%1").arg(mode);
    if (!AsksForPrinter() && !KindsWithPrinterDialog().contains(QString(";%1;").arg(kind)))
        params += ";PrintWithNoDialogs=1";
    if (PrintsAtOnce())
        params += ";SimplePath=1";
    const QString scenario = kind == dkParagon    ? ScenarioOfReceipts()
                             : kind == dkRachunek ? ScenarioOfBills()
                                                  : ScenarioOfInvoices();
    if (!RAutoPresentRep->PresentObject(scenario, guid, params,
                                        mode == WithoutDialog ? QVariant("NoDialog") : QVariant(), {}, pmPrint))
        return;
    constexpr int sent = 1;
    if (MarksPrinted() && SqlWork->GetIntegerValue({"SELECT status FROM opng WHERE GUID = ?", guid}) == 0) {
        SetDocumentStatus(guid, sent);
        DBPlacesSprzedaz()->ShowChanges({});
    }
    constexpr int printed = 6;
    if (EventLog)
        EventLog->WriteText(siSprzedaz, printed,
                            "Wydruk po wystawieniu. Data: " + QDateTime::currentDateTime().toString("yyyy-MM-dd HH:mm"),
                            "opng", guid);
}
