#pragma once

#include <QAbstractItemView>

#include <vector>

#include "IDBGUIViewer.h"
#include "platform/forms/TDataSetModel.h"

class TViewCursor;

/// The rows of a dataset as the chart of an organisation: each names the one above it and stands at its right, joined
/// by a line. The node that is chosen is the dataset's current row.
class TDBOrgChart : public QAbstractItemView, public IDBGUIViewer
{
    Q_OBJECT
public:
    explicit TDBOrgChart(QWidget *owner = nullptr);

    void SetDataSource(TDataSource *source) { FModel->SetDataSource(source); }
    /// The row's key, the key of the one above it, its name and its symbol.
    void SetFields(const QString &keyField, const QString &parentField, const QString &nameField,
                   const QString &symbolField);
    /// The current node was dragged to another one. Without it nodes stay where they are.
    std::function<void(const QVariant &newParent)> OnMove;
    /// Reads the rows again.
    std::function<void()> OnRefresh;

    // QAbstractItemView
    QRect visualRect(const QModelIndex &index) const override;
    void scrollTo(const QModelIndex &index, ScrollHint hint = EnsureVisible) override;
    QModelIndex indexAt(const QPoint &point) const override;
    QSize sizeHint() const override;

    // IDBGUIViewer
    void SelectAll() override {}
    void CopyToClipboard() override {}
    void PasteFromClipboard() override {}
    int GetSelectedCount() const override { return HasData() ? 1 : 0; }
    bool IsGUIEnabled(TDBGUIType type) const override
    {
        return OnRefresh && (type == gtRefreshF5 || type == gtRefreshAll);
    }
    void UpdateGUIAction(QAction *action, TDBGUIType type, bool execute) override;
    void ExecuteGUI(TDBGUIType) override { OnRefresh(); }
    bool HasData() const override { return FModel->DataSet() && !FModel->DataSet()->IsEmpty(); }
    bool IsFocused() const override { return hasFocus(); }
    QWidget *GetControl() override { return this; }
    TDataSet *GetDataSet() const override { return FModel->DataSet(); }
    TDataSetFindRec GetFindRec() const override { return FFindRec; }
    void SetFindRec(const TDataSetFindRec &find) override { FFindRec = find; }

protected:
    QModelIndex moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers) override;
    int horizontalOffset() const override;
    int verticalOffset() const override;
    bool isIndexHidden(const QModelIndex &) const override { return false; }
    void setSelection(const QRect &rect, QItemSelectionModel::SelectionFlags flags) override;
    QRegion visualRegionForSelection(const QItemSelection &selection) const override;
    /// A click beside the boxes leaves the current one, which stays in sight.
    QItemSelectionModel::SelectionFlags selectionCommand(const QModelIndex &index, const QEvent *event) const override
    {
        return index.isValid() ? QAbstractItemView::selectionCommand(index, event) : QItemSelectionModel::NoUpdate;
    }
    void updateGeometries() override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void changeEvent(QEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void dropEvent(QDropEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void startDrag(Qt::DropActions) override;

private:
    struct TNode
    {
        QPersistentModelIndex Index;
        int Above, Depth; // its parent's place among the nodes
        QRect Place;
        bool HasBelow, IsClosed;
    };

    void Arrange();
    /// From a line of the model on, all of one level.
    int AddNodes(int &next, int parent, int depth, int top);
    int NodeOf(const QModelIndex &index) const;
    QRect ButtonOf(const TNode &node) const;
    void Toggle(TNode &node);
    void PaintNode(QPainter &painter, const TNode &node) const;
    QString TextOf(const QModelIndex &index) const;
    QVariant KeyOf(const QModelIndex &index) const;

    TDataSetModel *const FModel;
    TViewCursor *FCursor;
    QString FKeyField;
    std::vector<TNode> FNodes; // from top to bottom, each after the one above it
    QSize FNodeSize, FAll;
    TDataSetFindRec FFindRec;
};
