#include "JDB.h"

#include <QVariantList>

#include "framework/data/JSql.h"
#include "framework/data/SeenFields.h"
#include "framework/data/SqlWork.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TApplication.h"

// State

bool DataSetHasRecords(const TDataSet *dataSet)
{
    return dataSet && !dataSet->IsEmpty();
}

bool DataSetIsEditing(const TDataSet *dataSet)
{
    return dataSet && dataSet->IsEditing();
}

void DataSetEditIfNeeded(TDataSet *dataSet)
{
    if (dataSet && !dataSet->IsEditing())
        dataSet->Edit();
}

void DataSetCancelIfEditing(TDataSet *dataSet)
{
    if (DataSetIsEditing(dataSet))
        dataSet->Cancel();
}

void DataSetPostIfEditing(TDataSet *dataSet)
{
    if (DataSetIsEditing(dataSet))
        dataSet->Post();
}

static QString StateText(TDataSetState state)
{
    switch (state) {
    case dsInactive:
        return QStringLiteral(" Nie aktywna");
    case dsEdit:
        return QStringLiteral(" Modyfikacja aktualnej pozycji...");
    case dsInsert:
        return QStringLiteral(" Wstawiono nową pozycję...");
    case dsSetKey:
        return QStringLiteral(" Trawa szukanie ...");
    case dsFilter:
        return QStringLiteral(" Trawa filtrowanie ...");
    case dsOpening:
        return QStringLiteral(" Trawa otwieranie ...");
    default:
        return QStringLiteral(" Aktywna w oczekiwaniu");
    }
}

QString GetDataSetCount(const TDataSet &dataSet)
{
    return dataSet.IsComplete() ? QString::number(dataSet.RecordCount()) : QStringLiteral("…");
}

TDataSetTexts GetDataSetStateTexts(const TDataSet *dataSet, bool totalOnly, int checkedCount, int number)
{
    if (!dataSet)
        return {};
    TDataSetTexts texts{QStringLiteral(" (Brak pozycji)"), {}, StateText(dataSet->State())};
    if (dataSet->IsEmpty())
        return texts;
    const QString count = GetDataSetCount(*dataSet);
    texts.Count = totalOnly ? QStringLiteral(" Pozycji %1").arg(count)
                            : QStringLiteral(" Pozycja %1 z %2").arg(number > 0 ? number : dataSet->RecNo()).arg(count);
    if (checkedCount > 0)
        texts.Count = QStringLiteral("%1, ... zaznacz.: %2").arg(texts.Count).arg(checkedCount);
    if (dataSet->HidesRows())
        texts.Filter = QStringLiteral(" Kartoteka filtrowana");
    return texts;
}

// Position

QString SaveDataSetPosition(TDataSet *dataSet)
{
    if (!dataSet)
        return {};
    dataSet->DisableControls();
    return dataSet->Bookmark();
}

bool RestoreDataSetPosition(TDataSet *dataSet, const QString &bookmark)
{
    if (!dataSet)
        return false;
    const bool there = dataSet->BookmarkValid(bookmark);
    try {
        if (there && dataSet->Bookmark() != bookmark)
            dataSet->GotoBookmark(bookmark);
    } catch (...) {
        TApplication::Safely([dataSet] { dataSet->EnableControls(); });
        throw;
    }
    dataSet->EnableControls();
    return there;
}

TDataSetPosition::~TDataSetPosition()
{
    TApplication::Safely([this] { RestoreDataSetPosition(FDataSet, FBookmark); });
}

TDataSetFilterKeeper::~TDataSetFilterKeeper()
{
    TApplication::Safely([this] {
        if (!FDataSet)
            return;
        FDataSet->SetFilter(FFilter);
        FDataSet->SetFiltered(FIsFiltered);
        FDataSet->Narrow({}); // in a window that is gone
    });
}

// Reading again

void ReapplyFilter(TDataSet *dataSet)
{
    if (!dataSet || !dataSet->Filtered())
        return;
    const TDataSetPosition position(dataSet);
    dataSet->SetFiltered(false);
    dataSet->SetFiltered(true);
}

void RefreshDataSet(TDataSet *dataSet)
{
    if (!dataSet)
        return;
    if (dataSet->Active())
        dataSet->Refresh();
    else
        dataSet->Open();
}

QList<QPointer<TDataSet>> SetDetailDataSetsActive(TDataSet *dataSet, bool active)
{
    QList<QPointer<TDataSet>> wereActive;
    if (!dataSet)
        return wereActive;
    for (TDataSet *const detail : dataSet->DetailDataSets()) {
        if (detail->Active())
            wereActive += detail;
        detail->SetActive(active);
    }
    return wereActive;
}

void RestoreDetailDataSetsActive(const QList<QPointer<TDataSet>> &wereActive)
{
    for (const QPointer<TDataSet> &detail : wereActive)
        if (detail)
            detail->Open();
}

// Copying

