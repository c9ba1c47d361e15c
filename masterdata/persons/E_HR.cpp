#include "E_HR.h"

#include "C_EHR.h"
#include "framework/data/Columns.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "shell/places/SysIds.h"

TEHR::TEHR(TShellEHR &record) : TEData("EHR"), FRecord(record)
{
    SetSysId(siHR);
    SetDisplayField("NazwiskoImie");
}

void TEHR::Describe(TEditorPages &pages)
{
    const auto maySeeHidden = [] { return User->HasRight("Możliwość oglądania \"niewidocznych\" osób w HR"); };
    const auto maySeeAddresses = [] { return User->HasRight("HR_SECURE_DATA_ACCESS"); };
    const auto address = [](const QString &caption, const QString &prefix) {
        return Group(caption,
                     Row{Field(prefix + "Ulica", "Ulica:").Wide(), Field(prefix + "NrDomu", "Nr domu:").Width(6),
                         Field(prefix + "nrMieszkania", "Nr lokalu:").Width(6)},
                     Row{Field(prefix + "KodPocztowy", "Kod pocztowy:").Width(7),
                         Lookup(prefix + "Miejscowosc", "Miasto:", Lookups::Towns).AnyText().Wide()},
                     Lookup(prefix + "Kraj", "Kraj:", Lookups::Countries));
    };

    pages.Page(
        "  &1 Dane ogólne  ",
        Row{Group(" Osoba ... ", Field("Nazwisko", "Nazwisko:").Wide().Required().Capitalize(),
                  Field("Imie1", "Imię:").Wide().Required().Capitalize(),
                  Field("Imie2", "Drugie Imię:").Wide().Capitalize(),
                  Field("plec", "Płeć:").Choices({{0, "&Kobieta"}, {1, "&Mężczyzna"}}).As(ekRadio)),
            Group("Służbowe...",
                  Field("idnuser", "NIK:").Enabled([this] { return (*this)["user_type"]->AsInteger() == 0; }),
                  Lookup("stanowisko", "Stanowisko:", Lookups::ValuesUsed("stanowiska", "stanowisko")).AnyText().Wide(),
                  Lookup("dzial", "Nazwa rob. działu", Lookups::Departments).Choose(FromPlace(siDzialy, "dzial")),
                  Field("nazwa_dzialu", "Nazwa ofic. działu:").Wide())},
        Group("Kontakty", Grid(FRecord.Kontakty.DS()).Lines(6)).Visible(maySeeAddresses));

    pages.Page(
        " Dodatkowe ",
        Row{Group("Karta", Field("nieaktywny", "Karta nieaktywna").As(ekCheck),
                  Field("pracownik", "Nasz pracownik").As(ekCheck),
                  Field("niewidoczna_w_HR", "Osoba niewidoczna w książce adresowej").As(ekCheck).Visible(maySeeHidden)),
            Group("Dodatkowe parametry", Field("korespondencja", "Korespondencja").As(ekCheck),
                  Field("priorytet", "Priorytet:").Width(6).Enabled([this] {
                      return (*this)["korespondencja"]->AsBoolean();
                  }),
                  Field("reprezentant", "Reprezentant firmy").As(ekCheck),
                  Field("stawka_h", "Stawka:").Format(MoneyFormat))},
        Lookup("kontrGUID", "Kontrahent...", Lookups::Contractors())
            .Wide()
            .Choose(FromPlace(siKontrahent, "kontrGUID", "Przypisz kontrahenta...")),
        Field("uwagi_poufne", "Zakres zadań:").Lines(4));

    pages
        .Page(" Dane adresowe ", address(" Adres zamieszkania ", "AZAM_"), address("Adres zameldowania", "AMEL_"),
              address(" Adres do korespondencji ", "AKOR_"))
        .Visible(maySeeAddresses);
}
