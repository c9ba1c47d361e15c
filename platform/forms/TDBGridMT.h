#pragma once

#include <QTableView>
#include <QTimer>

#include <memory>

#include "TDataSetModel.h"
#include "TFieldNote.h"
#include "TViewCursor.h"
#include "TViewEdge.h"

class EError;
class QLineEdit;
class TCellDelegate;
class TTitleHeader;

enum TDBGridOption {
    dgEditing = 1, // cells can be edited; otherwise rows are looked at and chosen
    dgTitles = 2,
    dgIndicator = 4,
    dgColumnResize = 8, // columns can be sized and moved
    dgColLines = 16,
    dgRowLines = 32,
    dgMultiSelect = 64,
    dgConfirmDelete = 128,
    dgFooter = 0x100,       // the sums below the columns, when there are any
    dgGroupFooters = 0x200, // and those below each open group
    dgExpandGroups = 0x400, // groups are open until somebody closes them
    dgNewItemRow = 0x800,   // where rows can be added, a line below them says so
    dgNavigator = 0x1000,
    dgFilterRow = 0x2000 // in lists: a line below the titles to type conditions into
};
Q_DECLARE_FLAGS(TDBGridOptions, TDBGridOption)
Q_DECLARE_OPERATORS_FOR_FLAGS(TDBGridOptions)

/// How the paper is written that is typed into a table. Most are written row by row, and need nothing of this.
struct TPaper
{
    QStringList Followed;   // of these fields one follows the other, in each of the rows that stand there already
    QString FollowedUpTo;   // the second of them is reckoned from the first, and holds this field's value at the most
    QString BeginsWith;     // with this field a row does
    QStringList EndsWith;   // what stands behind one of these is seldom typed
    QStringList WaitsFor;   // the rows on it are those where one of these is left
    QStringList Amounts;    // what follows the name of the goods, and tells by itself in which column it belongs
    bool LeadsDown = false; // column by column
    bool TabStays = false, EnterStays = false; // in the last cell
};

struct TTypedPath;

/// A table of a dataset's rows. Its current row is the dataset's; moving about, editing and deleting here does so
/// there. Titles have several levels ("Cena|netto", "Cena|brutto"), sums may stand below, marks on the left.
class TDBGridMT : public QTableView
{
    Q_OBJECT
public:
    explicit TDBGridMT(QWidget *owner = nullptr);
    ~TDBGridMT() override;

    TDataSetModel *Model() const { return FModel; }
    TDataSource *DataSource() const { return FModel->DataSource(); }
    virtual void SetDataSource(TDataSource *source) { FModel->SetDataSource(source); }
    /// Null when there is none or it is closed.
    TDataSet *DataSet() const { return FModel->DataSet(); }

    /// Described as the fields of a form are; none: every visible field of the dataset.
    void SetColumns(const std::vector<TFormElement> &columns) { FModel->SetColumns(columns); }

    TDBGridOptions Options() const { return FOptions; }
    void SetOptions(TDBGridOptions options);
    void SetOption(TDBGridOption option, bool on) { SetOptions(TDBGridOptions(FOptions).setFlag(option, on)); }
    TIndicators GetIndicators() const { return FMarks->Indicators(); }
    void SetIndicators(TIndicators indicators) { FMarks->SetIndicators(indicators); }
    /// A picture at the left of each row. The function reads the row's fields: they hold its values meanwhile.
    void SetIndicatorPicture(std::function<QIcon()> picture);
    bool ReadOnly() const { return FReadOnly; }
    void SetReadOnly(bool readOnly);
    /// Ctrl+Delete deletes rows.
    bool AllowDelete = false;
    /// Neither Down behind the last row nor Insert adds one.
    bool DisableDownKeyAppend = false;
    /// Whoever types from paper finds no struck-out rows there: keys lead past them.
    bool PassesStruckOut = false;
    /// What was entered is given up with the window, where that asks, and not by Escape.
    bool WindowAsks = false;
    TPaper Paper;
    /// The columns share the width there is.
    void SetAutoFitColWidths(bool fit);
    /// So many columns stay in sight while the others scroll; -1: as their description says.
    void SetFrozenCols(int count);
    int FrozenCols() const;
    int ChosenFrozenCols() const { return FFrozenCols; }
    /// Wide enough for its columns, within reason.
    QSize sizeHint() const override;
    /// Where rows are chosen, columns stay where they are.
    void scrollTo(const QModelIndex &index, ScrollHint hint = EnsureVisible) override;
    QRect visualRect(const QModelIndex &index) const override;
    QModelIndex indexAt(const QPoint &point) const override;

