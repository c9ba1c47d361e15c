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
    const QVariantList totals =
        SqlWork->GetRowValues({"SELECT SUM(o.wartnetWal), n.nettoWal, SUM(o.wartbrt), n.brutto, "
                               "MAX(_Counts_From_Gross(o.Rodzaj_Przeliczenia)) OR "
                               "n.Przeliczenie_B_N = 1 OR k.Retail FROM opng n JOIN operdoc k ON k.rodzaj = n.rodzaj "
                               "JOIN oppo o ON o.idnoperfin = n.GUID "
                               "WHERE n.GUID = ? GROUP BY n.GUID",
                               document});
    const auto total = [&](int column) { return ToDecimal(totals.value(column)).value_or(0); };
    // The net value of one that is counted from gross is by nature another than that of its positions.
    const bool fromGross = totals.value(4).toBool();
    return (fromGross ? total(2) == total(3) : total(0) == total(1)) ||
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
        owed = SqlWork->GetFloatValue({"SELECT SUM(IF(CWN, CKwota, -CKwota)) FROM opng WHERE deleted = 0 AND "
                                       "platnikGUID IN (?, ?) AND rozrachunek = 1 AND datawystaw < ?",
                                       contractor, document.Text("platnikGUID"), day});
        payment =
            SqlWork->GetRowValues({"SELECT CKwota, datawystaw FROM opng WHERE KontrGUID = ? AND deleted = 0 AND "
                                   "rodzaj IN (20, 36) AND datawystaw < ? ORDER BY datawystaw DESC, idn DESC LIMIT 1",
                                   contractor, day});
    }
    return {
        {"V_SaldoNaleznosci", TotalText(owed)},
        {"V_SaldoDoZaplaty", TotalText(document.Amount("brutto") + owed)},
        {"V_SaldoOstatniaWplata", TotalText(ToDecimal(payment.value(0)).value_or(0))},
        {"V_SaldoOstatniaDataZaplaty", payment.isEmpty() ? QString("b/d") : payment[1].toDate().toString(Qt::ISODate)}};
}
