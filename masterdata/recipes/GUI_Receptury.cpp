#include "E_Receptury.h"
#include "FR_RecepturyTree.h"
#include "framework/data/Columns.h"
#include "framework/data/RowKeys.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/lists/TFDBChild.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "masterdata/C_Attachments.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"
#include "reports/print/TRAutoPresentRep.h"
#include "shell/places/TDBPlaces.h"

namespace {

class TFDBCReceptury : public TFDBChild
{
public:
    explicit TFDBCReceptury(TShellRecepturyNg &list) : TFDBChild("FDBCReceptury", siReceptury, &list), FList(list)
    {
        SetViews({"Wszystkie receptury", "Aktywne receptury", "Nieaktywne receptury"});
        PropsContainer.ItemByName("Views")->IndexA = 1; // until the user chooses another
        FGL()->GL()->SetEmptyText("Nie ma jeszcze receptur. Nowa: Ctrl+N");
        FList.FollowColumnsOf(*FGL());
        FGL()->OnGetCellParams = [&list](TCellParams &cell) {
            if (list["nieaktywna"]->AsInteger() != 0)
                cell.Color = Qt::gray;
        };
        const auto any = [&list] { return list.HasRecords(); };
        AddAction({.Caption = "Struktura receptury",
                   .Execute = [this] { ShowRecipeStructure(FList.KeyValueAsString()); },
                   .Icon = "distribute-graph-directed",
                   .Enabled = any});
        AddAction({.Caption = "Dokumenty receptury",
                   .Key = "Ctrl+O",
                   .Execute = [this] { ShowAttachments("rcng", FList.KeyValueAsString()); },
                   .Icon = "mail-attachment",
                   .Visible = CanSeeAttachments,
                   .Enabled = any});
        AcceptDrops([this](const TDropped &dropped) {
            if (!CanSeeAttachments() || !FList.HasRecords() || dropped.Files.isEmpty())
                return;
            AttachFiles("rcng", FList.KeyValueAsString(), dropped.Files);
            FList.RefreshCurrent();
        });
        const Right reckons{RecipesRight, rlEdit};
        AddAction(ForChosen({.Caption = "Kalkulacja receptury NEW",
                             .Needs = reckons,
                             .Execute = [this] { Reckon(FList.ChosenKeys()); },
                             .Icon = "accessories-calculator"}),
                  "Kalkulacja");
        AddAction({.Caption = "Hipotetyczna kalkulacja",
                   .Needs = {"GlobWidocznoscCenZakupu"},
                   .Execute = [this] { ReckonHypothetically(FList.KeyValue()); },
                   .Icon = "accessories-calculator",
                   .Enabled = any},
                  "Kalkulacja");
        AddAction({.Caption = "Kalkulacja wartości energet.",
                   .Needs = reckons,
                   .Execute =
                       [this] {
                           ReckonContents(FList.KeyValue());
                           DBScreenApp->ShowMessage(ContentsText(FList.KeyValue()));
                       },
                   .Icon = "accessories-calculator",
                   .Visible = [has = HasContents()] { return has; },
                   .Enabled = any},
                  "Kalkulacja");
        AddAction({.Caption = "Kalkulacja wszystkich receptur NEW",
                   .Needs = reckons,
                   .Execute = [this] { Reckon(ShownKeysOf(FList)); },
                   .Icon = "accessories-calculator",
                   .Enabled = any},
                  "Kalkulacja");
        const auto component = [&](const char *caption, const char *icon, TComponentChange change) {
            AddAction(ForChosen({.Caption = caption,
                                 .Needs = reckons,
                                 .Execute = [this, change] { ChangeComponent(change); },
                                 .Icon = icon}),
                      "Składniki");
        };
        component("Dodaj składnik do receptur w widoku", "list-add", ccAdd);
        component("Usuń składnik z receptur w widoku", "list-remove", ccRemove);
        component("Zamień materiał w recepturach w widoku", "edit-find-replace", ccReplace);
    }

protected:
    void LoadReportMenu() override
    {
        PresenterItems().AddReport({"Wydruk receptury", RecipeReport});
        TFDBChild::LoadReportMenu();
    }

    void PresentReport(int number, TPrintKind kind) override
    {
        if (number != RecipeReport)
            return TFDBChild::PresentReport(number, kind);
        QString options;
        if (FList.HasRecords() && AskRecipePrintParams(options))
            RAutoPresentRep->PresentObject("CALL_RECEPTURY", FList.KeyValue(), {}, options, {},
                                           TPresentMode(PrintKindToReportMode(kind)));
    }

private:
    static constexpr int RecipeReport = 20;
    enum TComponentChange { ccAdd, ccRemove, ccReplace };

    /// For how many runs the quantities are printed, also beside each other, and what is left out.
    static bool AskRecipePrintParams(QString &options)
    {
        TDecimal runs = 1, others = 1;
        bool discreet = false, packaging = true;
        const auto positive = [](const QVariant &value) {
            if (value.value<TDecimal>() <= 0)
                throw EError("Ilość musi być większa od zera.");
        };
        TFormDialog dialog("Wybierz poniżej...");
        dialog.SetForm(Form{Input(discreet, "ukrywaj receptury poufne"),
                            Input(runs, "ilość podstawowa").Width(10).Format("0.###").Check(positive),
                            Input(others, "ilość dodatkowa").Width(10).Format("0.###").Check(positive),
                            Input(packaging, "drukuj opakowania")});
        dialog.AddButton("OK", mrOk);
        dialog.AddButton("Anuluj", mrCancel);
        if (dialog.exec() != QDialog::Accepted)
            return false;
        options =
            QStringList{QString::number(discreet), runs.ToString(), others.ToString(), QString::number(packaging)}.join(
                u';');
        return true;
    }

