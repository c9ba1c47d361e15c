#include "TDataSetModel.h"

#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"

#include "TApplication.h"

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
        if (from != to || FModel.IsTree())
            return DataSetChanged();
        FModel.ShowRow(to);
    }
    void DataSetScrolled(int) override { Q_EMIT FModel.CursorMoved(); }
    void RecordChanged(TField *field) override
    {
        // The row stands below another one now.
        if (FModel.IsTree() && field && !field->FieldName().compare(FModel.FParentField, Qt::CaseInsensitive))
            return DataSetChanged();
        FModel.ShowRow(DataSet()->RecNo() - 1);
    }
    void LayoutChanged() override { FModel.FollowLayout(); }
    void UpdateData() override { Q_EMIT FModel.UpdateData(); }
    void Notified(int note) override { Q_EMIT FModel.Notified(note); }

    TDataSetModel &FModel;
};

struct TDataSetModel::TNode
{
    int Parent = 0; // its place
    int Row = 0;    // among its parent's children
    std::vector<int> Children;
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
    for (const TFormElement &element : FDescription)
        columns.push_back({element.P, dataSet ? dataSet->FindField(element.P.Name) : nullptr});
    if (!HasOwnColumns() && dataSet)
        for (TField *field : dataSet->Fields())
            if (field->Visible())
                columns.push_back({Field(field->FieldName()).P, field});
    for (auto &[props, field, caption] : columns) {
        if (field && OnDescribe)
            OnDescribe(props, *field);
        caption = !props.Caption.isEmpty() ? props.Caption : field ? field->DisplayLabel() : props.Name;
    }
    return columns;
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
    const auto &[props, field, caption] = FColumns[column];
    return props.Width > 0 ? props.Width : field ? field->DisplayWidth() : 10;
}

// Rows

void TDataSetModel::SetTree(const QString &idField, const QString &parentField)
{
    FIdField = idField;
    FParentField = parentField;
    Reset();
    Q_EMIT CursorMoved();
}

void TDataSetModel::Reset()
{
    beginResetModel();
    FColumns = ColumnsOf(DataSet());
    ReadRows();
    endResetModel();
}

void TDataSetModel::ReadRows()
{
    const TDataSet *const dataSet = DataSet();
    FRows.resize(dataSet ? dataSet->RecordCount() : 0);
    for (size_t place = 0; place < FRows.size(); ++place)
        FRows[place] = dataSet->RowIdAt(int(place));
    if (IsTree())
        BuildTree();
}

void TDataSetModel::Rearrange()
{
    Q_EMIT layoutAboutToBeChanged({}, VerticalSortHint);
    const QModelIndexList before = persistentIndexList();
    std::vector<quint64> rows;
    for (const QModelIndex &index : before)
        rows.push_back(FRows[PlaceOf(index)]);
    ReadRows();
    QModelIndexList after;
    for (qsizetype i = 0; i < before.size(); ++i)
        after += IndexOf(DataSet()->RowOfId(rows[i]), before[i].column());
    changePersistentIndexList(before, after);
    Q_EMIT layoutChanged({}, VerticalSortHint);
}

void TDataSetModel::BuildTree()
{
    const int count = int(FRows.size());
    FNodes.assign(count + 1, {});
    if (count == 0)
        return;
    const TDataSet &dataSet = *DataSet();
    const TField *const id = dataSet.FieldByName(FIdField), *const parent = dataSet.FieldByName(FParentField);
    QHash<QString, int> places;
    for (int place = 0; place < count; ++place)
        places.insert(PlainText(dataSet.ValueAt(place, id)), place);
    for (int place = 0; place < count; ++place)
        FNodes[place].Parent = places.value(PlainText(dataSet.ValueAt(place, parent)), count);
    // Rows that stand below themselves would never be seen: the ring is cut where it is met.
    std::vector<int> seenFrom(count, -1);
    for (int place = 0; place < count; ++place)
        for (int at = place; at != count && seenFrom[at] < 0; at = FNodes[at].Parent) {
            seenFrom[at] = place;
            const int above = FNodes[at].Parent;
            if (above != count && seenFrom[above] == place)
                FNodes[at].Parent = count;
        }
    for (int place = 0; place < count; ++place) {
        std::vector<int> &siblings = FNodes[FNodes[place].Parent].Children;
        FNodes[place].Row = int(siblings.size());
        siblings.push_back(place);
    }
}

