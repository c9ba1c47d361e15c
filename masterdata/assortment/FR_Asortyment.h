#pragma once

#include <QTimer>
#include <QVariant>
#include <QVariantMap>

#include "framework/grids/TJDBTreeView.h"
#include "platform/data/TDataSource.h"

class TFGridList;
class TFormView;

/// The assortment to look through: its folders, the items of the current one, and a field that finds either.
class TFRAsortyment : public QWidget
{
    Q_OBJECT
public:
    explicit TFRAsortyment(QWidget *owner = nullptr);

    TJDBTreeView *Tree() const { return FTree; }
    TFGridList *Items() const { return FItems; }
    /// Goes to the folder, or to the item in its folder.
    void LocateItem(const QVariant &key);

private:
    void ShowItems();

    QVariantMap FSearch;
    TDataSource FFolders;
    TFormView *FFinder;
    TJDBTreeView *FTree;
    TFGridList *FItems;
    QTimer FLater;
    QVariant FFolderShown;
};
