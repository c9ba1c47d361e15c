#include "TDBAppShellModify.h"

#include <QFileInfo>

#include "JDB.h"
#include "JSql.h"
#include "platform/data/TDataSetProvider.h"

// Masters and details

void TDBAppShellModify::SetMasterShell(TPersistentDataSetBrowseShell *master)
{
    if (auto *const former = qobject_cast<TDBAppShellModify *>(GetMasterShell()))
        former->FDetails.removeOne(this);
    TClientDataSetBrowseShell::SetMasterShell(master);
    if (auto *const shell = qobject_cast<TDBAppShellModify *>(master))
        shell->FDetails += this;
}

QList<TDBAppShellModify *> TDBAppShellModify::Details() const
{
    QList<TDBAppShellModify *> details;
    for (const auto &detail : FDetails)
        if (detail)
            details += detail;
    return details;
}

/// The details that a save of this record takes along.
QList<TDBAppShellModify *> TDBAppShellModify::SavedDetails() const
{
    QList<TDBAppShellModify *> details = ApplyDetailsWithMaster ? Details() : QList<TDBAppShellModify *>();
    details.removeIf([](const TDBAppShellModify *detail) { return !detail->IsActive(); });
    return details;
}

void TDBAppShellModify::CopyMasterKey()
{
    if (GetMasterShell() && !MasterLinkField.isEmpty() && !NoMasterKeyCopy)
        GetDataSet()->SetFieldValues(MasterLinkField, GetMasterShell()->KeyValue());
}

/// What was linked by the temporary number follows before it is saved itself.
void TDBAppShellModify::KeyGiven(TClientDataSet *delta, TField *key, const QVariant &temporary)
{
    TClientDataSetBrowseShell::KeyGiven(delta, key, temporary);
    if (key->FieldName().compare(KeyFieldName, Qt::CaseInsensitive) != 0)
        return;
    for (TDBAppShellModify *detail : Details())
        if (detail->IsActive() && !detail->MasterLinkField.isEmpty())
            detail->GetDataSet()->ReplaceValue(detail->MasterLinkField, temporary, key->Value());
}

// Opening and closing

TSqlText TDBAppShellModify::PrepareBaseSQL()
{
    const TSqlText sql = TClientDataSetBrowseShell::PrepareBaseSQL();
    return LinkToMasterInSQL ? AddSQLWhere(sql, GetMasterCondition()) : sql;
}

bool TDBAppShellModify::OpenForKeyWithDetails(const QVariant &key, TOpenMode mode)
{
    if (!OpenForKey(key, mode))
        return false;
    if (!OpenDetailsWithMaster || FDetails.isEmpty())
        return true;
    BeforeOpenDetails();
    // Only a detail that is a single record has the master's key for its own.
    for (TDBAppShellModify *detail : Details())
        detail->OpenForKeyWithDetails(detail->KeyMode == kmList ? QVariant() : KeyValue(), omEdit);
    AfterOpenDetails();
    return true;
}

void TDBAppShellModify::CloseAll()
{
    CheckAccess(acClose);
    AccessOwner = this;
    Close();
    if (OpenDetailsWithMaster)
        for (TDBAppShellModify *detail : Details())
            detail->CloseAll();
}

bool TDBAppShellModify::DuplicateRecord()
{
    if (!HasRecords())
        return false;
    PostIfEditing();
    TClientDataSet record;
    CloneFieldStructure(GetDataSet(), &record);
    record.CreateDataSet();
    CopyCurrentRecord(GetDataSet(), &record, {}, true);
    if (!ApplyChanges() || !OpenForKey({}, omNew))
        return false;
    CopyCurrentRecord(&record, GetDataSet(), QStringLiteral("idn;GUID;") + KeyFieldName);
    return true;
}

void TDBAppShellModify::RefreshRecord()
{
    TClientDataSetBrowseShell::RefreshRecord();
    RefreshDetails();
}

QStringList TDBAppShellModify::TakeOvertaken()
{
    QStringList changes = GetDataSet() ? GetDataSet()->TakeOvertaken() : QStringList();
    for (TDBAppShellModify *detail : SavedDetails())
        changes += detail->TakeOvertaken();
    return changes;
}

