#include "TDataSetProvider.h"

#include <QUuid>

#include "FieldLabels.h"
#include "Formats.h"
#include "ServerErrors.h"
#include "TSQLConnection.h"
#include "TSQLDataSet.h"
#include "TSqlClauses.h"
#include "TSqlResult.h"

/// The table that a dataset's rows are saved in, and which of the fields are its columns.
struct TDataSetProvider::TTarget
{
    struct TColumn
    {
        TField *Field;
        TSqlResult::TColumn Of; // as the table has it
        bool Comparable;        // the field shows what the column holds, not an expression over it
        TSqlText Name;
    };

    // What it was made for
    TClientDataSet *DataSet;
    std::shared_ptr<TSqlResult> Rows;
    QList<TField *> Fields;
    QString Given; // the table, unless it is that of the SELECT
    const QHash<std::pair<QString, const TField *>, QVariant> &Aside;

    TSqlText Table;
    QString Alias;
    QList<TColumn> Columns, Key;
    QString Bin; // the column that says so, if the table has it

    bool Fits(const TClientDataSet *delta) const
    {
        return DataSet == delta && Rows == delta->Result() && Fields == delta->Fields();
    }
    void FindColumns(const QList<TSqlResult::TColumn> &ofTable);
    void ChooseKey(const QList<TSqlResult::TColumn> &ofTable);
    TSqlText KeyCondition(const QString &alias = {}) const;
    QString OldKey() const;
    /// Before this change, as the server has it now.
    QVariant StoredValue(const TField *field) const
    {
        return Aside.isEmpty() ? field->OldValue() : Aside.value({OldKey(), field}, field->OldValue());
    }
    TField *FieldOf(const QString &column) const;
    TSqlText OutOfBin() const;
};

namespace {

const char *const DeletedMeanwhile = "Ktoś inny usunął ten wiersz po jego odczytaniu. Zmian nie zapisano.";

bool SameName(const QString &a, const QString &b)
{
    return a.compare(b, Qt::CaseInsensitive) == 0;
}

/// True while the column still holds the value.
TSqlText Unchanged(const auto &column, const QVariant &value)
{
    // The number or text that an emptied field was saved as.
    if (!value.isValid() && column.Of.NotNull)
        return column.Name + " <=> DEFAULT(" + column.Name + ")";
    switch (column.Of.Type) {
    case ftString:
    case ftMemo: // "abc" is not what "ABC " was
        return column.Name + " <=> " + TSqlText::Value(value) + (value.isValid() ? " COLLATE utf8mb4_nopad_bin" : "");
    case ftTimeStamp: // a QDateTime has no smaller parts
        return "CAST(" + column.Name + " AS DATETIME(3)) <=> " + TSqlText::Value(value);
    default:
        return column.Name + " <=> " + TSqlText::Value(value);
    }
}

/// A key that tells people nothing.
bool IsNamelessKey(const TField &field, const QVariant &value)
{
    return !QUuid::fromString(value.toString()).isNull() && !field.DataSet()->NameOf(field, value);
}

QString Shown(const TField &field, const QVariant &value)
{
    if (value.typeId() == QMetaType::QByteArray)
        return QStringLiteral("(dane)");
    constexpr int most = 60;
    const QString plain = value.typeId() == QMetaType::Bool ? QString(value.toBool() ? "Tak" : "Nie")
                                                            : FormatVariant(field.DisplayFormat(), value);
    const QString text = field.DataSet()->NameOf(field, value).value_or(plain).simplified();
    return u'"' + (text.size() > most ? text.left(most) + u'…' : text) + u'"';
}

} // namespace

