#include "C_Register.h"

#include "C_FirstKeys.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/data/JSql.h"
#include "framework/data/SeenFields.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IEventLog.h"
#include "masterdata/AccountingYear.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/codelists/E_CatColOfRecord.h"
#include "platform/data/TSqlClauses.h"
#include "platform/forms/Later.h"

TSqlText KeysInOrder(const TSqlText &rows, const QString &alias, const QString &order, const QStringList &columns)
{
    QList<TSqlText> terms;
    for (const QString &term : order.split(u';')) {
        const QString column = term.section(u' ', 0, 0);
        if (!columns.contains(column, Qt::CaseInsensitive))
            return {};
        terms += TSqlText::Name(alias + u'.' + column) + (term.endsWith(" DESC") ? " DESC" : "");
    }
    TSqlClauses keys(rows);
    keys.SetBody(scSelect, TSqlText::Name(alias + ".GUID"));
    keys.SetBody(scOrderBy, TSqlText::Joined(terms, ", "));
    return keys.Joined();
}

// Columns

/// Each row tells whether it was read with all columns, and forgets it when it is read again without them.
static const char *const IsWhole = "IsWhole";

void TColumnsOnDemand::AddRareColumns(const std::vector<TRareColumn> &columns)
{
    for (TRareColumn rare : columns) {
        const QString name = rare.Column.Item.FieldName;
        FList.FieldDefs()[name] = rare.Column.Hidden();
        if (ReadsOwnOnDemand && rare.Expression.IsEmpty()) {
            FOwn += name;
            rare.Expression = TSqlText::Name(FList.TableAlias + '.' + name);
        }
        ReadOnDemand(name, rare.Expression);
    }
}

void TColumnsOnDemand::ReadOnDemand(const QString &name, const TSqlText &expression)
{
    TFieldDefsCollection &columns = FList.FieldDefs();
    if (!columns.FindFieldDef(IsWhole))
        columns[IsWhole] = Unseen(IsWhole).Optional();
    TFieldDefsItem &column = columns[name];
    if (!expression.IsEmpty() && column.Visible)
        FGathered += name;
    else if (!expression.IsEmpty()) // the record's window shows hidden columns too
        column.OnGetText = [this, name, own = column.OnGetText](TField *field, QString &text, bool display) {
            const TField *const whole = field->DataSet()->FindField(IsWhole);
            if (whole && whole->AsInteger() == 0 && !FGathered.contains(name))
                text = "(włącz tę kolumnę)";
            else if (own)
                own(field, text, display);
        };
    FRare.emplace_back(name, expression);
}

void TColumnsOnDemand::SetRareExpression(const QString &name, const TSqlText &expression)
{
    for (auto &[column, old] : FRare)
        if (column == name)
            old = expression;
}

/// The column has the same type, whether it is read or not.
TSqlText TColumnsOnDemand::ColumnSQL(const QString &name, const TSqlText &expression, bool read) const
{
    const bool wanted = read && !FList.FieldDefs()[name].IsForbidden();
    if (FOwn.contains(name))
        return TSqlText::Name((wanted ? FList.TableAlias : "Unread") + '.' + name);
    return (wanted ? "IF(TRUE, " : "IF(FALSE, ") + expression + ", NULL) AS " + TSqlText::Name(name);
}

TSqlText TColumnsOnDemand::RareColumnsSQL() const
{
    TSqlText columns;
    for (const auto &[name, expression] : FRare)
        columns += ", " + (expression.IsEmpty() ? TSqlText::Name(FList.TableAlias + '.' + name)
                                                : ColumnSQL(name, expression, IsRead(name)));
    return columns + IsWholeSQL();
}

TSqlText TColumnsOnDemand::IsWholeSQL() const
{
    return TSqlText(FReadsWhole ? ", 1 AS " : ", 0 AS ") + IsWhole;
}

