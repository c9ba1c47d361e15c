#include "D_Kontrahent.h"

#include "framework/filters/TFilterItem.h"
#include "masterdata/persons/D_HR.h"

TModule<TDKontrahent> DKontrahent;

TDKontrahent::TDKontrahent()
{
    const TFieldDefsSummaryOptions sum{.FooterKind = jskSum};
    const QString money = "###,###,##0.00";
    cdsKontrah.FieldDefs = {
        {.FieldName = "Symbol", .DisplayLabel = "Symbol kontr.", .DisplayWidth = 16},
        {.FieldName = "nazwa", .DisplayLabel = "Nazwa kontr.", .DisplayWidth = 40},
        {.FieldName = "nip", .DisplayLabel = "NIP", .DisplayWidth = 14},
        {.FieldName = "NazwaMiasta", .DisplayLabel = "Adres|Miasto", .DisplayWidth = 18},
        {.FieldName = "ulica", .DisplayLabel = "Adres|Ulica", .DisplayWidth = 24},
        {.FieldName = "kredyt", .DisplayLabel = "Kredyt", .DisplayFormat = money, .SummaryOptions = sum},
        {.FieldName = "obrot_365", .DisplayLabel = "Obrót|365 dni", .DisplayFormat = money, .SummaryOptions = sum},
        {.FieldName = "obrot_90", .DisplayLabel = "Obrót|90 dni", .DisplayFormat = money, .SummaryOptions = sum},
        {.FieldName = "zysk_365", .DisplayLabel = "Zysk|365 dni", .DisplayFormat = money, .SummaryOptions = sum},
        {.FieldName = "zysk_90", .DisplayLabel = "Zysk|90 dni", .DisplayFormat = money, .SummaryOptions = sum},
        {.FieldName = "AkwizytorSymb", .DisplayLabel = "Symbol akwizytora", .DisplayWidth = 16},
        {.FieldName = "odpowiada", .DisplayLabel = "Odpowiada", .DisplayWidth = 12},
        {.FieldName = "ostkontakt", .DisplayLabel = "Ost.kontakt"},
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
