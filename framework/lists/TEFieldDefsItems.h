#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/data/TFieldDefsCollection.h"
#include "framework/forms/StandardActions.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "platform/data/TDataSource.h"

class TGridList;

/// Which columns a list has, in which order, what they are called and how their values are shown.
class TEFieldDefsItems : public TEOkCancelDlg, public IMainViewer
{
public:
    /// Works on a copy. With defaults the user can go back to them, in part or as a whole.
    explicit TEFieldDefsItems(const TFieldDefsCollection &columns, const TFieldDefsCollection &defaults = {});

    const TFieldDefsCollection &Columns() const { return FColumns; }
    IDBGUIViewer *MainViewer() override;

protected:
    bool ApplyResult() override;

private:
    /// The columns that people may see, as rows.
    class TRows : public TClientDataSet
    {
    public:
        TRows();
        void Load(const TFieldDefsCollection &columns, const TFieldDefsCollection &defaults);
        void Save(TFieldDefsCollection &columns);
        /// The current row goes to that place, from 1.
        void MoveTo(int place);
    };

    void MakeList();
    void AddAction(const QString &caption, const QKeySequence &key, const std::function<void()> &action);
    TFormElement Settings();
    void Post() { FShell.PostIfEditing(); }
    void Move(int distance);
    void ToggleAll();
    void ChooseFormat(const QString &field, bool (*choose)(QString &format));
    void RestoreDefaults();

    TFieldDefsCollection FColumns;
    const TFieldDefsCollection FDefaults;
    TRows FRows;
    TDataSource FSource;
    TClientDataSetBrowseShell FShell;
    TGridList *FList;
};

/// False, and the columns as they were, when the user changed his mind.
bool EditColumnDefinitions(TFieldDefsCollection &columns, const TFieldDefsCollection &defaults = {});
/// Has the user arrange the columns of an open dataset.
bool EPropFieldsExecute(TDataSet *dataSet, const TFieldDefsCollection &defaults = {});
