#include "C_EKontrah.h"
#include "C_KontrahSettings.h"
#include "C_Nip24.h"
#include "C_PlacesKontrahent.h"
#include "C_TradeTerms.h"
#include "E_Kontrahent.h"
#include "FR_KontrahDetail.h"
#include "ICrm.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/props/IUser.h"
#include "masterdata/Identifiers.h"
#include "masterdata/addresses/E_GeoSearch.h"
#include "masterdata/codelists/C_KeyWords.h"
#include "masterdata/contacts/FR_PimAdr.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/prices/C_SeenCosts.h"
#include "masterdata/trees/C_TreeDict.h"
#include "platform/data/EError.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

static const TSetting<bool> ShowsAnalytics("", "Kontrah_pole_analityka_widoczne", true);
static const TSetting<bool> OffersSplitPayment("Przelewy", "Transakcje_SP", true);

static const char TermsRight[] = "Edycja_Warunkow_Handlowych_kontrahenta";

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

static TFormElement TypedBefore(const char *field, const char *caption)
{
    return Lookup(field, caption, Lookups::ValuesUsed("kontrah", field)).AnyText().Wide();
}

void TEKontrahent::Describe(TEditorPages &pages)
{
    pages.Page(" 1 Dane ogólne  ", GeneralData(), ServiceButtons());
    pages.Page(" 2 Identyfikacja kontrahenta ", Identification());
    pages.Page(" 3 Rozliczenia ",
               Row{Prices(),
                   Column{Limits(), Group("Płatnik kontrahenta...", Payer("faktura_na_platnika", true)).Visible([this] {
                              return !(*this)["platnikGUID"]->AsString().isEmpty();
                          })}});
    pages.Page(" 4 Pozostałe dane i Uwagi ", Row{Remarks(), FinancialDocuments()});
    pages.Page(" 5 Spedycja - dostarcz.przesyłek", Delivery(),
               Group(" Lokalizacje", Detail(NewKontrahLocations(*this))));
    pages.Page(" 6 Kontakty", Contacts());
    pages.Page(" 7 CRM", Pages{Page("Dokumenty ", Detail(NewKontrahDocuments(*this))).Visible(Allowed(TermsRight)),
                               Page(" Kontrahenci powiązani: ", Detail(NewKontrahRelations(*this))),
                               Page("Zdarzenia kontrahenta", Control(Crm->NewEventList(DS())))});
    DescribePersons(pages, " 8 Osoby", true);
    pages.Page("&Serwis Ovra", ServiceTerms()).Visible([this] {
        // Only for those who have such an agreement.
        return std::ranges::any_of(DataSet()->FieldList("kwota_ryczaltu;okr_rozlicz;godz_serwis"),
                                   [](const TField *term) { return !term->AsDecimal().IsZero(); });
    });
    AddFolderCommands();
    AddPersonsCommands();
}

TFormElement TEKontrahent::Contacts()
{
    return ContactsForm(FRecord.Kontakty);
}

void TEKontrahent::DescribePersons(TEditorPages &pages, const QString &caption, bool withCare)
{
    pages.Page(caption, Detail(NewKontrahPersons(*this, withCare))).Visible([] { return TPlaces::CanOpen(siHR); });
}

// General data

TFormElement TEKontrahent::GeneralData()
{
    const auto compare = [this] { LookForSimilar(); };
    return Column{
        Row{Field("Symbol", "S&ymbol").Width(16).Required().OnChange(compare),
            Field("nazwa", "&Nazwa").Wide().Required().OnChange(compare), Shown("idn", "Nr")},
        Row{Field("nip", "N&IP...").Width(14).OnChange([this] { NipEntered(); }),
            Lookup("forma_prawna", "Forma &prawna", Lookups::Dictionary("FormaPrawna")),
            Field("KRS", "dok. rej.").Hint("Dokument rejestrowy").Width(14), Field("pesel", "PESEL").Width(12)},
        Row{Column{Address(), Group("Płatnik kontrahenta...",
                                    Lookup("platnikGUID", "Symbol płatnika:", Lookups::Contractors())
                                        .Wide()
                                        .Choose(FromPlace(siKontrahent, "platnikGUID", "Wybierz płatnika...")),
                                    Payer("platnikGUID", false))},
            Roles()},
        Text([this] { return "Uwaga, w kartotece jest już podobny kontrahent: " + FSimilar.join(", "); })
            .Heading()
            .Visible([this] { return !FSimilar.isEmpty(); }),
        Text([this] { return "Uwaga, to nie jest polski NIP: " + (*this)["nip"]->AsString(); })
            .Heading()
            .Visible([this] {
                const QString nip = (*this)["nip"]->AsString();
                return (*this)["IsoCountryCode"]->AsString() == "PL" && nip.size() > 2 && !CheckNIP(nip);
            })};
}

