#include "C_InstanceLabels.h"

#include "R_STZTMGPresentRep.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "platform/data/EachRow.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"
#include "reports/print/TRAutoPresentRep.h"

namespace {

/// "5/26" of a day.
TSqlText MonthOf(const char *day)
{
    return TSqlText("CONCAT(MONTH(") + day + "), '/', DATE_FORMAT(" + day + ", '%y'))";
}

TSqlText LabelRows(const QString &key, bool byGoods, int mode, bool single)
{
    const bool ofChanged = mode < 0, ofDocuments = mode == ilPlain && (single || !byGoods);
    TSqlText ticked = "IF(ti.printed > 0, 0, 1)"; // what has its label is offered without a tick
    if (mode == ilGoodsOfInstance)
        ticked = {"ti.GUID = ?", key};
    else if (ofChanged)
        ticked = "1";

    // The month of the piece's issue, else that of the documents it was on
    const TSqlText none = "'--/--'";
    const TSqlText ofLinks =
        "(SELECT MIN(" + MonthOf("d.datawystaw") +
        ") FROM oppo_instancje l JOIN oppo p ON p.GUID = l.guid_oppo JOIN opng d ON d.GUID = p.idnoper "
        "WHERE l.guid_instancji = ti.GUID AND l.deleted = 0)";
    const TSqlText month = "COALESCE(" + MonthOf("ti.datawystaw") + ", " +
                           (ofDocuments       ? MonthOf("ng.datawystaw")
                            : mode == ilPlain ? none
                                              : ofLinks) +
                           ", " + none + ")";

    const TSqlText documents =
        " JOIN oppo_instancje l ON l.guid_instancji = ti.GUID AND l.deleted = 0 JOIN oppo p ON p.GUID = l.guid_oppo "
        "JOIN opng ng ON ng.GUID = p.idnoper";
    TSqlText condition = single    ? TSqlText("ti.GUID = ?", key)
                         : byGoods ? TSqlText("T.GUID = ?", key)
                                   : TSqlText("ng.GUID = ?", key);
    bool joinsDocuments = ofDocuments;
    if (mode == ilGoodsOfInstance) {
        condition = {"ti.idntowr = (SELECT idntowr FROM towrng_instancje WHERE GUID = ?)", key};
    } else if (mode == ilAllChanged) {
        condition = "ti.zmiana_kodu IN (1, 2) AND ti.printed = 0";
    } else if (ofChanged) {
        condition = {"ng.GUID = ? AND ti.zmiana_kodu IN (1, ?)", key, mode == ilChangedAgain ? 2 : 1};
        joinsDocuments = true;
    }
    return "SELECT " + ticked +
           " AS checked, ti.kod_kreskowy, ti.opis AS nazwa_egzemplarza, o.Nazwisko, o.Imiona, o.info1, o.info2, "
           "o.nazwa_dzialu, "
           "IF(ti.printed > 0, CONCAT(ti.printed, ' razy'), 'nie') AS drukowano, ti.idn, ti.GUID AS ti_GUID, " +
           month +
           " AS wystaw, SUBSTRING_INDEX(IFNULL(ti.kod_kreskowy_old, ''), ';', -1) AS stary_kod, "
           "T.SymbolProducenta AS SymbolUProducenta, T.symboludost AS SymbolUDostawcy, k.extraA, "
           "k.Symbol AS kont_symbol, T.Nazwa AS towrnazwa, ti.GUID AS GUIDins, ti.printed "
           "FROM towrng_instancje ti JOIN TowrNg T ON T.GUID = ti.idntowr" +
           (joinsDocuments ? documents : TSqlText()) +
           " LEFT JOIN osoby o ON o.GUID = NULLIF(ti.osobaGUID_przypisana, '') LEFT JOIN kontrah k ON k.GUID = " +
           (joinsDocuments ? "IFNULL(NULLIF(o.kontrGUID, ''), ng.KontrGUID)" : "o.kontrGUID") + " WHERE " + condition +
           (ofChanged ? " ORDER BY SymbolUProducenta, Nazwisko, Imiona, ti.idn" : " ORDER BY ti.idn");
}

QString LabelScenario(bool byGoods, int mode)
{
    return mode == ilChangedAgain       ? "TW_ETYKIETYTOWAROWEOLD"
           : byGoods && mode == ilPlain ? "TW_ETYKIETYTOWAROWE_ST"
                                        : "TW_ETYKIETYTOWAROWE";
}

/// False when a label has no barcode to show, or the user does not want it twice.
bool MayPrintLabels(TClientDataSet &rows, bool silent)
{
    QStringList lines;
    bool hasAll = true;
    ReadEachRow(rows, [&] {
        const QString code = rows["kod_kreskowy"]->AsString();
        if (const int printed = rows["printed"]->AsInteger(); printed > 0 && !silent)
            lines += QString("Etykieta \"%1\" (%2) była już drukowana %3 raz(y).")
                         .arg(code, (rows["Nazwisko"]->AsString() + ' ' + rows["Imiona"]->AsString()).trimmed())
                         .arg(printed);
        if (code.contains('?')) {
            lines += QString("Etykieta \"%1\" (%2) nie posiada nadanego kodu kreskowego - wydruk anulowany!.")
                         .arg(code, rows["nazwa_egzemplarza"]->AsString());
            hasAll = false;
        }
    });
    rows.First();
    if (!lines.isEmpty())
        DBScreenApp->ShowText("Przed wydrukiem napotkano na nastęujące informacje:", lines.join('\n'));
    if (!hasAll)
        DBScreenApp->ShowMessage(
            "Z powodu braku nadania kodu kreskowego dla niektórych pozycji, operacja wydruku została "
            "anulowana.");
    return hasAll && (lines.isEmpty() || DBScreenApp->AskYesNo("Czy mimo wszystko drukować ?"));
}

} // namespace

