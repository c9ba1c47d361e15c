#pragma once

#include "TSQD.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/data/TJClientDataSet.h"

/// Runs a saved query as often as its list is opened: asks for its parameters, prepares, reads, and cleans up whatever
/// has happened in between.
class TShellSQD : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    explicit TShellSQD(TSQD &definition) : FDefinition(definition) {}

protected:
    TSqlText PrepareBaseSQL() override;
    void OpenData() override;

private:
    TParams Bound() const;
    void Run(const QStringList &scripts);

    TSQD &FDefinition;
};

/// A saved query with the rows it has read.
class TSqdbExecutorPresenter
{
public:
    explicit TSqdbExecutorPresenter(const QString &fileName);

    const QString &GetTitle() const { return Definition.Properties.Title; }
    bool HasPivot() const { return Definition.ViewDimCollection.Count() > 0; }

    TSQD Definition;
    TBroxSQLClientDataSet Rows;
    TShellSQD Shell{Definition};
};