TFormElement TEKontrahent::Payer(const char *fieldOfPage, bool withSymbol)
{
    return Text([=, this] {
        return Asked(
            fieldOfPage,
            {"SELECT CONCAT_WS('\\n', IF(?, CONCAT('Symbol płatnika: ', Symbol), NULL), "
             "CONCAT('Pełna nazwa: ', LEFT(nazwa, 50)), "
             "CONCAT('Adres: ', NULLIF(TRIM(BOTH ',' FROM TRIM(CONCAT(ulica, ', ', zipcode, ' ', NazwaMiasta))), ''))) "
             "FROM kontrah WHERE GUID = ?",
             int(withSymbol), (*this)["platnikGUID"]->AsString()});
    });
}

TFormElement TEKontrahent::Town(const char *field, const char *caption)
{
    return Lookup(field, caption, Lookups::Towns)
        .AnyText()
        .Wide()
        .Choose(FromPlace(siMiasta, field, "Wybierz miasto...", "NazwaMiasta"));
}

TFormElement TEKontrahent::Address()
{
    return Group(" Adres ", Field("ulica", "&Ulica, nr lokalu...").Wide(),
                 Row{Field("zipcode", "Kod po&cztowy").Width(7).OnChange([this] { FRecord.FindVoivodeship(); }),
                     Town("NazwaMiasta", "&Miasto").OnChange([this] { FRecord.FindVoivodeship(), LookForSimilar(); })},
                 Row{Lookup("wojewodztwo", "Województwo:", Lookups::Voivodeships),
                     Lookup("IsoCountryCode", "Kraj", Lookups::Countries)
                         .Width(14)
                         .Choose(
                             [this] {
                                 if (QString code = (*this)["IsoCountryCode"]->AsString(); ChooseCountry(code))
                                     SetValue("IsoCountryCode", code);
                             },
                             "Kod ISO kraju")},
                 Row{Field("skrytka_pocztowa_nr", "Skrytka pocztowa").Width(6),
                     Field("skrytka_kod_pocztowy", "Kod pocztowy").Width(7),
                     Lookup("skrytka_poczta", "Miasto / Poczta", Lookups::Towns).AnyText().Width(16)},
                 Shown("AdresKor", "Adres koresp.").Wide().Visible([this] {
                     return !(*this)["AdresKor"]->AsString().isEmpty();
                 }));
}

TFormElement TEKontrahent::Roles()
{
    const auto isGroup = [this] { return (*this)["grupakontrahentow"]->AsBoolean(); };
    return Group(" Pozostałe ",
                 Row{Check("dostawca", "&Dostawcą"), Check("odbiorca", "&Odbiorcą"), Check("Spedytor", "&Spedytorem"),
                     Check("akwizytor", "&Akwizytorem")}
                     .Caption("Kontrahent jest ..."),
                 Field("kategoria", "Kategorie").Wide().Choose([this] {
                     QString categories = (*this)["kategoria"]->AsString();
                     if (ChooseKeyWords("KATEGORIE_KONTRAHENT", "Kategorie", categories))
                         SetValue("kategoria", categories);
                 }),
                 Lookup("TreeNode", "D&rzewo", TShlTreeDict::Paths(TShlTreeDict::Contractors))
                     .Wide()
                     .Choose(FromPlace(siKlasyKontrahentow, "TreeNode", "Klasy kontrahentów")),
                 Row{Check("grupakontrahentow", "&Grupa kontrahentów"),
                     Button("Grupa zawiera", [this] { DBPlacesKontrahent()->ShowGroupMembers(FRecord.KeyValue()); })
                         .Visible(isGroup)},
                 Lookup("grupaGUID", "Grupa &...", Lookups::Contractors("grupakontrahentow"))
                     .Wide()
                     .Visible(std::not_fn(isGroup))
                     .Choose(FromRole("grupaGUID", &TDBPlacesKontrahent::ChooseGroup, "Wybierz grupe kontrahentów")),
                 Row{Field("ostkontakt", "Os&tatni kontakt:"), Field("zalozona", "Karta &założona:")},
                 Check("status", "Nieaktywny"));
}

