#include "D_Reminders.h"

#include "E_CommsAlert.h"
#include "crm/events/C_Commisions.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"

using namespace std::chrono_literals;

static const TSetting<int> CheckMinutes("CRM", "Czestosc sprawdzania przypomnien (min)", 5);
static const TSetting<int> MailMinutes("CRM", "Czestosc wysyłania  przypomnien e-mail-owych (min)", 10);
static const TSetting<bool> SendsMails("", "AlarmMailComs", false);

TModule<TDReminders> DReminders{ssModules};

/// The first look comes after the company's interval; later ones leave people at least five minutes.
TDReminders::TDReminders() : FUsual(std::max(1, CheckMinutes()))
{
    FCheck.callOnTimeout(this, &TDReminders::CheckReminders);
    FCheck.start(FUsual);
    FUsual = std::max(FUsual, std::chrono::minutes(5min));
    FMails.callOnTimeout(this, &TDReminders::SendMails);
    FMails.start(std::chrono::minutes(std::max(1, MailMinutes())));
}

TDReminders::~TDReminders()
{
    delete FWindow;
}

void TDReminders::Notify(const QString &message, const QVariant &, const QVariant &)
{
    if (message == USERCHANGED) {
        delete FWindow;
        FReminders.Close();
        FCheck.start(FUsual);
    }
}

/// Nobody is disturbed in a dialog, and behind a locked screen there is nobody to see it.
void TDReminders::CheckReminders()
{
    if (QApplication::activeModalWidget() || QApplication::activePopupWidget())
        return FCheck.start(30s);
    FCheck.start(FUsual);
    ReadAndShow(false);
}

void TDReminders::ShowReminders()
{
    if (!ReadAndShow(true))
        DBScreenApp->ShowMessage("(Brak zgłoszeń wymagających przypomnienia)");
}

bool TDReminders::ReadAndShow(bool isWanted)
{
    if (!User->HasRight(EventsRight))
        return false;
    FReminders.ReopenKeepPosition();
    if (!FReminders.HasRecords())
        return false;
    if (!FWindow) {
        FWindow = new TECommsAlert("Przypomnienie o zaległych terminach (CRM2)", FReminders);
        FWindow->OnWork = [this] { FCheck.start(FCheck.interval()); };
        FWindow->OnBlock = [this](int minutes) { FCheck.start(minutes > 0 ? std::chrono::minutes(minutes) : FUsual); };
    }
    // Whoever is typing somewhere else goes on there.
    FWindow->setAttribute(Qt::WA_ShowWithoutActivating, !isWanted);
    const bool comesByItself = !isWanted && !FWindow->isVisible();
    FWindow->show();
    if (comesByItself) { // where it hides least
        const int line = FWindow->fontMetrics().height();
        QRect place = FWindow->frameGeometry();
        place.moveBottomRight(FWindow->screen()->availableGeometry().bottomRight() - QPoint(line, 3 * line));
        FWindow->move(place.topLeft());
    }
    FWindow->raise();
    if (isWanted)
        FWindow->activateWindow();
    return true;
}

void TDReminders::SendMails()
{
    if (SendsMails())
        SendDueMailAlerts();
}
