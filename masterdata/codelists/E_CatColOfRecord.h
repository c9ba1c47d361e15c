#pragma once

#include <QString>

class TDataSet;

/// The categories of a record: which value it has in each of the columns that the company uses. The record is edited
/// and posted; fields are their names with ";" between. True when the user ended with OK.
bool EditRecordCatCols(int type, TDataSet &record, const QString &fields = "katcol0;katcol1;katcol2;katcol3;katcol4");
