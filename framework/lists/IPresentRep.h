#pragma once

#include "framework/forms/TPopupPresenterItems.h"

class TPersistentDataSetBrowseShell;

/// Prints by the scenarios that the company has set up. Null while nobody does: windows offer none then.
class IPresentRep
{
public:
    virtual ~IPresentRep() = default;
    /// For the list, or its current record, as the scenario has it.
    virtual void PresentList(const QString &scenario, TPersistentDataSetBrowseShell *shell, TPrintKind kind) = 0;
};

extern IPresentRep *PresentRep;
