#include "E_Kontrahent.h"

#include "C_EKontrah.h"
#include "framework/data/Columns.h"
#include "framework/props/IUser.h"
#include "masterdata/codelists/E_KeyWords.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "shell/places/SysIds.h"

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

static TFormElement Check(const char *field, const char *caption)
{
    return Field(field, caption).As(ekCheck);
}

static std::function<bool()> Allowed(const char *right)
{
    return [right] { return User->HasRight(right); };
}

TEKontrahent::TEKontrahent(TShlEKontrah &record) : TEData("EKontrahent"), FRecord(record)
{
    SetSysId(siKontrahent);
    SetDisplayField("nazwa");
}

void TEKontrahent::Describe(TEditorPages &pages)
{
    DescribeGeneral(pages);
    DescribeIdentification(pages);
    DescribeSettlements(pages);
    DescribeRemarks(pages);
    pages.Page(" 6 Kontakty", Grid(FRecord.Kontakty.DS()));
}

void TEKontrahent::DescribeGeneral(TEditorPages &pages)
{
    pages.Page(" 1 Dane ogólne  ",
               Row{Field("Symbol", "S&ymbol").Width(16).Required(), Field("nazwa", "&Nazwa").Wide().Required(),
                   Shown("idn", "Nr")},
               Row{Field("nip", "N&IP...").Width(14),
                   Lookup("forma_prawna", "Forma &prawna", Lookups::Dictionary("FormaPrawna")),
                   Field("KRS", "dok. rej.").Hint("Dokument rejestrowy").Width(14), Field("pesel", "PESEL").Width(12)},
               Row{Column{
                       Group(" Adres ", Field("ulica", "&Ulica, nr lokalu...").Wide(),
                             Row{Field("zipcode", "Kod po&cztowy").Width(7),
                                 Lookup("NazwaMiasta", "&Miasto", Lookups::Towns)
                                     .AnyText()
                                     .Wide()
                                     .Choose(FromPlace(siMiasta, "NazwaMiasta", "Wybierz miasto...", "NazwaMiasta"))},
                             Row{Lookup("wojewodztwo", "Województwo:", Lookups::Voivodeships),
                                 Field("IsoCountryCode", "Kod ISO kraju").Width(4).UpperCase()},
                             Row{Field("skrytka_pocztowa_nr", "Skrytka pocztowa").Width(6),
                                 Field("skrytka_kod_pocztowy", "Kod pocztowy").Width(7),
                                 Lookup("skrytka_poczta", "Miasto / Poczta", Lookups::Towns).AnyText().Width(16)}),
                       Group("Płatnik kontrahenta...",
                             Lookup("platnikGUID", "Symbol płatnika:", Lookups::Contractors())
                                 .Wide()
                                 .Choose(FromPlace(siKontrahent, "platnikGUID", "Wybierz płatnika..."))),
                   },
                   Group(" Pozostałe ",
                         Row{Check("dostawca", "&Dostawcą"), Check("odbiorca", "&Odbiorcą"),
                             Check("Spedytor", "&Spedytorem"), Check("akwizytor", "&Akwizytorem")}
                             .Caption("Kontrahent jest ..."),
                         Field("kategoria", "Kategorie").Wide().Choose([this] {
                             QString categories = (*this)["kategoria"]->AsString();
                             if (ChooseKeyWords("KATEGORIE_KONTRAHENT", "Kategorie", categories))
                                 SetValue("kategoria", categories);
                         }),
                         Field("TreeNode", "D&rzewo")
                             .Wide()
                             .Choose(FromPlace(siKlasyKontrahentow, "TreeNode", "Wybierz klasę...")),
                         Check("grupakontrahentow", "&Grupa kontrahentów"),
                         Lookup("grupaGUID", "Grupa &...", Lookups::Contractors("grupakontrahentow"))
                             .Wide()
                             .Visible([this] { return !(*this)["grupakontrahentow"]->AsBoolean(); })
                             .Choose(FromPlace(siKontrahent, "grupaGUID", "Wybierz grupe kontrahentów")),
                         Row{Field("ostkontakt", "Os&tatni kontakt:"), Field("zalozona", "Karta &założona:")},
                         Check("status", "Nieaktywny"))});
}

