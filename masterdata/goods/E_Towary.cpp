#include "E_Towary.h"

#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "framework/props/Texts.h"
#include "masterdata/codelists/E_KeyWords.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "shell/places/SysIds.h"

static const TSetting<bool> ShowsNameSegments("OPNGINFOPATH", "WidoczneSegmentyNazw", false);

TETowary::TETowary() : TEData("ETowary")
{
    SetSysId(siTowary);
    SetDisplayField("Nazwa");
}

void TETowary::Describe(TEditorPages &pages)
{
    DescribeGeneral(pages);
    DescribeFinance(pages);
    DescribeStatus(pages);
    pages.Page(" &4 Informacje dodatkowe", Field("info", "Info:").Lines(3), Field("info2", "Info 2:").Wide(),
               Field("info3", "Info 3:").Wide(), Field("info4", "Info 4:").Wide(),
               Field("NazwaNaEtykiecieSprzed", "Nazwa etykieta sklep:").Wide(),
               Field("OpisNaEtykiecieSprzed", "Opis etykieta sklep:").Wide());
    pages.Page("Dodatkowe", Field("Photo", "Zdjęcie:").As(ekPicture).Width(60).Lines(20));
}

void TETowary::DescribeGeneral(TEditorPages &pages)
{
    const auto isGoods = [this] { return (*this)["usluga"]->AsInteger() == 0; };
    // Documents and prices know goods by their symbol: few may change it later.
    const auto mayRename = [this] {
        return (*this)["idn"]->AsInteger() <= 0 || User->LevelEquals("Karta_towarow_wysoki_poziom_poprawiania", rlView);
    };
    const auto segment = [](int number) {
        const QString name = QString("nazwa_segment%1").arg(number);
        return Lookup(name, {}, Lookups::ValuesUsed("TowrNg", name)).AnyText().Width(14);
    };

    pages.Page(
        " &1 Dane ogólne  ",
        Row{Field("Symbol", "&Symbol").Width(20).Required().Enabled(mayRename),
            Field("Nazwa", "&Nazwa").Wide().Required().Enabled(mayRename)},
        Row{segment(1), segment(2), segment(3), segment(4), segment(5), Field("nazwa_segment6").Width(14),
            Button("&Ustaw nazwę", [this] { ComposeName(); })}
            .Caption("Se&gmenty nazwy")
            .Visible([] { return ShowsNameSegments(); }),
        Row{Column{
                Group("Dostawca i producent",
                      Lookup("DostawcaGUID", "&Dostawca", Lookups::Contractors("dostawca"))
                          .Wide()
                          .Choose(FromPlace(siKontrahent, "DostawcaGUID", "Wybierz dostawcę")),
                      Field("symboludost", "S&ymbol u dostawcy"),
                      Lookup("producent", "&Producent", Lookups::ValuesUsed("TowrNg", "producent")).AnyText(),
                      Field("SymbolProducenta", "Sy&mbol u producenta"),
                      Field("NazwaUProducenta", "Nazwa &u produc.").Wide(), Field("URL", "UR&L").Link().Wide()),
                Group("Kody kreskowe",
                      Field("kod_kreskowy", "Kod kreskow&y")
                          .Width(20)
                          .Button(
                              "...", [this] { NumberBarcode(); }, "Nadaj kod zgodny z idn"),
                      Field("kod_kreskowy1", "Kod kresk. dost.").Width(20),
                      Field("kod_kreskowy2", "Kod kresk. zbiorczy").Width(20)),
            },
            Column{
                Group("Klasyfikacja", Field("treenode", "D&rzewo").Wide().Choose([this] { ChooseClass(); }),
                      Field("kategoria", "Kategor&ie")
                          .Wide()
                          .Choose([this] {
                              ChooseCategories([](QString &categories) {
                                  return ChooseKeyWords("KATEGORIE_TOWARY", "Kategorie", categories);
                              });
                          })
                          .Button("Marki towaru",
                                  [this] {
                                      ChooseCategories([](QString &brands) { return DSlowniki->ChooseBrands(brands); });
                                  }),
                      Row{Field("sww", "S&WW").Width(12), Field("pkwiu", "P&KWiU").Width(12),
                          Field("pcn", "P&CN").Width(12)},
                      Lookup("idnuser", "&Odpowiada", Lookups::Users),
                      Field("nrkatalogowylist", "&Zamienniki").As(ekText).Wide()),
                Group("Kasa fiskalna", Field("kasafiskalnanazwa", "Nazwa skrócona"),
                      Row{Field("kasafiskalnagrupa", "Grupa w k. fis.").Hint("Grupa towarowa w kasie fiskalnej"),
                          Field("kod_fiskalny", "Kod fiskalny").Width(12)}),
                Group("Karta", Row{Field("data_zalozenia", "Utworzono:"), Field("dni_waznosci", "Dni ważnosci: ")},
                      Lookup("KaucjaGUID", "Kauc&ja", Lookups::Deposits).Visible(isGoods),
                      Field("CzyGrupa", "&Towar jest grupą produktów  (grupowanie na dokumentach)").As(ekCheck)),
            }});
}

