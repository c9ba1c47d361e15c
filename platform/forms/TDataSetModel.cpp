#include "TDataSetModel.h"

#include <numeric>

#include "platform/data/Formats.h"
#include "platform/data/SortKeys.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"

#include "TApplication.h"
#include "TRowOutline.h"
#include "platform/data/FieldLabels.h"

class TDataSetModel::TLink : public TDataLink
{
public:
    explicit TLink(TDataSetModel &model) : FModel(model) {}

private:
    void ActiveChanged() override
    {
        FModel.Reset();
        Q_EMIT FModel.ActiveChanged();
        Q_EMIT FModel.CursorMoved();
    }
    void EditingChanged() override
    {
        FModel.ShowRow(DataSet()->RecNo() - 1);
        Q_EMIT FModel.EditingChanged();
    }
    void DataSetChanged() override
    {
        FModel.Rearrange();
        Q_EMIT FModel.CursorMoved();
    }
    void RowChanged(int from, int to) override
    {
        if (from != to || FModel.HasLevels())
            return DataSetChanged();
        FModel.ShowRow(to);
    }
    void DataSetScrolled(int distance) override { Q_EMIT FModel.CursorMoved(distance != 0); }
    void RecordChanged(TField *field) override
    {
        if (FModel.DecidesPlace(field))
            return DataSetChanged();
        FModel.ShowRow(DataSet()->RecNo() - 1);
    }
    void LayoutChanged() override { FModel.FollowLayout(); }
    void UpdateData() override { Q_EMIT FModel.UpdateData(); }
    void Notified(int note) override { Q_EMIT FModel.Notified(note); }

    TDataSetModel &FModel;
};

TDataSetModel::TDataSetModel(QObject *owner) : QAbstractItemModel(owner), FLink(std::make_unique<TLink>(*this)) {}

TDataSetModel::~TDataSetModel() = default;

TDataSource *TDataSetModel::DataSource() const
{
    return FLink->DataSource();
}

void TDataSetModel::SetDataSource(TDataSource *source)
{
    FLink->SetDataSource(source);
}

TDataSet *TDataSetModel::DataSet() const
{
    return FLink->Active() ? FLink->DataSet() : nullptr;
}

// Columns

void TDataSetModel::SetColumns(const std::vector<TFormElement> &columns)
{
    FDescription = columns;
    Reset();
    Q_EMIT CursorMoved();
}

std::vector<TDataSetModel::TColumn> TDataSetModel::ColumnsOf(TDataSet *dataSet) const
{
    std::vector<TColumn> columns;
    for (const TFormElement &element : FDescription) {
        TField *field = nullptr;
        if (dataSet && element.P.Optional && !dataSet->FindField(element.P.Name))
            continue;
        if (dataSet)
            TApplication::Safely([&] { field = dataSet->FieldByName(element.P.Name); });
        columns.push_back({element.P, field});
        const QString &upper = element.P.InTable.Under;
        const auto isUpper = [&](const TFormElement &other) {
            return !other.P.Name.compare(upper, Qt::CaseInsensitive);
        };
        if (dataSet && !upper.isEmpty() && std::ranges::none_of(FDescription, isUpper))
            TApplication::Safely([&] { dataSet->FieldByName(upper); });
    }
    if (!HasOwnColumns() && dataSet)
        for (TField *field : dataSet->Fields())
            if (field->Visible())
                columns.push_back({Field(field->FieldName()).P, field});
    for (TColumn &column : columns) {
        TElementProps &props = column.Props;
        TField *const field = column.Field;
        if (field && OnDescribe)
            OnDescribe(props, *field);
        if (field)
            SuggestLabel(*field, props.Caption);
        column.Caption = !props.Caption.isEmpty() ? props.Caption : field ? field->DisplayLabel() : props.Name;
        column.IsCheck = field && (props.Edit == ekCheck || (props.Edit == ekAuto && field->DataType() == ftBoolean));
        for (int choice = int(props.Choices.size()) - 1; choice >= 0; --choice) {
            column.ChoiceOf.insert(PlainText(props.Choices[choice].Value), choice);
            column.HasPictures |= !props.Choices[choice].Icon.isNull();
        }
    }
    std::erase_if(columns, [](const TColumn &column) { return column.Props.Visible && !column.Props.Visible(); });
    return columns;
}

