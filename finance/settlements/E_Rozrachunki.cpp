#include "E_Rozrachunki.h"

#include "D_Rozrachunki.h"
#include "documents/header/C_DocumentCurrency.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/props/JClasses.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

TERozrachunki::TERozrachunki(TINgPoCOMRozrachunki &document) : TEKwota("ERozrachunki", siRozrachunki, document)
{
    Party.IsRequired = true;
    AddAction({.Caption = "Zmień walutę",
               .Key = "F7",
               .Execute = [this] { ChangeCurrency(); },
               .Enabled = [this] { return CanModify(); }});
}

TFormElement TERozrachunki::Particulars()
{
    return Group{
        "Dokument", Field("nrdokfin", "Numer:").Width(22).Hint("Puste pole: numer zostanie nadany przy zapisie"),
        Row{Field("datawystaw", "Wystawienia:").Required(), Field("dataplatnosci", "Termin:")},
        Field("kontofk", "Konto FK:").Width(20).Choose(FromPlace(siPlanKont, "kontofk", "Wybierz konto", "symbol"))};
}

void TERozrachunki::ChangeCurrency()
{
    if (!Document["CRozliczone"]->AsDecimal().IsZero())
        return DBScreenApp->ShowWarning("Nie można zmieniać waluty dla dokumentu rozliczonego ");
    QVariant currency = Document["Waluta"]->Value();
    TakeWhatIsTyped(); // nothing need be there yet
    if (TPlaces::Place(siWaluty)->Choose(currency, "Wybierz walutę..."))
        ChangeDocumentAndSettlementCurrency(*DataSet(), currency.toInt());
    View()->Refresh();
}
