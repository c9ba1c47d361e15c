#include "C_Geo_INT.h"

#include <QSettings>

#include "framework/data/GeoCoordinates.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/props/Values.h"

TShellE_geo_int_adr_link::TShellE_geo_int_adr_link(QObject *owner) : TDBAppShellModify(owner)
{
    SetupShell(new TBroxSQLClientDataSet(this), kmRecord, "gl", "GUID");
    DefaultSQL = "SELECT gl.* FROM geo_int_adr_link gl";
}

QString TShellE_geo_int_adr_link::InsertAddressLink(const QString &objGUID, const QString &objTable,
                                                    const QString &country)
{
    const QString guid = NewGUIDString();
    SqlWork->ExecSQL(
        {"CALL geo_int_adr_link_Insert('init', ?, ?, ?, 0, '', ?, '', '')", guid, objGUID, objTable, country});
    return guid;
}

void TShellE_geo_int_adr_link::FinishAddressLink(bool confirmed, const QString &guid)
{
    SqlWork->ExecSQL(
        {"CALL geo_int_adr_link_NEW(?, ?, '', '', '', '')", confirmed ? "After.OK" : "After.Delete", guid});
}

// Maps

/// Read once: changes count from the next start of the program.
static QSettings &MapFile()
{
    static QSettings file(QCoreApplication::applicationDirPath() + "/Geowww.Ini", QSettings::IniFormat);
    return file;
}

/// Commas in an address are no list.
static QString Read(const QString &service, const char *key)
{
    return MapFile().value(service + u'/' + QLatin1String(key)).toStringList().join(u',');
}

QStringList GeoMaps::Services()
{
    QStringList services = MapFile().childGroups();
    // In the order of the file, which the company has chosen.
    if (QFile file(MapFile().fileName()); file.open(QIODevice::ReadOnly)) {
        const QString text = QString::fromUtf8(file.readAll());
        std::ranges::stable_sort(services, {}, [&](const QString &name) { return text.indexOf(u'[' + name + u']'); });
    }
    return services;
}

QString GeoMaps::GetMapURL(const QString &service, const QString &location, const TDecimal &latitude,
                           const TDecimal &longitude)
{
    QString address = Read(service, "Adr");
    if (address.isEmpty())
        return {};
    const QString place = QString::fromLatin1(QUrl::toPercentEncoding(location));
    if (latitude.IsZero() && longitude.IsZero())
        return Read(service, "AdrForLoc").replace("#L", place);
    if (const QString language = Read(service, "Language"); !language.isEmpty())
        address += "&language=" + language;
    if (!place.isEmpty())
        address += "&pagename=" + place;
    const int format = Read(service, "Mode").toInt();
    const auto text = [&](bool isLongitude, const TDecimal &degrees) {
        return format == gfNumber ? degrees.Trimmed().ToString()
                                  : QString::fromLatin1(QUrl::toPercentEncoding(FormatGeoCoordinate(
                                        isLongitude, TGeoFormat(qBound(0, format, int(gfFileName))), degrees)));
    };
    return address.replace("#N", text(false, latitude)).replace("#E", text(true, longitude));
}
