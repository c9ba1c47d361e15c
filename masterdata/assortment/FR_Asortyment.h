#pragma once

#include <QVariant>
#include <QVariantMap>

#include "framework/grids/TJDBTreeView.h"
#include "platform/forms/TPause.h"

class TFGridList;
class TFormView;
class TShellAsortymentFolders;

/// The assortment to look through: its folders, the items of the current one, and a field that finds either.
class TFRAsortyment : public QWidget
{
    Q_OBJECT
public:
    explicit TFRAsortyment(TShellAsortymentFolders &folders, QWidget *owner = nullptr);

    TJDBTreeView *Tree() const { return FTree; }
    TFGridList *Items() const { return FItems; }
    /// Goes to the folder, or to the item in its folder.
    void LocateItem(const QVariant &key);
    /// Goods of the current folder, which else wait until he stays there.
    void ShowItems();

private:
    TShellAsortymentFolders &FFolders;
    QVariantMap FSearch;
    TFormView *FFinder;
    TJDBTreeView *FTree;
    TFGridList *FItems;
    TPause FLater;
    QVariant FFolderShown;
};
