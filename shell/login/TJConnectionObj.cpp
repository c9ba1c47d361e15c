#include "TJConnectionObj.h"

#include <QCryptographicHash>
#include <QScopedValueRollback>

#include "framework/data/ProgramSchema.h"
#include "framework/props/Host.h"
#include "framework/props/JClasses.h"
#include "platform/data/TDecimal.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlResult.h"
#include "shell/window/TIdleLock.h"

#include "TEChangePswd.h"
#include "TELoginDialog.h"

static constexpr int MaxTries = 3;

/// "&name=value&" as the server's routines take lists.
static QString ValuesText(std::initializer_list<std::pair<const char *, QString>> values)
{
    QString text(u'&');
    for (const auto &[name, value] : values)
        text += QString::fromLatin1(name) + u'=' + QString(value).replace(u'&', u' ') + u'&';
    return text;
}

/// What the server says to a login.
struct TJConnectionObj::TAnswer
{
    bool Ok;
    QString Status, Message, Warning;

    bool WantsNewPassword() const { return Status == u"ERR.RODO.Need.Change.PSWD" || Status == u"ERR.Empty.PSWD"; }
    void Show() const
    {
        Ok ? DBScreenApp->ShowInfo(Message) : DBScreenApp->ShowError(Message);
        DBScreenApp->ShowWarning(Warning);
    }
};

TJConnectionObj::TJConnectionObj(TSQLConnection &connection) : FConnection(connection)
{
    connect(&connection, &TSQLConnection::AfterConnect, this, [this] {
        CheckSchema(FConnection);
        ResumeSession();
        // At a locked program whoever comes back is asked anyway, and it may be a colleague.
        TIdleLock::Locked ? void(HasSession()) : KeepSession();
    });
    connect(&connection, &TSQLConnection::BeforeDisconnect, this, &TJConnectionObj::LogOff);
}

bool TJConnectionObj::Login(ILoginProvider &provider, const QString &database)
{
    FDatabase = database;
    ReadInit();
    const auto version = TDecimal::Parse(Registration.VersionText);
    if (!version)
        throw EError(QStringLiteral("Serwer podał nieznaną wersję logowania: \"%1\".").arg(Registration.VersionText));
    const bool isOld = *version < TDecimal::FromUnits(215, 2);
    const auto login = isOld ? &TJConnectionObj::LoginOld : &TJConnectionObj::LoginNew;

    if (!isOld)
        provider.ShowRemindButton([this](const QString &typed) { return RemindPassword(typed); });
    FTriesLeft = MaxTries;
    TCredentials credentials{Registration.Login, {}};
    while (FTriesLeft > 0 && provider.AskCredentials(database, credentials)) {
        Registration.Login = credentials.Login;
        if ((this->*login)(credentials) && ReadSessionInfo())
            return true;
    }
    return false;
}

void TJConnectionObj::ReadInit()
{
    const auto init = FConnection.Select("CALL _system_select('INIT', '', '')");
    if (init->RowCount() == 0)
        throw EError(QStringLiteral("Serwer nie przyjmuje logowania: w bazie brakuje danych firmy."));
    Registration.SaltText = init->Value(0, "Sys_INPUT_SALT_Hash").toString();
    Registration.OwnerText = init->Value(0, "Sys_Owner").toString();
    Registration.VersionText = init->Value(0, "Sys_Logon_Ver").toString();
    Registration.HostName = GetComputerNameStr();
    Registration.HostAddress = GetLocalIPAddress();
    Registration.MACAddress = GetFirstMacAddress();
    Registration.ApplicationName = AppSupport->GetTitle();
    Registration.ApplicationVersion = QCoreApplication::applicationVersion();
    Registration.SessionGUID.clear();
}

QString TJConnectionObj::WorkstationText() const
{
    return ValuesText({{"log_HOST", Registration.HostAddress},
                       {"log_HOST_NAME", Registration.HostName},
                       {"log_MACADDRESS", Registration.MACAddress},
                       {"log_APPNAME", Registration.ApplicationName},
                       {"log_APP_ID", ApplicationId()},
                       {"log_APP_VER", Registration.ApplicationVersion}});
}

