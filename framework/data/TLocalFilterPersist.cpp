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

QStringList TLocalFilterPersist::CaptionsOf(const TPersistentDataSetShell &shell)
{
    QStringList captions;
    for (const TLocalFilterPersist *filter : shell.FLocalFilters)
        if (filter->Active() && !filter->Caption.isEmpty())
            captions += filter->Caption;
    return captions;
}

void TLocalFilterPersist::ClearAll(TPersistentDataSetShell &shell)
{
    for (TLocalFilterPersist *filter : QList(shell.FLocalFilters))
        if (filter->Active() && !filter->Caption.isEmpty()) {
            filter->SetActive(false);
            filter->ApplyToShell();
            Q_EMIT filter->Cleared();
        }
}
