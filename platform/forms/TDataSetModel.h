#pragma once

#include <QAbstractItemModel>
#include <QColor>
#include <QPointer>

#include <functional>
#include <memory>

#include "Form.h"

class TDataSet;
class TDataSource;
class TField;

/// How one cell is to look. Whoever changes it reads the row's fields: they hold its values meanwhile.
struct TCellParams
{
    TField *Field;
    int Row;                  // from 0, in the order shown
    QColor Color, Background; // invalid: as usual
    bool Bold = false;
    QIcon Icon;
};

/// The rows of a dataset for tables and trees. It follows the dataset's changes, decodes only what is asked for, and
/// writes what is edited into the fields of the current row.
///
/// Without a description it has a column for every visible field, in their order, and looks as they do.
class TDataSetModel : public QAbstractItemModel
{
    Q_OBJECT
public:
    /// Beside Qt's own: whether the row has a check mark.
    enum { CheckRole = Qt::UserRole };

    explicit TDataSetModel(QObject *owner = nullptr);
    ~TDataSetModel() override;

    TDataSource *DataSource() const;
    void SetDataSource(TDataSource *source);
    /// Null when there is none or it is closed.
    TDataSet *DataSet() const;

    // Columns
    /// Described as the fields of a form are: {Field("symbol"), Field("netto", "Cena|netto").Width(10)}. What is left
    /// open follows from the field.
    void SetColumns(const std::vector<TFormElement> &columns);
    /// They are those of the dataset: what the user changes about them is to be changed there.
    bool HasOwnColumns() const { return !FDescription.empty(); }
    const TElementProps &Column(int column) const { return FColumns[column].Props; }
    /// Completes the descriptions by what the program knows of their fields.
    std::function<void(TElementProps &column, const TField &field)> OnDescribe;
    /// Cells that only the program changes.
    void SetColumnReadOnly(const QString &fieldName, bool readOnly);
    /// Null when the dataset has no such field.
    TField *FieldAt(int column) const;
    int ColumnOf(const QString &fieldName) const;
    QString Caption(int column) const { return FColumns[column].Caption; }
    /// In characters.
    int Width(int column) const;

    // Rows
    /// Rows stand below the one whose id is their parent's. Those without one, or whose parent is not shown, are on
    /// top.
    void SetTree(const QString &idField, const QString &parentField);
    /// The row's place in the dataset, -1 for none.
    int PlaceOf(const QModelIndex &index) const;
    QModelIndex IndexOf(int place, int column = 0) const;

    std::function<void(TCellParams &cell)> OnGetCellParams;
    TCellParams CellParams(const QModelIndex &index) const;
    /// Who keeps the check marks; without, no row has one.
    std::function<bool(int row)> IsChecked;
    std::function<void(int row, bool checked)> SetChecked;

    QModelIndex index(int row, int column, const QModelIndex &parent = {}) const override;
    QModelIndex parent(const QModelIndex &index) const override;
    int rowCount(const QModelIndex &parent = {}) const override;
    int columnCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override;
    bool setData(const QModelIndex &index, const QVariant &value, int role = Qt::EditRole) override;
    bool canFetchMore(const QModelIndex &parent) const override;
    void fetchMore(const QModelIndex &parent) override;
    QVariant headerData(int section, Qt::Orientation orientation, int role = Qt::DisplayRole) const override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;

Q_SIGNALS:
    /// The dataset's current row is another one, or stands elsewhere.
    void CursorMoved();
    /// Opened, closed or exchanged.
    void ActiveChanged();
    /// Browse, edit or insert began or ended.
    void EditingChanged();
    /// What is being typed is needed in its field now.
    void UpdateData();
    /// A note that the program has passed on to all views of the dataset.
    void Notified(int note);

private:
    class TLink;
    struct TNode;
    struct TColumn
    {
        TElementProps Props;
        // Gone as soon as the dataset is closed, while views are told later and painted in between.
        QPointer<TField> Field;
        QString Caption;
    };

    std::vector<TColumn> ColumnsOf(TDataSet *dataSet) const;
    void FollowLayout();
    void Reset();
    /// Rows came, went or changed their order.
    void Rearrange();
    void ReadRows();
    void BuildTree();
    void ShowRow(int place);
    bool IsTree() const { return !FIdField.isEmpty(); }
    /// In trees marks stand right before the texts.
    bool HasCheckBox(const QModelIndex &index) const { return IsTree() && index.column() == 0 && IsChecked; }
    QString TextAt(int place, const TColumn &column) const;

    std::unique_ptr<TLink> FLink;
    std::vector<TFormElement> FDescription;
    std::vector<TColumn> FColumns;
    std::vector<quint64> FRows; // as the views know them: they are told after the dataset has changed
    QString FIdField, FParentField;
    std::vector<TNode> FNodes; // of a tree, by place; the last one is above all
};