    // Sums below the columns
    int FooterRowCount() const { return FFooterRows; }
    void SetFooterRowCount(int count);
    /// What stands there; rows count from the top.
    std::function<QString(TField *column, int row)> OnFooterText;

    // Columns and rows as the user sees them
    int CurrentColumnIndex() const { return currentIndex().column(); }
    QString GetCurrentFieldName() const;
    int ColumnIndexOfField(const QString &fieldName) const { return FModel->ColumnOf(fieldName); }
    void FocusFieldColumn(const QString &fieldName);
    /// The first of these that can be typed in.
    void FocusFirstOf(const QStringList &fieldNames);
    void DisableColumnEdit(const QString &fieldName, bool disable) { FModel->SetColumnReadOnly(fieldName, disable); }
    QRect GetCurrentCellRect() const { return visualRect(currentIndex()); }
    /// In the order shown. The heading of a group stands for its rows.
    QList<int> SelectedPlaces() const { return FCursor->SelectedPlaces(); }
    /// As bookmarks.
    QStringList SelectedRows() const;
    int SelectedCount() const { return FCursor->SelectedCount(); }
    /// Opens or closes the group whose heading is current; false on a row.
    bool ToggleGroup();
    /// In whatever column the cursor stood, it goes to the cell that is filled in first; false when the row has none.
    bool BeginRow();
    /// In the column in which it stands when it is opened.
    void BeginInFirstColumn() { FCursor->BeginInFirstColumn(); }
    /// What a new row is about, chosen from a list or register: Down behind it leads on to what belongs to it.
    bool IsRowsSubject() const;
    /// Whoever types at once doesn't mean to replace what a standing row is about: a name begins another row, unless
    /// this one has just been made for him, and waits for its own.
    void PassSubject(bool waitsForName = false);
    /// Whoever went to a cell of a standing row himself types down its column: Enter leads on to the row below. Where
    /// it has led him along a row, in a new one and in the last it goes on so.
    bool TypesDown() const;
    /// Whoever has chosen the cell's value in another window is done with it, also when a command has led him there and
    /// no Enter leads him on: what he types next is for the cell behind it.
    void PassCell(const QPersistentModelIndex &cell);
    /// Closes the cell that is being typed in, whichever window is in front; false when its field refuses the text.
    bool FinishCell();
    /// Types the text into the current cell, in place of what stands there, and leaves it open; null where that one
    /// can't be typed in.
    QLineEdit *TypeIn(const QString &text);
    void GoOnAlong();
    /// In the new row in which he was interrupted.
    void TypeOn();
    void TypeDown(bool fromAbove = false);
    /// In the next record, which may have more rows.
    void GoOnDown();
    /// By Tab, from this column: Enter ends the row then, and leads to the same one of the next row.
    void GoAlong(int column);
    /// He has typed in it, or it is a new one: who passes over a cell of another row only goes to the one that he
    /// means.
    bool HasBegunRow() const;
    /// The current row is new, and he may not be through with it.
    bool IsHalfTyped() const;
    /// The column where he began to go along the row; -1 when he does not.
    int BegunColumn() const;
    /// The same by Enter.
    void EnterAlong(int column);
    /// Where he has begun to type this row, either way; -1 where he has stayed in one column.
    int FirstColumn() const;
    /// Where Down leads on: Enter behind a value has only gone on from it, and the next row's is meant.
    int ColumnBelow() const;
    int ColumnAbove() const;
    /// Enter in the table, or in the editor of its cell: as Tab, but down the column of who types there. False at the
    /// column's end, where he stays.
    bool LeadOn(QWidget &receiver);
    /// Rows that he has typed one below the other in a column; -1 for a new one, which he types along. None before he
    /// has typed at all: he has only come there.
    struct TTypedDown
    {
        int Column, Rows;
        bool IsAlong = false; // by Tab, from cell to cell
        bool StaysBelow() const { return Column >= 0 && (Rows > 1 || IsAlong); }
    };
    /// Typing has led him to where he is now. Who has typed down a column sees himself in it also in the new row behind
    /// the last one: Up leads back to the figure that he mends.
    void LedBy(TTypedDown typed);
    bool IsLed() const;
    /// He has left out this column in all rows so far, and types it now. What stands there may be taken over already.
    bool FillsColumn(bool isTaken = true);
    /// Who has gone up from a new row that he was typing, to mend another one, goes on in the cell where he was. There
    /// Down leads him, and no further; the Enter behind the mended value does so from any row.
    bool ComeBack(bool hasMended = false);
    /// He has gone up so, and Enter passes a value there: on his paper he may be back already.
    bool WaitsAbove();
    /// Rows were struck out, which is no slip, or are gone. True when he has come back.
    bool HasDeleted();
    /// Any other key there is for the new row, and that begins with its first cell. True when the key has led him where
    /// he is already.
    bool BeginsBelow(const QKeyEvent &key);
    /// What he has typed before he was led here, or is typing now.
    TTypedDown TypedDown() const;
    /// What was typed below this row in another record stands elsewhere in this one: he says which row he means.
    std::function<bool()> IsNextElsewhere = [] { return false; };
    /// Up or Down with which a cell was left: what is typed next is for a row, too.
    void LeaveCellBy(QKeyEvent &arrow);
    /// The next one in sight, past the headings of groups.
    QModelIndex RowBeside(const QModelIndex &row, int step, bool byArrow = false) const;
    /// Closes the cell that is being typed in; true when that gave up a text.
    bool GiveUpTyping();
    /// By Escape, a moment ago: another one was meant for the same slip, and neither for the row nor for the window.
    bool HasJustGivenUp() const;
    /// Who ends his lists by Escape may have taken back the last figure, and closes the window: it was meant to stay,
    /// and is named.
    void TellGivenUp();
    /// What was typed here goes nowhere, nor does what follows without another key between; says why.
    void Refuse();
    /// The same until somebody goes to a cell; without a reason that ends, also where the open cell was refused.
    void HoldTyping(const QString &why);
    /// For who gets the table's keys before it does: true when this one goes nowhere.
    bool Holds(QKeyEvent &key);
    /// Ticks the current row or takes its tick away, without a wish the other of both; several selected rows alike.
    void Tick(bool moveNext, std::optional<bool> checked = {});
    /// The row that was ticked last, while its tick has led on to the current one: nobody has chosen that, and commands
    /// for one row aren't about it. -1 once he has gone or pointed somewhere himself.
    int TickedPlace() const;
    /// Deletes the ticked rows, else the selected ones, after asking if the options say so.
    void DeleteSelected();

Q_SIGNALS:
    void TitleClick(int column);
    /// With another than the left button.
    void TitleMouseUp(int column, Qt::MouseButton button);
    /// On the marks at the left of the current row.
    void IndicatorClick(TIndicator indicator);
    void ColEnter();
    void OptionsChanged();

protected:
    bool event(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void keyboardSearch(const QString &text) override;
    void changeEvent(QEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void updateGeometries() override;
    void paintEvent(QPaintEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    void scrollContentsBy(int dx, int dy) override;
    bool isIndexHidden(const QModelIndex &index) const override;
    void closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint hint) override;
    using QTableView::edit;
    bool edit(const QModelIndex &index, EditTrigger trigger, QEvent *event) override;
    QModelIndex moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers) override;
    void currentChanged(const QModelIndex &current, const QModelIndex &previous) override;
    QItemSelectionModel::SelectionFlags selectionCommand(const QModelIndex &index, const QEvent *event) const override;
    bool focusNextPrevChild(bool next) override;
    /// How to ask; false keeps the rows.
    virtual bool ConfirmDelete(int count);

    TTitleHeader *Titles() const { return FTitles; }
    TCellDelegate *Cells() const { return FCells; }
    /// Rows are looked at and chosen; otherwise cells are edited.
    bool IsRowSelect() const { return !FOptions.testFlag(dgEditing) || FReadOnly; }

private:
    void ApplyOptions();
    void FollowFont();
    void FollowColumns();
    void ShowEdges();
    void PaintFrozen(QPainter &painter, int width);
    // Widths
    int WidthFor(int column) const;
    int ContentWidth(int column) const;
    void SizeColumns(bool all);
    /// What stands in the headings of groups needs no column, nor does what stands under another.
    void HideColumns();
    void FitColumns();
    void KeepWidths();
    void KeepOrder(int column);
    // Keys; true when the key was one of theirs
    bool KeyInRows(QKeyEvent *event);
    bool KeyInCells(QKeyEvent *event);
    bool KeyInLevels(QKeyEvent *event);
    bool CanAppend() const;
    bool IsOnlyCell() const;
    /// What is typed there, as he hasn't gone there himself: it would replace what that row is about.
    bool IsForAnotherRow(const QModelIndex &cell) const;
    void AddItem();
    void PassOtherButtons();
    bool LeaveRowFor(const QPersistentModelIndex &cell);
    /// Changes the check box of the current cell, presses its button or drops its list down.
    bool PressCell();
    bool DropDown();
    // By Tab
    bool GoesByCells() const;
    QModelIndex CellBeside(int step) const;
    /// Columns as they are read: from left to right, line by line.
    QList<int> ReadingOrder() const;
    QModelIndex CellIn(const QModelIndex &row, int from, int step) const;
    QModelIndex CellMeant(const QModelIndex &cell) const;
    QModelIndex CellToFill(const QModelIndex &row) const;
    bool HoldsNothing(const QModelIndex &cell) const;
    // By arrows
    bool TakesFocus(int column) const;
    QModelIndex CellAside(int step) const;
    QModelIndex CellBelow(int step) const;
    // As he types
    bool IsWhereLed() const; // typing there or not
    bool HasTypedIn(const QModelIndex &cell) const;
    bool IsBesideMended() const;
    /// In the positions of documents a figure itself tells which one it is.
    bool KnowsFigures() const { return !Paper.Amounts.isEmpty(); }
    /// There Enter has led him down a column to where he is.
    bool GoesDown() const;
    /// Enter has led him there from one of the fields that follow each other; an arrow only leads down their column.
    bool GoesAlong() const;
    void EndTyping();
    bool WaitsForRow();
    void MendBelow(const QModelIndex &cell);
    void MendAbove();
    int CountTyped(int column) const;
    /// He has passed over this value, and typed the one below: he fills it in as he mends another one.
    bool IsGap(const QModelIndex &cell) const;
    bool TypesAlsoHere(const QModelIndex &mended) const;
    /// He sees a mistake elsewhere. Behind the last row of a column he was through, and comes back to nothing.
    void LeaveToMend(const QPersistentModelIndex &cell, bool hasTyped, bool goesDown);
    /// Enter has led him from value to value, and he mends one behind him, or several. Then he goes on where he was;
    /// true when he comes back there by this click.
    bool PointTo(const QPersistentModelIndex &cell);

    TDataSetModel *const FModel;
    TViewCursor *FCursor;
    TTitleHeader *const FTitles;
    TCellDelegate *FCells;
    TIndicatorEdge *FMarks;
    TNewItemEdge *FNewItem;
    TFooterEdge *FFooter;
    TNavigatorEdge *FNavigator = nullptr; // until somebody wants it
    int FFooterRows = 0, FFrozenCols = -1;
    TDBGridOptions FOptions;
    bool FReadOnly = false, FFit = false, FSizing = false;
    const std::unique_ptr<TTypedPath> FPath;
    TRefusal FRefusal;
    std::pair<quint64, quint64> FTicked; // a row, and the one to which its tick has led on
    std::vector<int> FWidths;            // in characters, as they were when the columns were sized
    QTimer FWidthsChanged;
};

/// Where the refused row is being typed the keyboard comes to the field that has to be mended.
void LeadToRefusedCell(const EError &refusal);

/// For a window that is about to work with what its tables hold, and not only with what somebody looks at just now:
/// whatever people have narrowed them by is dropped.
void ShowAllRowsIn(const QWidget &window);
