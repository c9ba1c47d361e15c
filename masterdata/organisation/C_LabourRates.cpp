#include "C_LabourRates.h"

#include "framework/data/SqlWork.h"
#include "platform/data/TDataSet.h"

const TLookupSql Lookups::LabourRates("SELECT kod, nazwa, IF((SELECT _Sees_Costs()), ROUND(kwota, 2), NULL) AS kwota "
                                      "FROM hr_unitprice_rate ORDER BY nazwa",
                                      "kod", "nazwa;kwota;kod"); // people type the code, too

void TakeAmountsOfRate(const TField &rate, const QStringList &fields)
{
    const QVariantList amounts = SqlWork->GetRowValues(
        {"SELECT ROUND(kwota, 4), KwotaDodana FROM hr_unitprice_rate WHERE kod = ?", rate.AsString()});
    if (amounts.isEmpty())
        return;
    for (qsizetype i = 0; i < fields.size(); ++i)
        if (TField &figure = *rate.DataSet()->FieldByName(fields[i]); !figure.IsTyped() || figure.AsDecimal().IsZero())
            figure.SetValue(amounts[i]);
}
