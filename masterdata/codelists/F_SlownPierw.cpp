#include "F_SlownPierw.h"

#include "C_SlownPierw.h"
#include "E_SlownPierw.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TJDBTreeView.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "masterdata/categories/Kategorie.h"
#include "masterdata/dictionaries/C_Slowniki.h"
#include "shell/places/SysIds.h"

TFSlownPierw::TFSlownPierw(TShlSlownik &definitions) : TFDBCSlowniki(definitions)
{
    FFilter.SetShell(&definitions);
    if (GetSysId() == siSlownikiPierwParams)
        FCategory = "ASORTYMENT";
    if (GetSysId() == siAtestyStali)
        FCategory = "ASORTYMENT;Tesmar";
    if (GetSysId() == siSlownikiPierw)
        AddCategories();
    const bool areCategories = GetSysId() == siKatColsName;
    TCommand rename = ForCurrent({"Zmień nazwę słownika",
                                  "F7",
                                  {areCategories ? "Definicja_KatCol_modyfi" : "Definicja_SlowPierw_modyfi", rlEdit},
                                  [this] {
                                      EditSlownikDef(GetSysId(), {"GUID = ?", Shell()->KeyValue()});
                                  },
                                  "edit-rename"});
    rename.Visible = [] { return !TShellESlownPierwDef::OnlyLooks(); };
    AddAction(rename);
}

/// The user stays where he is.
void TFSlownPierw::ReadFolders()
{
    auto folders = SqlWork->OpenClientDataSet("SELECT GUID, ParentGUID, Symbol FROM kategorie_def "
                                              "WHERE Rodzaj_Kat = 'SLOWPRW' AND GUID NOT LIKE 'KategorieKolumnowe%' "
                                              "ORDER BY Path");
    folders->Locate("GUID", FCategory);
    FCategories.SetDataSet(folders.get());
    FFolders = std::move(folders);
}

void TFSlownPierw::Notify(const QString &message, const QVariant &, const QVariant &)
{
    if (message == CATEGORIESCHANGED && FFolders) {
        ReadFolders();
        findChild<TJDBTreeView *>()->expandAll();
    }
}

void TFSlownPierw::AddCategories()
{
    ReadFolders();
    auto *const tree = new TJDBTreeView;
    tree->SetDataSource(&FCategories);
    tree->SetFields("GUID", "ParentGUID", {Field("Symbol")});
    tree->expandAll();
    connect(tree->selectionModel(), &QItemSelectionModel::currentChanged, this, &TFSlownPierw::ShowCategory);
    connect(&FFilter, &TLocalFilterPersist::Cleared, this, [this] { FFolders->First(); });
    connect(tree, &QAbstractItemView::clicked, this, [this] { FocusView(); }); // he types the name of a dictionary next
    auto *const modify = new QAction("Modyfikuj kategorie", tree);
    connect(modify, &QAction::triggered, this, [this] { EditCategories("SLOWPRW", FCategory); });
    tree->addAction(modify);
    tree->setContextMenuPolicy(Qt::ActionsContextMenu);
    auto *const parts = new QSplitter;
    SetClient(parts);
    parts->addWidget(tree);
    parts->addWidget(FGL());
    parts->setSizes({250, 750}); // shares of the width
    FGL()->GL()->SetEmptyText("Brak słowników w tym folderze kategorii!\nWybierz inną kategorię");
}

/// A top folder stands for everything.
void TFSlownPierw::ShowCategory()
{
    const TDataSet *const categories = FCategories.DataSet();
    const bool all = !categories || categories->IsEmpty() || categories->FieldByName("ParentGUID")->AsString() == "ALL";
    FCategory = all ? QString() : categories->FieldByName("GUID")->AsString();
    FFilter.SetActive(!all);
    if (!all) {
        FFilter.SetFilterText(TSqlText("Kategorie LIKE ?", ContainsText(FCategory)));
        FFilter.Caption = "Kategoria: " + categories->FieldByName("Symbol")->AsString();
    }
    FFilter.ApplyToShell();
}

void TFSlownPierw::DoNew()
{
    TPlaces::Place(GetSysId())->ModifyItem({}, omNew, FCategory);
}

/// Category columns are there from the start.
bool TFSlownPierw::GetPresentVisible(TGUIPresentType type) const
{
    const bool mayDefine = GetSysId() != siKatColsName && User->GetLevel("Definicja_SlowPierw_modyfi") >= rlCreate;
    return (type != vprNew || mayDefine) && TFDBCSlowniki::GetPresentVisible(type);
}