void TETowary::DescribeFinance(TEditorPages &pages)
{
    pages.Page(" &2 Finansowe + Cennik",
               Row{Column{
                       Group("Jednostki",
                             Lookup("jednostka", "&Jednostka...", Lookups::Units)
                                 .Choose(FromPlace(siJednostki, "jednostka", "Wybierz jednostkę")),
                             Lookup("jednostka_pom", "Jedn.pomoc.:", Lookups::Units),
                             Row{Field("przelicznik_l").Width(8), Text("="), Field("przelicznik_m").Width(8)}.Caption(
                                 "Przelicznik:"),
                             Field("waga", "W&aga (kg):"), Field("objetosc", "Objętość:"),
                             Field("min_ord_quant", "Minimalna ilość (MOQ, 0 oznacza brak danych):")),
                       Group("Zamawianie", Field("min_stan_alert", "Stan minimalny towaru (dla notatnika zamówień): "),
                             Field("default_na_zam", "Ilość standardowo zamawiana:")),
                   },
                   Column{
                       Group("Ceny", Lookup("vat", "Stawka VAT:", Lookups::VatRates),
                             Lookup("klasarabatowa", "Klasa rabatowa:", Lookups::DiscountClasses),
                             Field("cenaewid", "Cena ewidencyjna:").Format(MoneyFormat),
                             Field("cenazkpnet", "Ostatnia cena nabycia w PLN:").Format(MoneyFormat),
                             Field("cena_minimalna", "Cena minimalna sprzedaży w PLN:").Format(MoneyFormat),
                             Field("sr_cena_zakupu", "Śr. cena nabyta za n-msc. w PLN:").Format(MoneyFormat)),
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
                   }});
}

void TETowary::DescribeStatus(TEditorPages &pages)
{
    pages.Page(
        " &3 Status towaru",
        Row{Column{
                Group("Status", Shown("idn", "Nr karty:"),
                      Lookup("promocja_status", "&Status:", Lookups::GoodsStatuses),
                      Lookup("usluga", "&Typ karty:", Lookups::Dictionary("TYP_KART_TOW")),
                      Row{Lookup("status_www", "WWW&:", Lookups::Dictionary("STATUS_WWW")).Width(14),
                          Field("wwwsortorder", "So&rtowanie:").Width(10)},
                      Lookup("ugrpGUID", "Grupa upr.", Lookups::AccessGroups)),
                Group("Magazyn", Lookup("DefaultMag", "Magazyn:", Lookups::Warehouses),
                      Row{Field("lokalizacja1", "Lokalizacja 1:").Width(10),
                          Field("lokalizacja2", "Lokalizacja 2:").Width(10)},
                      Row{Field("lokalizacja3", "Lokalizacja 3:").Width(10),
                          Field("lokalizacja4", "Lokalizacja 4:").Width(10)},
                      Field("dataprodukcji", "&Data produkcji:"),
                      Lookup("CzasOczekiwania", "Czas oczekiwania :", Lookups::Dictionary("CZAS_OCZEK_ZAM"))),
            },
            Column{
                Group("Uwagi", Field("info_dla_zmdd", "&Uwagi dla \r\nzamawiającego:").Lines(2),
                      Field("uwagi_dla_sprzedajacego", "Uwa&gi dla \r\nsprzedającego:").Lines(2),
                      Field("Opis", "Op&is:").Lines(3)),
                Group("Skład    ", Field("sklad").Lines(2), Field("NazwaNaEtykiecie", "Nazwa na etykiecie").Wide()),
                Group("Zasady", Field("nie_agg_z_planer_do_zlec", "Nie sumuj w planerze").As(ekCheck),
                      Field("opakowanie_zwrotne", "Opakowanie zwrotne").As(ekCheck),
                      Field("is_multi_instancje", "Wypożyczanie na sztuki (nie egzemplarze)").As(ekCheck),
                      Field("towar_bezzwr", "Towar bezzwrotny").As(ekCheck)),
            }});
}

/// The path, and the key of the same node.
void TETowary::ChooseClass()
{
    const auto node = TPlaces::Place(siKlasyTowarow)->ChooseRecord({"Wybierz klasę...", (*this)["treenode"]->Value()});
    if (!node)
        return;
    SetValue("treenode", node->FieldByName("Sciezka")->Value());
    SetValue("GrupaGUID", node->KeyValue());
}

void TETowary::ChooseCategories(const std::function<bool(QString &categories)> &choose)
{
    QString categories = (*this)["kategoria"]->AsString();
    if (choose(categories))
        SetValue("kategoria", categories);
}

/// From its segments, as the company names its goods. What a list adds behind "PL*" is for the eyes of clerks.
void TETowary::ComposeName()
{
    QString name = (*this)["nazwa_segment1"]->AsString();
    if (const qsizetype mark = name.indexOf("PL*"); mark > 0)
        name.truncate(mark);
    for (int number = 2; number <= 6; ++number)
        name = ConcatWithSeparator(name, (*this)[QString("nazwa_segment%1").arg(number)]->AsString(), " ");
    SetValue("Nazwa", name);
}

/// The card's own number, which the server gives with the first save.
void TETowary::NumberBarcode()
{
    if ((*this)["Kod_kreskowy"]->AsString().size() > 1)
        return DBScreenApp->ShowMessage("Kod nadaje się tylko dla pustego pola z kodem");
    if (!ApplyUpdates())
        return;
    RefreshRecord();
    SetValue("Kod_kreskowy", (*this)["idn"]->AsString());
}
