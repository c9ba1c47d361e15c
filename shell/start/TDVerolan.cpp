#include "TDVerolan.h"

#include "framework/data/SqlWork.h"
#include "framework/props/TDRegOvra.h"
#include "shell/login/TDMain.h"
#include "shell/login/TFVerolanHello.h"
#include "shell/user/TIUser60.h"

using namespace std::chrono_literals;

TModule<TDVerolan> DVerolan;

TDVerolan::TDVerolan()
{
    SplashStep(QStringLiteral("Łączenie z serwerem..."));
    DMain->Login(*LoginProvider);
    RefreshModel();
    FTimerUprawnien.callOnTimeout(this, &TDVerolan::RefreshModel);
    FTimerUprawnien.start(15min);
}

void TDVerolan::RefreshModel()
{
    if (DMain->Connection.Busy())
        return; // the user is being asked about a server that has gone
    SettingsRegistry->Refresh();
    DMain->LoggedInUser().ReloadRights();
}
