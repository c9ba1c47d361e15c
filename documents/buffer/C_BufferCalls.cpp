#include "C_BufferCalls.h"

#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "platform/data/ServerErrors.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSetProvider.h"

/// Within a save the statements are a part of it.
static TSqlText AllOrNone(const TSqlText &statements, const char *end)
{
    if (SqlWork->GetConnection()->InTransaction())
        return "BEGIN NOT ATOMIC " + statements + "; END";
    return "BEGIN NOT ATOMIC DECLARE EXIT HANDLER FOR SQLEXCEPTION BEGIN ROLLBACK; RESIGNAL; END; START TRANSACTION; " +
           statements + "; " + end + "; END";
}

/// A statement that somebody has had enough of ends without its handler.
static auto InOneTrip(const TSqlText &statements, const auto &send, const char *end = "COMMIT")
{
    TSQLConnection &connection = *SqlWork->GetConnection();
    const bool isPart = connection.InTransaction();
    try {
        return send(AllOrNone(statements, end));
    } catch (...) {
        if (!isPart && connection.Connected())
            connection.Execute("ROLLBACK");
        throw;
    }
}

void ChangeBuffer(const TSqlText &statements)
{
    InOneTrip(statements, [](const TSqlText &statement) { return SqlWork->ExecSQL(statement); });
}

std::unique_ptr<TClientDataSet> ReadBuffer(const TSqlText &statements)
{
    return InOneTrip(statements, [](const TSqlText &statement) { return SqlWork->OpenClientDataSet(statement); });
}

bool TServerMessage::Show(bool defaultYes) const
{
    if (How == u"Ask")
        return DBScreenApp->AskYesNo(Text, defaultYes);
    if (How == u"Msg")
        DBScreenApp->ShowInfo(Text);
    else if (How == u"Warning")
        DBScreenApp->ShowWarning(Text);
    else if (How == u"Error")
        DBScreenApp->ShowError(Text);
    return true;
}

static QList<TServerMessage> MessagesIn(TDataSet &rows)
{
    QList<TServerMessage> messages;
    for (; !rows.Eof(); rows.Next())
        messages += {rows["msg"]->AsString(), rows["MsgDlg"]->AsString(), rows["Effect"]->AsString(),
                     rows.FindField("Field") ? rows["Field"]->AsString() : QString()};
    return messages;
}

QList<TServerMessage> ReadMessages(const TSqlText &statements)
{
    return MessagesIn(*ReadBuffer(statements));
}

QList<TServerMessage> TryBuffer(const TSqlText &statements)
{
    return MessagesIn(*InOneTrip(
        statements, [](const TSqlText &statement) { return SqlWork->OpenClientDataSet(statement); }, "ROLLBACK"));
}

TSqlText WaitingMessages(const QString &document, const QString &events)
{
    return {"CALL _ng_e_rec_msg_select('', ?, ?, '')", document, events};
}

/// The condition for the row as the server has it. The index is named: on a small table it would read, and lock, other
/// documents' rows.
static TSqlText RowOf(const TSqlText &table, const TDataSet &rows)
{
    return table + " r FORCE INDEX (" + (rows.FindField("idnoper") ? "GUID" : "PRIMARY") + ")";
}

static QList<const TField *> ColumnsOf(const TDataSet &rows, const QString &table)
{
    QList<const TField *> columns;
    for (const TField *const field : rows.Fields())
        if (field->OriginTable().compare(table, Qt::CaseInsensitive) == 0 &&
            field->OriginColumn().compare(field->FieldName(), Qt::CaseInsensitive) == 0 &&
            field->ProviderFlags().testFlag(pfInUpdate) && !field->AutoIncrement())
            columns += field;
    return columns;
}

static TSqlText ForEachColumn(const QList<const TField *> &columns, const auto &text)
{
    QList<TSqlText> texts;
    for (const TField *const field : columns)
        texts += text(*field);
    return TSqlText::Joined(texts, ", ");
}

static TSqlText NameOf(const TField &field)
{
    return TSqlText::Name(field.FieldName());
}

/// Sets these columns of the current row to what is seen there.
static TSqlText UpdateOfRow(const TDataSet &rows, const TSqlText &row, const QList<const TField *> &columns)
{
    return "UPDATE " + row + " SET " +
           ForEachColumn(columns,
                         [](const TField &field) {
                             return NameOf(field) + " = " +
                                    (field.IsNull() ? TSqlText("DEFAULT") : TSqlText::Value(field.Value()));
                         }) +
           TSqlText(" WHERE r.GUID = ?; ", rows["GUID"]->Value());
}

