#pragma once

#include "shell/places/TDBPlaces.h"
#include "shell/start/TModule.h"

/// How the rest of the program reaches dictionaries, persons, contractors and goods: their places, and their entries in
/// menus and panes.
class TDGUI_Verolan : public QObject
{
    Q_OBJECT
public:
    TDGUI_Verolan();

private:
    std::vector<std::unique_ptr<TDBPlaces>> FPlaces;
};

extern TModule<TDGUI_Verolan> DGUI_Verolan;

/// The modules of this area in the order in which they are made; the last one is that of the places.
QList<TModuleBase *> MasterdataModules();