QString TJConnectionObj::ApplicationId() const
{
    return QStringLiteral("M.EXE.") + Registration.ApplicationName;
}

QString TJConnectionObj::Salt() const
{
    return Registration.SaltText + FTicket;
}

QString TJConnectionObj::ReadAnswer(const QString &answer) const
{
    return Revealed(answer, QStringLiteral("answer ") + Salt());
}

QString TJConnectionObj::Salted(const QString &digest) const
{
    return DigestStrHex(Salt() + Registration.SessionGUID + digest);
}

TJConnectionObj::TAnswer TJConnectionObj::Authorize(const char *action, const QString &session, const QString &proof)
{
    const auto answer = FConnection.Select(
        {"CALL _authorization(?, ?, ?, '', '', '', '', '<select>')", action, session, TSecret{proof}});
    const auto value = [&](const char *name) { return answer->Value(0, QString::fromLatin1(name)); };
    FTriesLeft = value("logon_tries").toInt();
    Registration.UserGUID = value("log_USER_GUID").toString();
    Registration.LastMessage = value("Verify_Status").toString();
    Registration.Message = value("Msg").toString();
    return {value("Verify_OK").toInt() != 0, Registration.LastMessage, Registration.Message,
            value("IS_Warning").toInt() > 0 ? value("Msg_Warning").toString() : QString()};
}

/// The server counts the tries of a session.
void TJConnectionObj::OpenSession()
{
    if (!Registration.SessionGUID.isEmpty())
        return;
    const auto session = FConnection.Select(
        {"CALL _sessions_APP('NEW', '', '', '', '', '', ?)", QStringLiteral("<select>") + WorkstationText()});
    Registration.SessionGUID = session->Value(0, "GUID").toString();
    FTicket = session->Value(0, "Ticket").toString();
}

void TJConnectionObj::ResumeSession()
{
    if (FTicket.isEmpty())
        return;
    const auto asked = FConnection.Select("CALL _sessions_APP('CHALLENGE', '', '', '', '', '', '')");
    const QString known = FTicket + asked->Value(0, "Challenge").toString();
    const QByteArray answer = QCryptographicHash::hash(known.toLatin1(), QCryptographicHash::Sha256).toHex();
    FConnection.Execute({"CALL _sessions_APP('RESUME', ?, ?, '', '', '', '')", Registration.SessionGUID,
                         TSecret{QString::fromLatin1(answer)}});
}

bool TJConnectionObj::LoginNew(const TCredentials &credentials)
{
    OpenSession();
    const QString session = Registration.SessionGUID, program = Salted(ApplicationId());
    const TAnswer answer = Authorize("LOG:#Login,#Pswd", session,
                                     ValuesText({{"S.ID", session},
                                                 {"U.L#", Salted(DigestStrHex(credentials.Login))},
                                                 {"U.P#", Salted(credentials.Password)},
                                                 {"A.ID#", program}}));
    if (!answer.WantsNewPassword()) {
        answer.Show();
        return answer.Ok;
    }
    if (DemandPasswordChange(answer.Message).isEmpty())
        return false;
    const QString user = Salted(DigestStrHex(Registration.UserGUID));
    const TAnswer now =
        Authorize("LOG:#UserGUID", session, ValuesText({{"S.ID", session}, {"U.G#", user}, {"A.ID#", program}}));
    now.Show();
    return now.Ok;
}

