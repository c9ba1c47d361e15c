#include <QComboBox>

#include "C_SprzedZysk.h"
#include "framework/forms/SidePanels.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "framework/lists/TFGridList.h"
#include "masterdata/contractors/C_PlacesKontrahent.h"
#include "shell/places/TDBPlaces.h"

namespace {

/// The profit on sales, with a view for each grouping. From all sales it leads to those of one group.
class TFDBCSprzedZysk : public TFDBChild
{
public:
    explicit TFDBCSprzedZysk(TSprzedZyskShell &profit)
        : TFDBChild("FDBCSprzedZysk", siSprzedZysk, &profit), FProfit(profit)
    {
        SetViews(TSprzedZyskShell::Views());
        FGL()->OnLayoutChanged = [this] { FProfit.ApplyGroupingLayout(); };
        FGL()->OnGetCellParams = [this](TCellParams &cell) {
            if (FProfit["Zysk"]->AsDecimal() < 0)
                cell.Color = Qt::red;
        };
        FGL()->GL()->SetInactiveText("Zestawienie nie zostało sporządzone. Klawisz F5 je odczytuje.");
        FProfit.FollowColumnsOf(*FGL());
        if (profit.Context.isNull())
            AddDetailsCommand();
        else
            ShowOneGroup();
    }

protected:
    void InitView() override
    {
        TFChild::InitView();
        FProfit.IsActive() ? ComeBack() : FProfit.OpenIfClosed(true);
    }

private:
    void AddDetailsCommand()
    {
        QAction *const details = AddAction(
            {.Caption = "Pokaż szczegóły...",
             .Key = "F7",
             .Execute = [this] { ShowSalesProfit(TProfitGrouping(FProfit.GetOpenParam()), FProfit.KeyValue()); },
             .Icon = "zoom-in",
             .Enabled = [this] { return FProfit.HasRecords(); }});
        ToolBar()->addAction(details);
        Tasks()->AddTaskButtons({details});
    }
    void ShowOneGroup()
    {
        SetCaptionSuffix(FProfit.ProfitFilterCaption());
        FProfit.SetOpenParam(FProfit.FirstGrouping(), false);
        findChild<QComboBox *>("Views")->setCurrentIndex(FProfit.GetOpenParam());
    }

    TSprzedZyskShell &FProfit;
};

class TDBPlacesSprzedZysk : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// Shows the profit on a contractor, or on goods.
    void ExecuteCommand(const QVariant &key, int command) override
    {
        ShowSalesProfit(command == ccProfit ? pgContractor : pgGoods, key);
    }
};

} // namespace

static TAreaPlaces ProfitPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesSprzedZysk>({.SysId = siSprzedZysk,
                                     .Caption = "Zysk ze sprzedaży",
                                     .Icon = "office-chart-bar",
                                     .Right = "Pole_Zysk_visible",
                                     .Menu = amEwidencja,
                                     .Turn = 42,
                                     .List = ListOf<TFDBCSprzedZysk, TSprzedZyskShell>()});
});
