#pragma once

#include "framework/data/TDBSortAgent.h"
#include "framework/forms/TEOkCancelDlg.h"

class QListWidget;
class QListWidgetItem;

/// By which fields a list is sorted, in which order and direction.
class TESortDB : public TEOkCancelDlg
{
public:
    explicit TESortDB(TDataSet *dataSet);

protected:
    bool ApplyResult() override;

private:
    using TEntry = TDBSortAgent::TEntry;

    QWidget *MakeTools();
    void ListFields();
    void ListSort(int current);
    void Check(const QListWidgetItem &item);
    void Add();
    void Remove();
    void Move(int distance);
    void SetDescending(bool descending);
    QString LabelOf(const QString &fieldName) const;

    TDataSet *const FDataSet;
    QList<TEntry> FSort;
    QListWidget *FFields, *FSorted;
    QAction *FAll;
};

/// True when an order was chosen. Datasets that cannot be sorted are left alone.
bool ExecuteSortDialog(TDataSet *dataSet);