/// For servers before version 2.15, which know the session by other calls, mix digests with the salt of their globals
/// and leave the counting to us.
bool TJConnectionObj::LoginOld(const TCredentials &credentials)
{
    if (Registration.SessionGUID.isEmpty()) {
        const auto salt = FConnection.Select("SELECT `value` FROM _db_globals WHERE `key` = '_SLT_#'");
        Registration.SaltText = salt->RowCount() ? salt->Value(0, "value").toString() : QStringLiteral("X");
        const auto session =
            FConnection.Select({"CALL _sys_db_logons_Tools('INSERT', NULL, 0, 'select', ?, '', '', '', "
                                "'', '')",
                                QStringLiteral("Kind=EXE") + WorkstationText()});
        Registration.SessionGUID = session->Value(0, "GUID").toString();
    }
    const auto answer = FConnection.Select({"CALL _sys_db_logons_Tools('LOG ON', ?, 0, 'select', '', ?, ?, ?, ?, '')",
                                            Registration.SessionGUID, TSecret{Salted(DigestStrHex(credentials.Login))},
                                            TSecret{Salted(credentials.Password)},
                                            TSecret{Salted(DigestStrHex(Registration.MACAddress))}, ApplicationId()});
    --FTriesLeft;
    Registration.UserGUID = answer->Value(0, "log_USER_GUID").toString();
    Registration.LastMessage = answer->Value(0, "LAST_MSG").toString();
    Registration.Message = answer->ColumnOf("ADD_MSG") < 0 ? QString() : answer->Value(0, "ADD_MSG").toString();
    if (Registration.LastMessage == u"OK.RODO.Need.Change.PSWD")
        return !DemandPasswordChange(Registration.Message).isEmpty();
    if (Registration.LastMessage == u"OK") {
        TAnswer{true, {}, Registration.Message, {}}.Show();
        return true;
    }
    DBScreenApp->ShowWarning(QStringLiteral("%1\nPozostało prób: %2").arg(Registration.LastMessage).arg(FTriesLeft));
    return false;
}

QString TJConnectionObj::RemindPassword(const QString &login)
{
    const auto answer = FConnection.Select(
        {"CALL _user_accounts_sys_cfg('accounts.2.0.sent.zapomnialem', 0, ?, '', '', '', '', '', '<select>')", login});
    return answer->Value(0, "Actv_Status_Msg").toString();
}

QString TJConnectionObj::DemandPasswordChange(const QString &message)
{
    DBScreenApp->ShowWarning(message);
    return ChangePassword();
}

QString TJConnectionObj::ChangePassword()
{
    const bool isOld = FTicket.isEmpty(); // those servers know digests only as they are
    const QString session = Registration.SessionGUID;
    TPasswordChange change;
    while (ChangePasswordDialog(change)) {
        const QString fresh = isOld ? change.New : Enciphered(change.New, Salt()),
                      former = isOld ? change.Old : DigestStrHex(Salt() + change.Old);
        const auto answer = FConnection.Select({"CALL _user_accounts_sys_cfg('Change.pswd.check', 0, ?, ?, ?, '', '', "
                                                "'', '')",
                                                Registration.UserGUID, TSecret{fresh}, TSecret{former}});
        if (answer->Value(0, "isOK").toInt() == 1)
            return change.New;
        if (Registration.SessionGUID != session)
            return {}; // the connection was lost, and with the new login the password has been changed already
        DBScreenApp->ShowInfo(answer->Value(0, "Msg").toString());
    }
    return {};
}

bool TJConnectionObj::ReadSessionInfo()
{
    const auto info = FConnection.Select(
        {"CALL _sys_db_logons_Tools('INFO', ?, 0, '', '', '', '', '', '', '')", Registration.SessionGUID});
    if (info->RowCount() == 0)
        return false;
    const auto text = [&](const char *name) { return info->Value(0, QString::fromLatin1(name)).toString(); };
    TSessionUserPersist user;
    user.OwnerText = Registration.OwnerText;
    user.VersionText = Registration.VersionText;
    user.SessionGUID = text("GUID");
    user.ConnectionId = text("Con_ID");
    user.Login = Registration.Login;
    user.UserGUID = text("log_user_GUID");
    user.GroupGUID = text("UgrpGUID");
    user.AdministratorLevel = info->Value(0, "Administrator").toInt();
    user.IsAdministrator = user.AdministratorLevel != 0;
    user.UserName = text("User_Name");
    user.Surname = text("Nazwisko");
    user.FirstNames = text("Imiona");
    user.SecondName = text("Imie2");
    user.FirstName = text("Imie1");
    user.UserType = info->Value(0, "user_type").toInt();
    user.Position = text("Stanowisko");
    user.Department = (text("Nazwa_Dzialu") + u'\n' + text("Dzial")).trimmed();
    SessionUser = user;
    return true;
}

