#include "R_STZTMGPresentRep.h"

#include "documents/guards/C_DocumentStatus.h"
#include "framework/data/RowKeys.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/reports/TPrintProgress.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TApplication.h"
#include "printing/edi/C_EdiInvoice.h"
#include "printing/fiscal/C_FiscalDriver.h"
#include "printing/fiscal/C_FiscalReceipt.h"
#include "reports/print/TPresentAgent.h"
#include "reports/print/TRAutoPresentRep.h"

static const TSetting<QString> UsualOfSeries("Wydruki", "PrintSeryjnyScenariuszDomyslny", "");
static const TSetting<bool> ChoosesForSeries("Wydruki", "WydrukiSeryjneAlternetywneScenariuszeDlaFV", false);
static const TSetting<bool> SentDocumentsAreIssued("", "Przestaw_status_opng_po_wydruku_mailem", false);
static const TSetting<bool> SentOrdersAreConfirmed("", "Przestaw_status_zmng_po_wydruku_mailem", false);
static const TSetting<bool> MailedSeriesAreIssued("", "Przestaw_status_po_wydruku_mailem", false);

static const char *const SeriesScenario = "STZTMGZM_FV_SERYJNA";

/// What is closed or cancelled stays so. A letter that waits for its turn has not gone yet.
static void MarkAsSent(const QString &document, bool isOrder, bool isQueued)
{
    constexpr int sent = 1, confirmed = 16;
    const QString table = isOrder ? "zmng" : "opng";
    if (isQueued) {
        SqlWork->ExecSQL({"CALL com_mailer('SENT_STATUS', ?, '', ?, '', '')", document, isOrder ? confirmed : sent});
        return;
    }
    if (SqlWork->GetIntegerValue("SELECT status FROM " + TSqlText::Name(table) + TSqlText(" WHERE GUID = ?", document),
                                 -1) == 0)
        SetDocumentStatus(document, isOrder ? confirmed : sent, table);
}

bool TRSTZTMGPresentRep::PresentObject(const QString &scenario, const QVariant &objectKey, const QString &params,
                                       const QVariant &optionA, const QVariant &optionB, TPresentMode mode)
{
    if (scenario == "TOWR_NALEPKI_ZMNG") // labels are printed by whoever has the goods
        return RAutoPresentRep->PresentObject(scenario, objectKey, params, optionA, optionB, mode);
    if (scenario == "STZTMGZM_EXPORT_XML")
        return ExportEdiInvoice(PlainText(objectKey));
    const bool done = scenario == QLatin1String(SeriesScenario)
                          ? TRPresentRepPersist::PresentObject(UsualOfSeries(), objectKey,
                                                               params.isEmpty() ? "Seryjna=1;ExportFilename=Dok_[idn]"
                                                                                : params + ";Seryjna=1",
                                                               "NoDialog", optionB, mode)
                          : TRPresentRepPersist::PresentObject(scenario, objectKey, params, optionA, optionB, mode);
    const bool isSent = mode == pmMail || mode == pmPDF || Params["PrintMode"] == "PDF";
    if (done && isSent && (FWasOrder ? SentOrdersAreConfirmed() : SentDocumentsAreIssued()))
        MarkAsSent(PlainText(objectKey), FWasOrder, mode == pmMail && ServerSendsMail());
    return done;
}

/// The presenter knows what is usual for the document.
bool TRSTZTMGPresentRep::SendByMail(const QString &scenario, const QString &objectKey)
{
    const bool isNamed = scenario.size() > 1 || objectKey.isEmpty();
    return TRPresentRepPersist::SendByMail(isNamed ? scenario : DefaultScenarioForDocument(objectKey), objectKey);
}

bool TRSTZTMGPresentRep::PresentShell(const QString &scenario, TPersistentDataSetBrowseShell *shell,
                                      const QString &params, const QVariant &optionA, const QVariant &optionB,
                                      TPresentMode mode)
{
    if (scenario != QLatin1String(SeriesScenario))
        return TRPresentRepPersist::PresentShell(scenario, shell, params, optionA, optionB, mode);
    if (!shell || !shell->HasRecords()) {
        DBScreenApp->ShowMessage("Przed wydrukiem seryjnym należy zaznaczyć pozycje, które mają zostać wydrukowane.");
        return false;
    }
    return ChooseScenarioOfSeries((*shell)["GUID"]->AsString()) && PrintSeries(*shell, Scenario, params, mode);
}

/// One for all documents; those of other kinds have their own.
bool TRSTZTMGPresentRep::ChooseScenarioOfSeries(const QString &first)
{
    Scenario = UsualOfSeries();
    DialogOptionA = DialogOptionB = {};
    if (!ChoosesForSeries())
        return true;
    const QVariantList kind = SqlWork->GetRowValues({"SELECT rodzaj, rodzaj_typ FROM opng WHERE GUID = ? UNION ALL "
                                                     "SELECT rodzaj, rodzaj_typ FROM zmng WHERE GUID = ?",
                                                     first, first});
    return ChooseScenarioByKind(kind.value(0).toInt(), kind.value(1).toInt());
}

