#include "E_Receptury.h"
#include "FR_RecepturyTree.h"
#include "framework/data/Columns.h"
#include "framework/data/RowKeys.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/JClasses.h"
#include "masterdata/C_Attachments.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/E_EditRecord.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"
#include "reports/print/TRAutoPresentRep.h"
#include "shell/places/TDBPlaces.h"

namespace {

class TFDBCReceptury : public TFDBChild
{
public:
    explicit TFDBCReceptury(TShellRecepturyNg &list) : TFDBChild("FDBCReceptury", siReceptury, &list), FList(list)
    {
        SetViews({"Wszystkie receptury", "Aktywne receptury", "Nieaktywne receptury"});
        FGL()->GL()->SetEmptyText("Nie ma jeszcze receptur. Nowa: Ctrl+N");
        FGL()->OnGetCellParams = [&list](TCellParams &cell) {
            if (list["nieaktywna"]->AsInteger() != 0)
                cell.Color = Qt::gray;
        };
        const auto any = [&list] { return list.HasRecords(); };
        AddAction({.Caption = "Struktura receptury",
                   .Execute = [this] { ShowRecipeStructure(FList.KeyValueAsString(), FList["nazwa"]->AsString()); },
                   .Icon = "distribute-graph-directed",
                   .Enabled = any});
        AddAction({.Caption = "Dokumenty receptury",
                   .Key = "Ctrl+O",
                   .Execute = [this] { ShowAttachments("rcng", FList.KeyValueAsString()); },
                   .Icon = "mail-attachment",
                   .Visible = CanSeeAttachments,
                   .Enabled = any});
        const Right reckons{RecipesRight, rlEdit};
        AddAction({.Caption = "Kalkulacja receptury",
                   .Needs = reckons,
                   .Execute = [this] { Reckon({FList.KeyValue()}); },
                   .Icon = "accessories-calculator",
                   .Enabled = any},
                  "Kalkulacja");
        AddAction({.Caption = "Kalkulacja wszystkich receptur",
                   .Needs = reckons,
                   .Execute = [this] { Reckon(ShownKeysOf(FList)); },
                   .Icon = "accessories-calculator",
                   .Enabled = any},
                  "Kalkulacja");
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
        if (FList.HasRecords())
            RAutoPresentRep->PresentObject("CALL_RECEPTURY", FList.KeyValue(), {}, {}, {},
                                           TPresentMode(PrintKindToReportMode(kind)));
    }

private:
    static constexpr int RecipeReport = 20;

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

    /// One that still has items stays.
    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra) override
    {
        if (mode == omDelete &&
            SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT 1 FROM rcpo WHERE idnNG = ?)", KeyOrCurrent(key)})) {
            DBScreenApp->ShowWarning(
                "Receptura ma składniki: usuń je najpierw, albo oznacz recepturę jako nieaktywną.");
            return false;
        }
        return TDBPlaces::ModifyItem(key, mode, extra);
    }
};

TDictionary Departments()
{
    return {.SysId = siWydzialyZmianyProd,
            .Caption = "Wydziały i zmiany produkcyjne",
            .Group = "Produkcja",
            .Icon = "group",
            .Right = "PR_WYDZIALY_I_ZM_PROD",
            .Select = "SELECT * FROM wydzialy_produkcyjne",
            .Key = "Idn",
            .Order = "symbol",
            .Columns = {Col("symbol", "Symbol wydziału/zmiany", 14).Required(),
                        Col("Nazwa", "Nazwa wydziału/zmiany", 40).Required(), Col("analityka", "Analityka", 14)}};
}

/// Cards of goods that people and machines take instead of a warehouse. The price of the last purchase is the one that
/// evidence shows.
TDictionary Rates()
{
    return {.SysId = siProdRobociznaMedia,
            .Caption = "Robocizna i media",
            .Group = "Produkcja",
            .Icon = "player-time",
            .Right = "PR_SKLADNIKI",
            .Select = "SELECT * FROM TowrNg WHERE usluga IN (6, 7) AND deleted = 0",
            .Key = "GUID",
            .Order = "Nazwa",
            .Deleted = "deleted",
            .Columns = {Col("symbol", "Symbol", 16).Required(),
                        Col("Nazwa", "Nazwa", 44).Required().Default("'(nowa)'"),
                        Price("cenazkpnet", "Cena").OnChange([](TField *price) {
                            price->DataSet()->FieldByName("cenaewid")->SetValue(price->Value());
                        }),
                        Price("cenaewid", "Cena ewid").ReadOnly(),
                        Col("usluga", "Typ karty", 12).OneOf({"Robocizna", "Energia"}, {"6", "7"}).Default("6"),
                        Unseen("vat").Default("15"), Unseen("jednostka").Default("3"), Unseen("opis")},
            .Fields = [](TEEditRecord &card) {
                return Form{Field("symbol", "&Symbol:").Required(),
                            Field("Nazwa", "&Nazwa:").Wide().Required(),
                            Lookup("jednostka", "&Jednostka:", Lookups::Units)
                                .Width(12)
                                .Choose(card.FromPlace(siJednostki, "jednostka", "Wybierz jednostkę")),
                            Field("cenazkpnet", "Ostatnia cena nabycia w PLN:").Width(12),
                            Field("usluga", "&Typ karty:").Choices({{6, "Robocizna"}, {7, "Energia"}}),
                            Field("opis", "Opis:").Lines(3)};
            }};
}

TAreaPlaces RecipePlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesReceptury>({.SysId = siReceptury,
                                    .Caption = "Receptury",
                                    .Icon = "view-list-tree",
                                    .Right = RecipesRight,
                                    .Menu = amProdukcja,
                                    .List = ListOf<TFDBCReceptury, TShellRecepturyNg>(),
                                    .Card = CardOf<TEReceptury, TShellERecepturyNg>(),
                                    .CanDelete = true,
                                    .Names = {"SELECT nazwa FROM rcng WHERE GUID = ?"},
                                    .SearchFields = "nazwa;symbol_prod_gl"});
    places.Add(DictionaryPlace(Departments()));
    places.Add(DictionaryPlace(Rates()));
});

} // namespace
