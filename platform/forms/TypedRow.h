#pragma once

#include <QString>

class TDataSet;
class TDataSetModel;

/// The current row is a new one in which nothing was typed yet. It is none once its table is left.
bool IsNewAndEmpty(const TDataSet *rows);
/// Whether the current row has been typed anew since somebody came to it. It stands wherever its values have put it,
/// and the program may have posted it by now; for whoever types it is the last one all the same.
bool IsJustTyped(const TDataSetModel &rows);
/// He comes to it by a click, also when he had just typed it: now it is one among the others, unless it is still new.
void ComesToRow(TDataSetModel &rows);
/// He comes back to the new row in which he was interrupted.
void TypesOn(TDataSetModel &rows);
/// What people read who type on behind the last row.
QString NoRowFollows();
/// Why typing is held where only he knows which field he means.
QString NoFieldIsClear();
