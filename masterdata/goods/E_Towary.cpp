#include "E_Towary.h"

#include <QTextBrowser>

#include "C_ETowary.h"
#include "C_GoodsNames.h"
#include "C_PlacesTowary.h"
#include "C_Towary.h"
#include "FR_LangTranslations.h"
#include "FR_TowrNgPhoto.h"
#include "framework/data/Columns.h"
#include "framework/data/FieldFormats.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "framework/props/Texts.h"
#include "masterdata/C_Attachments.h"
#include "masterdata/codelists/C_KeyWords.h"
#include "masterdata/codelists/E_CatColOfRecord.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "masterdata/trees/C_TreeDict.h"
#include "platform/forms/TFormDialog.h"
#include "shell/places/SysIds.h"

static const TSetting<int> MonthsOfAveragePrice("", "ilosc_msc_sr_cena_zakupu", 0);

static const TLookupSql GoodsMarkers("SELECT symbol, nazwa FROM wyrozniki WHERE app <> 'Pl' ORDER BY symbol", "symbol",
                                     "symbol;nazwa");
static const TLookupSql GroupingGoods("SELECT GUID, symbol, Nazwa FROM TowrNg WHERE czygrupa <> 0 ORDER BY Nazwa",
                                      "GUID", "Nazwa;symbol", "_Sees_Group(ugrpGUID)");
static const TLookupSql AsortymentItems("SELECT GUID, Nazwa, Symbol FROM erp_asort_types WHERE IS_Folder = 0", "GUID",
                                        "Nazwa;Symbol");

TETowary::TETowary(TShellETowary &record) : TEData("ETowary"), FRecord(record)
{
    SetSysId(siTowary);
    SetDisplayField("Nazwa");
    OfferApplyAndInsert();
    AddGoodsCommands();
    AcceptDrops([this](const TDropped &dropped) {
        if (CanSeeAttachments() && !dropped.Files.isEmpty() && SaveFirst())
            AttachFiles("TowrNg", FRecord.KeyValueAsString(), dropped.Files);
    });
}

void TETowary::AddGoodsCommands()
{
    const auto withPrices = [](int place) {
        return [place] { return TPlaces::CanOpen(place) && HasPurchasePriceRight(); };
    };
    const auto canModify = [this] { return CanModify(); };
    AddAction({.Caption = "&Pokaż pozycje cennika",
               .Execute = [this] { ShowPriceList(); },
               .Icon = "view-financial-list",
               .Visible = withPrices(siCeny)});
    AddAction({.Caption = "Oferty cenowe",
               .Execute =
                   [this] {
                       if (!SaveFirst())
                           return;
                       TPlaces::Place(siOferty)->ExecuteCommand(FRecord.KeyValue(), 0);
                       RefreshRecord(); // they may have named the supplier
                   },
               .Icon = "view-list-text",
               .Visible = withPrices(siOferty)});
    AddAction({.Caption = "Zamienniki tej karty",
               .Execute =
                   [this] {
                       if (SaveFirst())
                           TPlaces::Place(siZamienniki)->ExecuteCommand(FRecord.KeyValue(), 0);
                   },
               .Icon = "view-list-details"});
    TPersistForm::AddAction({.Caption = "Przeliczniki",
                             .Execute =
                                 [this] {
                                     if (SaveFirst())
                                         TPlaces::Place(siPrzeliczniki)
                                             ->ExecuteCommand(FRecord.KeyValue(), (*this)["jednostka"]->AsInteger());
                                 },
                             .Icon = "accessories-calculator"},
                            Menu("&Dane"));
    TPersistForm::AddAction({.Caption = "Tłumaczenie",
                             .Key = "Ctrl+F1",
                             .Execute =
                                 [this] {
                                     if (SaveFirst())
                                         EditObjectTranslations("TowrNg", FRecord.KeyValueAsString());
                                 },
                             .Icon = "internet-services",
                             .Enabled = canModify},
                            Menu("&Dane"));
    TPersistForm::AddAction({.Caption = "Kategorie kolumnowe",
                             .Execute =
                                 [this] {
                                     if (View()->TakeOver())
                                         EditRecordCatCols(1, *DataSet());
                                 },
                             .Icon = "tag",
                             .Enabled = canModify},
                            Menu("&Dane"));
}

