#pragma once

#include "framework/data/TDBSortAgent.h"
#include "framework/forms/TEOkCancelDlg.h"

class QListWidget;
class QListWidgetItem;

/// By which fields rows are sorted, in which order and direction: edits a text as TDBSortAgent has it.
class TESortDB : public TEOkCancelDlg
{
public:
    TESortDB(TDataSet *dataSet, QString &sortText);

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
    void ToggleDirection();
    QString LabelOf(const QString &fieldName) const;

    TDataSet *const FDataSet;
    QString &FSortText;
    QList<TEntry> FSort;
    QListWidget *FFields, *FSorted;
    QAction *FAll;
};

/// For whoever sorts by himself; the text changes only when the answer is true. Entries whose field is not there go.
bool ShowSortAgent(TDataSet *dataSet, QString &sortText);
/// True when an order was chosen. Datasets that cannot be sorted are left alone.
bool ExecuteSortDialog(TDataSet *dataSet);
