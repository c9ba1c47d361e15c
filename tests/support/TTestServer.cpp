#include "support/TTestServer.h"

#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlResult.h"

#include <QCryptographicHash>
#include <QDirIterator>
#include <QJsonDocument>
#include <QJsonObject>
#include <QLockFile>
#include <QThread>
#include <QtNetwork/QLocalSocket>

#include <pwd.h>
#include <signal.h>
#include <sys/prctl.h>
#include <unistd.h>

namespace {
/// Where the test programs stand; "database" there leads to the sources of the schema.
QDir Workshop()
{
    return QDir(QCoreApplication::applicationDirPath());
}

QString ServerProgram()
{
    return Workshop().filePath("database/server");
}

QString Run(const QString &program, const QStringList &arguments)
{
    QProcess process;
    process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    process.start(program, arguments);
    if (!process.waitForFinished(-1) || process.exitStatus() != QProcess::NormalExit || process.exitCode() != 0)
        throw std::runtime_error(qPrintable("failed: " + program + " " + arguments.join(' ')));
    return QString::fromUtf8(process.readAllStandardOutput()).trimmed();
}

QString SchemaDigest()
{
    const QDir database(Workshop().filePath("database"));
    QStringList names;
    for (QDirIterator found(database.path(), QDir::Files, QDirIterator::Subdirectories); found.hasNext();)
        names += database.relativeFilePath(found.next());
    names.sort();
    QCryptographicHash digest(QCryptographicHash::Sha1);
    for (const QString &name : names) {
        QFile file(database.filePath(name));
        if (!name.startsWith("tests/") && !name.startsWith("__pycache__/") && file.open(QIODevice::ReadOnly))
            digest.addData(name.toUtf8() + '\0' + file.readAll());
    }
    return digest.result().toHex();
}

void BuildTemplate(const QString &folder)
{
    const QString unfinished = Workshop().filePath("template-unfinished");
    Run(ServerProgram(), {"stop", unfinished});
    for (const QString &old : Workshop().entryList({"template-*"}, QDir::Dirs))
        QDir(Workshop().filePath(old)).removeRecursively();
    const QString socket = Run(ServerProgram(), {"--fast", "start", unfinished});
    Run(Workshop().filePath("database/load"), {"--socket", socket, "--sample", "--settings", unfinished + "/settings"});
    Run(ServerProgram(), {"stop", unfinished});
    QDir().rename(unfinished, folder);
}

/// A stopped server's folder with everything loaded, the same for all tests until the schema or the day changes: the
/// sample company tells of its last weeks.
QString Template()
{
    const QString day = QDate::currentDate().toString("-yyyyMMdd");
    const QString folder = Workshop().filePath("template-" + SchemaDigest() + day);
    if (!QFileInfo::exists(folder)) {
        QLockFile turn(Workshop().filePath("template.lock"));
        turn.setStaleLockTime(0);
        turn.lock();
        if (!QFileInfo::exists(folder))
            BuildTemplate(folder);
    }
    return folder;
}

/// Folders bear the number of their program, so that those of crashed ones are known.
QString NewFolder()
{
    static int Last = 0;
    QDir servers(Workshop().filePath("servers"));
    servers.mkpath(".");
    for (const QString &name : servers.entryList(QDir::Dirs | QDir::NoDotAndDotDot)) {
        if (!QFileInfo::exists("/proc/" + name.section('-', 0, 0)))
            QDir(servers.filePath(name)).removeRecursively();
    }
    return servers.filePath(QString("%1-%2").arg(QCoreApplication::applicationPid()).arg(++Last));
}
} // namespace

// A test that starts more workstations tells them by TEST_SERVER_SOCKET and TEST_SERVER_FOLDER to log in to its own
// server.
TTestServer::TTestServer() : FSocket(qEnvironmentVariable("TEST_SERVER_SOCKET"))
{
    if (!FSocket.isEmpty()) {
        FFolder = qEnvironmentVariable("TEST_SERVER_FOLDER");
        return;
    }
    FFolder = NewFolder();
    if (QProcess::execute("cp", {"-r", "--reflink=auto", "--sparse=always", Template(), FFolder}) != 0)
        throw std::runtime_error("no copy of the template");
    FServer.setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGKILL); });
    Start();

    QFile connections(SettingsFolder() + "/dbxconnections.ini");
    connections.open(QIODevice::ReadWrite);
    const QString text = QString::fromUtf8(connections.readAll());
    connections.resize(0);
    connections.write(QString(text).replace(QRegularExpression("Socket=.*"), "Socket=" + FSocket).toUtf8());
}

TTestServer::~TTestServer()
{
    if (qEnvironmentVariableIsSet("TEST_SERVER_SOCKET"))
        return;
    Kill();
    QDir(FFolder).removeRecursively();
}

TTestServer &TTestServer::Instance()
{
    static TTestServer Server;
    return Server;
}

QString TTestServer::SettingsFolder() const
{
    return FFolder + "/settings";
}

TConnectionParams TTestServer::Params() const
{
    const QString files = SettingsFolder() + "/verolan";
    const QString account = Run("openssl", {"enc", "-d", "-aes-256-cbc", "-pbkdf2", "-md", "sha256", "-base64", "-A",
                                            "-pass", "file:" + files + ".key", "-in", files + ".ekg"});
    const QJsonObject values = QJsonDocument::fromJson(account.toUtf8()).object();
    return {.Socket = FSocket,
            .Database = "verolan",
            .UserName = values["login"].toString(),
            .Password = values["password"].toString()};
}

QString TTestServer::Sealed(const QString &secret) const
{
    QProcess openssl;
    openssl.start("openssl", {"enc", "-e", "-aes-256-cbc", "-pbkdf2", "-md", "sha256", "-base64", "-A", "-pass",
                              "file:" + SettingsFolder() + "/verolan.key"});
    openssl.write(secret.toUtf8());
    openssl.closeWriteChannel();
    openssl.waitForFinished();
    return QString::fromLatin1(openssl.readAllStandardOutput());
}

TConnectionParams TTestServer::AdministratorParams() const
{
    return {.Socket = FSocket, .Database = "verolan", .UserName = getpwuid(getuid())->pw_name};
}

QVariant TTestServer::Administer(const TSqlText &statement) const
{
    TSQLConnection connection;
    connection.SetParams(AdministratorParams());
    connection.Open();
    const auto result = connection.Select(statement);
    return result->RowCount() ? result->Value(result->Rows()[0], 0) : QVariant();
}

void TTestServer::Start(const QStringList &options)
{
    FServer.start(ServerProgram(), QStringList{"--fast", "exec", FFolder} + options);
    while (!FServer.canReadLine() && FServer.waitForReadyRead(-1)) {
    }
    FSocket = QString::fromUtf8(FServer.readLine()).trimmed();
    for (QLocalSocket socket; FServer.state() == QProcess::Running; QThread::msleep(5)) {
        socket.connectToServer(FSocket);
        if (socket.waitForReadyRead(1000))
            return;
    }
    throw std::runtime_error(qPrintable("the server ended, see " + FFolder + "/server.log"));
}

void TTestServer::Stop()
{
    FServer.terminate();
    FServer.waitForFinished(-1);
}

void TTestServer::Kill()
{
    FServer.kill();
    FServer.waitForFinished(-1);
}
