#pragma once

#include <QAbstractItemModel>
#include <QColor>
#include <QPointer>

#include <functional>
#include <memory>

#include "Form.h"
#include "platform/data/TShownRows.h"

class TDataSet;
class TDataSource;
class TField;
class TRowOutline;

/// How one cell is to look. Whoever changes it reads the row's fields: they hold its values meanwhile.
struct TCellParams
{
    TField *Field;
    int Row;                  // from 0, in the order shown
    QColor Color, Background; // invalid: as usual
    bool Bold = false, Italic = false, Underline = false, StrikeOut = false;
    QIcon Icon;
    qreal IconWidth = 1; // in its heights
    qreal Bar = 0;       // so much of the cell is filled with its colour: 0 nothing, 1 all of it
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
    /// Whether the columns were described. Else they are those of the dataset, and what the user changes about them is
    /// to be changed there.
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
    /// Yes or no, shown as a check box.
    bool IsCheck(int column) const { return FColumns[column].IsCheck; }
    /// Whether the column's values are shown with pictures.
    bool HasPictures(int column) const { return FColumns[column].HasPictures; }
    /// People read other texts than its field gives: those of choices, or of a list.
    bool HasOwnTexts(int column) const;

    // Records of several lines: columns stand under others, and share their place among the titles.
    int RecordLines() const { return FRecordLines; }
    /// The column whose place it has: its own, unless it stands under another.
    int TopOf(int column) const { return FColumns[column].Top; }
    /// All columns in its place, from the top.
    const QList<int> &StackOf(int column) const { return FColumns[TopOf(column)].Stack; }
    /// "Było", "Jest"; none when the lines have no names.
    const QStringList &LineCaptions() const { return FLineCaptions; }

    // Rows
    /// The row's place in the dataset, -1 for none and for the heading or footer of a group.
    int PlaceOf(const QModelIndex &index) const;
    /// Invalid for a row that a closed line hides.
    QModelIndex IndexOf(int place, int column = 0) const;

    // Lines above others
    /// Rows with the same texts in these fields stand together below a heading, group within group. The dataset keeps
    /// its order, which is that of the rows inside a group.
    void SetGroups(const QStringList &fieldNames);
    const QStringList &Groups() const { return FGroupFields; }
    /// Rows stand below the one whose id is their parent's. Those without one, or whose parent is not shown, are on
    /// top.
    void SetTree(const QString &idField, const QString &parentField);
    /// Open groups end with a line of their sums, when there are any.
    void SetGroupFooters(bool on);
    /// Groups and branches are open until somebody closes them.
    void SetExpandGroups(bool on);
    bool HasLevels() const { return FOutline != nullptr; }
    /// A line that is no row: the heading of a group, or its footer.
    bool IsHeading(const QModelIndex &index) const { return index.isValid() && qintptr(index.internalId()) < 0; }
    bool IsFooter(const QModelIndex &index) const;
    /// By which a heading is known again once the rows are others; empty for a row.
    QString HeadingKey(const QModelIndex &index) const;
    int LevelOf(const QModelIndex &index) const;
    /// Whether any row has others below it.
    bool HasBranches() const;
    /// The line that this one stands below; invalid on top.
    QModelIndex Above(const QModelIndex &index) const;
    bool HasBelow(const QModelIndex &index) const;
    bool IsOpen(const QModelIndex &index) const;
    void SetOpen(const QModelIndex &index, bool open);
    /// So many levels show what is below them, the others do not.
    void SetOpenLevels(int count);
    void Reveal(int place);
    /// The row's own index, or that of the closed line that hides it.
    QModelIndex IndexShowing(int place, int column = 0) const;
    /// The row and all below it; of a heading all rows of its group.
    std::vector<int> PlacesOf(const QModelIndex &index) const;
    /// How many rows a line stands for: a heading for those that it hides.
    int CountAt(const QModelIndex &index) const;
    /// Everything in the order in which it is read, whatever is closed: rows by their places, and headings (-1) with
    /// what they say of each column.
    struct TLine
    {
        int Place;
        int Level = 0;
        QStringList Texts = {};
    };
    std::vector<TLine> Lines() const;
    /// The rows alone, by their places. None when people read them in the dataset's order.
    std::vector<int> Order() const;
    /// What the heading or footer of a group says of a column, such as the sum of these rows.
    std::function<QString(TField &column, const std::vector<int> &places, bool isFooter)> OnGroupText;
    std::function<bool(TField &column)> HasGroupFooter;
    /// The row's number for people, from 1: in groups that within its group.
    int NumberOf(const QModelIndex &index) const;

