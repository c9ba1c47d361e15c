#include "C_OperacjeCommands.h"

#include "C_Operacje.h"
#include "documents/guards/C_DocumentStatus.h"
#include "documents/guards/C_EditGuards.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/forms/TFProgressWizard.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/forms/TApplication.h"
#include "shell/places/SysIds.h"

static void LogStatusChange(int place, const QString &text, const QString &document, const QString &table = "opng")
{
    constexpr int statusChanged = 130;
    if (EventLog)
        EventLog->WriteText(place, statusChanged, text, table, document);
}

bool ChangeDocumentStatus(TClientDataSetBrowseShell &list, int place)
{
    const QString table = list.GetMainTableName();
    QSet<bool> areProduction; // such orders have statuses of their own
    for (const int row : list.ChosenRows())
        areProduction += list.GetDataSet()->ValueAt(row, list["rodzaj"]).toInt() == dkZlecenieProdukcyjne;
    if (areProduction.size() > 1) {
        DBScreenApp->ShowWarning("Zlecenia produkcyjne mają inne statusy niż pozostałe zamówienia. Zaznacz tylko "
                                 "jedne z nich.");
        return false;
    }
    const QVariantList changed =
        ChooseDocumentStatus(list.ChosenKeys(), areProduction.contains(true) ? int(dkZlecenieProdukcyjne) : -1, table);
    for (const QVariant &document : changed)
        LogStatusChange(place, "Zmiana statusu operacji", document.toString(), table);
    list.RefreshRowsByKeys(changed);
    return !changed.isEmpty();
}

bool MayChangeFiscalStatus()
{
    return User->HasRight("ZmienStatusFiskalny") || User->HasRight("OdblokujPraragonFiskalny");
}

bool SetFiscalReceiptPrinted(TClientDataSetBrowseShell &list, const QString &document, bool printed)
{
    LogStatusChange(siSprzedaz, "Zmiana statusu paragon printed", document); // an attempt is worth knowing too
    if (!MayChangeFiscalStatus() || !MayChangeDocument(document, "opng", true) ||
        SqlWork->ExecSQL({"UPDATE opng SET paragon_printed = ? WHERE GUID = ? AND paragon_printed <> ?", int(printed),
                          document, int(printed)}) == 0)
        return false;
    list.RefreshRow(document);
    return true;
}

// Closing

static bool CloseDocument(const QString &document)
{
    TSaveScope save(*SqlWork->GetConnection());
    const bool closed = SetDocumentStatus(document, ClosedDocumentStatus);
    if (closed)
        LogStatusChange(siSprzedaz, "Zamknięcie operacji", document);
    save.Commit();
    return closed;
}

/// Which they are, as the question says it.
static void CloseRows(TClientDataSetBrowseShell &list, const QList<int> &rows, const char *which)
{
    struct TOpen
    {
        QString Key, Number;
    };
    QList<TOpen> open;
    const TDataSet *const documents = list.GetDataSet();
    for (const int row : rows)
        if (documents->ValueAt(row, list["status"]).toInt() != ClosedDocumentStatus)
            open +=
                {documents->ValueAt(row, list["GUID"]).toString(), documents->ValueAt(row, list["Numer"]).toString()};
    const QString toClose = QString("Operacji do zamknięcia: %1").arg(rows.size());
    if (!DBScreenApp->AskYesNo(toClose + QString("\nJeśli chesz zamkąć %1 operacje wybierz \"Tak\"").arg(which), false))
        return;
    TFProgressWizard &progress = ProgressWizard();
    progress.Start("Zamykanie operacji", {}, int(open.size()), true);
    const auto end = qScopeGuard([&] {
        progress.Close();
        TApplication::Safely([&] { list.RefreshChanged(); });
    });
    progress.AddNotice(toClose);
    progress.AddLine("Zamykanie dokumentów...");
    int closed = 0;
    for (const TOpen &document : std::as_const(open)) {
        if (progress.Cancelled())
            break;
        progress.SetProgressText(
            QString("Operacja %1 z %2, numer \"%3\" ").arg(closed).arg(open.size()).arg(document.Number));
        progress.StepBy(1);
        closed += CloseDocument(document.Key);
    }
    if (closed == open.size() || progress.Cancelled())
        return progress.FinishInfo(QString("Zamknięto %1 operacji.").arg(closed));
    progress.FinishWarning(
        QString("Zamknięto %1 operacji. Pozostałych (%2) nie możesz zamknąć: brak uprawnień albo ktoś "
                "nad nimi pracuje.")
            .arg(closed)
            .arg(open.size() - closed));
}

