#include "DBGuiSupport.h"

#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/lists/TEDBChoice.h"

bool DBGuiSupport::ChooseKeyInShell(TClientDataSetBrowseShell *shell, QVariant &key, const QString &caption)
{
    if (!shell)
        return false;
    shell->OpenIfClosed();
    if (!key.isNull())
        shell->LocateKey(key);
    if (!EDBChoiceExecute(caption, *shell, {.Size = QSize(700, 500)}) || !shell->HasRecords())
        return false;
    key = shell->KeyValue();
    return true;
}