void CopyFieldValuesByLists(const TDataSet *source, TDataSet *target, const QString &sourceFields,
                            const QString &targetFields)
{
    if (!source || !target)
        return;
    const QList<TField *> from = source->FieldList(sourceFields), to = target->FieldList(targetFields);
    if (from.isEmpty() || from.size() != to.size())
        return;
    DataSetEditIfNeeded(target);
    for (qsizetype i = 0; i < from.size(); ++i)
        to[i]->SetValue(from[i]->Value());
}

void CopyCurrentRecord(const TDataSet *source, TDataSet *target, const QString &excluded, bool appendNew)
{
    if (!source || !target)
        return;
    // Read first: the new row may be one of the same dataset.
    QList<std::pair<TField *, QVariant>> values;
    const QStringList left = excluded.split(u';');
    for (const TField *field : source->Fields()) {
        TField *const to = target->FindField(field->FieldName());
        if (to && to->FieldKind() == fkData && !to->ReadOnly() && !to->AutoIncrement() &&
            !left.contains(field->FieldName(), Qt::CaseInsensitive))
            values += {to, field->Value()};
    }
    if (appendNew)
        target->Append();
    else
        DataSetEditIfNeeded(target);
    for (const auto &[field, value] : values)
        field->SetValue(value);
}

// Many rows

void DeleteRepeatedRows(TDataSet *dataSet, const QString &fieldName)
{
    if (!DataSetHasRecords(dataSet))
        return;
    const TDataSetPosition position(dataSet);
    const TField *const field = dataSet->FieldByName(fieldName);
    // From below: rows above keep their places.
    for (int row = dataSet->RecordCount() - 1; row > 0; --row)
        if (dataSet->ValueAt(row, field) == dataSet->ValueAt(row - 1, field)) {
            dataSet->SetRecNo(row + 1);
            dataSet->Delete();
        }
}

void SetFieldValueAllRows(TDataSet *dataSet, const QString &fieldName, const QVariant &value)
{
    if (!DataSetHasRecords(dataSet))
        return;
    TField *const field = dataSet->FieldByName(fieldName);
    ForEachRow(*dataSet, [&] {
        dataSet->Edit();
        field->SetValue(value);
    });
}

TTempUpdateFlags::TTempUpdateFlags(TDataSet *dataSet, const QString &fieldNames)
{
    if (!dataSet)
        return;
    const QStringList written = fieldNames.split(u';');
    for (TField *const field : dataSet->Fields())
        if (!written.contains(field->FieldName(), Qt::CaseInsensitive)) {
            FFormer += {field, field->ProviderFlags()};
            field->SetProviderFlags((field->ProviderFlags() & ~TProviderFlags(pfInUpdate)) | pfLater);
        }
}

TTempUpdateFlags::~TTempUpdateFlags()
{
    for (const auto &[field, flags] : std::as_const(FFormer))
        if (field)
            field->SetProviderFlags(flags);
}

// Single fields

void SetTodayIfEmpty(TField *field)
{
    if (field && field->IsNull())
        field->SetValue(QDate::currentDate());
}

void SetFlagField(TDataSet *dataSet, const QString &fieldName, bool on)
{
    if (!dataSet)
        return;
    TField *const field = dataSet->FieldByName(fieldName);
    DataSetEditIfNeeded(dataSet);
    if (field->AsBoolean() != on)
        field->SetValue(field->DataType() == ftBoolean ? QVariant(on) : QVariant(int(on)));
    dataSet->Post();
}

void ToggleFlagField(TDataSet *dataSet, const QString &fieldName)
{
    if (dataSet)
        SetFlagField(dataSet, fieldName, !dataSet->FieldByName(fieldName)->AsBoolean());
}

std::optional<QString> MakeUniqueFieldValue(const TDataSet *dataSet, const TField *field, const QString &baseValue)
{
    if (!dataSet || !field || !field->IsText())
        return std::nullopt;
    for (int n = 1;; ++n) {
        const QString candidate = QStringLiteral("%1(%2)").arg(baseValue).arg(n);
        if (field->Size() > 0 && candidate.size() > field->Size())
            return std::nullopt;
        if (!dataSet->Lookup(field->FieldName(), candidate, field->FieldName()).isValid())
            return candidate;
    }
}

// Searching as people type

/// What a list has not shown yet is searched too.
static void ShowAllRows(TDataSet *dataSet)
{
    dataSet->CheckBrowseMode();
    auto *const client = qobject_cast<TClientDataSet *>(dataSet);
    while (client && !client->ProviderEOF() && client->GetNextPacket() > 0)
        continue;
}

static bool Holds(const QString &shown, const QString &wanted, TLocateOptions options)
{
    const auto sensitivity = options.testFlag(loCaseInsensitive) ? Qt::CaseInsensitive : Qt::CaseSensitive;
    const auto isInWord = [&](qsizetype at) { return at >= 0 && at < shown.size() && shown[at].isLetterOrNumber(); };
    qsizetype at = shown.indexOf(wanted, 0, sensitivity);
    while (at >= 0 && !options.testFlag(loPartialKey) && (isInWord(at - 1) || isInWord(at + wanted.size())))
        at = shown.indexOf(wanted, at + 1, sensitivity);
    return at >= 0;
}

