#include "C_VatDate.h"

#include "documents/engine/C_NgPo.h"
#include "documents/values/C_RowChanges.h"
#include "framework/props/JClasses.h"

static const TSetting<bool> FollowsDateOfSale("", "DataVAT_inicjuj_z_datasprzed", false);
static const TSetting<bool> AsksForPurchaseVatDate("", "PytacOPrzepisanieDatyWplywuDoDatyVAT", true);
static const TSetting<bool> VatDateStays("", "NiePrzepisujDatyWplywuDoDatyVAT", false);

bool FollowWithVatDate(TDataSet &header, const QSet<QString> &changed, bool interactive)
{
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger());
    const bool sale = kind.Group == dgSales;
    if (!kind.Taxed || VatDateStays() || (FollowsDateOfSale() && !sale && !IsPurchase(kind)))
        return true;
    const bool confirmed = sale && (IsCorrectionDocument(header) || kind.SettlementKind == seReceivableCorrection);
    const bool sold = sale && !confirmed && FollowsDateOfSale();
    const QString followed = confirmed ? "korekta_data_potw" : sold ? "datasprzed" : "datawplywu";
    const QDate day = header[followed]->AsDate();
    if (!changed.contains(followed) || !day.isValid() || day == header["data_vat"]->AsDate())
        return true;
    const bool asked =
        !sold && ((IsPurchase(kind) && AsksForPurchaseVatDate()) ||
                  kind.IsOneOf({dkFakturaZakupu, dkImport, dkNabycieUE, dkFakturaEksportowa, dkDostawaUE}));
    const QString question = "Czy przepisać wartość \"%1\" do pola <Data rozliczeń VAT>?";
    if (interactive && asked && !DBScreenApp->AskYesNo(question.arg(day.toString(Qt::ISODate))))
        return false;
    if (interactive || !IsPurchase(kind) || !PurchasesStartWithoutVatDate())
        PutValue(header, "data_vat", day);
    return true;
}
