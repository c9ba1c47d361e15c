#include "TInstances.h"

#include "framework/props/JClasses.h"
#include "platform/data/TSQLConnection.h"

#include <QCryptographicHash>
#include <QLocalSocket>

static constexpr int Patience = 500; // milliseconds
static const QByteArray CloseYourself = "close";

TInstances::TInstances()
{
    FServer.setSocketOptions(QLocalServer::UserAccessOption);
    QObject::connect(&FServer, &QLocalServer::newConnection, &FServer, [this] { Answer(); });
}

void TInstances::Join(const QString &user, const TConnectionParams &database)
{
    const QByteArray whose =
        QStringList{user, database.HostName, QString::number(database.Port), database.Socket, database.Database}
            .join(u'\n')
            .toUtf8();
    const QString name =
        QStringLiteral("verolan-") +
        QString::fromLatin1(QCryptographicHash::hash(whose, QCryptographicHash::Sha256).toHex().left(20));
    QLocalSocket earlier;
    earlier.connectToServer(name);
    if (earlier.waitForConnected(Patience) &&
        DBScreenApp->AskYesNo(QStringLiteral("Znaleziono uruchomiony proces aplikacji %1!\n"
                                             "Czy usunąć z pamięci wcześniejszą instancję?")
                                  .arg(QFileInfo(QCoreApplication::applicationFilePath()).fileName()),
                              false)) {
        earlier.write(CloseYourself);
        earlier.waitForBytesWritten(Patience);
    }
    FServer.close();
    QLocalServer::removeServer(name);
    FServer.listen(name);
}

/// Politely: windows with unsaved edits have their say.
void TInstances::Answer()
{
    QLocalSocket *const later = FServer.nextPendingConnection();
    QObject::connect(later, &QLocalSocket::disconnected, later, &QObject::deleteLater);
    QObject::connect(later, &QLocalSocket::readyRead, later, [later] {
        if (later->readAll() == CloseYourself)
            AppSupport->Terminate();
    });
}
