#include "E_Receptury.h"

#include "FR_RecepturyTree.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/Durations.h"
#include "platform/data/Formats.h"
#include "platform/forms/FormOver.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

static bool SeesPrices()
{
    return HasRights(WorthRights);
}

TEReceptury::TEReceptury(TShellERecepturyNg &recipe)
    : TEData("EReceptury"), FRecipe(recipe), FHasContents(HasContents())
{
    SetDisplayField("nazwa");
    FRecommendations.SetupShell(kmList, {}, "LP");
    FRecommendations.Permissions = spEdit;
    const auto part = [](const QString &name, const char *caption, int width) {
        return Col(name, caption, width)
            .Rule(name + " NOT LIKE '%;%'", "W zaleceniach nie może być średnika: oddziela ich wartości.");
    };
    FRecommendations.FieldDefs() = {Col("LP", "Lp.", 5).ReadOnly(), part("Opis", "Opis", 60),
                                    part("Value", "Wartość", 18), part("Value2", "Wartość 2", 18)};
    FContents.SetupShell(kmList, {}, "idn");
    FContents.Permissions = {};
    FContents.FieldDefs() = {Col("opis", "Cecha", 30), Quantity("content", "wart. w 100g", 15).Format("#,##0.####"),
                             Quantity("Content_g", "w jednostce produktu", 18).Format("#,##0.##")};
    AddCommands();
}

TEReceptury::~TEReceptury()
{
    FRecipe.Items.Interactive = false;
}

void TEReceptury::AddCommands()
{
    AddAction({.Caption = "Kalkulacja receptury",
               .Key = "Ctrl+K",
               .Execute = [this] { WorkOnTheWay([this] { return Reckon(), true; }); },
               .Icon = "accessories-calculator",
               .Enabled = [this] { return CanModify(); }});
    AddAction({.Caption = "Sklonuj tę recepturę",
               .Execute =
                   [this] {
                       if (!View()->TakeOver() || !FRecipe.HasRecords())
                           return;
                       ApplyRecommendations();
                       FRecipe.Clone([this] { return CloseQuery(); });
                       ReadRest();
                       View()->Refresh();
                   },
               .Icon = "edit-copy",
               .Enabled = [this] { return CanModify(); }});
    AddAction(
        {.Caption = "Lista &towarów",
         .Key = "Alt+F",
         .Execute = [this] { TPlaces::Place(FRecipe.Items.GoodsPlace())->ChoiceForField(FRecipe.Items["IdnTowr"]); },
         .Icon = "view-list-details",
         .Enabled = [this] { return CanModify() && FRecipe.Items.HasRecords(); }});
    AddAction({.Caption = "Receptura składowa",
               .Execute = [this] { FRecipe.Items.ChooseComponentRecipe(); },
               .Icon = "distribute-graph-directed",
               .Enabled = [this] { return CanModify() && FRecipe.Items.HasRecords() && !FRecipe.Items.IsOutput(); }});
    AddAction({.Caption = "Czyść recepturę składową",
               .Execute =
                   [this] {
                       FRecipe.Items.EditIfNeeded();
                       FRecipe.Items["idnng_merge"]->SetValue("");
                   },
               .Icon = "edit-clear",
               .Enabled =
                   [this] {
                       return CanModify() && FRecipe.Items.HasRecords() &&
                              !FRecipe.Items["idnng_merge"]->AsString().isEmpty();
                   }});
    AddAction({.Caption = "Podsumowanie ilości surowców",
               .Key = "F12",
               .Execute = [this] { ShowControlSum(); },
               .Icon = "office-chart-bar",
               .Enabled = [this] { return FRecipe.Items.HasRecords(); }});
    AddAction({.Caption = "Przenumerowanie lp",
               .Execute = [this] { FRecipe.Items.Renumber(); },
               .Icon = "view-sort-ascending",
               .Enabled = [this] { return CanModify() && FRecipe.Items.HasRecords(); }});
}

