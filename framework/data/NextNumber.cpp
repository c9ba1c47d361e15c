#include "NextNumber.h"

#include "SqlWork.h"
#include "TDBAppShellModify.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/HiddenRows.h"
#include "platform/data/TSQLDataSet.h"

static void VisitAll(const TDataSet &rows, const std::function<void(int row)> &visit)
{
    for (int row = 0; row < rows.RecordCount(); ++row)
        visit(row);
    for (const int row : HiddenRows(rows))
        visit(row);
}

int NextNumber(const TDataSet &rows, const QString &column, const std::function<bool(int row)> &isOfKind)
{
    const TField *const number = rows[column];
    int last = 0;
    VisitAll(rows, [&](int row) {
        if (!isOfKind || isOfKind(row))
            last = std::max(last, rows.ValueAt(row, number).toInt());
    });
    return last + 1;
}

void GiveWayToAdded(TDBAppShellModify &shell, const QString &column, const QString &name, int step, const QString &kind)
{
    TClientDataSet &rows = *shell.GetDataSet();
    QSet<QString> known;
    bool adds = false;
    rows.ForEachChange([&](TUpdateStatus status) {
        known += shell.KeyValueAsString(); // also of what was deleted here
        adds |= status == usInserted;
    });
    if (!adds)
        return;
    VisitAll(rows, [&](int row) { known += rows.ValueAt(row, rows[shell.KeyFieldName]).toString(); });
    const auto kindOf = [&](const TDataSet &row) { return kind.isEmpty() ? 0 : row[kind]->AsInteger(); };
    QMap<int, QList<int>> taken; // by kind
    QStringList added;
    const auto saved = SqlWork->OpenQuery(rows.CommandText());
    for (; !saved->Eof(); saved->Next())
        if (!known.contains((*saved)[shell.KeyFieldName]->AsString())) {
            taken[kindOf(*saved)] += (*saved)[column]->AsInteger();
            added += (*saved)[column]->AsString() + ' ' + (*saved)[name]->AsString();
        }
    if (added.isEmpty())
        return;
    rows.RefreshAllRows(rows.CommandText(), shell.KeyFieldName);
    ForEachRow(rows, [&] {
        const QList<int> his = taken.value(kindOf(rows));
        if (rows.UpdateStatus() != usInserted || his.isEmpty())
            return;
        const auto [first, last] = std::ranges::minmax(his);
        if (const int number = rows[column]->AsInteger(); number >= first) {
            rows.Edit();
            rows[column]->SetValue(number + ((last - first) / step + 1) * step);
        }
    });
    throw EError(
        QString("Ktoś inny dodał tu tymczasem: %1. Zmian nie zapisano.\nTwoje nowe pozycje stoją teraz za nimi. "
                "Sprawdź, czy nic się nie powtarza, i zapisz ponownie.")
            .arg(added.join(", ")));
}
