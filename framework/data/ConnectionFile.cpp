#include "ConnectionFile.h"

QList<TNamedConnection> ReadConnectionFile(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QFile::ReadOnly | QFile::Text))
        throw EError(QStringLiteral("Nie można odczytać pliku połączeń %1: %2").arg(fileName, file.errorString()));
    QList<TNamedConnection> connections;
    for (const QString &text : QString::fromUtf8(file.readAll()).split(u'\n')) {
        const QString line = text.trimmed();
        if (line.startsWith(u'[') && line.endsWith(u']')) {
            connections += {line.mid(1, line.size() - 2), {}};
            continue;
        }
        if (connections.isEmpty())
            continue;
        TConnectionParams &params = connections.back().Params;
        const QString name = line.section(u'=', 0, 0).trimmed().toLower(), value = line.section(u'=', 1).trimmed();
        if (name == u"hostname")
            params.HostName = value;
        else if (name == u"port")
            params.Port = value.toInt();
        else if (name == u"socket")
            params.Socket = value;
        else if (name == u"database")
            params.Database = value;
        else if (name == u"sslca" && !value.isEmpty())
            params.SslCa = QFileInfo(fileName).dir().absoluteFilePath(value);
    }
    return connections;
}
