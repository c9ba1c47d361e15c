#pragma once

#include <QTemporaryDir>

/// The database of another maker's program, as a file of SQLite that lives as long as this. Source() is what the
/// program's settings would name.
class TTestOutsideFile
{
public:
    QString Source() const { return "DRIVER=SQLite3;FKSupport=1;Database=" + FFolder.filePath("outside.db"); }

private:
    const QTemporaryDir FFolder;
};
