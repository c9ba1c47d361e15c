#pragma once

#include "app/StartModules.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TApplicationSupport_.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/forms/TParentAppForm.h"
#include "shell/login/TFVerolanHello.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "shell/start/TModule.h"

/// How often the main connection has asked the server so far, this question included.
inline int RoundTrips()
{
    return SqlWork->GetRowValues("SHOW SESSION STATUS LIKE 'Questions'")[1].toInt();
}

/// How often the home page asks that stands in the main window, when it is opened once more.
inline int TripsOfStartPage()
{
    const int before = RoundTrips();
    const std::unique_ptr<TFormMerge> home(AppCenter->Find(siCRMHome)->NewWindow());
    TParentAppForm::Instance()->MergeChild(home.get());
    QCoreApplication::processEvents();
    return RoundTrips() - before - 1;
}

/// The program from the right password to a main window in which somebody can work.
class TStart : private ILoginProvider
{
public:
    explicit TStart(const QString &login = "admin") : FLogin(login)
    {
        LoginProvider = this;
        for (const TStartRow &row : StartModules()) {
            if (row.Stage > ssLogin && !FAfterLogin.isValid())
                FAfterLogin.start();
            row.Module.Create();
            FModules += &row.Module;
        }
        QCoreApplication::processEvents();
        Milliseconds = FAfterLogin.nsecsElapsed() / 1e6;
        Trips = RoundTrips() - 1; // but for the question itself
    }
    ~TStart() override
    {
        while (!FModules.isEmpty())
            FModules.takeLast()->Destroy();
        LoginProvider = nullptr;
    }

    double Milliseconds;
    int Trips;

private:
    bool AskCredentials(const QString &, TCredentials &credentials) override
    {
        credentials = {FLogin, DigestStrHex("Przyklad-2026")};
        return true;
    }

    const QString FLogin;
    TDefaultDBScreenApplication FScreen;
    TApplicationSupport_ FSupport;
    QList<TModuleBase *> FModules;
    QElapsedTimer FAfterLogin;
};
