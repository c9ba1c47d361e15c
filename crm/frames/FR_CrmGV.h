#pragma once

#include <QSplitter>

#include <functional>

class TFRDetalCrmAll;
class TFRGridView;
class TShlComsPersist;

/// Where Enter chooses nothing for a dialog. Behind a word that was not found it opens nothing.
void OpenByEnter(TFRGridView &list, const std::function<void()> &open);

/// A list of events, each on two lines, with the description and the log of the current one below it. A double click
/// opens it.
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
