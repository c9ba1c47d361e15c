#include "TDataSetPrivate.h"

#include <QVariantList>

#include "EError.h"
#include "FieldLabels.h"
#include "SortKeys.h"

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

QVariantList TDataSet::TPrivate::AsList(const QVariant &values, const QList<TField *> &fields)
{
    const bool isList = fields.size() != 1 || values.typeId() == QMetaType::QVariantList;
    const QVariantList list = isList ? values.toList() : QVariantList{values};
    if (list.size() != fields.size())
        throw EDatabaseError(QStringLiteral("Liczba wartości (%1) nie zgadza się z liczbą pól (%2).")
                                 .arg(list.size())
                                 .arg(fields.size()));
    return list;
}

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

// Opening and closing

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

// Rows and fields

void TDataSet::TPrivate::FetchAll()
{
    while (Owner.FetchMore())
        continue;
}

void TDataSet::TPrivate::AwaitRows()
{
    if (Store && Store->IsAwaited()) {
        Store->ShowMore(INT_MAX);
        Store->Announce();
    }
}

void TDataSet::TPrivate::Attach(const std::shared_ptr<TRowStore> &rows)
{
    if (Fields.isEmpty())
        MakeFields(rows->Columns());
    const std::shared_ptr<TRowStore> former = std::exchange(Store, rows);
    std::unique_ptr<TRowView> formerView = std::move(View);
    try {
        Bind();
        View = std::make_unique<TRowView>(*this, rows);
        if (formerView)
            View->SetSortFields(formerView->SortFields());
        ResolveFilter();
        View->Rebuild();
    } catch (...) {
        Store = former;
        View = std::move(formerView);
        if (Store)
            Bind();
        throw;
    }
    Aggregates.Clear();
    Posted.clear();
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
    Owner.CreateExtraFields();
}

void TDataSet::TPrivate::Bind()
{
    CalculatedCount = 0;
    ForgetCalculated();
    for (TField *field : std::as_const(Fields))
        Bind(field);
}

void TDataSet::TPrivate::Bind(TField *field)
{
    if (field->FieldKind() != fkData) {
        field->FColumn = CalculatedCount++;
        return;
    }
    const int column = Store->ColumnOf(field->FieldName());
    if (column < 0)
        throw EDatabaseError(QStringLiteral("Dane nie zawierają kolumny \"%1\".").arg(field->FieldName()));
    field->FColumn = column;
    const TFieldType type = Store->Columns()[column].Type;
    if (!Store->IsWatched() && ReadsAs(type, field->DataType()))
        Store->SetColumnType(column, field->DataType());
    else
        field->SetDataType(type);
}

void TDataSet::TPrivate::Add(TField *field)
{
    if (field->FieldKind() == fkAggregate) {
        AggregateFields += static_cast<TAggregateField *>(field);
        Names.reset();
        return;
    }
    if (Store)
        Bind(field);
    ForgetCalculated();
    Fields += field;
    Names.reset();
    News.Layout = true;
    TellNews();
}

const TNameIndex<TField *> &TDataSet::TPrivate::FieldNames()
{
    if (!Names) {
        Names.emplace();
        for (TField *const field : std::as_const(Fields))
            Names->Add(field->FieldName(), field);
        for (TField *const field : std::as_const(AggregateFields))
            Names->Add(field->FieldName(), field);
    }
    return *Names;
}

void TDataSet::TPrivate::Remove(TField *field)
{
    Names.reset();
    AggregateFields.removeIf([field](const TField *aggregate) { return aggregate == field; });
    Aggregates.Clear();
    if (!Fields.removeOne(field) || !View)
        return;
    View->Forget(field);
    if (Filter.Own.Fields.contains(field))
        Filter.On = false;
    if (Filter.Narrowing.Fields.contains(field))
        Filter.Narrowing = TCondition();
    News.Layout = true;
    TellNews();
}

// Values

TDataSet::TPrivate::TReading TDataSet::TPrivate::ReadingAt(int place)
{
    return {RowAt(place), place >= 0 && place == Row && Owner.IsEditing() ? &Edited : nullptr};
}

