#pragma once

#include <QVariant>

class TDataSet;

/// Puts new rows of a dataset into the tree that its table keeps by the parent's key: beside the current row, or below
/// it.
class TDBTreeController
{
public:
    explicit TDBTreeController(TDataSet &dataSet) : FDataSet(dataSet) {}

    /// Without either, rows are inserted as in any list.
    QString IDField, ParentIDField;
    bool ID_is_AutoUniqueString = false; // a new row gets a new GUID
    QString CopyingFields;               // taken over from the row it is put beside or below; names with ";" between
    bool AutoPostAfterAppend = true;
    /// Tells the place of the first row of an empty dataset: below the current row of this one.
    TDataSet *SourceDataSet = nullptr;

    bool Active() const { return !IDField.isEmpty() && !ParentIDField.isEmpty(); }
    void AddSibling() { AddNode(false); }
    void AddChild() { AddNode(true); }

private:
    friend class TJClientDataSet;
    void BeforeInsert();
    void NewRecord();
    void AddNode(bool asChild);

    TDataSet &FDataSet;
    bool FInsertAsChild = false;
    QVariant FParentID, FCopiedValues;
};
