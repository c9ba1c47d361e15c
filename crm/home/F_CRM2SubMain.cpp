#include "F_CRM2SubMain.h"

#include "crm/events/C_Commisions.h"
#include "framework/forms/TApplicationSupport_.h"
#include "framework/props/IUser.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"

namespace {

struct TCRMPlace
{
    int SysId;
    bool InPane = false;
    const char *Caption = nullptr; // where it has another name here
};

const TCRMPlace Places[] = {{siCRMHome, true},
                            {siZgloszenia, true},
                            {siZadania, true},
                            {siTerminarz, true},
                            {siZdarzeniaKontrahenta, true, "Wszystkie zdarzenia"},
                            {siPlany, true},
                            {siWizytySpotkania, true},
                            {siUmowy, true},
                            {siHR, true},
                            {siLogSys, true},
                            {siKontraktyZlecenia, true},
                            {siPismaZgloszenia},
                            {siGrupyHR},
                            {siKontrahent},
                            {siDokumenty},
                            {siLicznikiHR},
                            {siSzablonyCRM},
                            {siApp},
                            {siFoundIn},
                            {siMod},
                            {siSev},
                            {siType},
                            {siVer},
                            {siRodzDok}};

const TCRMPlace *FindPlace(int sysId)
{
    const auto *const place = std::ranges::find(Places, sysId, &TCRMPlace::SysId);
    return place == std::end(Places) ? nullptr : place;
}

} // namespace

TFCRM2SubMain::TFCRM2SubMain() : TMainWindow("TFCRM2SubMain")
{
    setAttribute(Qt::WA_QuitOnClose, false);
    BuildMenus();
    BuildCorners({});
    BuildPage();
    UpdateCaption();
    RightsChanged();
}

void TFCRM2SubMain::BuildMenus()
{
    QMenu *const system = Menu("&System");
    AddAction(
        {.Caption = "Strona główna aplikacji", .Key = "Alt+Home", .Execute = [this] { GoHome(); }, .Icon = "go-home"},
        system);
    system->addSeparator();
    AddAction({.Caption = "Zam&knij", .Key = "Alt+F4", .Execute = [this] { close(); }, .Icon = "window-close"}, system);
    BuildAreaMenus();
    QMenu *const options = Menu("&Opcje");
    SetLastMenu(options);
    AddPaneCommands(*options);
}

void TFCRM2SubMain::UpdateCaption()
{
    setWindowTitle("CRM - " + AppSupport->GetTitle());
}

bool TFCRM2SubMain::IsOffered(int sysId) const
{
    return FindPlace(sysId) && HasPage(sysId) && TMainWindow::IsOffered(sysId);
}

QString TFCRM2SubMain::CaptionOf(const TAppNode &node) const
{
    const TCRMPlace *const place = FindPlace(node.SysId);
    return place && place->Caption ? QString::fromUtf8(place->Caption) : TMainWindow::CaptionOf(node);
}

QList<int> TFCRM2SubMain::PanePlaces() const
{
    QList<int> shown;
    for (const TCRMPlace &place : Places)
        if (place.InPane && IsOffered(place.SysId))
            shown += place.SysId;
    return shown;
}

void TFCRM2SubMain::RightsChanged()
{
    TMainWindow::RightsChanged();
    if (User->GetLevel(EventsRight) == rlNone)
        close();
}

/// The other one begins in the program's first window.
void TFCRM2SubMain::Notify(const QString &message, const QVariant &p1, const QVariant &p2)
{
    if (message != USERCHANGED)
        return TMainWindow::Notify(message, p1, p2);
    close();
}

void ShowCRMMainWindow()
{
    static QPointer<TFCRM2SubMain> window; // goes with the program's first main window
    if (!window)
        window = new TFCRM2SubMain;
    if (!window->isVisible()) {
        window->ShowAsLeft();
        window->GoHome();
    }
    window->raise();
    window->activateWindow();
}
