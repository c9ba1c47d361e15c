#pragma once

#include <QVariantList>

#include "TAggLinkFieldList.h"
#include "TPersistentDataSetBrowseShell.h"

class TUpodobania;

/// Keys of records, a list for each when there are several key fields.
struct TChangedKeys
{
    QVariantList Inserted, Modified, Deleted;

    QVariantList All() const { return Inserted + Modified + Deleted; }
};

/// What a list does about a change made elsewhere.
enum TChangeKind {
    ckReopen,  // reads everything again
    ckRefresh, // the same after the user has seen its filters
    ckChanged, // reads what has changed since
    ckCurrent, // the current record
    ckKeys     // those records
};

/// The base of all business shells. A business object costs its SELECT and its rules:
///
///     class TShellStanowiska : public TClientDataSetBrowseShell
///     {
///         TSqlText GetDefaultSQL() override { return "SELECT idn, GUID, stanowisko, KodZUS FROM stanowiska"; }
///         void NewRecordHook() override { FieldByName("KodZUS")->SetValue("0000"); }
///     };
class TClientDataSetBrowseShell : public TPersistentDataSetBrowseShell
{
    Q_OBJECT
public:
    explicit TClientDataSetBrowseShell(QObject *owner = nullptr);
    ~TClientDataSetBrowseShell() override;

    // What was saved last, and who follows it
    const TChangedKeys &ChangedKeys() const { return FChangedKeys; }
    /// A list that shows at once what is saved here, and goes to the record.
    QPointer<TPersistentDataSetBrowseShell> LinkedShell;
    void ProcessChanges(TChangeKind kind, const TChangedKeys &keys = {});

    /// Shows the rows of another shell, with a place, filter and order of its own; null ends that.
    void SetCloneSource(TClientDataSetBrowseShell *source);
    TClientDataSetBrowseShell *GetCloneSource() const { return FCloneSource; }

    /// What users do with the records is recorded under this place's number.
    int LogId = 0;
    bool WriteChangeLog = false;
    /// Identifies the record there instead of its key.
    QString LogKeyFieldName;
    /// Whether the company wants to know who opened a record to edit it.
    static bool LogsEditing;

    /// What each user prefers in this list.
    TUpodobania &Preferences();
    // The record to begin with next time
    void LoadSavedKey();
    void SaveCurrentKey();

    /// Chosen by the user beside the list, for example whose persons it shows. The shell says what it means.
    const QString &GetFilterText() const { return FFilterText; }
    void SetFilterText(const QString &text);

    /// Which sums stand below which columns.
    TAggLinkFieldList AggLinkFields;

    void PostIfEditing() override;
    void CancelIfEditing() override;
    bool SetDeletedFlag(const QVariant &key, bool deleted) override;

protected:
    void OpenData() override;
    void AfterEditEvents() override;
    void ApplyRecord() override;
    void AfterApplyChanges() override;

    virtual void FilterTextChanged() {}
    /// The rows of the source are there.
    virtual void CloneFrom(TClientDataSetBrowseShell &source);
    /// Another shell shows the rows of this one from now on.
    virtual void AddCloneHook(TClientDataSetBrowseShell & /*clone*/) {}
    /// A new record has got its number from the server, in place of a temporary one.
    virtual void KeyGiven(TClientDataSet *delta, TField *key, const QVariant &temporary);

private:
    enum TLogAction { laCreated = 2, laEdited = 3, laDeleted = 4, laApplied = 5 };

    void FollowCloneSource();
    void CollectChangedKeys();
    bool IsLogged() const;
    QString LogKey() const;

    TChangedKeys FChangedKeys;
    QPointer<TClientDataSetBrowseShell> FCloneSource;
    QList<QPointer<TClientDataSetBrowseShell>> FClones;
    std::unique_ptr<TUpodobania> FPreferences;
    QString FFilterText;
};
