#pragma once

#include <QString>
#include <QVariant>

// What parts of the program that do not know each other tell each other.
inline const QString UPDATEUPRAWNIENIA = QStringLiteral("UPDATEUPRAWNIENIA"); // other rights, maybe another user
inline const QString USERCHANGING = QStringLiteral("USERCHANGING");           // a colleague is about to take over
inline const QString USERCHANGED = QStringLiteral("USERCHANGED");             // he has: what was read was the other's
inline const QString UPDATEREGSETTINGS = QStringLiteral("UPDATEREGSETTINGS"); // the company's settings changed
inline const QString CATCOLCHANGED = QStringLiteral("CATCOLCHANGED");         // names of category columns changed
inline const QString RECORDSCHANGED = QStringLiteral("RECORDSCHANGED");       // of the place p1, with the keys p2
// What one of them is asked to do.
inline const QString GOTODOCUMENT = QStringLiteral("GOTODOCUMENT"); // open the document with the key p1

/// Hears every broadcast from its construction to its end.
class IPlacesActor
{
public:
    virtual ~IPlacesActor();
    IPlacesActor(const IPlacesActor &) = delete;
    IPlacesActor &operator=(const IPlacesActor &) = delete;

    /// True when it has done what was asked for.
    virtual bool Notify(const QString &message, const QVariant &p1, const QVariant &p2);

protected:
    IPlacesActor();
};

namespace TPlaces {

/// Tells everybody, the youngest first; true when anybody has done what was asked for.
bool Broadcast(const QString &message, const QVariant &p1 = {}, const QVariant &p2 = {});
/// Asks one after another, the youngest first, until one has done it.
bool Request(const QString &message, const QVariant &p1 = {}, const QVariant &p2 = {});

} // namespace TPlaces
