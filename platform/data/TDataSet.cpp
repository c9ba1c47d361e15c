#include "TDataSet.h"

#include "EError.h"
#include "Formats.h"
#include "SortKeys.h"
#include "TDataSetPrivate.h"

namespace {

bool IsWhole(TFieldType type)
{
    return type == ftSmallint || type == ftInteger || type == ftLargeint;
}

bool IsNumber(TFieldType type)
{
    return IsWhole(type) || type == ftFloat || type == ftCurrency || type == ftFMTBcd;
}

bool IsDay(TFieldType type)
{
    return type == ftDate || type == ftDateTime || type == ftTimeStamp;
}

/// Whether a column's values, as the server writes them, can be read as another type.
bool ReadsAs(TFieldType column, TFieldType wanted)
{
    if (IsWhole(wanted) || wanted == ftBoolean)
        return IsWhole(column) || column == wanted;
    if (IsNumber(wanted))
        return IsNumber(column);
    return IsDay(wanted) ? IsDay(column) : wanted == column || wanted == ftString || wanted == ftMemo;
}

} // namespace

TDataSet::TPrivate::TReadingScope::TReadingScope(TPrivate &d, const TReading &reading, TDataSetState state)
    : FPrivate(d), FReading(reading), FOuter(d.Reading), FOuterState(d.State)
{
    d.Reading = &FReading;
    d.State = state;
}

TDataSet::TPrivate::TReadingScope::~TReadingScope()
{
    FPrivate.Reading = FOuter;
    FPrivate.State = FOuterState;
}

// Rows and fields

void TDataSet::TPrivate::Attach(const std::shared_ptr<TRowStore> &rows)
{
    if (Fields.isEmpty())
        MakeFields(rows->Columns());
    CalculatedCount = 0;
    for (TField *field : std::as_const(Fields))
        Bind(field, *rows);
    auto view = std::make_unique<TRowView>(*this, rows);
    if (View)
        view->SetSortFields(View->SortFields());
    std::swap(View, view);
    const std::shared_ptr<TRowStore> former = std::exchange(Store, rows);
    ForgetCalculated();
    Aggregates.Clear();
    try {
        ResolveFilter();
        View->Rebuild();
    } catch (...) {
        std::swap(View, view);
        Store = former;
        throw;
    }
    Row = View->Count() ? 0 : -1;
    Bof = true;
    Eof = Row < 0;
    News.Rows = 2;
}

void TDataSet::TPrivate::Detach()
{
    StopEditing();
    View.reset();
    Store.reset();
    Row = -1;
    Bof = Eof = true;
    ForgetCalculated();
    if (std::exchange(OwnFields, false))
        Owner.ClearFields();
}

void TDataSet::TPrivate::MakeFields(const QList<TRowStore::TColumn> &columns)
{
    OwnFields = true;
    for (const TRowStore::TColumn &column : columns) {
        TField *const field = Owner.NewField(column.Type);
        field->SetFieldName(column.Name);
        field->SetSize(column.Size);
        field->SetOrigin(column.OriginTable, column.OriginColumn);
        field->SetAutoIncrement(column.AutoIncrement);
        if (column.PrimaryKey)
            field->SetProviderFlags(field->ProviderFlags() | pfInKey);
        field->SetDataSet(&Owner);
    }
}

void TDataSet::TPrivate::Bind(TField *field, TRowStore &rows)
{
    if (field->FieldKind() != fkData) {
        field->FColumn = CalculatedCount++;
        return;
    }
    const int column = rows.ColumnOf(field->FieldName());
    if (column < 0)
        throw EDatabaseError(QStringLiteral("Dane nie zawierają kolumny \"%1\".").arg(field->FieldName()));
    field->FColumn = column;
    const TFieldType type = rows.Columns()[column].Type;
    if (!rows.IsWatched() && ReadsAs(type, field->DataType()))
        rows.SetColumnType(column, field->DataType());
    else
        field->SetDataType(type);
}

void TDataSet::TPrivate::Add(TField *field)
{
    if (field->FieldKind() == fkAggregate) {
        AggregateFields += static_cast<TAggregateField *>(field);
        return;
    }
    if (Store)
        Bind(field, *Store);
    ForgetCalculated();
    Fields += field;
    News.Layout = true;
    TellNews();
}

