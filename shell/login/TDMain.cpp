#include "TDMain.h"

#include "framework/data/SqlErrorLog.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "framework/props/JPlaces.h"
#include "framework/props/TDProfile.h"
#include "framework/props/TDRegOvra.h"
#include "shell/user/TIUser60.h"

#include "Installation.h"
#include "TELoginDialog.h"

TModule<TDMain> DMain;

static const QString GivenUp =
    QStringLiteral("Nastąpiła rezygnacja z rejestracji...\nProgram nie zostanie uruchomiony.");

TDMain::TDMain() : JConnection(Connection)
{
    try {
        const TNamedConnection chosen = ChooseDatabase();
        FDatabaseName = chosen.Name;
        Connection.SetParams(chosen.Params);
    } catch (const EAbort &) {
        DBScreenApp->ShowError(GivenUp);
        throw;
    }
    // A new password of the program's account is taken up by the next connection.
    connect(&Connection, &TSQLConnection::BeforeConnect, this, [this] {
        TConnectionParams params = Connection.Params();
        ApplyCredentials(params);
        Connection.SetParams(params);
    });
}

TDMain::~TDMain()
{
    // Nobody is asked any more whether to wait for a server that has gone.
    SqlWork->SetConnection(nullptr);
    ProfileStore = nullptr;
    SettingsRegistry = nullptr;
    FProfiles.reset(); // saves what is waiting
    Connection.Close();
}

static void ShowTriesExceeded()
{
    DBScreenApp->MessageBoxKind(QStringLiteral("Weryfikacja nie powiodła się."),
                                QStringLiteral("Konto użytkownika może być teraz zablokowane.\n"
                                               "Problem ten może rozwiązać administrator systemu.\n\n"
                                               "Program zostanie zatrzymany."),
                                mkWarning);
}

void TDMain::Login(ILoginProvider &provider)
{
    Connection.SetStatementWait(DBScreenApp->StatementWait());
    for (bool loggedIn = false; !loggedIn;) {
        try {
            Connection.Open();
            loggedIn = JConnection.Login(provider, FDatabaseName);
            if (!loggedIn) {
                JConnection.TriesExceeded() ? ShowTriesExceeded() : DBScreenApp->ShowInfo(GivenUp);
                throw EAbort();
            }
        } catch (const EDatabaseError &error) { // also a database that is being updated, or isn't of this version
            if (DBScreenApp->MessageBoxKind(QStringLiteral("Połączenie do bazy nie powiodło się!"), error.Message(),
                                            mkRetry) != mrRetry)
                throw EAbort();
        }
    }
    CreateServices();
}

void TDMain::CreateServices()
{
    SqlWork->SetConnection(&Connection);
    FUser = std::make_unique<TIUser60>(JConnection);
    FSettings = std::make_unique<TDRegOvra>(Connection);
    SettingsRegistry = FSettings.get();
    ServeUser();
}

/// What belongs to one person.
void TDMain::ServeUser()
{
    SqlErrorLog().UserName = User->GetLogin();
    FProfiles = std::make_unique<TDProfile>(Connection, User->GetLogin(), User->GetUserGUID());
    ProfileStore = FProfiles.get();
}

bool TDMain::ReLogin(bool allowOther, bool isOther)
{
    TCredentials credentials{isOther ? QString() : User->GetLogin(), {}};
    if (!LoginDialog(AppSupport->GetTitle(), FDatabaseName, allowOther, credentials))
        return false;
    Connection.Open(); // a question below the lock may still wait for a server that is back
    const QString person = JConnection.Verify(credentials);
    if (person.isEmpty()) {
        DBScreenApp->ShowError(JConnection.Registration.Message);
        return false;
    }
    const bool other = person != User->GetUserGUID();
    if (other) {
        TPlaces::Broadcast(USERCHANGING);
        FUser->LeaveModes();
        FProfiles->ApplyProfiles();
    }
    JConnection.Registration.Login = credentials.Login;
    JConnection.TakeOver(credentials);
    if (other)
        ServeUser();
    return true;
}
