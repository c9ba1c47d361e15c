#include "E_GetEditVariant.h"

#include "framework/forms/TEOkCancelDlg.h"
#include "masterdata/prices/C_Rounding.h"
#include "platform/data/Formats.h"

bool GetEditVariant(const QString &caption, const QString &label, TEditVariantKind kind, QVariant &value)
{
    const auto ask = [&](auto answer, int width = 0, const QString &format = {}) {
        if (!TEOkCancelDlg(caption, Form{Input(answer, label).Width(width).Format(format)}).Execute())
            return false;
        value = QVariant::fromValue(answer);
        return true;
    };
    if (kind == evText)
        return ask(value.toString(), 50);
    if (kind == evYesNo)
        return ask(value.toBool());
    if (kind == evDate)
        return ask(value.toDate());
    if (!ask(ToDecimal(value).value_or(0), 0, kind == evQuantity ? "0.00##" : ""))
        return false;
    if (kind == evInteger)
        value = RoundToDecimals(0, value.value<TDecimal>()).ToString().toInt();
    else if (kind == evQuantity)
        value = QVariant::fromValue(RoundToDecimals(4, value.value<TDecimal>()));
    return true;
}
