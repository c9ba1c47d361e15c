#include "reports/querysets/TPivotModel.h"

#include "support/TRows.h"

namespace {

struct TSales : TRows
{
    TSales()
        : TRows({{"kto", ftString}, {"co", ftString}, {"dnia", ftDate}, {"ile", ftFMTBcd}},
                {{"Ewa", "pręty", QDate(2025, 12, 30), "1.5"},
                 {"Jan", "blachy", QDate(2026, 1, 2), 2},
                 {"Ewa", "blachy", QDate(2026, 4, 1), 4},
                 {"Ewa", "pręty", QDate(2026, 2, 28), QVariant()},
                 {"Ewa", "pręty", QDate(2026, 12, 31), "0.25"}})
    {
    }
};

QString Table(const QAbstractItemModel &model)
{
    QStringList lines;
    for (int row = -1; row < model.rowCount(); ++row) {
        QStringList cells{row < 0 ? QString() : model.headerData(row, Qt::Vertical).toString()};
        for (int column = 0; column < model.columnCount(); ++column)
            cells += row < 0 ? model.headerData(column, Qt::Horizontal).toString().replace('\n', '/')
                             : model.index(row, column).data().toString();
        lines += cells.join('|');
    }
    return lines.join('\n').replace(QChar::Nbsp, ' ');
}

} // namespace

TEST(TPivotModel, DividesByValuesAndPeriods)
{
    const TSales sales;
    TPivotModel pivot;
    const TPivotAmount amount{"ile", atSum, "0.00"};
    pivot.Fill(sales, {{"kto"}}, {{"dnia", spYear}}, amount);
    EXPECT_EQ(Table(pivot), "|2025r.|2026r.|Razem\nEwa|1,50|4,25|5,75\nJan||2,00|2,00\nRazem|1,50|6,25|7,75");
    pivot.Fill(sales, {{"kto"}, {"co"}}, {}, amount);
    EXPECT_EQ(Table(pivot), "|Razem\nEwa|5,75\n    blachy|4,00\n    pręty|1,75\nJan|2,00\n    blachy|2,00\nRazem|7,75");
    EXPECT_EQ(pivot.MainRows(), QList<int>({0, 3}));
    pivot.Fill(sales, {{"dnia", spWeek}}, {}, amount);
    EXPECT_EQ(Table(pivot), "|Razem\n2026 tydz. 01|3,50\n2026 tydz. 09|\n2026 tydz. 14|4,00\n2026 tydz. 53|0,25\n"
                            "Razem|7,75");
    pivot.Fill(sales, {}, {{"kto"}, {"dnia", spQuarter}}, {});
    EXPECT_EQ(Table(pivot), "|Ewa/razem|Ewa/2025 kwar. 4|Ewa/2026 kwar. 1|Ewa/2026 kwar. 2|Ewa/2026 kwar. 4|Jan/razem|"
                            "Jan/2026 kwar. 1|Razem\nRazem|4|1|1|1|1|1|1|5");
}

TEST(TPivotModel, EveryKindOfSum)
{
    const TSales sales;
    const std::pair<TAggType, const char *> cases[] = {
        {atSum, "5.75"}, {atCount, "3"}, {atAvg, "1.916667"}, {atMin, "0.25"}, {atMax, "4"}};
    for (const auto &[type, ewa] : cases) {
        TPivotModel pivot;
        pivot.Fill(sales, {{"kto"}}, {}, {"ile", type});
        EXPECT_EQ(*pivot.Amount(0, 0), *TDecimal::Parse(QString(ewa))) << type;
    }
    TPivotModel words;
    words.Fill(sales, {{"kto"}}, {}, {"co", atCount});
    EXPECT_EQ(*words.Amount(0, 0), TDecimal(4));
}

TEST(TPivotModel, APageCountsTheRowsOfOneValue)
{
    const TSales sales;
    const TPivotDimension year{"dnia", spYear};
    EXPECT_EQ(TPivotModel::ValuesOf(sales, {"co"}), QStringList({"blachy", "pręty"}));
    EXPECT_EQ(TPivotModel::ValuesOf(sales, year), QStringList({"2025r.", "2026r."}));
    TPivotModel pivot;
    pivot.Fill(sales, {{"co"}}, {}, {"ile", atSum, "0.00"}, {{year, "2026r."}, {{"kto"}, "Ewa"}});
    EXPECT_EQ(Table(pivot), "|Razem\nblachy|4,00\npręty|0,25\nRazem|4,25");
}