void TDataSet::TPrivate::Remove(TField *field)
{
    AggregateFields.removeIf([field](const TField *aggregate) { return aggregate == field; });
    Aggregates.Clear();
    if (!Fields.removeOne(field) || !View)
        return;
    View->Forget(field);
    if (Filter.Fields.contains(field))
        Filter.On = false;
    News.Layout = true;
    TellNews();
}

// Values

TDataSet::TPrivate::TReading TDataSet::TPrivate::ReadingAt(int place)
{
    if (place < 0 || !View || place >= View->Count())
        return {};
    return {(*View)[place], place == Row && Owner.IsEditing() ? &Edited : nullptr};
}

QVariant TDataSet::TPrivate::ValueIn(const TReading &reading, const TField *field)
{
    if (reading.Row == NoRow || field->FColumn < 0)
        return {};
    switch (field->FieldKind()) {
    case fkData:
        return reading.Values ? reading.Values->at(field->FColumn) : Store->Value(reading.Row, field->FColumn);
    case fkLookup:
        return LookupValue(reading, field);
    default:
        return CalculatedOf(reading).value(field->FColumn);
    }
}

QVariant TDataSet::TPrivate::ValuesIn(const TReading &reading, const QString &names)
{
    const QList<TField *> fields = Owner.FieldList(names);
    if (fields.size() == 1)
        return ValueIn(reading, fields.front());
    QVariantList values;
    for (const TField *field : fields)
        values += ValueIn(reading, field);
    return values;
}

QVariant TDataSet::TPrivate::OldValueOf(const TField *field)
{
    const TReading reading = Current();
    if (reading.Row == NoRow || field->FieldKind() != fkData)
        return ValueIn(reading, field);
    return Store->OldValue(reading.Row, field->FColumn);
}

QVariant TDataSet::TPrivate::LookupValue(const TReading &reading, const TField *field)
{
    const TField::TLookup &lookup = field->Lookup();
    if (!lookup.DataSet || !lookup.DataSet->Active())
        return {};
    QVariantList keys;
    for (const TField *key : Owner.FieldList(lookup.KeyFields))
        keys += ValueIn(reading, key);
    return lookup.DataSet->Lookup(lookup.LookupKeyFields, keys, lookup.ResultField);
}

QVariantList TDataSet::TPrivate::CalculatedOf(const TReading &reading)
{
    if (reading.Calculated)
        return *reading.Calculated;
    if (reading.Values ? !EditedCalculated.isEmpty() : Calculated.contains(reading.Row))
        return reading.Values ? EditedCalculated : Calculated[reading.Row];
    QVariantList values(CalculatedCount);
    {
        const TReadingScope scope(*this, {reading.Row, reading.Values, &values}, dsCalcFields);
        Owner.DoOnCalcFields();
    }
    if (reading.Values)
        return EditedCalculated = values;
    constexpr qsizetype most = 5000; // a screen shows a hundred
    if (Calculated.size() >= most)
        Calculated.clear();
    return Calculated[reading.Row] = values;
}

void TDataSet::TPrivate::ForgetCalculated()
{
    Calculated.clear();
    EditedCalculated.clear();
}

void TDataSet::TPrivate::SetValue(TField *field, const QVariant &value)
{
    const bool isData = field->FieldKind() == fkData;
    if (Reading) {
        // CalcFields gives calculated fields their values, a save the keys that the server has made.
        QVariantList *const values = isData ? Reading->Values : Reading->Calculated;
        if (!values || (isData && Reading->Calculated))
            throw EDatabaseError(QStringLiteral("Pola \"%1\" nie można teraz zmienić.").arg(field->DisplayLabel()));
        (*values)[field->FColumn] = value;
        return;
    }
    if (!Owner.IsEditing())
        throw EDatabaseError(QStringLiteral("Pozycja nie jest edytowana, więc pole \"%1\" pozostaje bez zmian.")
                                 .arg(field->DisplayLabel()));
    if (!isData || field->ReadOnly())
        throw EDatabaseError(QStringLiteral("Pola \"%1\" nie można zmieniać.").arg(field->DisplayLabel()));
    const QVariantList former = Edited;
    const bool formerModified = std::exchange(Modified, true);
    const QVariantList formerCalculated = EditedCalculated;
    Edited[field->FColumn] = value;
    if (AutoCalcFields)
        EditedCalculated.clear();
    try {
        if (field->OnValidate)
            field->OnValidate(field);
        if (field->OnChange)
            field->OnChange(field);
    } catch (...) {
        if (Owner.IsEditing()) {
            Edited = former;
            Modified = formerModified;
            EditedCalculated = formerCalculated;
        }
        throw;
    }
    if (Disabled) {
        RowNews(Row, Row);
        return;
    }
    TellLinks([&](TDataLink *link) { link->RecordChanged(field); });
    TellAll(Sources, [&](TDataSource *source) { Q_EMIT source->DataChange(field); });
}

