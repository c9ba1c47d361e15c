#pragma once

#include "framework/data/TDBAppShellModify.h"
#include "platform/data/TDecimal.h"

/// One structured address of any record: it points into the register of places and streets.
class TShellE_geo_int_adr_link : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShellE_geo_int_adr_link(QObject *owner = nullptr);

    /// A new address of that record; gives its key. It counts only once it is confirmed.
    static QString InsertAddressLink(const QString &objGUID, const QString &objTable, const QString &country = {});
    /// The editor of a new address has ended, with OK or without.
    static void FinishAddressLink(bool confirmed, const QString &guid);
};

/// Map services of the company, from the file "Geowww.Ini" in the program's folder: a section for each, with the
/// address of a page for coordinates ("Adr", with "#N" and "#E" in it) and for a place given as text ("AdrForLoc", with
/// "#L").
namespace GeoMaps {

QStringList Services();
/// Empty when the service has no address.
QString GetMapURL(const QString &service, const QString &location, const TDecimal &latitude, const TDecimal &longitude);

} // namespace GeoMaps
