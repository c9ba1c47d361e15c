#include "TSampleCard.h"

TFormElement TSampleCard::Goods()
{
    const auto segment = [this](int number) {
        const QString name = QStringLiteral("nazwa_segment%1").arg(number);
        return Lookup(name, {}, List(TSqlText("SELECT DISTINCT " + name + " FROM TowrNg ORDER BY 1"), name, name))
            .AnyText()
            .Width(14)
            .Button("D", Elsewhere(), "Edycja nazwy segmentu");
    };
    const TLookupList units = List("SELECT idn, Nazwa FROM Jednostki", "idn", "Nazwa");
    const auto isGoods = [this] { return !Flag("usluga"); };

    return Pages{
        Page(
            " &1 Dane ogólne  ", Row{Field("Symbol", "&Symbol").Width(20), Field("Nazwa", "&Nazwa").Wide()},
            Row{segment(1), segment(2), segment(3), segment(4), segment(5), Field("nazwa_segment6").Width(14),
                Button("&Ustaw nazwę", Elsewhere()), Button("Odśwież segmenty", Elsewhere())}
                .Caption("Se&gmenty nazwy"),
            Row{Column{
                    Group("Dostawca i producent",
                          Lookup("DostawcaGUID", "&Dostawca",
                                 List("SELECT GUID, nazwa, NazwaMiasta FROM kontrah WHERE dostawca = 1", "GUID",
                                      "nazwa;NazwaMiasta"))
                              .Wide()
                              .Choose(Elsewhere(), "Wybierz dostawcę"),
                          Field("symboludost", "S&ymbol u dostawcy"),
                          Lookup("producent", "&Producent",
                                 List("SELECT DISTINCT producent FROM TowrNg ORDER BY producent", "producent",
                                      "producent"))
                              .AnyText(),
                          Field("SymbolProducenta", "Sy&mbol u producenta"),
                          Field("NazwaUProducenta", "Nazwa &u produc.").Wide(), Field("URL", "UR&L").Link().Wide()),
                    Group("Kody kreskowe",
                          Field("kod_kreskowy", "Kod kreskow&y")
                              .Width(20)
                              .Button("...", Elsewhere(), "Nadaj kod zgodny z idn"),
                          Field("kod_kreskowy1", "Kod kresk. dost.").Width(20),
                          Field("kod_kreskowy2", "Kod kresk. zbiorczy").Width(20)),
                },
                Column{
                    Group(
                        "Klasyfikacja", Field("treenode", "D&rzewo").Wide().Choose(Elsewhere(), "Grupy towarowe..."),
                        Field("kategoria", "Kategor&ie").Wide().Choose(Elsewhere()).Button("Marki towaru", Elsewhere()),
                        Row{Field("sww", "S&WW").Width(12), Field("pkwiu", "P&KWiU").Width(12),
                            Field("pcn", "P&CN").Width(12)},
                        Lookup("idnuser", "&Odpowiada",
                               List("SELECT loginname, user_name FROM userlist", "loginname", "user_name")),
                        Field("nrkatalogowylist", "&Zamienniki")
                            .As(ekText)
                            .Wide()
                            .Button("Zamienniki tej karty", Elsewhere())),
                    Group("Kasa fiskalna", Field("kasafiskalnanazwa", "Nazwa skrócona"),
                          Row{Field("kasafiskalnagrupa", "Grupa w k. fis.").Hint("Grupa towarowa w kasie fiskalnej"),
                              Field("kod_fiskalny", "Kod fiskalny").Width(12)}),
                    Group(
                        "Karta", Row{Field("data_zalozenia", "Utworzono:"), Field("dni_waznosci", "Dni ważnosci: ")},
                        Lookup("KaucjaGUID", "Kauc&ja",
                               List("SELECT GUID, symbol, nazwa FROM TowrNg WHERE usluga = 2", "GUID", "symbol;nazwa"))
                            .Visible(isGoods)
                            .Button("Czyść kaucję", Elsewhere()),
                        Field("CzyGrupa", "&Towar jest grupą produktów  (grupowanie na dokumentach)").As(ekCheck)),
                }}),
        Page(" &2 Finansowe + Cennik",
             Row{Column{
                     Group("Jednostki",
                           Lookup("jednostka", "&Jednostka...", units).Choose(Elsewhere(), "Wybierz jednostkę"),
                           Lookup("jednostka_pom", "Jedn.pomoc.:", units),
                           Row{Field("przelicznik_l").Width(8), Text("="), Field("przelicznik_m").Width(8)}.Caption(
                               "Przelicznik:"),
                           Field("waga", "W&aga (kg):"), Field("objetosc", "Objętość:"),
                           Field("min_ord_quant", "Minimalna ilość (MOQ, 0 oznacza brak danych):")),
                     Group("Zamawianie", Field("min_stan_alert", "Stan minimalny towaru (dla notatnika zamówień): "),
                           Field("default_na_zam", "Ilość standardowo zamawiana:")),
                 },
                 Column{
                     Group("Ceny", Lookup("vat", "Stawka VAT:", List("SELECT ID, name FROM erp_vat", "ID", "name")),
                           Lookup("klasarabatowa",
                                  "Klasa rabatowa:", List("SELECT idn, nazwa FROM klasyrabatowe", "idn", "nazwa")),
                           Field("cenaewid", "Cena ewidencyjna:").Format("###,##0.00"),
                           Field("cenazkpnet", "Ostatnia cena nabycia w PLN:").Format("###,##0.00"),
                           Field("cena_minimalna", "Cena minimalna sprzedaży w PLN:").Format("###,##0.00"),
                           Field("sr_cena_zakupu", "Śr. cena nabyta za n-msc. w PLN:").Format("###,##0.00"),
                           Button("&Pokaż pozycje cennika", Elsewhere())),
                     Group("Cło i akcyza", Row{Field("stawkacla", "Stawka cła:"), Field("akcyza", "Akcyza:")},
                           Field("podlega_akcyzie", "Podlega akcyzie").As(ekCheck)),
                 },
                 Column{
                     Group("Ilość w opakowaniu", Field("opakowanie_d", "Nasze opakowanie:"),
                           Field("opakowanie_zbiorcze_d", "Nasze opakowanie zbiorcze:"),
                           Field("ilewopakowaniu", "Opakowanie dostawcy:"),
                           Field("ilewopakowaniu_zbiorczym_d", "Opakowanie zbiorcze dostawcy:")),
                     Group("Waga opakowań", Field("opak_waga_papier", "Waga opak.papierowego"),
                           Field("opak_waga_drewno", "Waga opak.drewnianego"),
                           Field("opak_waga_tw_sztuczne", "Waga opak.tw. sztucznych"),
                           Field("opak_waga_metal", "Waga opak.metalowego")),
                 }}),
        Page(" &3 Status towaru",
             Row{Column{
                     Group("Status", Shown("idn", "Nr karty:"),
                           Lookup("promocja_status", "&Status:", Dictionary("PROMOCJA_STATUS")),
                           Lookup("usluga", "&Typ karty:", Dictionary("TYP_KART_TOW")),
                           Row{Lookup("status_www", "WWW&:", Dictionary("STATUS_WWW")).Width(14),
                               Field("wwwsortorder", "So&rtowanie:").Width(10)},
                           Lookup("ugrpGUID", "Grupa upr.",
                                  List("SELECT GUID, Nazwisko FROM osoby WHERE rodzaj = 0", "GUID", "Nazwisko"))),
                     Group("Magazyn",
                           Lookup("DefaultMag",
                                  "Magazyn:", List("SELECT IdnMagazynu, Opis FROM Magazyny", "IdnMagazynu", "Opis")),
                           Row{Field("lokalizacja1", "Lokalizacja 1:").Width(10),
                               Field("lokalizacja2", "Lokalizacja 2:").Width(10)},
                           Row{Field("lokalizacja3", "Lokalizacja 3:").Width(10),
                               Field("lokalizacja4", "Lokalizacja 4:").Width(10)},
                           Field("dataprodukcji", "&Data produkcji:"),
                           Lookup("CzasOczekiwania", "Czas oczekiwania :", Dictionary("CZAS_OCZEK_ZAM"))),
                     Group("Zasady", Field("nie_agg_z_planer_do_zlec", "Nie sumuj w planerze").As(ekCheck),
                           Field("opakowanie_zwrotne", "Opakowanie zwrotne").As(ekCheck),
                           Field("is_multi_instancje", "Wypożyczanie na sztuki (nie egzemplarze)").As(ekCheck),
                           Field("towar_bezzwr", "Towar bezzwrotny").As(ekCheck)),
                 },
                 Column{
                     Group("Uwagi", Field("info_dla_zmdd", "&Uwagi dla \r\nzamawiającego:").Lines(2),
                           Field("uwagi_dla_sprzedajacego", "Uwa&gi dla \r\nsprzedającego:").Lines(2),
                           Field("Opis", "Op&is:").Lines(4)),
                     Group("Grupowanie na dokumentach", Shown("TowarGrupujacyGUID", "Grupa:"),
                           Row{Button("Prz&yłącz do grupy...", Elsewhere()), Button("Odłącz od grupy", Elsewhere())}),
                     Group("Skład    ", Field("sklad").Lines(4),
                           Row{Button("F3 - Edytuj skład", Elsewhere()),
                               Field("NazwaNaEtykiecie", "Nazwa na etykiecie").Wide()}),
                 }}),
        Page(" &4 Informacje dodatkowe", Field("info", "Info:").Lines(3), Field("info2", "Info 2:").Wide(),
             Field("info3", "Info 3:").Wide(), Field("info4", "Info 4:").Wide(),
             Field("NazwaNaEtykiecieSprzed", "Nazwa etykieta sklep:").Wide(),
             Field("OpisNaEtykiecieSprzed", "Opis etykieta sklep:").Wide()),
        Page("Dodatkowe", Field("Photo", "Zdjęcie:").As(ekPicture).Width(60).Lines(20)),
    };
}
