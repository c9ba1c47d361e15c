#include "C_ETowary.h"
#include "C_PlacesTowary.h"
#include "C_Towary.h"
#include "E_Towary.h"
#include "F_DBCTowary.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "shell/places/TDBPlaces.h"

namespace {

/// New goods begin in the wizard; the card then shows what it made, or an empty record.
class TGoodsPlace : public TDBPlacesTowary
{
public:
    using TDBPlacesTowary::TDBPlacesTowary;

protected:
    bool EditItem(TClientDataSetBrowseShell &record) override
    {
        // Positions of documents and recipes lead here too.
        if (record.OpenMode() != omNew && !User->IsAdminModeActive() &&
            !User->IsInGroup(record["ugrpGUID"]->AsString())) {
            DBScreenApp->ShowWarning("Ten towar należy do innej grupy dostępu.");
            return false;
        }
        const TGoodsWizardResult made = record.OpenMode() == omNew ? RunGoodsWizard(record) : gwClassic;
        if (made != gwCreated)
            return made == gwClassic && TDBPlacesTowary::EditItem(record);
        TEData::JustMade = record.KeyValue();
        if (GetLevel() >= rlEdit && PrepareEdit(record, TEData::JustMade, omEdit))
            TDBPlacesTowary::EditItem(record);
        return true;
    }
};

} // namespace

static TAreaPlaces GoodsPlaces([](TAreaPlaces &places) {
    places.Add<TGoodsPlace>(
        {.SysId = siTowary,
         .Caption = "Kartoteka towarów i usług",
         .Icon = "package",
         .Right = "towrng|poziom",
         .Menu = amEwidencja,
         .Turn = 13,
         .InPane = true,
         .List = ListOf<TFDBCTowary, TShellTowary>(),
         .Card = CardOf<TETowary, TShellETowary>(),
         .Names = {"SELECT Nazwa FROM TowrNg WHERE GUID = ?", "SELECT symbol FROM TowrNg WHERE GUID = ?"},
         .SearchFields = "symbol;Nazwa"});
});