std::vector<quint64> TDataSet::TPrivate::SortKeysOf(const TField *field)
{
    if (field->FieldKind() == fkData)
        return Store->SortKeys(field->FColumn);
    return SortKeys(int(Store->End()),
                    [&](int row) { return Store->Exists(TRowId(row)) ? ValueOf(TRowId(row), field) : QVariant(); });
}

int TDataSet::TPrivate::Find(const QString &fields, const QVariant &values, TLocateOptions options)
{
    CheckActive();
    while (Owner.FetchMore())
        continue;
    const QList<TField *> keys = Owner.FieldList(fields);
    QVariantList wanted =
        keys.size() > 1 || values.typeId() == QMetaType::QVariantList ? values.toList() : QVariantList{values};
    if (wanted.size() != keys.size())
        throw EDatabaseError(QStringLiteral("Do pól \"%1\" podano %2 wartości.").arg(fields).arg(wanted.size()));
    for (qsizetype i = 0; i < keys.size(); ++i)
        if (!(options.testFlag(loPartialKey) && keys[i]->IsText()) && !ConvertValue(wanted[i], keys[i]->DataType()))
            return -1; // no row can hold it
    return View->Find(keys, wanted, options);
}

// The cursor

void TDataSet::TPrivate::CheckActive() const
{
    if (!Owner.Active())
        throw EDatabaseError(QStringLiteral("Dane nie są otwarte."));
}

void TDataSet::TPrivate::CheckCanModify() const
{
    CheckActive();
    if (!Owner.CanModify())
        throw EDatabaseError(QStringLiteral("Tych danych nie można zmieniać."));
}

void TDataSet::TPrivate::Scroll(const std::function<void()> &move)
{
    Owner.CheckBrowseMode();
    Owner.DoBeforeScroll();
    move();
    TellNews();
    Owner.DoAfterScroll();
}

void TDataSet::TPrivate::GoTo(int place)
{
    Scroll([&] {
        Row = place;
        Bof = Eof = Row < 0;
    });
}

void TDataSet::TPrivate::StartInsert(bool append)
{
    Owner.CheckBrowseMode();
    CheckCanModify();
    Owner.DoBeforeInsert();
    Owner.DoBeforeScroll();
    InsertedFrom = CurrentRow();
    Edited = QVariantList(Store->Columns().size());
    const TRowId row = Store->NewRow();
    Row = append ? View->Count() : std::max(Row, 0);
    View->Hold(row, Row);
    RowNews(-1, Row);
    SetState(dsInsert);
    Bof = Eof = false;
    try {
        for (TField *field : std::as_const(Fields))
            if (!field->DefaultExpression().isEmpty())
                field->SetValue(TExpression(field->DefaultExpression()).Evaluate({}));
        Owner.DoOnNewRecord();
        Modified = false;
        Owner.DoAfterInsert();
    } catch (...) {
        StopEditing();
        throw;
    }
    TellNews();
    Owner.DoAfterScroll();
}

void TDataSet::TPrivate::Browse()
{
    Edited.clear();
    EditedCalculated.clear();
    Modified = false;
    SetState(dsBrowse);
}

void TDataSet::TPrivate::StopEditing()
{
    if (!Owner.IsEditing())
        return;
    const bool inserted = State == dsInsert;
    Browse();
    View->Unhold();
    if (!inserted)
        return;
    View->Remove(Row);
    RowNews(Row, -1);
    const int place = View->PlaceOf(InsertedFrom);
    Row = place >= 0 ? place : std::min(Row, View->Count() - 1);
    Bof = Eof = Row < 0;
}

