#include "TDataSet.h"

#include <QVariantList>

#include "EError.h"
#include "FieldLabels.h"
#include "TDataSetPrivate.h"

TDataSet::TDataSet(QObject *owner) : QObject(owner), D(std::make_unique<TPrivate>(*this)) {}

TDataSet::~TDataSet()
{
    D->State = dsInactive;
    for (TField *field : std::as_const(D->Fields))
        field->FDataSet = nullptr;
    for (TField *field : std::as_const(D->AggregateFields))
        field->FDataSet = nullptr;
    for (TDataSource *source : QList(D->Sources))
        source->SetDataSet(nullptr);
}

TDataSetState TDataSet::State() const
{
    return D->State;
}

bool TDataSet::Active() const
{
    return D->State != dsInactive && D->State != dsOpening;
}

void TDataSet::SetActive(bool active)
{
    if (active == (D->State != dsInactive))
        return;
    if (active)
        D->Open();
    else
        D->Close();
}

void TDataSet::SetRows(const std::shared_ptr<TSqlResult> &result)
{
    D->Attach(std::make_shared<TRowStore>(result->Columns(), result));
}

std::shared_ptr<TSqlResult> TDataSet::Result() const
{
    return D->Store ? D->Store->Result() : nullptr;
}

void TDataSet::Refresh()
{
    CheckBrowseMode();
    D->CheckActive();
    QStringList keyFields;
    for (const TField *field : std::as_const(D->Fields))
        if (field->ProviderFlags().testFlag(pfInKey))
            keyFields += field->FieldName();
    const QString names = keyFields.join(u';');
    const QVariant key = FieldValues(names);
    const int number = RecNo();
    OpenCursor();
    const int place = keyFields.isEmpty() ? -1 : D->Find(names, key, {});
    D->Row = place >= 0 ? place : std::min(std::max(number, 1), D->View->Count()) - 1;
    D->TellNews();
}

void TDataSet::First()
{
    D->Scroll([this] {
        D->Row = D->View->Count() ? 0 : -1;
        D->Bof = true;
        D->Eof = D->Row < 0;
    });
}

void TDataSet::Last()
{
    D->Scroll([this] {
        while (FetchMore())
            continue;
        D->Row = D->View->Count() - 1;
        D->Eof = true;
        D->Bof = D->Row < 0;
    });
}

int TDataSet::MoveBy(int distance)
{
    D->CheckActive();
    if (distance == 0 || (distance > 0 ? D->Eof : D->Bof))
        return 0;
    const int start = D->Row;
    D->Scroll([&] {
        while (D->Row + distance >= D->View->Count() && FetchMore())
            continue;
        const int place = D->Row + distance;
        D->Bof = place < 0;
        D->Eof = place >= D->View->Count();
        D->Row = std::clamp(place, 0, D->View->Count() - 1);
    });
    return D->Row - start;
}

bool TDataSet::Bof() const
{
    return D->Bof;
}

bool TDataSet::Eof() const
{
    return D->Eof;
}

bool TDataSet::IsEmpty() const
{
    return CountSoFar() == 0;
}

int TDataSet::RecordCount() const
{
    D->AwaitRows();
    return CountSoFar();
}

int TDataSet::CountSoFar() const
{
    return D->View ? D->View->Count() : 0;
}

bool TDataSet::IsComplete() const
{
    return !D->Store || !D->Store->IsAwaited();
}

int TDataSet::RecNo() const
{
    return D->Row + 1;
}

void TDataSet::SetRecNo(int number)
{
    D->CheckActive();
    const int count = number <= CountSoFar() ? CountSoFar() : RecordCount();
    D->GoTo(std::clamp(number, 1, std::max(count, 1)) - 1);
}

QString TDataSet::Bookmark() const
{
    const TRowId row = D->CurrentRow();
    return row == NoRow ? QString() : D->Store->BookmarkOf(row);
}

