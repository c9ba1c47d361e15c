#include "E_SposobyPlatnKontrahWizard.h"

#include <QTableView>

#include "framework/data/Columns.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/editors/TEWizardPersist.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/trees/C_TreeDict.h"

namespace {

class TShlSposobyPlatnKontrah : public TClientDataSetBrowseShell
{
public:
    explicit TShlSposobyPlatnKontrah(const QString &contractor)
    {
        SetupShell(kmList, {}, "KontrGUID;TreeNode");
        Context = contractor;
        DefaultSQL = {
            "SELECT idn, KontrGUID, TreeNode, sposplat, priorytet FROM sposobyplatn_kontrah WHERE KontrGUID = ? "
            "ORDER BY TreeNode DESC",
            contractor};
        FieldDefs() = {Col("TreeNode", "Kategoria towaru").Required(), Col("sposplat", "Sposób płatności").Required(),
                       Col("priorytet", "Priorytet")
                           .Format("###")
                           .Default("0")
                           .Rule("priorytet >= 0 AND priorytet <= 999", "Priorytet to liczba od 0 do 999.")};
        Permissions |= spDelete;
    }

protected:
    void NewRecordHook() override { FieldByName("KontrGUID")->SetValue(Context); }
};

class TESposobyPlatnKontrahWizard : public TEWizardPersist
{
public:
    TESposobyPlatnKontrahWizard(const QString &contractor, const QString &name)
        : TEWizardPersist("ESposobyPlatnKontrahWizard", "Sposoby płatności kontrahenta"), FMethods(contractor)
    {
        FMethods.Reopen();
        AddPage({"Kontrahent: " + name, "Wybór sposobów płatności kontrahenta dla drzewa towarów",
                 Form{Grid(FMethods.DS(),
                           {Lookup("TreeNode", "Kategoria towaru", TShlTreeDict::Paths(TShlTreeDict::Goods)).Width(27),
                            Lookup("sposplat", "Sposób płatności", Lookups::PaymentMethods).Width(18),
                            Field("priorytet", "Priorytet").Width(9)})
                          .Lines(5),
                      Row{Button("Dodaj <Insert>", [this] { FMethods.Append(), FocusGrid(); }),
                          Button("Usuń", [this] { FMethods.ConfirmDelete(), FocusGrid(); }).Enabled([this] {
                              return FMethods.HasRecords();
                          })}}});
    }

protected:
    bool ApplyResult() override
    {
        FMethods.PostIfEditing();
        return FMethods.ApplyChanges();
    }

private:
    void FocusGrid() { findChild<QTableView *>()->setFocus(); }

    TShlSposobyPlatnKontrah FMethods;
};

} // namespace

bool EditContractorPaymentMethods(const QString &contractor, const QString &name)
{
    return TESposobyPlatnKontrahWizard(contractor, name).Execute();
}