    /// As people read it.
    QString CellText(int place, int column) const { return TextAt(place, FColumns[column]); }
    std::function<void(TCellParams &cell)> OnGetCellParams;
    TCellParams CellParams(const QModelIndex &index) const;
    /// Who keeps the check marks; without, no row has one.
    std::function<bool(int row)> IsChecked;
    std::function<void(int row, bool checked)> SetChecked;

    QModelIndex index(int row, int column, const QModelIndex &parent = {}) const override;
    QModelIndex parent(const QModelIndex &index) const override;
    int rowCount(const QModelIndex &parent = {}) const override;
    int columnCount(const QModelIndex &parent = {}) const override;
    /// A cell's contents; of a heading its group's name in the first column, and what is said of the others.
    QVariant data(const QModelIndex &index, int role = Qt::DisplayRole) const override;
    bool canFetchMore(const QModelIndex &parent) const override;
    void fetchMore(const QModelIndex &parent) override;
    QVariant headerData(int section, Qt::Orientation orientation, int role = Qt::DisplayRole) const override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;

Q_SIGNALS:
    /// The dataset's current row is another one, or stands elsewhere. Somebody who goes to a row wants to see it.
    void CursorMoved(bool isSought = false);
    /// Somebody has closed all lines of some level.
    void Folded();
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
    struct TColumn
    {
        TElementProps Props;
        // Gone as soon as the dataset is closed, while views are told later and painted in between.
        QPointer<TField> Field;
        QString Caption;
        QString Title = {};                         // of its place among the titles
        QHash<QString, int> ChoiceOf = {};          // by the value's plain text
        mutable QHash<QString, QString> Texts = {}; // of a list's keys, which may have to be asked for
        bool IsCheck = false, HasPictures = false;
        int Top = 0;
        QList<int> Stack = {};
    };

    std::vector<TColumn> ColumnsOf(TDataSet *dataSet) const;
    void FollowLayout();
    void StackColumns();
    void NameStack(TColumn &top);
    void AwaitRows() const;
    void Reset();
    /// Rows came, went or changed their order.
    void Rearrange();
    void Regroup();
    void ReadRows();
    void BuildOutline();
    void BuildGroups();
    void BuildTree();
    void ShowRow(int place);
    /// The row stands elsewhere when that field changes.
    bool DecidesPlace(const TField *field) const;
    QString TextAt(int place, const TColumn &column) const;
    const TChoice *ChoiceAt(int place, const TColumn &column) const;
    bool IsYesAt(int place, const TColumn &column) const;
    QString HeadingText(const TRowOutline &outline, int line, int column) const;

    std::unique_ptr<TLink> FLink;
    std::vector<TFormElement> FDescription;
    std::vector<TColumn> FColumns;
    TShownRows FRows; // as the views know them: they are told after the dataset has changed
    QString FIdField, FParentField;
    QStringList FGroupFields;
    bool FGroupFooters = false, FExpandGroups = false;
    int FRecordLines = 1;
    QStringList FLineCaptions;
    std::unique_ptr<TRowOutline> FOutline;                   // null for rows one below the other
    mutable QHash<std::pair<int, int>, QString> FGroupTexts; // by line and column
};