QString TDataSet::BookmarkAt(int row) const
{
    const TPrivate::TReading reading = D->ReadingAt(row);
    return reading.Row == NoRow ? QString() : D->Store->BookmarkOf(reading.Row);
}

bool TDataSet::BookmarkValid(const QString &bookmark) const
{
    return D->View && D->View->PlaceOf(D->Store->RowOf(bookmark)) >= 0;
}

void TDataSet::GotoBookmark(const QString &bookmark)
{
    CheckBrowseMode();
    const int place = D->View->PlaceOf(D->Store->RowOf(bookmark));
    if (place < 0)
        throw EDatabaseError(QStringLiteral("Zapamiętanej pozycji nie ma już na liście."));
    D->GoTo(place);
}

bool TDataSet::Locate(const QString &fields, const QVariant &values, TLocateOptions options)
{
    CheckBrowseMode();
    const int place = D->Find(fields, values, options);
    if (place >= 0)
        D->GoTo(place);
    return place >= 0;
}

QVariant TDataSet::Lookup(const QString &keyFields, const QVariant &keyValues, const QString &resultFields) const
{
    const int place = D->Find(keyFields, keyValues, {});
    return place < 0 ? QVariant() : D->ValuesIn({(*D->View)[place]}, resultFields);
}

std::optional<QString> TDataSet::NameOf(const TField &field, const QVariant &value) const
{
    for (const TField *const other : Fields()) {
        const TField::TLookup &lookup = other->Lookup();
        if (!lookup.DataSet || !lookup.DataSet->Active() ||
            lookup.KeyFields.compare(field.FieldName(), Qt::CaseInsensitive))
            continue;
        if (const QVariant name = lookup.DataSet->Lookup(lookup.LookupKeyFields, value, lookup.ResultField);
            name.isValid())
            return name.toString();
    }
    return {};
}

bool TDataSet::CountsAlong(const QString &keyFields, const QVariant &keyValues) const
{
    const int place = D->Find(keyFields, keyValues, {});
    return place >= 0 && (D->Among.empty() || std::ranges::binary_search(D->Among, (*D->View)[place]));
}

int TDataSet::FindTyped(const TField *field, const QString &typed, Qt::CaseSensitivity sensitivity)
{
    CheckBrowseMode();
    while (FetchMore())
        continue;
    return D->View->FindTyped(field, typed, sensitivity);
}

// Changing rows

void TDataSet::Edit()
{
    if (IsEditing())
        return;
    D->CheckCanModify();
    if (IsEmpty())
        return Insert();
    DoBeforeEdit();
    D->Edited = D->EditedFrom = D->Store->Values(D->CurrentRow());
    D->View->Hold(D->CurrentRow(), D->Row);
    D->SetState(dsEdit);
    try {
        DoAfterEdit();
    } catch (...) {
        D->StopEditing();
        throw;
    }
    D->TellNews();
}

void TDataSet::Insert()
{
    D->StartInsert(false);
}

void TDataSet::Append()
{
    D->StartInsert(true);
}

void TDataSet::Post()
{
    if (!IsEditing())
        throw EDatabaseError(QStringLiteral("Żadna pozycja nie jest edytowana."));
    UpdateRecord();
    DoBeforePost();
    CheckRecord();
    const bool inserted = D->State == dsInsert;
    const TRowId row = D->CurrentRow();
    if (!inserted && !D->Store->Exists(row))
        throw EDatabaseError(QStringLiteral("Tę pozycję w tym czasie usunięto."));
    const TRowId next = D->Row + 1 < D->View->Count() ? (*D->View)[D->Row + 1] : NoRow;
    const QVariantList values = D->Edited;
    const qint64 change = D->Steps.empty() ? 0 : D->Steps.back().Number;
    if (auto steps = D->StepsSinceSave(); std::ranges::any_of(steps, &TPrivate::TStep::Hand))
        D->Posted[row] = std::move(steps);
    else
        D->Posted.remove(row);
    D->Browse();
    if (!inserted && values == D->EditedFrom)
        D->View->Release();
    else {
        D->View->Unhold();
        if (inserted) {
            D->View->MadeUnder[row] = {D->Filter.Own.Text, D->Filter.Narrowing.Text};
            D->Store->Insert(row, values, next, D->LogChanges);
        } else
            D->Store->Modify(row, D->EditedFrom, values, D->LogChanges, change);
    }
    D->Store->Announce();
    DoAfterPost();
}

