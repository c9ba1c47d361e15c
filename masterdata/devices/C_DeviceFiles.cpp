#include "C_DeviceFiles.h"

#include <QDateTime>
#include <QElapsedTimer>
#include <QFileInfo>
#include <QProcess>
#include <QSaveFile>
#include <QStringDecoder>
#include <QStringEncoder>
#include <QThread>

#include <csignal>
#include <fcntl.h>

#include "framework/props/TrustedPrograms.h"
#include "platform/data/EError.h"

static const char *const DeviceCodePage = "windows-1250";

std::optional<int> RunDeviceProgram(const QString &program, const QStringList &arguments,
                                    const std::function<bool()> &stopped)
{
    RequireTrust(program);
    const QFileInfo file(program);
    QProcess process;
    process.setWorkingDirectory(file.path());
    process.setStandardOutputFile(QProcess::nullDevice());
    process.setStandardErrorFile(QProcess::nullDevice());
    process.start(file.filePath(), arguments);
    if (!process.waitForStarted())
        throw EError(QString("Uruchomienie programu %1 nie powiodło się !!!").arg(file.fileName()));
    while (!process.waitForFinished(100) && process.state() != QProcess::NotRunning)
        if (stopped()) {
            process.kill();
            process.waitForFinished();
            return {};
        }
    if (process.exitStatus() != QProcess::NormalExit)
        throw EError(QString("Program %1 przerwał pracę. Spróbuj ponownie.").arg(file.fileName()));
    return process.exitCode();
}

/// A whole file does not break off within a line, unless it has for long, and nobody has it open to write. Where the
/// file system cannot tell, the former must do.
static bool IsWholeDeviceFile(const QString &fileName, bool hasForLong)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        return false;
    if (!hasForLong && file.size() > 0 && (!file.seek(file.size() - 1) || file.read(1) != "\n"))
        return false;
    // Who opens it to write in that instant makes the system send a signal, and the usual one would end the program.
    fcntl(file.handle(), F_SETSIG, SIGURG);
    if (fcntl(file.handle(), F_SETLEASE, F_RDLCK) != 0)
        return errno != EAGAIN;
    fcntl(file.handle(), F_SETLEASE, F_UNLCK);
    return true;
}

bool WaitForDeviceFile(const QString &fileName, const std::function<bool()> &stopped)
{
    constexpr int calm = 1000, calmIfEmpty = 5000, longCalm = 20000; // it may be written in several goes
    QElapsedTimer unchanged;
    std::pair<qint64, QDateTime> seen;
    while (!stopped()) {
        const QFileInfo file(fileName);
        if (const std::pair now{file.size(), file.lastModified()}; now != seen || !unchanged.isValid()) {
            seen = now;
            unchanged.start();
        } else if (unchanged.elapsed() >= (file.size() > 0 ? calm : calmIfEmpty) &&
                   IsWholeDeviceFile(fileName, unchanged.hasExpired(longCalm))) {
            return true;
        }
        QThread::msleep(50);
    }
    return false;
}

QStringList ReadDeviceFile(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        throw EError(QString("Nie można odczytać pliku \"%1\": %2.").arg(fileName, file.errorString()));
    QString text = QStringDecoder(DeviceCodePage)(file.readAll());
    if (text.isEmpty())
        return {};
    if (!text.endsWith(u'\n'))
        throw EError(QString("Plik \"%1\" urywa się w wierszu %2. Nie wczytano niczego.")
                         .arg(fileName)
                         .arg(text.count(u'\n') + 1));
    text.chop(1);
    QStringList lines = text.split(u'\n');
    for (QString &line : lines)
        if (line.endsWith(u'\r'))
            line.chop(1);
    return lines;
}

void WriteDeviceFile(const QString &fileName, const QStringList &lines)
{
    const QByteArray text = QStringEncoder(DeviceCodePage)(lines.join("\r\n") + "\r\n");
    QSaveFile file(fileName);
    if (!file.open(QIODevice::WriteOnly) || file.write(text) != text.size() || !file.commit())
        throw EError(QString("Nie można zapisać pliku \"%1\": %2.").arg(fileName, file.errorString()));
}

void ReadDeviceLines(const QStringList &lines, const std::function<void(const QString &line, int number)> &read)
{
    QStringList faults;
    for (int number = 1; number <= lines.size(); ++number) {
        if (lines[number - 1].trimmed().isEmpty())
            continue;
        try {
            read(lines[number - 1], number);
        } catch (const EError &fault) {
            faults += QString("Wiersz %1: %2").arg(number).arg(fault.Message());
        }
    }
    if (!faults.isEmpty())
        throw EError("Błąd przetwarzania! Nie wczytano niczego.\n" + faults.join(u'\n'));
}