bool TColumnsOnDemand::ReadShownColumns(const QStringList &groups)
{
    if (!FList.FindField(IsWhole))
        return false;
    const auto before = FGathered.size();
    for (const auto &[name, expression] : FRare)
        if (!expression.IsEmpty() && (FList.FieldByName(name)->Visible() || groups.contains(name, Qt::CaseInsensitive)))
            FGathered += name;
    if (FGathered.size() == before)
        return false;
    FList.ReopenKeepPosition();
    return true;
}

/// Somebody copies a few rows, or sorts all.
void TColumnsOnDemand::ReadColumns(const QStringList &names, const QStringList &rows)
{
    const TField *const isWhole = FList.FindField(IsWhole);
    if (!isWhole)
        return;
    QSet<QString> missing;
    for (const auto &[name, expression] : FRare)
        if (!expression.IsEmpty() && names.contains(name, Qt::CaseInsensitive) && !FGathered.contains(name) &&
            !IsNeverVisible(*FList.FieldByName(name)))
            missing += name;
    if (missing.isEmpty())
        return;
    if (rows.isEmpty() || FList.TableAlias.isEmpty()) { // its keys are no column of a table
        FGathered += missing;
        return FList.ReopenKeepPosition();
    }
    TDataSet &list = *FList.GetDataSet();
    const QString key = FList.KeyFieldName;
    const QSet<QString> wanted(rows.begin(), rows.end());
    QVariantList keys;
    for (int row = 0; row < list.RecordCount(); ++row)
        if (wanted.contains(list.BookmarkAt(row)) && list.ValueAt(row, isWhole).toInt() == 0)
            keys += list.ValueAt(row, list[key]);
    if (keys.isEmpty())
        return;
    const QScopedValueRollback whole(FReadsWhole, true);
    QList<TSqlText> columns{TSqlText::Name(key), IsWhole};
    for (const auto &[name, expression] : FRare)
        if (!expression.IsEmpty())
            columns += TSqlText::Name(name);
    const TSqlText some =
        AddSQLWhere(CurrentSQL(), TSqlText::Name(FList.TableAlias + '.' + key) + TSqlText(" IN (?)", keys));
    FList.GetDataSet()->RefreshRows("SELECT " + TSqlText::Joined(columns, ", ") + " FROM (" + some + ") W", key, keys);
}

void TColumnsOnDemand::FollowColumnsOf(TFGridList &list)
{
    const auto read = [this, &list] {
        Later(&list, [=, this, &list] { ReadShownColumns(list.GL()->Model()->Groups()); });
    };
    QObject::connect(list.GL()->horizontalHeader(), &QHeaderView::sectionCountChanged, &list, read);
    QObject::connect(list.GL()->Model(), &QAbstractItemModel::modelReset, &list, read);
}

void TRegisterShell::NameCategoryColumns(int type)
{
    constexpr int categories = 5;
    for (int column = 0; column < categories; ++column)
        if (const QString name = DSlownPierw->GetCatColName(type, column); !name.isEmpty())
            FieldByName(QString("katcol%1").arg(column))->SetDisplayLabel(name);
}

// Many at once

int TRegisterShell::BulkUpdateField(const QVariantList &keys, const QString &column, const QVariant &value,
                                    const QString &logText)
{
    const TSqlText update = "UPDATE " + TSqlText::Name(GetMainTableName()) + " SET " + TSqlText::Name(column) + " = " +
                            TSqlText::Value(value) + " WHERE " + TSqlText::Name(KeyFieldName);
    BulkChange(
        keys, [&](const QVariantList &some) { return update + " IN (" + TSqlText::List(some) + ")"; }, logText);
    return int(keys.size());
}

