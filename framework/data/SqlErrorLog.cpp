#include "SqlErrorLog.h"

#include <QStandardPaths>

#include "platform/data/TSQLConnection.h"

#include "framework/props/JClasses.h"

TSqlErrorLog &SqlErrorLog()
{
    static TSqlErrorLog log;
    return log;
}

TSqlErrorLog::TSqlErrorLog()
{
    const QString folder =
        QStandardPaths::writableLocation(QStandardPaths::AppLocalDataLocation) + QStringLiteral("/log");
    QDir().mkpath(folder);
    FFileName = QStringLiteral("%1/ErrLog_%2.sql")
                    .arg(folder, QDateTime::currentDateTime().toString(QStringLiteral("yyyy-MM-dd_HH-mm")));
}

void TSqlErrorLog::Write(const ESqlError &error, TSQLConnection &connection)
{
    FUnsaved += Entry(error);
    if (Save())
        ReportToServer(error, connection);
    else if (DBScreenApp)
        DBScreenApp->MessageBoxKind(QStringLiteral("Problem z zapisem pliku loga: %1").arg(FFileName),
                                    QStringLiteral("Proszę sprawdzić uprawnienia do zapisu w tym katalogu"), mkError);
}

/// A comment of SQL with the statement in its midst.
QString TSqlErrorLog::Entry(const ESqlError &error) const
{
    const QString program = QCoreApplication::applicationFilePath();
    const QString host =
        QStringLiteral(" IP:") + (AppSupport ? AppSupport->GetHostInfo(2) : QSysInfo::machineHostName());
    const QString stars = QStringLiteral("/* ") + QString(72, u'*'), dashes = QString(72, u'-') + u' ';
    QStringList lines = {
        stars, QDateTime::currentDateTime().toString(QStringLiteral("'Timestamp: 'yyyy-MM-dd HH:mm:ss.zzz")), stars,
        QStringLiteral("App:%1 z dnia %2")
            .arg(program, QLocale().toString(QFileInfo(program).lastModified(), QLocale::ShortFormat))};
    if (!UserName.isEmpty())
        lines += QStringLiteral("App:%1 Login:'%2'%3").arg(program, UserName, host);
    lines += QStringLiteral("App:%1%2").arg(program, host);
    const QString reason =
        error.Message() + (error.Message().contains(error.ServerText) ? "" : "\n" + error.ServerText);
    lines += {QStringLiteral("SQL:"), error.Statement, dashes, QStringLiteral(" ERR:"), dashes, reason, dashes,
              QStringLiteral("*/"),   QString()};
    return lines.join(u'\n');
}

/// Entries that could not be written wait for the next one.
bool TSqlErrorLog::Save()
{
    QFile file(FFileName);
    if (!file.open(QFile::Append))
        return false;
    file.setPermissions(QFile::ReadOwner | QFile::WriteOwner);
    if (file.write(FUnsaved.toUtf8()) < 0 || !file.flush())
        return false;
    FUnsaved.clear();
    return true;
}

void TSqlErrorLog::ReportToServer(const ESqlError &error, TSQLConnection &connection)
{
    if (FReporting)
        return;
    const QScopedValueRollback reporting(FReporting, true);
    const QString version =
        QStringLiteral("%1 wersja z dnia: %2")
            .arg(QCoreApplication::applicationVersion(),
                 QFileInfo(QCoreApplication::applicationFilePath()).lastModified().toString(Qt::ISODate));
    try {
        connection.Execute({"CALL _Report_Error(?, 'db', ?, '', '')", version, error.Statement});
    } catch (const EError &) {
        // The user is about to see the error itself; it is in the file too.
    }
}
