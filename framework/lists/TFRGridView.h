#pragma once

#include "TFGridList.h"

/// A list that is a part of a window: a table, or a tree whose rows stand below each other. It can do all that the list
/// of a list window can, and prints by itself.
///
///     auto *const orders = new TFRGridView("FFRKontraktyZlecenia_TV");
///     orders->SetTree("GUID", "ParentGUID");
///     orders->SetShell(&DKontrakty->Zlecenia);
class TFRGridView : public TFGridList
{
    Q_OBJECT
public:
    /// The user's columns and groups are kept under that name.
    explicit TFRGridView(const QString &storedId, QWidget *owner = nullptr);
    ~TFRGridView() override;

    /// The row's key and the key of the one above it.
    void SetTree(const QString &keyField, const QString &parentField);
    enum TViewKind { vkTable, vkTree };
    /// Shows the same rows as a table, and as the tree that SetTree made of them.
    void SetViewKind(TViewKind kind);

    /// Cells can be edited; otherwise rows are chosen.
    void SetEditable(bool editable);
    /// Rows of a tree can be dragged below others. Is told the keys of those dragged together and that of their new
    /// parent, which is empty for rows on top, and saves it. What nobody can take back is asked about first.
    void SetDragActive(std::function<void(const QVariantList &keys, const QVariant &newParent)> move,
                       bool asks = false);
    /// False when the row is not there. What is right below it comes into sight when asked for.
    bool LocateKey(const QVariant &key, bool expand = false);

    // Above the list, hidden at first
    void SetTitleVisible(bool visible);
    /// The title of the list and of its printouts.
    void SetTitle(const QString &title);

    bool PrintEnabled = true;
    QString Title, SubTitle; // of printouts; the second one before what the rows were chosen by

    // Rows are marked as deleted, where the holder allows it. In a tree only those without others below them.
    bool DeleteEnabled = false;
    bool DeleteWithoutFlagField = false;   // the shell knows another way
    bool BlockDeleteInDeletedView = false; // not among those that are deleted already
    bool CanDelete() const;
    bool HasBelowChosen() const;
    /// After asking.
    void DeleteSelected();

private:
    QMenu *ExportMenu();

    QLabel *const FTitle;
    TViewKind FKind = vkTable;
    QString FKeyField, FParentField;
};
