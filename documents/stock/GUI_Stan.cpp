#include "C_Stan.h"
#include "C_StockRows.h"
#include "C_StockTurnover.h"
#include "F_DBCStan.h"
#include "shell/places/TDBPlaces.h"

namespace {

/// What there is to say of the place of a statement.
struct TStockEntry
{
    int SysId;
    QString Caption;
    QString WindowName;
    QString GoodsField;
    QStringList Views;
    const char *Right = "towrng|poziom";
    TAppMenu Menu = amEwidencja;
};

const QString StockMenu = "Zestawienia magazynowe";

template <class TShell>
TPlace StatementPlace(const TStockEntry &entry)
{
    const auto newWindow = [entry](TClientDataSetBrowseShell &statement) -> TFDBChild * {
        return new TFDBCStockStatement(entry.WindowName, entry.SysId, static_cast<TShell &>(statement),
                                       entry.GoodsField, entry.Views);
    };
    return {.SysId = entry.SysId,
            .Caption = entry.Caption,
            .Icon = "view-list-details",
            .Right = entry.Right,
            .Menu = entry.Menu,
            .Group = StockMenu,
            .List = {[] { return std::make_shared<TShell>(); }, newWindow}};
}

} // namespace

static TAreaPlaces StockPlaces([](TAreaPlaces &places) {
    places.Add(StatementPlace<TShellAktualnyrStanWyborMag>(
        {siStany, "Aktualny stan magazynów... ", "FDBCAktualnyrStanWyborMag", "GUID", StockViews()}));
    places.Add({.SysId = siStanyMinimalne,
                .Caption = "Stany i minima w magazynach",
                .Icon = "view-list-details",
                .Right = "towrng|poziom",
                .Menu = amEwidencja,
                .Group = StockMenu,
                .List = ListOf<TFDBCStockRows, TShlStockRows>(),
                .SearchFields = "symbol;nazwa"});
    places.Add(StatementPlace<TShellAktualnyrStanWyborMagWgDrzewa>(
        {siStanWgDrzewa, "Aktualny stan wg drzewa towarów", "FDBCStanWgDrzewa"}));
    places.Add(StatementPlace<TShellAll>(
        {siStanAll, "Obroty i stan na dzień", "FDBCStanAll", "idntowr", StockViews(), "Obroty_Towaru"}));
    places.Add(StatementPlace<TShellLista>({siStanLista, "Obroty i stan na dzień wg magazynów", "FDBCStanLista",
                                            "idntowr", StockViews(), "Obroty_Towaru"}));
    places.Add(StatementPlace<TMinusyNaDzienShell>({siMinusyNaDzien,
                                                    "Stany ujemne dzień po dniu",
                                                    "FDBCMinusyNaDzien",
                                                    "idntowr",
                                                    {"Tylko stany ujemne", "Wszystkie dni"}}));
    places.Add(StatementPlace<TShellZestawienieCennikow>(
        {siZestawienieCennikow, "Zestawienie cenników", "FDBCZestawienieCennikow", "idntowr"}));
    places.Add(StatementPlace<TShlZestStan_mag_towaru>({.SysId = siStanyMagazynow,
                                                        .Caption = "Zestawienie stanu magazynowych towarów   ",
                                                        .WindowName = "FDBCZestStan_mag_towaru",
                                                        .Menu = amNone}));
});
