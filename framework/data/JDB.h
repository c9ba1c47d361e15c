#pragma once

#include <QPointer>
#include <QVariant>

#include <optional>

#include "platform/data/TDataSet.h"
#include "platform/data/TSqlText.h"

// What business code does with any dataset. A missing dataset (null) is closed and empty: nothing happens to it. Lists
// of fields are names with ";" between them.

// State
bool DataSetHasRecords(const TDataSet *dataSet);
inline bool DataSetIsEmpty(const TDataSet *dataSet)
{
    return !DataSetHasRecords(dataSet);
}
bool DataSetIsEditing(const TDataSet *dataSet);
void DataSetEditIfNeeded(TDataSet *dataSet);
void DataSetCancelIfEditing(TDataSet *dataSet);
void DataSetPostIfEditing(TDataSet *dataSet);

/// What a status bar says of a list: each text begins with a blank, or is empty.
struct TDataSetTexts
{
    QString Count;  // " Pozycja 3 z 120, ... zaznacz.: 2"
    QString Filter; // " Kartoteka filtrowana"
    QString State;  // " Modyfikacja aktualnej pozycji..."
};
/// "12", and "…" while more rows may come.
QString GetDataSetCount(const TDataSet &dataSet);
/// `number`: the row's own in the list, where that is not its place in the dataset.
TDataSetTexts GetDataSetStateTexts(const TDataSet *dataSet, bool totalOnly = false, int checkedCount = 0,
                                   int number = 0);

// Position. Controls stand still between the two.
QString SaveDataSetPosition(TDataSet *dataSet);
/// False when the row is gone: then the cursor stays.
bool RestoreDataSetPosition(TDataSet *dataSet, const QString &bookmark);
/// Brings a dataset back to its row behind a block of code, however it is left.
class TDataSetPosition
{
public:
    explicit TDataSetPosition(TDataSet *dataSet) : FDataSet(dataSet), FBookmark(SaveDataSetPosition(dataSet)) {}
    ~TDataSetPosition();
    TDataSetPosition(const TDataSetPosition &) = delete;
    TDataSetPosition &operator=(const TDataSetPosition &) = delete;

private:
    const QPointer<TDataSet> FDataSet;
    const QString FBookmark;
};

/// Whatever a block of code or its window hides by a filter, afterwards the same rows are shown as before.
class TDataSetFilterKeeper
{
public:
    explicit TDataSetFilterKeeper(TDataSet *dataSet)
        : FDataSet(dataSet), FFilter(dataSet->Filter()), FIsFiltered(dataSet->Filtered())
    {
    }
    ~TDataSetFilterKeeper();
    TDataSetFilterKeeper(const TDataSetFilterKeeper &) = delete;
    TDataSetFilterKeeper &operator=(const TDataSetFilterKeeper &) = delete;

private:
    const QPointer<TDataSet> FDataSet;
    const QString FFilter;
    const bool FIsFiltered;
};

// Reading again
/// Asks the filter about every row again; what it depends on has changed.
void ReapplyFilter(TDataSet *dataSet);
void RefreshDataSet(TDataSet *dataSet);
/// Opens or closes everything that follows the dataset's current row; returns what was open.
QList<QPointer<TDataSet>> SetDetailDataSetsActive(TDataSet *dataSet, bool active);
void RestoreDetailDataSetsActive(const QList<QPointer<TDataSet>> &wereActive);

// Copying. The row written to is edited if it is not yet, and not posted.
/// Pair by pair; lists of different lengths copy nothing.
void CopyFieldValuesByLists(const TDataSet *source, TDataSet *target, const QString &sourceFields,
                            const QString &targetFields);
/// All fields that both have but the excluded ones, read-only ones and numbers the server gives.
void CopyCurrentRecord(const TDataSet *source, TDataSet *target, const QString &excluded = {}, bool appendNew = false);

// Many rows
/// Deletes every row that has the same value as the one before it.
void DeleteRepeatedRows(TDataSet *dataSet, const QString &fieldName);
void SetFieldValueAllRows(TDataSet *dataSet, const QString &fieldName, const QVariant &value);

/// Has saves write only some columns of a dataset, as long as it lives. Changes of the others wait for a later save.
class TTempUpdateFlags
{
public:
    TTempUpdateFlags(TDataSet *dataSet, const QString &fieldNames);
    ~TTempUpdateFlags();
    TTempUpdateFlags(const TTempUpdateFlags &) = delete;
    TTempUpdateFlags &operator=(const TTempUpdateFlags &) = delete;

private:
    QList<std::pair<QPointer<TField>, TProviderFlags>> FFormer;
};

// Single fields
void SetTodayIfEmpty(TField *field);
/// A number that is set already keeps its value. The row is posted.
void SetFlagField(TDataSet *dataSet, const QString &fieldName, bool on);
void ToggleFlagField(TDataSet *dataSet, const QString &fieldName);
/// "Nowy(1)", "Nowy(2)": the first that no row has; nothing when it does not fit into the field.
std::optional<QString> MakeUniqueFieldValue(const TDataSet *dataSet, const TField *field, const QString &baseValue);

// Searching as people type
/// The text field that holds the value in the nearest row from the current one on (or from its neighbour), which
/// becomes the current one. Partial: the value stands anywhere in it, else as a whole word. Around: behind the last row
/// the first follows. The order is that in which people see the rows, if it isn't the dataset's.
TField *FindNextRecord(TDataSet *dataSet, const QString &value, TLocateOptions options, bool forward = true,
                       bool fromNext = false, const std::vector<int> &order = {}, bool around = false);
/// Goes to the first row whose field, as it is shown, begins with the text; returns all of it.
std::optional<QString> FindInSortedDataSet(TDataSet *dataSet, const QString &text, const QString &fieldName,
                                           bool caseSensitive = false);

// Making fields
/// Takes over a new field, last in order.
void AddDataSetField(TField *field, TDataSet *dataSet, const QString &fieldName, TFieldKind kind,
                     TProviderFlags providerFlags, const QString &displayLabel);
template <class TFieldClass>
TFieldClass *CreateDataSetField(TDataSet *dataSet, const QString &fieldName, TFieldKind kind = fkData,
                                TProviderFlags providerFlags = pfInUpdate | pfInWhere, const QString &displayLabel = {})
{
    auto *const field = new TFieldClass;
    AddDataSetField(field, dataSet, fieldName, kind, providerFlags, displayLabel);
    return field;
}
TAggregateField *CreateAggregateField(TDataSet *dataSet, const QString &fieldName, const QString &displayLabel,
                                      const QString &expression);
/// Gives the target the data fields of the source instead of its own.
void CloneFieldStructure(const TDataSet *source, TDataSet *target);
/// Settings of data fields for those of the same name: what is saved, how they are looked up and shown.
void CopyFieldSettings(const TDataSet *source, TDataSet *target, bool withFormats = false);