void TDataSetProvider::TTarget::FindColumns(const QList<TSqlResult::TColumn> &ofTable)
{
    QSet<QString> taken;
    for (TField *const field : Fields) {
        if (field->FieldKind() != fkData)
            continue;
        const int place = Rows ? Rows->ColumnOf(field->FieldName()) : -1;
        const auto shown = place < 0 ? TSqlResult::TColumn() : Rows->Columns()[place];
        // Columns of joined tables stay as they are, even where their names are the same.
        if (!Alias.isEmpty() && !shown.Table.isEmpty() && !SameName(shown.Table, Alias))
            continue;
        const QString name = shown.OriginColumn.isEmpty() ? field->FieldName() : shown.OriginColumn;
        const auto column = std::find_if(ofTable.begin(), ofTable.end(),
                                         [&](const auto &candidate) { return SameName(candidate.Name, name); });
        if (column == ofTable.end() || taken.contains(column->Name))
            continue;
        taken += column->Name;
        Columns += {field, *column, place < 0 || !shown.OriginColumn.isEmpty(), TSqlText::Name(column->Name)};
    }
}

/// The fields said to be the key, unless they are that of another table; else the table's primary key, else a column
/// that is a key by itself.
void TDataSetProvider::TTarget::ChooseKey(const QList<TSqlResult::TColumn> &ofTable)
{
    const auto take = [this](const auto &belongs) {
        Key.clear();
        std::copy_if(Columns.begin(), Columns.end(), std::back_inserter(Key), belongs);
        return Key.size();
    };
    if (Given.isEmpty() && take([](const TColumn &column) { return column.Field->ProviderFlags().testFlag(pfInKey); }))
        return;
    const auto primary = std::count_if(ofTable.begin(), ofTable.end(), [](const auto &c) { return c.PrimaryKey; });
    if (primary && take([](const TColumn &column) { return column.Of.PrimaryKey; }) == primary)
        return;
    take([](const TColumn &column) { return column.Of.Unique; });
    Key.resize(std::min(Key.size(), qsizetype(1)));
}

TSqlText TDataSetProvider::TTarget::KeyCondition(const QString &alias) const
{
    if (Key.isEmpty())
        throw EDatabaseError(
            QStringLiteral("Zapytanie nie podaje klucza tabeli %1, dlatego nie wiadomo, który jej wiersz "
                           "zmienić.")
                .arg(Table.ToString()));
    QList<TSqlText> conditions;
    for (const TColumn &column : Key) {
        const TSqlText name = alias.isEmpty() ? column.Name : TSqlText::Name(alias) + "." + column.Name;
        conditions += name + " = " + TSqlText::Value(StoredValue(column.Field));
    }
    return TSqlText::Joined(conditions, " AND ");
}

QString TDataSetProvider::TTarget::OldKey() const
{
    QStringList texts;
    for (const TColumn &column : Key)
        texts += PlainText(column.Field->OldValue());
    return texts.join(u'\n');
}

TField *TDataSetProvider::TTarget::FieldOf(const QString &column) const
{
    const auto found = std::ranges::find_if(Columns, [&](const TColumn &one) { return SameName(one.Of.Name, column); });
    return found == Columns.end() ? nullptr : found->Field;
}

/// True unless the row has got into the bin unseen.
TSqlText TDataSetProvider::TTarget::OutOfBin() const
{
    const TField *const shown = FieldOf(Bin);
    const bool known = shown && !ToDecimal(shown->OldValue()).value_or(TDecimal()).IsZero();
    return Bin.isEmpty() || known ? TSqlText("TRUE") : "IFNULL(" + TSqlText::Name(Bin) + ", 0) = 0";
}

TDataSetProvider::TDataSetProvider(QObject *owner, TSQLDataSet *source) : QObject(owner), FSource(source) {}

TDataSetProvider::~TDataSetProvider() = default;

TSQLConnection *TDataSetProvider::SQLConnection() const
{
    if (!FSource || !FSource->SQLConnection())
        throw EDatabaseError(QStringLiteral("Zbiór danych nie ma połączenia z bazą."));
    return FSource->SQLConnection();
}

