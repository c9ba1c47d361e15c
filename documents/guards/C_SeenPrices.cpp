#include "C_SeenPrices.h"

#include <QRegularExpression>

#include "framework/data/Confidential.h"
#include "framework/data/Rights.h"
#include "framework/props/IUser.h"

bool SeesCosts()
{
    return HasRights(CostRights);
}

static bool TellsCosts(const TDocKindRec &kind)
{
    return kind.Group == dgPurchases || kind.Group == dgOtherPurchases ||
           (kind.Group == dgOrders && !kind.IsOneOf({dkZamowienieOdbiorcy, dkZamowienieEksportowe, dkOferta})) ||
           (kind.Group == dgWarehouse && !kind.IsOneOf({dkWZ, dkMinusWZ, dkZwrot}));
}

bool SeesPricesOf(const TDocKindRec &kind)
{
    return !TellsCosts(kind) || SeesCosts() || User->HasRight("edycja_ceny_netto");
}

void ProtectAmounts(const TDataSet &document, const TDocKindRec &kind)
{
    for (TField *const field : document.Fields())
        if (field->DataType() == ftFMTBcd && TellsCosts(kind))
            ProtectValue(*field, CostRights);
}

void ProtectPrices(const TDataSet &positions, const TDocKindRec &kind)
{
    static const QRegularExpression amounts("cena|wart|zysk", QRegularExpression::CaseInsensitiveOption);
    if (!SeesPricesOf(kind))
        for (TField *const field : positions.Fields())
            if (field->DataType() == ftFMTBcd && field->FieldName().contains(amounts))
                ProtectValue(*field, CostRights);
}

TSqlText SeenAmount(const TSqlText &amount, const QString &document, const char *otherwise)
{
    QVariantList forCustomers{dkWZ, dkMinusWZ, dkZwrot, dkZamowienieOdbiorcy, dkZamowienieEksportowe, dkOferta};
    for (const int kind : KindsOfGroups({dgSales, dgOtherSales}))
        forCustomers += kind;
    return TSqlText("IF(? OR ", int(SeesCosts())) + TSqlText::Name(document + ".rodzaj") +
           TSqlText(" IN (?), ", forCustomers) + amount + ", " + otherwise + ")";
}

TDocGroups GroupsWithSeenTotals(TDocGroups groups)
{
    return SeesCosts() ? groups : groups -= TDocGroups{dgPurchases, dgOtherPurchases};
}
