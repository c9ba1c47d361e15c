#include "TDBPlaces.h"

#include "framework/data/JDB.h"
#include "framework/data/TDBAppShellModify.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/lists/TFDBChild.h"
#include "framework/props/IUser.h"
#include "platform/data/TField.h"

#include "AppCenter.h"
#include "DBGuiSupport.h"

TDBPlaces::TDBPlaces(int sysId, TClientDataSetBrowseShell *shell, TClientDataSetBrowseShell *editShell)
    : FSysId(sysId), FShell(shell), FEditShell(editShell)
{
}

int TDBPlaces::GetLevel() const
{
    return FShell && !FShell->RightName.isEmpty() && User ? User->GetLevel(FShell->RightName) : rlDelete;
}

bool TDBPlaces::Notify(const QString &message, const QVariant &, const QVariant &)
{
    if (message == UPDATEUPRAWNIENIA)
        RightsChanged();
    else if (message == UPDATEREGSETTINGS)
        RegSettingsChanged();
    else if (message == CATCOLCHANGED)
        CatColChanged();
    return false;
}

QVariant TDBPlaces::KeyOrCurrent(const QVariant &key) const
{
    return key.isNull() && FShell ? FShell->KeyValue() : key;
}

QString TDBPlaces::GetDisplayText(const QVariant &, int)
{
    return {};
}

void TDBPlaces::ExecuteCommand(const QVariant &, int) {}

void TDBPlaces::GoToItem(const QVariant &key)
{
    if (!FShell)
        return;
    if (!FShell->HasRecords())
        DBScreenApp->ShowMessage(QStringLiteral("Brak danych"));
    else if (!FShell->LocateKey(key))
        DBScreenApp->ShowMessage(QStringLiteral("Brak takiej pozycji w tym widoku"));
    else
        AppCenter->ExecuteSysId(FSysId);
}

// Changing a record

bool TDBPlaces::ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra)
{
    if (FEditShell && FEditShell->LogId == 0) {
        FEditShell->LogId = FSysId;
        FEditShell->WriteChangeLog = true;
    }
    if (!PrepareEdit(key, mode, extra) || !(mode == omDelete ? DeleteItem() : EditItem()))
        return false;
    LocateAfterChange();
    return AfterModify();
}

bool TDBPlaces::PrepareEdit(const QVariant &key, TOpenMode mode, const QVariant &)
{
    const QVariant wanted = mode == omNew ? key : KeyOrCurrent(key);
    if (auto *const withDetails = qobject_cast<TDBAppShellModify *>(FEditShell))
        return withDetails->OpenForKeyWithDetails(wanted, mode);
    return FEditShell && FEditShell->OpenForKey(wanted, mode);
}

bool TDBPlaces::DeleteItem()
{
    if (!FEditShell || !CanDelete() || !DBScreenApp->AskYesNo(QStringLiteral("Czy chcesz usunąć tę pozycję?"), false))
        return false;
    // A record that could not be deleted is there again.
    auto undo = qScopeGuard([this] { FEditShell->CancelChanges(); });
    FEditShell->GetDataSet()->Delete();
    if (!FEditShell->ApplyChanges())
        return false;
    undo.dismiss();
    return true;
}

void TDBPlaces::LocateAfterChange()
{
    if (!FShell || !FShell->IsActive() || !FEditShell || FEditShell == FShell || FEditShell->LinkedShell == FShell)
        return;
    FShell->ProcessChanges(LocateMode, FEditShell->ChangedKeys());
    if (const QVariant key = FEditShell->KeyValue(); !key.isNull())
        FShell->LocateKey(key);
}

// Choosing

/// The one that its entry opens, if that is a list.
static std::unique_ptr<TFDBChild> NewListWindow(int sysId)
{
    const TAppNode *const node = AppCenter->Find(sysId);
    if (!node || !node->NewWindow)
        return {};
    std::unique_ptr<TFormMerge> window(node->NewWindow());
    return std::unique_ptr<TFDBChild>(
        qobject_cast<TFDBChild *>(window.get()) ? static_cast<TFDBChild *>(window.release()) : nullptr);
}

bool TDBPlaces::Choose(QVariant &key, const QString &caption)
{
    if (!FShell)
        return false;
    const std::unique_ptr<TFDBChild> list = NewListWindow(FSysId);
    if (!list)
        return DBGuiSupport::ChooseKeyInShell(FShell, key, caption);
    FShell->OpenIfClosed();
    if (!key.isNull())
        FShell->LocateKey(key);
    if (ShowDBChildModal(*list, TFDBChild::dmChoose, caption) != mrOk || !FShell->HasRecords())
        return false;
    key = FShell->KeyValue();
    return true;
}

bool TDBPlaces::ChoiceForField(TField *field, const QString &caption, const QString &column)
{
    if (!FShell || !field || !field->DataSet())
        return false;
    FShell->OpenIfClosed();
    QVariant key = field->Value();
    if (!column.isEmpty())
        key = !key.isNull() && FShell->Locate(column, key) ? FShell->KeyValue() : QVariant();
    if (!Choose(key, caption))
        return false;
    if (!column.isEmpty())
        key = FShell->FieldByName(column)->Value();
    DataSetEditIfNeeded(field->DataSet());
    field->SetValue(key);
    return true;
}

bool TDBPlaces::OpenList(const QString &caption, bool multiSelect)
{
    if (!FShell)
        return false;
    FShell->OpenIfClosed();
    const TChoiceLook look{.Icon = AppCenter->GetIcon(FSysId)};
    return multiSelect ? EDBChoiceExecuteChecked(caption, *FShell, look) : EDBChoiceExecute(caption, *FShell, look);
}

bool TDBPlaces::Browse()
{
    const std::unique_ptr<TFDBChild> list = NewListWindow(FSysId);
    return list && ShowDBChildModal(*list, TFDBChild::dmChoose) == mrOk;
}
