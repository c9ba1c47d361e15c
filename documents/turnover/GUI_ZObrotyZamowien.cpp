#include <QComboBox>

#include "C_PlacesZObrotyZamowien.h"
#include "C_ZObrotyZamowien.h"
#include "F_DBCZObrotyTowaru.h"
#include "framework/data/Rights.h"
#include "framework/forms/SidePanels.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IEventLog.h"
#include "masterdata/goods/C_PlacesTowary.h"

namespace {

/// The order turnover, with the documents that have realised the current position below it.
class TFDBCZObrotyZamowien : public TFDBChild
{
public:
    explicit TFDBCZObrotyZamowien(TShellZObrotyZamowien &list)
        : TFDBChild("FDBCZObrotyZamowien", siObrotyZamowien, &list), FList(list)
    {
        SetViews(TShellZObrotyZamowien::Views());
        Tasks()->setToolTip("Kartoteka zawierająca obroty zamówień. ");
        FList.FollowColumnsOf(*FGL());
        AddDetail(FList.Realised, "Pozycje zamówień, korekt itp.");
        const auto goesTo = [this](const char *caption, const char *icon, int place, const char *column) {
            return AddAction(GoesFrom(*this, caption, icon, place, column));
        };
        Tasks()->AddExtraButtons(
            {goesTo("Przejdź do zamówienia", "view-calendar-tasks", siZamowienia, "idnNG"),
             goesTo("Przejdź do karty towaru", "package", siTowary, "idntowr"),
             goesTo("Przejdź do karty kontrahenta", "view-pim-contacts", siKontrahent, "kontrGUID")});
        AddAction({.Caption = "Pokaż LOG systemowy dla tej operacji",
                   .Execute = [this] { EventLog->ShowLog(siZamowienia, FList["idnNG"]->AsString()); },
                   .Icon = "view-history",
                   .Visible = [] { return EventLog != nullptr; },
                   .Enabled = [this] { return FList.HasRecords(); }});
        auto *const views = ToolBar()->findChild<QComboBox *>("Views"); // the main window takes the bar over
        connect(&FList, &TShellZObrotyZamowien::Reopened, views,
                [this, views] { views->setCurrentIndex(FList.GetOpenParam()); });
    }

protected:
    void InitView() override
    {
        TFDBChild::InitView();
        FList.ReadShownColumns();
    }

private:
    TShellZObrotyZamowien &FList;
};

} // namespace

void TDBPlacesZObrotyZamowien::ExecuteCommand(const QVariant &key, int command)
{
    if (command >= TDBPlacesTowary::GoodsStatements)
        ShowForGoods(key.toString(), true);
    else
        ShowForContractor(key.toString(), true);
}

void TDBPlacesZObrotyZamowien::ShowForContractor(const QString &contractor, bool modal)
{
    Show("cdsZObrotyZamowienKontrah", contractor, {}, otAll, modal);
}

void TDBPlacesZObrotyZamowien::ShowForGoods(const QString &goods, bool modal, int view)
{
    Show("cdsZObrotyZamowienTowar", {}, goods, view, modal);
}

void TDBPlacesZObrotyZamowien::ShowForGoodsAndContractor(const QString &goods, const QString &contractor, bool modal)
{
    Show("cdsZObrotyZamowien", contractor, goods, otAll, modal);
}

void TDBPlacesZObrotyZamowien::Show(const QString &filtersId, const QString &contractor, const QString &goods, int view,
                                    bool modal)
{
    if (!CheckOperation(roOther, GetLevel(), "Obroty_Zamowien"))
        return;
    if (!modal) {
        AppCenter->ExecuteSysId(GetSysId()); // first: a window that opens reads the view that it had
        return static_cast<TShellZObrotyZamowien &>(*GetShell()).ShowFor(contractor, goods, view);
    }
    TShellZObrotyZamowien list(filtersId);
    list.RememberFilters();
    list.ShowFor(contractor, goods, view);
    TFDBCZObrotyZamowien window(list);
    window.MakeChooser([&] { list.First(); });
    window.SetStoredId("cdsZObrotyZamowienModal");
    ShowDBChildModal(window, TFDBChild::dmClose);
}

static TAreaPlaces OrderTurnoverPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesZObrotyZamowien>({.SysId = siObrotyZamowien,
                                          .Caption = "Obroty zamówień",
                                          .Icon = "office-chart-bar",
                                          .Right = "Obroty_Zamowien",
                                          .Menu = amEwidencja,
                                          .Turn = 41,
                                          .InPane = true,
                                          .List = ListOf<TFDBCZObrotyZamowien, TShellZObrotyZamowien>(),
                                          .SearchFields = "towrnazwa;towrsymb"});
});
