#include "IDBPlacesPersistant.h"

#include "framework/props/IUser.h"

static QMap<int, IDBPlacesPersistant *> AllPlaces;

IDBPlacesPersistant::IDBPlacesPersistant(int sysId) : FSysId(sysId)
{
    if (AllPlaces.contains(sysId))
        throw EError(QString("Dwa miejsca programu mają ten sam numer %1.").arg(sysId));
    AllPlaces[sysId] = this;
}

IDBPlacesPersistant::~IDBPlacesPersistant()
{
    AllPlaces.remove(FSysId);
}

IDBPlacesPersistant *TPlaces::Find(int sysId)
{
    return AllPlaces.value(sysId);
}

IDBPlacesPersistant *TPlaces::Place(int sysId)
{
    if (IDBPlacesPersistant *const place = Find(sysId))
        return place;
    throw EError(QString("W programie nie ma miejsca nr %1.").arg(sysId));
}

bool TPlaces::CanOpen(int sysId)
{
    const IDBPlacesPersistant *const place = Find(sysId);
    return place && place->GetLevel() > rlNone;
}

QList<IDBPlacesPersistant *> TPlaces::All()
{
    return AllPlaces.values();
}
