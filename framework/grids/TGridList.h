#pragma once

#include "IDBExport.h"
#include "IDBGUIViewer.h"
#include "framework/data/TDBSortAgent.h"
#include "platform/forms/TDBGridMT.h"

class QMenu;
class TAutoFieldFilter;
class TFieldDefsItem;
class TGridFilterRow;
class TGridSearch;
class TGridSwitches;

/// What the program knows of a column; null for nothing.
const TFieldDefsItem *DefinitionOf(const TField &field);

/// The list of every list window and dialog. Beside showing rows it sorts by a click on a title, searches by simply
/// typing, shows sums, copies and exports, and says why it is empty.
class TGridList : public TDBGridMT, public IDBGUIViewer
{
    Q_OBJECT
public:
    explicit TGridList(QWidget *owner = nullptr);
    ~TGridList() override;

    void SetDataSource(TDataSource *source) override;

    // Texts instead of rows
    /// Open without rows: "Brak dokumentów".
    void SetEmptyText(const QString &text);
    void SetInactiveText(const QString &text);
    /// While something long is done to the rows. The text is shown at once.
    void SetBusy(bool busy, const QString &caption = {});

    // Order
    bool SortWhenTitleClick = false;
    /// Read and changed through it; the titles follow.
    TDBSortAgent &SortAgent() { return FSortAgent; }

    // Searching
    TGridSearch &Search() { return *FSearch; }
    /// Enter opens the current row; behind a word that no row has it asks for another one.
    bool IsOpenedBy(const QEvent &event) const;
    /// As if it had been typed.
    void SearchText(const QString &text);

    // Sums
    /// Which field (of the same dataset, an aggregate or any other) stands below a column; null for none.
    std::function<TField *(TField *column)> OnAggregateField;

    // Groups
    /// By these fields, group within group. Headings show the sums that their columns have.
    void SetGroups(const QStringList &fieldNames);
    QStringList GroupableFields() const;

    /// Lets the user choose one of the column's values: only rows with it are shown then. Opened by the middle button
    /// on a title, by its menu, or Alt+Down for the column the rows are sorted by.
    void ShowHeaderFilter(int column);
    TAutoFieldFilter &HeaderFilter() { return *FHeaderFilter; }
    /// Shows the filter row and lets the user type there; Ctrl+Shift+F does so.
    void EditFilterRow();
    /// What he has typed there.
    QString FilterRowText() const;

    /// What the rows were chosen by: on the server, by a value from a title, in the filter row. The one answer for
    /// people, above the list, on paper and where there is no row.
    QStringList Conditions() const;
    /// The conditions that the rows were read with.
    void SetConditionsRead(const QStringList &sentences) { FConditionsRead = sentences; }

    /// What the user switches on and off about the list.
    TGridSwitches &Switches() { return *FSwitches; }

    void SetShowGraphics(bool show);

    /// Asks for a new value right below the current cell.
    bool EditValueInline(const QString &caption, QString &value);
    /// During a drag: the row under the mouse becomes the current one. The point is one of the viewport's.
    void DragOverMoveRow(const QPoint &point);
    /// The list's columns and rows as they stand here; only the checked rows when there are any, and they are meant.
    TExportedRows RowsToExport() const;
    // Who shows a shell answers as for all its commands, and may ask people.
    /// Whether a file of the list is about its checked rows. It shows them all then.
    std::function<bool()> MeansChecked;
    /// Bookmarks of the rows to copy; without any the selected ones are.
    std::function<QStringList()> MarkedRows;
    /// Called before the rows are exported.
    std::function<void()> BeforeExport;
    /// Rows have come from the clipboard.
    std::function<void()> AfterPaste = [] {};

    // IDBGUIViewer
    void SelectAll() override { selectAll(); }
    void CopyToClipboard() override;
    void PasteFromClipboard() override;
    int GetSelectedCount() const override { return SelectedCount(); }
    bool IsGUIEnabled(TDBGUIType type) const override;
    void UpdateGUIAction(QAction *action, TDBGUIType type, bool execute) override;
    void ExecuteGUI(TDBGUIType type) override;
    bool HasData() const override { return DataSet() && !DataSet()->IsEmpty(); }
    bool IsFocused() const override { return hasFocus(); }
    QWidget *GetControl() override { return this; }
    TDataSet *GetDataSet() const override;
    TDataSetFindRec GetFindRec() const override { return FFindRec; }
    void SetFindRec(const TDataSetFindRec &find) override { FFindRec = find; }

Q_SIGNALS:
    /// The user groups the list otherwise.
    void GroupsChanged();
    /// After any click on a title, with the order now in force.
    void TitleClicked(int column, bool ascending);

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    bool ConfirmDelete(int count) override;

private:
    void ClickTitle(int column);
    void ShowTitleMenu(int column);
    void AddColumnActions(QMenu &menu, TField &field);
    void AddGroupActions(QMenu &menu, const QString &fieldName);
    QString GroupText(TField &column, const std::vector<int> &rows, bool isFooter) const;
    /// The expression and its format.
    std::pair<QString, QString> GroupSumOf(TField &column, bool isFooter) const;
    void FollowOptions();
    QRect TitlePlace(int column) const;
    void ChooseForField();
    bool CanPaste() const;
    void ToggleFilter();
    void Export();
    QString EmptyReason() const;

    TDBSortAgent FSortAgent;
    TGridSearch *FSearch;
    TGridSwitches *FSwitches;
    TGridFilterRow *FFilterRow = nullptr; // while it is shown
    TDataSetFindRec FFindRec;
    QString FEmptyText, FInactiveText, FBusyText;
    std::unique_ptr<TAutoFieldFilter> FHeaderFilter;
    QStringList FConditionsRead;
};
