#include "GUI_TOP.h"

#include "E_DefTOPOperWizard.h"
#include "E_TOP.h"
#include "framework/props/JClasses.h"
#include "production/construction/D_TOB.h"
#include "production/construction/F_DBC_TOB.h"

bool TDBPlacesTOP::PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode)
{
    return mode != omNew && TDBPlacesOfTree::PrepareEdit(record, key, mode);
}

void TDBPlacesTOP::EditIndicatorOperations(const QString &caseGUID)
{
    const QString root = GetTOBForCase(caseGUID);
    if (!root.isEmpty() && ExecuteDefTOPOperWizard(caseGUID))
        ModifyItem(root, omEdit);
}

void TDBPlacesTOP::EditCoatingOperations(const QString &caseGUID)
{
    const QString root = GetTOBForCase(caseGUID);
    if (root.isEmpty())
        return;
    SaveTechnology({TSqlText("CALL pr_TOP_WSK_Create_MH_MR(?)", caseGUID)});
    ModifyItem(root, omEdit);
}

void TDBPlacesTOP::CreateMarkingOperations(const QString &caseGUID)
{
    SaveTechnology({TSqlText("CALL pr_TOP_WSK_Create_RC(?)", caseGUID)});
    DBScreenApp->ShowInfo("Operacje cechowania dla elementów zostały utworzone na nowo.");
}

TDBPlacesTOP *DBPlacesTOP()
{
    return static_cast<TDBPlacesTOP *>(TPlaces::Place(siTOP));
}

static TAreaPlaces TechnologyPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesTOP>({.SysId = siTOP,
                              .Caption = "Dokumentacja technologiczna",
                              .Icon = "tools",
                              .Right = TechnologyRight,
                              .Menu = amProdukcja,
                              .Turn = 21,
                              .InPane = true,
                              .List = ListOf<TFDBC_TOP, TShellTOB_>(tvTechnology),
                              .Card = CardOf<TETOP, TShellETOB_TOP>(),
                              .Names = {"SELECT CONCAT_WS(' ', Symbol, Nazwa) FROM pr_tob WHERE GUID = ?"},
                              .SearchFields = "Symbol;Nazwa"});
});
