#pragma once

#include <QList>

class TDataSet;

/// The rows that a dataset's filter hides, as numbers by which they are read like those shown: by ValueAt, ReadRow and
/// TClientDataSet::AggregateOf. They lie below -1.
QList<int> HiddenRows(const TDataSet &dataSet);