/// What does not come out is left, and told of at the end. Only a document that has no printout ends the series.
bool TRSTZTMGPresentRep::PrintSeries(TPersistentDataSetBrowseShell &documents, const QString scenario,
                                     const QString &params, TPresentMode mode)
{
    const bool previews = mode == pmPreview;
    const QString all = params + ";Seryjna=1;PrintWithNoDialogs=1" + (previews ? ";OnlyPrepare=1" : "");
    const int count = documents.GetDataSet()->RecordCount();
    const TField *const number = documents.FindField("nrdokfin");
    const auto mark = [&](const char *field) {
        if (!documents.FindField(field))
            return;
        documents.EditIfNeeded();
        documents[field]->SetValue(1);
        documents.Post();
    };
    PresentAgent.Clear();
    const auto forget = qScopeGuard([] { PresentAgent.Clear(); });
    TPresentSeries series(count);
    FReceiptsOfSeries.clear();
    const auto receipts = qScopeGuard([&] { // also of a series that was broken off
        if (!previews || PresentAgent.HasPrinted())
            TApplication::Safely([this] { RegisterSeries(); });
    });
    {
        const QString title = "Wydruk seryjny zaznaczonych dokumentów";
        const TPrintProgress progress(title);
        int at = 0;
        bool cancelled = false, ended = false;
        ForEachRow(*documents.GetDataSet(), [&] {
            if (ended || cancelled)
                return;
            if (at++ == 0 || mode == pmMail) { // a letter that has gone takes the window with it
                DBScreenApp->ProgressStart(akCopyFiles, title);
                DBScreenApp->ProgressSetRange(0, count);
                DBScreenApp->ProgressSetCancelVisible(true);
            }
            DBScreenApp->ProgressSetPosition(at, QString("Postęp %1 z %2 (%3%)\nPrzygotowanie dokumentu \"%4\"")
                                                     .arg(at)
                                                     .arg(count)
                                                     .arg(at * 100 / count)
                                                     .arg(number ? number->AsString() : QString()));
            DBScreenApp->ProcessMessages();
            cancelled = DBScreenApp->ProgressCancelled();
            if (cancelled)
                return;
            const QString document = documents["GUID"]->AsString();
            const bool done = series.Present(number ? number->AsString() : document, [&] {
                return PresentObject(scenario, document, all, "NoDialog", {}, mode);
            });
            cancelled = !done && DBScreenApp->ProgressCancelled();
            ended = !done && Scenario.isEmpty();
            if (!done || previews)
                return;
            mark("printed");
            if (mode == pmMail && MailedSeriesAreIssued()) {
                MarkAsSent(document, FWasOrder, ServerSendsMail());
                mark("status");
            }
        });
        if (cancelled)
            return false;
        DBScreenApp->ProgressSetPosition(count, "Wydruk został wykonany");
    }
    const bool shown = !previews || PresentAgent.OutputAll(pmPreview, true);
    return series.Finish(mode) && shown;
}

/// One after another, once all papers are there. Those that are not registered are told of together.
void TRSTZTMGPresentRep::RegisterSeries()
{
    const QStringList printed = std::exchange(FReceiptsOfSeries, {});
    if (printed.isEmpty())
        return;
    const auto open =
        SqlWork->OpenQuery({"SELECT GUID, nrdokfin FROM opng WHERE GUID IN (?) AND paragon_printed <> 1 ORDER BY idn",
                            QVariantList(printed.begin(), printed.end())});
    TFiscalStation station;
    const bool hasPrinter = !open->IsEmpty() && ReadFiscalPrinterRegistry(station);
    QStringList left;
    for (; !open->Eof(); open->Next()) {
        QString reason;
        try {
            if (hasPrinter && PrintFiscalReceipt((*open)["GUID"]->AsString()))
                continue;
        } catch (const EError &error) {
            reason = ": " + error.Message();
        }
        left += (*open)["nrdokfin"]->AsString() + reason;
    }
    if (!left.isEmpty())
        DBScreenApp->ShowWarning("Drukarka fiskalna nie zarejestrowała:\n" + left.join('\n'));
}

bool TRSTZTMGPresentRep::PresentShellAlt(TClientDataSetBrowseShell &list, TPresentMode mode)
{
    QVariantList keys = list.ChosenKeys();
    if (keys.isEmpty())
        keys += QString();
    TFlatCDSShell documents(
        {"SELECT GUID, nrdokfin, 0 AS printed FROM (SELECT GUID, IF(grupaoper = 2, nrdokmag, "
         "nrdokfin) AS nrdokfin FROM opng WHERE GUID IN (?) UNION ALL SELECT GUID, nrzamw FROM zmng "
         "WHERE GUID IN (?)) d ORDER BY FIELD(GUID, ?)",
         keys, keys, keys});
    documents.Reopen();
    return PresentShell(SeriesScenario, &documents, {}, {}, {}, mode);
}
