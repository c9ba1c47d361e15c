#include "TProfileStored.h"

#include <QSaveFile>

#include "platform/data/EError.h"

void TProfileStored::SaveToFile(const QString &fileName)
{
    QSaveFile file(fileName);
    const QByteArray text = GetPropsText().toUtf8();
    if (!file.open(QIODevice::WriteOnly) || file.write(text) != text.size() || !file.commit())
        throw EError(QStringLiteral("Nie zapisano pliku \"%1\": %2").arg(fileName, file.errorString()));
}

void TProfileStored::LoadFromFile(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        throw EError(QStringLiteral("Nie odczytano pliku \"%1\": %2").arg(fileName, file.errorString()));
    SetPropsText(QString::fromUtf8(file.readAll()));
}