TSqlText TDataSetProvider::CommandOf(const TSqlText &command, const TParams &params) const
{
    const TSqlText bound = (command.IsEmpty() && FSource ? FSource->CommandText() : command).Bound(params);
    return FSource ? bound.Bound(FSource->Params()) : bound;
}

std::shared_ptr<TSqlResult> TDataSetProvider::ReadRows(const TSqlText &command, const TParams &params)
{
    const TSqlText sql = CommandOf(command, params);
    try {
        return SQLConnection()->Select(sql);
    } catch (const EConnectionLost &error) {
        if (!SQLConnection()->Connected())
            throw;
        // Nobody has to look for changes that were never made.
        throw EConnectionLost(error.Code, error.SqlState,
                              "Połączenie z serwerem bazy danych zostało przerwane i nawiązane ponownie. Powtórz "
                              "operację.",
                              error.Statement);
    }
}

std::unique_ptr<TLateSelect> TDataSetProvider::ReadLater(const TSqlText &command, const TParams &params)
{
    return std::make_unique<TLateSelect>(*SQLConnection(), CommandOf(command, params));
}

std::shared_ptr<TSqlResult> TDataSetProvider::ReadRecord(TClientDataSet *dataSet)
{
    const TTarget &target = TargetOf(dataSet);
    const TSqlText command = CommandOf(dataSet->CommandText(), dataSet->Params());
    TSqlClauses clauses(command);
    if (!clauses.IsSelect() || target.Alias.isEmpty())
        return SQLConnection()->Select("SELECT * FROM " + target.Table + " WHERE " + target.KeyCondition());
    if (clauses.Has(scUnion))
        return SQLConnection()->Select("SELECT * FROM (" + command + "\n) r WHERE " + target.KeyCondition());
    clauses.AddCondition(scWhere, target.KeyCondition(target.Alias));
    clauses.SetBody(scLimit, {});
    return SQLConnection()->Select(clauses.Joined());
}

const TDataSetProvider::TTarget &TDataSetProvider::TargetOf(TClientDataSet *delta)
{
    if (FTarget && FTarget->Given == FTableName && FTarget->Fits(delta))
        return *FTarget;
    auto target = std::make_unique<TTarget>(TTarget{delta, delta->Result(), delta->Fields(), FTableName, FAside});
    const auto main = TSqlClauses(CommandOf(delta->CommandText(), delta->Params())).MainTable();
    const QString table = FTableName.isEmpty() ? main.Name : FTableName;
    if (table.isEmpty())
        throw EDatabaseError(QStringLiteral("Nie wiadomo, w której tabeli zapisać zmiany."));
    target->Table = TSqlText::Name(table);
    if (SameName(table, main.Name))
        target->Alias = main.Alias;
    const auto ofTable = SQLConnection()->Select("SELECT * FROM " + target->Table + " LIMIT 0")->Columns();
    target->FindColumns(ofTable);
    target->ChooseKey(ofTable);
    if (std::ranges::any_of(ofTable, [this](const auto &column) { return SameName(column.Name, FBinColumn); }))
        target->Bin = FBinColumn;
    FTarget = std::move(target);
    return *FTarget;
}

bool TDataSetProvider::UpdateRecord(TClientDataSet *delta, TUpdateStatus kind)
{
    try {
        bool applied = false;
        DoBeforeUpdateRecord(delta, kind, applied);
        if (!applied && kind == usInserted)
            Insert(TargetOf(delta));
        else if (!applied && kind == usModified)
            Update(TargetOf(delta));
        else if (!applied && kind == usDeleted)
            Delete(TargetOf(delta));
        DoAfterUpdateRecord(delta, kind);
        return !applied;
    } catch (const EDatabaseError &error) {
        const auto *const refusal = dynamic_cast<const ESqlError *>(&error);
        const QList<const TField *> fields =
            refusal && FTarget && FTarget->Fits(delta) ? FieldsIn(*refusal, *FTarget) : QList<const TField *>();
        if (fields.isEmpty()) {
            Q_EMIT UpdateError(delta, error, kind);
            throw;
        }
        const ESqlError named = refusal->About(fields);
        Q_EMIT UpdateError(delta, named, kind);
        throw named;
    }
}

