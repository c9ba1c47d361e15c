#pragma once

#include "DataSource.h"

/// The database of another maker's program, as a file of SQLite that lives as long as this. Source() is what the
/// program's settings would name.
class TTestOutsideFile
{
public:
    QString Source() const { return FSource; }

private:
    const QTemporaryDir FFolder;
    const QString FSource = DataSource("DRIVER=SQLite3\nFKSupport=1\nDatabase=" + FFolder.filePath("outside.db"));
};
