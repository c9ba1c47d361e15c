#pragma once

#include <QProcess>
#include <QVariant>

class TSqlText;
struct TConnectionParams;

/// A database server of the test program's own, with the schema and the sample company. It ends with the program,
/// even when that crashes, and nothing of it stays. The first one after a change of database/ takes some seconds.
class TTestServer
{
public:
    /// The one that the tests of a file share. It runs.
    static TTestServer &Instance();
    TTestServer();
    ~TTestServer();

    /// The program's account, with the rights that it has everywhere.
    TConnectionParams Params() const;
    TConnectionParams AdministratorParams() const;
    /// What no workstation may do, such as giving rights, is done by the server's administrator. Answers with the first
    /// value that the statement gives, if any.
    QVariant Administer(const TSqlText &statement) const;
    QString Socket() const { return FSocket; }
    /// As database/admin enciphers a password for the workstations.
    QString Sealed(const QString &secret) const;
    /// What a workstation of the sample company has in its settings folder.
    QString SettingsFolder() const;

    /// With more options of database/server, if any.
    void Start(const QStringList &options = {});
    void Stop();
    /// The server is gone without a word, as after a power failure.
    void Kill();

private:
    QString FFolder;
    QString FSocket;
    QProcess FServer;
};