// What the view of the rows asks and tells

bool TDataSet::TPrivate::Accepts(TRowId row)
{
    if (!Filter.On)
        return true;
    if (Filter.Expression && !Filter.Expression->Test([&](int name) { return ValueOf(row, Filter.Fields[name]); }))
        return false;
    if (!Filter.OnFilterRecord)
        return true;
    const TReadingScope scope(*this, {row}, dsFilter);
    return Filter.OnFilterRecord(&Owner);
}

void TDataSet::TPrivate::RowLeaves(TRowId row)
{
    Aggregates.RowLeaves(row);
}

void TDataSet::TPrivate::RowNews(int from, int to)
{
    ++News.Rows;
    News.From = from;
    News.To = to;
}

void TDataSet::TPrivate::RowMoved(TRowId row, int from, int to)
{
    Calculated.remove(row);
    if (from < 0 && to < 0)
        return;
    if (to >= 0)
        Aggregates.RowComes(row);
    RowNews(from, to);
    if (from == Row) {
        Row = to >= 0 ? to : std::min(from, View->Count() - 1);
        return;
    }
    if (from >= 0 && from < Row)
        --Row;
    if (to >= 0 && to <= Row)
        ++Row;
}

void TDataSet::TPrivate::Rebuild()
{
    const TRowId row = CurrentRow();
    ForgetCalculated();
    View->Rebuild();
    Aggregates.Reset();
    News.Rows = 2;
    const int place = View->PlaceOf(row);
    Row = place >= 0 ? place : View->Count() ? 0 : -1;
    if (Row < 0)
        Bof = Eof = true;
    else if (row == NoRow)
        Eof = false;
}

// Links

void TDataSet::TPrivate::SetState(TDataSetState state)
{
    if (state == State)
        return;
    const bool wasActive = Owner.Active();
    State = state;
    News.Editing = true;
    News.Opening |= wasActive != Owner.Active();
}

void TDataSet::TPrivate::TellNews()
{
    if (Disabled)
        return;
    const TNews news = std::exchange(News, TNews());
    const TRowId row = CurrentRow();
    const int distance = Row - std::exchange(ToldPlace, Row);
    const bool scrolled = std::exchange(ToldRow, row) != row || distance != 0;
    const auto tellLink = [&](TDataLink *link) {
        if (news.Opening)
            return link->ActiveChanged();
        if (news.Layout)
            link->LayoutChanged();
        if (news.Rows > 1)
            link->DataSetChanged();
        else if (news.Rows && news.From < 0)
            link->RowInserted(news.To);
        else if (news.Rows && news.To < 0)
            link->RowRemoved(news.From);
        else if (news.Rows)
            link->RowChanged(news.From, news.To);
        if (scrolled)
            link->DataSetScrolled(distance);
        if (news.Editing)
            link->EditingChanged();
    };
    TellLinks(tellLink);
    TellAll(Sources, [&](TDataSource *source) {
        if (news.Editing)
            Q_EMIT source->StateChange();
        if (news.Opening || news.Rows || scrolled)
            Q_EMIT source->DataChange(nullptr);
    });
}

// The dataset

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

void TDataSet::TPrivate::Open()
{
    Owner.DoBeforeOpen();
    try {
        State = dsOpening;
        Owner.OpenCursor();
        State = dsInactive;
        if (!Store)
            return;
        SetState(dsBrowse);
        Owner.DoAfterOpen();
    } catch (...) {
        Owner.CloseCursor();
        Detach();
        State = dsInactive;
        News = {};
        throw;
    }
    TellNews();
    Owner.DoAfterScroll();
}

void TDataSet::TPrivate::Close()
{
    Owner.DoBeforeClose();
    StopEditing();
    SetState(dsInactive);
    Owner.CloseCursor();
    Detach();
    TellNews();
    Owner.DoAfterClose();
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
    D->Row = place >= 0 ? place : std::min(number, D->View->Count()) - 1;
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
    return RecordCount() == 0;
}

int TDataSet::RecordCount() const
{
    return D->View ? D->View->Count() : 0;
}

int TDataSet::RecNo() const
{
    return D->Row + 1;
}

void TDataSet::SetRecNo(int number)
{
    D->CheckActive();
    D->GoTo(std::clamp(number, 1, std::max(RecordCount(), 1)) - 1);
}

