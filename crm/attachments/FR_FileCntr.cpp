#include "FR_FileCntr.h"

#include <QMimeDatabase>

QIcon GetExtensionIcon(const QString &extension)
{
    static QHash<QString, QIcon> known;
    QIcon &icon = known[extension.toLower()];
    if (icon.isNull()) {
        const QMimeType type = QMimeDatabase().mimeTypeForFile("plik" + extension, QMimeDatabase::MatchExtension);
        icon = QIcon::fromTheme(type.iconName(), QIcon::fromTheme(type.genericIconName(), QIcon::fromTheme("unknown")));
    }
    return icon;
}

TFRFileCntr::TFRFileCntr()
{
    setHeaderLabels({"Plik", "Rozmiar", "Typ"});
    setRootIsDecorated(false);
    header()->setSectionResizeMode(QHeaderView::ResizeToContents);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    setFixedHeight(fontMetrics().height() * 7);
}

void TFRFileCntr::ShowFiles(const QStringList &paths)
{
    clear();
    for (const QString &path : paths) {
        const QFileInfo file(path);
        auto *const item = new QTreeWidgetItem(
            this, {file.fileName(), QLocale().formattedDataSize(file.size(), 0, QLocale::DataSizeSIFormat),
                   QMimeDatabase().mimeTypeForFile(file).comment()});
        item->setIcon(0, GetExtensionIcon(u'.' + file.suffix()));
        item->setToolTip(0, path);
    }
    setCurrentItem(topLevelItem(0));
}

QString TFRFileCntr::CurrentFile() const
{
    return currentItem() ? currentItem()->toolTip(0) : QString();
}
