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

void TAddedMeanwhile::RowBegins()
{
    bool isAdding = false;
    FShell.GetDataSet()->ForEachChange([&](TUpdateStatus status) { isAdding |= status == usInserted; });
    if (!isAdding)
        RememberRows();
}

void TAddedMeanwhile::RememberRows()
{
    const TDataSet &rows = *FShell.GetDataSet();
    FKnown.clear();
    VisitAll(rows, [&](int row) { FKnown += rows.ValueAt(row, rows[FShell.KeyFieldName]).toString(); });
}

QString TAddedMeanwhile::GiveWay()
{
    TClientDataSet &rows = *FShell.GetDataSet();
    QSet<QString> known = FKnown;
    bool adds = false;
    rows.ForEachChange([&](TUpdateStatus status) {
        if (status == usDeleted)
            known += FShell.KeyValueAsString();
        adds |= status == usInserted;
    });
    if (!adds)
        return {};
    const auto kindOf = [&](const TDataSet &row) { return FKind.isEmpty() ? 0 : row[FKind]->AsInteger(); };
    QMap<int, QList<int>> taken; // by kind
    QStringList added;
    const auto saved = SqlWork->OpenQuery(rows.CommandText());
    for (; !saved->Eof(); saved->Next())
        if (!known.contains((*saved)[FShell.KeyFieldName]->AsString())) {
            taken[kindOf(*saved)] += (*saved)[FColumn]->AsInteger();
            added += (*saved)[FColumn]->AsString() + ' ' + (*saved)[FName]->AsString();
        }
    if (added.isEmpty())
        return {};
    rows.RefreshAllRows(rows.CommandText(), FShell.KeyFieldName);
    const QStringList overtaken = rows.TakeOvertaken(); // the next save finds no conflict any more
    RememberRows();
    ForEachRow(rows, [&] {
        const QList<int> his = taken.value(kindOf(rows));
        if (rows.UpdateStatus() != usInserted || his.isEmpty())
            return;
        const auto [first, last] = std::ranges::minmax(his);
        if (const int number = rows[FColumn]->AsInteger(); number >= first) {
            rows.Edit();
            rows[FColumn]->SetValue(number + ((last - first) / FStep + 1) * FStep);
        }
    });
    return QString("Ktoś inny dodał tu tymczasem: %1. Zmian nie zapisano.\nTwoje nowe pozycje stoją teraz za nimi. "
                   "Sprawdź, czy nic się nie powtarza, i zapisz ponownie.")
               .arg(added.join(", ")) +
           (overtaken.isEmpty()
                ? QString()
                : "\n\nZmienił też to, co tu wpisano. Zapis zastąpi jego zmiany:\n" + overtaken.join('\n'));
}
