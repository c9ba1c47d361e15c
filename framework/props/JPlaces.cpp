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

void IPlacesActor::Notify(const QString &, const QVariant &, const QVariant &) {}

/// Windows close over what they hear: whoever has gone meanwhile is left out.
void TPlaces::Broadcast(const QString &message, const QVariant &p1, const QVariant &p2)
{
    for (IPlacesActor *actor : QList(Actors()))
        if (Actors().contains(actor))
            actor->Notify(message, p1, p2);
}
