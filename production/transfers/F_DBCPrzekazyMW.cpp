#include "F_DBCPrzekazyMW.h"

#include "C_PrzekazyMW.h"
#include "E_PrzekazyMW.h"
#include "crm/contracts/C_ZlecTIP.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "framework/lists/TFGridList.h"
#include "shell/places/TDBPlaces.h"

namespace {

class TFDBCPrzekazyMW : public TFDBChild
{
public:
    explicit TFDBCPrzekazyMW(TShellPrzekazyMW &list) : TFDBChild("FDBCPrzekazyMW", siPrzekazyMW, &list), FList(list)
    {
        EnablePresent(vprNew, false); // a wizard makes them
        FGL()->GL()->SetEmptyText("Zlecenie nie ma przekazów");
    }

protected:
    void InitView() override
    {
        TFDBChild::InitView();
        FOrder.SetZlecGUID(FList.Context.toString());
        SetCaptionSuffix(FOrder.GetCaption());
    }

private:
    TShellPrzekazyMW &FList;
    TZlecTIP FOrder;
};

class TDBPlacesPrzekazyMW : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

protected:
    bool PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode) override
    {
        return mode != omNew && TDBPlaces::PrepareEdit(record, key, mode);
    }
};

TAreaPlaces TransferPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesPrzekazyMW>(
        {.SysId = siPrzekazyMW,
         .Caption = "Przekazy",
         .Icon = "document-send",
         .Right = TransfersRight,
         .List = ListOf<TFDBCPrzekazyMW, TShellPrzekazyMW>(),
         .Card = CardOf<TEPrzekazyMW, TShellE_PrzekazyMW>(),
         .Names = {"SELECT CONCAT_WS(' ', nrwewn, Temat) FROM crm_commisions WHERE GUID = ?"},
         .SearchFields = "nrwewn;Temat"});
});

} // namespace

bool ShowPrzekazyMWList(const QString &caseGUID)
{
    return TPlaces::Place(siPrzekazyMW)->Browse(caseGUID);
}