QList<const TField *> TDataSetProvider::RepeatedFields(TClientDataSet *delta, const EDatabaseError &refusal)
{
    const auto *const error = dynamic_cast<const ESqlError *>(&refusal);
    const bool isRepeated = error && !RepeatedKey(error->Code, error->ServerText).isEmpty();
    return isRepeated ? FieldsIn(*error, TargetOf(delta)) : QList<const TField *>();
}

bool TDataSetProvider::PutAside(TClientDataSet *delta, const QList<const TField *> &key)
{
    const TTarget &target = TargetOf(delta);
    const auto given = std::ranges::find_if(target.Columns, [&](const TTarget::TColumn &column) {
        return key.contains(column.Field) && column.Field->Value() != column.Field->OldValue();
    });
    if (given == target.Columns.end() || FAside.contains({target.OldKey(), given->Field}))
        return false;
    const int number = int(FAside.size()) + 1;
    const QVariant aside = given->Of.Type == ftString ? QVariant(QString("~%1").arg(number)) : QVariant(-number);
    SQLConnection()->Execute("UPDATE " + target.Table + " SET " + given->Name + TSqlText(" = ? WHERE ", aside) +
                             target.KeyCondition());
    FAside[{target.OldKey(), given->Field}] = aside;
    return true;
}

/// The fields that the server's refusal is about; for a key those that people see, if there are any.
QList<const TField *> TDataSetProvider::FieldsIn(const ESqlError &error, const TTarget &target)
{
    QStringList columns{RefusedColumn(error.Code, error.ServerText)};
    if (const QString key = RepeatedKey(error.Code, error.ServerText); !key.isEmpty()) {
        const auto parts =
            SQLConnection()->Select("SHOW INDEX FROM " + target.Table + TSqlText(" WHERE Key_name = ?", key));
        for (int part = 0; part < parts->RowCount(); ++part)
            columns += parts->Value(part, "Column_name").toString();
    }
    QList<const TField *> seen, others;
    for (const QString &column : std::as_const(columns))
        if (const TField *const field = target.FieldOf(column))
            (field->HasDisplayLabel() ? seen : others) += field;
    return seen.isEmpty() ? others : seen;
}

/// What the field leaves open the server fills in: numbers, defaults, columns of triggers. They come back at once.
void TDataSetProvider::Insert(const TTarget &target)
{
    QList<TSqlText> names, values, returned;
    QList<TField *> fields;
    for (const auto &column : target.Columns) {
        const QVariant value = column.Field->Value();
        const bool temporary = column.Of.AutoIncrement && value.toLongLong() <= 0;
        const bool written = value.isValid() && !temporary && IsWritten(column.Field);
        if (written) {
            names += column.Name;
            values += TSqlText::Value(value);
        }
        if (!written || !column.Field->IsBlob()) {
            returned += column.Name;
            fields += column.Field;
        }
    }
    const auto row =
        SQLConnection()->Select("INSERT INTO " + target.Table + " (" + TSqlText::Joined(names, ", ") + ") VALUES (" +
                                TSqlText::Joined(values, ", ") + ") RETURNING " + TSqlText::Joined(returned, ", "));
    for (int i = 0; i < fields.size(); ++i) {
        const QVariant value = row->Value(row->Rows().at(0), i), before = fields[i]->Value();
        if (value == before)
            continue;
        fields[i]->SetValue(value);
        if (row->Columns()[i].AutoIncrement && before.isValid())
            Q_EMIT KeyGiven(target.DataSet, fields[i], before);
    }
}

