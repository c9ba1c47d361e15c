#include "StartModules.h"

#include "shell/log/D_QorvLog.h"
#include "shell/login/TDMain.h"
#include "shell/start/TDVerolan.h"
#include "shell/window/TFTesmarSubMain.h"

QList<TStartRow> StartModules()
{
    return {
        {ssAccess, DMain},
        {ssLogin, DVerolan},
        {ssModules, DQorvLog},
        {ssWindows, FTesmarSubMain},
    };
}
