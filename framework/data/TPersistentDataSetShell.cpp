#include "TPersistentDataSetShell.h"

#include "CheckedRows.h"
#include "JDB.h"
#include "JSql.h"
#include "SqlWork.h"
#include "TJClientDataSet.h"
#include "TLocalFilterPersist.h"
#include "framework/props/JClasses.h"
#include "framework/props/Values.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/HiddenRows.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/data/TSqlClauses.h"
#include "platform/forms/TApplication.h"

TPersistentDataSetShell::~TPersistentDataSetShell()
{
    LinkDataSet(nullptr);
    for (TLocalFilterPersist *filter : std::as_const(FLocalFilters))
        filter->FShell = nullptr;
    if (FDataSet && FDataSet->parent() == this)
        delete FDataSet; // whoever hears of its end still finds a shell to ask
}

/// Has the dataset call the shell's hooks.
void TPersistentDataSetShell::LinkDataSet(TShellHooks *hooks)
{
    if (auto *const dataSet = qobject_cast<TJClientDataSet *>(FDataSet))
        dataSet->SetShell(hooks);
}

void TPersistentDataSetShell::SetDataSet(TClientDataSet *dataSet)
{
    if (dataSet == FDataSet)
        return;
    if (FDataSet)
        FDataSet->disconnect(this);
    LinkDataSet(nullptr);
    FDataSet = dataSet;
    FSavedPositions.clear();
    FCheckedKeys.clear();
    if (!dataSet)
        return;
    connect(dataSet, &QObject::destroyed, this, [this] { FDataSet = nullptr; });
    LinkDataSet(this);
    AfterAttach();
}

void TPersistentDataSetShell::Close()
{
    if (FDataSet)
        FDataSet->Close();
}

void TPersistentDataSetShell::RefreshKeepDetails()
{
    const auto details = SetDetailDataSetsActive(FDataSet, false);
    const auto reopen = qScopeGuard([&] { TApplication::Safely([&] { RestoreDetailDataSetsActive(details); }); });
    RefreshDataSet(FDataSet);
}

// Fields

TField *TPersistentDataSetShell::FieldByName(const QString &name) const
{
    if (!FDataSet)
        throw EDatabaseError(QStringLiteral("Nie ma danych, z których można odczytać pole \"%1\".").arg(name));
    return FDataSet->FieldByName(name);
}

QVariant TPersistentDataSetShell::KeyValue() const
{
    return HasRecords() && !KeyFieldName.isEmpty() ? FDataSet->FieldValues(KeyFieldName) : QVariant();
}

QString TPersistentDataSetShell::KeyValueAsString() const
{
    QStringList texts;
    if (HasRecords())
        for (const TField *const field : FDataSet->FieldList(KeyFieldName))
            texts += PlainText(field->Value());
    return texts.join(u';');
}

QVariantList TPersistentDataSetShell::KeysAt(const QList<int> &rows) const
{
    QVariantList keys;
    QSet<QString> known;
    const QList<TField *> fields = rows.isEmpty() ? QList<TField *>() : FDataSet->FieldList(KeyFieldName);
    for (const int row : rows) {
        QVariantList values;
        QString text;
        for (const TField *const field : fields) {
            values += FDataSet->ValueAt(row, field);
            text += PlainText(values.constLast()) + u';';
        }
        if (known.contains(text))
            continue;
        known += text;
        keys.append(values.size() == 1 ? values[0] : QVariant(values));
    }
    return keys;
}

// Moving about

void TPersistentDataSetShell::First()
{
    if (IsActive())
        FDataSet->First();
}

void TPersistentDataSetShell::Next()
{
    if (IsActive())
        FDataSet->Next();
}

void TPersistentDataSetShell::Prior()
{
    if (IsActive())
        FDataSet->Prior();
}

void TPersistentDataSetShell::Last()
{
    if (IsActive())
        FDataSet->Last();
}

bool TPersistentDataSetShell::Locate(const QString &fields, const QVariant &values, TLocateOptions options)
{
    return IsActive() && !fields.isEmpty() && FDataSet->Locate(fields, values, options);
}

