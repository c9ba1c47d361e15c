#include "E_Oppo_corrEGroup.h"

#include "C_Oppo_corr.h"
#include "framework/data/Columns.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/Formats.h"

bool EditCorrectedGroup(TShellOppo_corr &changes)
{
    const auto was = [&](const char *field, const TLookupList &list = {}) {
        const TField &value = *changes[field];
        return Text("Było: " + (list.DataSet ? LookupText(list, value.Value()) : value.DisplayText()));
    };
    QString name = changes["j_grp_TowrNazwa"]->AsString(), symbol = changes["j_grp_TowrSymb"]->AsString();
    TDecimal quantity = changes["j_grp_Ilosc"]->AsDecimal();
    int unit = changes["j_grp_Jednostka"]->AsInteger();
    TFormElement unitField = Input(unit).Width(10).As(ekLookup);
    unitField.P.List = Lookups::Units;
    TEOkCancelDlg dialog("Korekta pozycji grupującej",
                         Form{Group{"Nazwa grupy", was("b_grp_TowrNazwa"), Input(name, "Jest:").Wide().MaxLength(255)},
                              Group{"Symbol grupy", was("b_grp_TowrSymb"), Input(symbol, "Jest:").MaxLength(64)},
                              Group{"Ilość grupy", was("b_grp_Ilosc"), Input(quantity, "Jest:").Format(QuantityFormat)},
                              Group{"Jednostka grupy", was("b_grp_Jednostka", Lookups::Units), unitField}});
    if (!dialog.Execute())
        return false;
    changes.Set("j_grp_TowrNazwa", name);
    changes.Set("j_grp_TowrSymb", symbol);
    changes.Set("j_grp_Ilosc", quantity);
    changes.Set("j_grp_Jednostka", unit);
    return true;
}
