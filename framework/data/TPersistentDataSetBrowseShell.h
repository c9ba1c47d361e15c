#pragma once

#include <QPointer>
#include <QVariantList>

#include "TPersistentDataSetShell.h"
#include "framework/props/JPlaces.h"

class IFiltersEditor;
class TFilterConteners;

/// What a record is opened for.
enum TOpenMode { omList, omDelete, omEdit, omNew, omOther };

/// What a shell reads to open a single record.
enum TKeyMode {
    kmList,  // the whole list, and goes to the record
    kmRecord // the record alone; a new one has its key from the start
};

/// A list: its SELECT with the user's filters and rights, the ways to open it or one of its records, and to save what
/// was changed. TShellHooks tells what happens in which order.
class TPersistentDataSetBrowseShell : public TPersistentDataSetShell, public IPlacesActor
{
    Q_OBJECT
public:
    using TPersistentDataSetShell::TPersistentDataSetShell;

    void SetupShell(TClientDataSet *dataSet, TKeyMode keyMode = kmList, const QString &tableAlias = {},
                    const QString &keyFieldName = {});

    TSqlText DefaultSQL;
    TKeyMode KeyMode = kmList;
    /// Records carry a mark here instead of being deleted; the list shows those without it, or only those with it.
    QString DeletedFieldName;
    bool ShowDeleted = false;
    /// When a record was changed last, in the main table. Opened again by the same statement, the list reads only what
    /// has changed.
    QString TimeFieldName;
    /// Asks before it opens without any active filter.
    bool WarnNoFilter = false;
    /// The shell of the record that these records belong to, and the column here that holds its key.
    TPersistentDataSetBrowseShell *GetMasterShell() const { return FMasterShell; }
    virtual void SetMasterShell(TPersistentDataSetBrowseShell *master) { FMasterShell = master; }
    QString MasterLinkField;

    // The list
    void Reopen(bool askFilters = false);
    void OpenIfClosed(bool askFilters = false);
    /// Opens anew and goes back to the record that was current.
    void ReopenKeepPosition(bool askFilters = false);
    void CloseReopenKeepPosition();
    /// While this reads the rows anew.
    void KeepPosition(const std::function<void()> &read);
    /// Rows stand as these keys do, and others behind those that they would follow, until somebody sorts them anew.
    void ArrangeAs(const QVariantList &seen);
    /// Reads what colleagues have saved since. A list that takes long to read only looks at changed rows or, where
    /// these can't be told and its first rows are read before the others, at those in sight.
    void ReadNews(const QList<int> &inSight);
    /// A number that the shell's SELECT depends on, such as the view chosen.
    int GetOpenParam() const { return FOpenParam; }
    void SetOpenParam(int value, bool reopen);
    /// The statement of the rows shown, filters included.
    const TSqlText &GetSQL() const { return FSQL; }
    /// Somebody (a hook, the user, his rights) stopped the last opening.
    bool Cancelled = false;

    // Records that were changed elsewhere are read again; changes not yet saved here stay.
    void RefreshChanged();
    void RefreshRowsByKeys(const QVariantList &keys);
    void RefreshRow(const QVariant &key) { RefreshRowsByKeys({key}); }
    void RefreshCurrent();
    /// Reads what a card shows anew: the current record, and with it all its details.
    virtual void RefreshRecord();

    // One record
    /// True when the record is there. Looks for it among the rows shown when ReadForKey is off.
    bool OpenForKey(const QVariant &key, TOpenMode mode);
    bool ReadForKey = true;
    TOpenMode OpenMode() const { return FOpenMode; }

    // Saving
    /// False when the shell or the user would not have it; a failure is raised, and what was typed stays.
    bool ApplyChanges();
    bool LastApplyOK() const { return FLastApplyOK; }
    virtual void CancelChanges();
    virtual bool UndoLastChange();
    virtual int GetChangeCount() const;

    // Deleted marks
    /// False when there is no such record or it may not be.
    virtual bool SetDeletedFlag(const QVariant &key, bool deleted);
    void MarkRowsDeleted(const QVariantList &keys, bool deleted, bool showProgress);

    // Rights
    /// The right that says what the user may do with records; without a name everything.
    QString RightName;
    bool ReadOnly() const { return FReadOnly || FReadOnlyByRight; }
    void SetReadOnly(bool readOnly) { FReadOnly = readOnly; }

    /// The filters belong to somebody else. What the user has set last is in force at once.
    void SetFilters(TFilterConteners *filters);
    TFilterConteners *GetFilters() const { return FFilters; }
    /// The window for the filters, instead of the program's own.
    IFiltersEditor *FilterEditor = nullptr;
    void OpenLastUsedFilters();
    void SaveCurrentFilters();

    // What the list shows, for printouts and status lines
    QString GetFilterCaption() const;
    QString GetSortCaption() const;
    QString GetInfoText() const;

    void Notify(const QString &message, const QVariant &p1, const QVariant &p2) override;

Q_SIGNALS:
    void Reopened();

protected:
    TSqlText GetDefaultSQL() override { return DefaultSQL; }
    TSqlText PrepareBaseSQL() override { return GetDefaultSQL(); }
    int AskFilters() override;
    TSqlText PrepareFilteredSQL(const TSqlText &sql) override;
    void OpenData() override;
    QVariant NewKeyValue() override;
    bool CanApply() override;
    void ApplyRecord() override;
    /// Holds for what belongs to the master's current record.
    virtual TSqlText GetMasterCondition();
    /// A save has ended. Details that were saved with their master hear of it from him.
    virtual void ApplyEnded(bool ok);
    /// The opened SELECT for these rows alone.
    virtual TSqlText GetSQLOfKeys(const QVariantList &keys);
    /// Reads all rows again, while changes not yet saved stay.
    void RefreshAllRows();

private:
    bool HasAlreadyRead(const TSqlText &sql) const;
    void PrepareFilters();
    void ReadRows();
    bool PrepareForKey(const QVariant &key);
    void GoToKey(const QVariant &key);
    int RightLevel() const;
    void CheckOpenRight();
    void CheckEditRight();
    bool HasRightStill();
    void CheckNamedFields() const;
    TSqlText Signature() const;
    TSqlText FirstRows();

    TSqlText FSQL;
    TSqlText FOpenedSQL;
    QDateTime FReadAt; // by the server's clock
    bool FIsReadAtOnce = false, FHasFirstRows = false;
    int FOpenParam = 0;
    TOpenMode FOpenMode = omList;
    int FOpenedByLevel = 0;
    bool FFiltersProposed = false;
    bool FLastApplyOK = true;
    bool FReadOnly = false;
    bool FReadOnlyByRight = false;
    QPointer<TPersistentDataSetBrowseShell> FMasterShell;
    TFilterConteners *FFilters = nullptr;
};
