#include "GUI_TOB.h"

#include "D_TOB.h"
#include "F_DBC_TOB.h"
#include "framework/data/Rights.h"

void TDBPlacesOfTree::GoToItem(const QVariant &key)
{
    if (!CheckOperation(roOther, GetLevel(), GetShell()->RightName))
        return;
    auto &tree = static_cast<TShellTOB_ &>(*GetShell());
    const QString caseGUID = CaseOfObject(key.toString());
    tree.ShowCase(caseGUID.isEmpty() ? key.toString() : caseGUID);
    AppCenter->ExecuteSysId(GetSysId());
    tree.LocateKey(key);
}

bool TDBPlacesTOB::EditTOBTree(const QString &, const QString &)
{
    return false;
}
bool TDBPlacesTOB::EditTOPTree(const QString &, const QString &)
{
    return false;
}

TDBPlacesTOB *DBPlacesTOB()
{
    return static_cast<TDBPlacesTOB *>(TPlaces::Place(siTOB));
}

static TAreaPlaces ConstructionPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesTOB>({.SysId = siTOB,
                              .Caption = "Dokumentacja konstrukcyjna",
                              .Icon = "draw-cuboid",
                              .Right = ConstructionRight,
                              .Menu = amProdukcja,
                              .InPane = true,
                              .List = ListOf<TFDBC_TOB, TShellTOB_>(tvConstruction),
                              .Names = {"SELECT CONCAT_WS(' ', Symbol, Nazwa) FROM pr_tob WHERE GUID = ?"},
                              .SearchFields = "Symbol;Nazwa"});
});
