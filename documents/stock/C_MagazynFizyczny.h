#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// The goods of a warehouse document as they lie on the shelf: in how many packages each batch is.
class TShellMagazynFizyczny : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    explicit TShellMagazynFizyczny(const QString &document);

    /// The user sets the numbers, and ticks what gets labels. False when there is nothing to do.
    bool ChoosePackages();
    /// A row for each package of the batches ticked.
    TSqlText Labels() const;
};

/// Each package gets a label with the code by which its batch is found again.
void LabelPhysicalWarehouse(const QString &document);
