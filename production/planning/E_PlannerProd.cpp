#include "E_PlannerProd.h"

#include "E_PlanToZlecenie.h"
#include "E_PlannerProdGrpMag.h"
#include "E_RozbicieNaZlecenia.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/forms/StandardActions.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/recipes/C_Receptury.h"
#include "platform/data/EachRow.h"
#include "platform/forms/FormOver.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

// A new plan

namespace {

const TChoices PlanSources{{int(psOrders), "Z zamówień"},
                           {int(psOrdersByWarehouse), "Z zamówień uwzględniając magazyn"},
                           {int(psFile), "Z pliku notatnika"},
                           {int(psGoods), "Dla konkretnej grupy towarów"}};

class TEPlanProdWizard : public TEWizardPersist
{
public:
    explicit TEPlanProdWizard(TPlanSource source)
        : TEWizardPersist("EPlanProdWizard", "Planowanie produkcji"), FSource(source)
    {
        const auto fromFile = [this] { return FSource == psFile; };
        AddPage({.Title = "Buduj plan produkcji ...",
                 .Form = Form{Input(FSource).As(ekList).Choices(PlanSources),
                              Text("Produkt ma w planie osobną pozycję dla każdego magazynu. Stan "
                                   "w magazynie odlicza dopiero budowanie zlecenia produkcyjnego (F10).")
                                  .Visible([this] { return FSource == psOrdersByWarehouse; })}});
        AddPage({.Title = "Dane dotyczące planu",
                 .Form = Form{Field("Nazwa", "Nazwa planu:").Wide().Required(),
                              Field("datawystaw", "Data wyst.:").As(ekDate).Required(),
                              Field("terminrealizacji", "Termin realiz.:").As(ekDate).Required(),
                              Lookup("zmagazynu", "Mag. dla RW:", Lookups::Warehouses).Width(30),
                              Lookup("domagazynu", "Mag. dla PW:", Lookups::Warehouses).Width(30),
                              Lookup("Wydzial", "Wydział:", Lookups::ProductionDepartments).Width(30)},
                 .Source = ValuesOf(FPlan.DS()),
                 .Next = [this, fromFile] { return fromFile() || Fill(); }});
        AddPage({.Title = "Podaj nazwę pliku:",
                 .Form = Form{Input(FFileName, "Plik:").Wide().Required().Choose([this] { ChooseFile(); })},
                 .Enabled = fromFile,
                 .Next = [this] { return Fill(); }});
        AddPage({.Title = "Lista elementów planu - przetwarzanie",
                 .Form = Form{Text([this] { return FResult; }).Heading(), Text([this] {
                                  return FSource == psGoods
                                             ? QString("Produkty dopisz w planie, który się teraz otworzy.")
                                             : QString();
                              })}});
    }

    QString Plan() const { return FPlan.KeyValueAsString(); }

private:
    bool BeforeExecute() override { return FPlan.OpenForKeyWithDetails({}, omNew); }
    bool ApplyResult() override { return FPlan.ApplyChanges(); }
    void CancelResult() override { FPlan.CancelChanges(); }

    void ChooseFile()
    {
        DBScreenApp->OpenFileDialog(FFileName, "xml", "Pliki XML (*.xml)|*.xml|Wszystkie pliki (*.*)|*.*");
    }

    /// Each time anew: the user may have gone back.
    bool Fill()
    {
        FPlan.PostIfEditing();
        TClientDataSet &positions = *FPlan.Positions.GetDataSet();
        ForEachRow(positions, [&] { positions.Delete(); });
        if (FSource == psFile && !FPlan.Positions.AddFromFile(FFileName)) {
            DBScreenApp->ShowWarning("W tym pliku nie ma pozycji planu.");
            return false;
        }
        if ((FSource == psOrders || FSource == psOrdersByWarehouse) &&
            !FPlan.Positions.AddFromOrders(FSource == psOrdersByWarehouse))
            return false;
        FResult = QString("Zakończono pomyślnie. Pozycji planu: %1").arg(positions.RecordCount());
        return true;
    }

    TShellEPlanProdNg FPlan;
    int FSource;
    QString FFileName, FResult;
};

} // namespace

QString ExecutePlanProdWizard(TPlanSource source)
{
    TEPlanProdWizard wizard(source);
    return wizard.Execute() ? wizard.Plan() : QString();
}

// The card

TEPlannerProd::TEPlannerProd(TShellEPlanProdNg &plan) : TEData("EPlannerProd"), FPlan(plan)
{
    SetDisplayField("Nazwa");
    CanAppend = false; // a new plan begins with the wizard
    AddRecipeCommands();
    AddCommands();
}

