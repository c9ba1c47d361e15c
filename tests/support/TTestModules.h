#pragma once

#include <QList>

#include "shell/start/TModule.h"

/// Modules made in their order, as the program does, and taken down again.
class TTestModules
{
public:
    explicit TTestModules(const QList<TModuleBase *> &modules) : FModules(modules)
    {
        for (TModuleBase *const module : FModules)
            module->Create();
    }
    ~TTestModules()
    {
        std::for_each(FModules.rbegin(), FModules.rend(), [](TModuleBase *module) { module->Destroy(); });
    }
    TTestModules(const TTestModules &) = delete;
    TTestModules &operator=(const TTestModules &) = delete;

private:
    const QList<TModuleBase *> FModules;
};