    /// In the marked recipes, or all of the view. The quantities are looked over first.
    void ChangeComponent(TComponentChange change)
    {
        const char *const questions[] = {"Wybierz składnik, który zostanie dodany",
                                         "Wybierz składnik, który zostanie usunięty",
                                         "Wybór karty która zostanie zmieniona"};
        QVariant goods, replacing = "";
        if (!TPlaces::Place(siTowary)->Choose(goods, questions[change]))
            return;
        if (change == ccReplace &&
            (!TPlaces::Place(siTowary)->Choose(replacing, "Wybór karty na którą zmieniamy") || replacing == goods))
            return;
        const QVariantList recipes = FList.KeysAt(FList.MarkedOrAllRows());
        if (change == ccRemove &&
            !DBScreenApp->AskYesNo(QString("Czy usunąć ten składnik z wybranych receptur (%1)?").arg(recipes.size()),
                                   false))
            return;
        const auto call = [&](const char *action) {
            return TSqlText("CALL pr_receptury_tools(?, '', ?, ?, '', '', '', '')", QString(action), goods, replacing);
        };
        SqlWork->ExecSQL("CREATE OR REPLACE TEMPORARY TABLE tb_t_rcng (GUID char(38) PRIMARY KEY)");
        SqlWork->ExecSQL({"INSERT INTO tb_t_rcng SELECT GUID FROM rcng WHERE GUID IN (?)", recipes});
        SqlWork->ExecSQL(call("component.prepare"));
        if (change != ccRemove && !EditQuantities())
            return;
        TSaveScope save(*SqlWork->GetConnection());
        const char *const actions[] = {"component.apply.add", "component.apply.remove", "component.apply.change"};
        const QString answer = SqlWork->GetStringValue(call(actions[change]));
        save.Commit();
        DBScreenApp->ShowMessage(answer);
        QVariantList changed;
        for (const auto rows = SqlWork->OpenQuery("SELECT guid FROM tb_rcng"); !rows->Eof(); rows->Next())
            changed += rows->FieldByName("guid")->Value();
        if (ReckonsChanged(SqlWork->GetIntegerValue(
                {"SELECT EXISTS (SELECT 1 FROM rcng WHERE GUID IN (?) AND status_calc <> '')", changed})))
            ReckonRecipes(changed);
        FList.ReopenKeepPosition();
    }

    static bool EditQuantities()
    {
        TClientDataSetBrowseShell recipes;
        recipes.SetupShell(kmList, {}, "guid");
        recipes.FieldDefs() = {Col("nazwa", "Receptura", 44).ReadOnly(),
                               Quantity("ilosc", "Ilość").Rule("ilosc >= 0", "Ilość nie może być ujemna."),
                               Col("podreceptura", "Podreceptura", 10).OneOf({"NIE", "TAK"}),
                               Col("opis", "Opis", 30).ReadOnly()};
        recipes.DefaultSQL = "SELECT * FROM tb_rcng ORDER BY nazwa";
        recipes.Permissions = spEdit;
        recipes.Reopen();
        if (!recipes.HasRecords()) {
            DBScreenApp->ShowMessage("Brak receptur");
            return false;
        }
        return EDBChoiceExecuteDeletable("Edycja ilości składnika w recepturze", recipes) && recipes.ApplyChanges();
    }

    void Reckon(const QVariantList &recipes)
    {
        ReckonRecipes(recipes);
        FList.ReopenKeepPosition();
    }

    TShellRecepturyNg &FList;
};

class TDBPlacesReceptury : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// The context is a goods card: one of the recipes that make it.
    TShellPtr ChooseRecord(const TRecordChoice &choice) override
    {
        const QString goods = choice.Context.toString();
        if (goods.isEmpty())
            return TDBPlaces::ChooseRecord(choice);
        QString recipe = choice.Current.toString();
        if (!ChooseRecipeForGoods(goods, recipe, rcAsk,
                                  SqlWork->GetStringValue({"SELECT Nazwa FROM TowrNg WHERE GUID = ?", goods})))
            return {};
        const TShellPtr recipes = RecipesOfGoods(goods);
        recipes->LocateKey(recipe);
        return recipes;
    }

protected:
    /// A recipe that still has items is not deleted.
    bool PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode) override
    {
        if (mode == omDelete &&
            SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT 1 FROM rcpo WHERE idnNG = ?)", KeyOrCurrent(key)})) {
            DBScreenApp->ShowWarning(
                "Receptura ma składniki: usuń je najpierw, albo oznacz recepturę jako nieaktywną.");
            return false;
        }
        return TDBPlaces::PrepareEdit(record, key, mode);
    }
};

TAreaPlaces RecipePlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesReceptury>({.SysId = siReceptury,
                                    .Caption = "Receptury",
                                    .Icon = "view-list-tree",
                                    .Right = RecipesRight,
                                    .Menu = amProdukcja,
                                    .Turn = 23,
                                    .List = ListOf<TFDBCReceptury, TShellRecepturyNg>(),
                                    .Card = CardOf<TEReceptury, TShellERecepturyNg>(),
                                    .CanDelete = true,
                                    .Names = {"SELECT nazwa FROM rcng WHERE GUID = ?"},
                                    .SearchFields = "nazwa;symbol_prod_gl"});
});

} // namespace
