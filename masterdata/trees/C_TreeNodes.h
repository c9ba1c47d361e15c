#pragma once

#include "framework/data/TDBTreeController.h"
#include "masterdata/dictionaries/C_Slowniki.h"

/// A dictionary whose rows form a tree: each names the one above it in ParentGUID. It is read as a whole. New rows
/// stand beside or below the current one and begin as its copy.
class TShell_Tree_Nodes : public TShlSlownik
{
    Q_OBJECT
public:
    /// The names that a new row takes over from its neighbour, with ";" between.
    TShell_Tree_Nodes(const TDictionary &dictionary, const QString &copiedFields, QObject *owner = nullptr);

    /// The column that names the node above.
    static inline const QString Parent = "ParentGUID";

    TDBTreeController &Tree();
    bool HasChildren(const QVariant &key) const;
    /// Empty when a node can go.
    virtual QString WhyNotDelete(const QVariant &key) const;
    /// All of them to choose from.
    TLookupList Nodes() const { return {GetDataSet(), KeyFieldName, "Nazwa;Symbol"}; }

protected:
    void NewRecordHook() override;
    void BeforePostHook() override;
    void BeforeDeleteHook() override;
    bool CanMarkDeleted(const QVariant &key, bool deleted) override;
    void ApplyRecord() override;

private:
    void CheckCircle();
    void CheckDelete(const QVariant &key) const;
};
