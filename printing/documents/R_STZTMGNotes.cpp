#include "R_STZTMGNotes.h"

#include "framework/data/CheckedRows.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "framework/reports/IApplicationMailSender.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"

/// One printed line, however it was typed.
static bool AskForNoteText(QString &text, const QString &caption)
{
    if (!DBScreenApp->EditMemo(text, caption))
        return false;
    text = text.simplified();
    return true;
}

/// Our own sales are mended by a correction.
bool TRCorrectionNotes::Print(TPersistentDataSetBrowseShell *documents, const TPrintParams &params, TPresentMode mode)
{
    if (!documents) {
        DBScreenApp->ShowMessage("Nie zaznaczono pozycji");
        return false;
    }
    if (!StoreCheckedInTempTable(*documents)) // says so itself
        return false;
    TFlatCDSShell contractors(
        "SELECT 1 AS checked, K.Symbol AS symbol, K.nazwa, GROUP_CONCAT(O.GUID SEPARATOR ';') AS GUIDy, "
        "GROUP_CONCAT(O.nrdokfin, ' z ', O.datawystaw ORDER BY O.datawystaw, O.idn SEPARATOR ', ') AS nrdokfin, "
        "K.GUID "
        "FROM " +
        TSqlText::Name(GetCheckedTempTableName(*documents)) +
        TSqlText(" TMP JOIN opng O ON O.GUID = TMP.GUID JOIN operdoc D ON D.rodzaj = O.rodzaj "
                 "JOIN kontrah K ON K.GUID = O.KontrGUID "
                 "WHERE K.Symbol <> '' AND O.deleted = 0 AND D.grupa IN (?, ?) GROUP BY K.GUID ORDER BY K.Symbol",
                 int(dgPurchases), int(dgOtherPurchases)));
    contractors.FieldDefs() = {Col("symbol", "Symbol", 16), Col("nazwa", "Nazwa", 40),
                               Col("nrdokfin", "Dokumenty", 40)};
    contractors.CheckFieldName = "checked";
    contractors.Reopen();
    DropCheckedTempTable(*documents);
    if (!contractors.HasRecords()) {
        DBScreenApp->ShowMessage("Notę korygującą wystawia się do faktur otrzymanych, a żadna nie jest zaznaczona.");
        return false;
    }
    if (!EDBChoiceExecuteChecked("Wybierz kontrahentów, którym ma zostać przygotowany wydruk", contractors,
                                 {.NeedsTick = true}))
        return false;
    const QList<int> rows = contractors.CheckedRows();
    QString wrong, right;
    if (!AskForNoteText(wrong, "Treść do korekty") || !AskForNoteText(right, "Treść prawidłowa"))
        return false;

    ExternalShell.TableName = "kontrah";
    QString kept;
    for (const char *const name : {"PrintMode", "OutputPath", "PrintWithNoDialogs"})
        if (!params[name].isEmpty())
            kept += QString("%1=%2;").arg(name, params[name]);
    const auto valueAt = [&](int row, const char *field) {
        return contractors.GetDataSet()->ValueAt(row, contractors.FieldByName(field)).toString();
    };
    for (const int row : rows) {
        QString number = "Nr ";
        if (!AskForNoteText(number, "Proszę podać numer noty korygującej"))
            return false;
        FDocument = {};
        FDocument.Values = {{"V_Tresc1", wrong},
                            {"V_Tresc2", right},
                            {"V_RozliczaneDokumenty", valueAt(row, "nrdokfin")},
                            {"V_NumerNoty", number}};
        FDocuments.clear();
        for (const QString &document : valueAt(row, "GUIDy").split(';'))
            FDocuments += document;
        if (!PresentObject("STZTMGZM_NOTA_KOR", valueAt(row, "GUID"),
                           kept + "ExportFilename=Nota_" + valueAt(row, "symbol"), {}, {}, mode))
            return false; // the user knows why
    }
    return true;
}

/// The contractor whose documents are corrected, and these documents.
bool TRCorrectionNotes::OpenPresentData()
{
    QList<TSqlText> documents; // for several at once the view would read the positions of all
    for (const QVariant &document : FDocuments)
        documents += {"SELECT * FROM v_print_opng WHERE GUID = ?", document};
    OpenReportData("frxDBUniversalTwo", TSqlText::Joined(documents, " UNION ALL ") + " ORDER BY datawystaw, idn");
    return !OpenUniversal({"SELECT K.Symbol AS symbol, K.nazwa, CONCAT(K.ulica, '\\n', K.zipcode, ' ', K.NazwaMiasta, "
                           "IFNULL(CONCAT('\\n', _Print_Country_Abroad(K.IsoCountryCode, 'pl')), '')) AS adres, "
                           "_Print_TaxNumber(K.nip, K.podzialnip) AS nip, K.GUID FROM kontrah K WHERE K.GUID = ?",
                           GetObjectKeyText()})
                .IsEmpty();
}

TMail TRCorrectionNotes::NewMail()
{
    TMail mail = TRPresentRepPersist::NewMail();
    mail.AddressSourceKind = "K";
    mail.AddressSources = {GetObjectKeyText()};
    return mail;
}
