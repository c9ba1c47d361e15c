#include "TPivotModel.h"

#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"

// ---- Periods

static QDate FirstDayOf(TSQLPeriod period, QDate day)
{
    switch (period) {
    case spWeek:
        return day.addDays(1 - day.dayOfWeek());
    case spMonth:
        return {day.year(), day.month(), 1};
    case spQuarter:
        return {day.year(), (day.month() - 1) / 3 * 3 + 1, 1};
    case spYear:
        return {day.year(), 1, 1};
    default:
        return day;
    }
}

/// As the server writes them where it groups by periods itself.
static QString PeriodText(TSQLPeriod period, QDate day)
{
    int yearOfWeek = 0;
    const int week = day.weekNumber(&yearOfWeek);
    switch (period) {
    case spWeek:
        return QString("%1 tydz. %2").arg(yearOfWeek).arg(week, 2, 10, QChar('0'));
    case spMonth:
        return QString("%1 m-c %2").arg(day.year()).arg(day.month(), 2, 10, QChar('0'));
    case spQuarter:
        return QString("%1 kwar. %2").arg(day.year()).arg((day.month() + 2) / 3);
    case spYear:
        return QString("%1r.").arg(day.year());
    default:
        return FormatVariant({}, day);
    }
}

/// What a row is called in a dimension, and the value by which that is sorted.
static QString LabelOf(const TDataSet &dataSet, const TPivotDimension &dimension, const TField *field, int row,
                       QVariant &value)
{
    value = dataSet.ValueAt(row, field);
    if (dimension.Period && value.toDate().isValid()) {
        const QDate first = FirstDayOf(*dimension.Period, value.toDate());
        value = first;
        return PeriodText(*dimension.Period, first);
    }
    return dimension.Format.isEmpty() ? dataSet.DisplayTextAt(row, field) : FormatVariant(dimension.Format, value);
}

// ---- One side of the table

/// Divides rows by the values of some columns, and each part again by the next one. Part 0 is the whole.
class TPivotModel::TDivision
{
public:
    struct TPart
    {
        int Whole;
        QString Label;
        QVariant Value;
        std::vector<int> Parts;
        int Place = 0; // in the table
    };

    TDivision(const TDataSet &dataSet, const QList<TPivotDimension> &dimensions) : FDataSet(dataSet)
    {
        for (const TPivotDimension &dimension : dimensions)
            FLevels.push_back({&dimension, dataSet.FieldByName(dimension.FieldName)});
        Parts.push_back({-1});
    }

    int PartOf(int row)
    {
        int part = 0;
        for (const auto &[dimension, field] : FLevels) {
            QVariant value;
            const QString label = LabelOf(FDataSet, *dimension, field, row, value);
            int &known = FKnown[{part, label}];
            if (known == 0) {
                known = int(Parts.size());
                Parts[part].Parts.push_back(known);
                Parts.push_back({part, label, value});
            }
            part = known;
        }
        return part;
    }

    /// Parts in the order of their values, each behind its whole; the total of all stands last.
    void Arrange()
    {
        int place = 0;
        ArrangePartsOf(0, place);
        Parts[0].Place = place;
    }

    int Levels() const { return int(FLevels.size()); }

    std::vector<TPart> Parts;

private:
    void ArrangePartsOf(int whole, int &place)
    {
        std::vector<int> parts = Parts[whole].Parts;
        std::stable_sort(parts.begin(), parts.end(),
                         [this](int a, int b) { return CompareValues(Parts[a].Value, Parts[b].Value) < 0; });
        for (const int part : parts) {
            Parts[part].Place = place++;
            ArrangePartsOf(part, place);
        }
    }

    const TDataSet &FDataSet;
    std::vector<std::pair<const TPivotDimension *, const TField *>> FLevels;
    QHash<std::pair<int, QString>, int> FKnown;
};

TPivotModel::TSide TPivotModel::SideOf(const TDivision &division)
{
    TSide side;
    side.Levels = division.Levels();
    side.Places.resize(qsizetype(division.Parts.size()));
    for (const TDivision::TPart &part : division.Parts) {
        TPlace &place = side.Places[part.Place];
        place.HasParts = !part.Parts.empty() && part.Whole >= 0;
        for (const TDivision::TPart *one = &part; one->Whole >= 0; one = &division.Parts[one->Whole])
            place.Path.prepend(one->Label);
    }
    return side;
}

QList<int> TPivotModel::TSide::Main() const
{
    QList<int> main;
    for (int level = std::min(Levels, 1); level <= Levels && main.size() < 2; ++level) {
        main.clear();
        for (int place = 0; place < Places.size(); ++place) {
            if (Places[place].Path.size() == level)
                main += place;
        }
    }
    return main;
}

QStringList TPivotModel::ValuesOf(const TDataSet &dataSet, const TPivotDimension &dimension)
{
    const QList<TPivotDimension> dimensions{dimension};
    TDivision division(dataSet, dimensions);
    for (int row = 0; row < dataSet.RecordCount(); ++row)
        division.PartOf(row);
    division.Arrange();
    QStringList labels;
    for (const TPlace &place : SideOf(division).Places)
        labels += place.Path;
    return labels;
}

// ---- Cells