/// A column whose upper one is not shown has a place of its own.
void TDataSetModel::StackColumns()
{
    const int count = columnCount();
    const auto upperOf = [this](int column) {
        const QString &name = Column(column).InTable.Under;
        return name.isEmpty() ? -1 : ColumnOf(name);
    };
    std::vector<int> depths(count);
    for (int column = 0; column < count; ++column) {
        int top = column;
        while (upperOf(top) >= 0 && ++depths[column] <= count)
            top = upperOf(top);
        FColumns[column].Top = depths[column] > count ? column : top; // in a ring none is on top
        FColumns[column].Stack.clear();
    }
    for (int column = 0; column < count; ++column)
        FColumns[TopOf(column)].Stack += column;
    FRecordLines = 1;
    FLineCaptions.clear();
    for (TColumn &column : FColumns) {
        std::stable_sort(column.Stack.begin(), column.Stack.end(), [&](int a, int b) { return depths[a] < depths[b]; });
        FRecordLines = qMax(FRecordLines, int(column.Stack.size()));
        column.Title = column.Caption;
        if (column.Stack.size() > 1)
            NameStack(column);
    }
}

/// What the captions have in common is the title, and their last words name the lines. Other captions stand below each
/// other as their values do.
void TDataSetModel::NameStack(TColumn &top)
{
    const QString common = top.Caption.section(u'|', 0, -2);
    QStringList lasts;
    bool isCommon = !common.isEmpty();
    for (const int column : std::as_const(top.Stack)) {
        lasts += Caption(column).section(u'|', -1);
        isCommon &= Caption(column).section(u'|', 0, -2) == common;
    }
    const qsizetype both = qMin(lasts.size(), FLineCaptions.size());
    if (isCommon && lasts.first(both) == FLineCaptions.first(both)) {
        top.Title = common;
        FLineCaptions += lasts.sliced(both);
    } else {
        top.Title = (common.isEmpty() ? common : common + u'|') + lasts.join(u'\n');
    }
}

bool TDataSetModel::HasOwnTexts(int column) const
{
    const TColumn &known = FColumns[column];
    return known.Field && !known.Field->OnGetText &&
           (known.IsCheck || known.Props.Edit == ekLookup || !known.ChoiceOf.isEmpty());
}

void TDataSetModel::SetColumnReadOnly(const QString &fieldName, bool readOnly)
{
    if (const int column = ColumnOf(fieldName); column >= 0)
        FColumns[column].Props.ReadOnly = readOnly;
}

void TDataSetModel::FollowLayout()
{
    std::vector<TColumn> columns = ColumnsOf(DataSet());
    const auto isSame = [](const TColumn &a, const TColumn &b) { return a.Field == b.Field; };
    if (!std::equal(columns.begin(), columns.end(), FColumns.begin(), FColumns.end(), isSame)) {
        Reset();
        Q_EMIT CursorMoved();
    } else if (!columns.empty()) {
        for (size_t column = 0; column < columns.size(); ++column)
            FColumns[column].Caption = columns[column].Caption;
        StackColumns();
        Q_EMIT headerDataChanged(Qt::Horizontal, 0, columnCount() - 1);
        if (rowCount() > 0)
            Q_EMIT dataChanged(index(0, 0), index(rowCount() - 1, columnCount() - 1));
    }
}

TField *TDataSetModel::FieldAt(int column) const
{
    return column >= 0 && column < columnCount() ? FColumns[column].Field : nullptr;
}

int TDataSetModel::ColumnOf(const QString &fieldName) const
{
    const auto found = std::find_if(FColumns.begin(), FColumns.end(), [&](const TColumn &column) {
        return column.Props.Name.compare(fieldName, Qt::CaseInsensitive) == 0;
    });
    return found == FColumns.end() ? -1 : int(found - FColumns.begin());
}

int TDataSetModel::Width(int column) const
{
    const TField *const field = FieldAt(column);
    return Column(column).Width > 0 ? Column(column).Width : field ? field->DisplayWidth() : 10;
}

// Rows

void TDataSetModel::SetTree(const QString &idField, const QString &parentField)
{
    FIdField = idField;
    FParentField = parentField;
    Reset();
    Q_EMIT CursorMoved();
}

void TDataSetModel::SetGroups(const QStringList &fieldNames)
{
    if (fieldNames == FGroupFields)
        return;
    FGroupFields = fieldNames;
    if (DataSet())
        Rearrange();
    Q_EMIT CursorMoved();
}

void TDataSetModel::SetGroupFooters(bool on)
{
    if (std::exchange(FGroupFooters, on) != on)
        Regroup();
}

