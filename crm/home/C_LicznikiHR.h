#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// The root, the groups that have members, and below each its people; one may stand below several.
class TShellOsobyTree : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellOsobyTree();

    static constexpr char Root[] = ".";
};

/// The changes that the members of a group, or one person, have made to events, for each month.
class TShellLicznikiHR : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellLicznikiHR();

    /// The chosen group of the tree; in force from the next opening.
    QString Group = TShellOsobyTree::Root;

protected:
    TSqlText GetDefaultSQL() override;
};
