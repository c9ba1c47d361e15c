#pragma once

#include "C_TreeNodes.h"

/// A classification: records are filed under the paths of its nodes, "*|Materiały|Blachy". A node that gets another name
/// or place takes its records along.
class TShlTreeDict : public TShell_Tree_Nodes
{
    Q_OBJECT
public:
    enum TTree { Goods = 300, Contractors = 400, Industries = 600 };

    explicit TShlTreeDict(TTree tree, QObject *owner = nullptr);

    /// The column with the path.
    static inline const QString Path = QStringLiteral("Sciezka");
    /// The current node and all below it; refused as long as anything is filed under them.
    void DeleteBranch();

protected:
    void NewRecordHook() override;
    void BeforePostHook() override;
    void BeforeDeleteHook() override;
    void ApplyRecord() override;

private:
    QString PathOf(const QVariant &key) const;
    void CheckEmpty(const QString &path) const;
    QMap<QString, QString> RebuildPaths();
    void MoveRecords(const QMap<QString, QString> &paths) const;

    const TTree FTree;
};
