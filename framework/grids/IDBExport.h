#pragma once

#include <QStringList>

class TDataSet;
class TDataSource;

/// Writes the rows of lists into files and onto the clipboard. Null while nobody does.
class IDBExport
{
public:
    virtual ~IDBExport() = default;

    /// Asks for format and file.
    virtual void ExportWithDialog(TDataSet *dataSet, TDataSource *source) = 0;
    virtual void CopySelectedRows(TDataSet *dataSet, const QStringList &bookmarks) = 0;
};

extern IDBExport *DBExport;
