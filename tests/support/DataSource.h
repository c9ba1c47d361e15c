#pragma once

#include <QFile>
#include <QTemporaryDir>

/// This workstation's own files get one more ODBC data source, with what a connection string would say of it. Its name.
inline QString DataSource(const QString &attributes)
{
    static const QTemporaryDir folder;
    static int count = 0;
    const QString name = QString("test%1").arg(++count);
    QFile file(folder.filePath("odbc.ini"));
    if (!file.open(QFile::Append))
        qFatal("%s can't be written", qPrintable(file.fileName()));
    file.write(QString("[%1]\n%2\n\n").arg(name, QString(attributes).replace(u';', u'\n')).toUtf8());
    qputenv("ODBCINI", file.fileName().toLocal8Bit());
    return name;
}