TFormElement TEKontrahent::ServiceButtons()
{
    const auto mayChange = [this] { return CanModify(); };
    const auto asking = [=, this](const char *caption, void (TShlEKontrah::*ask)(),
                                  const std::function<QString()> &address) {
        return Button(caption, [this, ask] { std::invoke(ask, FRecord), LookForSimilar(); })
            .Visible([address] { return !address().isEmpty(); })
            .Enabled(mayChange);
    };
    return Row{Button("Edycja adresu", [this] { EditAddress(); }).Enabled(mayChange),
               asking("Pobierz dane kontrahenta", &TShlEKontrah::FillFromRegister, std::cref(RegisterAddress)),
               asking("Pobierz dane kontrahenta i zapisz", &TShlEKontrah::FetchFullRegisterData,
                      std::cref(FullRegisterAddress)),
               asking("Weryfikacja płatnika vat", &TShlEKontrah::VerifyVatPayer, [this] {
                   const QString nip = (*this)["nip"]->AsString();
                   return nip.isEmpty() || IsPolishNip(nip) ? NipStatusAddress() : VIESAddress();
               })};
}

// Identification

TFormElement TEKontrahent::Identification()
{
    static const TLookupSql taxRates("SELECT `Value` AS wartosc, CONCAT(REPLACE(`Value`, '.', ','), '%') AS opis "
                                     "FROM slowniki_pierwotne WHERE Slownik_GUID = 'StawkaPodatkuDzialGosp' "
                                     "ORDER BY `Value` + 0",
                                     "wartosc", "opis");
    const auto account = [this](const char *field, const char *caption) {
        static const TLookupSql accounts("SELECT symbol, symbol_fmt, MAX(nazwa) AS nazwa FROM plankont "
                                         "WHERE dl_potomka = 0 AND symbol <> '*' GROUP BY symbol, symbol_fmt",
                                         "symbol", "symbol_fmt;nazwa");
        return Lookup(field, caption, accounts.Searched()).Wide().Choose(FromPlace(siPlanKont, field, "Plan kont"));
    };
    return Row{Column{Group("Numery",
                            Row{Field("nip", "&NIP...").Width(14).OnChange([this] { NipEntered(); }),
                                Field("podzialnip", "Kod podziału NIP...")
                                    .Choices({{0, "000-000-00-00"}, {1, "000-00-00-000"}, {2, "0000000000"}})},
                            Row{Field("pesel", "Numer PESEL").Width(14), Field("regon", "&REGON").Width(16)},
                            Row{Field("KRS", "dok. rej.").Width(14), Field("passwd", "Hasło:").Password().Width(16)}),
                      Group("Osoby", Field("reprezentant", "Reprezentuje").Wide(),
                            Row{Field("upowaznienie", "Upoważnienie nr:"),
                                Field("data_waznosci_upowaznienia", "Upoważnienie ważne do")},
                            Field("odp_za_zam", "Odp. za zam.:").Hint("Odpowiadający za zamówienia").Wide(),
                            Field("Odbierajacy", "&Odbierający:").Hint("Odbierający Fakturę VAT").Wide()),
                      Group("Firma",
                            Row{Field("kapital_zakladowy", "Kapitał zakładowy").Format(MoneyFormat),
                                Field("zatrudnienie", "&Zatrudnienie").Width(8)},
                            Lookup("stawkaPodatkuDzialGosp", "Stawka podatku z dział. gosp.:", taxRates)
                                .Width(8)
                                .Button(
                                    " + ", [this] { AddTaxRate(); }, "Dodaj brakującą stawkę"))},
               Column{Group("Dokumenty",
                            Row{Check("doc_regon", "dokument REGON"), Check("doc_nip", "dokument NIP"),
                                Check("doc_krs", "dokument KRS"), Check("FDA", "FDA")},
                            Field("doc_datawaznosci", "Dokumenty ważne do:"),
                            Field("nr_umowy", "Numer umo&wy").Width(16).Visible(std::cref(ShowsContractNumber)),
                            Row{Field("data_waznosci_umowy", "Data umowy od").Visible(std::cref(ShowsContractNumber)),
                                Field("data_waznosci_umowy_do", "do ").Visible(std::cref(ShowsContractNumber))}),
                      Group("Ustalenia", Lookup("DomyslnyBank", "Domyślny bank:", Lookups::Banks),
                            Field("seryjnyzm", "Wydruk seryjny ZM:").Choices({{0, "Nie"}, {1, "Tak"}}),
                            Field("uzgodnienia_dodatkowe", "Uzgodnienia dodatkowe:").Lines(3)),
                      Group(" Dotyczące identyfikacji w planie kont ", account("kontofk", "Konto FK (&odbiorca)"),
                            account("kontofk2", "Konto FK (&dostawca)"))
                          .Visible([] { return TPlaces::CanOpen(siPlanKont); })}};
}