void CloseOperations(TClientDataSetBrowseShell &list)
{
    QList<int> rows(list.HasRecords() ? list.GetDataSet()->RecordCount() : 0);
    std::iota(rows.begin(), rows.end(), 0);
    if (!rows.isEmpty())
        CloseRows(list, rows, "widoczne");
}

void CloseOperation(TClientDataSetBrowseShell &list, bool keepProgressOpen)
{
    if (const QList<int> rows = list.ChosenRows(); rows.size() > 1)
        return CloseRows(list, rows, "zaznaczone");
    if (!list.HasRecords() || list["status"]->AsInteger() == ClosedDocumentStatus)
        return;
    const QString document = list["GUID"]->AsString();
    TFProgressWizard &progress = ProgressWizard();
    progress.Start("Zamykanie operacji", "Zamykanie dokumentu...");
    const auto end = qScopeGuard([&] { progress.Close(); });
    const bool closed = CloseDocument(document);
    list.RefreshRow(document);
    if (!closed)
        progress.FinishWarning("Operacja nie została zamknięta: nie masz do niej uprawnień albo ktoś nad nią pracuje.");
    else if (keepProgressOpen)
        progress.FinishInfo("Zamknięto operacje.");
}

// Scanners

bool AskDocumentByScanner(const TClientDataSetBrowseShell &list, QString &document)
{
    int idn = list.HasRecords() ? list["idn"]->AsInteger() : 0;
    while (DBScreenApp->EditInteger(idn, "Zamykanie - skaner (IDN)")) {
        document = SqlWork->GetStringValue(TSqlText("SELECT GUID FROM opng O WHERE idn = ? AND deleted = 0 AND ", idn) +
                                           VisibleDocuments("O"));
        if (!document.isEmpty())
            return true;
        DBScreenApp->ShowWarning(QString("Nie ma dokumentu o numerze IDN %1.").arg(idn));
    }
    return false;
}

bool CloseByScannerIdn(TClientDataSetBrowseShell &list)
{
    QString document;
    if (!AskDocumentByScanner(list, document))
        return false;
    CloseDocument(document);
    list.RefreshRow(document);
    return true;
}

bool FindPositionByIdn(const QString &idn, QString &position)
{
    bool isNumber = false;
    const int number = idn.toInt(&isNumber);
    position = isNumber ? SqlWork->GetStringValue({"SELECT GUID FROM oppo WHERE idn = ?", number}) : QString();
    return !position.isEmpty();
}

bool AskBatchBarcode(const QString &preset, QString &position)
{
    QString code = preset;
    while (DBScreenApp->InputQuery("Wyszukiwanie...", "Podaj kod kreskowy partii:", code)) {
        if (FindPositionByIdn(code, position))
            return true;
        DBScreenApp->ShowWarning(QString("Nie ma partii o kodzie %1.").arg(code));
    }
    return false;
}

// Corrections and the mail book

bool ChooseCorrection(const QString &document, QString &chosen, const QString &caption)
{
    TFlatCDSShell corrections(TSqlText("SELECT D.nazwa AS Dokument, O.datawystaw, O.nrdokfin, "
                                       "O.zmagazynu, O.domagazynu, O.brutto, O.netto, O.GUID "
                                       "FROM opng O JOIN operdoc D ON D.rodzaj = O.rodzaj "
                                       "WHERE O.GUID IN (SELECT K.idnoper FROM oppo P "
                                       "STRAIGHT_JOIN oppo K FORCE INDEX (guidkorpo) ON K.guidkorpo = P.GUID "
                                       "WHERE P.idnoperfin = ? OR P.idnoper = ?) AND O.deleted = 0 AND ",
                                       document, document) +
                              VisibleDocuments("O") + " ORDER BY O.datawystaw, O.idn");
    corrections.FieldDefs() = {Col("Dokument", "Dokument", 9),   Col("datawystaw", "Wystawiony"),
                               Col("nrdokfin", "Nr dok.", 18),   Col("zmagazynu", "Z magazynu"),
                               Col("domagazynu", "Do magazynu"), Money("brutto", "Brutto"),
                               Money("netto", "Netto")};
    corrections.Reopen();
    if (!corrections.HasRecords()) {
        DBScreenApp->ShowWarning("Ten dokument nie był korygowany.");
        return false;
    }
    if (!EDBChoiceExecute(caption.isEmpty() ? "Wybierz OK aby obejrzeć daną korektę dokumentu." : caption, corrections))
        return false;
    chosen = corrections.KeyValueAsString();
    return true;
}