void TDBAppShellModify::RefreshDetails()
{
    if (!HasRecords() || GetDataSet()->UpdateStatus() == usInserted)
        return; // the server knows nothing of it
    for (TDBAppShellModify *detail : Details()) {
        if (!detail->IsActive() || detail->GetCloneSource() || !detail->GetDataSet()->Provider())
            continue;
        if (detail->KeyMode == kmList && !detail->KeyFieldName.isEmpty())
            detail->RefreshAllRows();
        else
            detail->GetDataSet()->RefreshRecord();
        detail->RefreshDetails();
    }
}

// Who may do what

bool TDBAppShellModify::CheckAccess(TAccessKind kind, const QVariant &data)
{
    auto *const owner = dynamic_cast<IShellAccessCheck *>(AccessOwner.data());
    return !owner || owner->CheckPermission(kind, data, *this, OpenMode());
}

void TDBAppShellModify::BeforeEditEvents()
{
    TClientDataSetBrowseShell::BeforeEditEvents();
    Cancelled = Cancelled || !CheckAccess(acBeforeOpen);
}

void TDBAppShellModify::AfterEditEvents()
{
    TClientDataSetBrowseShell::AfterEditEvents();
    Cancelled = Cancelled || !CheckAccess(acAfterOpen) || !CheckAccess(acReady);
}

// Editing and saving

void TDBAppShellModify::NewRecordHook()
{
    CopyMasterKey();
    TClientDataSetBrowseShell::NewRecordHook();
    CheckAccess(acNewRow);
}

void TDBAppShellModify::PostIfEditing()
{
    for (TDBAppShellModify *detail : Details())
        detail->PostIfEditing();
    TClientDataSetBrowseShell::PostIfEditing();
}

void TDBAppShellModify::CancelIfEditing()
{
    for (TDBAppShellModify *detail : Details())
        detail->CancelIfEditing();
    TClientDataSetBrowseShell::CancelIfEditing();
}

void TDBAppShellModify::CancelChanges()
{
    for (TDBAppShellModify *detail : SavedDetails())
        detail->CancelChanges();
    TClientDataSetBrowseShell::CancelChanges();
}

int TDBAppShellModify::GetChangeCount() const
{
    int count = TClientDataSetBrowseShell::GetChangeCount();
    for (const TDBAppShellModify *detail : SavedDetails())
        count += detail->GetChangeCount();
    return count;
}

bool TDBAppShellModify::RefuseFor(const QString &field) const
{
    if (Interactive && !field.isEmpty())
        throw EAbort(field);
    return false;
}

/// What a detail refuses is about no field of the record, and which of its rows is meant only itself can say.
static auto OfDetail(const auto &work)
{
    try {
        return work();
    } catch (EError &refusal) {
        if (!refusal.Rows)
            refusal.Field.clear();
        throw;
    }
}

bool TDBAppShellModify::CanApply()
{
    const QList<TDBAppShellModify *> details = SavedDetails();
    return TClientDataSetBrowseShell::CanApply() && OfDetail([&] {
               return std::ranges::all_of(details, [](TDBAppShellModify *one) { return one->CanApply(); });
           });
}

void TDBAppShellModify::AddNamed()
{
    TClientDataSetBrowseShell::AddNamed();
    for (TDBAppShellModify *detail : SavedDetails())
        detail->AddNamed();
}

void TDBAppShellModify::ApplyRecord()
{
    // Details are not saved under a record that a colleague has taken away.
    TClientDataSet *const record = GetDataSet();
    if (GetChangeCount() > record->ChangeCount() && record->Provider() && HasRecords() &&
        record->UpdateStatus() != usInserted)
        record->Provider()->LockRecord(record);
    TClientDataSetBrowseShell::ApplyRecord();
    for (TDBAppShellModify *detail : SavedDetails())
        try {
            OfDetail([detail] { detail->ApplyRecord(); });
        } catch (const ERowGone &gone) {
            throw EUpdateConflict(gone.Message()); // read again without that row, the record can be saved
        }
}

void TDBAppShellModify::ApplyEnded(bool ok)
{
    for (TDBAppShellModify *detail : SavedDetails())
        detail->ApplyEnded(ok);
    TClientDataSetBrowseShell::ApplyEnded(ok);
}

// Files

void TDBAppShellModify::SaveToXMLFile(const QString &fileName) const
{
    if (!GetDataSet())
        return;
    const bool hasEnding = !QFileInfo(fileName).suffix().isEmpty();
    GetDataSet()->SaveToFile(hasEnding ? fileName : fileName + QStringLiteral(".xml"), true);
}

void TDBAppShellModify::LoadFromXMLFile(const QString &fileName)
{
    if (GetDataSet())
        GetDataSet()->LoadFromFile(fileName);
}
