#pragma once

#include "C_TreeNodes.h"
#include "framework/data/TLookupSql.h"

/// A tree whose nodes are known by their paths: the symbols from the top down, with "|" between. All paths below a node
/// follow when it gets another symbol or place.
class TShlPathTree : public TShell_Tree_Nodes
{
    Q_OBJECT
public:
    TShlPathTree(const TDictionary &dictionary, const QString &pathField, QObject *owner = nullptr);

    const QString &PathField() const { return FPath; }
    /// The current node and all below it.
    void DeleteBranch();

protected:
    /// From where to where nodes have moved; part of the save.
    virtual void PathsChanged(const QMap<QString, QString> & /*paths*/) {}

    void BeforePostHook() override;
    void ApplyRecord() override;

private:
    QString PathOf(const QVariant &key) const;
    QMap<QString, QString> RebuildPaths();

    const QString FPath;
};

/// A classification: records are filed under the paths of its nodes, "*|Materiały|Blachy". A node that moves takes its
/// records along, and stays as long as it has any.
class TShlTreeDict : public TShlPathTree
{
    Q_OBJECT
public:
    enum TTree { Goods = 300, Contractors = 400, Industries = 600 };

    explicit TShlTreeDict(TTree tree, QObject *owner = nullptr);

    /// The order of its rows where they are shown as a tree.
    static constexpr char AsTree[] = "sort;Sciezka";
    /// For the field by which a record is filed.
    static TLookupSql Paths(TTree tree);

protected:
    void NewRecordHook() override;
    void BeforePostHook() override;
    void BeforeDeleteHook() override;
    void PathsChanged(const QMap<QString, QString> &paths) override;

private:
    const TTree FTree;
};
