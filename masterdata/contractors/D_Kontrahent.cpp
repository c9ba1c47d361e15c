#include "D_Kontrahent.h"

#include "framework/data/Columns.h"
#include "framework/filters/TFilterItem.h"
#include "masterdata/persons/D_HR.h"

TModule<TDKontrahent> DKontrahent;

TDKontrahent::TDKontrahent()
{
    cdsKontrah.FieldDefs = {
        Col("Symbol", "Symbol kontr.", 16),
        Col("nazwa", "Nazwa kontr.", 40),
        Col("nip", "NIP", 14),
        Col("NazwaMiasta", "Adres|Miasto", 18),
        Col("ulica", "Adres|Ulica", 24),
        Money("kredyt", "Kredyt").Sum(),
        Money("obrot_365", "Obrót|365 dni").Sum(),
        Money("obrot_90", "Obrót|90 dni").Sum(),
        Money("zysk_365", "Zysk|365 dni").Sum(),
        Money("zysk_90", "Zysk|90 dni").Sum(),
        Col("AkwizytorSymb", "Symbol akwizytora", 16),
        Col("odpowiada", "Odpowiada", 12),
        Col("ostkontakt", "Ost.kontakt"),
    };
    cdsKontrah.SetIndexFieldNames("Symbol");
    cdsKontakty.FieldDefs = cdsEKontakty.FieldDefs = ContactColumns();
    FC.Filters.Define({
        Filter("K.nazwa", "Nazwa kontrahenta").Flags({ffEqu, ffBetween, ffLike, ffLikeBegin}, ffLike),
        Filter("K.Symbol", "Symbol kontrahenta").Flags({ffEqu, ffBetween, ffLike, ffLikeBegin}, ffLikeBegin),
        Filter("K.NazwaMiasta", "Nazwa miasta").Flags({ffEqu, ffLike, ffLikeBegin}),
        Filter("K.zipcode", "Kod pocztowy").Flags({ffEqu, ffLike, ffLikeBegin}),
        Filter("K.odbiorca", "Odbiorca").Flags({ffLogic}),
        Filter("K.dostawca", "Dostawca").Flags({ffLogic}),
    });
    ShlKontrah.SetFilters(&FC);
}
