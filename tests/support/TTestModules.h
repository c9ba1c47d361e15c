#pragma once

#include "shell/start/TModule.h"

/// Modules made as the program makes them, and taken down again.
struct TTestModules : TStartedModules
{
    explicit TTestModules(const QList<TModuleBase *> &modules) : TStartedModules(modules) { MakeAll(); }
};