void TEKontrahent::DescribeIdentification(TEditorPages &pages)
{
    pages.Page(
        " 2 Identyfikacja kontrahenta ",
        Row{Column{
                Group("Numery", Row{Field("nip", "&NIP...").Width(14)},
                      Row{Field("pesel", "Numer PESEL").Width(14), Field("regon", "&REGON").Width(16)},
                      Field("KRS", "dok. rej.").Width(14), Field("passwd", "Hasło:").Password().Width(16)),
                Group("Osoby", Field("reprezentant", "Reprezentuje").Wide(),
                      Row{Field("upowaznienie", "Upoważnienie nr:"),
                          Field("data_waznosci_upowaznienia", "Upoważnienie ważne do")},
                      Field("odp_za_zam", "Odp. za zam.:").Hint("Odpowiadający za zamówienia").Wide(),
                      Field("Odbierajacy", "&Odbierający:").Hint("Odbierający Fakturę VAT").Wide()),
                Group("Firma", Field("kapital_zakladowy", "Kapitał zakładowy").Format(MoneyFormat),
                      Field("zatrudnienie", "&Zatrudnienie"),
                      Lookup("stawkaPodatkuDzialGosp",
                             "Stawka podatku z dział. gosp.:", Lookups::Dictionary("StawkaPodatkuDzialGosp"))),
            },
            Column{
                Group("Dokumenty",
                      Row{Check("doc_regon", "dokument REGON"), Check("doc_nip", "dokument NIP"),
                          Check("doc_krs", "dokument KRS")},
                      Field("doc_datawaznosci", "Dokumenty ważne do:"),
                      Row{Field("nr_umowy", "Numer umo&wy").Width(16), Field("data_waznosci_umowy", "Data umowy od"),
                          Field("data_waznosci_umowy_do", "do ")}),
                Group("Ustalenia", Lookup("DomyslnyBank", "Domyślny bank:", Lookups::Banks),
                      Field("uzgodnienia_dodatkowe", "Uzgodnienia dodatkowe:").Lines(5)),
            }});
}

void TEKontrahent::DescribeSettlements(TEditorPages &pages)
{
    const auto terms = Allowed("Edycja_Warunkow_Handlowych_kontrahenta");
    pages.Page(
        " 3 Rozliczenia ",
        Row{Column{
                Group("Ceny i płatności",
                      Lookup("klasacenowa", "Klasa &cenowa", Lookups::PriceClasses)
                          .Choose(FromPlace(siKlasyCen, "klasacenowa", "Wybierz klasę")),
                      Row{Field("rabat", "Ra&bat").Width(8).Format("0.00"),
                          Lookup("klasarabatowa", "Klasa raba&towa", Lookups::DiscountClasses)},
                      Lookup("sposplat", "&Sposób płatności", Lookups::PaymentMethods)
                          .Enabled(terms)
                          .Choose(FromPlace(siPlatnosc, "sposplat", "Wybierz płatność")),
                      Lookup("tryb_fakturowania",
                             "Tryb fakturowania:", Lookups::ValuesUsed("kontrah", "tryb_fakturowania"))
                          .AnyText()
                          .Wide(),
                      Lookup("uwagi_dot_platnosci",
                             "Uwagi dot. płatności:", Lookups::ValuesUsed("kontrah", "uwagi_dot_platnosci"))
                          .AnyText()
                          .Wide(),
                      Lookup("sposob_dost_FV",
                             "Sposób dostarczenia faktury:", Lookups::ValuesUsed("kontrah", "sposob_dost_FV"))
                          .AnyText()
                          .Wide(),
                      Field("limit_zwrotu", "Limit zwrotu (%):").Width(8)),
                Group("Analityka", Row{Field("analityka", "Analityka:").Width(14),
                                       Field("Analityka_powiazanych", "Analityka pow.:").Width(14)}),
                Group("JPK", Row{Check("powiazany", "Powiazany w JPK"), Check("MK", "Metoda płatności kasowej (JPK)")}),
            },
            Group(" Parametry rozliczeń i limity ",
                  Row{Field("kredyt", "Kredyt własny").Format(MoneyFormat).Enabled(terms),
                      Check("no_limit", "Nie podlega kontroli limitów").Enabled(terms)},
                  Row{Field("limitopoznienia", "Maks.dni opóźnienia:")
                          .Enabled(Allowed("Edycja_Warunkow_Handl_kontrah_dni_opoz")),
                      Field("limit_min_przelew", "Min. kwota przelewu:")
                          .Enabled(Allowed("Edycja_Minimalnej_Kwoty_Przelewu"))
                          .Format(MoneyFormat)},
                  Field("faktoring", "Faktoring").Format(MoneyFormat),
                  Check("vat", "Kontrahent jest płatnikiem podatku VAT"),
                  Check("Blokujsprzedaz", "Blokada sprzedaży dla tego kontrahenta")
                      .Enabled(Allowed("Edycja_Blokada_sprzedazy_dla_kontrahenta")),
                  Field("uzasadnienie_blokady", "Uzasadnienie").Wide().Enabled([this] {
                      return (*this)["Blokujsprzedaz"]->AsBoolean();
                  }),
                  Field("zabezpieczenia", "Zabezpieczenia").Lines(3),
                  Field("DomyslnyOpisFakturZP", "Domyślny opis faktur ZP").Wide(),
                  Check("SplitPayment", "Podzielona płatność (Split Payment)"),
                  Check("faktura_na_platnika", "Faktura na płatnika"))});
}

