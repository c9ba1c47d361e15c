#include "E_LicznikiHR.h"

#include "C_LicznikiHR.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "framework/props/IUser.h"
#include "platform/forms/TDataSetModel.h"
#include "platform/forms/TFormDialog.h"

namespace {

class TELicznikiHR : public TFormDialog
{
public:
    TELicznikiHR()
        : TFormDialog("Liczniki aktywności osób"), FTree(new TFRGridView("ELicznikiHRTree")),
          FCounters(new TFRGridView("ELicznikiHR"))
    {
        setObjectName("ELicznikiHR");
        const int line = fontMetrics().height();
        FTree->SetTree("guid", "parentguid");
        FTree->SetShell(&FPersons);
        FTree->SetToolsVisible(false);
        FTree->SetTitle("Dla poszczególnych osób i grup");
        FTree->SetTitleVisible(true);
        FTree->setMinimumSize(line * 17, line * 24);
        FTree->OnGetCellParams = [this](TCellParams &cell) {
            const bool isPerson = FPersons["ImgIdx"]->AsInteger() != 0;
            cell.Icon = QIcon::fromTheme(isPerson ? "user-identity" : "system-users");
        };
        FCounters->SetShell(&FMonths);
        FCounters->setMinimumSize(line * 42, line * 24);
        FCounters->GL()->SetInactiveText("Kliknij \"Naliczaj\" aby uzyskać zestawienie liczników.");
        FCounters->GL()->SetEmptyText("Te osoby nie zmieniały żadnych zdarzeń.");
        FCounters->SetTitle(Title());
        SetForm(Form{Row{Control(FTree), Control(FCounters)}});
        AddButton("&Zamknij", 2)->setDefault(false);
        AddSideButton(
            "&Naliczaj", [this] { Count(); }, "office-chart-bar");
        AddSideButton(
            "&Podgląd raportu", [this] { Preview(); }, "document-print-preview");
        connect(FTree->GL(), &QAbstractItemView::doubleClicked, this, [this] { Count(); });
        FPersons.Reopen();
        FTree->GL()->Model()->SetOpenLevels(1);
        FTree->GL()->setFocus();
    }

private:
    static QString Title()
    {
        return User->IsAdminModeActive() ? "Liczniki aktywności osób"
                                         : "Liczniki aktywności osób w zdarzeniach, z którymi jesteś związany";
    }
    void Count()
    {
        FMonths.Group = FPersons["guid"]->AsString();
        FMonths.Reopen();
        // One person is known by his place in the tree.
        FMonths["osoba"]->SetVisible(FPersons["ImgIdx"]->AsInteger() == 0);
        FCounters->GL()->setFocus();
    }
    void Preview()
    {
        Count();
        FCounters->PrintDataSet(Title(), pkPreview, FPersons["OsobaGrupa"]->AsString());
    }

    TShellOsobyTree FPersons;
    TShellLicznikiHR FMonths;
    TFRGridView *const FTree, *const FCounters;
};

} // namespace

void ExecuteLicznikiHR()
{
    TELicznikiHR().exec();
}
