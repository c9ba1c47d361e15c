#pragma once

#include <QVariantList>

#include "TAggLinkFieldList.h"
#include "TPersistentDataSetBrowseShell.h"

class TDataSource;
class TFieldDefsCollection;
class TFilterItem;
class TUpodobania;

/// Keys of records, a list for each when there are several key fields.
struct TChangedKeys
{
    QVariantList Inserted, Modified, Deleted;
    QVariantList Former; // of those whose key is another now

    QVariantList All() const { return Inserted + Modified + Deleted + Former; }
};

/// What a list does about a change made elsewhere.
enum TChangeKind {
    ckReopen,  // reads everything again
    ckRefresh, // the same after the user has seen its filters
    ckChanged, // reads what has changed since
    ckCurrent, // the current record
    ckKeys     // those records
};

/// The base of all business shells. One carries all that is said of its records, so that a chooser or a second card can
/// make another: the SELECT, columns, filters and rules, and the shells of its details as members.
///
///     TShellDefTOPOper::TShellDefTOPOper()
///     {
///         SetupShell(kmList, "P", "GUID");
///         DefaultSQL = "SELECT P.* FROM v_pr_rcpo P";
///         FieldDefs() = {Col("SymbolNazwa", "Symbol nazwa", 34), Quantity("TPZ", "TPZ", 6)};
///         DefineFilters("cdsDefTOPOper", {Filter("P.towrsymb", "Symbol")});
///     }
class TClientDataSetBrowseShell : public TPersistentDataSetBrowseShell
{
    Q_OBJECT
public:
    explicit TClientDataSetBrowseShell(QObject *owner = nullptr);
    ~TClientDataSetBrowseShell() override;

    using TPersistentDataSetBrowseShell::SetupShell;
    /// Gives the shell a dataset of its own on the main connection.
    void SetupShell(TKeyMode keyMode, const QString &tableAlias, const QString &keyFieldName);
    /// The columns of the shell's dataset.
    TFieldDefsCollection &FieldDefs() const;
    /// Filters of its own. They begin as defined here, and what the user sets is forgotten with the shell.
    void DefineFilters(const QString &storedId, std::initializer_list<TFilterItem> filters);
    /// The filters begin as the user left them last time: for a main list.
    void RememberFilters();
    /// For controls that show the shell's rows.
    TDataSource *DS();

    /// What the shell was opened for, such as the currency whose rates are wanted. The shell says what it means.
    QVariant Context;

    // What was saved last, and who follows it
    /// Lists with the number of the same place show at once what is saved here.
    int PlaceId = 0;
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
    /// Identifies the record in the log instead of its key.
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
    void Notify(const QString &message, const QVariant &p1, const QVariant &p2) override;

protected:
    void OpenData() override;
    void AfterEditEvents() override;
    /// Raises while other records use the current one.
    void BeforeDeleteHook() override;
    void AddNamed() override;
    void ApplyRecord() override;
    void ApplyEnded(bool ok) override;
    void AfterApplyChanges() override;
    /// Records of any place have been saved elsewhere, while this is an open list.
    virtual void RecordsChanged(int place, const QVariantList &keys);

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
    void TellOtherLists(const QVariantList &keys);
    bool IsLogged() const;
    QString LogKey(const QVariant &key) const;
    void WriteLog(TLogAction action, const QString &text, const QVariant &key);
    void ApplyAndLog();

    TChangedKeys FChangedKeys;
    QPointer<TClientDataSetBrowseShell> FCloneSource;
    QList<QPointer<TClientDataSetBrowseShell>> FClones;
    std::unique_ptr<TUpodobania> FPreferences;
    QString FFilterText;
    TDataSource *FSource = nullptr;
    bool FTelling = false;
};
