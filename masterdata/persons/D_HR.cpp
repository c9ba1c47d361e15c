#include "D_HR.h"

#include "framework/filters/TFilterItem.h"

TModule<TDHR> DHR;

TDHR::TDHR()
{
    cdsHR.FieldDefs = {
        {.FieldName = "NazwiskoImie", .DisplayLabel = "Nazwisko, imiona...", .DisplayWidth = 28},
        {.FieldName = "idnuser", .DisplayLabel = "NIK", .DisplayWidth = 14},
        {.FieldName = "stanowisko", .DisplayLabel = "Stanowisko", .DisplayWidth = 26},
        {.FieldName = "nazwa_dzialu", .DisplayLabel = "Nazwa działu", .DisplayWidth = 20},
        {.FieldName = "symbol", .DisplayLabel = "Kontrahent", .DisplayWidth = 14},
        {.FieldName = "mail1", .DisplayLabel = "e-mail", .DisplayWidth = 30},
        {.FieldName = "AZAM_Adres", .DisplayLabel = "Adres", .DisplayWidth = 30},
        {.FieldName = "AZAM_Miejscowosc", .DisplayLabel = "Miasto", .DisplayWidth = 16},
    };
    cdsHR.SetIndexFieldNames("NazwiskoImie");
    cdsKontakty.FieldDefs = ContactColumns();
    FCHR.Filters.Define({
        Filter("O.Nazwisko", "Nazwisko osoby").Flags({ffEqu, ffLike, ffLikeBegin}, ffLikeBegin),
        Filter("O.Imiona", "Imiona osoby").Flags({ffEqu, ffLike, ffLikeBegin}, ffLikeBegin),
        Filter("O.AZAM_Miejscowosc", "Miejsce zamieszkania").Flags({ffEqu, ffLikeBegin}),
    });
    ShellHR.SetFilters(&FCHR);
    cdsEHR.FieldDefs = {
        {.FieldName = "NazwiskoImie",
         .DisplayLabel = "Nazwisko, imiona",
         .Size = 200,
         .FieldKind = fkCalculated,
         .DataType = ftString},
        {.FieldName = "*"},
    };
    cdsEKontakty.FieldDefs = ContactColumns();
}

TFieldDefsCollection ContactColumns()
{
    return {
        {.FieldName = "typ_medium",
         .DisplayLabel = "Rodzaj",
         .DisplayWidth = 12,
         .Alignment = taLeftJustify,
         .EditorOptions = {ekChoice,
                           {"telefon", "faks", "komórka", "e-mail", "strona WWW"},
                           {"0", "1", "2", "3", "4"}}},
        {.FieldName = "adres", .DisplayLabel = "Numer lub adres", .DisplayWidth = 34},
        {.FieldName = "opis", .DisplayLabel = "Opis", .DisplayWidth = 40},
    };
}
