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

/// Hears every broadcast from its construction to its end.
class IPlacesActor
{
public:
    virtual ~IPlacesActor();
    IPlacesActor(const IPlacesActor &) = delete;
    IPlacesActor &operator=(const IPlacesActor &) = delete;

    virtual void Notify(const QString &message, const QVariant &p1, const QVariant &p2);

protected:
    IPlacesActor();
};

namespace TPlaces {

/// Tells everybody, the youngest first.
void Broadcast(const QString &message, const QVariant &p1 = {}, const QVariant &p2 = {});

} // namespace TPlaces
