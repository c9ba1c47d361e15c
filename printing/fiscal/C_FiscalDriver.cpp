#include "C_FiscalDriver.h"

#include <QLibrary>

#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "shell/login/Installation.h"

static const TSetting<QString> LibraryOfCompany("", "DrukarkaFiskalnaNazwaDLL", "");

/// The company's setting can be changed from any workstation, so it names a library that was installed beside the
/// program, and no other file.
QString GetDrukFiskalnyDllName()
{
    QFile own(InstallationFolder() + "/DrukFisk.ini");
    if (!own.open(QFile::ReadOnly))
        return QFileInfo(LibraryOfCompany().replace('\\', '/')).fileName();
    for (const QString &line : QString::fromUtf8(own.readAll()).split('\n'))
        if (line.section('=', 0, 0).trimmed().compare(u"DrukFisk", Qt::CaseInsensitive) == 0)
            return line.section('=', 1).trimmed();
    return {};
}

/// Makers call their libraries "NAME.dll", whatever the system makes of that: "libNAME.so".
static QLibrary &LoadDllOrRaise(const QString &name)
{
    static QLibrary library;
    if (library.isLoaded())
        return library;
    if (name.isEmpty())
        throw EError("Nie wskazano biblioteki drukarki fiskalnej. Podaje ją ustawienie firmy "
                     "\"DrukarkaFiskalnaNazwaDLL\" albo plik "
                     "DrukFisk.ini tego stanowiska.");
    QString file = name;
    if (file.endsWith(".dll", Qt::CaseInsensitive))
        file.chop(4);
    library.setFileName(QDir(QCoreApplication::applicationDirPath()).absoluteFilePath(file));
    if (library.load())
        return library;
    throw EError(QString("Nie można załadować biblioteki\n\"%1\"").arg(name));
}

TFiscalDriver GetDrukFiskalny()
{
    const QString name = GetDrukFiskalnyDllName();
    const auto create =
        reinterpret_cast<void (*)(IDrukFiskalny **)>(LoadDllOrRaise(name).resolve("CreateIDrukFiskalny"));
    IDrukFiskalny *driver = nullptr;
    if (create)
        create(&driver);
    if (!driver)
        throw EError(QString("Biblioteka \"%1\" nie obsługuje drukarki fiskalnej.").arg(name));
    return TFiscalDriver(driver);
}

bool ReadFiscalPrinterRegistry(TFiscalStation &station)
{
    QSettings settings;
    settings.beginGroup("Kelt2000/Fiskalny");
    if (settings.childKeys().isEmpty()) {
        DBScreenApp->ShowMessage(QString("Brak wpisu w rejestrze dotyczacego wydruku fiskalnego\n"
                                         "Jeżeli to stanowisko ma drukarkę fiskalną, dopisz do pliku %1:\n\n"
                                         "[Kelt2000]\nFiskalny\\Drukowany=1\nFiskalny\\Port=/dev/ttyS0")
                                     .arg(settings.fileName()));
        return false;
    }
    bool isNumber = false;
    const bool prints = settings.value("Drukowany").toString().trimmed().toInt(&isNumber) == 1;
    station.Port = settings.value("Port").toString();
    if (!isNumber)
        throw EError("Ustawienie \"Drukowany\" drukarki fiskalnej nie jest liczbą: " + settings.fileName());
    if (!prints)
        DBScreenApp->ShowInfo("W rejestrze systemowym wyłączono wydruk fiskalny");
    return prints;
}