void TDataSetModel::SetExpandGroups(bool on)
{
    if (std::exchange(FExpandGroups, on) != on)
        Regroup();
}

void TDataSetModel::Regroup()
{
    if (!FOutline)
        return;
    Rearrange();
    Q_EMIT CursorMoved();
}

/// Groups need all rows. The first rows of a tree stand on top.
void TDataSetModel::AwaitRows() const
{
    if (DataSet() && FIdField.isEmpty() && !FGroupFields.isEmpty())
        DataSet()->RecordCount();
}

void TDataSetModel::Reset()
{
    AwaitRows();
    beginResetModel();
    FColumns = ColumnsOf(DataSet());
    StackColumns();
    ReadRows();
    endResetModel();
}

void TDataSetModel::ReadRows()
{
    FRows = DataSet() ? TShownRows(*DataSet()) : TShownRows();
    for (const TColumn &column : FColumns)
        column.Texts.clear();
    BuildOutline();
}

void TDataSetModel::Rearrange()
{
    struct TKept
    {
        quint64 Row;
        QString Heading;
    };
    AwaitRows();
    Q_EMIT layoutAboutToBeChanged({}, VerticalSortHint);
    const QModelIndexList before = persistentIndexList();
    std::vector<TKept> kept;
    for (const QModelIndex &index : before)
        kept.push_back(IsHeading(index) ? TKept{0, HeadingKey(index)} : TKept{FRows[PlaceOf(index)], {}});
    ReadRows();
    QModelIndexList after;
    for (qsizetype i = 0; i < before.size(); ++i) {
        const auto &[row, heading] = kept[i];
        const int column = before[i].column();
        if (row)
            after += IndexOf(DataSet()->RowOfId(row), column);
        else
            after += FOutline ? index(FOutline->LineOfKey(heading), column) : QModelIndex();
    }
    changePersistentIndexList(before, after);
    Q_EMIT layoutChanged({}, VerticalSortHint);
}

// Lines above others

void TDataSetModel::BuildOutline()
{
    FGroupTexts.clear();
    const bool isTree = !FIdField.isEmpty(), isGrouped = !isTree && !FGroupFields.isEmpty();
    if (!DataSet() && isTree && FOutline) // branches that are open stay so when the rows are read again
        return FOutline->Nest({});
    if (!DataSet() || (!isTree && !isGrouped)) {
        FOutline.reset();
        return;
    }
    if (!FOutline)
        FOutline = std::make_unique<TRowOutline>();
    FOutline->SetOpenAtFirst(FExpandGroups);
    isTree ? BuildTree() : BuildGroups();
}

void TDataSetModel::BuildTree()
{
    const TDataSet &dataSet = *DataSet();
    const TField *const id = dataSet.FieldByName(FIdField), *const parent = dataSet.FieldByName(FParentField);
    // Branches are opened also while the rows are being read again.
    QStringList keys;
    QHash<QString, int> places;
    for (int place = 0; place < FRows.Count(); ++place) {
        keys += PlainText(dataSet.ValueAt(place, id));
        places.insert(keys.back(), place);
    }
    FOutline->KeyOfRow = [keys](int row) { return keys[row]; };
    std::vector<int> parents;
    for (int place = 0; place < FRows.Count(); ++place)
        parents.push_back(places.value(PlainText(dataSet.ValueAt(place, parent)), -1));
    FOutline->Nest(parents);
}

/// Groups stand in the order of their values, whatever the rows are sorted by.
void TDataSetModel::BuildGroups()
{
    std::vector<TRowOutline::TLevel> levels;
    for (const QString &name : std::as_const(FGroupFields)) {
        TField *const field = DataSet()->FindField(name);
        if (!field)
            continue;
        const int described = ColumnOf(name);
        const TColumn column = described < 0 ? TColumn{Field(name).P, field} : FColumns[described];
        QHash<QString, int> known;
        QStringList names;
        std::vector<int> firsts, groupOf;
        groupOf.reserve(FRows.Count());
        for (int place = 0; place < FRows.Count(); ++place) {
            const QString text = TextAt(place, column);
            if (place > 0 && text == names[groupOf.back()]) {
                groupOf.push_back(groupOf.back());
                continue;
            }
            const auto found = known.constFind(text);
            groupOf.push_back(found == known.cend() ? int(names.size()) : *found);
            if (found != known.cend())
                continue;
            known.insert(text, int(names.size()));
            names += text;
            firsts.push_back(place);
        }
        const std::vector<quint64> order =
            SortKeys(int(names.size()), [&](int group) { return DataSet()->ValueAt(firsts[group], field); });
        std::vector<int> sorted(names.size()), ranks(names.size());
        std::iota(sorted.begin(), sorted.end(), 0);
        std::stable_sort(sorted.begin(), sorted.end(), [&](int a, int b) { return order[a] < order[b]; });
        TRowOutline::TLevel &level = levels.emplace_back();
        for (const int group : sorted) {
            ranks[group] = int(level.Names.size());
            level.Names += names[group];
        }
        for (int &group : groupOf)
            group = ranks[group];
        level.GroupOf = std::move(groupOf);
    }
    const auto hasFooter = [this](const TColumn &column) { return column.Field && HasGroupFooter(*column.Field); };
    if (levels.empty())
        FOutline.reset();
    else
        FOutline->Group(levels,
                        FGroupFooters && HasGroupFooter && std::any_of(FColumns.begin(), FColumns.end(), hasFooter));
}

