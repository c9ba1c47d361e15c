#pragma once

#include "TJConnectionObj.h"
#include "platform/data/TSQLConnection.h"
#include "shell/start/TModule.h"

class TDProfile;
class TDRegOvra;
class TIUser60;

/// The workstation's connection: lets the user choose the company's database, logs him in, and logs him off at the end.
class TDMain : public QObject
{
    Q_OBJECT
public:
    TDMain();
    ~TDMain() override;

    /// Connects and logs somebody in; EAbort when nobody is. Afterwards SqlWork, User, the company's settings and the
    /// user's profiles are there.
    void Login(ILoginProvider &provider);

    /// Asks for login and password again. A colleague may take over when that is allowed: the program is his then.
    /// False when nobody has proved who he is; he knows why. IsOther: somebody else is expected, and types his login.
    bool ReLogin(bool allowOther, bool isOther = false);

    /// As the user chose it.
    const QString &DatabaseName() const { return FDatabaseName; }
    /// Once somebody has logged in.
    TIUser60 &LoggedInUser() const { return *FUser; }

    TSQLConnection Connection;
    TJConnectionObj JConnection;

private:
    void CreateServices();
    void ServeUser();

    QString FDatabaseName;
    std::unique_ptr<TIUser60> FUser;
    std::unique_ptr<TDRegOvra> FSettings;
    std::unique_ptr<TDProfile> FProfiles;
};

extern TModule<TDMain> DMain;
