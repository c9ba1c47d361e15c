#include "StartModules.h"

#include "masterdata/GUI_Verolan.h"
#include "masterdata/contractors/D_Kontrahent.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "masterdata/goods/D_Towary.h"
#include "masterdata/persons/D_HR.h"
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
    return {
        {ssAccess, DMain},
        {ssLogin, DVerolan},
        {ssModules, RCallPresentRep},
        {ssModules, RDefaultPresentRep},
        {ssModules, RAutoPresentRep},
        {ssModules, DSlowniki},
        {ssModules, DHR},
        {ssModules, DKontrahent},
        {ssModules, DTowary},
        {ssModules, DGUI_Verolan},
        {ssModules, DGUI_QuerySets},
        {ssModules, DQorvLog},
        {ssWindows, FTesmarSubMain},
    };
}