bool TDataSetModel::DecidesPlace(const TField *field) const
{
    return !FIdField.isEmpty() && field && !field->FieldName().compare(FParentField, Qt::CaseInsensitive);
}

bool TDataSetModel::IsFooter(const QModelIndex &index) const
{
    return IsHeading(index) && FOutline->IsFooter(index.row());
}

QString TDataSetModel::HeadingKey(const QModelIndex &index) const
{
    return IsHeading(index) ? FOutline->KeyOfHeading(int(index.internalId())) : QString();
}

int TDataSetModel::LevelOf(const QModelIndex &index) const
{
    return FOutline && index.isValid() ? FOutline->LevelOf(index.row()) : 0;
}

QModelIndex TDataSetModel::Above(const QModelIndex &line) const
{
    return FOutline && line.isValid() ? index(FOutline->LineAbove(line.row()), line.column()) : QModelIndex();
}

bool TDataSetModel::HasBelow(const QModelIndex &index) const
{
    return FOutline && index.isValid() && FOutline->HasBelow(index.row());
}

bool TDataSetModel::IsOpen(const QModelIndex &index) const
{
    return HasBelow(index) && FOutline->IsOpen(index.row());
}

void TDataSetModel::SetOpen(const QModelIndex &index, bool open)
{
    if (!HasBelow(index) || IsOpen(index) == open)
        return;
    const int line = index.row(), below = FOutline->CountBelow(line);
    if (open)
        beginInsertRows({}, line + 1, line + below);
    else
        beginRemoveRows({}, line + 1, line + below);
    FOutline->Toggle(line);
    for (int column = 1; FOutline->HasFooters() && column < columnCount(); ++column)
        FGroupTexts.remove({int(index.internalId()), column});
    if (open)
        endInsertRows();
    else
        endRemoveRows();
    Q_EMIT dataChanged(index.siblingAtColumn(0), index.siblingAtColumn(columnCount() - 1));
}

bool TDataSetModel::HasBranches() const
{
    return FOutline && FOutline->HasBranches();
}

void TDataSetModel::SetOpenLevels(int count)
{
    if (!HasBranches())
        return;
    FOutline->SetOpenLevels(count);
    Rearrange();
    Q_EMIT Folded();
    Q_EMIT CursorMoved();
}

void TDataSetModel::Reveal(int place)
{
    if (!FOutline || place < 0 || FOutline->LineOf(place) >= 0)
        return;
    FOutline->Reveal(place);
    Rearrange();
}

QModelIndex TDataSetModel::IndexShowing(int place, int column) const
{
    return FOutline ? index(FOutline->LineShowing(place), column) : IndexOf(place, column);
}

std::vector<int> TDataSetModel::PlacesOf(const QModelIndex &index) const
{
    if (!index.isValid())
        return {};
    return FOutline ? FOutline->RowsOf(index.row()) : std::vector{PlaceOf(index)};
}

int TDataSetModel::CountAt(const QModelIndex &index) const
{
    return !IsHeading(index) ? 1 : IsOpen(index) || IsFooter(index) ? 0 : int(FOutline->RowsOf(index.row()).size());
}