void TEKontrahent::DescribeRemarks(TEditorPages &pages)
{
    pages.Page(
        " 4 Pozostałe dane i Uwagi ",
        Row{Column{
                Group("Uwagi inne:", Field("UwagiNaFV", "Uwagi na Fakturach i rachunkach").Lines(2),
                      Field("uwagi", "Uwagi").Lines(3),
                      Field("opis_dzialalnosci", "Uwagi dotyczące działalności").Lines(2)),
                Group(" Parametry dla dostawców ",
                      Row{Field("dlmagazynu", "Długość mag.:"), Field("czasrealizacji", "Czas realizacji")},
                      Field("min_ord_quant", "Min. il. towaru dla zam.").Hint("Minimalna Ilość Towaru dla zamówienia")),
                Group("Pozostałe dane", Lookup("ugrpGUID", "Grupa upr.", Lookups::AccessGroups),
                      Field("extraA", "Pole dodatkowe:").Wide(),
                      Lookup("zrodlo_pozyskania", "Źródło pozyskania:", Lookups::Dictionary("K_ZrodloPozyskania"))
                          .AnyText()
                          .Wide(),
                      Row{Field("data_inwent", "Data inwentaryzacji:"),
                          Field("msc_plan_sprzed", "Mies. plan sprzedaży:")
                              .Visible(Allowed("Edycja_Mies_Plan_Sprzed_kontrahenta"))}),
            },
            Group("Dokumenty finansowe ",
                  Row{Field("ilosc_kopii", "Liczba kopii dok.finans.").Width(4),
                      Field("ilosc_kopiiWZ", "Liczba kopii WZ:").Width(4)},
                  Field("rodzaj2", "Wyst.dok.finansowy:").Choices(DocumentsIssued),
                  Field("WydrukWZpostac", "Postać wydruku WZ:").Choices(PrintoutsOfWZ),
                  Lookup("lang_id", "Język:", Lookups::Languages),
                  Lookup("wysylacSMS", "Wyślij SMS:", Lookups::Dictionary("POWIADOMIENIA_RODZAJE")),
                  Lookup("odpowiada", "Odpowiada:", Lookups::Users).Visible(Allowed("Edycja_odpowiada_kontrahenta")),
                  Check("Druk_zaleglosci_na_FV", "Drukuj zaległości na FV").Marks("True;1", "False;0"),
                  Check("Druk_przekazu_na_FV", "Drukuj przekaz na FV").Marks("True;1", "False;0"),
                  Check("rabat_na_FV", "Drukuj rabaty na FV"), Check("rabat_na_Zm", "Drukuj rabaty na zam."),
                  Check("wysylacFVviaMail", "Wysyłaj Fv via e-mail"),
                  Check("FVnaAdresSpedycyjny", "Wysyłaj Fv na adres spedycyjny"),
                  Check("wysylacFVviaEDI", "Wysyłaj Fv via EDI"))});
}
