#include "C_DocumentTotals.h"

#include "C_PrintedDocument.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/Values.h"
#include "platform/data/Formats.h"

static QString TotalText(const TDecimal &amount)
{
    return FormatNumber("###,##0.00", amount);
}

bool VerifyDocumentTotals(const QString &document)
{
    const QVariantList totals = SqlWork->GetRowValues(
        // The net value of positions that are counted from gross is that of their gross sum.
        {"SELECT SUM(IF(o.from_gross AND n.KorektaGUID = '', "
         "_Round_To(_Quotient(o.gross, 1 + v.`value`), 2), o.net)), n.nettoWal, SUM(o.home), "
         "n.brutto, MAX(o.from_gross) AND n.KorektaGUID <> '' OR n.Przeliczenie_B_N = 1, k.Retail "
         "FROM opng n JOIN (SELECT idnoperfin, IdnVat, _Counts_From_Gross(Rodzaj_Przeliczenia) AS from_gross, "
         "SUM(wartnetWal) AS net, SUM(wartbrtWal) AS gross, SUM(wartbrt) AS home FROM oppo "
         "WHERE idnoperfin = ? GROUP BY IdnVat, from_gross) o ON o.idnoperfin = n.GUID "
         "JOIN operdoc k ON k.rodzaj = n.rodzaj JOIN v_erp_vat v ON v.ID = o.IdnVat "
         "WHERE n.GUID = ? GROUP BY n.GUID",
         document, document});
    const auto total = [&](int column) { return ToDecimal(totals.value(column)).value_or(0); };
    const bool fromGross = totals.value(4).toBool(); // all of it
    const bool isRetail = totals.value(5).toBool();  // counted as it was when the company had a till, or none yet
    return (!fromGross && total(0) == total(1)) || ((fromGross || isRetail) && total(2) == total(3)) ||
           DBScreenApp->AskYesNo(
               QString("Wystąpiła niezgodność nagłówka dokumentu z jego pozycjami: \n"
                       "suma netto z poz.: %1 nagłów. netto: %2; suma brutto z poz.: %3 nagłów. brutto: "
                       "%4 \nCzy mimo to wykonać wydruk?")
                   .arg(TotalText(total(0)), TotalText(total(1)), TotalText(total(2)), TotalText(total(3))));
}

QHash<QString, QString> LoadContractorBalance(const TPrintedDocument &document)
{
    TDecimal owed;
    QVariantList payment;
    if (const QString contractor = document.Text("KontrGUID"); !contractor.isEmpty()) {
        const QDate day = document.Value("datawystaw").toDate();
        owed = SqlWork->GetFloatValue({"SELECT SUM(CKwota) "
                                       "FROM v_rozrachunki "
                                       "WHERE deleted = 0 AND Tymczasowa = 0 "
                                       "AND platnikGUID IN (?, ?) AND datawystaw < ?",
                                       contractor, document.Text("platnikGUID"), day});
        payment = SqlWork->GetRowValues({"SELECT CKwota, datawystaw "
                                         "FROM opng "
                                         "WHERE KontrGUID = ? AND deleted = 0 AND rodzaj IN (SELECT rodzaj "
                                         "FROM operdoc WHERE SettlementKind = 5 AND grupa IN (6, 9)) "
                                         "AND datawystaw < ? ORDER BY datawystaw DESC, idn DESC LIMIT 1",
                                         contractor, day});
    }
    return {
        {"V_SaldoNaleznosci", TotalText(owed)},
        {"V_SaldoDoZaplaty", TotalText(document.Amount("brutto") + owed)},
        {"V_SaldoOstatniaWplata", TotalText(ToDecimal(payment.value(0)).value_or(0))},
        {"V_SaldoOstatniaDataZaplaty", payment.isEmpty() ? QString("b/d") : payment[1].toDate().toString(Qt::ISODate)}};
}