std::vector<TDataSetModel::TLine> TDataSetModel::Lines() const
{
    std::vector<TLine> lines;
    if (!FOutline) {
        if (DataSet())
            DataSet()->RecordCount(); // all of them
        for (int place = 0; place < FRows.Count(); ++place)
            lines.push_back({place});
        return lines;
    }
    TRowOutline all = *FOutline;
    all.SetOpenLevels(INT_MAX);
    for (int line = 0; line < all.Count(); ++line) {
        lines.push_back({qMax(-1, all.RowAt(line)), all.LevelOf(line)});
        for (int column = 0; all.RowAt(line) < 0 && column < columnCount(); ++column)
            lines.back().Texts += HeadingText(all, line, column);
    }
    return lines;
}

std::vector<int> TDataSetModel::Order() const
{
    return FOutline ? FOutline->Rows() : std::vector<int>();
}

int TDataSetModel::NumberOf(const QModelIndex &index) const
{
    return FOutline ? FOutline->NumberOf(index.row()) : PlaceOf(index) + 1;
}

int TDataSetModel::PlaceOf(const QModelIndex &index) const
{
    return index.isValid() ? qMax(-1, int(qintptr(index.internalId()))) : -1;
}

QModelIndex TDataSetModel::IndexOf(int place, int column) const
{
    if (place < 0 || place >= FRows.Count())
        return {};
    return index(FOutline ? FOutline->LineOf(place) : place, column);
}

void TDataSetModel::ShowRow(int place)
{
    if (const QModelIndex first = IndexOf(place); first.isValid())
        Q_EMIT dataChanged(first, first.siblingAtColumn(columnCount() - 1));
}

QModelIndex TDataSetModel::index(int row, int column, const QModelIndex &parent) const
{
    if (row < 0 || row >= rowCount(parent) || column < 0 || column >= columnCount())
        return {};
    return createIndex(row, column, quintptr(qintptr(FOutline ? FOutline->RowAt(row) : row)));
}

QModelIndex TDataSetModel::parent(const QModelIndex &) const
{
    return {};
}

int TDataSetModel::rowCount(const QModelIndex &parent) const
{
    if (parent.isValid())
        return 0;
    return FOutline ? FOutline->Count() : FRows.Count();
}

int TDataSetModel::columnCount(const QModelIndex &) const
{
    return int(FColumns.size());
}

// Cells

const TChoice *TDataSetModel::ChoiceAt(int place, const TColumn &column) const
{
    const int choice = column.ChoiceOf.value(PlainText(DataSet()->ValueAt(place, column.Field)), -1);
    return choice < 0 ? nullptr : &column.Props.Choices[choice];
}

bool TDataSetModel::IsYesAt(int place, const TColumn &column) const
{
    const QVariant value = DataSet()->ValueAt(place, column.Field);
    if (!column.Props.Checked.isEmpty())
        return column.Props.Checked.split(u';').contains(PlainText(value), Qt::CaseInsensitive);
    return value.typeId() == qMetaTypeId<TDecimal>() ? Held<TDecimal>(value) != TDecimal() : value.toBool();
}

QString TDataSetModel::TextAt(int place, const TColumn &column) const
{
    if (!column.Field)
        return {};
    if (!column.ChoiceOf.isEmpty()) {
        if (const TChoice *const choice = ChoiceAt(place, column))
            return choice->Text;
    } else if (column.IsCheck) {
        return IsYesAt(place, column) ? QStringLiteral("Tak") : QStringLiteral("Nie");
    } else if (column.Props.Edit == ekLookup && !column.Props.AnyText && !column.Field->OnGetText) {
        const QVariant key = DataSet()->ValueAt(place, column.Field);
        const QString plain = PlainText(key);
        if (const auto known = column.Texts.constFind(plain); known != column.Texts.cend())
            return *known;
        const QString text = LookupText(column.Props.List, key);
        if (const TDataSet *const list = column.Props.List.DataSet; !list || list->State() != dsOpening)
            column.Texts.insert(plain, text);
        return text;
    }
    return DataSet()->DisplayTextAt(place, column.Field);
}

/// "Dostawca: STALMET (12)" above its rows, "Razem STALMET" below them.
QString TDataSetModel::HeadingText(const TRowOutline &outline, int line, int column) const
{
    const std::vector<int> rows = outline.RowsOf(line);
    const bool isFooter = outline.IsFooter(line);
    if (column == 0) {
        const QString name = outline.NameOf(line).isEmpty() ? QStringLiteral("(brak)") : outline.NameOf(line);
        if (isFooter)
            return QStringLiteral("Razem ") + name;
        QStringList groups = FGroupFields; // a stored arrangement may have some whose column is gone
        groups.removeIf([this](const QString &fieldName) { return !DataSet()->FindField(fieldName); });
        const TField *const group = DataSet()->FindField(groups.value(outline.LevelOf(line)));
        return QStringLiteral("%1: %2 (%3)").arg(group ? LabelInText(*group) : QString(), name).arg(rows.size());
    }
    TField *const field = FieldAt(column);
    if (!field || !OnGroupText)
        return {};
    const QString text = OnGroupText(*field, rows, isFooter);
    const bool standsBelow = outline.HasFooters() && outline.IsOpen(line) && text == OnGroupText(*field, rows, true);
    return standsBelow ? QString() : text;
}