void TRegisterShell::BulkChange(const QVariantList &keys,
                                const std::function<TSqlText(const QVariantList &some)> &statement,
                                const QString &logText)
{
    constexpr int atOnce = 200;
    {
        DBScreenApp->ProgressStart(akCopyFiles, "Ustawiam wartości...Proszę czekać");
        const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
        DBScreenApp->ProgressSetRange(0, int(keys.size()));
        const QString table = GetMainTableName();
        TSaveScope save(*SqlWork->GetConnection());
        for (int done = 0; done < keys.size(); done += atOnce) {
            const QVariantList some = keys.mid(done, atOnce);
            DBScreenApp->ProgressSetPosition(
                done, QString("Ustawiam wartości...\n%1 %2 z %3").arg(FRecordName).arg(done + 1).arg(keys.size()));
            SqlWork->ExecSQL(statement(some));
            for (const QVariant &key : some)
                if (EventLog)
                    EventLog->WriteText(FPlace, 2, "Ustawienie hurtowe: " + logText, table, key.toString());
        }
        save.Commit();
    }
    TPlaces::Place(FPlace)->RefreshRows(keys);
}

// What they have in common

TColumnDef IsSet(const QString &name, const QString &label)
{
    return Col(name, label).Align(taLeftJustify).OnGetText([](TField *field, QString &text, bool) {
        text = field->AsInteger() != 0 ? "Tak" : "Nie";
    });
}

TSqlText CategoryValuesOf(int type, int column)
{
    return {" FROM katcols WHERE typ = ? AND colnr = ? AND rok IN (0, ?)", type, column + 1, AccountingYear()};
}

TRareColumn CategoryColumn(int type, const QString &alias, int column)
{
    const QString name = QString("katcol%1").arg(column);
    return {Col(name, QString("Kategoria kolumnowa %1").arg(column + 1), 16),
            "(SELECT valuex" + CategoryValuesOf(type, column) + " AND klucz = " + TSqlText::Name(alias + '.' + name) +
                " ORDER BY rok DESC LIMIT 1)"};
}

QList<std::pair<QString, QVariant>> AskCategories(int type)
{
    const auto values =
        SqlWork->OpenClientDataSet("SELECT 0 AS katcol0, 0 AS katcol1, 0 AS katcol2, 0 AS katcol3, 0 AS katcol4");
    QList<std::pair<QString, QVariant>> chosen;
    if (EditRecordCatCols(type, *values))
        for (const TField *const column : values->Fields())
            if (column->AsInteger() != 0)
                chosen.emplace_back(column->FieldName(), column->Value());
    return chosen;
}

TFilterItem Among(TFilterItem filter, const TSqlText &rows)
{
    filter.OnCustomSQLStatement = [rows](const TFilterItem &item, TSqlText &condition) {
        if (!condition.IsEmpty())
            condition = (item.Neg ? "NOT EXISTS (SELECT 1 FROM " : "EXISTS (SELECT 1 FROM ") + rows +
                        (item.Neg ? " AND NOT (" : " AND (") + condition + "))";
    };
    return filter;
}

TFilterItem InTree(TFilterItem filter, int place)
{
    filter.OnCustomSettings = [place](TFilterItem &item) { TPlaces::Place(place)->Choose(item.ValueDown); };
    return filter;
}

TFilterItem NumberFilter(const QString &field, const QString &label, const TSqlText &names)
{
    return Filter(field, label).Type(ftInteger).Flags({ffEqu, ffIN}).LookUp("idn", "nazwa", names);
}

TFilterItem CodeFilter(const QString &field, const QString &label, const char *dictionary)
{
    return NumberFilter(field, label,
                        {"SELECT CAST(`Value` AS SIGNED) AS idn, DisplayValue AS nazwa FROM slowniki_pierwotne "
                         "WHERE Slownik_GUID = ? ORDER BY idn",
                         dictionary});
}

TFilterItem CategoryFilter(int type, const QString &alias, int column)
{
    return NumberFilter(QString("%1.katcol%2").arg(alias).arg(column),
                        QString("Kategoria kolumnowa %1").arg(column + 1),
                        "SELECT klucz AS idn, valuex AS nazwa" + CategoryValuesOf(type, column) + " ORDER BY valuex");
}