void TDataSet::Cancel()
{
    if (!IsEditing())
        return;
    const bool inserted = D->State == dsInsert;
    DoBeforeCancel();
    D->StopEditing();
    D->TellNews();
    DoAfterCancel();
    if (inserted)
        DoAfterScroll();
}

void TDataSet::Delete()
{
    if (D->State == dsInsert)
        return Cancel();
    D->CheckCanModify();
    if (IsEmpty())
        throw EDatabaseError(QStringLiteral("Nie ma pozycji do usunięcia."));
    DoBeforeDelete();
    DoBeforeScroll();
    D->StopEditing();
    const bool last = D->Row == D->View->Count() - 1;
    D->Store->Delete(D->CurrentRow(), D->LogChanges);
    D->Eof = last; // a walk that deletes as it goes has come to its end
    D->Bof = D->Row < 0;
    D->Store->Announce();
    DoAfterDelete();
    DoAfterScroll();
}

void TDataSet::CheckBrowseMode()
{
    D->CheckActive();
    if (!IsEditing())
        return;
    UpdateRecord();
    if (D->Modified)
        Post();
    else
        Cancel();
}

void TDataSet::UpdateRecord()
{
    D->TellLinks([](TDataLink *link) { link->UpdateData(); });
    TellAll(D->Sources, [](TDataSource *source) { Q_EMIT source->UpdateData(); });
}

void TDataSet::CheckRecord()
{
    for (const TField *field : std::as_const(D->Fields))
        if (field->Required() && field->FieldKind() == fkData && field->IsNull())
            throw EDatabaseError(QStringLiteral("Pole \"%1\" musi być wypełnione.").arg(LabelInText(*field)),
                                 field->FieldName());
}

bool TDataSet::IsEditing() const
{
    return D->State == dsEdit || D->State == dsInsert;
}

bool TDataSet::Modified() const
{
    return D->Modified;
}

bool TDataSet::Differs() const
{
    return D->Modified && (D->State == dsInsert || D->Edited != D->EditedFrom);
}

TUpdateStatus TDataSet::UpdateStatus() const
{
    const TPrivate::TReading reading = D->Current();
    return reading.Row == NoRow ? usUnmodified : D->Store->Status(reading.Row);
}

// Fields

const QList<TField *> &TDataSet::Fields() const
{
    return D->Fields;
}

TField *TDataSet::FindField(const QString &name) const
{
    return D->FieldNames().Find(name, nullptr);
}

TField *TDataSet::FieldByName(const QString &name) const
{
    if (TField *const field = FindField(name))
        return field;
    if (D->Fields.isEmpty())
        throw EDatabaseError(QStringLiteral("Nie ma pola \"%1\": dane nie są otwarte.").arg(name));
    throw EUnknownField(QStringLiteral("Nie ma pola \"%1\".").arg(name));
}

QList<TField *> TDataSet::FieldList(const QString &names) const
{
    QList<TField *> fields;
    if (TField *const single = FindField(names))
        return {single};
    for (const QString &name : names.split(u';', Qt::SkipEmptyParts))
        fields += FieldByName(name.trimmed());
    return fields;
}

void TDataSet::ClearFields()
{
    qDeleteAll(QList(D->Fields));
}

QVariant TDataSet::FieldValues(const QString &names) const
{
    return D->ValuesIn(D->Current(), names);
}

