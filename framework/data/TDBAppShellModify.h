#pragma once

#include "TClientDataSetBrowseShell.h"

class TDBAppShellModify;

/// When a shell asks whether it may go on. Only the answers around the opening of a record count: a refusal cancels it.
enum TAccessKind {
    acClose,      // the record and its details are about to be closed
    acBeforeOpen, // it is about to be read
    acAfterOpen,  // it is there
    acReady,      // and may be shown
    acNewRow
};

class IShellAccessCheck
{
public:
    virtual ~IShellAccessCheck() = default;
    virtual bool CheckPermission(TAccessKind kind, const QVariant &data, TDBAppShellModify &shell, TOpenMode mode) = 0;
};

/// The shell of an editor: one record and its details, each a shell of its own. They are opened, edited and saved
/// together.
///
///     Members.MasterLinkField = "grupaGUID";
///     Members.LinkToMasterInSQL = true;
///     Members.SetMasterShell(&Group);
///     Group.OpenDetailsWithMaster = Group.ApplyDetailsWithMaster = true;
///     Group.OpenForKeyWithDetails(guid, omEdit);
class TDBAppShellModify : public TClientDataSetBrowseShell, public IShellAccessCheck
{
    Q_OBJECT
public:
    using TClientDataSetBrowseShell::TClientDataSetBrowseShell;

    // As a detail
    /// Another shell of this kind has it among its details from now on.
    void SetMasterShell(TPersistentDataSetBrowseShell *master) override;
    /// Reads only what belongs to the master's record.
    bool LinkToMasterInSQL = false;
    /// New rows get their master's key in some other way.
    bool NoMasterKeyCopy = false;

    // As a master
    QList<TDBAppShellModify *> Details() const;
    /// The detail at that place; null when there are not so many.
    TDBAppShellModify *GetDetailShell(int index) const { return Details().value(index); }
    bool OpenDetailsWithMaster = false;
    /// Saves the record and then its details in their order, in one save. An error undoes it all.
    bool ApplyDetailsWithMaster = false;

    bool OpenForKeyWithDetails(const QVariant &key, TOpenMode mode);
    void CloseAll();
    /// Saves what was changed and begins a new record like the current one, with a key of its own.
    bool DuplicateRecord();

    /// Set while an editor's window stands over the shell. Business rules show messages and ask questions only then.
    bool Interactive = false;

    /// Who is asked, an IShellAccessCheck: the shell itself, again after CloseAll. Without one all is allowed.
    QPointer<QObject> AccessOwner = this;
    bool CheckAccess(TAccessKind kind, const QVariant &data = {});
    bool CheckPermission(TAccessKind, const QVariant &, TDBAppShellModify &, TOpenMode) override { return true; }

    void RefreshRecord() override;
    /// What colleagues have made of the values typed here and in the details, as that reading has found it.
    QStringList TakeOvertaken();
    void PostIfEditing() override;
    void CancelIfEditing() override;
    void CancelChanges() override;
    int GetChangeCount() const override;

    // The rows in a file that LoadFromXMLFile reads again.
    /// A name without an ending gets ".xml".
    void SaveToXMLFile(const QString &fileName) const;
    void LoadFromXMLFile(const QString &fileName);

protected:
    TSqlText PrepareBaseSQL() override;
    void BeforeEditEvents() override;
    void AfterEditEvents() override;
    void NewRecordHook() override;
    void BeforePostHook() override { CopyMasterKey(); }
    virtual void CopyMasterKey();
    /// For CanApply, which has said why: false, and his card leads him back to that field.
    bool RefuseFor(const QString &field) const;
    bool CanApply() override;
    void AddNamed() override;
    void ApplyRecord() override;
    void ApplyEnded(bool ok) override;
    void KeyGiven(TClientDataSet *delta, TField *key, const QVariant &temporary) override;

private:
    QList<TDBAppShellModify *> SavedDetails() const;
    void RefreshDetails();

    QList<QPointer<TDBAppShellModify>> FDetails;
};