// Settlements

TFormElement TEKontrahent::Prices()
{
    static const TLookupSql discountClasses(
        "SELECT idn, nazwa FROM (SELECT 0 AS idn, '(warunki własne)' AS nazwa, 0 AS SortOrder UNION ALL "
        "SELECT idn, nazwa, SortOrder FROM klasyrabatowe WHERE typ <> 'T') c ORDER BY idn <> 0, SortOrder, nazwa",
        "idn", "nazwa");
    return Column{
        Group("Ceny i płatności",
              Lookup("klasacenowa", "Klasa &cenowa", Lookups::PriceClasses)
                  .Choose(FromPlace(siKlasyCen, "klasacenowa", "Wybierz klasę")),
              Row{Field("rabat", "Ra&bat").Width(8).Format("0.00"),
                  Lookup("klasarabatowa", "Klasa raba&towa", discountClasses)},
              Text([this] {
                  return (*this)["klasarabatowa"]->AsInteger() == 0
                             ? QString()
                             : "Towary z klasą rabatową mają rabat i cennik z tabeli rabatów, a nie stąd.";
              }),
              Lookup("sposplat", "&Sposób płatności", Lookups::PaymentMethods)
                  .Enabled(Allowed(TermsRight))
                  .Choose(FromPlace(siPlatnosc, "sposplat", "Wybierz płatność")),
              TypedBefore("tryb_fakturowania", "Tryb fakturowania:"),
              TypedBefore("uwagi_dot_platnosci", "Uwagi dot. płatności:"),
              TypedBefore("sposob_dost_FV", "Sposób dostarczenia faktury:"),
              Row{Field("limit_zwrotu", "Limit zwrotu (%):").Width(8).Format("0.00"),
                  Field("kor_interval", "Okres rozlicz. korekt:").Width(8)},
              Row{Field("analityka", "Analityka:").Width(12).Visible(std::cref(ShowsAnalytics)),
                  Field("Analityka_powiazanych", "Analityka pow.:").Width(12).Visible(std::cref(ShowsAnalytics))},
              Row{Check("powiazany", "Powiazany w JPK"), Check("MK", "Metoda płatności kasowej (JPK)")}),
        Group("Obroty",
              Row{Shown("obrot_90", "Obrót 90").Format(MoneyFormat),
                  Shown("Marza_90", "Marża 90").Width(10).Visible(SeesProfitOfTurnover)},
              Row{Shown("obrot_365", "Obrót 365").Format(MoneyFormat),
                  Shown("Marza_365", "Marża 365").Width(10).Visible(SeesProfitOfTurnover)})
            .Visible([this] { return !(*this)["obrot_365"]->AsDecimal().IsZero(); })};
}

