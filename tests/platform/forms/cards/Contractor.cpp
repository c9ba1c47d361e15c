#include "TSampleCard.h"

static const TChoices DocumentsIssued{
    {0, "Sprzedaż bezrachunkowa - paragon lub zestaw.sprz."},
    {1, "Sprzedaż - Faktura VAT"},
    {10, "Dokument magazynowy WZ"},
    {50, "Sprzedaż eksportowa - Faktura VAT Eksportowa"},
    {80, "Sprzedaż wewnątrz wspólnotowa - ST UE"},
    {2, "Faktura vat ST RU"},
};

static const TChoices PrintoutsOfWZ{
    {0, "Domyślne ustawienie z RUrud"},       {1, "Tylko ilość"},
    {2, "Ilość, cena, PKWiU, Wart. netto"},   {3, "Ilość, cena, PKWiU, Wart. netto, Stawka vat, VAT, Wart. brutto"},
    {4, "Ilość, cena ew., PKWiU, Wart. ew."},
};

TFormElement TSampleCard::Contractor()
{
    const TLookupList towns = List("SELECT NazwaMiasta, WOJEW FROM Miasta", "NazwaMiasta", "NazwaMiasta;WOJEW");
    const TLookupList contractors = List("SELECT GUID, Symbol, nazwa FROM kontrah", "GUID", "Symbol;nazwa");
    const TLookupList payments = List("SELECT idn, nazwa FROM platnosc", "idn", "nazwa");
    const TLookupList groups = List("SELECT GUID, Nazwisko FROM osoby WHERE rodzaj = 0", "GUID", "Nazwisko");
    const auto check = [](const char *field, const char *caption) { return Field(field, caption).As(ekCheck); };
    const bool mayChangeTerms = true;
    const auto terms = [mayChangeTerms] { return mayChangeTerms; };

    const Page general(
        " 1 Dane ogólne  ",
        Row{Field("Symbol", "S&ymbol").Width(16), Field("nazwa", "&Nazwa").Wide(), Shown("idn", "Nr")},
        Row{Field("nip", "N&IP...").Width(14), Lookup("forma_prawna", "Forma &prawna", Dictionary("FORMA_PRAWNA")),
            Field("KRS", "dok. rej.").Hint("Dokument rejestrowy").Width(14), Field("pesel", "PESEL").Width(12)},
        Row{Column{
                Group(" Adres ", Field("ulica", "&Ulica, nr lokalu...").Wide(),
                      Row{Field("zipcode", "Kod po&cztowy").Width(7), Lookup("NazwaMiasta", "&Miasto", towns)
                                                                          .AnyText()
                                                                          .Wide()
                                                                          .Choose(Elsewhere(), "Wybierz miasto...")},
                      Row{Lookup("wojewodztwo", "Województwo:", Dictionary("WOJEWODZTWA")),
                          Field("IsoCountryCode", "Kod ISO kraju").Width(4).Choose(Elsewhere())},
                      Row{Field("skrytka_pocztowa_nr", "Skrytka pocztowa").Width(6),
                          Field("skrytka_kod_pocztowy", "Kod pocztowy").Width(7),
                          Lookup("skrytka_poczta", "Miasto / Poczta", towns).AnyText().Width(16)}),
                Group("Płatnik kontrahenta...", Lookup("platnikGUID", "Symbol płatnika:", contractors)
                                                    .Wide()
                                                    .Choose(Elsewhere(), "Wybierz płatnika...")),
            },
            Group(" Pozostałe ",
                  Row{check("dostawca", "&Dostawcą"), check("odbiorca", "&Odbiorcą"), check("Spedytor", "&Spedytorem"),
                      check("akwizytor", "&Akwizytorem")}
                      .Caption("Kontrahent jest ..."),
                  Field("kategoria", "Kategorie").Wide().Choose(Elsewhere()),
                  Field("TreeNode", "D&rzewo").Wide().Choose(Elsewhere(), "Klasy kontrahentów"),
                  check("grupakontrahentow", "&Grupa kontrahentów"),
                  Lookup("grupaGUID", "Grupa &...", contractors)
                      .Wide()
                      .Visible([this] { return !Flag("grupakontrahentow"); })
                      .Choose(Elsewhere(), "Wybierz grupe kontrahentów"),
                  Row{Field("ostkontakt", "Os&tatni kontakt:"), Field("zalozona", "Karta &założona:")},
                  check("status", "Nieaktywny"))});

    const Page identification(
        " 2 Identyfikacja kontrahenta ",
        Row{Column{
                Group("Numery", Row{Field("nip", "&NIP...").Width(14), Lookup("podzialnip", "Kod podziału NIP...", {})},
                      Row{Field("pesel", "Numer PESEL").Width(14), Field("regon", "&REGON").Width(16)},
                      Field("KRS", "dok. rej.").Width(14), Field("passwd", "Hasło:").Password().Width(16)),
                Group("Osoby", Field("reprezentant", "Reprezentuje").Wide(),
                      Row{Field("upowaznienie", "Upoważnienie nr:"),
                          Field("data_waznosci_upowaznienia", "Upoważnienie ważne do")},
                      Field("odp_za_zam", "Odp. za zam.:").Hint("Odpowiadający za zamówienia").Wide(),
                      Field("Odbierajacy", "&Odbierający:").Hint("Odbierający Fakturę VAT").Wide()),
                Group("Firma", Field("kapital_zakladowy", "Kapitał zakładowy").Format("###,##0.00"),
                      Field("zatrudnienie", "&Zatrudnienie"),
                      Lookup("stawkaPodatkuDzialGosp",
                             "Stawka podatku z dział. gosp.:", Dictionary("StawkaPodatkuDzialGosp"))
                          .Button(" + ", Elsewhere(), "Dodaj brakującą stawkę")),
            },
            Column{
                Group("Dokumenty",
                      Row{check("doc_regon", "dokument REGON"), check("doc_nip", "dokument NIP"),
                          check("doc_krs", "dokument KRS")},
                      Field("doc_datawaznosci", "Dokumenty ważne do:"),
                      Row{Field("nr_umowy", "Numer umo&wy").Width(16), Field("data_waznosci_umowy", "Data umowy od"),
                          Field("data_waznosci_umowy_do", "do ")}),
                Group("Ustalenia", Lookup("seryjnyzm", "Wydruk seryjny ZM:", {}),
                      Lookup("DomyslnyBank",
                             "Domyślny bank:", List("SELECT idn, NazwaKonta FROM banki", "idn", "NazwaKonta")),
                      Field("uzgodnienia_dodatkowe", "Uzgodnienia dodatkowe:").Lines(5)),
            }});

    const Page settlements(
        " 3 Rozliczenia ",
        Row{Column{
                Group(
                    "Ceny i płatności",
                    Lookup("klasacenowa", "Klasa &cenowa", List("SELECT idn, nazwa FROM klasycen", "idn", "nazwa"))
                        .Choose(Elsewhere(), "Wybierz klasę"),
                    Row{Field("rabat", "Ra&bat").Width(8).Format("0.00"),
                        Lookup("klasarabatowa", "Klasa raba&towa",
                               List("SELECT idn, nazwa FROM klasyrabatowe", "idn", "nazwa"))},
                    Lookup("sposplat", "&Sposób płatności", payments)
                        .Enabled(terms)
                        .Choose(Elsewhere(), "Wybierz płatność"),
                    Field("tryb_fakturowania", "Tryb fakturowania:").Remembers([] { return QStringList(); }, {}).Wide(),
                    Field("uwagi_dot_platnosci", "Uwagi dot. płatności:").Wide(),
                    Field("sposob_dost_FV", "Sposób dostarczenia faktury:").Wide(),
                    Field("limit_zwrotu", "Limit zwrotu (%):").Width(8)),
                Group("Analityka", Row{Field("analityka", "Analityka:").Width(14),
                                       Field("Analityka_powiazanych", "Analityka pow.:").Width(14)}),
                Group("JPK", Row{check("powiazany", "Powiazany w JPK"), check("MK", "Metoda płatności kasowej (JPK)")}),
            },
            Group(
                " Parametry rozliczeń i limity ",
                Row{Field("kredyt", "Kredyt własny").Format("###,##0.00").Enabled(terms),
                    check("no_limit", "Nie podlega kontroli limitów").Enabled(terms)},
                Row{Field("limitopoznienia", "Maks.dni opóźnienia:"),
                    Field("limit_min_przelew", "Min. kwota przelewu:").Format("###,##0.00")},
                Field("faktoring", "Faktoring").Format("###,##0.00"),
                check("vat", "Kontrahent jest płatnikiem podatku VAT"),
                check("Blokujsprzedaz", "Blokada sprzedaży dla tego kontrahenta"),
                Field("uzasadnienie_blokady", "Uzasadnienie").Wide().Enabled([this] { return Flag("Blokujsprzedaz"); }),
                Field("zabezpieczenia", "Zabezpieczenia").Lines(3),
                Field("DomyslnyOpisFakturZP", "Domyślny opis faktur ZP").Wide(),
                check("SplitPayment", "Podzielona płatność (Split Payment)"),
                check("faktura_na_platnika", "Faktura na płatnika"))},
        Group(" Rachunki bankowe ", Rows("SELECT NrRachunku, NazwaKonta, waluta FROM rachbankowe")));

    const Page remarks(
        " 4 Pozostałe dane i Uwagi ",
        Row{Column{
                Group("Uwagi inne:", Field("UwagiNaFV", "Uwagi na Fakturach i rachunkach").Lines(3),
                      Field("uwagi", "Uwagi").Lines(3),
                      Field("opis_dzialalnosci", "Uwagi dotyczące działalności").Lines(3)),
                Group(" Parametry dla dostawców ",
                      Row{Field("dlmagazynu", "Długość mag.:"), Field("czasrealizacji", "Czas realizacji")},
                      Field("min_ord_quant", "Min. il. towaru dla zam.").Hint("Minimalna Ilość Towaru dla zamówienia"),
                      Lookup("TypSymbolow", "Przypisanie symboli", {}), Lookup("areaGUID", "Rewir", {})),
                Group("Pozostałe dane", Lookup("ugrpGUID", "Grupa upr.", groups),
                      Field("extraA", "Pole dodatkowe:").Wide(),
                      Field("zrodlo_pozyskania", "Źródło pozyskania:").Wide().Choose(Elsewhere(), "Wybierz"),
                      Row{Field("data_inwent", "Data inwentaryzacji:"),
                          Field("msc_plan_sprzed", "Mies. plan sprzedaży:")}),
            },
            Group("Dokumenty finansowe ",
                  Row{Field("ilosc_kopii", "Liczba kopii dok.finans.").Width(4),
                      Field("ilosc_kopiiWZ", "Liczba kopii WZ:").Width(4)},
                  Field("rodzaj2", "Wyst.dok.finansowy:").Choices(DocumentsIssued),
                  Field("WydrukWZpostac", "Postać wydruku WZ:").Choices(PrintoutsOfWZ), Lookup("lang_id", "Język:", {}),
                  Lookup("wysylacSMS", "Wyślij SMS:", Dictionary("POWIADOMIENIA_RODZAJE")),
                  Lookup("odpowiada",
                         "Odpowiada:", List("SELECT loginname, user_name FROM userlist", "loginname", "user_name")),
                  check("Druk_zaleglosci_na_FV", "Drukuj zaległości na FV").Marks("True;1", "False;0"),
                  check("Druk_przekazu_na_FV", "Drukuj przekaz na FV").Marks("True;1", "False;0"),
                  check("rabat_na_FV", "Drukuj rabaty na FV"), check("rabat_na_Zm", "Drukuj rabaty na zam."),
                  check("wysylacFVviaMail", "Wysyłaj Fv via e-mail"),
                  check("FVnaAdresSpedycyjny", "Wysyłaj Fv na adres spedycyjny"),
                  check("wysylacFVviaEDI", "Wysyłaj Fv via EDI"))});

    return Pages{
        general,
        identification,
        settlements,
        remarks,
        Page(" 6 Kontakty", Rows("SELECT adres, opis FROM kontakty")),
        Page(" 7 CRM", Pages{Page("Dokumenty ", Rows("SELECT Nazwa FROM dokumenty"),
                                  Row{Button("Nowy dokument...", Elsewhere()), Button("Edytuj dokument", Elsewhere()),
                                      Button("Zapisz jako...", Elsewhere()), Button("Podgląd wydruku...", Elsewhere())})
                                 .Visible(terms),
                             Page("Zdarzenia kontrahenta", Rows("SELECT Temat FROM crm_commisions"))}),
        Page(" 8 Osoby", Rows("SELECT Nazwisko, Imie1, stanowisko FROM osoby WHERE rodzaj = 1"),
             Row{Button("Dodaj ...", Elsewhere()), Button("Edytuj...", Elsewhere()), Button("Usuń", Elsewhere()),
                 Button("Pokaż jako listę", Elsewhere())}),
    };
}
