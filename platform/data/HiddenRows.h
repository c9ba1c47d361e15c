#pragma once

#include <QList>

class TDataSet;

/// The rows that a dataset's filter hides, as numbers by which they are read like those shown: by ValueAt, ReadRow and
/// TClientDataSet::AggregateOf. They lie below -1.
QList<int> HiddenRows(const TDataSet &dataSet);

/// Told through the dataset (TDataLink::Notified) by whoever is about to work with all its rows: lists drop the filters
/// by which people have narrowed them.
constexpr int ShowHiddenRows = 2003;

/// Told in the same way when rows have been read beside those that were there. A filter that was made of the values
/// seen until then may hide them.
constexpr int RowsMerged = 2004;
