#pragma once

#include "C_DocumentStore.h"
#include "crm/links/C_UserLinks.h"
#include "framework/data/TLookupSql.h"

constexpr int DocumentLinkType = 1001;

namespace Lookups {
extern const TLookupSql DocumentKinds;
}

/// Documents were stored or changed by SQL: every open list shows it.
void AttachmentsChanged(const QVariantList &keys);

/// The documents of the record that is its Context, with those linked to it from other records; without one, all that
/// the user may see. It never reads their contents.
class TShlDokumenty : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShlDokumenty();

    TDocumentLink Link() const { return TDocumentLink::OfContext(Context); }
    /// Whether the user may do this to the current document.
    bool May(TDocumentAction action) const;
    /// The user is its creator, responsible or an owner.
    bool IsUsers() const { return HasRecords() && FieldByName("CzyMoje")->AsBoolean(); }

protected:
    TSqlText GetDefaultSQL() override;
    void ProposeFilterHook() override;
    void RecordsChanged(int place, const QVariantList &keys) override;
};

/// Who sees a document.
class TDoc_linksShell : public TUser_linksShellPersist
{
public:
    explicit TDoc_linksShell(const QString &document);
    QString GetLevelName(int level) const override;
};

/// One document in its card. Files are read when it is saved: where it is a stored one, a changed URL names its file.
class TShlEDokumenty : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShlEDokumenty();

    /// For a new document: each file becomes one, with the kind, description and dates of this row. Tells of those that
    /// are large, and of those that cannot be read, which it leaves out.
    void AddFiles(const QStringList &paths);
    /// Other bytes for this one.
    void LoadFile(const QString &path);
    /// Sets the source, the name unless somebody has typed one, and for a new document the next version of that name.
    void NameAfter(const QString &path);
    const QStringList &Files() const { return FFiles; }
    void RemoveFile(const QString &path);

    TDocumentLink Link() const;
    TStorageKind Storage() const { return TStorageKind(FieldByName("Link")->AsInteger()); }
    bool IsNew() const { return GetDataSet()->State() == dsInsert || GetDataSet()->UpdateStatus() == usInserted; }

protected:
    TSqlText GetDefaultSQL() override;
    bool IsOwnRecord() override { return FieldByName("CzyMoje")->AsBoolean(); }
    void AfterEditEvents() override;
    void NewRecordHook() override;
    void BeforeDeleteHook() override;
    bool CanApply() override;
    void ApplyRecord() override;
    void ApplyEnded(bool ok) override;

private:
    bool HasChanged(const char *field) const;
    void CheckNoteIsUnchanged() const;
    std::optional<QByteArray> NewContent() const;
    void StoreOtherFiles();

    QStringList FFiles;
    QString FProposed; // the name that its source gives it
    int FProposedVersion = 0;
    // Between the questions and the end of a save
    std::optional<QByteArray> FContent;
    struct TDoomed
    {
        TDocumentLink Link;
        QString Key, Name;
    } FDoomed;
};
