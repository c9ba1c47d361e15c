#pragma once

#include "framework/forms/TApplicationSupport_.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "shell/login/TDMain.h"
#include "shell/login/TFVerolanHello.h"
#include "shell/start/TDVerolan.h"
#include "support/TTestServer.h"

/// The program on the test server with one of the sample company's people logged in: everything that stands on the
/// logged-in user, his rights, settings and profiles can run.
class TTestLogin : private ILoginProvider
{
public:
    explicit TTestLogin(const QString &login = "admin") : FLogin(login)
    {
        qputenv("VEROLAN_CONFIG", TTestServer::Instance().SettingsFolder().toUtf8());
        LoginProvider = this;
        DMain.Create();
        DVerolan.Create();
    }
    ~TTestLogin() override
    {
        DVerolan.Destroy();
        DMain.Destroy();
        LoginProvider = nullptr;
    }

private:
    bool AskCredentials(const QString &, TCredentials &credentials) override
    {
        credentials = {FLogin, DigestStrHex("Przyklad-2026")};
        return true;
    }

    TDefaultDBScreenApplication FScreen;
    TApplicationSupport_ FSupport;
    QString FLogin;
};
