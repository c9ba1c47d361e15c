#include "C_SprzedZysk.h"

#include "C_Turnover.h"
#include "documents/register/C_Operacje.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/props/TSetting.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "shell/places/SysIds.h"

static const TSetting<bool> SoldOnDayOfDelivery("", "Zestawienie_Sprzedaz_Wg_daty_WZ", false);

namespace {

struct TProfitGroup
{
    const char *View;
    const char *Key;
    const char *Field, *Label;
    TSqlText Name;
    /// A SELECT of what people call the group whose key stands for "?"; without one the key says it.
    QString Caption = {};
};

/// In the order of TProfitGrouping. "N" is the document, "K" its contractor, "t" the goods.
QList<TProfitGroup> ProfitGroups()
{
    const auto category = [](int column) { return CategoryColumn(cctContractors, "N", column).Expression; };
    return {
        {"wg kontrahentów", "N.KontrGUID", "kontrSymbol", "Symbol Kontrahenta", "K.Symbol",
         "SELECT CONCAT(Symbol, ' - ', nazwa) FROM kontrah WHERE GUID = ?"},
        {"wg towarów", "O.idntowr", "symbol", "Symbol Towaru", "t.symbol",
         "SELECT CONCAT(symbol, ' - ', Nazwa) FROM TowrNg WHERE GUID = ?"},
        {"wg klasyfikacji towarów", "t.TreeNode", "TreeNode", "Klasyfikacja towaru", "t.TreeNode"},
        {"wg dostawców", "t.DostawcaGUID", "SymbolDostawcy", "Symbol Dostawcy",
         "(SELECT Symbol FROM kontrah WHERE GUID = t.DostawcaGUID)",
         "SELECT CONCAT('dostaw. ', Symbol, ' - ', nazwa) FROM kontrah WHERE GUID = ?"},
        {"wg handlowców", "N.idnuser", "idnUser", "Handlowiec", "N.idnuser",
         "SELECT CONCAT('handl.: ', user_name) FROM userlist WHERE loginname = ?"},
        {"wg regionów", "N.katcol2", "RegionS", "Nazwa regionu", category(2),
         "SELECT valuex FROM v_kkn2 WHERE klucz = ? ORDER BY rok DESC"},
        {"wg kodów pocztowych", "K.zipcode", "zipcode", "Kod pocztowy", "K.zipcode"},
        {"wg tras", "N.katcol0", "TrasaS", "Trasa", category(0),
         "SELECT valuex FROM v_kkn0 WHERE klucz = ? ORDER BY rok DESC"},
        {"wg odpowiadających", "K.odpowiada", "odpowiada", "Odpowiadający", "K.odpowiada",
         "SELECT CONCAT('odpow.: ', user_name) FROM userlist WHERE loginname = ?"},
        {"wg województw", "W.nazwa", "wojew", "Województwo", "W.nazwa"},
    };
}

void AddNamesOfGroup(TStatementColumns &columns, int grouping)
{
    const TProfitGroup group = ProfitGroups()[grouping];
    const bool hasName = grouping == pgContractor || grouping == pgGoods;
    columns.Add(Col(group.Field, group.Label, hasName ? 16 : 36), group.Name);
    if (grouping == pgContractor) {
        columns.Add(Col("kontrNazwa", "Nazwa Kontr.", 34), "K.nazwa");
        columns.Add(Col("nip", "NIP", 13), "K.nip");
    } else if (grouping == pgGoods) {
        columns.Add(Col("NazwaTowaru", "Nazwa Towaru", 34), "t.Nazwa");
        columns.Add(Col("JM", "JM", 5), "(SELECT Nazwa FROM Jednostki WHERE idn = t.jednostka)");
    }
}

/// Below the list it is that of the sums.
TColumnDef ProfitRate(const QString &name, const QString &label, const QString &base)
{
    TColumnDef rate = Percent(name, label, 10).OnGetText([](TField *field, QString &text, bool) {
        constexpr int meaningless = 10000;
        if (field->IsNull())
            text = "-";
        else if (field->AsDecimal().Abs() > meaningless)
            text = "N/A";
    });
    rate.Item.SummaryOptions.AggExpression = QString("Sum(Zysk) * 100 / Sum(%1)").arg(base);
    return rate;
}

void AddFiguresOfGroup(TStatementColumns &columns)
{
    const TSqlText net = "SUM(O.wartnet)", cost = "SUM(O.koszt)";
    const TSqlText profit = "(" + net + " - " + cost + ")";
    const auto percentOf = [&](const TSqlText &base) {
        return "ROUND(100 * " + profit + " / NULLIF(" + base + ", 0), 2)";
    };
    const bool allowed = SeesProfit();
    columns.Add(Col("IloscTrans", "Ilość trans.", 7), "COUNT(DISTINCT O.idnoper)");
    columns.Add(Quantity("ilosc", "Ilość").Sum(), "SUM(O.ilosc)");
    columns.AddGuarded(allowed, Money("Wartosc", "Wartość A", 13).Sum(), cost);
    columns.Add(Money("Wartnetto", "Wart.Netto B", 13).Sum(), net);
    columns.AddGuarded(allowed, Money("Zysk", "Zysk Nom. C = B-A", 13).Sum(), profit);
    columns.AddGuarded(allowed, ProfitRate("Narzut", "Narzut D = C/A", "Wartosc"), percentOf(cost));
    columns.AddGuarded(allowed, ProfitRate("Marza", "Marża D = C/B", "Wartnetto"), percentOf(net));
    columns.Add(Col("Od", "Od...").Hidden(), "MIN(O.datawplywu)");
    columns.Add(Col("Do", "Do...").Hidden(), "MAX(O.datawplywu)");
}

} // namespace