TFormElement TEReceptury::GeneralPage()
{
    QStringList priorities;
    for (int priority = 0; priority <= 9; ++priority)
        priorities += QString::number(priority);
    const auto worth = [](TFormElement field) { return field.Visible(SeesPrices); };
    return Column{
        Field("nazwa", "Nazwa:").Wide(),
        Row{Field("Data_Receptury", "Data receptury:").As(ekDate),
            Field("Priorytet", "Priorytet:").Choices(priorities).Width(5),
            Field("czas_technologiczny", "Czas technologiczny:")
                .Format(TechnologicalTimeFormat)
                .Choices(DurationPickList())
                .As(ekCombo)
                .Width(14),
            Field("numer_wewn", "Nr wewn:").Width(14), Shown("ilosc_produktu_ng", "Ilość produktu:")},
        Row{Field("nieaktywna", "Receptura nieaktywna").As(ekCheck),
            Field("widoczna_w_zam", "Widoczna w zamówieniach").As(ekCheck),
            Field("Is_Time_Res", "Zasób czasowy").As(ekCheck)},
        Row{Lookup("ugrpGUID", "Grupa upr.:", Lookups::AccessGroups).Required().Width(24),
            Field("weryfikacja", "Weryfikacja:").Width(40)},
        worth(Group{"Kalkulacja",
                    Row{Shown("wartosc_kalkulacyjna", "Wartość kalkulacyjna:").Format(MoneyFormat),
                        Shown("sr_wartosc_kalkulacyjna", "Wartość  śr. kalkulacyjna:")
                            .Format(MoneyFormat)
                            .Visible(HasAveragePrices),
                        Button("Kalkulacja receptury", [this] { Reckon(); })},
                    Row{Shown("wartosc_kalkulacyjna_poprz", "Wartość poprzedniej kalkulacji:").Format(MoneyFormat),
                        Shown("data_receptury_poprz", "Poprzednia kalkulacja:").Format("dd.mm.yyyy")},
                    Row{Field("narzut_kosztow", "Narzut kosztów:").Width(8),
                        Field("narzutDoCenyMin", "Narzut do ceny min (%)").Width(8).Hint("0 - bez zmiany ceny min.")},
                    Row{Lookup("klasacen", "Klasa &cenowa:", Lookups::PriceClasses)
                            .Width(20)
                            .Choose(FromPlace(siKlasyCen, "klasacen", "Wybierz &klasę")),
                        Lookup("klasacen_waluta", "Waluta:", Lookups::Currencies)
                            .Width(10)
                            .Choose(FromPlace(siWaluty, "klasacen_waluta", "Wybierz walutę..."))}}),
        Field("Opis", "Opis receptury:").Lines(4)};
}

void TEReceptury::ExportContents()
{
    for (TCardTable *const table : Tables())
        if (table->GetDataSet() == FContents.GetDataSet())
            table->ExecuteGUI(gtExport);
}

/// What is said of the item under the cursor.
TFormElement TEReceptury::ItemPanel()
{
    TShellERecepturyPo &items = FRecipe.Items;
    const auto input = [&items] { return items.HasRecords() && !items.IsOutput(); };
    const auto output = [&items] { return items.IsOutput(); };
    const auto machinesOrLabour = [&items] {
        return items.ResourceType() == rtMachines || items.ResourceType() == rtLabour;
    };
    const auto material = [&items, input] { return input() && items.ResourceType() == rtGoods; };
    const auto hasAuxiliaryUnit = [&items] {
        return items.HasRecords() && items["Jednostka_Pom"]->AsInteger() != 0 &&
               !items["przelicznik_m"]->AsDecimal().IsZero();
    };
    const TLookupList phases{.DataSet = FRecipe.Phases.GetDataSet(),
                             .Key = "GUID",
                             .Shown = "nazwa",
                             .TextOf = [](const QVariant &) { return QString("(usunięta)"); }};
    return Group{" Składnik receptury ",
                 Group{"Jednostka produkcyjna   ",
                       Row{Lookup("jednostka_prod", "Jednostka prod.:", Lookups::Units).Width(8),
                           Field("jednostka_prod_przelicznik", "Przelicznik:")
                               .Width(8)
                               .Hint("Ile jednostek podstawowych mieści się w jednosce produkcyjnej"),
                           Field("jednostka_prod_calcInteger", "Zaokrąglij w górę do całkowitych").As(ekCheck),
                           Text([this] { return ProductionQuantity(); }),
                           Field("iloscJednPom", "Ilość w j.pom.:").Width(10).Visible(hasAuxiliaryUnit)}},
                 Row{Field("NieKompensowac", "Nie kompensować").As(ekCheck),
                     Field("pomin", "Pomiń w zleceniu produkcyjnym").As(ekCheck),
                     Field("priorytet", "Produkt główny").As(ekCheck).Marks("-1", "1").Visible(output),
                     Field("priorytet", "Priorytet:").Width(4).Visible(output),
                     Field("przepisac_cene_kalk", "Przepisać cenę kalk.do karty tow.?").As(ekCheck).Visible([output] {
                         return output() && SeesPrices();
                     }),
                     Field("IloscIsConst", "Stała ilość").As(ekCheck).Visible(material),
                     Field("TPZ", "TPZ:").Width(8).Visible(machinesOrLabour)},
                 Row{Lookup("Magazyn", "Magazyn:", Lookups::Warehouses).Width(32),
                     Lookup("wydzial", "Wydział:", Lookups::ProductionDepartments).Width(18),
                     Lookup("idnfazy", "Faza (etap):", phases).Width(20)},
                 Field("opislong", "Opis:").Lines(2)};
}

