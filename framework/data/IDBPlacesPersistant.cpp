#include "IDBPlacesPersistant.h"

static QList<IDBPlacesPersistant *> AllPlaces;

IDBPlacesPersistant::IDBPlacesPersistant()
{
    AllPlaces += this;
}

IDBPlacesPersistant::~IDBPlacesPersistant()
{
    AllPlaces.removeOne(this);
}

IDBPlacesPersistant *TPlaces::Place(int sysId)
{
    for (IDBPlacesPersistant *const place : AllPlaces)
        if (place->GetSysId() == sysId)
            return place;
    return nullptr;
}