void TDataSetProvider::Update(const TTarget &target)
{
    QList<TSqlText> changes, conditions = {target.KeyCondition()};
    QList<TField *> written;
    for (const auto &column : target.Columns) {
        const QVariant value = column.Field->Value(), old = column.Field->OldValue();
        if (value == old || !IsWritten(column.Field))
            continue;
        written += column.Field;
        const bool emptied = !value.isValid() && column.Of.NotNull;
        changes += column.Name + " = " + (emptied ? TSqlText("DEFAULT") : TSqlText::Value(value));
        if (column.Comparable && column.Field->ProviderFlags().testFlag(pfInWhere))
            conditions += Unchanged(column, target.StoredValue(column.Field));
    }
    if (changes.isEmpty())
        return;
    conditions += target.OutOfBin();
    const qint64 found = SQLConnection()->Execute("UPDATE " + target.Table + " SET " + TSqlText::Joined(changes, ", ") +
                                                  " WHERE " + TSqlText::Joined(conditions, " AND "));
    if (found == 0 && !LockRow(target))
        throw ERowGone(DeletedMeanwhile);
    if (found == 0)
        RaiseConflict(target, written);
    CheckSingle(found, target);
}

void TDataSetProvider::ReadBack(TClientDataSet *delta, const QList<QVariantList *> &rows,
                                const std::function<int(const TField *)> &placeOf)
{
    if (rows.isEmpty())
        return;
    const TTarget &target = TargetOf(delta);
    // The key comes first, then what later saves compare.
    QList<TSqlText> names;
    QList<int> places;
    QList<TFieldType> types;
    const auto add = [&](const TTarget::TColumn &column) {
        names += column.Name;
        places += placeOf(column.Field);
        types += column.Field->DataType();
    };
    std::ranges::for_each(target.Key, add);
    const int keys = int(names.size());
    for (const auto &column : target.Columns)
        if (IsWritten(column.Field) && column.Comparable && column.Of.Type != ftBlob)
            add(column);

    const TSqlText select = "SELECT " + TSqlText::Joined(names, ", ") + " FROM " + target.Table + " WHERE (" +
                            TSqlText::Joined(names.first(keys), ", ") + ") IN (";
    constexpr int batch = 500;
    for (int first = 0; first < rows.size(); first += batch) {
        QHash<QStringList, QVariantList *> byKey;
        QList<TSqlText> wanted;
        for (QVariantList *const row : rows.mid(first, batch)) {
            QStringList texts;
            QList<TSqlText> values;
            for (int i = 0; i < keys; ++i) {
                texts += PlainText(row->at(places[i]));
                values += TSqlText::Value(row->at(places[i]));
            }
            byKey[texts] = row;
            wanted += "(" + TSqlText::Joined(values, ", ") + ")";
        }
        const auto now = SQLConnection()->Select(select + TSqlText::Joined(wanted, ", ") + ")");
        for (const TSqlResult::TRow found : now->Rows()) {
            QStringList texts;
            for (int i = 0; i < keys; ++i)
                texts += PlainText(now->Value(found, i));
            QVariantList *const row = byKey.value(texts);
            for (int i = keys; row && i < places.size(); ++i)
                if (QVariant value = now->Value(found, i); ConvertValue(value, types[i]))
                    (*row)[places[i]] = value;
        }
    }
}

/// Nobody deletes unseen what a colleague has typed. A row that he has deleted already is as gone as it should be.
void TDataSetProvider::Delete(const TTarget &target)
{
    QList<TSqlText> conditions = {target.KeyCondition()};
    QList<TField *> compared;
    for (const auto &column : target.Columns) {
        // The server sets stamps by itself; floating numbers never compare well, and pictures need not travel back.
        const bool typed = IsWritten(column.Field) && !column.Field->ReadOnly() && column.Of.Type != ftTimeStamp &&
                           column.Of.Type != ftFloat && column.Of.Type != ftBlob &&
                           !SameName(column.Of.Name, target.Bin);
        if (typed && column.Comparable && column.Field->ProviderFlags().testFlag(pfInWhere)) {
            conditions += Unchanged(column, column.Field->OldValue());
            compared += column.Field;
        }
    }
    const qint64 found =
        SQLConnection()->Execute("DELETE FROM " + target.Table + " WHERE " + TSqlText::Joined(conditions, " AND "));
    if (found == 0 && !compared.isEmpty() && LockRow(target))
        RaiseConflict(target, compared);
    CheckSingle(found, target);
}

