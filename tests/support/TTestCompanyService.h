#pragma once

#include <QProcess>
#include <QSslKey>
#include <QSslServer>
#include <QTemporaryDir>

#include "masterdata/contractors/C_Nip24.h"

/// The service that knows companies, under a certificate of its own making for that name.
class TTestCompanyService : public QSslServer
{
public:
    explicit TTestCompanyService(const QString &name = "IP:127.0.0.1", bool trusted = true)
    {
        const QTemporaryDir folder;
        QProcess openssl;
        openssl.start("openssl", {"req", "-x509", "-newkey", "ec", "-pkeyopt", "ec_paramgen_curve:prime256v1", "-nodes",
                                  "-subj", "/CN=Rejestr", "-addext", "subjectAltName=" + name, "-keyout",
                                  folder.filePath("key"), "-out", folder.filePath("certificate")});
        EXPECT_TRUE(openssl.waitForFinished(-1));
        QFile key(folder.filePath("key"));
        EXPECT_TRUE(key.open(QIODevice::ReadOnly));
        QSslConfiguration own = FUsual, clients = FUsual;
        own.setLocalCertificateChain(QSslCertificate::fromPath(folder.filePath("certificate")));
        own.setPrivateKey(QSslKey(&key, QSsl::Ec));
        own.setPeerVerifyMode(QSslSocket::VerifyNone);
        setSslConfiguration(own);
        if (trusted)
            clients.setCaCertificates(own.localCertificateChain());
        QSslConfiguration::setDefaultConfiguration(clients);
        connect(this, &QTcpServer::pendingConnectionAvailable, this, [this] { Serve(*nextPendingConnection()); });
        EXPECT_TRUE(listen(QHostAddress::LocalHost));
        for (const auto &[setting, mode] : Modes())
            setting->Set(QString("https://127.0.0.1:%1/nip24/index.php?mode=%2").arg(serverPort()).arg(mode) +
                         "&nip=%s&OwnerApp=%s&IdSession=%s");
    }
    ~TTestCompanyService() override
    {
        QSslConfiguration::setDefaultConfiguration(FUsual);
        for (const auto &[setting, mode] : Modes())
            setting->Set("");
    }

    QByteArray Answer, Request;
    int Missing = 0;               // bytes that are announced and never come
    std::function<void()> Instead; // of answering

private:
    static QList<std::pair<const TSetting<QString> *, const char *>> Modes()
    {
        return {{&RegisterAddress, "KontrahInfo"},
                {&FullRegisterAddress, "KontrahInfoFullToDB"},
                {&NipStatusAddress, "NipStatus"},
                {&VIESAddress, "VIESData"}};
    }

    void Serve(QTcpSocket &client)
    {
        Request.clear();
        connect(&client, &QIODevice::readyRead, this, [this, &client] {
            if (!(Request += client.readAll()).contains("\r\n\r\n"))
                return;
            if (Instead)
                return Instead();
            client.write("HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: " +
                         QByteArray::number(Answer.size() + Missing) + "\r\n\r\n" + Answer);
            client.disconnectFromHost();
        });
    }

    const QSslConfiguration FUsual = QSslConfiguration::defaultConfiguration();
};
