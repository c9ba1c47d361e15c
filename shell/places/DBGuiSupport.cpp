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

bool DBGuiSupport::ChooseKeyForField(TClientDataSetBrowseShell *shell, const TFieldRef &field, const QString &caption)
{
    if (!field)
        return false;
    QVariant key = field->Value();
    if (!ChooseKeyInShell(shell, key, caption))
        return false;
    field.Assign(key);
    return true;
}
