#include "TFDetailList.h"

#include "framework/data/TDBAppShellModify.h"

TFDetailList::TFDetailList(TDBAppShellModify &shell) : FDetails(shell)
{
    shell.LinkToMasterInSQL = true;
    SetShell(&shell);
    setMinimumHeight(fontMetrics().height() * 7); // titles and some rows
}

void TFDetailList::SetMasterKey(const QString &key, bool masterEmpty)
{
    FKey = masterEmpty ? QString() : key;
    FStale = true;
    if (isVisible())
        Read();
}

void TFDetailList::showEvent(QShowEvent *event)
{
    TFGridList::showEvent(event);
    if (FStale)
        Read();
}

void TFDetailList::Read()
{
    FStale = false;
    if (FKey.isEmpty())
        FDetails.Close();
    else
        FDetails.Reopen();
}
