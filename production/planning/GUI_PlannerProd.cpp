#include "C_MMZbiorcza.h"
#include "E_PlanToZlecenie.h"
#include "E_PlannerProd.h"
#include "E_Wydruki_ZM.h"
#include "documents/register/C_PlacesSprzedaz.h"
#include "framework/data/Rights.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/kinds/IDocumentPrinter.h"
#include "shell/places/TDBPlaces.h"

namespace {

class TFDBCPlannerProd : public TFDBChild
{
public:
    explicit TFDBCPlannerProd(TShlPlanProdNg &list) : TFDBChild("FDBCPlannerProd", siPlanProd, &list), FList(list)
    {
        EnablePresent(vptDelete);
        SetViews(TShlPlanProdNg::Views());
        FGL()->GL()->SetEmptyText("W tym okresie nie ma planów. Nowy: Ctrl+N");
        AddDetail(FList.Positions, "Detale dla planu produkcjnego");
        const auto any = [&list] { return list.HasRecords(); };
        AddAction({.Caption = "Dodaj do planera z zamówień",
                   .Needs = {PlannerRight, rlCreate},
                   .Execute = [this] { DoNew(); },
                   .Icon = "list-add"});
        AddAction({.Caption = "Buduj zlecenie produkcyjne z planera",
                   .Key = "F10",
                   .Needs = {PlannerRight, rlEdit},
                   .Execute = [this] { BuildOrder(); },
                   .Icon = "run-build",
                   .Enabled = any,
                   .ForOne = true});
        AddAction({.Caption = "Wystaw MM-ke z zamowień na dzień (magazyn)",
                   .Needs = {"opng|rodzaj|MG", rlCreate},
                   .Execute = [this] { TransferPlannedProducts(FList.KeyValueAsString()); },
                   .Icon = "go-next",
                   .Enabled = any,
                   .ForOne = true});
        AddAction({.Caption = "Zachowaj plan w pliku",
                   .Execute = [this] { SaveToFile(); },
                   .Icon = "document-save-as",
                   .Enabled = [&list] { return list.Positions.HasRecords(); }});
        AddAction({.Caption = "Załaduj plan z pliku",
                   .Needs = {PlannerRight, rlCreate},
                   .Execute =
                       [this] {
                           if (const QString plan = ExecutePlanProdWizard(psFile); !plan.isEmpty())
                               FList.LocateKey(plan);
                       },
                   .Icon = "document-open"});
        AddAction({.Caption = "Wydruk kart załadunkowych",
                   .Execute = [this] { ExecuteProductionPrintouts(FList.KeyValueAsString(), "PP_ZALADUNEK"); },
                   .Icon = "document-print",
                   .Visible = CanPrintDocuments,
                   .Enabled = any,
                   .ForOne = true});
        AddAction({.Caption = "Wizard wydruków",
                   .Execute = [this] { ExecuteProductionPrintouts(FList.KeyValueAsString()); },
                   .Icon = "document-print",
                   .Visible = CanPrintDocuments});
    }

protected:
    void DoNew() override
    {
        TFDBChild::DoNew();
        FList.Positions.ReopenKeepPosition();
    }

    void DoEdit() override
    {
        TFDBChild::DoEdit();
        FList.Positions.ReopenKeepPosition();
    }

private:
    void BuildOrder()
    {
        const QString plan = FList.KeyValueAsString();
        if (!MayCreateDocument(dkZlecenieProdukcyjne) || !BuildOrderFromPlan(plan))
            return;
        FList.RefreshRow(plan);
        FList.Positions.ReopenKeepPosition();
    }

    void SaveToFile()
    {
        QString name = FList["Nazwa"]->AsString();
        if (DBScreenApp->SaveFileDialog(name, "xml", "XML format (*.xml)|*.xml"))
            FList.Positions.SaveToXMLFile(name);
    }

    TShlPlanProdNg &FList;
};

/// A new plan begins with the wizard, which also saves it.
class TDBPlacesPlanProd : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra) override
    {
        if (mode != omNew)
            return TDBPlaces::ModifyItem(key, mode, extra);
        const QString plan = ExecutePlanProdWizard();
        if (plan.isEmpty())
            return false;
        if (GetShell()->IsActive())
            GetShell()->LocateKey(plan);
        TDBPlaces::ModifyItem(plan, omEdit, extra);
        return true;
    }

    /// With a goods card: an order for these goods.
    bool Browse(const QVariant &context) override
    {
        if (!context.isValid())
            return TDBPlaces::Browse(context);
        return MayCreateDocument(dkZlecenieProdukcyjne) && BuildOrderForGoods(context);
    }
};

TAreaPlaces PlannerPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesPlanProd>({.SysId = siPlanProd,
                                   .Caption = "Planowanie produkcji",
                                   .Icon = "view-calendar-tasks",
                                   .Right = PlannerRight,
                                   .Menu = amProdukcja,
                                   .Turn = 30,
                                   .List = ListOf<TFDBCPlannerProd, TShlPlanProdNg>(),
                                   .Card = CardOf<TEPlannerProd, TShellEPlanProdNg>(),
                                   .CanDelete = true,
                                   .Names = {"SELECT Nazwa FROM planprodng WHERE GUID = ?"},
                                   .SearchFields = "Nazwa"});
});

} // namespace