void TEReceptury::Describe(TEditorPages &pages)
{
    pages.Page("  &1 Dane ogólne  ", GeneralPage());
    pages.Page(
        "  &2 Składowe receptury",
        Grid(FRecipe.Items.DS(), {Field("towrsymb"), Field("NazwaTowaru"), Field("Ilosc"), Field("jednostka"),
                                  Field("przychod"), Field("lp"), Field("typ_zasobu"), Field("IloscIsConst"),
                                  Field("cena_kalulacyjna"), Field("WyliczonaWart"), Field("NazwaRecepturyMerge")}),
        Over(FRecipe.Items.DS(), ItemPanel()));
    pages.Page("Fazy/etapy produkcji", Grid(FRecipe.Phases.DS()),
               Over(FRecipe.Phases.DS(), Group{" Opis fazy/etapu", Field("opis").Lines(4)}));
    FTree = new TFRRecepturyTree;
    pages.Page("  &3 Struktura receptury", Control(FTree));
    pages.Page("  &4 Zalecenia technologiczne", Text("Wpisz zalecenia techniczne dla tej receptury"),
               Grid(FRecommendations.DS()));
    if (!FHasContents)
        return;
    const auto reckon = [this] {
        if (!IsSaved())
            return;
        ReckonContents(FRecipe.KeyValue());
        FContents.Reopen();
    };
    pages.Page("Zawartość w 100 g produktu", Grid(FContents.DS()).ReadOnly(),
               Row{Button("Przelicz wartości", reckon).Enabled([this] { return CanModify(); }),
                   Button("&Eksportuj wart. odżywcze jako...", [this] { ExportContents(); })});
}

void TEReceptury::ReadRest()
{
    ReadRecommendations();
    if (FHasContents) {
        FContents.DefaultSQL = {"CALL pr_receptury_cechy_tools('select.for.rcng', ?, '', '', '', '')",
                                FRecipe.KeyValueAsString()};
        FContents.Reopen();
    }
    if (FTree)
        FTree->ShowRecipe(FRecipe.KeyValueAsString());
}

/// Reads the rest of the next recipe, too, which the user goes on to from here.
bool TEReceptury::LocateKey(const QVariant &key)
{
    if (!TEData::LocateKey(key))
        return false;
    ReadRest();
    return true;
}

void TEReceptury::PrepareRecord(const QVariant &key, TEditMode mode)
{
    FRecipe.Items.Interactive = true;
    ReadRecommendations();
    TEData::PrepareRecord(key, mode);
}

void TEReceptury::AfterFormShow()
{
    TEData::AfterFormShow();
    ReadRest();
    for (TCardTable *const table : Tables())
        if (table->DS() == FRecipe.Items.DS() || table->DS()->DataSet() == FRecipe.Items.GetDataSet()) {
            table->GL()->setProperty(Signs::ListsBy, "przychod");
            connect(table->DS(), &TDataSource::DataChange, this, [this, table] { EndMaterials(*table->GL()); });
            table->OnGetCellParams = [](TCellParams &cell) {
                if ((*cell.Field->DataSet())["przychod"]->AsInteger() != 0)
                    cell.Color = Qt::red;
            };
        }
}

/// Once the product stands there with its "+", a material ends with its quantity: few have another unit.
void TEReceptury::EndMaterials(TGridList &table) const
{
    const bool isMaterial = FRecipe.Items.HasProduct() && !FRecipe.Items.IsOutput();
    table.Paper.EndsWith = isMaterial ? QStringList{"Ilosc"} : QStringList();
}