void TEPlannerProd::Describe(TEditorPages &pages)
{
    const auto position = [this](TFormElement field) {
        return field.Visible([this] { return FPlan.Positions.HasRecords(); });
    };
    // Whoever only reads the plan may group it, too.
    FGrouping = new TFormView(
        Form{Input(FGroups, "Grupuj po:")
                 .Choices({{QString(), "Brak"}, {"symb_nazwa", "Symbol towaru"}, {"domagazynu", "Magazyn"}})
                 .Width(18)
                 .OnChange([this] {
                     if (FList)
                         FList->GL()->SetGroups(FGroups.split(u';', Qt::SkipEmptyParts));
                 })});
    FGrouping->EnterMovesOn = true; // Enter after a choice shows the groups
    pages.Page(
        "Elementy planu",
        Grid(FPlan.Positions.DS(), {Field("towrsymb"), Field("towrnazwa"), Field("ilosc"), Field("ilosc_pre"),
                                    Field("Delta"), Field("jednostka"), Field("RecepturaGUID"), Field("domagazynu"),
                                    Field("terminrealizacji"), Field("zlecono"), Field("wyroznik_zlecenia")}),
        Over(FPlan.Positions.DS(),
             Column{position(Field("komentarz", "Komentarz:").Wide()), position(Field("uwagi", "Uwagi:").Lines(2))}),
        Control(FGrouping));
    pages.Page("Plan produkcji", Field("Nazwa", "Nazwa planu:").Wide().Required(),
               Row{Field("datawystaw", "Data wystaw.").As(ekDate).Required(),
                   Field("terminrealizacji", "Termin realiz.:").As(ekDate).Required()},
               Row{Lookup("zmagazynu", "Mag. dla RW:", Lookups::Warehouses).Width(28),
                   Lookup("domagazynu", "Mag. dla PW:", Lookups::Warehouses).Width(28)},
               Lookup("Wydzial", "Wydział prod:", Lookups::ProductionDepartments).Width(28));
}

/// What an order has already is pale.
void TEPlannerProd::AfterFormShow()
{
    TEData::AfterFormShow();
    FList = Tables().value(0);
    if (!FList)
        return;
    FList->GL()->SetEmptyText("Plan nie ma jeszcze pozycji");
    FList->GL()->Paper.LeadsDown = true;                 // quantities are typed one below the other,
    FList->GL()->SetOption(dgExpandGroups, true);        // in all groups,
    FList->GL()->Paper.EndsWith = {"ilosc"};             // and behind them the next product
    FGroups = FList->GL()->Model()->Groups().join(u';'); // as he left them
    FGrouping->Refresh();
    FList->OnGetCellParams = [this](TCellParams &cell) {
        if (!(*cell.Field->DataSet())["GuidZleceniaPo"]->AsString().isEmpty())
            cell.Color = palette().color(QPalette::PlaceholderText);
    };
}

void TEPlannerProd::AddCommands()
{
    const auto modifies = [this] { return CanModify() && FPlan.Positions.HasRecords(); };
    const auto unordered = [=, this] { return modifies() && !FPlan.Positions.IsOrdered(); };
    AddAction({.Caption = "Dodaj do planera z zamówień",
               .Execute = [this] { AddFromOrders(); },
               .Icon = "list-add",
               .Enabled = [this] { return CanModify(); }});
    AddAction({.Caption = "Grupuj wg magazynów",
               .Key = "F6",
               .Execute = [this] { ShowPlanByWarehouses(FPlan); },
               .Icon = "view-grid",
               .Enabled = modifies});
    AddAction({.Caption = "Rozbicie planu na osobne zlecenia",
               .Execute = [this] { SplitIntoOrders(FPlan.Positions); },
               .Icon = "view-split-left-right",
               .Enabled = unordered});
    AddAction({.Caption = "Zgrupuj magazyny w planerze",
               .Execute = [this] { JoinWarehouses(); },
               .Icon = "merge",
               .Enabled = modifies});
    AddAction({.Caption = "Ustaw jako nierealizowane",
               .Execute = [this] { MarkAsNotOrdered(); },
               .Icon = "edit-undo",
               .Enabled = modifies});
    StandardAction(this, gtEditorSort)->setShortcut({}); // in a plan that key puts the usual order back
    AddAction({.Caption = "Sortuj domyślnie",
               .Key = "Ctrl+F5",
               .Execute = [this] { Rows().SetIndexFieldNames("towrsymb;RecepturaGUID;domagazynu"); },
               .Icon = "view-sort-ascending"});
    AddAction({.Caption = "Jak wygląda zlecenie?",
               .Execute = [this] { ShowOrder(); },
               .Icon = "document-preview",
               .Enabled = [this] { return FPlan.Positions.HasRecords(); }})
        ->setToolTip("Jak będzie wyglądać zlecenie produkcyjne?");
    AddAction({.Caption = "Zapisz plan do pliku",
               .Execute =
                   [this] {
                       FPlan.Positions.PostIfEditing();
                       QString name = FPlan["Nazwa"]->AsString();
                       if (DBScreenApp->SaveFileDialog(name, "xml", "XML format (*.xml)|*.xml"))
                           FPlan.Positions.SaveToXMLFile(name);
                   },
               .Icon = "document-save-as",
               .Enabled = [this] { return FPlan.Positions.HasRecords(); }});
}

