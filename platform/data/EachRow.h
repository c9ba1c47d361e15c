#pragma once

#include <QVariant>

#include <functional>

class TDataSet;

// Whoever sees a table may have sorted and filtered it by what the program is about to change. So the program goes
// through its rows, and to one of them, in these ways alone. A closed table has no rows.

/// Goes through the rows shown now, in the order they have now, whatever the work does to their order, filter or
/// number. Each is current in its turn and posted after it; controls stand still. The cursor returns to its row, or to
/// the nearest one left. An error ends it, and the row at which it was raised stays as it was.
void ForEachRow(TDataSet &rows, const std::function<void()> &work);
/// Deletes the rows with these bookmarks, wherever they stand by then. The cursor returns to its row if that stays.
void DeleteRows(TDataSet &rows, const QStringList &bookmarks, const std::function<void()> &remove = {});
/// To read only: the fields show each row in turn, while nothing moves and nothing is posted.
void ReadEachRow(const TDataSet &rows, const std::function<void()> &read);
/// Changes the current row and goes to the one that stood below it, wherever the change has put either. The last row
/// stays current.
void ChangeAndGoOn(TDataSet &rows, const std::function<void()> &change);
/// Goes to the first row for which it is true; false when there is none.
bool LocateRow(TDataSet &rows, const std::function<bool()> &isIt);
/// Goes to a row that must be there, as TDataSet::Locate does. People's own filters give way to it, and without it
/// EDatabaseError is raised.
void GotoRow(TDataSet &rows, const QString &fields, const QVariant &values);
