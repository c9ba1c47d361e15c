#include "FR_ZlecKontrakt.h"

#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/data/TFieldRef.h"
#include "platform/forms/FormOver.h"
#include "shell/places/SysIds.h"

static TFormElement PlaceLookup(TShellEZlecPersist &record, const QString &field, const QString &caption,
                                const TLookupList &list, int place)
{
    TFormElement lookup = Lookup(field, caption, list).Width(30);
    if (TPlaces::CanOpen(place))
        lookup.Choose([&record, field, place] { TPlaces::Place(place)->ChoiceForField(record[field]); });
    return lookup;
}

static TFormElement CostOrderNumber(const QString &caption)
{
    return Field("nr_zlecenia", caption).Width(24).MaxLength(30).Hint("Pusty numer zostanie nadany przy zapisie.");
}

static TFormElement CostOrderContractor(TShellEZlecPersist &record)
{
    return PlaceLookup(record, "kontrguid", "Kontrahent:", Lookups::Contractors(), siKontrahent);
}

TFRKontrakty::TFRKontrakty(TShellEKontrakty &contract)
    : TFormElement(Over(contract.DS(), Column{CostOrderNumber("Nr kontraktu:"),
                                              Field("uwagi", "Opis:").As(ekText).Width(56).Wide().Required(),
                                              CostOrderContractor(contract)}))
{
}

TFRZlecenie::TFRZlecenie(TShellEZlec &order)
    : TFormElement(Over(
          order.DS(),
          Column{CostOrderNumber("Nr zlecenia:"), Field("opis", "Opis zlecenia:").MaxLength(255).Wide().Required(),
                 Row{CostOrderContractor(order),
                     PlaceLookup(order, "KontraktGUID", "Kontrakt:", Lookups::Contracts(), siKontrakty)
                         .Width(18)
                         .Enabled([&order] { return !order.IsSubOrder(); }),
                     Field("case_GUID", "Prace ogólne")
                         .As(ekCheck)
                         .Marks(GeneralWorkCase, "")
                         .Hint("Konto godzin, które nie należą do zlecenia klienta: konserwacji, sprzątania, postojów.")
                         .Enabled([&order] { return !order.IsSubOrder(); })},
                 Row{Field("data_zamkniecia", "Data zamknięcia:").As(ekDate),
                     Field("nieaktywne", "Nieaktywne").As(ekCheck)}}))
{
}

static TFormElement Cost(const QString &field, const QString &caption)
{
    return Field(field, caption).Format(MoneyFormat).Width(12);
}

static TFormElement Share(const QString &field, const QString &caption)
{
    return Field(field, caption).Format(PercentFormat).Width(8);
}

static TFormElement PlannedCosts(TShellEZlec &order)
{
    const auto isByCost = [&order] { return order.HasRecords() && order["p_wycena_wg_kosztow"]->AsInteger() != 0; };
    const auto isByHours = [=] { return !isByCost(); };
    const auto surcharge = [=](const QString &field, const QString &name) {
        return Row{Share(field + "_proc", name + ":"), Cost(field, "kwota:").ReadOnly().Visible(isByHours),
                   Cost(field + "_wg_kosztow", "kwota:").ReadOnly().Visible(isByCost)};
    };
    return Over(
        order.DS(),
        Row{Column{Group{"Materiały", Cost("p_materialy", "Materiały:"),
                         Row{Share("p_koszty_zakupu_proc", "Koszty zakupu:"),
                             Cost("p_koszty_zakupu", "kwota:").ReadOnly()}},
                   Group{"Robocizna", Field("p_wycena_wg_kosztow", "Wycena wg kosztów").As(ekCheck),
                         Field("p_robocizna", "Roboczogodziny:").Format(QuantityFormat).Width(12),
                         Cost("p_koszt_robocizny", "Koszt robocizny:"), surcharge("p_ZUS", "ZUS"),
                         surcharge("p_ZFSS", "ZFŚS")}},
            Group{"Usługi i inne koszty", Cost("p_obrobka_obca", "Obróbka obca:"),
                  Cost("p_obrobka_mech", "Obróbka mechaniczna:"), Cost("p_uslugi_spaw", "Usługi spawalnicze:"),
                  Cost("p_kooperacja", "Kooperacja:"), Cost("p_uslugi_obce", "Usługi obce:"),
                  Cost("p_uslugi_trans", "Usługi transportowe:"), Cost("p_podroze_sluzb", "Podróże służbowe:"),
                  Cost("p_odbiory", "Odbiory:"), Cost("p_ubezpieczenia", "Ubezpieczenia:"), Cost("p_clo", "Cło:")},
            Group{"Sprzedaż", Field("ilosc_sztuk", "Ilość sztuk:").Width(8),
                  Cost("p_cena_sprzedazy", "Cena sprzedaży:"), Share("wsk_marzy_wyk", "Wskaźnik marży, wykonanie:"),
                  Share("wsk_marzy_odch", "Wskaźnik marży, odchylenie:")}});
}

static TFormElement Posting(TShellEZlec &order)
{
    const auto account = [&order](const QString &field, const QString &caption) {
        TFormElement number = Field(field, caption).Width(20);
        if (TPlaces::CanOpen(siPlanKont))
            number.Choose([&order, field] {
                TPlaces::Place(siPlanKont)->ChoiceForField(order[field], "Wybierz konto", "symbol");
            });
        return Row{number, Field(field + "_wn", "strona:").Choices({{1, "Wn"}, {0, "Ma"}})};
    };
    const auto flag = [](const QString &field, const QString &caption) { return Field(field, caption).As(ekCheck); };
    return Over(
        order.DS(),
        Row{Column{Group{"Konta", account("konto_zlecenia", "Nr konta:"),
                         account("konto_przeciw", "Nr konta przeciw.:"), account("konto_zus_zlecenia", "Nr konta ZUS:"),
                         account("konto_zus_przeciw", "Nr konta ZUS - przec.:"),
                         Field("analityka", "Analityka:").Width(20)},
                   Group{"Wzory dekretacji", Field("wzordekrRW", "RW:").Width(20), Field("wzordekrPW", "PW:").Width(20),
                         Field("wzordekrZW", "ZW:").Width(20)}},
            Group{"Dodatkowo", Cost("stawka_godz", "Stawka godz.:").Visible(SeesCosts),
                  Field("data_rozpocz", "Data rozpoczęcia:"), Field("data_sprzedazy", "Data sprzedaży:"),
                  Lookup("kraj", "Kraj:", Lookups::Countries), flag("RyczaltSamochodowy", "Ryczałt samochodowy"),
                  flag("projektUE", "Projekt UE"), flag("ByloUbruttowienie", "Było ubruttowienie"),
                  flag("BilansowacZlecKoszt", "Bilansować zlecenie kosztowe"),
                  flag("ZlecenieZamkniete", "Zlecenie zamknięte"), Field("info1", "Info 1:").Width(30),
                  Field("info2", "Info 2:").Width(30), Field("info3", "Info 3:").Width(30)}});
}

TFRKalkulacja::TFRKalkulacja(TShellEZlec &order) : TFormElement(PlannedCosts(order)) {}

TFRKsiegowanie::TFRKsiegowanie(TShellEZlec &order) : TFormElement(Posting(order)) {}
