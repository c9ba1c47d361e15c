#pragma once

#include "framework/data/TDBTreeController.h"
#include "masterdata/dictionaries/C_Slowniki.h"

/// A dictionary whose rows form a tree: each names the one above it in ParentGUID. It is read as a whole. New rows stand
/// beside or below the current one and begin as its copy.
class TShell_Tree_Nodes : public TShlSlownik
{
    Q_OBJECT
public:
    /// The names that a new row takes over from its neighbour, with ";" between.
    TShell_Tree_Nodes(const TDictionary &dictionary, const QString &copiedFields, QObject *owner = nullptr);

    TDBTreeController &Tree();
    bool HasChildren(const QVariant &key) const;
    /// All rows as a list to choose from, one row for each node.
    TLookupList Nodes(const QString &shown) const { return {GetDataSet(), KeyFieldName, shown}; }

protected:
    void NewRecordHook() override;
    void BeforePostHook() override;
    void BeforeDeleteHook() override;
    bool CanMarkDeleted(const QVariant &key, bool deleted) override;

private:
    void CheckCircle();
    void CheckNoChildren(const QVariant &key) const;
};
