#pragma once

#include <QJsonDocument>
#include <QJsonObject>
#include <QSslConfiguration>
#include <QTemporaryDir>

#include "TTestServer.h"
#include "platform/data/TSqlText.h"

/// A real SMTP server on this machine, whose certificate the program trusts while it runs.
class TTestMailServer
{
public:
    static constexpr char Password[] = "Tajne 'hasło'";

    explicit TTestMailServer(const QString &mode = "starttls")
    {
        TTestServer::Instance().Administer("DELETE FROM user_account");
        const QString database = QFileInfo(QCoreApplication::applicationDirPath() + "/database").canonicalFilePath();
        FServer.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        FServer.start(database + "/../tests/support/smtp_server.py", {FFolder.path(), mode});
        EXPECT_TRUE(FServer.waitForReadyRead(60'000));
        Port = FServer.readLine().trimmed().toInt();
        QSslConfiguration trusting = FFormer;
        trusting.addCaCertificates(FFolder.filePath("cert.pem"));
        QSslConfiguration::setDefaultConfiguration(trusting);
    }
    ~TTestMailServer()
    {
        Distrust();
        FServer.closeWriteChannel();
        FServer.waitForFinished();
    }

    void Distrust() { QSslConfiguration::setDefaultConfiguration(FFormer); }
    /// An account on this server, of a person, a group or "ALL" for the company.
    void AddSender(const QString &address, const QString &owner = "ALL", const QString &description = "") const
    {
        const TTestServer &company = TTestServer::Instance();
        company.Administer(
            {"REPLACE INTO servers (GUID, serverName, serverPort) VALUES (?, 'localhost', ?)", address, Port});
        company.Administer(
            {"REPLACE INTO user_account (GUID, RecType, mail, login, ServerGUID, osobaGUID, opis, haslo) "
             "VALUES (?, 10, ?, ?, ?, ?, ?, ?)",
             address, address, address, address, owner, description, company.Sealed(Password)});
    }
    /// What has arrived since the last call: "envelope", "head", "body", and "files" with their MD5 by name.
    QList<QJsonObject> Take() const
    {
        QList<QJsonObject> letters;
        for (const QFileInfo &name : QDir(FFolder.path()).entryInfoList({"*.json"})) {
            QFile file(name.filePath());
            file.open(QIODevice::ReadOnly);
            letters += QJsonDocument::fromJson(file.readAll()).object();
            file.remove();
        }
        return letters;
    }

    int Port = 0;

private:
    const QSslConfiguration FFormer = QSslConfiguration::defaultConfiguration();
    QTemporaryDir FFolder;
    QProcess FServer;
};
