#include "TIUser60.h"

#include "framework/data/SqlWork.h"
#include "framework/props/IEventLog.h"
#include "framework/props/JPlaces.h"
#include "shell/login/TELoginDialog.h"
#include "shell/login/TJConnectionObj.h"

using namespace std::chrono_literals;

TIUser60::TIUser60(TJConnectionObj &connection) : FConnection(connection)
{
    FAdminModeEnds.setSingleShot(true);
    FAdminModeEnds.callOnTimeout(this, &TIUser60::LeaveModes);
    User = this;
}

TIUser60::~TIUser60()
{
    User = nullptr;
}

QString TIUser60::GetLogin() const
{
    return FConnection.SessionUser.Login;
}

QString TIUser60::GetFullName() const
{
    return FConnection.SessionUser.UserName;
}

QString TIUser60::GetUserGUID() const
{
    return FConnection.SessionUser.UserGUID;
}

QString TIUser60::GetGroupGUID() const
{
    return FConnection.SessionUser.GroupGUID;
}

QString TIUser60::GetSessionGUID() const
{
    return FConnection.SessionUser.SessionGUID;
}

bool TIUser60::IsInGroup(const QString &groupGUID) const
{
    return SqlWork->GetIntegerValue(
               {"SELECT COUNT(*) FROM grupy_osob WHERE osobaGUID = ? AND grupaGUID = ?", GetUserGUID(), groupGUID}) > 0;
}

// Rights

bool TIUser60::IsAdministrator() const
{
    return FConnection.SessionUser.IsAdministrator;
}

bool TIUser60::IsAdminModeActive() const
{
    return !FAdminLogin.isEmpty() || (FColleague.GUID.isEmpty() ? IsAdministrator() : FColleague.IsAdministrator);
}

bool TIUser60::HasPlace(const QString &place) const
{
    return Rights().LevelOf(place) >= 0;
}

int TIUser60::GetLevelNoAdmin(const QString &place) const
{
    const int level = Rights().LevelOf(HasPlace(place) ? place : "*");
    if (level >= 0 && level < rlEdit && !HasPlace(place) && Rights().IsOfChange(place))
        return rlNone; // whoever may look at everything changes nothing by that
    const QStringList records = Rights().RecordsOf(place);
    const auto mayEdit = [this](const QString &ofRecords) { return GetLevelNoAdmin(ofRecords) >= rlEdit; };
    if (!records.isEmpty() && std::none_of(records.begin(), records.end(), mayEdit))
        return rlNone; // nor does a yes to a command let him edit what it changes
    return level < 0 ? rlDelete : level;
}

int TIUser60::GetLevel(const QString &place, bool tell) const
{
    const int level = IsAdminModeActive() ? rlDelete : GetLevelNoAdmin(place);
    if (level <= rlNone && tell)
        DBScreenApp->ShowMessage(
            QStringLiteral("Nie masz uprawnień do wykonania tej operacji.\n\n"
                           "Jeśli chcesz bez logowania wykonać daną operację, włącz tryb administratora:\n"
                           "Menu \"Opcje|Administrator|Włącz tryb administratora\" lub\n"
                           "w dowolnym miejscu aplikacji skrótem klawiszowym <Alt><Ctrl><Home>"));
    return level;
}

void TIUser60::ReloadRights()
{
    FOwnRights.Load(GetUserGUID());
    if (!FColleague.GUID.isEmpty())
        FColleagueRights.Load(FColleague.GUID);
    TPlaces::Broadcast(UPDATEUPRAWNIENIA);
}

// Others behind him

std::optional<TIUser60::TColleague> TIUser60::AskColleague(const QString &caption, QString &login)
{
    TCredentials credentials;
    if (!LoginPrompt(credentials, caption))
        return std::nullopt;
    login = credentials.Login;
    const QString person = FConnection.VerifyColleague(credentials);
    const int administrator = SqlWork->GetIntegerValue({"SELECT administrator FROM osoby WHERE GUID = ?", person});
    return TColleague{person, administrator == 1};
}

static void Refuse()
{
    DBScreenApp->ShowError(QStringLiteral("Weryfikacja nie powiodła się.\nNie masz uprawnień administratora."));
}

/// What he does from now on stands in the log under his own login.
static void LogLentRights(const QString &mode, const QString &login)
{
    constexpr int rightsLent = -3;
    if (EventLog)
        EventLog->WriteText(0, rightsLent, QStringLiteral("Włączono tryb %1, uprawnień użycza: %2").arg(mode, login));
}

bool TIUser60::EnterAdminMode()
{
    if (IsAdminModeActive())
        return false;
    QString login;
    const auto colleague = AskColleague(QStringLiteral("Ustawianie trybu Administratora... "), login);
    if (!colleague)
        return false;
    if (!colleague->IsAdministrator) {
        Refuse();
        return false;
    }
    LogLentRights(QStringLiteral("administratora"), login);
    FAdminLogin = login;
    FAdminModeEnds.start(15min);
    ReloadRights();
    return true;
}

bool TIUser60::EnterAuthorizationMode()
{
    if (!FColleague.GUID.isEmpty())
        return false;
    QString login;
    const auto colleague = AskColleague(QStringLiteral("Ustawianie trybu autoryzacji... "), login);
    if (!colleague)
        return false;
    if (colleague->GUID.isEmpty()) {
        DBScreenApp->ShowError(QStringLiteral("Weryfikacja nie powiodła się."));
        return false;
    }
    LogLentRights(QStringLiteral("autoryzacji"), login);
    FColleague = *colleague;
    ReloadRights();
    return true;
}

void TIUser60::LeaveModes()
{
    FAdminModeEnds.stop();
    if (FAdminLogin.isEmpty() && FColleague.GUID.isEmpty())
        return;
    FAdminLogin.clear();
    FColleague = {};
    ReloadRights();
}