TRowId TDataSet::TPrivate::RowAt(int place) const
{
    if (!View || place >= View->Count() || place == -1)
        return NoRow;
    if (place >= 0)
        return (*View)[place];
    const auto row = TRowId(-2 - place);
    return row < Store->End() && Store->Exists(row) ? row : NoRow;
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
    if (!AddsUp)
        CalculateAmong({});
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

void TDataSet::TPrivate::CalculateAmong(const std::vector<TRowId> &rows)
{
    if (rows == Among)
        return;
    Among = rows;
    Calculated.clear();
}

void TDataSet::TPrivate::ForgetCalculated()
{
    Calculated.clear();
    EditedCalculated.clear();
}

static bool IsNothing(const QVariant &value)
{
    return value.isNull() || value == QString();
}

/// What was done to the row being edited since it was read or saved.
std::vector<TDataSet::TPrivate::TStep> TDataSet::TPrivate::StepsSinceSave() const
{
    const TRowId row = CurrentRow();
    const bool isPosted = Posted.contains(row) && Store->Status(row) != usUnmodified;
    std::vector<TStep> steps = isPosted ? Posted[row] : std::vector<TStep>();
    for (const TStep &step : Steps)
        if (steps.empty() || steps.back().Press != step.Press) // else it has followed
            steps.push_back(step);
    return steps;
}

/// From the last change of the field on that this value takes back; none after changes that nobody has typed. Only a
/// choice may be further back: other values have been counted from a quantity since.
std::vector<TDataSet::TPrivate::TStep> TDataSet::TPrivate::StepsSinceMistyped(const TField *field,
                                                                              const QVariant &value) const
{
    const int column = field->FColumn;
    if (ByHand == hdNone || Reading || Changing || !Owner.IsEditing() || field->FieldKind() != fkData ||
        Edited[column] == value)
        return {};
    std::vector<TStep> steps = StepsSinceSave();
    if (!steps.empty() && steps.back().Press == HandPresses)
        steps.pop_back();
    for (auto step = steps.end(); step != steps.begin();) {
        --step;
        if (step->Hand == hdNone)
            break;
        if (step->Field == field->FieldName() && step->Before[column] == value)
            return {step, steps.end()};
        if (ByHand != hdChosen)
            break;
    }
    return {};
}

/// Goods, an operation or a brigade brings values of its own. Who has mistyped it, and types it right again, finds the
/// row as it was, with all that he has typed since.
void TDataSet::TPrivate::SetValue(TField *field, const QVariant &value)
{
    std::vector<TStep> steps = StepsSinceMistyped(field, value);
    const TRowId row = steps.empty() ? NoRow : CurrentRow();
    if (!steps.empty())
        steps.push_back({Edited, Modified, field->FieldName()});
    const QScopedValueRollback changing(Changing, true);
    ChangeValue(field, value);
    if (!steps.empty() && Owner.IsEditing() && CurrentRow() == row)
        TakeBack(field, steps);
}

void TDataSet::TPrivate::TakeBack(const TField *choice, const std::vector<TStep> &steps)
{
    const QVariantList &before = steps.front().Before, taken = Edited;
    const auto after = [&](const TStep &step) { return &step == &steps.back() ? taken : (&step + 1)->Before; };
    QVariantList row = steps.back().Before;
    QSet<int> brought; // by the choice
    for (const TStep &step : steps)
        for (int column = 0; column < row.size(); ++column)
            if (step.Field == choice->FieldName() && step.Before[column] != after(step)[column]) {
                brought += column;
                row[column] = before[column];
            }
    Edited = row;
    for (const TStep &step : steps)
        if (TField *const field = Owner.FieldByName(step.Field);
            field != choice && (step.Hand == hdTyped || !brought.contains(field->FColumn)))
            ChangeValue(field, after(step)[field->FColumn]);
    for (int column = 0; column < row.size(); ++column)
        if (!brought.contains(column))
            Edited[column] = row[column];
    EditedCalculated.clear();
    RowNews(Row, Row);
    TellNews();
}

void TDataSet::TPrivate::ChangeValue(TField *field, const QVariant &value)
{
    const bool isData = field->FieldKind() == fkData;
    if (Reading) {
        // CalcFields gives calculated fields their values, a save the keys that the server has made.
        QVariantList *const values = isData ? Reading->Values : Reading->Calculated;
        if (!values || (isData && Reading->Calculated))
            throw EDatabaseError(QStringLiteral("Pola \"%1\" nie można teraz zmienić.").arg(LabelInText(*field)));
        (*values)[field->FColumn] = value;
        return;
    }
    if (!Owner.IsEditing())
        throw EDatabaseError(QStringLiteral("Pozycja nie jest edytowana, więc pole \"%1\" pozostaje bez zmian.")
                                 .arg(LabelInText(*field)));
    if (!isData)
        throw EDatabaseError(QStringLiteral("Pola \"%1\" nie można zmieniać.").arg(LabelInText(*field)));
    const QVariantList former = Edited;
    const bool formerModified = Modified;
    Modified |= !IsNothing(value) || !IsNothing(former[field->FColumn]); // who leaves a field empty has typed nothing
    const QVariantList formerCalculated = EditedCalculated;
    const size_t steps = Steps.size();
    const bool isMade = State == dsInsert && Begun == HandPresses;
    if (!isMade && (Steps.empty() || Steps.back().Press != HandPresses))
        Steps.push_back({former, formerModified, field->FieldName()});
    Edited[field->FColumn] = value;
    EditedCalculated.clear();
    try {
        Owner.ValidateField(field);
        // Whatever changes in other rows now, nobody has typed there.
        const QScopedValueRollback follows(ByHand, hdNone);
        if (field->OnChange)
            field->OnChange(field);
    } catch (...) {
        if (Owner.IsEditing()) {
            Edited = former;
            Modified = formerModified;
            Steps.resize(std::min(steps, Steps.size()));
            EditedCalculated = formerCalculated;
        }
        throw;
    }
    if (Disabled) {
        RowNews(Row, Row);
        return;
    }
    TellLinks([&](TDataLink *link) { KnowsOpening(link) ? link->RecordChanged(field) : TellOpening(link); });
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
    if (!Store->IsAwaited())
        FetchAll();
    const QList<TField *> keys = Owner.FieldList(fields);
    QVariantList wanted = AsList(values, keys);
    for (qsizetype i = 0; i < keys.size(); ++i)
        if (!(options.testFlag(loPartialKey) && keys[i]->IsText()) && !ConvertValue(wanted[i], keys[i]->DataType()))
            return -1; // no row can hold it
    const int place = View->Find(keys, wanted, options);
    if (place >= 0 || !Store->IsAwaited())
        return place;
    AwaitRows();
    return View->Find(keys, wanted, options);
}

// The cursor

void TDataSet::TPrivate::CheckActive() const
{
    if (!Owner.Active())
        throw EDatabaseError(QStringLiteral("Dane nie są otwarte."));
}

void TDataSet::TPrivate::CheckCanModify()
{
    CheckActive();
    if (!Owner.CanModify())
        throw EDatabaseError(QStringLiteral("Tych danych nie można zmieniać."));
    AwaitRows();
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
        Row = std::min(place, View->Count() - 1);
        Bof = Eof = Row < 0;
    });
}

