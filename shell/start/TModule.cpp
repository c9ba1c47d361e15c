#include "TModule.h"

#include "platform/data/EError.h"

static TStartedModules *Starting = nullptr;

static QList<TModuleBase *> &Registered()
{
    static QList<TModuleBase *> modules;
    return modules;
}

TModuleBase::TModuleBase(TStartStage stage) : FStage(stage)
{
    Registered() += this;
}

QList<TModuleBase *> AreaModules()
{
    QList<TModuleBase *> modules = Registered();
    std::ranges::stable_sort(
        modules, {}, [](const TModuleBase *module) { return std::pair(module->Stage(), std::string(module->Name())); });
    return modules;
}

void TModuleBase::Need() const
{
    const qsizetype waiting = Starting ? Starting->FWaiting.indexOf(this) : -1;
    if (waiting < 0)
        throw EError(
            QString("Moduł \"%1\" jest niedostępny, bo nie udało się go uruchomić.\n%2").arg(Name(), FFailure));
    Starting->Make(*Starting->FWaiting[waiting]);
}

TStartedModules::TStartedModules(const QList<TModuleBase *> &modules)
    : FWaiting(modules), FOuter(std::exchange(Starting, this))
{
}

TStartedModules::~TStartedModules()
{
    Starting = FOuter;
    while (!FMade.isEmpty())
        FMade.takeLast()->Destroy();
}

void TStartedModules::Make(TModuleBase &module)
{
    if (!FWaiting.removeOne(&module))
        return;
    try {
        module.Create();
        FMade += &module;
    } catch (const std::exception &error) {
        module.FFailure = QString::fromUtf8(error.what());
        throw;
    }
}

void TStartedModules::MakeAll()
{
    while (!FWaiting.isEmpty())
        Make(*FWaiting.first());
}