void TDataSet::SetFieldValues(const QString &names, const QVariant &values)
{
    const QList<TField *> fields = FieldList(names);
    const QVariantList list = TPrivate::AsList(values, fields);
    for (qsizetype i = 0; i < fields.size(); ++i)
        fields[i]->SetValue(list[i]);
}

TField *TDataSet::NewField(TFieldType type) const
{
    switch (type) {
    case ftSmallint:
    case ftInteger:
        return new TIntegerField;
    case ftFloat:
        return new TFloatField;
    case ftFMTBcd:
        return new TFMTBCDField;
    case ftDate:
        return new TDateField;
    case ftTime:
        return new TTimeField;
    case ftDateTime:
        return new TDateTimeField;
    case ftTimeStamp:
        return new TSQLTimeStampField;
    case ftString:
        return new TStringField;
    default:
        return new TField(type);
    }
}

void TDataSet::InitRecord()
{
    for (TField *field : std::as_const(D->Fields))
        if (!field->DefaultExpression().isEmpty())
            field->SetValue(TExpression(field->DefaultExpression()).Evaluate({}));
}

void TDataSet::ValidateField(TField *field)
{
    if (field->OnValidate)
        field->OnValidate(field);
}

// Filter

QString TDataSet::Filter() const
{
    return D->Filter.Own.Text;
}

void TDataSet::SetFilter(const QString &expression)
{
    D->SetCondition(&TPrivate::TFilter::Own, expression);
}

void TDataSet::Narrow(const QString &expression)
{
    D->SetCondition(&TPrivate::TFilter::Narrowing, expression);
}

bool TDataSet::HidesRows() const
{
    return D->Filter.HidesRows();
}

bool TDataSet::Filtered() const
{
    return D->Filter.On;
}

void TDataSet::SetFiltered(bool filtered)
{
    if (filtered == D->Filter.On)
        return;
    TPrivate::TFilter filter = D->Filter;
    filter.On = filtered;
    D->SetFilter(filter);
}

void TDataSet::SetOnFilterRecord(std::function<bool(TDataSet *)> accept)
{
    TPrivate::TFilter filter = D->Filter;
    filter.OnFilterRecord = std::move(accept);
    D->SetFilter(filter);
}

// Controls and links

void TDataSet::DisableControls()
{
    ++D->Disabled;
}

void TDataSet::EnableControls()
{
    if (D->Disabled > 0 && --D->Disabled == 0)
        D->TellNews();
}

QList<TDataSet *> TDataSet::DetailDataSets() const
{
    QList<TDataSet *> details;
    for (const TDataSource *source : std::as_const(D->Sources))
        for (const TDataLink *link : source->FLinks)
            if (TDataSet *const detail = link->DetailDataSet())
                details += detail;
    return details;
}

void TDataSet::Notify(int note)
{
    D->TellLinks([note](TDataLink *link) { link->Notified(note); });
}

// Any row

QVariant TDataSet::ValueAt(int row, const TField *field) const
{
    return D->ValueIn(D->ReadingAt(row), field);
}

QString TDataSet::DisplayTextAt(int row, const TField *field) const
{
    const TPrivate::TReadingScope scope(*D, D->ReadingAt(row), D->State);
    return field->DisplayText();
}

TUpdateStatus TDataSet::UpdateStatusAt(int row) const
{
    const TPrivate::TReading reading = D->ReadingAt(row);
    return reading.Row == NoRow ? usUnmodified : D->Store->Status(reading.Row);
}

void TDataSet::ReadRow(int row, const std::function<void()> &read) const
{
    const TPrivate::TReading reading = D->ReadingAt(row);
    const TPrivate::TReadingScope scope(*D, reading, D->State);
    read();
}

quint64 TDataSet::RowIdAt(int row) const
{
    return D->View && row >= 0 && row < D->View->Count() ? D->Store->IdOf((*D->View)[row]) : 0;
}

int TDataSet::RowOfId(quint64 id) const
{
    return D->View ? D->View->PlaceOf(D->Store->RowOf(id)) : -1;
}
