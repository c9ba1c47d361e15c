#pragma once

#include "framework/grids/IDBExport.h"

/// The export that every list of the program uses.
class TDIDBExport : public IDBExport
{
public:
    bool Run(const TExportedRows &rows) override;
    bool RunAs(const TExportedRows &rows, TExportType type, bool mayBeViewed) override;
    void Execute(const TExportedRows &rows, TExportType type, const QString &fileName) override;

private:
    QString FFolder; // of the last file
};
