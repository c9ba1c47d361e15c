#include "TLocalFilterPersist.h"

#include "TPersistentDataSetShell.h"

void TLocalFilterPersist::SetShell(TPersistentDataSetShell *shell)
{
    if (shell == FShell)
        return;
    if (FShell)
        FShell->FLocalFilters.removeOne(this);
    FShell = shell;
    if (shell)
        shell->FLocalFilters += this;
}

void TLocalFilterPersist::ApplyToShell()
{
    if (FShell)
        FShell->ApplyLocalFilters();
}
