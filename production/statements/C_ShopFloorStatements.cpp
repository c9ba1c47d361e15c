#include "C_Statements.h"

namespace ShopFloorColumns {

using C = TStatementColumn;
using TColumns = QList<C>;

const C Order{"podzlecenie", "Podzlecenie", 11}, OrderName{"nazwa_zlec", "Nazwa", 26}, Day{"dzien", "Dzień", 10, C::Date},
    Mass{"masa", "Masa [kg]", 11, C::Amount, C::Total}, OrderMass{"masa_zlec", "Masa zlecenia [kg]", 12, C::Amount},
    PiecesDone{"ilosc", "Szt.", 8, C::Pieces, C::Total}, Part{"procent", "Wykon. [%]", 8, C::Amount},
    From{"z_wydzialu", "Z wydziału", 9}, To{"do_wydzialu", "Do wydziału", 9}, Sheet{"rysunek", "Rysunek", 11},
    Sign{"symbol", "Symbol", 9}, Called{"Nazwa", "Nazwa", 24}, PieceMass{"Ilosc_J", "Masa jedn. [kg]", 9, C::Amount},
    Division{"wydzial", "Wydział", 8}, Place{"gniazdo", "Gniazdo", 8}, PlaceName{"nazwa_gniazda", "Nazwa gniazda", 22},
    Worked{"godziny", "Godz. pracy", 10, C::Amount, C::Total}, Planned{"godz_techn", "Godz. techn.", 10, C::Amount, C::Total},
    Worth{"wartosc", "Wartość [zł]", 11, C::Amount, C::Total}, Cards{"kart", "Kart", 6, C::Pieces, C::Total},
    State{"stan", "Stan", 13}, Issued{"wystawiona", "Wystawiona", 10, C::Date}, Shipment{"nr_spedycji", "Nr spedycji", 10},
    Note{"nr_wz", "Nr WZ", 11}, Receiver{"odbiorca", "Odbiorca", 24}, Parcel{"kolia", "Kolia", 10},
    Parcels{"kolii", "Kolii", 6, C::Pieces, C::Total}, Shipments{"spedycji", "Spedycji", 8, C::Pieces, C::Total},
    Number{"idn", "Id", 7}, Card{"nr_karty", "Nr karty", 17}, Work{"opis", "Opis", 26};

constexpr bool InGroups = true;

/// How far a sub-order is on a department, in masses, hours and money.
TColumns Progress()
{
    return {{"wydzial_pr", "Wydział", 8},
            OrderMass,
            {"masa_pmw", "Masa wykonana [kg]", 12, C::Amount, C::Total},
            {"karty_godz_techn", "Godz. techn.", 9, C::Amount, C::Total},
            {"karty_godz_techn_obun", "Karty odstępstw", 10, C::Amount, C::Total},
            {"karty_godz_techn_razem", "Godz. razem", 10, C::Amount, C::Total},
            {"karty_godz", "Godz. z kart pracy", 10, C::Amount, C::Total},
            {"drp_godz", "Godz. z rap. dziennych", 11, C::Amount, C::Total},
            {"godz_n", "Godz. nadliczb.", 9, C::Amount, C::Total},
            {"procent_czas", "Czasowe [%]", 9, C::Amount},
            {"karty_wart_techn_razem", "Wartość kart [zł]", 11, C::Amount, C::Total},
            {"karty_wart", "Wykonano [zł]", 11, C::Amount, C::Total},
            {"procent_wart", "Finans. [%]", 8, C::Amount},
            {"procent_real", "Proc. realiz.", 8, C::Amount}};
}

QList<TStatement> OfShopFloor()
{
    const TColumns orderMasses{Order, OrderName, {"od", "Od dnia", 10, C::Date}, {"do_dnia", "Do dnia", 10, C::Date}, OrderMass, Mass, Part};
    const TColumns moved{Sheet, Sign, Called, From, To, PiecesDone, PieceMass, Mass};
    const TColumns sumOfCards{Division, Place, PlaceName, Cards, Planned, Worked, Part};
    const auto statement = [](const char *code, const char *caption, const TColumns &columns, bool grouped,
                              const QStringList &filters) {
        return TStatement{.Id = QString("PR_ZEST_") + code,
                          .Caption = caption,
                          .Table = {.Code = code, .Columns = columns, .Grouped = grouped},
                          .Filters = filters};
    };
    return {
        statement("Z00", "Z00 - Informacje o realizacji kontraktu",
                  TColumns{{"nrzlecenia", "Podzlecenie", 11}, {"nazwa_zlec", "Nazwa", 20}} + Progress(), InGroups,
                  {"podzlec.nrwewn", "kontrakt.nrwewn", "divguid"}),
        statement("Z01", "Z01 - Informacja o realizacji zlecenia", Progress(), InGroups,
                  {"zlec.nrwewn", "pa.nrzlecenia", "divguid", "pa.rodzajpracy_str"}),
        statement("Z02", "Z02 - Zestawienie realizacji mas zleceń wg dni", {Day, PiecesDone, Mass}, InGroups,
                  {"z.nrwewn", "starttime"}),
        statement("Z03", "Z03 - Lista zbiorcza gniazd",
                  {Division, Place, PlaceName, Cards, Worked, {"godziny_obun", "W tym odstępstwa", 10, C::Amount, C::Total}, Worth},
                  InGroups, {"guid", "mc", "rok"}),
        statement("Z04", "Z04 - Lista zbiorcza gniazd ze zleceniami",
                  {Division, Place, PlaceName, Order, OrderName, Cards, Worked, Worth}, InGroups, {"guid", "mc", "rok"}),
        statement("Z05", "Z05 - Dopłaty akordowe",
                  {Division,
                   {"brygada", "Brygada", 28},
                   Place,
                   Worked,
                   Worth,
                   {"premia", "Premia [%]", 8, C::Amount},
                   {"doplata", "Dopłata [zł]", 11, C::Amount, C::Total}},
                  InGroups, {"divguid", "mc", "rok", "homeworkgroupguid"}),
        statement("Z06", "Z06 - Zestawienie mas zleceń", orderMasses, !InGroups, {"z.nrwewn", "starttime"}),
        statement("Z07", "Z07 - Zestawienie mas zleceń (grupy)", orderMasses, InGroups, {"z.nrwewn", "starttime"}),
        statement("Z08", "_Z08 - Lista spedycji dla zlecenia (z pozycjami)", {Parcel, Sheet, Sign, Called, PiecesDone, Mass}, InGroups,
                  {"z.nrwewn", "starttime", "typ"}),
        statement("Z09", "Z09 - Lista spedycji wg zleceń",
                  {Shipment, Day, {"rodzaj", "Rodzaj", 9}, Note, Receiver, Parcels, PiecesDone, Mass}, InGroups, {"starttime", "typ"}),
        statement("Z10", "Z10 - Zbiorcze zest. wysyłek wg dni i zleceń",
                  {{"zlecenie", "Zlecenie", 11}, OrderName, Shipments, Parcels, PiecesDone, Mass}, InGroups, {"nrzlec", "DeadLine"}),
        statement("Z11", "Z11 - Zbiorcze zest. wysyłek wg zleceń",
                  {{"zlecenie", "Zlecenie", 11}, OrderName, Shipments, Parcels, PiecesDone, Mass}, !InGroups, {"z.nrwewn", "DeadLine"}),
        statement("Z35", "Z35 - Zestawienie kolii wg zleceń i dat",
                  {Day, Parcel, Called, PiecesDone, Mass, {"masa_realna", "Masa zważona [kg]", 11, C::Amount, C::Total}, Shipment}, InGroups,
                  {"z.nrwewn", "data_utworzenia", "nr_kolii"}),
        statement("Z12", "_Z12 - Raport okresowy wydziału (elementy)", moved, InGroups,
                  {"z.nrwewn", "starttime", "vd1.GUID_Wydzialu", "vd2.GUID_Wydzialu"}),
        statement("Z13", "Z13 - Raport okresowy wydziału W-1 (detale)", moved, InGroups, {"z.nrwewn", "starttime", "vd2.GUID_Wydzialu"}),
        statement("Z14", "_Z14 - Zestaw mas wykonanych na wydz W-3",
                  {Order, OrderName, PiecesDone, {"korekty", "Korekty mas [kg]", 11, C::Amount, C::Total}, Mass}, InGroups,
                  {"nrzlec", "starttime"}),
        statement("Z15", "Z15 - Zestaw mas wykonanych na wydziale",
                  {Order, OrderName, PiecesDone, {"korekty", "Korekty mas [kg]", 11, C::Amount, C::Total}, Mass}, InGroups,
                  {"z.nrwewn", "starttime", "vd1.GUID_Wydzialu"}),
        statement("Z16", "_Z16 - Raport dzienny realizacji zleceń", {From, Order, OrderName, PiecesDone, Mass}, InGroups,
                  {"z.nrwewn", "starttime", "vd1.GUID_Wydzialu"}),
        statement("Z17", "Z17 - Lista elementów zlecenia",
                  {Sign,
                   Called,
                   {"marszruta", "Marszruta", 18},
                   PiecesDone,
                   PieceMass,
                   Mass,
                   {"gotowe", "Gotowe", 8, C::Pieces, C::Total},
                   {"w_koliach", "W koliach", 8, C::Pieces, C::Total},
                   {"wyslane", "Wysłane", 8, C::Pieces, C::Total}},
                  InGroups, {"rysunek_guid", "element_guid"}),
        statement("Z21", "Z21 - Lista kart pracy wg zleceń",
                  {Number, Card, Work, Division, Place, Issued, {"termin", "Termin", 10, C::Date}, State, Planned, Worked, Part}, InGroups,
                  {"z.nrwewn", "starttime", "vd1.GUID_Wydzialu", "areaGUID", "endtime"}),
        statement("Z22", "Z22 - Zestawienie kart pracy wg zleceń", sumOfCards, InGroups,
                  {"z.nrwewn", "starttime", "vd1.GUID_Wydzialu", "areaGUID", "endtime", "c.status"}),
        statement("Z23", "Z23 - Zestawienie kart pracy wg gniazd", sumOfCards.mid(1), InGroups,
                  {"z.nrwewn", "starttime", "vd1.GUID_Wydzialu", "areaGUID", "endtime", "c.status"}),
        statement("Z21A", "Z21A - Lista kart realizacji pracy wg zleceń",
                  {Number, Card, Work, Division, Place, Issued, State, Planned, Worked, Part}, InGroups,
                  {"z.nrwewn", "DATE(kn.datawyst)", "vd1.GUID_Wydzialu", "kn.areaguid", "rr.datedone"}),
        statement("Z22A", "Z22A - Zestawienie kart realizacji pracy wg zleceń", sumOfCards, InGroups,
                  {"z.nrwewn", "DATE(kn.datawyst)", "vd1.GUID_Wydzialu", "kn.areaguid", "kn.endtime", "kn.status", "rr.datedone"}),
        statement("Z23A", "Z23A - Zestawienie kart realizacji pracy wg gniazd", sumOfCards.mid(1), InGroups,
                  {"z.nrwewn", "DATE(kn.datawyst)", "vd1.GUID_Wydzialu", "kn.areaguid", "kn.status", "rr.datedone"}),
        statement("Z31", "_Z31 - Roboty w toku na W-2",
                  {Order,
                   OrderName,
                   {"masa_przyjeta", "Masa przyjęta [kg]", 12, C::Amount, C::Total},
                   {"masa", "Masa przekazana [kg]", 13, C::Amount, C::Total},
                   {"w_toku", "W toku [kg]", 11, C::Amount, C::Total},
                   Planned,
                   Worked,
                   Part},
                  !InGroups, {"z.nrwewn", "starttime"}),
        statement("Z40", "_Z40 - Zestawienie przekazów międzywydziałowych",
                  {{"nr_przekazu", "Nr przekazu", 14}, Day, From, To, {"przedmiot", "Przedmiot", 12}, PiecesDone, Mass, State}, InGroups,
                  {"z.nrwewn", "ng.starttime", "vd1.GUID_Wydzialu", "vd2.GUID_Wydzialu"}),
        statement("Z41", "_Z41 - Realizacja mas zleceń na wydziałach",
                  {Division, {"nazwa_wydzialu", "Nazwa wydziału", 26}, OrderMass, Mass, {"pozostalo", "Pozostało [kg]", 11, C::Amount}, Part},
                  InGroups, {"zlec.nrwewn"}),
    };
}

} // namespace ShopFloorColumns

const QList<TStatement> &ShopFloorStatementList()
{
    static const QList<TStatement> statements = ShopFloorColumns::OfShopFloor();
    return statements;
}
