#include "StartModules.h"

#include "reports/print/TRAutoPresentRep.h"
#include "reports/print/TRCallPresentRep.h"
#include "reports/print/TRDefaultPresentRep.h"
#include "reports/querysets/GUI_QuerySets.h"
#include "shell/log/D_QorvLog.h"
#include "shell/login/TDMain.h"
#include "shell/start/TDVerolan.h"
#include "shell/window/TFTesmarSubMain.h"

QList<TStartRow> StartModules()
{
    QList<TStartRow> rows{{ssAccess, DMain},
                          {ssLogin, DVerolan},
                          {ssModules, RCallPresentRep},
                          {ssModules, RDefaultPresentRep},
                          {ssModules, RAutoPresentRep}};
    for (TModuleBase *const module : AreaModules())
        rows.push_back({module->Stage(), *module});
    return rows + QList<TStartRow>{{ssPlaces, DGUI_QuerySets}, {ssPlaces, DQorvLog}, {ssWindows, FTesmarSubMain}};
}
