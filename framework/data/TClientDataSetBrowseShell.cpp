#include "TClientDataSetBrowseShell.h"

#include <QVariantList>

#include "framework/props/IEventLog.h"
#include "framework/props/TDProfile.h"
#include "framework/props/TUpodobania.h"
#include "platform/data/TDataSetProvider.h"

bool TClientDataSetBrowseShell::LogsEditing = false;

TClientDataSetBrowseShell::TClientDataSetBrowseShell(QObject *owner) : TPersistentDataSetBrowseShell(owner) {}

TClientDataSetBrowseShell::~TClientDataSetBrowseShell() = default;

// What was saved last, and who follows it

void TClientDataSetBrowseShell::CollectChangedKeys()
{
    FChangedKeys = {};
    if (KeyFieldName.isEmpty())
        return;
    GetDataSet()->ForEachChange([this](TUpdateStatus status) {
        QVariantList &keys = status == usInserted  ? FChangedKeys.Inserted
                             : status == usDeleted ? FChangedKeys.Deleted
                                                   : FChangedKeys.Modified;
        keys.append(GetDataSet()->FieldValues(KeyFieldName));
    });
}

void TClientDataSetBrowseShell::ApplyRecord()
{
    CollectChangedKeys();
    if (TDataSetProvider *const provider = GetDataSet()->Provider())
        connect(provider, &TDataSetProvider::KeyGiven, this, &TClientDataSetBrowseShell::KeyGiven,
                Qt::UniqueConnection);
    if (IsLogged())
        EventLog->WriteDelta(LogId, laApplied, *GetDataSet(), GetMainTableName(), LogKey());
    TPersistentDataSetBrowseShell::ApplyRecord();
}

void TClientDataSetBrowseShell::KeyGiven(TClientDataSet *, TField *key, const QVariant &temporary)
{
    if (key->FieldName().compare(KeyFieldName, Qt::CaseInsensitive) != 0)
        return;
    for (QVariant &inserted : FChangedKeys.Inserted)
        if (inserted == temporary)
            inserted = key->Value();
}

void TClientDataSetBrowseShell::AfterApplyChanges()
{
    if (!LastApplyOK() || !LinkedShell || !LinkedShell->IsActive())
        return;
    LinkedShell->RefreshRowsByKeys(FChangedKeys.All());
    if (const QVariant key = KeyValue(); key.isValid())
        LinkedShell->LocateKey(key);
}

void TClientDataSetBrowseShell::ProcessChanges(TChangeKind kind, const TChangedKeys &keys)
{
    switch (kind) {
    case ckReopen:
        return CloseReopenKeepPosition();
    case ckRefresh:
        return ReopenKeepPosition(true);
    case ckChanged:
        return RefreshChanged();
    case ckCurrent:
        return RefreshCurrent();
    case ckKeys:
        return RefreshRowsByKeys(keys.All());
    }
}

// Clones

void TClientDataSetBrowseShell::SetCloneSource(TClientDataSetBrowseShell *source)
{
    if (source == FCloneSource || (source && source->FCloneSource == this))
        return;
    if (FCloneSource) {
        FCloneSource->FClones.removeOne(this);
        FCloneSource->GetDataSet()->disconnect(this);
        Close();
    }
    FCloneSource = source;
    if (!source)
        return;
    source->FClones += this;
    source->AddCloneHook(*this);
    connect(source->GetDataSet(), &TDataSet::AfterOpen, this, &TClientDataSetBrowseShell::FollowCloneSource);
    connect(source->GetDataSet(), &TDataSet::AfterClose, this, &TClientDataSetBrowseShell::FollowCloneSource);
    FollowCloneSource();
}

void TClientDataSetBrowseShell::FollowCloneSource()
{
    if (FCloneSource && FCloneSource->IsActive())
        CloneFrom(*FCloneSource);
    else
        Close();
}

void TClientDataSetBrowseShell::CloneFrom(TClientDataSetBrowseShell &source)
{
    GetDataSet()->CloneCursor(source.GetDataSet(), false, true);
}

void TClientDataSetBrowseShell::OpenData()
{
    if (FCloneSource)
        FCloneSource->Reopen();
    else
        TPersistentDataSetBrowseShell::OpenData();
}

void TClientDataSetBrowseShell::PostIfEditing()
{
    for (const auto &clone : std::as_const(FClones))
        if (clone)
            clone->PostIfEditing();
    TPersistentDataSetBrowseShell::PostIfEditing();
}

void TClientDataSetBrowseShell::CancelIfEditing()
{
    for (const auto &clone : std::as_const(FClones))
        if (clone)
            clone->CancelIfEditing();
    TPersistentDataSetBrowseShell::CancelIfEditing();
}

// The record of what users did

bool TClientDataSetBrowseShell::IsLogged() const
{
    return WriteChangeLog && LogId != 0 && EventLog;
}

QString TClientDataSetBrowseShell::LogKey() const
{
    return LogKeyFieldName.isEmpty() || !HasRecords() ? KeyValueAsString() : FieldByName(LogKeyFieldName)->AsString();
}

void TClientDataSetBrowseShell::AfterEditEvents()
{
    if (!IsLogged())
        return;
    const auto write = [this](TLogAction action, const char *text) {
        EventLog->WriteText(LogId, action, QString::fromUtf8(text), GetMainTableName(), LogKey());
    };
    if (OpenMode() == omNew)
        write(laCreated, "Kreuję");
    else if (OpenMode() == omDelete)
        write(laDeleted, "Usuwam");
    else if (OpenMode() == omEdit && LogsEditing)
        write(laEdited, "Edytuję");
}

bool TClientDataSetBrowseShell::SetDeletedFlag(const QVariant &key, bool deleted)
{
    if (!TPersistentDataSetBrowseShell::SetDeletedFlag(key, deleted))
        return false;
    if (IsLogged())
        EventLog->WriteText(LogId, laDeleted, deleted ? QStringLiteral("Usuwam") : QStringLiteral("Przywracam"),
                            GetMainTableName(), key.isValid() ? key.toString() : KeyValueAsString());
    return true;
}

// What the user prefers

TUpodobania &TClientDataSetBrowseShell::Preferences()
{
    constexpr int ofLists = 2202;
    if (!FPreferences)
        FPreferences = std::make_unique<TUpodobania>(ofLists, QString::fromLatin1(metaObject()->className()));
    return *FPreferences;
}

static const QString SavedKey = QStringLiteral("KeyFieldNameValue");

void TClientDataSetBrowseShell::LoadSavedKey()
{
    if (!ProfileStore)
        return;
    ProfileStore->LoadStored(Preferences());
    if (const QString key = Preferences().ReadString(SavedKey); !key.isEmpty())
        LocateKey(key);
}

void TClientDataSetBrowseShell::SaveCurrentKey()
{
    const QString key = KeyValueAsString();
    if (!ProfileStore || key.isEmpty())
        return;
    Preferences().WriteString(SavedKey, key);
    ProfileStore->SaveStored(Preferences());
}

void TClientDataSetBrowseShell::SetFilterText(const QString &text)
{
    if (std::exchange(FFilterText, text) != text)
        FilterTextChanged();
}