/// The card has no list to search in, so F3 is free for the ingredients.
void TETowary::AfterFormShow()
{
    TEData::AfterFormShow();
    for (QAction *const action : findChildren<QAction *>())
        if (action->shortcut() == QKeySequence(Qt::Key_F3))
            action->setShortcut({});
    TPersistForm::AddAction({.Caption = "Edytuj skład",
                             .Key = "F3",
                             .Execute = [this] { ToggleIngredients(); },
                             .Enabled = [this] { return CanModify(); }},
                            Menu("&Dane"));
}

bool TETowary::ApplyUpdates()
{
    if (!TEData::ApplyUpdates())
        return false;
    RefreshRecord(); // with what the server has added
    return true;
}

void TETowary::ApplyAndInsert()
{
    if (!ApplyUpdates() || DBPlacesTowary()->CloneGoods(FRecord.KeyValue()).isNull())
        return;
    DBScreenApp->ShowInfo("Towar został sklonowany.\nŻeby edytować nowo powstały towar wyjdź z edycji orginału "
                          "i przejdź do edycji klona.");
    View()->HoldTyping(true); // what he types next is for the new one
}

bool TETowary::SaveFirst()
{
    return FRecord.IsSaved() ||
           (DBScreenApp->AskYesNo("Najpierw trzeba zapisać kartę w bazie.\nCzy zapisać ją teraz?") && ApplyUpdates());
}

void TETowary::ShowPriceList()
{
    if (!View()->TakeOver() || !SaveFirst())
        return;
    if ((*this)["vat"]->AsInteger() != (*this)["vat"]->OldValue().toInt())
        return DBScreenApp->ShowWarning("Została zmieniona stawka vat.\n"
                                        "Przed wejściem do pozycji cennika prosze zapisać zmiany w bazie.");
    TPlaces::Place(siCeny)->Browse(FRecord.KeyValue());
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
    pages.Page("Dodatkowe", Asortyment(),
               Group("Podgląd", Control(new TFRTowrNgPhoto(DS(), [this] { return CanModify(); }))));
}

void TETowary::DescribeGeneral(TEditorPages &pages)
{
    const auto isGoods = [this] { return (*this)["usluga"]->AsInteger() == 0; };
    // Documents and prices know goods by their symbol: few may change it later.
    const auto mayRename = [this] {
        return (*this)["idn"]->AsInteger() <= 0 || User->HasRight("Karta_towarow_wysoki_poziom_poprawiania");
    };
    const auto segment = [this](int number) {
        const QString name = QString("nazwa_segment%1").arg(number);
        return Lookup(name, {}, NameSegments(number)).AnyText().Width(11).Button("D", [this, name] {
            EditSegment(name);
        });
    };

    pages.Page(
        " &1 Dane ogólne  ",
        Row{Field("Symbol", "&Symbol").Width(20).Required().Enabled(mayRename),
            Field("Nazwa", "&Nazwa").Wide().Required().Enabled(mayRename)},
        Row{segment(1), segment(2), segment(3), segment(4), segment(5), Field("nazwa_segment6").Width(11)}
            .Caption("Se&gmenty nazwy")
            .Visible([] { return GoodsHaveNameSegments(); }),
        Row{Button("&Ustaw nazwę", [this] { ComposeName(); }).Enabled([=, this] { return CanModify() && mayRename(); }),
            Button("Odśwież segmenty", RefreshLookups)}
            .Visible([] { return GoodsHaveNameSegments(); }),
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
                      Row{Field("kod_kreskowy", "Kod kreskow&y").Width(20),
                          Button("...", [this] { NumberBarcode(); }).Hint("Nadaj kod zgodny z idn").Visible([this] {
                              return CanModify() && (*this)["kod_kreskowy"]->AsString().size() < 2 &&
                                     UnlessDenied("TW_GenerowanieKoduKreskowego");
                          })},
                      Field("kod_kreskowy1", "Kod kresk. dost.").Width(20),
                      Field("kod_kreskowy2", "Kod kresk. zbiorczy").Width(20)),
            },
            Column{
                Group("Klasyfikacja",
                      Lookup("treenode", "D&rzewo", TShlTreeDict::Paths(TShlTreeDict::Goods))
                          .Wide()
                          .Choose(FromPlace(siKlasyTowarow, "treenode", "Wybierz klasę...")),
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
                      Lookup("KaucjaGUID", "Kauc&ja", Lookups::Deposits)
                          .Visible(isGoods)
                          .Button("Czyść kaucję", [this] { SetValue("KaucjaGUID", QString("")); }),
                      Field("CzyGrupa", "&Towar jest grupą produktów  (grupowanie na dokumentach)").As(ekCheck)),
            }});
}

