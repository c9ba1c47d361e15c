#include "C_VatDate.h"

#include "documents/engine/C_KindRules.h"
#include "framework/props/TSetting.h"
#include "platform/data/TDataSet.h"

static const TSetting<bool> FollowsDateOfSale("", "DataVAT_inicjuj_z_datasprzed", false);
static const TSetting<bool> AsksForPurchaseVatDate("", "PytacOPrzepisanieDatyWplywuDoDatyVAT", true);
static const TSetting<bool> VatDateStays("", "NiePrzepisujDatyWplywuDoDatyVAT", false);

TVatDay VatDayAfter(const TDataSet &header, const QString &changed)
{
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger());
    const bool sale = kind.Group == dgSales;
    if (!kind.Taxed || VatDateStays() || (FollowsDateOfSale() && !sale && !IsPurchase(kind)))
        return {};
    const bool confirmed = sale && (IsCorrectionDocument(header) || kind.SettlementKind == seReceivableCorrection);
    const bool sold = sale && !confirmed && FollowsDateOfSale();
    const QString followed = confirmed ? "korekta_data_potw" : sold ? "datasprzed" : "datawplywu";
    const QDate day = header[followed]->AsDate();
    if (changed != followed || day == header["data_vat"]->AsDate())
        return {};
    return {day, !sold && ((IsPurchase(kind) && AsksForPurchaseVatDate()) ||
                           kind.IsOneOf({dkFakturaZakupu, dkImport, dkNabycieUE, dkFakturaEksportowa, dkDostawaUE}))};
}
