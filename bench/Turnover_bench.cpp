#include "TBenchList.h"

#include "documents/stock/C_StockTurnover.h"
#include "documents/turnover/C_SprzedZysk.h"
#include "documents/turnover/C_ZObrotyTowaru.h"
#include "framework/filters/TFilterConteners.h"
#include "masterdata/goods/C_Towary.h"

namespace {

const TSqlText ThisYear = "datasprzed > CURRENT_DATE - INTERVAL 1 YEAR";

/// The documents of the last three months, of which both companies have thousands, are about one contractor and one
/// goods item. Taken by 1,000 positions shown, since one company has more of them.
template <TConnectionParams (*Company)()>
double TurnoverOf(void (*narrow)(TShellZObrotyTowaru &list))
{
    TRegister<TShellZObrotyTowaru> company(Company());
    const TSaveScope undone(company.Connection);
    SqlWork->ExecSQL("UPDATE opng SET KontrGUID = 'bench' WHERE datawystaw > CURRENT_DATE - INTERVAL 90 DAY");
    SqlWork->ExecSQL("UPDATE oppo SET idntowr = 'bench' WHERE datawystaw > CURRENT_DATE - INTERVAL 90 DAY");
    const double time = Milliseconds([&] { narrow(*company.List); });
    return 1000 * time / company.List->GetDataSet()->RecordCount();
}

template <TConnectionParams (*Company)()>
double OfContractor()
{
    return TurnoverOf<Company>([](TShellZObrotyTowaru &list) { list.FilterByContractor("bench"); });
}

template <TConnectionParams (*Company)()>
double OfGoods()
{
    return TurnoverOf<Company>([](TShellZObrotyTowaru &list) { list.FilterByGoodsFromList("bench"); });
}

double YearByGoods()
{
    TRegister<TSprzedZyskShell> company;
    TFilterItem &period = *company.List->GetFilters()->Filters.FindByField("datasprzed");
    period.Active = true;
    period.Flag = ffGreater;
    period.ValueDown = QDate::currentDate().addYears(-1);
    company.List->SetOpenParam(pgGoods, false);
    return Milliseconds([&] { company.List->Reopen(); });
}

double PlainGroupBy()
{
    TRegister<TSprzedZyskShell> company;
    return Milliseconds([&] {
        company.Connection.Select("SELECT idntowr, SUM(ilosc), SUM(wartnet), SUM(wartmag) FROM oppo WHERE " + ThisYear +
                                  " AND grupaoper = 0 GROUP BY idntowr");
    });
}

template <class TList>
double Opening()
{
    TRegister<TList> company;
    return Milliseconds([&] { ReadWhole(*company.List); });
}

/// The largest purchase of the first year. Its goods have been sold ever since.
struct TOldPurchase : TRegister<TShellAll>
{
    const TSaveScope Undone{Connection};
    const QString Document = SqlWork->GetStringValue(
        "SELECT N.GUID FROM opng N JOIN oppo P ON P.idnoper = N.GUID WHERE N.rodzaj = 5 GROUP BY N.GUID "
        "ORDER BY YEAR(N.datawplywu), COUNT(*) DESC, N.GUID LIMIT 1");

    double Change(const TSqlText &statement)
    {
        SqlWork->ExecSQL({"UPDATE oppo SET wartnet = wartnet + 1 WHERE idnoper = ?", Document});
        return Milliseconds([&] { SqlWork->ExecSQL(statement); });
    }
};

double ValueAnew()
{
    TOldPurchase purchase;
    return purchase.Change({"CALL kelt_ng_tools('OPNG.after.apply', ?, '', '', '', '', '')", purchase.Document});
}

double ChangeWhatFollows()
{
    TOldPurchase purchase;
    return purchase.Change({"UPDATE oppo P JOIN oppo L ON L.idntowr = P.idntowr AND L.datawplywu >= P.datawplywu "
                            "SET L.wartmag = L.wartmag + 1 WHERE P.idnoper = ?",
                            purchase.Document});
}

const TBench Today("turnover and stock of all goods, with 640,000 positions in the books, against their register, ms",
                   2, Opening<TShellAll>, Opening<TShellTowary>);
const TBench Purchase("another price of a purchase five years ago, with the valuation of all that followed, ms", 1.5,
                      ValueAnew, ChangeWhatFollows);
const TBench Contractor("a contractor's turnover with 640,000 positions in the books against 7,000, ms a 1,000 rows",
                        1.5, OfContractor<BenchParams>, OfContractor<SmallBenchParams>);
const TBench Goods("a goods item's turnover with 640,000 positions in the books against 7,000, ms a 1,000 rows", 1.5,
                   OfGoods<BenchParams>, OfGoods<SmallBenchParams>);
const TBench Year("a year's turnover by goods, of 640,000 positions in the books, ms", 2, YearByGoods, PlainGroupBy);

} // namespace