void TETowary::DescribeFinance(TEditorPages &pages)
{
    pages.Page(
        " &2 Finansowe + Cennik",
        Row{Column{
                Group("Jednostki",
                      Lookup("jednostka", "&Jednostka...", Lookups::Units)
                          .Choose(FromPlace(siJednostki, "jednostka", "Wybierz jednostkę"))
                          .OnChange([this] { KeepsMeaning("jednostka", "jednostki"); }),
                      Lookup("jednostka_pom", "Jedn.pomoc.:", Lookups::Units),
                      Row{Field("przelicznik_l").Width(8), Text("="), Field("przelicznik_m").Width(8)}.Caption(
                          "Przelicznik:"),
                      Text([this] {
                          return ConverterText().isEmpty() ? QString(" ") : ConverterText();
                      }), // keeps its line
                      Row{Field("waga", "W&aga (kg):"), Text([this] { return WeightText(); })},
                      Field("objetosc", "Objętość:"),
                      Field("min_ord_quant", "Minimalna ilość (MOQ, 0 oznacza brak danych):")),
                Group("Zamawianie", Field("min_stan_alert", "Stan minimalny towaru (dla notatnika zamówień): "),
                      Field("default_na_zam", "Ilość standardowo zamawiana:")),
            },
            Column{
                Group("Ceny", Lookup("vat", "Stawka VAT:", Lookups::VatRates),
                      Lookup("klasarabatowa", "Klasa rabatowa:", Lookups::DiscountClasses),
                      Field("cenaewid", "Cena ewidencyjna:").Format(PriceFormat).Visible(CardShowsPrices).Enabled([] {
                          return UnlessDenied("EdycjaCenyEwidencyjnej");
                      }),
                      Field("cenazkpnet", "Ostatnia cena nabycia w PLN:")
                          .Format(PriceFormat)
                          .Visible(CardShowsPurchasePrices)
                          .Enabled([] { return UnlessDenied("EdycjaOstCenyNabycia"); }),
                      Field("cena_minimalna", "Cena minimalna sprzedaży w PLN:").Format(MoneyFormat),
                      Field("sr_cena_zakupu", QString("Śr. cena nabycia za %1 msc. w PLN:").arg(MonthsOfAveragePrice()))
                          .Format(PriceFormat)
                          .Visible([] { return MonthsOfAveragePrice() > 0 && CardShowsPurchasePrices(); })),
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
                      Field("opak_waga_metal", "Waga opak.metalowego"),
                      Field("oplata_produktowa", "Opłata produktowa:").Visible([] {
                          return OPNGInfo.NaliczanieOplatyProduktowej();
                      })),
            }});
}

