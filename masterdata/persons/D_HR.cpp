#include "D_HR.h"

#include "framework/data/Columns.h"
#include "framework/filters/TFilterItem.h"

TModule<TDHR> DHR;

TDHR::TDHR()
{
    cdsHR.FieldDefs = {
        Col("NazwiskoImie", "Nazwisko, imiona...", 28),
        Col("idnuser", "NIK", 14),
        Col("stanowisko", "Stanowisko", 26),
        Col("nazwa_dzialu", "Nazwa działu", 20),
        Col("symbol", "Kontrahent", 14),
        Col("mail1", "e-mail", 30),
        Col("AZAM_Adres", "Adres", 30),
        Col("AZAM_Miejscowosc", "Miasto", 16),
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
        Col("NazwiskoImie", "Nazwisko, imiona").Size(200).Calculated(ftString),
        OtherColumns(),
    };
    cdsEKontakty.FieldDefs = ContactColumns();
}

TFieldDefsCollection ContactColumns()
{
    return {
        Col("typ_medium", "Rodzaj", 12)
            .OneOf({"telefon", "faks", "komórka", "e-mail", "strona WWW"}, {"0", "1", "2", "3", "4"}),
        Col("adres", "Numer lub adres", 34),
        Col("opis", "Opis", 40),
    };
}
