#pragma once

#include <QTreeView>

#include "IDBGUIViewer.h"
#include "platform/forms/TDataSetModel.h"

class TCellDelegate;
class TViewCursor;

/// A tree of a dataset's rows: each names the one above it. The node that is chosen is the dataset's current row; with
/// several columns it is a list whose rows can be opened.
class TJDBTreeView : public QTreeView, public IDBGUIViewer
{
    Q_OBJECT
public:
    explicit TJDBTreeView(QWidget *owner = nullptr);

    TDataSetModel *Model() const { return FModel; }
    void SetDataSource(TDataSource *source) { FModel->SetDataSource(source); }
    /// The row's key, the key of the one above it, and what the tree shows; further columns make it a list.
    void SetFields(const QString &masterField, const QString &detailField, const std::vector<TFormElement> &columns);

    /// Nodes can be ticked. That stands in a field of their rows, which is saved at once.
    void SetCheckField(const QString &fieldName);
    QString CheckField() const { return FCheckField; }

    /// A new row below the current one, or beside it, whose name can be typed.
    void AddNode(bool below);
    /// With everything below it.
    void DeleteNode();

    // IDBGUIViewer
    void SelectAll() override {}
    void CopyToClipboard() override {}
    void PasteFromClipboard() override {}
    int GetSelectedCount() const override;
    bool IsGUIEnabled(TDBGUIType type) const override;
    void UpdateGUIAction(QAction *action, TDBGUIType type, bool execute) override;
    void ExecuteGUI(TDBGUIType) override {}
    bool HasData() const override { return FModel->DataSet() && !FModel->DataSet()->IsEmpty(); }
    bool IsFocused() const override { return hasFocus(); }
    QWidget *GetControl() override { return this; }
    TDataSet *GetDataSet() const override { return FModel->DataSet(); }
    TDataSetFindRec GetFindRec() const override { return FFindRec; }
    void SetFindRec(const TDataSetFindRec &find) override { FFindRec = find; }

private:
    void SetChecked(int row, bool checked);
    void SizeColumns();

    TDataSetModel *const FModel;
    TCellDelegate *FCells;
    TViewCursor *FCursor;
    QString FMasterField, FDetailField, FCheckField;
    TDataSetFindRec FFindRec;
};
