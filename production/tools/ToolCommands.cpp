#include "E_Ilosc_do_cechowania.h"
#include "E_Klonowanie.h"
#include "E_OsobyOdpowPodZlec.h"
#include "E_TOB_Bez_Technologii.h"
#include "E_TOB_ROZWizard.h"
#include "E_Ustaw_Nawy_w_Rysunkach.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "platform/data/TSQLDataSet.h"
#include "production/construction/D_TOB.h"
#include "production/construction/F_DBC_TOB.h"
#include "production/technology/GUI_TOP.h"

static void MarkElements(const QString &caseGUID)
{
    if (ExecuteMarkingQuantities(caseGUID))
        DBPlacesTOP()->CreateMarkingOperations(caseGUID);
}

void TFDBC_TOB::AddToolCommands()
{
    const auto add = [this](const char *caption, const Right &needs, auto work, const QString &menu) {
        AddRowAction({caption, {}, needs, [this, work] { work(FTree.CaseGUID()); }}, menu);
    };
    const auto choose = [this](TMissingPage page) {
        return [this, page] {
            const QString object = ChooseWithoutTechnology(FTree.CaseGUID(), page);
            if (object.isEmpty())
                return;
            FTree.LocateKey(object);
            if (const auto row = SqlWork->OpenQuery({"SELECT GUID, GUID_serii FROM pr_tob WHERE GUID = ?", object});
                !row->IsEmpty() && CanEditTechnology())
                EditTechnologyOf(*row);
        };
    };
    const Right editsTechnology{TechnologyRight, rlEdit}, editsConstruction{ConstructionRight, rlEdit};
    const QString ownMenu = IsTechnology() ? TechnologyMenu : ConstructionMenu;

    add("Klonowanie dokumentacji konstrukcyjnej", {ConstructionRight, rlCreate}, ExecuteCloneTOBWizard, ownMenu);
    add("Klonowanie dokumentacji technologicznej", editsTechnology, ExecuteCloneTOPWizard, TechnologyMenu);
    add("Osoby dokumentacji", IsTechnology() ? editsTechnology : editsConstruction, ExecuteResponsiblePersons, ownMenu);
    AddRowAction({"Pokaż statusy Tob-ów", {}, {}, choose(mpStatuses)}, ownMenu);
    if (IsTechnology()) {
        AddRowAction({"Pokaż TOB-y bez technologii", "F7", {}, choose(mpWithoutTechnology)}, ownMenu);
        add("Cechowanie", editsTechnology, MarkElements, ownMenu);
        add("Transport/LEP/RS na nawy wg. rysunków", editsTechnology, ExecuteHallBays, ownMenu);
        add("Usuń transport z rysunków", editsTechnology, DeleteTransport, ownMenu);
    } else {
        AddRowAction({"Wprowadzenie zmian, rewizji, odstępstw",
                      {},
                      editsConstruction,
                      [this] { ExecuteRevisionWizard(FTree, rmConstruction); }},
                     ownMenu);
    }
}
