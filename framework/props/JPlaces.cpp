#include "JPlaces.h"

static QList<IPlacesActor *> &Actors()
{
    static QList<IPlacesActor *> actors;
    return actors;
}

IPlacesActor::IPlacesActor()
{
    Actors().prepend(this);
}

IPlacesActor::~IPlacesActor()
{
    Actors().removeOne(this);
}

bool IPlacesActor::Notify(const QString &, const QVariant &, const QVariant &)
{
    return false;
}

/// Windows close over what they hear: whoever has gone meanwhile is left out.
static bool Tell(const QString &message, const QVariant &p1, const QVariant &p2, bool toAll)
{
    bool handled = false;
    for (IPlacesActor *actor : QList(Actors()))
        if ((toAll || !handled) && Actors().contains(actor))
            handled |= actor->Notify(message, p1, p2);
    return handled;
}

bool TPlaces::Broadcast(const QString &message, const QVariant &p1, const QVariant &p2)
{
    return Tell(message, p1, p2, true);
}

bool TPlaces::Request(const QString &message, const QVariant &p1, const QVariant &p2)
{
    return Tell(message, p1, p2, false);
}