void TDataSetProvider::LockRecord(TClientDataSet *dataSet)
{
    if (FTableName.isEmpty() &&
        TSqlClauses(CommandOf(dataSet->CommandText(), dataSet->Params())).MainTable().Name.isEmpty())
        return;
    if (const TTarget &target = TargetOf(dataSet); !target.Key.isEmpty() && !LockRow(target))
        throw EDatabaseError("Ktoś inny usunął tę pozycję po jej odczytaniu. Zmian nie zapisano.");
}

/// False when it is gone; raises when it lies in the bin. Only a locking read sees what was committed after this save
/// began.
bool TDataSetProvider::LockRow(const TTarget &target)
{
    const auto row = SQLConnection()->Select("SELECT " + target.OutOfBin() + " FROM " + target.Table + " WHERE " +
                                             target.KeyCondition() + " FOR UPDATE");
    if (row->RowCount() == 0 || row->Value(row->Rows()[0], 0).toBool())
        return row->RowCount() > 0;
    const QString binned = "Ktoś inny przeniósł tę pozycję do kosza po jej odczytaniu. Zmian nie zapisano.";
    if (target.FieldOf(target.Bin))
        throw EUpdateConflict(binned);
    throw EDatabaseError(binned); // reading it again would tell nothing new
}

void TDataSetProvider::CheckSingle(qint64 found, const TTarget &target) const
{
    if (found > 1)
        throw EDatabaseError(
            QStringLiteral("Zapis zmieniłby %1 wierszy tabeli %2 zamiast jednego, dlatego go cofnięto.")
                .arg(found)
                .arg(target.Table.ToString()));
}

QString ChangeInWords(const TField &field, const QVariant &before, const QVariant &now)
{
    const QString label = LabelInText(field);
    if (IsNamelessKey(field, now) || IsNamelessKey(field, before))
        return field.DisplayLabel() == field.FieldName() ? QString() : label;
    return QStringLiteral("%1: było %2, jest %3").arg(label, Shown(field, before), Shown(field, now));
}

/// Tells what a colleague has made of the row since it was read.
void TDataSetProvider::RaiseConflict(const TTarget &target, const QList<TField *> &compared)
{
    QList<TSqlText> names;
    for (const auto &column : target.Columns)
        names += column.Name;
    const auto now = SQLConnection()->Select("SELECT " + TSqlText::Joined(names, ", ") + " FROM " + target.Table +
                                             " WHERE " + target.KeyCondition() + " FOR UPDATE");
    QString text = QStringLiteral("Ktoś inny zmienił ten wiersz po jego odczytaniu. Zmian nie zapisano.");
    for (int i = 0; i < target.Columns.size(); ++i) {
        TField *const field = target.Columns[i].Field;
        const QVariant value = now->Value(now->Rows().at(0), i);
        if (!compared.contains(field) || field->OldValue() == value)
            continue;
        if (const QString change = ChangeInWords(*field, field->OldValue(), value); !change.isEmpty())
            text += u'\n' + change;
    }
    throw EUpdateConflict(text);
}

void TDataSetProvider::DoBeforeUpdateRecord(TClientDataSet *, TUpdateStatus, bool &) {}

void TDataSetProvider::DoAfterUpdateRecord(TClientDataSet *, TUpdateStatus) {}

bool TDataSetProvider::IsWritten(const TField *field) const
{
    return field->ProviderFlags().testFlag(pfInUpdate) && !field->ProviderFlags().testFlag(pfHidden);
}