void TPersistentDataSetShell::SavePosition()
{
    FSavedPositions += SaveDataSetPosition(FDataSet);
}

void TPersistentDataSetShell::RestorePosition()
{
    if (!FSavedPositions.isEmpty())
        RestoreDataSetPosition(FDataSet, FSavedPositions.takeLast());
}

// Changing records

void TPersistentDataSetShell::EditIfNeeded()
{
    if (Permissions.testFlag(spEdit))
        DataSetEditIfNeeded(FDataSet);
}

void TPersistentDataSetShell::Append()
{
    if (IsActive() && Permissions.testFlag(spInsert))
        FDataSet->Append();
}

void TPersistentDataSetShell::Insert()
{
    if (IsActive() && Permissions.testFlag(spInsert))
        FDataSet->Insert();
}

void TPersistentDataSetShell::Post()
{
    if (FDataSet)
        FDataSet->Post();
}

void TPersistentDataSetShell::PostIfEditing()
{
    DataSetPostIfEditing(FDataSet);
}

void TPersistentDataSetShell::CancelIfEditing()
{
    DataSetCancelIfEditing(FDataSet);
}

bool TPersistentDataSetShell::Delete()
{
    if (!HasRecords() || !Permissions.testFlag(spDelete))
        return false;
    FDataSet->Delete();
    return true;
}

bool TPersistentDataSetShell::ConfirmDelete(const QString &question)
{
    const QStringList marked = ShowMarkedRows(*this);
    const QString one = question.isEmpty() ? QStringLiteral("Czy chcesz usunąć tę pozycję?") : question;
    if (marked.isEmpty())
        return DBScreenApp->AskYesNo(one) && Delete();
    const QString many = QString("Liczba pozycji do usunięcia: %1.\nCzy napewno chcesz usunąć te pozycje?");
    if (!DBScreenApp->AskYesNo(many.arg(marked.size())) || !Permissions.testFlag(spDelete))
        return false;
    DeleteRows(*FDataSet, marked);
    return true;
}

// Check marks

QString TPersistentDataSetShell::CheckKeyAt(int row) const
{
    QStringList texts;
    for (const TField *field : FDataSet->FieldList(KeyFieldName))
        texts += PlainText(FDataSet->ValueAt(row, field));
    return texts.join(u';');
}

bool TPersistentDataSetShell::IsCheckedAt(int row) const
{
    if (!IsActive())
        return false;
    if (CheckFieldName.isEmpty())
        return FCheckedKeys.contains(CheckKeyAt(row));
    return VarToIntDef(FDataSet->ValueAt(row, FDataSet->FieldByName(CheckFieldName)), 0) != 0;
}

QList<int> TPersistentDataSetShell::CheckedRows() const
{
    QList<int> rows;
    if (CheckFieldName.isEmpty() && FCheckedKeys.isEmpty())
        return rows;
    // Ticks that the shell keeps outlast a reading, so they may be among the rows that are still on their way.
    const int count = !IsActive() ? 0 : FCheckedKeys.isEmpty() ? FDataSet->CountSoFar() : FDataSet->RecordCount();
    for (int row = 0; row < count; ++row)
        if (IsCheckedAt(row))
            rows += row;
    if (IsActive())
        for (const int row : HiddenRows(*FDataSet))
            if (IsCheckedAt(row))
                rows += row;
    return rows;
}

QList<int> TPersistentDataSetShell::MarkedRows() const
{
    const QList<int> rows = ChosenRows();
    return rows.size() > 1 || !CheckedRows().isEmpty() ? rows : QList<int>();
}

QList<int> TPersistentDataSetShell::ChosenRows() const
{
    QList<int> rows = CheckedRows();
    if (!rows.isEmpty() && MeantRows)
        rows = MeantRows(rows, icCurrentRow);
    if (rows.isEmpty() && HasRecords() && SelectedRows)
        rows = SelectedRows();
    return rows.isEmpty() && HasRecords() ? QList<int>{FDataSet->RecNo() - 1} : rows;
}

