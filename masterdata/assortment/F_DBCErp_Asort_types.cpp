#include "F_DBCErp_Asort_types.h"

#include "C_Asortyment.h"
#include "FR_Asortyment.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "masterdata/dictionaries/E_EditRecord.h"

namespace {

/// The items of a folder: all of them above, the fields of the current one below.
class TEAsortymentTypes : public TEEditRecord
{
public:
    TEAsortymentTypes(TShellEAsortyment &items, bool ofFolder) : TEEditRecord(items), FOfFolder(ofFolder)
    {
        HasOwnRows = true;
        SetCaption("Edycja pozycji asortymentu");
        resize(fontMetrics().averageCharWidth() * 140, fontMetrics().height() * 40);
        EnablePresent(vptDelete);
        Menu("&Dane")->addAction(StandardAction(this, vptDelete));
    }

protected:
    void Describe(TEditorPages &pages) override
    {
        pages.Page("  &1 Dane ogólne  ", Grid(DS()).ReadOnly().Lines(10), Fields());
    }

    /// Whoever opens a folder has chosen none of its items yet.
    void AfterFormShow() override
    {
        TEEditRecord::AfterFormShow();
        if (FOfFolder && Mode() != emNew)
            Tables().first()->setFocus();
    }

private:
    const bool FOfFolder;
};

} // namespace

TFDBCErp_Asort_types::TFDBCErp_Asort_types(TShellAsortymentFolders &folders)
    : TFDBCSlowniki(folders), FFolders(folders), FAssortment(new TFRAsortyment(folders))
{
    SetClient(FAssortment);
    FGL()->hide(); // prints the folders
    for (QAbstractItemView *const view : {static_cast<QAbstractItemView *>(FAssortment->Tree()),
                                          static_cast<QAbstractItemView *>(FAssortment->Items()->GL())})
        connect(view, &QAbstractItemView::doubleClicked, this, [this] { Activate(); });
    AddAction({.Caption = "Edytuj strukturę grup",
               .Execute = [this] { TPlaces::Place(GetSysId())->ModifyItem(Shell()->KeyValue(), omEdit); },
               .Icon = "view-list-tree",
               .Enabled = [this] { return Shell()->HasRecords(); }});
}

IDBGUIViewer *TFDBCErp_Asort_types::MainViewer()
{
    return FAssortment->Items();
}

void TFDBCErp_Asort_types::FocusView()
{
    FAssortment->Tree()->setFocus();
}

void TFDBCErp_Asort_types::DoNew()
{
    EditItems(true);
}

void TFDBCErp_Asort_types::DoEdit()
{
    EditItems(false);
}

void TFDBCErp_Asort_types::EditItems(bool isNew)
{
    FAssortment->ShowItems();
    TShellEAsortyment items(&FFolders);
    items.Reopen();
    if (!items.OpenForKey(FFolders.Items.KeyValue(), isNew || !items.HasRecords() ? omNew : omEdit))
        return;
    TEAsortymentTypes card(items, FAssortment->Tree()->hasFocus());
    card.SetNavigateList(&FFolders.Items);
    if (card.OpenRecord(items))
        FFolders.Items.LocateKey(items.KeyValue());
}