bool PrintInstanceLabels(const QString &key, TPrintKind kind, bool byGoods, int mode, bool single)
{
    if (!RSTZTMGPresentRep)
        return false;
    const bool silent = mode == ilChangedAtOnce;
    TFlatCDSShell labels(LabelRows(key, byGoods, mode, single));
    labels.KeyFieldName = "ti_GUID";
    labels.CheckFieldName = "checked";
    labels.FieldDefs() = {Col("kod_kreskowy", "Kod kreskowy", 15),
                          Col("nazwa_egzemplarza", "Nazwa egzemplarza", 15),
                          Col("Nazwisko", "Nazwisko", 15),
                          Col("Imiona", "Imiona", 12),
                          Col("info1", "Nr.ewid.", 10),
                          Col("drukowano", "Drukowano", 10),
                          Col("stary_kod", "Stary kod", 15),
                          Col("towrnazwa", "Nazwa towaru", 60),
                          Col("printed", "l.wydruków")};
    labels.Reopen();
    if (!key.isEmpty())
        labels.Locate("GUIDins", key);
    if (!silent && !EDBChoiceExecuteChecked("Wybierz pozycje do wydruku", labels, {.Size = QSize(600, 300)}))
        return false;
    TClientDataSet &rows = *labels.GetDataSet();
    rows.SetFilter("checked <> 0");
    rows.SetFiltered(true);
    if (rows.IsEmpty()) {
        if (!silent)
            DBScreenApp->ShowMessage("Nie zaznaczono pozycji");
        return false;
    }
    if (!MayPrintLabels(rows, silent) ||
        !RSTZTMGPresentRep->PresentShell(LabelScenario(byGoods, mode), &labels, {}, {}, {},
                                         TPresentMode(PrintKindToReportMode(kind))))
        return false;
    if (RSTZTMGPresentRep->GetPresentState() == TRPresentRepPersist::psPrepared) // only looked at
        return true;

    const bool ofChanged = mode == ilChangedOfDocument || mode == ilChangedAtOnce || mode == ilAllChanged;
    if (ofChanged && !silent && !DBScreenApp->AskYesNo("Czy wydruk wszystkich etykiet odbył się poprawnie?"))
        return true;
    QVariantList printed;
    ReadEachRow(rows, [&] { printed += rows["ti_GUID"]->Value(); });
    SqlWork->ExecSQL((ofChanged ? TSqlText("UPDATE towrng_instancje SET printed = printed + 1, zmiana_kodu = 2 ")
                                : TSqlText("UPDATE towrng_instancje SET printed = printed + 1 ")) +
                     TSqlText("WHERE GUID IN (?)", printed));
    return true;
}
