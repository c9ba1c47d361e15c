#include "TSampleCard.h"

TFormElement TSampleCard::Document()
{
    const auto is = [this](const char *field) { return [this, field] { return Flag(field); }; };
    const TLookupList contractors = List("SELECT GUID, Symbol, nazwa FROM kontrah", "GUID", "Symbol;nazwa");
    const TLookupList currencies = List("SELECT IDN, Symbol, NazwaWaluty FROM waluty", "IDN", "Symbol;NazwaWaluty");
    const auto number = [this](const char *field, const char *caption) {
        return Field(field, caption).Width(20).Choose(Elsewhere(), "Nadaj kolejny numer");
    };
    const auto money = [](const char *field, const char *caption) {
        return Field(field, caption).Format("###,##0.00").Width(12);
    };
    const auto isPurchase = [this] { return !QList{0, 2}.contains(Value("OpTyp").toInt()); };
    const auto inCurrency = [this] { return Value("Waluta").toInt() > 0; };

    const Page general(
        " &1 Dane ogólne  ",
        Row{Column{
                Group("Numery", number("nrwewn", "Nr wewnętrzny:"), number("nrdokfin", "Nr dok. finansowego:"),
                      Lookup("RodzajDowodu", "&Rodzaj dowodu:", Dictionary("RODZAJ_DOWODU"))),
                Group("Daty", Row{Field("datawystaw", "Data wystawienia:"), Field("datasprzed", "Data sprzedaży:")},
                      Row{Field("datawplywu", "Data wpływu:").Visible(isPurchase),
                          Field("data_vat", "Data rozliczeń VAT:").Visible(is("IsPodlegaVat"))}),
            },
            Column{
                Group(
                    "Płatność",
                    Lookup("sposobplatn", "Sposób płatności:", List("SELECT idn, nazwa FROM platnosc", "idn", "nazwa"))
                        .Choose(Elsewhere(), "Wybierz płatność"),
                    Row{Field("dataplatnosci", "Termin płatności:"),
                        Field("split_payment", "Split Payment").As(ekCheck)}),
                Group("Waluta",
                      Row{Lookup("Waluta", "Waluta:", currencies).Width(8).Choose(Elsewhere(), "Zmień walutę"),
                          Field("kurs", "Kurs:").Width(8).Enabled(inCurrency),
                          Button("&Pobierz kurs", Elsewhere()).Enabled(inCurrency)},
                      Row{Field("datawaluty", "Data kursu:").Enabled(inCurrency),
                          Field("kurs_rozliczen", "Kurs rozliczeń:").Width(8).Enabled(inCurrency)}),
            },
            Group("Wartość", money("netto", "Netto:").ReadOnly(),
                  money("vat", "VAT:").ReadOnly().Visible(is("IsPodlegaVat")), money("brutto", "Brutto:").ReadOnly(),
                  money("zaplacono", "Zapłacono:"), money("koszt_nabycia", "Koszt nabycia:").Visible(isPurchase),
                  money("wartclo", "Wartość celna:").Visible(isPurchase))},
        Field("opis", "Opis:")
            .Remembers(
                [] {
                    return QStringList{"Sprzedaż hurtowa", "Usługa spawania"};
                },
                {})
            .Wide(),
        Group("Pozycje", Rows("SELECT LP, towrsymb, towrnazwa, ilosc, cenanet FROM oppo_e"),
              Row{Button("&Pokaż pozycje", Elsewhere()), Button("Selekcja pozycji zamówień", Elsewhere())})
            .Visible(is("IsPozycjeVisible")),
        Group("Tabela VAT", Rows("SELECT * FROM opng_vat_e"),
              Row{Button("Przelicz tabelkę VAT", Elsewhere()), Button("Edytuj tabelke VAT", Elsewhere())})
            .Visible(is("IsPodlegaVat")));

    const Page client(
        " &2 Klient ",
        Row{Group("Kontrahent",
                  Lookup("KontrGUID", "Kontrahent:", contractors).Wide().Choose(Elsewhere(), "Wybierz kontrahenta"),
                  Field("kontrnazwa", "Nazwa:").Wide().ReadOnly(), Field("kontradres", "Adres:").Wide().ReadOnly(),
                  Row{Field("kontrnip", "NIP:").Width(14), Field("validvat_date", "Sprawdzono w wykazie VAT:"),
                      Button("Sprawdź", Elsewhere())},
                  Field("odbierajacy", "&Odbierający:").Wide()),
            Group("Płatnik i akwizytor",
                  Lookup("platnikGUID", "Płatnik:", contractors).Wide().Choose(Elsewhere(), "Wybierz płatnika"),
                  Lookup("AkwizytorGUID", "Akwizytor:", contractors).Wide().Choose(Elsewhere(), "Wybierz akwizytora"),
                  Field("faktura_na_platnika", "Faktura na płatnika").As(ekCheck),
                  Button("Sprawdź limity", Elsewhere()))});

    const Page delivery(
        "&5 Warunki dostawy", Field("warunki_dostawy_2", "Warunki dostawy 2:").Lines(6),
        Row{Button("Uwagi zgodne z językiem", Elsewhere()), Button("Edytuj wyjazd", Elsewhere())},
        Row{Field("nr_list_przewozowy", "Nr listu przewozowego:").Width(20), Field("waga_brutto", "Waga brutto:")});

    const Page tax("&6 JPK",
                   Row{Field("jpkgtu", "Kody GTU:").Width(24).Choose(Elsewhere(), "Kody GTU"),
                       Field("jpkflags", "Kody transakcji:").Width(24).Choose(Elsewhere(), "Kody transakcji")},
                   Row{money("vat_bez_odliczenia_paliwo", "VAT bez odliczenia, paliwo:"),
                       Button("Wylicz 50 % vat", Elsewhere()), Button("Nalicz strukturę", Elsewhere())},
                   Row{money("vat_bez_odliczenia_pojazd", "VAT bez odliczenia, pojazdy:"),
                       Button("Wylicz 50 % vat", Elsewhere()), Button("Nalicz strukturę", Elsewhere())},
                   Button("Dodatkowe dane do JPK", Elsewhere()));

    return Column{
        Shown("LabelInfo1"),
        Text([this] {
            const QString errors = Value("c_valid_err").toString(), warnings = Value("c_valid_msg").toString();
            return (errors.isEmpty() ? QString() : "Błędy: \r" + errors + "\r") +
                   (warnings.isEmpty() ? QString() : "Ostrzeżenia: \r" + warnings);
        }).Visible([this] {
            return !Value("c_valid_err").toString().isEmpty() || !Value("c_valid_msg").toString().isEmpty();
        }),
        Pages{general, Page(client).Visible(is("MA_Kontrahenta")), delivery, tax},
    };
}
