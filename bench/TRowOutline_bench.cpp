#include <QCollator>
#include <QCollatorSortKey>

#include <numeric>

#include "TBench.h"

#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/data/TSQLConnection.h"

namespace {

/// 200,000 goods, by supplier and class, and in lots of a thousand.
std::unique_ptr<TClientDataSet> Stock()
{
    static TSQLConnection connection;
    if (!connection.Connected()) {
        connection.SetParams(BenchParams());
        connection.Open();
    }
    SqlWork->SetConnection(&connection);
    return SqlWork->OpenClientDataSet(
        "SELECT T.symbol, T.Nazwa, IFNULL(K.Symbol, '') AS dostawca, T.TreeNode AS klasa, T.cenaewid AS wartosc, "
        "CONCAT('Partia ', T.idn DIV 1000) AS partia FROM TowrNg T LEFT JOIN kontrah K ON K.GUID = T.DostawcaGUID");
}

void Paint(QWidget &view)
{
    static QImage screen(1400, 900, QImage::Format_RGB32);
    view.render(&screen);
}

struct TList
{
    TList()
    {
        Sum = new TAggregateField;
        Sum->SetFieldName("suma");
        Sum->SetExpression("Sum(wartosc)");
        Sum->SetDataSet(Rows.get());
        Grid.OnAggregateField = [this](TField *column) { return column->FieldName() == "wartosc" ? Sum : nullptr; };
        Grid.resize(1400, 900);
        Grid.SetDataSource(&Source);
        Grid.show();
        Paint(Grid);
    }

    std::unique_ptr<TClientDataSet> Rows = Stock();
    TAggregateField *Sum;
    TDataSource Source{nullptr, Rows.get()};
    TGridList Grid;
};

double Group()
{
    TList list;
    return Milliseconds([&] {
        list.Grid.SetGroups({"dostawca", "klasa"});
        Paint(list.Grid);
    });
}

/// Row numbers sorted by the sort keys of both columns, and what each group adds up to.
double SortAndAdd()
{
    const auto rows = Stock();
    const auto texts = [&rows](const char *name) {
        std::vector<QString> column;
        for (int row = 0; row < rows->RecordCount(); ++row)
            column.push_back(rows->ValueAt(row, rows->FieldByName(name)).toString());
        return column;
    };
    const std::vector<QString> suppliers = texts("dostawca"), classes = texts("klasa");
    std::vector<double> values;
    for (int row = 0; row < rows->RecordCount(); ++row)
        values.push_back(ToDecimal(rows->ValueAt(row, rows->FieldByName("wartosc")))->ToDouble());
    return Milliseconds([&] {
        const QCollator polish(QLocale(QLocale::Polish));
        std::vector<std::pair<QCollatorSortKey, QCollatorSortKey>> keys;
        for (size_t row = 0; row < values.size(); ++row)
            keys.emplace_back(polish.sortKey(suppliers[row]), polish.sortKey(classes[row]));
        std::vector<int> order(values.size());
        std::iota(order.begin(), order.end(), 0);
        std::sort(order.begin(), order.end(), [&](int a, int b) {
            const int first = keys[a].first.compare(keys[b].first);
            return first != 0 ? first < 0 : keys[a].second < keys[b].second;
        });
        std::vector<double> sums;
        for (size_t i = 0; i < order.size(); ++i) {
            const bool isNew =
                i == 0 || suppliers[order[i]] != suppliers[order[i - 1]] || classes[order[i]] != classes[order[i - 1]];
            if (isNew)
                sums.push_back(0);
            sums.back() += values[order[i]];
        }
    });
}

constexpr int Groups = 50;

double OpenGroups()
{
    TList list;
    list.Grid.SetGroups({"partia"});
    Paint(list.Grid);
    double sum = 0;
    for (int group = 0; group < Groups; ++group) {
        const QModelIndex heading = list.Grid.model()->index(group, 0);
        sum += Milliseconds([&] {
            list.Grid.Model()->SetOpen(heading, true);
            Paint(list.Grid);
        });
        list.Grid.Model()->SetOpen(heading, false);
    }
    return sum / Groups;
}

double PaintPage()
{
    TList list;
    return Milliseconds([&] {
               for (int page = 0; page < Groups; ++page)
                   Paint(list.Grid);
           }) /
           Groups;
}

const TBench Figures[] = {
    {"groups: 200,000 rows by two columns with sums, ms", 1.5, Group, SortAndAdd},
    {"groups: one of 1,000 rows opened, ms (reference: one page painted)", 2, OpenGroups, PaintPage},
};

} // namespace
