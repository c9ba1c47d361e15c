#include "E_TOBTOP_Status_Wizard.h"
#include "E_TimesWizards.h"
#include "GUI_TOP.h"
#include "framework/props/IUser.h"
#include "production/construction/D_TOB.h"
#include "production/construction/F_DBC_TOB.h"

void TFDBC_TOB::AddOperationCommands()
{
    const Right mayChange{IsTechnology() ? TechnologyRight : ConstructionRight, rlEdit};
    AddRowAction({"Zmień status",
                  {},
                  mayChange,
                  [this] { ExecuteStatusWizard(Current().GUID(), IsTechnology() ? smTechnology : smConstruction); },
                  "task-complete"});
    if (!IsTechnology())
        return;
    const auto add = [&](const char *caption, const std::function<void()> &execute) {
        AddRowAction({caption, {}, mayChange, execute}, TechnologyMenu);
    };
    add("Operacje wskaźnikowe", [this] { DBPlacesTOP()->EditIndicatorOperations(FTree.CaseGUID()); });
    add("Pokrycia / malowanie", [this] { DBPlacesTOP()->EditCoatingOperations(FTree.CaseGUID()); });
    add("Ustawienie TPZ dla opercji", [this] { ExecuteZmianyTPZWizard(FTree.CaseGUID()); });
    add("Przeszacuj godziny technologiczne", [this] { ExecutePrzeliczZlecenieWizard(Current().GUID()); });
}
