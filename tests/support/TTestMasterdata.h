#pragma once

#include "shell/places/TDBPlaces.h"
#include "support/TTestLogin.h"
#include "support/TTestModules.h"
#include "support/TTestUser.h"

/// Tests of dictionaries, contractors and goods: somebody is logged in, and their modules are made.
class TTestMasterdata : public testing::Test
{
protected:
    explicit TTestMasterdata(const QString &login = "admin") : Login(login) {}

    TTestLogin Login;
    TTestUser Person;
    const TTestModules Modules{AreaModules()};
};
