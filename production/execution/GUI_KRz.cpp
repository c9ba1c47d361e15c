#include "D_KRz.h"
#include "E_KRz.h"
#include "F_DBCKRz.h"
#include "framework/data/Rights.h"
#include "shell/places/TDBPlaces.h"

namespace {

/// New cards are issued by a wizard, many at a time.
class TDBPlacesKRz : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra) override
    {
        if (mode != omNew)
            return TDBPlaces::ModifyItem(key, mode, extra);
        return CheckOperation(roNew, GetLevel(), ExecutionCardsRight) && ExecuteKRzWizard();
    }
};

} // namespace

static TAreaPlaces ExecutionPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesKRz>({.SysId = siKRz,
                              .Caption = "Karty realizacji pracy",
                              .Icon = "task-complete",
                              .Right = ExecutionCardsRight,
                              .Menu = amProdukcja,
                              .Turn = 41,
                              .InPane = true,
                              .List = ListOf<TFDBCKRz, TShellKRz>(),
                              .Card = CardOf<TEKRz, TShellEKRzNg>(),
                              .CanDelete = true,
                              .Names = {"SELECT CONCAT_WS(' ', NrWewn, Opis) FROM pr_krng WHERE GUID = ?"},
                              .SearchFields = "NrWewn;NrPodZlec"});
});