QString TEReceptury::ProductionQuantity() const
{
    const TShellERecepturyPo &items = FRecipe.Items;
    if (!items.HasRecords() || items["jednostka_prod"]->AsInteger() == 0)
        return {};
    const TDecimal quantity = items["Ilosc"]->AsDecimal().Rounded(4);
    TDecimal divisor = items["jednostka_prod_przelicznik"]->AsDecimal().Rounded(4);
    if (divisor.IsZero())
        divisor = 1;
    TDecimal inUnits = quantity.DividedBy(divisor, 4);
    if (items["jednostka_prod_calcInteger"]->AsBoolean() && inUnits != inUnits.Rounded(0))
        inUnits = (inUnits + TDecimal::FromUnits(5, 1)).Rounded(0);
    const auto unit = [&items](const char *field) { return LookupText(Lookups::Units, items[field]->Value()); };
    return QString("%1 %2 = %3 %4")
        .arg(FormatNumber("0.####", quantity), unit("jednostka"), FormatNumber("0.####", inUnits),
             unit("jednostka_prod"));
}

bool TEReceptury::IsSaved()
{
    if (HasChanges())
        DBScreenApp->ShowWarning("Przed kalulacją receptury zapisz zmiany.");
    return !HasChanges();
}

void TEReceptury::Reckon()
{
    if (!IsSaved())
        return;
    ReckonRecipes({FRecipe.KeyValue()});
    FRecipe.RefreshRecord();
    FTree->ShowRecipe(FRecipe.KeyValueAsString());
    View()->Refresh();
}

void TEReceptury::ShowControlSum()
{
    const TDataSet &items = *FRecipe.Items.GetDataSet();
    TDecimal sum;
    for (int row = 0; row < items.RecordCount(); ++row)
        if (items.ValueAt(row, items["przychod"]).toInt() == 0 &&
            items.ValueAt(row, items["typ_zasobu"]).toInt() == rtGoods)
            sum += ToDecimal(items.ValueAt(row, items["Ilosc"])).value_or(0);
    DBScreenApp->ShowMessage("Suma kontrolna: " + FormatNumber("#,##0.######", sum));
}

// Recommendations: a line for each, its three parts with ";" between.

void TEReceptury::ReadRecommendations()
{
    const QStringList lines = FRecipe["Zalecenia_techn"]->AsString().split(u'\n', Qt::SkipEmptyParts);
    TSqlText rows;
    for (int i = 0; i < std::max<int>(10, lines.size()); ++i) {
        const QStringList parts = lines.value(i).split(u';');
        const TSqlText row(
            "SELECT ? AS LP, CAST(? AS char(200)) AS Opis, CAST(? AS char(50)) AS Value, CAST(? AS char(50)) AS Value2",
            i + 1, parts.value(0).trimmed(), parts.value(1).trimmed(), parts.value(2).trimmed());
        rows = i == 0 ? row : rows + " UNION ALL " + row;
    }
    FRecommendations.Close();
    FRecommendations.DefaultSQL = rows;
    FRecommendations.Reopen();
}

bool TEReceptury::HasChanges() const
{
    return TEData::HasChanges() ||
           (!IsReadOnly() && FRecommendations.IsActive() &&
            (FRecommendations.GetChangeCount() > 0 || FRecommendations.GetDataSet()->Modified()));
}

void TEReceptury::ApplyRecommendations()
{
    for (TCardTable *const table : Tables())
        table->FinishRow();
    FRecommendations.PostIfEditing();
    if (FRecommendations.GetChangeCount() == 0)
        return;
    const TDataSet &rows = *FRecommendations.GetDataSet();
    QMap<int, QString> lines; // the table may be sorted otherwise
    for (int row = 0; row < rows.RecordCount(); ++row) {
        QStringList parts;
        for (const char *const column : {"Opis", "Value", "Value2"})
            parts += rows.ValueAt(row, rows[column]).toString().trimmed();
        if (parts != QStringList{"", "", ""})
            lines[rows.ValueAt(row, rows["LP"]).toInt()] = parts.join(u';');
    }
    if (const QString text = QStringList(lines.values()).join(u'\n'); text != FRecipe["Zalecenia_techn"]->AsString())
        SetValue("Zalecenia_techn", text);
}

bool TEReceptury::ApplyUpdates()
{
    ApplyRecommendations();
    if (!TEData::ApplyUpdates())
        return false;
    ReadRest();
    return true;
}