TFormElement TEKontrahent::Limits()
{
    TFormElement delay = Field("limitopoznienia", "Maks.dni opóźnienia:").Check([](const QVariant &days) {
        if (days.toInt() > 3650) // an amount of the fields around it
            throw EError("Opóźnienie może wynosić najwyżej 3650 dni, czyli dziesięć lat.");
    });
    return Group(" Parametry rozliczeń i limity ",
                 Row{Field("kredyt", "Kredyt własny").Format(MoneyFormat).Enabled(Allowed(TermsRight)),
                     Check("no_limit", "Nie podlega kontroli limitów").Enabled(Allowed(TermsRight))},
                 Row{delay.Enabled(Allowed("Edycja_Warunkow_Handl_kontrah_dni_opoz")),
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
                 Check("SplitPayment", "Podzielona płatność (Split Payment)").Visible(std::cref(OffersSplitPayment)),
                 Check("faktura_na_platnika", "Faktura na płatnika"));
}

// Remarks and papers

TFormElement TEKontrahent::Remarks()
{
    static const TLookupSql districts("SELECT GUID, Nazwa FROM erp_area_nodes WHERE `Type` = 'REW' ORDER BY Nazwa",
                                      "GUID", "Nazwa", "deleted = 0");
    static const TLookupSql sources("SELECT DisplayValue FROM slowniki_pierwotne "
                                    "WHERE Slownik_GUID = 'K_ZrodloPozyskania' ORDER BY lp, DisplayValue",
                                    "DisplayValue", "DisplayValue");
    return Column{Group("Uwagi inne:", Field("UwagiNaFV", "Uwagi na Fakturach i rachunkach").Lines(2),
                        Field("uwagi", "Uwagi").Lines(2),
                        Field("opis_dzialalnosci", "Uwagi dotyczące działalności").Lines(2),
                        Field("extraA", "Pole dodatkowe:").Wide(),
                        Lookup("zrodlo_pozyskania", "Źródło pozyskania:", sources)
                            .AnyText()
                            .Wide()
                            .Choose(FromPlace(siZrodlaPozyskania, "zrodlo_pozyskania", "Wybierz", "DisplayValue")),
                        Row{Field("data_inwent", "Data inwentaryzacji:"),
                            Field("msc_plan_sprzed", "Mies. plan sprzedaży:")
                                .Format(MoneyFormat)
                                .Visible(Allowed("Edycja_Mies_Plan_Sprzed_kontrahenta"))},
                        Field("opis_niezgodn", "Opis niezgodności:").Lines(2)),
                  Group(" Parametry dla dostawców ",
                        Row{Field("dlmagazynu", "Długość mag.:").Width(5),
                            Field("czasrealizacji", "Czas realizacji").Width(5).Format(QuantityFormat),
                            Field("min_ord_quant", "Min. il. towaru dla zam.")
                                .Width(7)
                                .Format(QuantityFormat)
                                .Hint("Minimalna Ilość Towaru dla zamówienia")},
                        Row{Field("TypSymbolow", "Przypisanie symboli").Choices(KindsOfSymbols),
                            Lookup("areaGUID", "Rewir", districts).Width(16)})};
}

TFormElement TEKontrahent::FinancialDocuments()
{
    const char *const copies = "0: domyślna, -1: nie drukuj";
    return Column{
        Group("Dokumenty finansowe ",
              Row{Field("ilosc_kopii", "Liczba kopii dok.finans.").Width(10).Hint(copies),
                  Field("ilosc_kopiiWZ", "Liczba kopii WZ:").Width(4).Hint(copies)},
              Field("rodzaj2", "Wyst.dok.finansowy:").Choices(DocumentsIssued).Width(34),
              Field("WydrukWZpostac", "Postać wydruku WZ:").Choices(PrintoutsOfWZ).Width(34),
              Lookup("lang_id", "Język:", Lookups::Languages),
              Lookup("druk_KP_z_WZ_FV", "Wydruk KP:", Lookups::Dictionary("kontrah_info_druk_KP_z_WZ_FV")),
              Lookup("wysylacSMS", "Wyślij SMS:", Lookups::Dictionary("POWIADOMIENIA_RODZAJE")),
              Lookup("idn_tab_kurs", "Tabela kursu:", Lookups::RateTables).Visible(std::cref(HasSeveralRateTables)),
              Row{Check("Druk_zaleglosci_na_FV", "Drukuj zaległości na FV"),
                  Check("Druk_przekazu_na_FV", "Drukuj przekaz na FV")},
              Row{Check("rabat_na_FV", "Drukuj rabaty na FV"), Check("rabat_na_Zm", "Drukuj rabaty na zam.")},
              Row{Check("wysylacFVviaMail", "Wysyłaj Fv via e-mail"), Check("wysylacFVviaEDI", "Wysyłaj Fv via EDI")},
              Check("FVnaAdresSpedycyjny", "Wysyłaj Fv na adres spedycyjny")),
        Group("Dostęp", Lookup("ugrpGUID", "Grupa upr.", Lookups::AccessGroups).Required(),
              Lookup("odpowiada", "Odpowiada:", Lookups::Users).Visible(Allowed("Edycja_odpowiada_kontrahenta")))};
}

// Delivery and service

TFormElement TEKontrahent::Delivery()
{
    const auto forLetters = [this] {
        return Asked("W_ulica", {"CALL geo_int_adr_link_NED_SELECT('SELECT.Kontrah.ADR.K', ?, '', '', '', '', '', '')",
                                 FRecord.KeyValueAsString()});
    };
    return Row{
        Group("Adres dostawy", Field("W_ulica", "&Ulica, nr lokalu...").Wide(),
              Row{Field("W_ZipCode", "&Kod pocztowy").Width(7), Town("W_NazwaMiasta", "Miasto")},
              Field("W_TelKontaktowy", "&Telefon kontakt.:").Width(20), Field("Odbierajacy", "&Odbierający.:").Wide(),
              Row{Field("GLN", "Numer GLN:").Width(14), Field("EDI_Seller_CodeByBuyer", "Kod dostawcy :").Width(14)},
              Text([forLetters] { return "Adres korespondencyjny: " + forLetters(); }).Visible([forLetters] {
                  return !forLetters().isEmpty();
              })),
        Group("Dostawa",
              Lookup("Spedycja", "&Spedycja...", Lookups::Forwardings).Wide().Choose(FromPlace(siSpedycje, "Spedycja")),
              Lookup("AkwizytorGUID", "&Akwizytorzy...", Lookups::Contractors("akwizytor"))
                  .Wide()
                  .Choose(FromRole("AkwizytorGUID", &TDBPlacesKontrahent::ChooseAkwizytor, "Wybierz akwizytora")),
              Lookup("magazyn_akwizytora", "Ma&gazyn akwizyt.:", Lookups::Warehouses).Wide(),
              Lookup("Sklep", "Ma&gazyn sklepu.:", Lookups::Warehouses).Wide(),
              Row{Field("numer_na_trasie", "&Numer na trasie").Width(5),
                  Field("km", "Od&ległość").Width(7).Format(QuantityFormat),
                  Field("czas_dostawy", "&Czas dostawy:").Width(4)})};
}

TFormElement TEKontrahent::ServiceTerms()
{
    const auto number = [this](const char *field) { return (*this)[field]->AsDecimal(); };
    const auto computed = [](const char *caption, const std::function<QVariant()> &value) {
        TFormElement shown = Shown({}, caption).Width(12);
        shown.P.Get = value;
        return shown;
    };
    const auto hours = [](const char *field, const char *caption) { return Field(field, caption).Format(MoneyFormat); };
    return Column{Row{Group("Ryczałt", Field("kwota_ryczaltu", "Kwota ryczałtu").Format(MoneyFormat),
                            Field("okr_rozlicz", "Okres rozliczeniowy (msc):").As(ekSpin).Range(0, 120),
                            computed("Kwota ryczałtu / okres rozlicz.:",
                                     [=] {
                                         const TDecimal months = number("okr_rozlicz");
                                         return QVariant::fromValue(
                                             months.IsZero() ? months : number("kwota_ryczaltu").DividedBy(months, 2));
                                     })
                                .Format(MoneyFormat),
                            Field("data_zmian_rycz", "Data zmiany ryczałtu"),
                            Check("wys_rap_godzin", "Aktywacja wysyłki raportu godzin")),
                      Group("Godziny", hours("godz_nadzor_zdalny", "Nadzór zdalny:"), hours("godz_serwis", "Serwis:"),
                            hours("godz_modyfikacje", "Modyfikacje:"),
                            computed("Suma",
                                     [=] {
                                         return QVariant::fromValue(number("godz_nadzor_zdalny") +
                                                                    number("godz_serwis") + number("godz_modyfikacje"));
                                     })
                                .Format(MoneyFormat)),
                      Group("Wizyty", Field("km", "Od&ległość (w km)").Format(QuantityFormat),
                            Field("ostkontakt", "Os&tatni kontakt:"), Field("dlmagazynu", "Długość magaz."),
                            computed("Następny kontakt:",
                                     [this] {
                                         const QDate last = (*this)["ostkontakt"]->Value().toDate();
                                         return QVariant(
                                             last.addDays((*this)["dlmagazynu"]->AsInteger()).toString(Qt::ISODate));
                                     }))},
                  Group("  Komentarze ", Field("serwis_koment").Lines(5))};
}