void TETowary::DescribeStatus(TEditorPages &pages)
{
    pages.Page(
        " &3 Status towaru",
        Row{Column{
                Group("Status", Lookup("promocja_status", "&Status:", Lookups::GoodsStatuses),
                      Lookup("usluga", "&Typ karty:", Lookups::Dictionary("TYP_KART_TOW")).OnChange([this] {
                          CardTypeChosen();
                      }),
                      Row{Lookup("status_www", "WWW&:", Lookups::Dictionary("STATUS_WWW")).Width(14),
                          Field("wwwsortorder", "So&rtowanie:").Width(10)},
                      Lookup("ugrpGUID", "Grupa upr.", Lookups::AccessGroups).Required(),
                      Row{Lookup("wyroznik", "&Wyróżnik:", GoodsMarkers).Width(10),
                          Lookup("jpkgtu", "JPK: Grupy transakcji", Lookups::Dictionary("JPKGTU")).AnyText().Width(10)},
                      Row{Field("obcyGUID", "Obcy GUID:").Wide(), Shown("idn", "Nr karty:")}),
                Group("Magazyn", Lookup("DefaultMag", "Magazyn:", Lookups::Warehouses),
                      Row{Field("lokalizacja1", "Lokalizacja 1:").Width(10),
                          Field("lokalizacja2", "Lokalizacja 2:").Width(10)},
                      Row{Field("lokalizacja3", "Lokalizacja 3:").Width(10),
                          Field("lokalizacja4", "Lokalizacja 4:").Width(10)},
                      Field("dataprodukcji", "&Data produkcji:"),
                      Lookup("CzasOczekiwania", "Czas oczekiwania :", Lookups::Dictionary("CZAS_OCZEK_ZAM"))),
                Group("Grupowanie na dokumentach",
                      Lookup("TowarGrupujacyGUID", "Prz&yłącz do grupy...", GroupingGoods)
                          .Button("Odłącz od grupy", [this] { SetValue("TowarGrupujacyGUID", QString("")); })),
            },
            Column{
                Group("Uwagi", Field("info_dla_zmdd", "&Uwagi dla \r\nzamawiającego:").Lines(2),
                      Field("uwagi_dla_sprzedajacego", "Uwa&gi dla \r\nsprzedającego:").Lines(2),
                      Field("Opis", "Op&is:").Lines(3)),
                Ingredients(),
                Group("Zasady",
                      Row{Field("nie_agg_z_planer_do_zlec", "Nie sumuj w planerze").As(ekCheck),
                          Field("opakowanie_zwrotne", "Opakowanie zwrotne").As(ekCheck)},
                      Row{Field("is_multi_instancje", "Wypożyczanie na sztuki (nie egzemplarze)").As(ekCheck),
                          Field("towar_bezzwr", "Towar bezzwrotny").As(ekCheck)}),
            }});
}

void TETowary::ChooseCategories(const std::function<bool(QString &categories)> &choose)
{
    QString categories = (*this)["kategoria"]->AsString();
    if (choose(categories))
        SetValue("kategoria", categories);
}

void TETowary::ComposeName()
{
    QStringList segments;
    for (int number = 1; number <= 6; ++number)
        segments += (*this)[QString("nazwa_segment%1").arg(number)]->AsString();
    SetValue("Nazwa", GoodsNameOf(segments));
}

/// The list offers it to others once the card is saved.
void TETowary::EditSegment(const QString &field)
{
    QString text = (*this)[field]->AsString();
    TFormDialog dialog("Edycja nazwy segmentu");
    dialog.SetForm(Form{Input(text, "Wpisz nową nazwę segmentu nazwy").Width(40).MaxLength(64)});
    dialog.AddButton("Zapisz", mrOk);
    dialog.AddButton("Anuluj", mrCancel);
    if (dialog.exec() == mrOk)
        SetValue(field, text.isEmpty() ? "." : text);
}

/// Made from the card's number, which the server gives with the first save. One that is as short as that would be taken
/// for a quantity where positions are scanned.
void TETowary::NumberBarcode()
{
    if ((*this)["Kod_kreskowy"]->AsString().size() > 1)
        return DBScreenApp->ShowMessage("Kod nadaje się tylko dla pustego pola z kodem");
    if (!ApplyUpdates())
        return;
    const QString code =
        SqlWork->GetStringValue({"CALL kelt_towr_tool('BARCODE_CREATE', ?, '', '', '', '')", FRecord.KeyValue()});
    if (code.isEmpty())
        return DBScreenApp->ShowMessage("Aby wygenerowac kod musisz najpierw zapisać kartę w bazie.");
    SetValue("Kod_kreskowy", code);
}

/// Quantities and values that the goods already have would mean something else.
bool TETowary::KeepsMeaning(const char *field, const QString &what)
{
    TField &value = *(*this)[field];
    if (value.Value() == value.OldValue() || !FRecord.HasTurnover())
        return true;
    const QString refusal = QString("Nie można zmienić %1 dla towaru, który wykazuje obroty.\n").arg(what);
    if (User->IsAdminModeActive()) {
        DBScreenApp->ShowWarning(refusal + "Jako administrator dokonujesz tej zmiany na własną odpowiedzialność!");
        return true;
    }
    SetValue(field, value.OldValue());
    DBScreenApp->ShowError(refusal + "Brak uprawnień!");
    return false;
}

void TETowary::CardTypeChosen()
{
    const int type = (*this)["usluga"]->AsInteger();
    if (type == (*this)["usluga"]->OldValue().toInt() || !KeepsMeaning("usluga", "typu karty"))
        return;
    if (const QString name = QStringList{"", "usługa", "kaucja", "bonus", "opakowanie"}.value(type); !name.isEmpty())
        DBScreenApp->ShowMessage(
            QString("Uwaga: Karta towarowa zostaje zmieniona będzie\ntraktowana jako %1!").arg(name));
}

