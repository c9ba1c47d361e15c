#include "E_LicznikiHR.h"
#include "F_CRM2SubMain.h"
#include "F_CRMHome.h"
#include "crm/events/C_Commisions.h"
#include "crm/reminders/D_Reminders.h"
#include "shell/places/AreaCommands.h"
#include "shell/places/TDBPlaces.h"

#include <QMenu>

static TAreaPlaces HomePlaces([](TAreaPlaces &) {
    AppCenter->Add({.SysId = siCRMHome,
                    .Caption = "CRM na dzisiaj",
                    .Icon = "go-home",
                    .Right = EventsRight,
                    .Menu = amCRM,
                    .Turn = 10,
                    .InPane = true,
                    .NewWindow = NewWindow<TFCRMHome>});
    AppCenter->Add({.SysId = siLicznikiHR,
                    .Caption = "Liczniki aktywności osób",
                    .Icon = "office-chart-bar",
                    .Right = EventsRight,
                    .Menu = amCRM,
                    .Turn = 30,
                    .Execute = ExecuteLicznikiHR});
    AppCenter->Add({.SysId = siOknoCRM,
                    .Caption = "Okno CRM",
                    .Icon = "window-new",
                    .Right = EventsRight,
                    .Menu = amCRM,
                    .Turn = 32,
                    .Execute = ShowCRMMainWindow});
});

static const TAreaCommands Reminders(amCRM, [](QMenu &menu) {
    menu.addAction(QIcon::fromTheme("appointment-reminder"), "Pokaż przypomnienia",
                   [] { DReminders->ShowReminders(); });
});
