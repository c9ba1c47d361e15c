#include "E_KpirYear.h"

#include "C_KpirTax.h"
#include "framework/data/Columns.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "platform/forms/TFormView.h"

bool EditKpirYear(int year, TKpirYear &values)
{
    TKpirYear typed = values;
    TEOkCancelDlg dialog(QString("Obliczenie podatku za rok %1").arg(year));
    const auto amount = [](TDecimal &value, const QString &label) {
        return Input(value, label).Format(MoneyFormat).Width(14);
    };
    dialog.SetForm(
        Form{Group{"Remanent", amount(typed.OpeningStock, "Na początek roku:"),
                   amount(typed.ClosingStock, "Na koniec okresu:")},
             Group{"Podatek", amount(typed.ExemptIncome, "Zwolnienia okresowe:"),
                   amount(typed.SocialInsurance, "Składki ZUS:"), amount(typed.Deductions, "Odliczenia od dochodu:"),
                   amount(typed.Reliefs, "Ulgi i obniżki podatku:")}});
    if (!dialog.Execute())
        return false;
    values = typed;
    values.Save(year);
    return true;
}
