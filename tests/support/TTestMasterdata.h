#pragma once

#include "shell/places/TDBPlaces.h"
#include "support/TTestLogin.h"
#include "support/TTestUser.h"

/// Tests of dictionaries, contractors and goods: somebody is logged in, and their modules are made.
class TTestMasterdata : public testing::Test
{
protected:
    explicit TTestMasterdata(const QString &login = "admin") : Login(login)
    {
        for (TModuleBase *const module : Modules)
            module->Create();
    }
    ~TTestMasterdata() override
    {
        std::for_each(Modules.rbegin(), Modules.rend(), [](TModuleBase *module) { module->Destroy(); });
    }

    TTestLogin Login;
    TTestUser Person;
    const QList<TModuleBase *> Modules = AreaModules();
};