QList<int> RowsToInvoice(const TClientDataSetBrowseShell &list)
{
    QList<int> rows = list.ChosenRows();
    rows.removeIf(
        [&](int row) { return !DocKinds(list.GetDataSet()->ValueAt(row, list["rodzaj"]).toInt()).IsInvoiced(); });
    return rows;
}

void SwitchInvoicing(TClientDataSetBrowseShell &list)
{
    constexpr char never[] = "niefakturowana";
    const QVariantList documents = list.KeysAt(RowsToInvoice(list));
    if (documents.isEmpty())
        return DBScreenApp->ShowInfo("Wśród zaznaczonych nie ma dokumentów do zafakturowania.");
    if (!MayChangeAll(documents, "opng"))
        return;
    const int left = SqlWork->GetIntegerValue(
        {"SELECT COUNT(DISTINCT idnoper) FROM oppo WHERE idnoper IN (?) AND idnWZ = ?", documents, never});
    const bool waits = left < documents.size();
    const QString which = documents.size() < 2 ? QString("Ten dokument")
                                               : QString("Każdy z zaznaczonych dokumentów (%1)").arg(documents.size());
    if (!DBScreenApp->AskYesNo(which + (waits
                                            ? " zniknie z dokumentów do zafakturowania, jak próbki i gratisy.\nCzy "
                                              "kontynuować?"
                                            : " jest oznaczony jako niefakturowany.\nCzy ma znów czekać na fakturę?")))
        return;
    TSaveScope save(*SqlWork->GetConnection());
    bool changed = false;
    for (const QVariant &document : documents) {
        // What came back of it goes with it.
        if (SqlWork->ExecSQL({"UPDATE oppo P JOIN opng N ON N.GUID = P.idnoper SET P.idnWZ = ? "
                              "WHERE (N.GUID = ? OR N.KorektaGUID = ?) AND P.idnWZ = ?",
                              waits ? never : "", document, document, waits ? "" : never}) == 0)
            continue;
        changed = true;
        LogStatusChange(siSprzedaz, waits ? "Dokument nie do fakturowania" : "Dokument do fakturowania",
                        document.toString());
    }
    save.Commit();
    if (!changed)
        return DBScreenApp->ShowMessage("Pozycje tego dokumentu są już na fakturze.");
    list.RefreshRowsByKeys(documents);
}

void RenumberMailBook(const QVariantList &documents)
{
    constexpr int saved = 5;
    const QString title = "Przenumerowanie księgi podawczej";
    {
        DBScreenApp->ProgressWait(title);
        const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
        DBScreenApp->ProgressText("Modyfikuję Lp. w księdze podawczej...");
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"UPDATE opng O JOIN (SELECT GUID, ROW_NUMBER() OVER (PARTITION BY EXTRACT(YEAR_MONTH "
                          "FROM datawplywu) ORDER BY datawplywu, nrdokfin, kontrsymbol, rodzaj, nrraportu, idn) AS lp "
                          "FROM opng WHERE GUID IN (?) AND datawplywu IS NOT NULL) N ON N.GUID = O.GUID "
                          "SET O.lp_ks_podawcza_str = CONCAT(LPAD(N.lp, 5, '0'), DATE_FORMAT(O.datawplywu, '/%m'))",
                          documents});
        for (const QVariant &document : documents)
            if (EventLog)
                EventLog->WriteText(siSprzedaz, saved, "Przenumerowanie ks. podawczej", "opng", document.toString());
        save.Commit();
    }
    TPlaces::Place(siSprzedaz)->RefreshRows(documents);
}
