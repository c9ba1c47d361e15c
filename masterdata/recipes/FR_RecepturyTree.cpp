#include "FR_RecepturyTree.h"

#include <QVBoxLayout>

#include "C_Receptury.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/Later.h"
#include "platform/forms/TFormDialog.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

TFRRecepturyTree::TFRRecepturyTree() : FList(new TFRGridView("FGL_TVSupport_RecepturyTree"))
{
    const auto worth = [](TColumnDef column) { return column.Needs(WorthRights); };
    FRows.SetupShell(kmList, {}, "Id");
    FRows.FieldDefs() = {Col("TowrSymb", "Symbol pozycji", 20),
                         Col("Towar", "Produkt/Surowiec", 38),
                         Col("IloscStr", "Ilość surowca", 14).Align(taRightJustify),
                         Col("IloscStrPlus", "Ilość produktu", 14).Align(taRightJustify),
                         Quantity("ilosc", "Ilość").Format("#,##0.####").Hidden(),
                         Col("JednostkaStr", "Jednostka", 8).Hidden(),
                         Col("przychod", "Przychód", 7).OneOf({"-", "+"}).Hidden(),
                         worth(Price("cena_kalulacyjna", "Cena kalk.")),
                         worth(Money("WyliczonaWart", "Wartość")),
                         Col("Nazwa", "Nazwa podreceptury", 26),
                         Col("MagazynStr", "Magazyn", 24),
                         Col("wydzialStr", "Wydział", 14),
                         Unseen("ParentId"),
                         Unseen("idnng_merge")};
    FList->SetTree("Id", "ParentId");
    FList->SetShell(&FRows);
    FList->Title = "Struktura receptury";
    FList->GL()->SetEmptyText("Receptura nie ma jeszcze składników");
    FList->OnRefresh = [this] { Reload(); };
    FList->OnGetCellParams = [](TCellParams &cell) {
        const TDataSet &row = *cell.Field->DataSet();
        cell.Bold = row["przychod"]->AsInteger() != 0;
        cell.Italic = !row["idnng_merge"]->AsString().isEmpty();
    };
    FList->AddMenuActions({new TActionCore(
        this, {.Caption = "Edytuj tę recepturę",
               .Execute = [this] { OpenComponent(); },
               .Icon = "document-edit",
               .Enabled = [this] { return FRows.HasRecords() && !FRows["idnng_merge"]->AsString().isEmpty(); }})});
    const auto isTree = [this] { return FView != 0; };
    const auto seesWorth = [] { return HasRights(WorthRights); };
    FBar = new TFormView(Form{
        Row{Input(FQuantity, "   Ilość produktu: ").Format("#,##0.####").Width(10).OnChange([this] { Reload(); }),
            Input(FView, "Widok:").Choices({{0, "Pokazuj listę grupowania"}, {1, "Pokazuj drzewo"}}).OnChange([this] {
                FList->SetViewKind(TFRGridView::TViewKind(FView));
            }),
            Button("Rozwinięcie składowów", [this] { FList->GL()->Model()->SetOpenLevels(50); }).Visible(isTree),
            Button("Zwinięcie składowów", [this] { FList->GL()->Model()->SetOpenLevels(0); }).Visible(isTree)},
        Row{Text([this] { return "Receptura: " + FName; }),
            Text([this] { return "Wartość kalk: " + FormatNumber(MoneyFormat, FWorth); }).Visible(seesWorth)}});
    auto *const layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(FBar);
    layout->addWidget(FList, 1);
    setMinimumHeight(fontMetrics().height() * 18);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

TFRRecepturyTree::~TFRRecepturyTree()
{
    delete FList; // before its rows
}

void TFRRecepturyTree::ShowRecipe(const QString &recipe)
{
    FRecipe = recipe;
    FIsStale = true;
    if (isVisible())
        Reload();
}

void TFRRecepturyTree::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    Later(this, [this] {
        if (FIsStale)
            Reload();
    });
}

void TFRRecepturyTree::Reload()
{
    FIsStale = false;
    const auto recipe = SqlWork->OpenQuery({"SELECT nazwa, wartosc_kalkulacyjna FROM rcng WHERE GUID = ?", FRecipe});
    FName = recipe->IsEmpty() ? QString() : recipe->FieldByName("nazwa")->AsString();
    FWorth = recipe->IsEmpty() ? TDecimal() : recipe->FieldByName("wartosc_kalkulacyjna")->AsDecimal();
    FBar->Refresh();
    FRows.DefaultSQL = {"CALL pr_receptury_tools('rcng.SELECT.Tree', ?, ?, '', '', '', '', '')", FRecipe,
                        FQuantity.ToString()};
    FRows.Reopen();
    FList->GL()->Model()->SetOpenLevels(50);
}

void TFRRecepturyTree::OpenComponent()
{
    if (TPlaces::Place(siReceptury)->ModifyItem(FRows["idnng_merge"]->Value(), omEdit))
        Reload();
}

void ShowRecipeStructure(const QString &recipe)
{
    TFormDialog window("Struktura receptury");
    window.setObjectName("EStrukturaReceptury");
    auto *const tree = new TFRRecepturyTree;
    tree->setMinimumWidth(window.fontMetrics().averageCharWidth() * 190);
    window.SetForm(Form{Control(tree)});
    window.View()->EnterMovesOn = true; // Enter after a typed quantity shows what it takes
    window.AddButton("OK", mrOk);
    tree->ShowRecipe(recipe);
    window.exec();
}