QString TJConnectionObj::Verify(TCredentials &credentials)
{
    const QScopedValueRollback sameUser(Registration.UserGUID);
    // The administrator may have ended the session; only one that lasts remembers who has to change his password.
    if (!FTicket.isEmpty() && Registration.SessionGUID == SessionUser.SessionGUID && !HasSession()) {
        Registration.SessionGUID.clear();
        OpenSession();
    }
    const QString login = DigestStrHex(Salt() + DigestStrHex(credentials.Login)),
                  password = DigestStrHex(Salt() + credentials.Password);
    const TAnswer answer = Authorize("AUTH:#Login,#Pswd", {}, ValuesText({{"U.L#", login}, {"U.P#", password}}));
    if (answer.Ok)
        return Registration.UserGUID;
    if (!answer.WantsNewPassword())
        return {};
    credentials.Password = DemandPasswordChange(answer.Message);
    if (credentials.Password.isEmpty())
        throw EAbort();
    return Verify(credentials);
}

QString TJConnectionObj::VerifyColleague(const TCredentials &credentials)
{
    const QScopedValueRollback sameUser(Registration.UserGUID);
    const TAnswer answer = Authorize(
        "AUTH.SESSION:#Login,#Pswd", Registration.SessionGUID,
        ValuesText({{"U.L#", Salted(DigestStrHex(credentials.Login))}, {"U.P#", Salted(credentials.Password)}}));
    if (answer.WantsNewPassword())
        answer.Show();
    return answer.Ok ? Registration.UserGUID : QString();
}

void TJConnectionObj::TakeOver(const TCredentials &credentials)
{
    FConnection.Execute(
        {"CALL _sessions_APP('rec.Do_Info', ?, 'DO.WAKE.UP', '', '', '', '')", Registration.SessionGUID});
    if (!ReadSessionInfo()) {
        Registration.SessionGUID.clear();
        if (!LoginNew(credentials) || !ReadSessionInfo())
            throw EAbort();
    }
    Registration.UserGUID = SessionUser.UserGUID; // who may change his password now
}

/// Only the person who is at work here.
class TSameUser : public ILoginProvider
{
public:
    bool AskCredentials(const QString &database, TCredentials &credentials) override
    {
        return LoginDialog(AppSupport->GetTitle(), database, false, credentials);
    }
};

bool TJConnectionObj::HasSession()
{
    FConnection.Execute({"CALL _sys_db_logons_Tools('CHECK.stability', ?, 0, 'select', '', '', '', '', '', '')",
                         SessionUser.SessionGUID});
    const auto known = FConnection.Select("SELECT @SYSTEM.Client.Session.GUID AS GUID");
    return known->Value(0, "GUID") == SessionUser.SessionGUID;
}

/// A new connection is told whose session it goes on with. Sessions that the server has ended are begun anew.
void TJConnectionObj::KeepSession()
{
    static bool isAsking = false;
    if (isAsking || !LoggedIn() || HasSession())
        return;
    const QScopedValueRollback once(isAsking, true);
    CheckSchema(FConnection); // a backup of another version may have taken the database's place
    DBScreenApp->ShowWarning(QStringLiteral("Serwer zakończył sesję. Zaloguj się ponownie, aby pracować dalej."));
    TSameUser user;
    Registration.Login = SessionUser.Login;
    if (!Login(user, FDatabase))
        throw ESessionEnded();
}

void TJConnectionObj::LogOff()
{
    if (!LoggedIn())
        return;
    const QString session = std::exchange(SessionUser, {}).SessionGUID;
    try {
        FConnection.Execute(
            "CALL _sys_connection_Tool('tool/update _db_logons', 'LogOFF', '', '', '', '', '', '', '')");
        FConnection.Execute({"CALL _sys_db_logons_Tools('LOG OFF', ?, 0, '', '', '', '', '', '', '')", session});
    } catch (const EDatabaseError &) {
        // The server notices by itself that this workstation has gone.
    }
}