void TPivotModel::TCell::Add(const TCell &other)
{
    if (other.Count == 0)
        return;
    Least = Count ? std::min(Least, other.Least) : other.Least;
    Most = Count ? std::max(Most, other.Most) : other.Most;
    Sum += other.Sum;
    Count += other.Count;
}

void TPivotModel::Fill(const TDataSet &dataSet, const QList<TPivotDimension> &rows,
                       const QList<TPivotDimension> &columns, const TPivotAmount &amount,
                       const QList<TPivotPage> &pages)
{
    TDivision down(dataSet, rows), across(dataSet, columns);
    const TField *const field = amount.FieldName.isEmpty() ? nullptr : dataSet.FieldByName(amount.FieldName);
    // Texts and days can be counted, too.
    const bool ofDays = field && (amount.AggType == atMin || amount.AggType == atMax) && field->IsDateOrTime();
    const auto valueAt = [&](int row) -> std::optional<TDecimal> {
        if (const QDate day = ofDays ? dataSet.ValueAt(row, field).toDate() : QDate(); day.isValid())
            return TDecimal(day.toJulianDay());
        if (field && amount.AggType != atCount)
            return ToDecimal(dataSet.ValueAt(row, field));
        return field && dataSet.ValueAt(row, field).isNull() ? std::nullopt : std::optional(TDecimal(1));
    };
    QHash<std::pair<int, int>, TCell> cells;
    for (int row = 0; row < dataSet.RecordCount(); ++row) {
        const auto isOn = [&](const TPivotPage &page) {
            QVariant value;
            const TField *const column = dataSet.FieldByName(page.Dimension.FieldName);
            return LabelOf(dataSet, page.Dimension, column, row, value) == page.Label;
        };
        if (!std::all_of(pages.begin(), pages.end(), isOn))
            continue;
        const std::pair place(down.PartOf(row), across.PartOf(row));
        if (const auto value = valueAt(row))
            cells[place].Add({*value, *value, *value, 1});
    }
    down.Arrange();
    across.Arrange();

    beginResetModel();
    FAggType = field ? amount.AggType : atCount;
    FShowsDays = ofDays;
    FFormat = !amount.Format.isEmpty() ? amount.Format : FAggType == atCount ? "#,##0" : field->DisplayFormat();
    FRows = SideOf(down);
    FColumns = SideOf(across);
    FCells.clear();
    for (auto cell = cells.cbegin(); cell != cells.cend(); ++cell) {
        for (int row = cell.key().first; row >= 0; row = down.Parts[row].Whole) {
            for (int column = cell.key().second; column >= 0; column = across.Parts[column].Whole)
                FCells[{down.Parts[row].Place, across.Parts[column].Place}].Add(*cell);
        }
    }
    endResetModel();
}

std::optional<TDecimal> TPivotModel::Amount(int row, int column) const
{
    const auto cell = FCells.constFind({row, column});
    if (cell == FCells.cend())
        return std::nullopt;
    switch (FAggType) {
    case atCount:
        return TDecimal(cell->Count);
    case atAvg:
        return cell->Sum.DividedBy(cell->Count, cell->Sum.Scale() + 4);
    case atMin:
        return cell->Least;
    case atMax:
        return cell->Most;
    default:
        return cell->Sum;
    }
}

// ---- The table

int TPivotModel::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() || FCells.isEmpty() ? 0 : int(FRows.Places.size());
}

int TPivotModel::columnCount(const QModelIndex &parent) const
{
    return parent.isValid() || FCells.isEmpty() ? 0 : int(FColumns.Places.size());
}

static QFont Bold()
{
    QFont font;
    font.setBold(true);
    return font;
}

QVariant TPivotModel::data(const QModelIndex &index, int role) const
{
    if (role == Qt::TextAlignmentRole)
        return int(Qt::AlignRight | Qt::AlignVCenter);
    if (role == Qt::FontRole && IsTotal(index.row(), index.column()))
        return Bold();
    const auto amount = role == Qt::DisplayRole ? Amount(index.row(), index.column()) : std::nullopt;
    if (amount && FShowsDays)
        return FormatDateTime(FFormat, QDate::fromJulianDay(amount->ToInt64()));
    return amount ? FormatNumber(FFormat.isEmpty() ? "#,##0.##" : FFormat, *amount) : QVariant();
}

QVariant TPivotModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    const bool down = orientation == Qt::Vertical;
    const TPlace &place = (down ? FRows : FColumns).Places[section];
    const int levels = (down ? FRows : FColumns).Levels;
    if (role == Qt::TextAlignmentRole)
        return int((down ? Qt::AlignLeft : Qt::AlignHCenter) | Qt::AlignVCenter);
    if (role == Qt::FontRole && (down ? FRows : FColumns).IsTotal(section))
        return Bold();
    if (role != Qt::DisplayRole)
        return QAbstractTableModel::headerData(section, orientation, role);
    if (place.Path.isEmpty())
        return QStringLiteral("Razem");
    const auto shown = [](const QString &label) { return label.isEmpty() ? QStringLiteral("(brak)") : label; };
    if (down) // parts stand below their whole
        return QString(4 * (place.Path.size() - 1), ' ') + shown(place.Path.last());
    QStringList lines;
    for (const QString &label : place.Path)
        lines += shown(label);
    if (place.Path.size() < levels)
        lines += QStringLiteral("razem");
    return lines.join('\n');
}
