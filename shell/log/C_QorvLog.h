#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// What users did, newest first: everything, or what concerns one record.
class TShellLog : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    using TClientDataSetBrowseShell::TClientDataSetBrowseShell;

    /// The key of the record; empty for all.
    QString GUIDLink;
    /// The place that shows the log.
    int ShownBy = 0;

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText PrepareBaseSQL() override;
};