void TDataSet::TPrivate::GoToRow(TRowId row)
{
    if (row != CurrentRow())
        GoTo(View->PlaceOf(row));
}

void TDataSet::TPrivate::GoToNearest(const QList<TRowId> &rows, int place)
{
    const auto isShown = [this](TRowId row) { return View->PlaceOf(row) >= 0; };
    const auto start = rows.cbegin() + std::max(place, 0);
    if (const auto next = std::find_if(start, rows.cend(), isShown); next != rows.cend())
        return GoToRow(*next);
    const auto before = std::find_if(std::make_reverse_iterator(start), rows.crend(), isShown);
    if (before != rows.crend())
        GoToRow(*before);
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
        Owner.InitRecord();
        Owner.DoOnNewRecord();
        Modified = false;
        Owner.DoAfterInsert();
        // A new row begins with its key and whatever else the program gives it, also in a moment.
        Steps.clear();
        Begun = HandPresses;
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
    Steps.clear();
    SetState(dsBrowse);
}

bool TDataSet::TPrivate::UndoStep()
{
    while (!Steps.empty()) {
        const TStep last = Steps.back();
        Steps.pop_back();
        Modified = last.WasModified;
        if (last.Before == Edited)
            continue; // the same value once more
        Edited = last.Before;
        EditedCalculated.clear();
        RowNews(Row, Row);
        TellNews();
        return true;
    }
    return false;
}

