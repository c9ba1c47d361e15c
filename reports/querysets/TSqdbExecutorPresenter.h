#pragma once

#include "TSQD.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/filters/TFilterConteners.h"

/// What leaves out the rows that the user may not see, by the column it is about. A query calls it by its name, such as
/// {Magazyny p.magazyn}; the areas know which there are.
using TQueryCondition = std::function<TSqlText(const QString &column)>;
QHash<QString, TQueryCondition> &QueryConditions();

/// Runs a saved query as often as its list is opened: prepares, reads, and cleans up whatever has happened in between.
class TShellSQD : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellSQD(TSQD &definition, TFilterConteners &filters) : FDefinition(definition), FFilters(filters) {}

    /// Asks for the parameters again; the answers given last are proposed.
    void RunAgain();

protected:
    TSqlText PrepareBaseSQL() override;
    void OpenData() override;
    void CreateExtraFields() override;

private:
    bool AskParams();
    bool AskFilterParams();
    TParams Bound() const;
    void Run(const QStringList &scripts);

    TSQD &FDefinition;
    TFilterConteners &FFilters;
    bool FAsked = false;
};

/// A saved query with the rows it has read.
class TSqdbExecutorPresenter
{
public:
    explicit TSqdbExecutorPresenter(const QString &fileName);
    /// A query set runs any statement, whatever the user's rights. So only administrators open files from outside the
    /// folder of reports; for others this raises.
    static void CheckMayRun(const QString &fileName);

    const QString &GetTitle() const { return Definition.Properties.Title; }
    bool HasPivot() const { return Definition.ViewDimCollection.Count() > 0; }
    bool IsReadOnly() const { return Definition.Properties.SQBReadOnly; }
    /// With the answers and filters set last.
    void SaveToFile(const QString &fileName);

    TSQD Definition;
    TFilterConteners Filters;
    TBroxSQLClientDataSet Rows;
    TShellSQD Shell{Definition, Filters};
};