TField *FindNextRecord(TDataSet *dataSet, const QString &text, TLocateOptions options, bool forward, bool fromNext,
                       const std::vector<int> &order, bool around)
{
    if (!DataSetHasRecords(dataSet))
        return nullptr;
    ShowAllRows(dataSet);
    std::vector<std::pair<TField *, QString>> seen;
    for (TField *const field : dataSet->Fields())
        if (field->Visible() && MayBeSeen(*field))
            seen.emplace_back(field, AsTyped(text, field->IsNumeric()));
    const int count = order.empty() ? dataSet->RecordCount() : int(order.size());
    const int step = forward ? 1 : -1, current = dataSet->RecNo() - 1;
    int place = order.empty() ? current : int(std::ranges::find(order, current) - order.begin());
    place += fromNext ? step : 0;
    for (int left = count; left > 0; --left, place += step) {
        if (around)
            place = (place + count) % count;
        if (place < 0 || place >= count)
            return nullptr;
        const int row = order.empty() ? place : order[place];
        for (const auto &[field, wanted] : seen)
            if (Holds(AsTyped(dataSet->DisplayTextAt(row, field), field->IsNumeric()), wanted, options)) {
                dataSet->SetRecNo(row + 1);
                return field;
            }
    }
    return nullptr;
}

std::optional<QString> FindInSortedDataSet(TDataSet *dataSet, const QString &text, const QString &fieldName,
                                           bool caseSensitive)
{
    const TField *const field = dataSet ? dataSet->FindField(fieldName) : nullptr;
    if (!field || field->IsBlob() || dataSet->IsEmpty())
        return std::nullopt;
    ShowAllRows(dataSet);
    const auto sensitivity = caseSensitive ? Qt::CaseSensitive : Qt::CaseInsensitive;
    const QString typed = AsTyped(text, field->IsNumeric());
    const auto begins = [&](int row) {
        return AsTyped(dataSet->DisplayTextAt(row, field), field->IsNumeric()).startsWith(typed, sensitivity);
    };
    int row = 0;
    if (field->IsText() && !field->OnGetText)
        row = dataSet->FindTyped(field, text, sensitivity);
    else
        while (row < dataSet->RecordCount() && !begins(row))
            ++row;
    if (row < 0 || row == dataSet->RecordCount())
        return std::nullopt;
    dataSet->SetRecNo(row + 1);
    return field->DisplayText();
}

// Making fields

void AddDataSetField(TField *field, TDataSet *dataSet, const QString &fieldName, TFieldKind kind,
                     TProviderFlags providerFlags, const QString &displayLabel)
{
    field->SetFieldName(fieldName);
    field->SetFieldKind(kind);
    field->SetDisplayLabel(displayLabel);
    field->SetProviderFlags(providerFlags);
    field->setObjectName(dataSet->objectName() + fieldName);
    field->SetDataSet(dataSet);
}

TAggregateField *CreateAggregateField(TDataSet *dataSet, const QString &fieldName, const QString &displayLabel,
                                      const QString &expression)
{
    auto *const field = new TAggregateField;
    field->SetExpression(expression);
    AddDataSetField(field, dataSet, fieldName, fkAggregate, {}, displayLabel);
    return field;
}

/// A new field of the same class.
static TField *FieldLike(const TField *field)
{
    TField *const made = qobject_cast<TField *>(field->metaObject()->newInstance());
    if (!made)
        return new TField(field->DataType());
    made->SetDataType(field->DataType());
    return made;
}

void CloneFieldStructure(const TDataSet *source, TDataSet *target)
{
    if (!source || !target)
        return;
    target->ClearFields();
    for (const TField *field : source->Fields())
        if (field->FieldKind() == fkData)
            AddDataSetField(FieldLike(field), target, field->FieldName(), fkData, field->ProviderFlags(), {});
    CopyFieldSettings(source, target);
}

void CopyFieldSettings(const TDataSet *source, TDataSet *target, bool withFormats)
{
    if (!source || !target)
        return;
    for (const TField *from : source->Fields()) {
        TField *const to = from->FieldKind() == fkData ? target->FindField(from->FieldName()) : nullptr;
        if (!to)
            continue;
        to->SetProviderFlags(from->ProviderFlags());
        to->SetReadOnly(from->ReadOnly());
        to->SetDefaultExpression(from->DefaultExpression());
        if (!target->Active()) {
            to->SetAutoIncrement(from->AutoIncrement());
            to->SetSize(from->Size());
            to->SetLookup(from->Lookup());
        }
        if (from->HasAlignment())
            to->SetAlignment(from->Alignment());
        if (from->HasDisplayLabel())
            to->SetDisplayLabel(from->DisplayLabel());
        if (from->HasDisplayWidth())
            to->SetDisplayWidth(from->DisplayWidth());
        if (withFormats && (to->IsNumeric() || to->IsDateOrTime()))
            to->SetDisplayFormat(from->DisplayFormat());
    }
}