void TDataSet::TPrivate::StopEditing()
{
    if (!Owner.IsEditing())
        return;
    const bool inserted = State == dsInsert;
    Browse();
    View->Release();
    if (!inserted)
        return;
    const int place = View->PlaceOf(InsertedFrom);
    Row = place >= 0 ? place : std::min(Row, View->Count() - 1);
    Bof = Eof = Row < 0;
}

TRowStore::TSent TDataSet::TPrivate::Send(const std::vector<std::pair<TRowId, QVariantList>> &rows)
{
    TRowStore::TSent sent = Store->Send(rows);
    for (const auto &[row, values] : rows)
        if (const int place = View->PlaceOf(row); place >= 0)
            RowNews(place, place); // lists may show which rows are changed
    return sent;
}

// What the view of the rows asks and tells

bool TDataSet::TPrivate::Accepts(TRowId row)
{
    if (!Filter.HidesRows())
        return true;
    const auto [madeUnder, narrowedTo] = View->MadeUnder.value(row);
    const auto holds = [&](const TCondition &condition, const QString &known) {
        return !condition.Expression || condition.Text == known ||
               condition.Expression->Test([&](int name) { return ValueOf(row, condition.Fields[name]); });
    };
    if (!holds(Filter.Narrowing, narrowedTo) || (Filter.On && !holds(Filter.Own, madeUnder)))
        return false;
    if (!Filter.On || !Filter.OnFilterRecord)
        return true;
    const TReadingScope scope(*this, {row}, dsFilter);
    return Filter.OnFilterRecord(&Owner);
}

void TDataSet::TPrivate::RowNews(int from, int to)
{
    ++News.Rows;
    News.From = from;
    News.To = to;
}

void TDataSet::TPrivate::RowMoved(TRowId row, int from, int to)
{
    if ((from < 0) != (to < 0))
        Calculated.clear(); // what a row says may depend on which others there are
    else
        Calculated.remove(row);
    if (from < 0 && to < 0)
        return;
    RowNews(from, to);
    if (from == Row) {
        Row = to >= 0 ? to : std::min(from, View->Count() - 1);
        if (Row < 0)
            Bof = Eof = true;
        else if (from < 0) // the first row of what was empty
            Eof = false;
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

TDataSet::TPrivate::TCondition::TCondition(const QString &text)
    : Text(text), Expression(text.trimmed().isEmpty() ? nullptr : std::make_shared<TExpression>(text))
{
}

void TDataSet::TPrivate::ResolveFilter()
{
    for (TCondition *const condition : {&Filter.Own, &Filter.Narrowing}) {
        condition->Fields.clear();
        if (condition->Expression && View)
            for (const QString &name : condition->Expression->Names())
                condition->Fields += Owner.FieldByName(name);
    }
}

void TDataSet::TPrivate::SetCondition(TCondition TFilter::*which, const QString &text)
{
    if (text == (Filter.*which).Text)
        return;
    TFilter filter = Filter;
    filter.*which = TCondition(text);
    SetFilter(filter);
}

void TDataSet::TPrivate::SetFilter(TFilter filter)
{
    if (Owner.Active())
        Owner.CheckBrowseMode();
    const TRowId row = CurrentRow();
    const bool matters = View && (Filter.HidesRows() || filter.HidesRows());
    if (matters)
        AwaitRows();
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

void TDataSet::TPrivate::TellOpening(TDataLink *link)
{
    Unaware.removeOne(link);
    link->ActiveChanged();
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
        if (news.Opening || !KnowsOpening(link))
            return TellOpening(link);
        if (news.Layout)
            link->LayoutChanged();
        if (news.Rows > 1) // the cursor with them
            link->DataSetChanged();
        else if (news.Rows && news.From < 0)
            link->RowInserted(news.To);
        else if (news.Rows && news.To < 0)
            link->RowRemoved(news.From);
        else if (news.Rows)
            link->RowChanged(news.From, news.To);
        if (scrolled && news.Rows <= 1)
            link->DataSetScrolled(distance);
        if (news.Editing)
            link->EditingChanged();
    };
    if (news.Opening) {
        Unaware.clear();
        for (const TDataSource *const source : std::as_const(Sources))
            Unaware += source->FLinks;
    }
    TellLinks(tellLink);
    TellAll(Sources, [&](TDataSource *source) {
        if (news.Editing)
            Q_EMIT source->StateChange();
        if (news.Opening || news.Rows || scrolled)
            Q_EMIT source->DataChange(nullptr);
    });
}
