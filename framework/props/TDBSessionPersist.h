#pragma once

#include <QString>

/// What the server knows a session by, on both sides of the login.
struct TSessionUserCommon
{
    QString OwnerText;                         // the company that owns the database
    QString VersionText = QStringLiteral("0"); // the server's logon version
    QString SessionGUID;
    QString ConnectionId;
    QString Login;
    QString UserGUID;
};

/// What the program tells the server about itself and the user while logging in.
struct TSessionRegistrationPersist : TSessionUserCommon
{
    QString Message;                        // of the server, or of the error here
    QString SaltText = QStringLiteral("X"); // for the digests of login data; from the server, never stored
    QString HostName;
    QString ApplicationName;
    QString ApplicationVersion;
    QString HostAddress;
    QString MACAddress;
    QString Password;                          // only as long as the login takes
    QString LastMessage = QStringLiteral("?"); // the server's code: "OK", "Err.DB"
};

/// The user who is logged in.
struct TSessionUserPersist : TSessionUserCommon
{
    QString GroupGUID;
    bool IsAdministrator = false;
    QString UserName;
    QString Surname;
    QString FirstNames;
    QString SecondName;
    QString FirstName;
    int UserType = 0;
    int AdministratorLevel = 0;
    QString Position;
    QString Department;
};

/// The session of a connection: base of the object that logs in.
class TDBSessionPersist
{
public:
    virtual ~TDBSessionPersist() = default;

    TSessionRegistrationPersist Registration;
    TSessionUserPersist SessionUser;
};
