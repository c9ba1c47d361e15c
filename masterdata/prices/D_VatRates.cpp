#include "D_VatRates.h"

#include "framework/data/SqlWork.h"
#include "platform/data/TSQLDataSet.h"

TModule<TDVatRates> DVatRates{ssModules};

TDecimal TDVatRates::Rate(int idnVat)
{
    if (!FRates.contains(idnVat))
        for (const auto rows = SqlWork->OpenQuery("SELECT ID, `value` FROM v_erp_vat"); !rows->Eof(); rows->Next())
            FRates[rows->FieldByName("ID")->AsInteger()] = rows->FieldByName("value")->AsDecimal().Trimmed();
    if (!FRates.contains(idnVat))
        throw EError(QString("Nieznana stawka VAT o numerze %1.").arg(idnVat));
    return FRates[idnVat];
}

TDecimal VatRateOfIdnVat(int idnVat)
{
    return DVatRates->Rate(idnVat);
}
