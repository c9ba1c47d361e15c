#include "EachRow.h"

#include "EError.h"
#include "HiddenRows.h"
#include "TDataSetPrivate.h"

void TRowView::VisitAll(TDataSet &dataSet, const std::function<void()> &work)
{
    TDataSet::TPrivate &d = *dataSet.D;
    const std::shared_ptr<TRowStore> store = d.Store;
    const QList<TRowId> rows = d.View->Rows();
    const int start = d.Row;
    const TRowId outer = d.View->FVisited; // of a walk that this one is part of
    std::exception_ptr error;
    const auto attempt = [&error](const auto &step) {
        try {
            step();
        } catch (...) {
            if (!error)
                error = std::current_exception();
        }
    };
    dataSet.DisableControls();
    attempt([&] {
        for (const TRowId row : rows) {
            if (d.Store != store)
                throw EDatabaseError(
                    QStringLiteral("Dane odczytano w tym czasie na nowo. Nie wszystkie pozycje zostały "
                                   "opracowane."));
            if (!store->Exists(row))
                continue;
            d.View->Visit(row);
            d.GoToRow(row);
            work();
            if (dataSet.Active())
                dataSet.CheckBrowseMode();
        }
    });
    if (error)
        attempt([&] { dataSet.Cancel(); });
    if (d.Store == store)
        attempt([&] {
            d.View->Visit(outer);
            d.GoToNearest(rows, start);
        });
    attempt([&] { dataSet.EnableControls(); });
    if (error)
        std::rethrow_exception(error);
}

int TRowView::FetchAll(const TDataSet &dataSet)
{
    dataSet.D->FetchAll();
    return dataSet.RecordCount();
}

void ForEachRow(TDataSet &rows, const std::function<void()> &work)
{
    if (!rows.Active())
        return;
    rows.CheckBrowseMode();
    TRowView::FetchAll(rows);
    TRowView::VisitAll(rows, work);
}

void DeleteRows(TDataSet &rows, const QStringList &bookmarks, const std::function<void()> &remove)
{
    const auto goBack = [&rows, &bookmarks, here = rows.Bookmark()] {
        if (!bookmarks.contains(here) && rows.BookmarkValid(here)) // he goes on where he stood
            rows.GotoBookmark(here);
    };
    try {
        for (const QString &row : bookmarks) {
            if (row != rows.Bookmark()) // what is being typed there need not be right any more
                rows.GotoBookmark(row);
            remove ? remove() : rows.Delete();
        }
    } catch (...) { // one may not go
        goBack();
        throw;
    }
    goBack();
}

void ReadEachRow(const TDataSet &rows, const std::function<void()> &read)
{
    for (int row = 0, count = TRowView::FetchAll(rows); row < count; ++row)
        rows.ReadRow(row, read);
}

void ChangeAndGoOn(TDataSet &rows, const std::function<void()> &change)
{
    const int below = rows.RecNo();
    const QString next = below < rows.RecordCount() ? rows.BookmarkAt(below) : QString();
    change();
    rows.CheckBrowseMode();
    if (!next.isEmpty() && rows.BookmarkValid(next))
        rows.GotoBookmark(next);
}

bool LocateRow(TDataSet &rows, const std::function<bool()> &isIt)
{
    for (int row = 0, count = TRowView::FetchAll(rows); row < count; ++row) {
        bool found = false;
        rows.ReadRow(row, [&] { found = isIt(); });
        if (found) {
            rows.SetRecNo(row + 1);
            return true;
        }
    }
    return false;
}

void GotoRow(TDataSet &rows, const QString &fields, const QVariant &values)
{
    if (rows.Locate(fields, values))
        return;
    rows.Notify(ShowHiddenRows);
    if (!rows.Locate(fields, values))
        throw EDatabaseError(QStringLiteral("Pozycji, której to dotyczy, nie ma już na liście."));
}
