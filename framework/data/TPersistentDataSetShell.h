#pragma once

#include <QHash>
#include <QObject>
#include <QSet>

#include "TSetFieldsFromServer.h"
#include "TShellHooks.h"
#include "platform/data/TClientDataSet.h"

class TLocalFilterPersist;

/// What a user may do with the records of a shell.
enum TShellPermission { spEdit = 1, spInsert = 2, spDelete = 4 };
Q_DECLARE_FLAGS(TShellPermissions, TShellPermission)
Q_DECLARE_OPERATORS_FOR_FLAGS(TShellPermissions)

/// What a command is about when no row is ticked.
enum TIfNoneChecked { icNothing, icCurrentRow, icAllRows };

/// Told through the dataset (TDataLink::Notified) when check marks have changed that are not kept in a field.
constexpr int CheckMarksChanged = 2002;

/// Base of all shells: what business code and windows do with the records of a dataset. Without a dataset the list is
/// closed and empty, and nothing happens to it.
class TPersistentDataSetShell : public QObject, public TShellHooks
{
    Q_OBJECT
public:
    explicit TPersistentDataSetShell(QObject *owner = nullptr) : QObject(owner) {}
    ~TPersistentDataSetShell() override;

    TClientDataSet *GetDataSet() const { return FDataSet; }
    /// The dataset stays its owner's.
    virtual void SetDataSet(TClientDataSet *dataSet);

    /// The field or fields (with ";" between) that tell records apart, and what their table goes by in the SELECT.
    QString KeyFieldName;
    QString TableAlias;
    TShellPermissions Permissions = spEdit | spInsert;

    bool IsActive() const { return FDataSet && FDataSet->Active(); }
    bool HasRecords() const { return FDataSet && !FDataSet->IsEmpty(); }
    virtual void Close();
    /// Reads the rows again while whatever follows them is closed.
    void RefreshKeepDetails();

    // Fields of the current record
    /// The field of that name; EDatabaseError when there is none.
    TField *FieldByName(const QString &name) const;
    TField *FindField(const QString &name) const { return FDataSet ? FDataSet->FindField(name) : nullptr; }
    TField *operator[](const QString &name) const { return FieldByName(name); }
    /// The key of the current record: a list when there are several key fields, none without a record.
    QVariant KeyValue() const;
    QString KeyValueAsString() const;
    /// The keys of rows from 0, without moving there; each once, though several rows may be about one record.
    QVariantList KeysAt(const QList<int> &rows) const;

    // Moving about
    void First();
    void Next();
    void Prior();
    void Last();
    bool Eof() const { return !IsActive() || FDataSet->Eof(); }
    bool Locate(const QString &fields, const QVariant &values, TLocateOptions options = {});
    bool LocateKey(const QVariant &key) { return Locate(KeyFieldName, key); }
    /// Controls stand still between SavePosition and RestorePosition.
    void SavePosition();
    void RestorePosition();

    // Changing records, as far as the permissions go
    bool IsEditing() const { return FDataSet && FDataSet->IsEditing(); }
    void EditIfNeeded();
    void Append();
    void Insert();
    void Post();
    virtual void PostIfEditing();
    virtual void CancelIfEditing();
    bool Delete();
    /// Deletes all records that are chosen, after asking.
    bool ConfirmDelete(const QString &question = {});

    // Check marks. They stand in a field of the rows (0 or 1) when the shell names one, else they are kept by key.
    QString CheckFieldName;
    void CheckCurrent(bool moveNext = false) { SetChecked(true, moveNext); }
    void UncheckCurrent(bool moveNext = false) { SetChecked(false, moveNext); }
    void ToggleCurrent(bool moveNext = false) { SetChecked(!IsChecked(), moveNext); }
    /// Ticks the rows shown.
    void CheckAll() { SetAllChecked(true); }
    void UncheckAll() { SetAllChecked(false); }
    bool IsChecked() const { return FDataSet && IsCheckedAt(FDataSet->RecNo() - 1); }
    /// Whether a row from 0 is ticked, without moving there.
    bool IsCheckedAt(int row) const;
    /// Greater for a later tick; 0 for all that were ticked at once.
    qint64 TickAt(int row) const { return FTickedAt.value(CheckKeyAt(row)); }
    /// Places of the checked rows, and of those that a filter hides the numbers that HiddenRows gives.
    QList<int> CheckedRows() const;

    // What a command is about, in the same numbers
    /// Who shows the rows says which of them are selected there,
    std::function<QList<int>()> SelectedRows;
    /// and which of the ticked ones are meant, when some of them are out of sight: he asks people.
    std::function<QList<int>(const QList<int> &ticked, TIfNoneChecked ifNone)> MeantRows;
    /// The rows that people have marked: the ticked ones, or without any those selected, if they are several.
    QList<int> MarkedRows() const;
    QVariantList MarkedKeys() const { return KeysAt(MarkedRows()); }
    /// Every command that can work on several records works on these: the ticked ones, else the selected ones, else the
    /// current one.
    QList<int> ChosenRows() const;
    QVariantList ChosenKeys() const { return KeysAt(ChosenRows()); }
    /// What is made of a whole list: it is about the marked rows, or without any about all that are shown.
    QList<int> MarkedOrAllRows() const;

    /// Does the work while no filter hides rows, neither the program's nor people's.
    void WithAllRows(const std::function<void()> &work);

    /// Fields that are filled from the server when the key in a field changes.
    void SetLookupDefinition(const QString &keyField, const TSetFieldsFromServer &lookup);
    /// The key in that field has changed.
    void ApplyServerLookup(const TField &key);

    /// The table the records belong to.
    virtual QString GetMainTableName();

private:
    friend class TLocalFilterPersist;

    void LinkDataSet(TShellHooks *hooks);
    void ApplyLocalFilters();
    void SetChecked(bool checked, bool moveNext);
    void SetAllChecked(bool checked);
    QString CheckKeyAt(int row) const;

    TClientDataSet *FDataSet = nullptr;
    QStringList FSavedPositions;
    QSet<QString> FCheckedKeys;
    QHash<QString, qint64> FTickedAt;
    qint64 FTicks = 0;
    QHash<QString, TSetFieldsFromServer> FServerLookups;
    QList<TLocalFilterPersist *> FLocalFilters;
};
