#pragma once

#include <QString>
#include <QStringList>

class ESqlError;
class TSQLConnection;

/// Statements that failed, kept for whoever looks for the reason: in a file of this run and in the server's table of
/// errors.
class TSqlErrorLog
{
public:
    TSqlErrorLog();

    void Write(const ESqlError &error, TSQLConnection &connection);
    const QString &FileName() const { return FFileName; }

    /// Who is logged in; empty before.
    QString UserName;

private:
    QString Entry(const ESqlError &error) const;
    bool Save();
    void ReportToServer(const ESqlError &error, TSQLConnection &connection);

    QString FFileName;
    QString FUnsaved;
    bool FReporting = false;
};

TSqlErrorLog &SqlErrorLog();
