#include "F_DfListProd.h"

#include "framework/data/Columns.h"
#include "platform/data/TDataSet.h"

TFDfListProd::TFDfListProd(TDataSet &lines) : TFormDialog("Edycja wydruku")
{
    setObjectName("FDfListProd");
    FLines.SetDataSet(&lines);
    SetForm(
        Form{Row{Text("Wystawił(a): " + lines["user_name"]->AsString()),
                 Text("Miejsce: " + lines["Wydzial_Nazwa"]->AsString()),
                 Text("Termin: " + lines["TerminRealizacji"]->Value().toDate().toString(Qt::ISODate))},
             Grid(&FLines,
                  {Field("TowrNazwa", "Nazwa towaru").Width(36),
                   Field("ilosc", "ilość").Format(QuantityFormat).Width(9), Field("JednostkaStr", "jednostka").Width(9),
                   Field("Ilosc_Prod", "ilość prod.").Format(QuantityFormat).Width(10),
                   Field("Jednostka_ProdStr", "jednostka prod.").Width(14),
                   Field("Komentarz", "komentarz").As(ekText).Width(26), Field("Grupa_towaru", "grupa").Width(18)})
                 .Lines(12)});
    AddButton("Drukuj", mrOk);
    AddButton("Anuluj", mrCancel);
}

bool TFDfListProd::Execute()
{
    if (exec() != mrOk)
        return false;
    FLines.DataSet()->CheckBrowseMode();
    return true;
}
