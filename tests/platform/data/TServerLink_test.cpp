#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlResult.h"
#include "support/TTestServer.h"

#include <QProcess>
#include <QTemporaryDir>

namespace {

TEST(TServerLink, TalksByTlsOnlyToTheServerThatWasMeant)
{
    const QTemporaryDir certificates;
    QProcess network;
    network.start(QCoreApplication::applicationDirPath() + "/database/tests/network.py", {certificates.path()});
    network.waitForFinished(-1);
    const QStringList options = QString(network.readAll()).split('\n', Qt::SkipEmptyParts);
    TTestServer server;
    server.Stop();
    server.Start(options);

    TConnectionParams params = server.Params();
    params.Socket.clear();
    params.Port = options.value(0).section('=', -1).toInt();
    const auto cipher = [&](const char *host, const QString &authority) {
        params.HostName = host;
        params.SslCa = authority.isEmpty() ? QString() : certificates.filePath(authority);
        ::TSQLConnection connection;
        connection.SetParams(params);
        try {
            connection.Open();
        } catch (const ESqlError &error) {
            return error.Message();
        }
        EXPECT_EQ(connection.Select("SELECT seq FROM seq_1_to_1000000 WHERE seq <= 50000")->RowCount(), 50000);
        return connection.Select("SHOW STATUS LIKE 'Ssl_version'")->Value(0, "Value").toString();
    };
    const QString unverified = "Nie udało się nawiązać szyfrowanego połączenia";
    EXPECT_EQ(cipher("localhost", {}), "");
    EXPECT_TRUE(cipher("localhost", "authority.pem").startsWith("TLS"));
    EXPECT_TRUE(cipher("localhost", "stranger.pem").contains(unverified));
    EXPECT_TRUE(cipher("localhost", "missing.pem").contains(unverified));
    EXPECT_TRUE(cipher("127.0.0.1", "authority.pem").contains(unverified)); // not the name in its certificate

    for (const char *demand : {"SET GLOBAL require_secure_transport = ON", "SET GLOBAL require_secure_transport = OFF",
                               "ALTER USER verolan@localhost REQUIRE SSL"}) {
        server.Administer(demand);
        EXPECT_EQ(cipher("localhost", {}).contains("wymaga szyfrowanego"), !QString(demand).endsWith("OFF")) << demand;
    }
    params.Password = "inne";
    EXPECT_TRUE(cipher("localhost", {}).contains("odrzucił konto programu"));

    server.Stop();
    server.Start(options.mid(0, 3)); // without a certificate
    EXPECT_TRUE(cipher("localhost", "authority.pem").contains(unverified));
}

} // namespace