TSprzedZyskShell::TSprzedZyskShell()
{
    SetupShell(kmList, {}, "klucz");
    DefineFilters("cdsSprzedZysk",
                  {PeriodFilter("N.datasprzed", "Data sprzedaży").On(),
                   PeriodFilter("N.datawystaw", "Data wystawienia"), ContractorFilter("N.KontrGUID", "Kontrahent"),
                   GoodsFilter("O.idntowr"), GoodsClassFilter(), SupplierFilter()});
    RememberFilters();
}

QStringList TSprzedZyskShell::Views()
{
    QStringList views;
    for (const TProfitGroup &group : ProfitGroups())
        views += group.View;
    return views;
}

TSqlText TSprzedZyskShell::Describe(TStatementColumns &columns)
{
    const int grouping = std::clamp<int>(GetOpenParam(), pgContractor, pgVoivodeship);
    const TProfitGroup group = ProfitGroups()[grouping];
    AddNamesOfGroup(columns, grouping);
    FGroupColumns = columns.Definitions();
    AddFiguresOfGroup(columns);
    if (grouping == pgGoods) {
        columns.Add(Col("symboludost", "Symb. u dost.", 16), "t.symboludost");
        columns.Add(Col("NazwaUProducenta", "Nazwa u producenta", 30), "t.NazwaUProducenta");
        columns.Add(Col("kod_fiskalny", "Kod fiskalny", 14).Hidden(), "t.kod_fiskalny");
    }
    columns.Add(Unseen("klucz"), group.Key);

    const QVariantList one = Context.toList();
    const TSqlText narrowed = one.isEmpty() ? "TRUE" : BuildSQLComparison(ProfitGroups()[one[0].toInt()].Key, one[1]);
    return " FROM v_sprzedaz_pozycje O JOIN opng N ON N.GUID = " +
           TSqlText(SoldOnDayOfDelivery() ? "O.idnoper" : "O.idnoperfin") +
           " JOIN TowrNg t ON t.GUID = O.idntowr LEFT JOIN kontrah K ON K.GUID = N.KontrGUID "
           "LEFT JOIN wojewodztwa W ON W.idn = K.wojewodztwo WHERE N.Tymczasowa = 0 AND N.deleted = 0 AND " +
           TurnoverOfUser("O", "N", "t") + " AND " + narrowed + " GROUP BY " + group.Key + " ORDER BY Zysk DESC, 1";
}

void TSprzedZyskShell::ApplyGroupingLayout()
{
    FGroupColumns.ApplyToDataSet(*GetDataSet());
}

TProfitGrouping TSprzedZyskShell::FirstGrouping() const
{
    const QVariantList one = Context.toList();
    return one.isEmpty() || one[0].toInt() == pgGoods ? pgContractor : pgGoods;
}

QString TSprzedZyskShell::ProfitFilterCaption() const
{
    const QVariantList one = Context.toList();
    if (one.isEmpty())
        return {};
    const QString select = ProfitGroups()[one[0].toInt()].Caption;
    const QString caption =
        select.isEmpty() ? one[1].toString() : SqlWork->GetStringValue(TSqlText(select, QVariantList{one[1]}));
    return caption.isEmpty() ? "(brak)" : caption;
}

void ShowSalesProfit(TProfitGrouping kind, const QVariant &value)
{
    TPlaces::Place(siSprzedZysk)->Browse(QVariantList{int(kind), value});
}
