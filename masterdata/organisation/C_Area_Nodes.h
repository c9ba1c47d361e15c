#pragma once

#include "framework/data/TJClientDataSet.h"
#include "masterdata/trees/C_TreeNodes.h"

/// The bonuses of places in the accounting year, a column for each month. The server keeps them by month and hands them
/// out as a table of the session's own.
class TShellErp_Area_NodesExt : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellErp_Area_NodesExt();

    // Rows with twelve bonuses of nothing, for places that have none yet.
    void AddPlace(const QVariant &place);
    void AddAllPlaces();
    /// At once, whatever else has been changed.
    void RemoveCurrent();
    void CopyMonth(int from, int to);

protected:
    TSqlText GetPreOpenSQL() override;
    void ApplyRecord() override;
};
