#include "TBenchList.h"

#include "documents/turnover/C_SprzedZysk.h"
#include "documents/turnover/C_ZObrotyTowaru.h"
#include "framework/filters/TFilterConteners.h"

namespace {

const TSqlText ThisYear = "datasprzed > CURRENT_DATE - INTERVAL 1 YEAR";

/// In both companies he has delivered just the same.
template <TConnectionParams (*Company)()>
double OfContractor()
{
    TRegister<TShellZObrotyTowaru> company(Company());
    const QString supplier = "{20000000-0000-4000-8000-000000000031}";
    return Milliseconds([&] { company.List->FilterByContractor(supplier); });
}

/// A product that was sold only in the last months.
template <TConnectionParams (*Company)()>
double OfGoods()
{
    TRegister<TShellZObrotyTowaru> company(Company());
    const QString goods = SqlWork->GetStringValue(
        "SELECT idntowr FROM oppo WHERE rodzaj = 13 GROUP BY idntowr ORDER BY COUNT(*) DESC, idntowr LIMIT 1");
    return Milliseconds([&] { company.List->FilterByGoodsFromList(goods); });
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

const TBench Contractor("a contractor's turnover with 500,000 positions in the books against 5,000, ms", 1.5,
                        OfContractor<BenchParams>, OfContractor<SmallBenchParams>);
const TBench Goods("a goods item's turnover with 500,000 positions in the books against 5,000, ms", 1.5,
                   OfGoods<BenchParams>, OfGoods<SmallBenchParams>);
const TBench Year("a year's sales by goods, of 500,000 positions in the books, ms", 2, YearByGoods, PlainGroupBy);

} // namespace
