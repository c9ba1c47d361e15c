#pragma once

#include <QTreeWidget>

/// The desktop's picture for files with that ending.
QIcon GetExtensionIcon(const QString &extension);

/// Files on the disk with their pictures, sizes and types.
class TFRFileCntr : public QTreeWidget
{
public:
    TFRFileCntr();

    /// Shows these files and no others.
    void ShowFiles(const QStringList &paths);
    /// Empty for none.
    QString CurrentFile() const;
};
