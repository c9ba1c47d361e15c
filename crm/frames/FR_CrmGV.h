#pragma once

#include <QSplitter>

class TFRDetalCrmAll;
class TFRGridView;
class TShlComsPersist;

/// A list of events, each on two lines, with the description and the log of the current one below it. Enter and a
/// double click open it.
class TFRCrmGV : public QSplitter
{
public:
    /// The columns are kept under that name. The events outlive it.
    TFRCrmGV(const QString &storedId, TShlComsPersist &events);

    /// The columns that it shows, for the shell.
    static void DescribeColumns(TShlComsPersist &events);
    TFRGridView *List() const { return FList; }
    /// To tick rows in.
    void SetCheckColumnVisible(bool visible);
    void SetDetailPanelVisible(bool visible);

private:
    TFRGridView *const FList;
    TFRDetalCrmAll *FDetails;
};
