#pragma once

#include <QObject>

#include "TCredentials.h"
#include "framework/props/TDBSessionPersist.h"
#include "platform/data/EError.h"

class TSQLConnection;

/// The server has ended the session, and its user has not logged in again.
class ESessionEnded : public EAbort
{
};

/// Logs people in. The program has one account in the database; who sits at the keyboard is proved to the server's
/// routines, which then know his session. All workstations share that account, so whoever has it sees their statements,
/// though not the answers. Logins and passwords therefore travel as digests mixed with what the server has answered to
/// this workstation alone, and are worth nothing at another connection.
class TJConnectionObj : public QObject, public TDBSessionPersist
{
    Q_OBJECT
public:
    explicit TJConnectionObj(TSQLConnection &connection);

    /// Asks until the server accepts somebody, who is SessionUser then. False when the user has given up or has no
    /// more tries.
    bool Login(ILoginProvider &provider, const QString &database);
    bool TriesExceeded() const { return FTriesLeft <= 0; }
    bool LoggedIn() const { return !SessionUser.UserGUID.isEmpty(); }

    /// Whose login and password these are: the key of the person, empty when they are wrong. Whoever needs a new
    /// password gives himself one first, which they hold then; EAbort when he does not. Nobody is logged in by that;
    /// the server remembers him for TakeOver.
    QString Verify(TCredentials &credentials);
    /// Checks the password of somebody who only stands behind the user: he takes nothing over. Needs a password that
    /// need not be changed.
    QString VerifyColleague(const TCredentials &credentials);
    /// Whoever has just been verified goes on in this session, or in a new one when the server has ended it.
    void TakeOver(const TCredentials &credentials);
    /// The logged-in user gives himself another password. Its digest, empty when he changes his mind.
    QString ChangePassword();
    void LogOff();
    /// Tells the server now and then that somebody is still here. Should it have ended the session, or the connection
    /// be a new one, the session goes on or is begun anew by the same user; ESessionEnded when he does not.
    void KeepSession();
    /// The server knows the logged-in user's session still.
    bool HasSession();
    /// What the server has answered so that this program alone can read it. Stored printouts and analyses also ask at
    /// our connection, and whoever has written them must not learn it.
    QString ReadAnswer(const QString &answer) const;

private:
    struct TAnswer;

    void ReadInit();
    void OpenSession();
    /// Proves on a new connection that the session is ours; its key stands in tables that everybody reads.
    void ResumeSession();
    bool LoginNew(const TCredentials &credentials);
    bool LoginOld(const TCredentials &credentials);
    /// Has the server mail a password that serves once, and answers what to tell the user.
    QString RemindPassword(const QString &login);
    QString DemandPasswordChange(const QString &message);
    /// False when the server has ended the session.
    bool ReadSessionInfo();

    QString WorkstationText() const;
    QString ApplicationId() const;
    /// What digests are mixed with for this workstation alone.
    QString Salt() const;
    QString Salted(const QString &digest) const;
    TAnswer Authorize(const char *action, const QString &session, const QString &proof);

    TSQLConnection &FConnection;
    QString FDatabase;
    /// A secret between the server and us, which no statement may hold.
    QString FTicket;
    int FTriesLeft = 0;
};
