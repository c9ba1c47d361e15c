#include "E_TOP_Obun.h"
#include "F_DBCTob_Obun.h"
#include "crm/contracts/C_KontraktyZlecenia.h"
#include "framework/props/JClasses.h"
#include "shell/places/TDBPlaces.h"

namespace {

/// The extra value is the sub-order; a new card asks for it when there is none.
class TDBPlacesObun : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra) override
    {
        if (mode != omDelete)
            return TDBPlaces::ModifyItem(key, mode, extra);
        return DBScreenApp->AskYesNo(
                   "Czy na pewno chcesz usunąć tą pozycje.\n\n" + GetDisplayText(KeyOrCurrent(key), 0), false) &&
               DeleteConfirmed(key);
    }

    bool DeleteConfirmed(const QVariant &key) override { return DeleteDeviationCard(KeyOrCurrent(key).toString()); }

protected:
    bool PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode) override
    {
        if (mode == omNew && record.Context.toString().isEmpty() &&
            !ChooseFromChoiceList(record.Context, "P", "Wybierz podzlecenie"))
            return false;
        return TDBPlaces::PrepareEdit(record, key, mode);
    }
};

TAreaPlaces DeviationPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesObun>({.SysId = siObun,
                               .Caption = "Odstępstwa",
                               .Icon = "emblem-warning",
                               .Right = DeviationsRight,
                               .List = ListOf<TFDBCTob_Obun, TShell_Obun>(),
                               .Card = CardOf<TETOP_Obun, TShellE_Obun>(),
                               .CanDelete = true,
                               .Names = {"SELECT CONCAT_WS(' ', nr_zmiany, Nazwa) FROM pr_tob WHERE GUID = ?"},
                               .SearchFields = "nr_zmiany;Nazwa"});
});

} // namespace
