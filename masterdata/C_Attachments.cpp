#include "C_Attachments.h"

#include "framework/data/IDBPlacesPersistant.h"
#include "shell/places/SysIds.h"

bool CanSeeAttachments()
{
    return TPlaces::CanOpen(siDokumenty);
}

void ShowAttachments(const QString &table, const QString &key)
{
    TPlaces::Place(siDokumenty)->Browse(QVariantMap{{"Tabela", table}, {"Klucz", key}});
}

void AttachFiles(const QString &table, const QString &key, const QStringList &files)
{
    TPlaces::Place(siDokumenty)
        ->ModifyItem({}, omNew, QVariantMap{{"Tabela", table}, {"Klucz", key}, {"Pliki", files}});
}
