#include "Diagnostics.h"

#include "framework/data/SqlWork.h"
#include "framework/props/Files.h"
#include "framework/props/Host.h"
#include "framework/props/IUser.h"
#include "platform/data/Formats.h"
#include "shell/login/TDMain.h"

#include "TOwnerApp.h"

#include <QPrinterInfo>

QString GetProgramDate()
{
    return QFileInfo(QCoreApplication::applicationFilePath())
        .lastModified()
        .toString(QStringLiteral("yyyy-MM-dd HH:mm"));
}

QString GetProgramVersionText()
{
    return QCoreApplication::applicationVersion() + QStringLiteral(" wersja z dnia: ") + GetProgramDate();
}

QString GetCustomerName()
{
    return OwnerApp.Name;
}

// Sections: names of values and the values

using TLines = QList<std::pair<QString, QString>>;

static TLines MainSection()
{
    const QFileInfo program(QCoreApplication::applicationFilePath());
    return {
        {"Program", program.fileName()},
        {"Uruchamiany z", program.path()},
        {"Plik przygotowano", GetProgramDate()},
        {"Wersja", QCoreApplication::applicationVersion()},
        {"Wersja dla", GetCustomerName()},
        {"Osoba przygotowująca maila",
         User ? QStringLiteral("%1 (login: %2)").arg(User->GetFullName(), User->GetLogin()) : QString()},
    };
}

static TLines SystemSection()
{
    QHash<QString, qint64> memory; // in KB
    QFile info(QStringLiteral("/proc/meminfo"));
    if (info.open(QFile::ReadOnly))
        for (const QByteArray &line : info.readAll().split('\n'))
            if (const auto parts = line.simplified().split(' '); parts.size() > 1)
                memory[QString::fromLatin1(parts[0].chopped(1))] = parts[1].toLongLong();
    const auto size = [&](const char *name) {
        return QLocale().toString(memory.value(QString::fromLatin1(name))) + QStringLiteral(" KB");
    };
    const qint64 all = qMax<qint64>(memory.value("MemTotal"), 1);
    return {
        {"System", QSysInfo::prettyProductName()},
        {"Komputer", GetComputerNameStr() + u' ' + GetLocalIPAddress()},
        {"Użyta pamięć", QString::number(100 - 100 * memory.value("MemAvailable") / all) + QStringLiteral(" %")},
        {"Pamięć fizyczna", size("MemTotal")},
        {"Wolna pamięć fizyczna", size("MemAvailable")},
        {"Pamięć stronicowana", size("SwapTotal")},
        {"Wolna pamięć stronicowana", size("SwapFree")},
    };
}

static TLines SqlSection()
{
    if (!SqlWork->GetConnection())
        return {};
    const TConnectionParams &place = DMain->Connection.Params();
    return {
        {"Nazwa połączenia", DMain->DatabaseName()},
        {"Nazwa bazy", place.Database},
        {"Host bazy", place.Socket.isEmpty() ? place.HostName : QStringLiteral("ten komputer")},
        {"Wersja serwera", DMain->Connection.ServerVersion()},
        {"SQL Zmiany", SqlWork->GetStringValue("SELECT CONCAT(nr, '/', nr51) FROM wersja")},
        {"Data na serwerze SQL", SqlWork->GetStringValue("SELECT DATE_FORMAT(NOW(), '%Y-%m-%d %H:%i:%s')")},
    };
}

static TLines ScreenSection()
{
    TLines lines{{"Ilość monitorów", QString::number(QGuiApplication::screens().size())}};
    for (const QScreen *const screen : QGuiApplication::screens())
        lines += {"Rozdzielczość ekranu", QStringLiteral("%1x%2, pikseli na cal: %3")
                                              .arg(screen->size().width())
                                              .arg(screen->size().height())
                                              .arg(qRound(screen->logicalDotsPerInch()))};
    return lines;
}

static TLines PrinterSection()
{
    TLines lines;
    for (const QString &name : QPrinterInfo::availablePrinterNames())
        lines += {QStringLiteral("Drukarka"), name};
    return lines;
}

QString GetDiagnosticSection(const QString &name)
{
    static const struct
    {
        const char *Name, *Heading;
        TLines (*Lines)();
    } sections[] = {
        {"MAIN", "PROGRAM:", MainSection},   {"SYSTEM", "SYSTEM:", SystemSection},      {"SQL", "SQL:", SqlSection},
        {"SCREEN", "EKRAN:", ScreenSection}, {"PRINTERS", "DRUKARKI:", PrinterSection},
    };
    QString text;
    for (const auto &section : sections) {
        if (!name.isEmpty() && name != QLatin1String(section.Name))
            continue;
        if (name.isEmpty())
            text += QStringLiteral("------------\n") + QString::fromLatin1(section.Heading) + u'\n';
        for (const auto &[caption, value] : section.Lines())
            text += caption + QStringLiteral(": ") + value + u'\n';
    }
    return text;
}

QString TakeScreenshot()
{
    const QScreen *const first = QGuiApplication::primaryScreen();
    const QRect desktop = first->virtualGeometry();
    QImage picture(desktop.size(), QImage::Format_RGB32);
    picture.fill(Qt::black);
    QPainter painter(&picture);
    for (QScreen *const screen : first->virtualSiblings())
        painter.drawPixmap(QRect(screen->geometry().topLeft() - desktop.topLeft(), screen->geometry().size()),
                           screen->grabWindow(0));
    painter.end();
    const QString folder = QStringLiteral("Ovra_Prn");
    ClearTempSubFolder(folder);
    const QString name = GetTempSubFolder(folder) + u'/' +
                         QDateTime::currentDateTime().toString(QStringLiteral("yyyyMMddHHmmss")) +
                         QStringLiteral(".jpg");
    constexpr int quality = 40;
    return picture.save(name, "JPG", quality) ? name : QString();
}
