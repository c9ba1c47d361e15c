#include "TPivotModel.h"

#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"

namespace {

/// Labels in their order, each with its place.
class TLabels
{
public:
    explicit TLabels(const QList<const TField *> &fields) : FFields(fields) {}

    int PlaceOf(const TDataSet &dataSet, int row)
    {
        QStringList texts;
        QVariantList key;
        for (const TField *const field : FFields) {
            texts += dataSet.DisplayTextAt(row, field);
            key += dataSet.ValueAt(row, field);
        }
        const QString label = texts.join(" / ");
        const auto known = FPlaces.constFind(label);
        if (known != FPlaces.cend())
            return *known;
        FKeys.push_back({key, label});
        return *FPlaces.insert(label, int(FKeys.size()) - 1);
    }

    /// New places of the old ones, by value.
    std::vector<int> Sort()
    {
        std::vector<int> order(FKeys.size()), places(FKeys.size());
        std::iota(order.begin(), order.end(), 0);
        std::stable_sort(order.begin(), order.end(), [this](int a, int b) {
            for (qsizetype i = 0; i < FKeys[a].first.size(); ++i) {
                if (const int order = CompareValues(FKeys[a].first[i], FKeys[b].first[i]))
                    return order < 0;
            }
            return false;
        });
        for (size_t place = 0; place < order.size(); ++place) {
            places[order[place]] = int(place);
            Sorted += FKeys[order[place]].second;
        }
        return places;
    }

    QStringList Sorted;

private:
    QList<const TField *> FFields;
    QHash<QString, int> FPlaces;
    std::vector<std::pair<QVariantList, QString>> FKeys;
};

QList<const TField *> FieldsOf(const TDataSet &dataSet, const QStringList &names)
{
    QList<const TField *> fields;
    for (const QString &name : names)
        fields += dataSet.FieldByName(name);
    return fields;
}

} // namespace

void TPivotModel::Fill(TDataSet &dataSet, const QStringList &rows, const QStringList &columns, const QString &amount,
                       const QString &format)
{
    TLabels rowLabels(FieldsOf(dataSet, rows)), columnLabels(FieldsOf(dataSet, columns));
    const TField *const field = amount.isEmpty() ? nullptr : dataSet.FieldByName(amount);
    QHash<std::pair<int, int>, TDecimal> cells;
    for (int row = 0; row < dataSet.RecordCount(); ++row) {
        const TDecimal value = field ? ToDecimal(dataSet.ValueAt(row, field)).value_or(0) : TDecimal(1);
        cells[{rowLabels.PlaceOf(dataSet, row), columnLabels.PlaceOf(dataSet, row)}] += value;
    }
    const std::vector<int> rowPlaces = rowLabels.Sort(), columnPlaces = columnLabels.Sort();
    const int lastRow = int(rowPlaces.size()), lastColumn = int(columnPlaces.size());

    beginResetModel();
    FFormat = !format.isEmpty() || !field ? format : field->DisplayFormat();
    FRows = rowLabels.Sorted;
    FColumns = columnLabels.Sorted;
    FCells.clear();
    for (auto cell = cells.cbegin(); cell != cells.cend(); ++cell) {
        const int row = rowPlaces[cell.key().first], column = columnPlaces[cell.key().second];
        for (const std::pair<int, int> &place :
             {std::pair(row, column), {row, lastColumn}, {lastRow, column}, {lastRow, lastColumn}})
            FCells[place] += *cell;
    }
    endResetModel();
}

int TPivotModel::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() || FRows.isEmpty() ? 0 : int(FRows.size()) + 1;
}

int TPivotModel::columnCount(const QModelIndex &parent) const
{
    if (parent.isValid() || FColumns.isEmpty())
        return 0;
    const bool undivided = FColumns == QStringList{QString()};
    return undivided ? 1 : int(FColumns.size()) + 1;
}

QVariant TPivotModel::data(const QModelIndex &index, int role) const
{
    if (role == Qt::TextAlignmentRole)
        return int(Qt::AlignRight | Qt::AlignVCenter);
    if (role == Qt::FontRole && (index.row() == FRows.size() || index.column() == FColumns.size())) {
        QFont font;
        font.setBold(true);
        return font;
    }
    const auto cell = FCells.constFind({index.row(), index.column()});
    if (role != Qt::DisplayRole || cell == FCells.cend())
        return {};
    return FormatNumber(FFormat.isEmpty() ? "#,##0.##" : FFormat, *cell);
}

QVariant TPivotModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    const QStringList &labels = orientation == Qt::Vertical ? FRows : FColumns;
    if (role != Qt::DisplayRole)
        return QAbstractTableModel::headerData(section, orientation, role);
    return section < labels.size() && !labels[section].isEmpty() ? labels[section] : QStringLiteral("Razem");
}