int TDataSetModel::PlaceOf(const QModelIndex &index) const
{
    return index.isValid() ? int(index.internalId()) : -1;
}

QModelIndex TDataSetModel::IndexOf(int place, int column) const
{
    if (place < 0 || place >= int(FRows.size()) || column < 0 || column >= columnCount())
        return {};
    return createIndex(IsTree() ? FNodes[place].Row : place, column, quintptr(place));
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
    const int place = IsTree() ? FNodes[parent.isValid() ? PlaceOf(parent) : FRows.size()].Children[row] : row;
    return createIndex(row, column, quintptr(place));
}

QModelIndex TDataSetModel::parent(const QModelIndex &index) const
{
    return IsTree() && index.isValid() ? IndexOf(FNodes[PlaceOf(index)].Parent) : QModelIndex();
}

int TDataSetModel::rowCount(const QModelIndex &parent) const
{
    if (!IsTree())
        return parent.isValid() ? 0 : int(FRows.size());
    if (parent.column() > 0 || FNodes.empty())
        return 0;
    return int(FNodes[parent.isValid() ? PlaceOf(parent) : FRows.size()].Children.size());
}

int TDataSetModel::columnCount(const QModelIndex &) const
{
    return int(FColumns.size());
}

// Cells

QString TDataSetModel::TextAt(int place, const TColumn &column) const
{
    const auto &[props, field, caption] = column;
    if (!field)
        return {};
    if (!props.Choices.isEmpty()) {
        const QString value = PlainText(DataSet()->ValueAt(place, field));
        for (const TChoice &choice : props.Choices)
            if (PlainText(choice.Value) == value)
                return choice.Text;
    }
    return DataSet()->DisplayTextAt(place, field);
}

TCellParams TDataSetModel::CellParams(const QModelIndex &index) const
{
    TCellParams cell{FieldAt(index.column()), PlaceOf(index)};
    if (OnGetCellParams && DataSet() && cell.Field) {
        try {
            DataSet()->ReadRow(cell.Row, [&] { OnGetCellParams(cell); });
        } catch (...) {
            TApplication::HandleException();
        }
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
            return TextAt(PlaceOf(index), column);
        case Qt::EditRole:
            return column.Field ? DataSet()->ValueAt(PlaceOf(index), column.Field) : QVariant();
        case Qt::TextAlignmentRole:
            return int((column.Field ? column.Field->Alignment() : Qt::AlignLeft) | Qt::AlignVCenter);
        case CheckRole:
            return IsChecked && IsChecked(PlaceOf(index));
        case Qt::CheckStateRole:
            return HasCheckBox(index) ? QVariant(IsChecked(PlaceOf(index)) ? Qt::Checked : Qt::Unchecked) : QVariant();
        default:
            return {};
        }
    } catch (...) {
        TApplication::HandleException();
        return {};
    }
}

bool TDataSetModel::setData(const QModelIndex &index, const QVariant &value, int role)
{
    if (role != Qt::CheckStateRole || !HasCheckBox(index) || !SetChecked)
        return false;
    TApplication::Safely([&] { SetChecked(PlaceOf(index), value.toInt() == Qt::Checked); });
    return true;
}

bool TDataSetModel::canFetchMore(const QModelIndex &parent) const
{
    const auto *const rows = qobject_cast<TClientDataSet *>(DataSet());
    return !parent.isValid() && rows && !rows->ProviderEOF() && !rows->IsEditing();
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
        return Caption(section);
    if (role == Qt::ToolTipRole)
        return Column(section).Hint.isEmpty() ? Caption(section).replace(u'|', u'\n') : Column(section).Hint;
    return role == Qt::TextAlignmentRole ? data(index(0, section), role) : QVariant();
}

Qt::ItemFlags TDataSetModel::flags(const QModelIndex &index) const
{
    if (!index.isValid())
        return Qt::NoItemFlags;
    Qt::ItemFlags flags = Qt::ItemIsEnabled | Qt::ItemIsSelectable;
    const TColumn &column = FColumns[index.column()];
    if (column.Field && !column.Props.ReadOnly && column.Field->CanModify())
        flags |= Qt::ItemIsEditable;
    if (HasCheckBox(index))
        flags |= Qt::ItemIsUserCheckable;
    return IsTree() ? flags : flags | Qt::ItemNeverHasChildren;
}
