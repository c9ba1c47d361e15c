#pragma once

#include <QTimer>
#include <QWidget>

#include "TGridListLayout.h"
#include "framework/data/TPersistLayout.h"
#include "framework/data/TPersistentDataSetShell.h"
#include "framework/forms/TPopupPresenterItems.h"
#include "framework/grids/IDBGUIViewer.h"
#include "platform/data/TDataSource.h"

class TFRFilterInfo;
class TGridList;
class TGroupByBox;
class TFilterConteners;
class TPersistentDataSetBrowseShell;
struct TCellParams;

/// The list of a shell as windows show it: the grid with its columns as the user likes them, check marks, sums, a strip
/// of tools above it, and everything that the standard actions ask of a list.
class TFGridList : public QWidget, public IDBGUIViewer
{
    Q_OBJECT
public:
    explicit TFGridList(QWidget *owner = nullptr);
    ~TFGridList() override;

    TGridList *GL() const { return FGrid; }
    TDataSource *DS() { return &FSource; }

    void SetShell(TPersistentDataSetShell *shell);
    TPersistentDataSetShell *Shell() const { return FShell; }
    /// A column to tick rows in. The shell needs a key or a field for the marks.
    void SetCheckMarks(bool on);

    /// Colours and pictures of cells; checked rows have their background already.
    std::function<void(TCellParams &cell)> OnGetCellParams;
    /// The user, or his profile, has given the list other columns: hide there what he must not see.
    std::function<void()> OnLayoutChanged;
    /// Instead of reading the shell's rows again.
    std::function<void()> OnRefresh;

    // The user's settings of columns and looks, kept under that name. What he changes is saved soon after.
    void SetStoredId(const QString &id);
    void LoadLayout();
    void SaveLayout();
    void EndPassingOrder() { FColumns.EndPassingOrder(); }
    /// Columns, order and groups as a text, to be kept with a view that the user gives a name.
    QString GetArrangement() { return FColumns.GetPropsText(); }
    /// The user's own arrangement is kept from then on; that of a view only with the view.
    void SetArrangement(const QString &text, bool isOwn = true);

    /// The question of a command for several records. It names those that are chosen, and asks otherwise when they are
    /// many ("%1"); their keys, unless the user thinks better of it.
    QVariantList AskAboutChosen(const QString &question, const QString &ofMany = {}, bool defaultYes = false) const;
    /// What a command for one record asks before it is on, and the way to its record. A tick leads on to the next row,
    /// which nobody has chosen: it is about the one that was ticked. False when several are, and none of them is meant.
    /// Whoever only looks at a record, while he collects others, isn't asked.
    bool HoldsForMeant(const std::function<bool()> &condition) const;
    bool GoToMeant(bool onlyLooks = true);
    /// He has gone to the current row himself since his last tick, and that row isn't ticked.
    bool IsBesideTicked() const;
    /// What people know a row by: its first columns of text.
    QString RowName(int row) const;
    /// A record was saved elsewhere: the list goes to it, or says that its filter leaves it out.
    void ShowSaved(const QVariant &key);

    /// To group the rows: for the menu of a window.
    const QList<QAction *> &GroupActions() const { return FGroupActions; }
    void SetGroupByBox(bool shown);
    /// Beside the commands that every list has. They stand first in the list's menu.
    void AddMenuActions(const QList<QAction *> &actions);
    /// These commands stand first on the strip of tools above the list.
    void AddToolActions(const QList<QAction *> &actions);
    void SetToolsVisible(bool shown);
    /// The rows as they stand here. Below the caption stands what they were chosen by, behind a text of the window's.
    void PrintDataSet(const QString &caption, TPrintKind kind, const QString &subTitle = {});

    // IDBGUIViewer
    void SelectAll() override;
    void CopyToClipboard() override;
    void PasteFromClipboard() override;
    int GetSelectedCount() const override;
    bool IsGUIEnabled(TDBGUIType type) const override;
    void UpdateGUIAction(QAction *action, TDBGUIType type, bool execute) override;
    void ExecuteGUI(TDBGUIType type) override;
    bool HasData() const override;
    bool IsFocused() const override;
    QWidget *GetControl() override;
    TDataSet *GetDataSet() const override { return FSource.DataSet(); }
    TDataSetFindRec GetFindRec() const override;
    void SetFindRec(const TDataSetFindRec &find) override;

protected:
    /// Each record's rows come in the order that the program has for them.
    void SetOrderPassing() { FColumns.HasPassingOrder = true; }
    void showEvent(QShowEvent *event) override;
    void contextMenuEvent(QContextMenuEvent *event) override;

private:
    QWidget *Host();
    void AddGroupActions();
    void AddLookActions();
    void NeedTools();
    void BuildTools();
    void BuildMenu();
    void ApplyLook();
    void DataSetOpened();
    bool CanCheck() const;
    void Check(TDBGUIType type);
    bool Shows(const TPersistentDataSetShell *shell) const;
    QList<int> MeantOf(const QList<int> &ticked, TIfNoneChecked ifNone);
    bool AsksForAllTicked(const QList<int> &seen, const QList<int> &ticked, TIfNoneChecked ifNone) const;
    bool AsksForTicked(const QList<int> &ticked) const;
    bool IsAboutTicked();
    TPersistentDataSetBrowseShell *BrowseShell() const;
    TFilterConteners *Filters() const;
    void Refresh(bool all);
    void ToggleWindow(QPointer<QWidget> &window, const std::function<QWidget *()> &make);
    void LayoutChanged();
    void FollowLayout();
    void SaveLayoutSoon();

    TGridList *FGrid;
    TGroupByBox *FGroupBox;
    QToolBar *FTools;
    TFRFilterInfo *FFilterInfo;
    TDataSource FSource;
    TPersistentDataSetShell *FShell = nullptr;
    TPersistLayout FColumns;
    TGridListLayout FLook;
    QMenu *FMenu = nullptr;
    QList<QAction *> FMenuActions, FToolActions, FGroupActions, FLookActions;
    QPointer<QWidget> FRecord, FSums;
    QTimer FLayoutChanges;
    QPointer<QObject> FAnswered; // lives as long as the command that has asked which rows are meant
    bool FMeansAllTicked = false;
    bool FCheckMarks = false, FLayoutLoaded = false, FIsOwnArrangement = true;
};