QString TDataSet::Bookmark() const
{
    const TRowId row = D->CurrentRow();
    return row == NoRow ? QString() : D->Store->BookmarkOf(row);
}

bool TDataSet::BookmarkValid(const QString &bookmark) const
{
    return D->View && D->View->PlaceOf(D->Store->RowOf(bookmark)) >= 0;
}

void TDataSet::GotoBookmark(const QString &bookmark)
{
    D->CheckActive();
    const int place = D->View->PlaceOf(D->Store->RowOf(bookmark));
    if (place < 0)
        throw EDatabaseError(QStringLiteral("Zapamiętanej pozycji nie ma już na liście."));
    D->GoTo(place);
}

int TDataSet::CompareBookmarks(const QString &a, const QString &b) const
{
    D->CheckActive();
    return D->View->PlaceOf(D->Store->RowOf(a)) - D->View->PlaceOf(D->Store->RowOf(b));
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
    const TRowId next = D->Row + 1 < D->View->Count() ? (*D->View)[D->Row + 1] : NoRow;
    const QVariantList values = D->Edited;
    D->View->Unhold();
    D->Browse();
    if (inserted)
        D->Store->Insert(row, values, next, D->LogChanges);
    else if (values != D->EditedFrom)
        D->Store->Modify(row, values, D->LogChanges);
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
            throw EDatabaseError(QStringLiteral("Pole \"%1\" musi być wypełnione.").arg(field->DisplayLabel()));
}

bool TDataSet::IsEditing() const
{
    return D->State == dsEdit || D->State == dsInsert;
}

bool TDataSet::Modified() const
{
    return D->Modified;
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
    const auto found = std::find_if(D->Fields.begin(), D->Fields.end(), [&](const TField *field) {
        return field->FieldName().compare(name, Qt::CaseInsensitive) == 0;
    });
    if (found != D->Fields.end())
        return *found;
    for (TAggregateField *field : std::as_const(D->AggregateFields))
        if (field->FieldName().compare(name, Qt::CaseInsensitive) == 0)
            return field;
    return nullptr;
}

TField *TDataSet::FieldByName(const QString &name) const
{
    TField *const field = FindField(name);
    if (!field)
        throw EDatabaseError(QStringLiteral("Nie ma pola \"%1\".").arg(name));
    return field;
}

QList<TField *> TDataSet::FieldList(const QString &names) const
{
    QList<TField *> fields;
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
    if (fields.size() == 1)
        return fields.front()->SetValue(values);
    const QVariantList list = values.toList();
    for (qsizetype i = 0; i < fields.size(); ++i)
        fields[i]->SetValue(list.value(i));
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

// Filter

void TDataSet::TPrivate::ResolveFilter()
{
    Filter.Fields.clear();
    if (Filter.Expression && View)
        for (const QString &name : Filter.Expression->Names())
            Filter.Fields += Owner.FieldByName(name);
}

void TDataSet::TPrivate::SetFilter(TFilter filter)
{
    if (Owner.Active())
        Owner.CheckBrowseMode();
    const TRowId row = CurrentRow();
    const bool matters = View && (Filter.On || filter.On);
    std::swap(Filter, filter);
    try {
        ResolveFilter();
        if (matters)
            Rebuild();
    } catch (...) {
        std::swap(Filter, filter);
        throw;
    }
    TellNews();
    if (CurrentRow() != row)
        Owner.DoAfterScroll();
}

QString TDataSet::Filter() const
{
    return D->Filter.Text;
}

void TDataSet::SetFilter(const QString &expression)
{
    if (expression == D->Filter.Text)
        return;
    TPrivate::TFilter filter = D->Filter;
    filter.Text = expression;
    filter.Expression = expression.trimmed().isEmpty() ? nullptr : std::make_shared<TExpression>(expression);
    D->SetFilter(filter);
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

bool TDataSet::ControlsDisabled() const
{
    return D->Disabled > 0;
}

bool TDataSet::AutoCalcFields() const
{
    return D->AutoCalcFields;
}

void TDataSet::SetAutoCalcFields(bool automatic)
{
    D->AutoCalcFields = automatic;
}

void TDataSet::Recalculate()
{
    D->ForgetCalculated();
    D->News.Rows = 2;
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
