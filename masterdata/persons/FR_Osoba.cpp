#include "FR_Osoba.h"

#include "C_EHR.h"
#include "C_Osoby.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/TDataSource.h"
#include "shell/places/SysIds.h"

static const TLookupSql CountryNumbers("SELECT Idn, NAZWA FROM Kraje WHERE Idn > 0 ORDER BY Idn <> 1, NAZWA", "Idn",
                                       "NAZWA");
static const TLookupSql CountyNumbers("SELECT idn, powiat FROM powiaty ORDER BY powiat", "idn", "powiat");
static const TLookupSql CommuneNumbers("SELECT idn, Gmina FROM gminy ORDER BY Gmina", "idn", "Gmina");

/// Nothing without such a place, or the right to see it.
static std::function<void()> ChoiceFrom(int place, TDataSource *record, const QString &field,
                                        const QString &column = {})
{
    if (!TPlaces::CanOpen(place))
        return {};
    return [=] { TPlaces::Place(place)->ChoiceForField(record->DataSet()->FieldByName(field), {}, column); };
}

TFRAdres::TFRAdres(TDataSource *person, const TAdresCtrlProps &props) : Column{}
{
    const auto field = [&](const char *name, const char *caption) { return Field(props.Prefix + name, caption); };
    const auto lookup = [&](const char *name, const char *caption, const TLookupList &list, int place) {
        return Lookup(props.Prefix + name, caption, list)
            .Width(26)
            .Choose(ChoiceFrom(place, person, props.Prefix + name, list.Key));
    };
    Group box(props.Caption);
    const auto add = [&](bool shown, const TFormElement &element) {
        if (shown)
            box.Children.push_back(element);
    };
    add(props.ShowKraj, lookup("Kraj", "Kraj:", CountryNumbers, siKraje));
    add(true, Row{lookup("Miejscowosc", "Miejscowość:", Lookups::Towns, siMiasta).AnyText(),
                  field("KodPocztowy", "Kod pocztowy:").Width(8)});
    add(props.ShowWojewodztwoPowiat, Row{lookup("Wojewodztwo", "Województwo:", Lookups::Voivodeships, siWoj),
                                         lookup("Powiat", "Powiat:", CountyNumbers, siPowiaty)});
    add(props.ShowGmina, Row{lookup("GminaDzielnica", "Gmina:", CommuneNumbers, siGminy),
                             lookup("Poczta", "Poczta:", Lookups::Towns, siMiasta).AnyText()});
    add(props.ShowNumbers, Row{field("Ulica", "Ulica:").Wide(), field("NrDomu", "Nr domu:").Width(6),
                               field("nrMieszkania", "Nr lokalu:").Width(6)});
    add(!props.ShowNumbers, field("Ulica", "Ulica:").Wide());
    Children = {box};
}

static TFormElement SurnameField(const QString &name, const QString &caption)
{
    TFormElement field = Field(name, caption).Width(30);
    return TShellEHR::SurnamesInCapitals() ? field.UpperCase() : field.Capitalize();
}

TFRDaneHR::TFRDaneHR(TDataSource *person, bool interactive) : Group(" Osoba ... ")
{
    TFormElement firstName = Field("Imie1", "Imię:").Width(30).Capitalize();
    if (interactive)
        firstName.OnChange([person, former = (*person->DataSet())["Imie1"]->AsString()]() mutable {
            TDataSet &row = *person->DataSet();
            const QString name = row["Imie1"]->AsString();
            const int sex = row["plec"]->AsInteger(), told = SexByName(name, std::exchange(former, name), sex);
            if (told != sex)
                row["plec"]->SetValue(told);
        });
    Children = {SurnameField("Nazwisko", "Nazwisko:").Required(), firstName,
                Field("Imie2", "Drugie Imię:").Width(30).Capitalize(),
                Field("plec", "Płeć:").Choices({{0, "&Kobieta"}, {1, "&Mężczyzna"}}).As(ekRadio)};
}

TFRIdentyfikacja::TFRIdentyfikacja()
    : Group(" Dodatkowa identyfikacja ... ", SurnameField("NazwiskoPanienskie", "Nazwisko rodowe:"),
            Row{Field("ImieOjca", "Imię ojca:").Width(14).Capitalize(),
                Field("ImieMatki", "Imię matki:").Width(14).Capitalize()},
            Row{Field("NrPesel", "Nr Pesel:").Width(14), Field("DataUrodzenia", "Data urodzenia:")},
            Row{Field("NrNIP", "Nr NIP:").Width(14), Field("stopien_naukowy", "Tytuł nauk.:").Width(14).Capitalize()})
{
}

TFRDokumentyOsoby::TFRDokumentyOsoby()
    : Column{Row{Group("Urodzenie i obywatelstwo", Field("MiejsceUrodzenia", "Miejsce urodzenia:").Wide().Capitalize(),
                       Field("Obywatelstwo", "Obywatelstwo:").Wide(), Field("Narodowosc", "Narodowość:").Wide()),
                 Group("Dowód osobisty", Field("NrSeriaDowoduOsobistego", "Seria i numer:").Width(14).UpperCase(),
                       Field("PrzezKogoWydanyDowodOsob", "Wydany przez:").Wide(),
                       Field("DataDowoduOsob", "Data wydania:"))},
             Group("Inne dokumenty", Field("NrPaszportu", "Nr paszportu:").Width(14).UpperCase(),
                   Row{Lookup("RodzajDok2", "Rodzaj dokumentu:", Lookups::ValuesUsed("osoby", "RodzajDok2"))
                           .AnyText()
                           .Wide(),
                       Field("NrDok2", "Nr dokumentu:").Width(24)},
                   Field("NrNIP2", "Zagraniczny nr podatkowy:").Width(24)),
             Field("ProwadziDzialalnosc", "Osoba prow. dział. gosp.").As(ekCheck)}
{
}

TFRKontrGUID::TFRKontrGUID(TDataSource *record, const QString &keyField) : Group(" Identyfikacja kontrahenta ")
{
    const auto unlink = [=] {
        TDataSet &row = *record->DataSet();
        if (!row.IsEditing())
            row.Edit();
        row[keyField]->SetValue("");
    };
    Children = {Lookup(keyField, "Kontrahent...", Lookups::Contractors())
                    .Wide()
                    .Choose(ChoiceFrom(siKontrahent, record, keyField), "Przypisz kontrahenta...")
                    .Button("Usuń kontrahenta", unlink)};
}

/// Values are filled in; which rows there are, the dictionary of features says.
TFRAntropometryczne::TFRAntropometryczne(TShellAntropometryczne &measures) : Group("Rozmiary   ", Grid(measures.DS()))
{
}

TFROsobyInfo::TFROsobyInfo(TShellAntropometryczne &measures, bool showBasic) : Column{}
{
    if (showBasic)
        Children.push_back(Group("Dane podstawowe   ", Row{Shown("Imiona").Heading(), Shown("Nazwisko").Heading()},
                                 Lookup("dzial", "Działy", Lookups::Departments)));
    Children.push_back(Row{Field("info1", "Nr ewid.").Width(10), Field("info2", "Nr szafy").Width(10)});
    Children.push_back(TFRAntropometryczne(measures));
}