QList<int> TPersistentDataSetShell::MarkedOrAllRows() const
{
    const QList<int> ticked = CheckedRows();
    QList<int> rows = ticked.isEmpty() ? MarkedRows() : MeantRows ? MeantRows(ticked, icAllRows) : ticked;
    if (rows.isEmpty() && HasRecords()) {
        rows.resize(FDataSet->RecordCount());
        std::iota(rows.begin(), rows.end(), 0);
    }
    return rows;
}

void TPersistentDataSetShell::SetChecked(bool checked, bool moveNext)
{
    if (!HasRecords())
        return;
    if (FDataSet->FindField(KeyFieldName)) // some lists are only summed up
        FTickedAt[KeyValueAsString()] = ++FTicks;
    if (!CheckFieldName.isEmpty()) {
        FDataSet->MarkRow(CheckFieldName, int(checked));
    } else if (!KeyFieldName.isEmpty()) {
        if (checked)
            FCheckedKeys += KeyValueAsString();
        else
            FCheckedKeys -= KeyValueAsString();
        FDataSet->Notify(CheckMarksChanged);
    }
    if (moveNext)
        FDataSet->Next();
}

void TPersistentDataSetShell::SetAllChecked(bool checked)
{
    if (!IsActive())
        return;
    FTickedAt.clear();
    if (!CheckFieldName.isEmpty() && !checked) // nobody is left with ticks that he cannot see
        return WithAllRows([this] { FDataSet->MarkAllRows(CheckFieldName, 0); });
    if (!CheckFieldName.isEmpty())
        return FDataSet->MarkAllRows(CheckFieldName, int(checked));
    if (KeyFieldName.isEmpty())
        return;
    if (!checked)
        FCheckedKeys.clear();
    for (int row = 0; checked && row < FDataSet->RecordCount(); ++row)
        FCheckedKeys += CheckKeyAt(row);
    FDataSet->Notify(CheckMarksChanged);
}

// Fields filled from the server

void TPersistentDataSetShell::SetLookupDefinition(const QString &keyField, const TSetFieldsFromServer &lookup)
{
    FServerLookups[keyField.toLower()] = lookup;
}

void TPersistentDataSetShell::ApplyServerLookup(const TField &key)
{
    TSetFieldsFromServer lookup = FServerLookups.value(key.FieldName().toLower());
    std::unique_ptr<TSQLDataSet> row;
    if (BeforeServerLookup(key, lookup) && !(lookup.SQL.IsEmpty() && lookup.TableName.isEmpty())) {
        row =
            SqlWork->OpenQuery(lookup.SQL.IsEmpty() ? "SELECT * FROM " + TSqlText::Name(lookup.TableName) + " WHERE " +
                                                          BuildSQLKeyCondition(lookup.KeyField, key.Value())
                                                    : lookup.SQL);
        const bool isFound = lookup.KeyField.isEmpty() ? !row->IsEmpty() : row->Locate(lookup.KeyField, key.Value());
        if (!isFound)
            row.reset();
        CopyFieldValuesByLists(row.get(), FDataSet, lookup.SourceFields, lookup.TargetFields);
    }
    AfterServerLookup(key, row.get());
}

// Local filters

void TPersistentDataSetShell::ApplyLocalFilters()
{
    if (!FDataSet)
        return;
    QList<TSqlText> conditions;
    for (const TLocalFilterPersist *filter : std::as_const(FLocalFilters))
        if (filter->Active() && !filter->FilterText().IsEmpty())
            conditions += "(" + filter->FilterText() + ")";
    FDataSet->Narrow(TSqlText::Joined(conditions, " AND ").ToString());
}

void TPersistentDataSetShell::WithAllRows(const std::function<void()> &work)
{
    const TDataSetPosition position(FDataSet);
    const auto narrow = qScopeGuard([this] { TApplication::Safely([this] { ApplyLocalFilters(); }); });
    const TDataSetFilterKeeper filter(FDataSet);
    FDataSet->SetFiltered(false);
    FDataSet->Narrow({});
    work();
}

QString TPersistentDataSetShell::GetMainTableName()
{
    const TSqlText opened = FDataSet ? FDataSet->CommandText() : TSqlText();
    return TSqlClauses(opened.IsEmpty() ? GetDefaultSQL() : opened).MainTable().Name;
}
