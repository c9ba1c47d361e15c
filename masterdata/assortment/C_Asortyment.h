#pragma once

#include "masterdata/trees/C_TreeNodes.h"

/// The items of the current folder: kinds of materials and products that cards of goods are made from.
class TShellEAsortyment : public TShlSlownik
{
    Q_OBJECT
public:
    explicit TShellEAsortyment(TClientDataSetBrowseShell *folders);

protected:
    /// The folder above all others shows every item.
    TSqlText GetMasterCondition() override;
    void NewRecordHook() override;
    void CopyMasterKey() override {} // items move to other folders
};

/// Folders of the assortment, with the number of items in each. All stand below the one that is there from the start.
class TShellAsortymentFolders : public TShell_Tree_Nodes
{
    Q_OBJECT
public:
    TShellAsortymentFolders();

    QString WhyNotDelete(const QVariant &key) const override;

    TShellEAsortyment Items{this};

protected:
    void RecordsChanged(int place, const QVariantList &keys) override;
    void NewRecordHook() override;
};