// Units

QString TETowary::UnitName(const char *field) const
{
    return (*this)[field]->AsInteger() > 0 ? LookupText(Lookups::Units, (*this)[field]->Value()) : QString();
}

QString TETowary::ConverterText() const
{
    const auto side = [this](const char *amount, const char *unit) {
        return FormatFloatDef("0.######", (*this)[amount]->AsDecimal()) + " " + UnitName(unit);
    };
    return UnitName("jednostka_pom").isEmpty()
               ? QString()
               : side("przelicznik_l", "jednostka_pom") + "=" + side("przelicznik_m", "jednostka");
}

QString TETowary::WeightText() const
{
    const TDecimal weight = (*this)["waga"]->AsDecimal();
    const QString unit = UnitName("jednostka"), text = "kg za 1 " + unit;
    return weight == TDecimal(0)
               ? text
               : text + " -  1kg = " + FormatFloatDef("###,##0.00####", TDecimal(1).DividedBy(weight, 6)) + " " + unit;
}

// Ingredients

TFormElement TETowary::Ingredients()
{
    auto *const view = new QTextBrowser;
    view->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    view->setSizeAdjustPolicy(QAbstractScrollArea::AdjustToContents); // as high as the text beside it
    const auto follow = [this, view] {
        const QString plain = DataSet() && DataSet()->Active() ? (*this)["sklad"]->AsString() : QString();
        if (std::exchange(FIngredients, plain) != plain)
            view->setHtml("<p>" + TShellETowary::TaggedIngredients(plain).replace(u'\n', "<br>") + "</p>");
    };
    connect(DS(), &TDataSource::DataChange, view, follow);
    follow();
    const auto edits = [this] { return FEditsIngredients; };
    const auto reads = [this] { return !FEditsIngredients; };
    const auto toggle = [this] { ToggleIngredients(); };
    return Group("Skład    ", Row{Column{Field("sklad").Lines(2).Enabled(edits)}, Column{Control(view).Wide()}},
                 Row{Field("NazwaNaEtykiecie", "Nazwa na etykiecie").Wide(),
                     Button("F3 - Edytuj skład", toggle).Visible(reads).Enabled([this] { return CanModify(); }),
                     Button("F3 - Zakończ edycje skł.", toggle).Visible(edits)});
}

void TETowary::ToggleIngredients()
{
    if (!View()->TakeOver())
        return;
    FEditsIngredients = !FEditsIngredients;
    View()->Refresh();
    View()->GoTo(FEditsIngredients ? "sklad" : "NazwaNaEtykiecie");
}

// Assortment

TFormElement TETowary::Asortyment()
{
    const auto follow = [this] {
        if (!DataSet() || !DataSet()->Active())
            return;
        FParamA.ShowDictionary((*this)["ParamA_Slownik_GUID"]->AsString());
        FParamB.ShowDictionary((*this)["ParamB_Slownik_GUID"]->AsString());
    };
    connect(DS(), &TDataSource::DataChange, &FParamA, follow);
    follow();
    return Group("Asortyment ...",
                 Row{Lookup("AsortymentGUID", "Nazwa", AsortymentItems).Wide().ReadOnly(),
                     Button("...", [this] { ChooseAsortyment(); }).Enabled([this] { return CanModify(); })},
                 Row{Lookup("ParamA", "Parametr A", {FParamA.GetDataSet(), "Value", "DisplayValue"}).Width(30),
                     Lookup("ParamB", "Parametr B", {FParamB.GetDataSet(), "Value", "DisplayValue"}).Width(30)});
}

void TETowary::ChooseAsortyment()
{
    TAsortymentChoice choice{(*this)["AsortymentGUID"]->AsString(), (*this)["ParamA"]->AsString(),
                             (*this)["ParamB"]->AsString()};
    if (!ChooseAsortymentForCard(choice))
        return;
    FRecord.EditIfNeeded();
    DataSet()->SetFieldValues(
        "ParamA_Slownik_GUID;ParamB_Slownik_GUID;AsortymentGUID;ParamA;ParamB",
        QVariantList{choice.DictionaryA, choice.DictionaryB, choice.AsortymentGUID, choice.ParamA, choice.ParamB});
}
