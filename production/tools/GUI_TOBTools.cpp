#include "C_NotatnikZapotrzebowanTOB.h"
#include "E_TobFillTowrNg.h"
#include "crm/contracts/C_KontraktyZlecenia.h"
#include "crm/contracts/C_ZlecTIP.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "framework/lists/TFGridList.h"
#include "production/construction/D_TOB.h"
#include "production/construction/FR_TOB.h"
#include "production/construction/GUI_TOB.h"

namespace {

class TFDBCNotatnikZapotrzebowanTOB : public TFDBChild
{
public:
    explicit TFDBCNotatnikZapotrzebowanTOB(TShellNotatnikZapotrzebowanTOB &list)
        : TFDBChild("FDBCNotatnikZapotrzebowanTOB", siNotatnikZapotrzebowanTOB, &list), FList(list)
    {
        ShowAsTobObjects(*FGL());
        FGL()->GL()->SetEmptyText("Wybierz podzlecenie (F9)");
        AddAction({"Wybierz podzlecenie", "F9", {}, [this] { FList.ChooseCase(); }, "document-open"});
        connect(&list, &TShellTOB_::Reopened, this, [this] { ShowCase(); });
    }

protected:
    void InitView() override
    {
        TFDBChild::InitView();
        ShowCase();
    }
    bool GetPresentEnabled(TGUIPresentType type) const override
    {
        return TFDBChild::GetPresentEnabled(type) && (type != vprNew || FList.HasRecords());
    }

private:
    void ShowCase()
    {
        FOrder.SetZlecGUID(FList.CaseGUID());
        SetCaptionSuffix(FOrder.GetCaption());
    }

    TShellNotatnikZapotrzebowanTOB &FList;
    TZlecTIP FOrder;
};

class TENotatnikZapotrzebowanTOB : public TEData
{
public:
    TENotatnikZapotrzebowanTOB() : TEData("ENotatnikZapotrzebowanTOB")
    {
        SetDisplayField("Symbol");
        EnablePresent(vprNew, false);
    }

protected:
    void Describe(TEditorPages &pages) override
    {
        const auto hasOwnQuantity = [this] { return (*this)["Def_Obj"]->AsInteger() != tobSeries; };
        pages.Page("  &1 Dane ogólne  ", Field("Symbol", "&Symbol:").Width(20), Field("Nazwa", "&Nazwa:").Width(50),
                   Field("Ilosc", "&Ilość:").Enabled(hasOwnQuantity), Field("Uwagi", "&Uwagi:").Lines(4));
    }
};

/// The notebook's rows are objects of the construction, and go like those.
class TDBPlacesNotatnik : public TDBPlacesOfTree
{
public:
    using TDBPlacesOfTree::TDBPlacesOfTree;

    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra) override
    {
        return mode == omDelete ? DBPlacesTOB()->ModifyItem(KeyOrCurrent(key), mode, extra)
                                : TDBPlacesOfTree::ModifyItem(key, mode, extra);
    }
    bool DeleteConfirmed(const QVariant &key) override { return DBPlacesTOB()->DeleteConfirmed(KeyOrCurrent(key)); }
};

/// The key is the sub-order that is proposed to the user.
class TDBPlacesTOBFillTowrNg : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

protected:
    bool PrepareEdit(TClientDataSetBrowseShell &groups, const QVariant &key, TOpenMode) override
    {
        groups.Context = key;
        return ChooseFromChoiceList(groups.Context, "P", "Wybierz podzlecenie") && groups.OpenForKey({}, omEdit);
    }
};

TAreaPlaces ConstructionToolPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesNotatnik>({.SysId = siNotatnikZapotrzebowanTOB,
                                   .Caption = "Notatnik zapotrzebowań TOB",
                                   .Icon = "view-pim-notes",
                                   .Right = ConstructionRight,
                                   .List = ListOf<TFDBCNotatnikZapotrzebowanTOB, TShellNotatnikZapotrzebowanTOB>(),
                                   .Card = CardOf<TENotatnikZapotrzebowanTOB, TShellENotatnikZapotrzebowanTOB>(),
                                   .CanDelete = true});
    places.Add<TDBPlacesTOBFillTowrNg>({.SysId = siTOBFillTowrNg,
                                        .Caption = "Uzupełnianie towarów wg asortymentu TOB",
                                        .Icon = "package",
                                        .Right = ConstructionRight,
                                        .Card = CardOf<TETobFillTowrNg, TShellTOBFillTowrNg>()});
});

} // namespace
