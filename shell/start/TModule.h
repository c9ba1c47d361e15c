#pragma once

#include <QList>
#include <QString>

#include <memory>

/// The order in which the program starts, and what the splash window shows meanwhile.
enum TStartStage {
    ssAccess,  // "Inicjacja dostępu"
    ssLogin,   // "Rejestracja użytkownika..."
    ssModules, // "Tworzenie modułów danych"
    ssPlaces,  // the same
    ssWindows  // "Przygotowanie okien aplikacji..."
};

/// A part of the program that is made at start and lives until the end. One that could not be made is missed by those
/// who need it, with its name and the reason, and by nobody else.
class TModuleBase
{
public:
    virtual ~TModuleBase() = default;

    virtual const char *Name() const = 0;
    virtual void Create() = 0;
    virtual void Destroy() = 0;
    TStartStage Stage() const { return FStage; }

protected:
    TModuleBase() = default;
    /// From now on it is among the AreaModules.
    explicit TModuleBase(TStartStage stage);
    /// Somebody needs it and it is not there: during the start it is made now, otherwise he learns why not.
    void Need() const;

private:
    friend class TStartedModules;

    TStartStage FStage = ssModules;
    QString FFailure;
};

/// The module as everybody reaches it: "extern TModule<TDWaluty> DWaluty;". One of a business area has itself started
/// where it is defined: "TModule<TDWaluty> DWaluty{ssModules};".
template <class T>
class TModule final : public TModuleBase
{
public:
    TModule() = default;
    explicit TModule(TStartStage stage) : TModuleBase(stage) {}

    const char *Name() const override { return T::staticMetaObject.className(); }
    void Create() override { FModule = std::make_unique<T>(); }
    void Destroy() override { FModule.reset(); }

    T *operator->() const
    {
        if (!FModule)
            Need();
        return FModule.get();
    }
    T &operator*() const { return *operator->(); }
    explicit operator bool() const { return bool(FModule); }

private:
    std::unique_ptr<T> FModule;
};

/// The modules that the business areas have registered, by stage and name: the same order however the program was
/// linked.
QList<TModuleBase *> AreaModules();

/// Makes modules, and takes them down again, the youngest first. One that another needs while it is being made is made
/// before its turn, so nobody has to keep an order.
class TStartedModules
{
public:
    /// None is made yet.
    explicit TStartedModules(const QList<TModuleBase *> &modules);
    ~TStartedModules();
    TStartedModules(const TStartedModules &) = delete;
    TStartedModules &operator=(const TStartedModules &) = delete;

    /// Unless that has been tried already. A failure is raised.
    void Make(TModuleBase &module);
    void MakeAll();

private:
    friend class TModuleBase;

    QList<TModuleBase *> FWaiting, FMade;
    TStartedModules *const FOuter;
};
