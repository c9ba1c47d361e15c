#pragma once

#include <QObject>

#include "shell/start/TModule.h"

/// The saved queries of the company in the program's menu.
class TDGUI_QuerySets : public QObject
{
    Q_OBJECT
public:
    TDGUI_QuerySets();

private:
    static void Choose();
};

extern TModule<TDGUI_QuerySets> DGUI_QuerySets;
