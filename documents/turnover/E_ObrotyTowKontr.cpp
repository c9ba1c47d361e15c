#include "E_ObrotyTowKontr.h"

#include "C_Turnover.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/JClasses.h"
#include "masterdata/prices/C_SeenCosts.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "masterdata/stock/C_StockStatement.h"
#include "reports/charts/TSeriesChart.h"

namespace {

/// By TSQLPeriod.
const char *const PeriodNames[] = {"Tygodniowo", "Miesięcznie", "Kwartalnie", "Rocznie", "Na dzień"};

TColumnDef SumOrWord(TColumnDef column, const QString &format, const QString &forZero)
{
    return column.Format(format).ZeroAs(forZero).Sum();
}

} // namespace

// The rows

TShlObrotyOkresami::TShlObrotyOkresami(const TSqlText &subject, TSQLPeriod period) : FSubject(subject), FPeriod(period)
{
    SetupShell(kmList, {}, "datasprzed");
    const QString count = "###,##0", none = "(brak)";
    const int places = OPNGInfo.IloscPrecision();
    FieldDefs() = {
        Col("datasprzed", "Okres", 15),
        SumOrWord(Col("obrotow", "Operacji...", 9), count, none),
        Col("obrotow_r", "Operacji...rozch.", 9).Format(count).Sum(),
        Quantity("ilosc_r", "Rozchód|Ilość").Sum(),
        Money("wartnet_r", "Rozchód|Netto", 13).Sum(),
        Col("obrotow_p", "Operacji...przych.", 9).Format(count).Sum(),
        Quantity("ilosc_p", "Przychód|Ilość").Sum(),
        Money("wartnet_p", "Przychód|Netto", 13).Sum(),
        SumOrWord(Quantity("Ilosc", "Ilość"), places > 0 ? count + '.' + QString(places, '0') : count, "-").Hidden(),
        SumOrWord(Money("wartnet", "Wart.netto"), MoneyFormat, none).Hidden(),
        SumOrWord(Money("wartvat", "Wart.vat"), MoneyFormat, none).Hidden(),
        SumOrWord(Money("wartbrt", "Wart.brutto"), MoneyFormat, none).Hidden(),
        Col("datawhen", "Pierwsza operacja").Hidden(),
    };
    DefineFilters("FC_Obroty", {PeriodFilter("NG.datasprzed", "Data sprzedaży")});
    AddPositionCategoryFilters(GetFilters()->Filters);
    GetFilters()->Title = "Filtracja...";
}

void TShlObrotyOkresami::PrepareFilterHook()
{
    NamePositionCategoryFilters(GetFilters()->Filters);
}

TSqlText TShlObrotyOkresami::GetDefaultSQL()
{
    const TTurnoverSides sides;
    const TSqlText period = SQLPeriodText(FPeriod, "NG.datasprzed");
    TSqlText select = "SELECT " + period + " AS datasprzed, MIN(NG.datasprzed) AS datawhen, COUNT(*) AS obrotow";
    const auto sum = [&](const TSqlText &figure, const char *name) { select += ", SUM(" + figure + ") AS " + name; };
    sum(sides.IsOn(tsIssue), "obrotow_r");
    sum(sides.IsOn(tsReceipt), "obrotow_p");
    sum(sides.Quantity(tsIssue), "ilosc_r");
    sum(sides.Quantity(tsReceipt), "ilosc_p");
    sum(sides.Value(tsIssue, "wartnet"), "wartnet_r");
    sum(sides.Value(tsReceipt, "wartnet"), "wartnet_p");
    sum("PO.ilosc", "Ilosc");
    for (const char *const value : {"wartnet", "wartvat", "wartbrt"})
        sum(SeenValue("PO." + TSqlText(value)), value);
    return select + " FROM " + TurnoverTables + " WHERE " + FSubject + " AND " + VisibleTurnover() +
           " AND PO.Tymczasowa = 0 AND NG.datasprzed IS NOT NULL GROUP BY " + period + " ORDER BY 1";
}

// The window

TEObrotyTowKontr::TEObrotyTowKontr(const QString &name, const TSqlText &subject, TSQLPeriod period)
    : TEObrotyTowKontr(name, subject, period, new QWidget)
{
}

TEObrotyTowKontr::TEObrotyTowKontr(const QString &name, const TSqlText &subject, TSQLPeriod period, QWidget *picture)
    : TEShortAnaliza(QString("Obroty dla : \"%1\" - %2").arg(name, PeriodNames[period]), picture),
      FRows(subject, period),
      FValues(new TSeriesChart("Obroty", "datasprzed",
                               {{"wartnet_p", "Wartość netto przychód"},
                                {"wartnet_r", "Wartość netto rozchód"},
                                {.Field = "ilosc_p", .Caption = "Ilość przych.", .OnRightAxis = true},
                                {.Field = "ilosc_r", .Caption = "Ilość rozch.", .OnRightAxis = true}})),
      FOperations(
          new TSeriesChart("Obroty (transakcje) oraz rozkład ilości", "datasprzed",
                           {{.Field = "ilosc_r", .Caption = "Ilość rozch.", .AsBars = true},
                            {.Field = "obrotow_r", .Caption = "Obroty (transakcje) rozch.", .OnRightAxis = true}}))
{
    auto *const charts = new QVBoxLayout(picture);
    charts->setContentsMargins({});
    charts->addWidget(FValues);
    charts->addWidget(FOperations);
    FGL()->setMinimumSize(charts->minimumSize()); // the window keeps its size from page to page
    FGL()->SetStoredId("EObrotyTowKontr");
    FGL()->SetShell(&FRows);
    SetDataSet(FRows.GetDataSet());
}

TEObrotyTowKontr::~TEObrotyTowKontr()
{
    FGL()->SetShell(nullptr);
}

bool TEObrotyTowKontr::BeforeReload()
{
    FRows.Reopen(true);
    if (FRows.Cancelled && isVisible()) // the filters stay as they were
        FRows.Reopen();
    if (FRows.Cancelled)
        return false;
    FValues->Draw(*FRows.GetDataSet());
    FOperations->Draw(*FRows.GetDataSet());
    return true;
}

static bool ShowTurnoverByPeriod(const TSqlText &name, const TSqlText &subject, TSQLPeriod period)
{
    if (SeesProfitOfTurnover())
        return TEObrotyTowKontr(SqlWork->GetStringValue(name), subject, period).ShowAnalysis();
    DBScreenApp->ShowMessage("Brak uprawnienia \"Pole_Zysk_visible\"");
    return false;
}

bool ShowObrotyTowaru(const QString &goods, TSQLPeriod period)
{
    return ShowTurnoverByPeriod({"SELECT Nazwa FROM TowrNg WHERE GUID = ?", goods}, {"PO.idntowr = ?", goods}, period);
}

bool ShowObrotyKontrahenta(const QString &contractor, TSQLPeriod period)
{
    return ShowTurnoverByPeriod({"SELECT nazwa FROM kontrah WHERE GUID = ?", contractor},
                                {"NG.KontrGUID = ?", contractor}, period);
}
