#include "D_PlanKont.h"
#include "F_Konta.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "shell/places/TDBPlaces.h"

namespace {

class TFDBCPlanKont : public TFDBChild
{
public:
    explicit TFDBCPlanKont(TDPlanKont &chart) : TFDBChild("ShlShell5600", siPlanKont, &chart) {}
};

class TDBPlacesPlanKont : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

protected:
    bool ShowChoice(TClientDataSetBrowseShell &chart, const TRecordChoice &,
                    const std::function<QString()> &begin) override
    {
        chart.Reopen();
        TFKonta picker(chart);
        picker.findChild<TGridList *>()->SearchText(begin());
        return picker.exec() == mrOk;
    }
};

} // namespace

static TAreaPlaces ChartPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesPlanKont>({.SysId = siPlanKont,
                                   .Caption = "Plan kont",
                                   .Icon = "view-list-tree",
                                   .Right = "PL_SL_PLAN_KONT",
                                   .Menu = amSlowniki,
                                   .Group = "Finanse",
                                   .List = ListOf<TFDBCPlanKont, TDPlanKont>(),
                                   .Names = {"SELECT CONCAT(symbol_fmt, ' - ', nazwa) FROM plankont WHERE symbol = ? "
                                             "ORDER BY Rok DESC LIMIT 1"},
                                   .SearchFields = "symbol_fmt;nazwa"});
});