TCellParams TDataSetModel::CellParams(const QModelIndex &index) const
{
    TCellParams cell{FieldAt(index.column()), PlaceOf(index)};
    if (!DataSet() || !cell.Field || cell.Row < 0)
        return cell;
    try {
        if (const TColumn &column = FColumns[index.column()]; column.HasPictures)
            if (const TChoice *const choice = ChoiceAt(cell.Row, column))
                cell.Icon = choice->Icon;
        if (OnGetCellParams)
            DataSet()->ReadRow(cell.Row, [&] { OnGetCellParams(cell); });
    } catch (...) {
        TApplication::HandleException();
    }
    return cell;
}

QVariant TDataSetModel::data(const QModelIndex &index, int role) const
{
    if (!index.isValid() || !DataSet())
        return {};
    const TColumn &column = FColumns[index.column()];
    try {
        switch (role) {
        case Qt::DisplayRole:
            if (IsHeading(index)) {
                QString &text = FGroupTexts[{int(index.internalId()), index.column()}];
                if (text.isNull())
                    text = HeadingText(*FOutline, index.row(), index.column()) + QLatin1String("");
                return text;
            }
            return TextAt(PlaceOf(index), column);
        case Qt::EditRole:
            return column.Field && !IsHeading(index) ? DataSet()->ValueAt(PlaceOf(index), column.Field) : QVariant();
        case Qt::TextAlignmentRole:
            return headerData(index.column(), Qt::Horizontal, role);
        case Qt::CheckStateRole:
            if (!column.IsCheck || !column.Field || IsHeading(index))
                return {};
            return IsYesAt(PlaceOf(index), column) ? Qt::Checked : Qt::Unchecked;
        case CheckRole:
            return IsChecked && !IsHeading(index) && IsChecked(PlaceOf(index));
        default:
            return {};
        }
    } catch (...) {
        TApplication::HandleException();
        return {};
    }
}

bool TDataSetModel::canFetchMore(const QModelIndex &parent) const
{
    const auto *const rows = qobject_cast<TClientDataSet *>(DataSet());
    return !parent.isValid() && rows && rows->IsComplete() && !rows->ProviderEOF() && !rows->IsEditing();
}

void TDataSetModel::fetchMore(const QModelIndex &)
{
    TApplication::Safely([this] { static_cast<TClientDataSet *>(DataSet())->GetNextPacket(); });
}

QVariant TDataSetModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (orientation == Qt::Vertical || section < 0 || section >= columnCount())
        return {};
    if (role == Qt::DisplayRole)
        return FColumns[section].Title;
    if (role == Qt::ToolTipRole)
        return Column(section).Hint.isEmpty() ? QString(FColumns[section].Title).replace(u'|', u'\n')
                                              : Column(section).Hint;
    if (role != Qt::TextAlignmentRole || !DataSet())
        return {};
    const TColumn &column = FColumns[section];
    if (column.IsCheck)
        return int(Qt::AlignCenter);
    // Texts that stand for numbers are texts all the same.
    if (!column.Field ||
        (!column.Field->HasAlignment() && (column.Props.Edit == ekLookup || column.Props.Edit == ekChoice)))
        return int(Qt::AlignLeft | Qt::AlignVCenter);
    return int(column.Field->Alignment() | Qt::AlignVCenter);
}

Qt::ItemFlags TDataSetModel::flags(const QModelIndex &index) const
{
    if (!index.isValid())
        return Qt::NoItemFlags;
    Qt::ItemFlags flags = Qt::ItemIsEnabled | Qt::ItemIsSelectable;
    const TColumn &column = FColumns[index.column()];
    if (column.Field && !column.Props.ReadOnly && column.Props.InTable.Focusing && column.Field->CanModify() &&
        !IsHeading(index))
        flags |= Qt::ItemIsEditable;
    return flags | Qt::ItemNeverHasChildren;
}