void TEPlannerProd::AddRecipeCommands()
{
    const auto modifies = [this] { return CanModify() && FPlan.Positions.HasRecords(); };
    const auto unordered = [=, this] { return modifies() && !FPlan.Positions.IsOrdered(); };
    AddAction({.Caption = "Wybierz produkt",
               .Key = "Alt+F",
               .Execute = [this] { TPlaces::Place(siTowary)->ChoiceForField(FPlan.Positions["idnTowr"]); },
               .Icon = "package-x-generic",
               .Enabled = unordered});
    AddAction({.Caption = "Wybierz recepturę",
               .Key = "Ctrl+R",
               .Execute = [this] { FPlan.Positions.ChooseRecipe(); },
               .Icon = "view-list-tree",
               .Enabled = unordered});
    AddAction({.Caption = "Wyczyść recepturę",
               .Execute = [this] { ClearRecipes(); },
               .Icon = "edit-clear",
               .Enabled = modifies});
    AddAction({.Caption = "Przypisz brakujące receptury (wg priorytetów)",
               .Execute = [this] { AssignRecipes(); },
               .Icon = "tools-wizard",
               .Enabled = modifies});
    AddAction({.Caption = "Sprawdź receptury w tym zestawie",
               .Key = "Ctrl+F12",
               .Execute = [this] { FPlan.Positions.CheckRecipes(); },
               .Icon = "checkmark",
               .Enabled = modifies});
    AddAction({.Caption = "Rozbicie na receptury",
               .Key = "F8",
               .Execute = [this] { ShowPlanSplitByRecipes(FPlan); },
               .Icon = "view-split-top-bottom",
               .Enabled = unordered});
}

void TEPlannerProd::AddFromOrders()
{
    const int source =
        DBScreenApp->ChooseRadio("Dodaj do planera z zamówień", {PlanSources[0].Text, PlanSources[1].Text});
    if (source >= 0)
        FPlan.Positions.AddFromOrders(source == psOrdersByWarehouse);
}

void TEPlannerProd::ClearRecipes()
{
    TShellEPlanProdPo &position = FPlan.Positions;
    QStringList chosen;
    for (const int row : position.ChosenRows())
        chosen += Rows().BookmarkAt(row);
    ForEachRow(Rows(), [&] {
        if (!chosen.contains(Rows().Bookmark()) || position.IsOrdered())
            return;
        position.EditIfNeeded();
        position["RecepturaGUID"]->SetValue("");
    });
}

void TEPlannerProd::AssignRecipes()
{
    QStringList alike;
    QString told = QString("Zakończono przypisywanie brakujących receptur.\nŁącznie zmieniono receptur: %1")
                       .arg(FPlan.Positions.AssignMissingRecipes(&alike));
    if (!alike.isEmpty())
        told += QString("\n\nKilka receptur o tym samym priorytecie mają: %1.\nSprawdź, czy przypisano właściwe.")
                    .arg(alike.join(", "));
    DBScreenApp->ShowInfo(told);
}

/// What was saved tells for whom each position is made.
void TEPlannerProd::JoinWarehouses()
{
    if (HasChanges())
        return DBScreenApp->ShowWarning("Najpierw zapisz zmiany w planie.");
    FPlan.Positions.JoinWarehouses();
}

void TEPlannerProd::MarkAsNotOrdered()
{
    if (DBScreenApp->AskYesNo("Operacja ta powoduje, że plan produkcji będzie można przekształcać w zlecenia dla "
                              "produkcji!\nCzy chcesz wykonać tę operację?"))
        FPlan.Positions.MarkAsNotOrdered();
}

/// By what is saved: others would order it so.
void TEPlannerProd::ShowOrder()
{
    if (HasChanges())
        return DBScreenApp->ShowWarning("Najpierw zapisz zmiany w planie.");
    PreviewOrderOfPlan(FPlan.KeyValueAsString());
}