TSqlText TypedRow(const TDataSet &rows, const QString &table, QSet<QString> &columns)
{
    QList<const TField *> typed;
    for (const TField *const field : ColumnsOf(rows, table))
        if (columns.contains(field->FieldName()) || field->Value() != field->OldValue())
            typed += field;
    for (const TField *const field : std::as_const(typed))
        columns += field->FieldName();
    return typed.isEmpty() ? TSqlText() : UpdateOfRow(rows, RowOf(TSqlText::Name(table), rows), typed);
}

TSqlText UnsentRows(TClientDataSet &rows, const QString &table, const QString &readFrom)
{
    const QList<const TField *> columns = ColumnsOf(rows, readFrom.isEmpty() ? table : readFrom);
    const TSqlText name = TSqlText::Name(table), row = RowOf(name, rows);
    QList<TSqlText> statements, inserted; // new rows with the same columns go together
    QList<const TField *> filled;
    const auto insert = [&] {
        if (!inserted.isEmpty())
            statements += "INSERT INTO " + name + " (" + ForEachColumn(filled, NameOf) + ") VALUES " +
                          TSqlText::Joined(inserted, ", ") + " ON DUPLICATE KEY UPDATE " +
                          ForEachColumn(filled, [](const TField &field) {
                              return NameOf(field) + " = VALUES(" + NameOf(field) + ")";
                          });
        inserted.clear();
    };
    rows.ForEachChange([&](TUpdateStatus status) {
        QList<const TField *> changed;
        if (status != usDeleted)
            std::ranges::copy_if(columns, std::back_inserter(changed), [&](const TField *field) {
                return status == usInserted ? !field->IsNull() : field->Value() != field->OldValue();
            });
        if (status != usInserted || changed != filled)
            insert();
        const TSqlText isMeant(" WHERE r.GUID = ?", rows["GUID"]->Value());
        if (status == usInserted) {
            filled = changed;
            QVariantList values;
            for (const TField *const field : changed)
                values += field->Value();
            inserted += "(" + TSqlText::List(values) + ")";
        } else if (status == usDeleted) {
            statements += "DELETE r FROM " + row + isMeant;
        } else if (!changed.isEmpty()) {
            statements +=
                UpdateOfRow(rows, row, changed) +
                "IF ROW_COUNT() = 0 THEN SIGNAL SQLSTATE '45000' SET MESSAGE_TEXT = 'Tej pozycji nie ma już w "
                "bazie danych.'; END IF";
        }
    });
    insert();
    return statements.isEmpty() ? TSqlText() : TSqlText::Joined(statements, "; ") + "; ";
}

/// A refusal calls the column as people know it.
static auto SendFor(const TDataSet &rows, const auto &send)
{
    try {
        return send();
    } catch (const ESqlError &refusal) {
        if (const TField *const field = rows.FindField(RefusedColumn(refusal.Code, refusal.ServerText)))
            throw refusal.About({field});
        throw;
    }
}

std::unique_ptr<TClientDataSet> SendUnsent(TClientDataSet &rows, const QString &document, const TSqlText &statements)
{
    const TSqlText marked = TSqlText("CALL _ng_e_rec_do('Need.Update', ?, '', ''); ", document) + statements;
    auto answer = SendFor(rows, [&] { return ReadBuffer(marked); });
    rows.MergeChangeLog();
    return answer;
}

/// For rows that the server has got.
class TSentProvider : public TDataSetProvider
{
    using TDataSetProvider::TDataSetProvider;
    void DoBeforeUpdateRecord(TClientDataSet *, TUpdateStatus, bool &applied) override { applied = true; }
};

void LendRows(TClientDataSet &rows, const TSqlText &statements)
{
    if (!statements.IsEmpty())
        SendFor(rows, [&] { ChangeBuffer(statements + "DO 0"); });
    TDataSetProvider *const own = rows.Provider();
    TSentProvider sent(nullptr, own->DataSet());
    rows.SetProvider(&sent);
    const auto back = qScopeGuard([&] { rows.SetProvider(own); });
    rows.ApplyUpdates();
}
