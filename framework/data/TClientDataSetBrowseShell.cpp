#include "TClientDataSetBrowseShell.h"

#include <QVariantList>

#include "RecordUses.h"
#include "SqlWork.h"
#include "TJClientDataSet.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/IEventLog.h"
#include "framework/props/TDProfile.h"
#include "framework/props/TUpodobania.h"
#include "platform/data/TDataSetProvider.h"
#include "platform/data/TDataSource.h"

bool TClientDataSetBrowseShell::LogsEditing = false;

TClientDataSetBrowseShell::TClientDataSetBrowseShell(QObject *owner) : TPersistentDataSetBrowseShell(owner) {}

/// Whoever hears of changes would ask a shell that is half gone.
TClientDataSetBrowseShell::~TClientDataSetBrowseShell()
{
    if (FSource)
        FSource->blockSignals(true);
}

// What it owns

void TClientDataSetBrowseShell::SetupShell(TKeyMode keyMode, const QString &tableAlias, const QString &keyFieldName)
{
    SetupShell(new TBroxSQLClientDataSet(this), keyMode, tableAlias, keyFieldName);
}

TFieldDefsCollection &TClientDataSetBrowseShell::FieldDefs() const
{
    return dynamic_cast<TJClientDataSet &>(*GetDataSet()).FieldDefs;
}

void TClientDataSetBrowseShell::DefineFilters(const QString &storedId, std::initializer_list<TFilterItem> filters)
{
    auto *const own = new TFilterConteners(storedId, this);
    own->SaveProfileAfterDlg = false;
    own->Filters.Define(filters);
    SetFilters(own);
}

void TClientDataSetBrowseShell::RememberFilters()
{
    if (GetFilters() && !std::exchange(GetFilters()->SaveProfileAfterDlg, true))
        OpenLastUsedFilters();
}

TDataSource *TClientDataSetBrowseShell::DS()
{
    if (!FSource)
        FSource = new TDataSource(this, GetDataSet());
    return FSource;
}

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
        if (status != usModified)
            return;
        QVariantList parts;
        for (const TField *const field : GetDataSet()->FieldList(KeyFieldName))
            parts.append(field->OldValue());
        if (const QVariant former = parts.size() == 1 ? parts[0] : QVariant(parts); former != keys.last())
            FChangedKeys.Former.append(former);
    });
}

void TClientDataSetBrowseShell::AddNamed()
{
    if (TDataSetProvider *const provider = GetDataSet()->Provider();
        provider && provider->SQLConnection() == SqlWork->GetConnection())
        SqlWork->Named.Add(*GetDataSet(), provider->TableName().isEmpty() ? GetMainTableName() : provider->TableName(),
                           MasterLinkField);
}

void TClientDataSetBrowseShell::ApplyRecord()
{
    CollectChangedKeys();
    if (TDataSetProvider *const provider = GetDataSet()->Provider())
        connect(provider, &TDataSetProvider::KeyGiven, this, &TClientDataSetBrowseShell::KeyGiven,
                Qt::UniqueConnection);
    TClientDataSetBrowseShell::AddNamed(); // what was chosen in the save itself
    if (IsLogged())
        ApplyAndLog();
    else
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

void TClientDataSetBrowseShell::ApplyEnded(bool ok)
{
    TPersistentDataSetBrowseShell::ApplyEnded(ok);
    if (!ok)
        return;
    // A list also shows what comes from the record's details.
    QVariantList keys = FChangedKeys.All();
    if (const QVariant current = KeyValue(); current.isValid() && !keys.contains(current))
        keys.append(current);
    TellOtherLists(keys);
}

void TClientDataSetBrowseShell::TellOtherLists(const QVariantList &keys)
{
    if (PlaceId == 0)
        return;
    // Should a save around this one fail, the records were never there.
    TSaveScope::AfterCommit(*SqlWork->GetConnection(), [shell = QPointer(this), place = PlaceId, keys] {
        if (shell)
            shell->FTelling = true;
        const auto told = qScopeGuard([&shell] {
            if (shell)
                shell->FTelling = false;
        });
        TPlaces::Broadcast(RECORDSCHANGED, place, keys);
    });
}

void TClientDataSetBrowseShell::Notify(const QString &message, const QVariant &p1, const QVariant &p2)
{
    if (message == RECORDSCHANGED && !FTelling && IsActive() && OpenMode() == omList && !IsEditing())
        RecordsChanged(p1.toInt(), p2.toList());
    TPersistentDataSetBrowseShell::Notify(message, p1, p2);
}

void TClientDataSetBrowseShell::RecordsChanged(int place, const QVariantList &keys)
{
    if (place == PlaceId)
        RefreshRowsByKeys(keys);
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

QString TClientDataSetBrowseShell::LogKey(const QVariant &key) const
{
    if (!LogKeyFieldName.isEmpty() && HasRecords() && key == KeyValue())
        return FieldByName(LogKeyFieldName)->AsString();
    return key.typeId() == QMetaType::QVariantList ? key.toStringList().join(u';') : key.toString();
}

void TClientDataSetBrowseShell::WriteLog(TLogAction action, const QString &text, const QVariant &key)
{
    EventLog->WriteText(LogId, action, text, GetMainTableName(), LogKey(key));
}

/// The entries are a part of the save: what is not saved is not recorded. Deleted records have their names only before
/// it, new ones their numbers only afterwards.
void TClientDataSetBrowseShell::ApplyAndLog()
{
    const QString changes = EventLog->DescribeChanges(*GetDataSet());
    for (const QVariant &key : std::as_const(FChangedKeys.Deleted))
        WriteLog(laDeleted, "Usuwam", key);
    TPersistentDataSetBrowseShell::ApplyRecord();
    for (const QVariant &key : std::as_const(FChangedKeys.Inserted))
        WriteLog(laCreated, "Kreuję", key);
    const QVariantList changed = FChangedKeys.Inserted + FChangedKeys.Modified + FChangedKeys.Deleted;
    if (!changes.isEmpty())
        WriteLog(laApplied, changes, changed.isEmpty() || changed.contains(KeyValue()) ? KeyValue() : changed.first());
}

void TClientDataSetBrowseShell::AfterEditEvents()
{
    if (IsLogged() && OpenMode() == omEdit && LogsEditing)
        WriteLog(laEdited, "Edytuję", KeyValue());
}

void TClientDataSetBrowseShell::BeforeDeleteHook()
{
    if (GetDataSet()->Provider() && !KeyFieldName.isEmpty())
        CheckUnused(*this);
}

bool TClientDataSetBrowseShell::SetDeletedFlag(const QVariant &key, bool deleted)
{
    const QVariant record = key.isValid() ? key : KeyValue();
    if (!TPersistentDataSetBrowseShell::SetDeletedFlag(record, deleted))
        return false;
    if (IsLogged())
        WriteLog(laDeleted, deleted ? "Usuwam" : "Przywracam", record);
    TellOtherLists({record});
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
