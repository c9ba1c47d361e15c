#include "C_Counters.h"

#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TFieldRef.h"
#include "platform/data/TSqlResult.h"

TCounter CounterOf(int kind, int scope, bool internal, int year)
{
    const QVariantList series = SqlWork->GetRowValues(
        {"SELECT IF(?, wspolna_wewn, wspolna), LOCATE('%Y', IF(?, mask_wewn, mask)) FROM operdoc WHERE rodzaj = ?",
         internal, internal, kind});
    return {kind, series.value(0).toInt() ? 1 : scope, internal, series.value(1).toInt() ? year : 0};
}

int NextCounterValue(TSQLConnection &connection, const TCounter &counter, bool take)
{
    const TSqlText table = counter.Internal ? "numwewn" : "numdok";
    const auto last = connection.Select(
        "SELECT Nr FROM " + table +
        TSqlText(" WHERE Rodzaj = ? AND Magazyn = ? AND Rok = ?", counter.Kind, counter.Scope, counter.Year));
    if (!take)
        return last->RowCount() > 0 ? last->Value(0, "Nr").toInt() : 1;
    // Those who wait for a new row deadlock when it is rolled back, so the first to come queue at the kind instead.
    if (last->RowCount() == 0)
        connection.Execute({"SELECT 1 FROM operdoc WHERE rodzaj = ? FOR UPDATE", counter.Kind});
    connection.Execute("INSERT INTO " + table +
                       TSqlText(" (Rodzaj, Magazyn, Rok, Nr) VALUES (?, ?, ?, LAST_INSERT_ID(1)) "
                                "ON DUPLICATE KEY UPDATE Nr = LAST_INSERT_ID(Nr + 1)",
                                counter.Kind, counter.Scope, counter.Year));
    return int(connection.LastInsertId());
}

/// Has "undo" run on the field's present record if the save that is going on fails.
static void WhenNumberGoesBack(TField *number, std::function<void(TField *)> undo)
{
    const QPointer<TDataSet> rows = number->DataSet();
    TSaveScope::AfterRollback(*SqlWork->GetConnection(), [=, name = number->FieldName(), row = rows->Bookmark()] {
        if (!rows || !rows->Active())
            return;
        if (rows->Bookmark() == row)
            return undo(rows->FieldByName(name));
        const TDataSetPosition position(rows);
        if (rows->BookmarkValid(row)) {
            rows->GotoBookmark(row);
            undo(rows->FieldByName(name));
        }
    });
}

void EnterDrawnNumber(TField *number, const QString &text)
{
    TFieldRef(number).Assign(text);
    WhenNumberGoesBack(number, [](TField *field) {
        const bool posted = !field->DataSet()->IsEditing();
        TFieldRef(field).Assign(QString(""));
        if (posted)
            field->DataSet()->Post();
    });
}

/// The server has it already: it is no change that waits for a save.
static void ShowStoredNumber(TField *number, const QString &text)
{
    auto *const rows = qobject_cast<TClientDataSet *>(number->DataSet());
    if (!rows || rows->IsEditing())
        return EnterDrawnNumber(number, text);
    rows->MarkRow(number->FieldName(), text);
    WhenNumberGoesBack(number, [rows](TField *field) { rows->MarkRow(field->FieldName(), QString("")); });
}

int NumberSavedRecord(TField *number, const TNumberedTable &table, bool show, const std::function<TDocNumber()> &draw)
{
    if (!number || !number->DataSet() || !number->AsString().isEmpty())
        return NotNumbered;
    const TSqlText name = TSqlText::Name(table.Name), column = TSqlText::Name(number->FieldName());
    const TSqlText where = " WHERE " + TSqlText::Name(table.KeyField) + " = " +
                           TSqlText::Value(number->DataSet()->FieldByName(table.KeyField)->Value());
    TSaveScope save(*SqlWork->GetConnection());
    const QVariantList stored = SqlWork->GetRowValues("SELECT " + column + " FROM " + name + where + " FOR UPDATE");
    TDocNumber given{.Text = stored.value(0).toString()};
    if (given.Text.isEmpty()) {
        given = draw();
        SqlWork->ExecSQL("UPDATE " + name + " SET " + column + " = " + TSqlText::Value(given.Text) + where);
    }
    if (show)
        stored.isEmpty() ? EnterDrawnNumber(number, given.Text) : ShowStoredNumber(number, given.Text);
    save.Commit();
    return given.Sequence;
}
