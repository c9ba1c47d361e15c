#include "C_SeenPrices.h"

#include <QRegularExpression>

#include "framework/data/Confidential.h"
#include "framework/props/IUser.h"
#include "platform/data/TDataSet.h"

static bool TellsCosts(const TDocKindRec &kind)
{
    return kind.Partner == dpSupplier ||
           ((kind.Group == dgOrders || kind.Group == dgWarehouse) && kind.Partner != dpCustomer);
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
    const auto isForCustomers = [](const TDocKindRec &kind) { return kind.Partner == dpCustomer; };
    return TSqlText("IF(? OR ", int(SeesCosts())) + IsKindThat(isForCustomers, document) + ", " + amount + ", " +
           otherwise + ")";
}

TDocGroups GroupsWithSeenTotals(TDocGroups groups)
{
    return SeesCosts() ? groups : groups -= TDocGroups{dgPurchases, dgOtherPurchases};
}
