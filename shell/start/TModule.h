#pragma once

#include <QString>

#include <exception>
#include <memory>

/// A part of the program that is made at start and lives until the end. One that could not be made is missed by those
/// who need it, with its name and the reason, and by nobody else.
class TModuleBase
{
public:
    virtual ~TModuleBase() = default;

    virtual const char *Name() const = 0;
    virtual void Create() = 0;
    virtual void Destroy() = 0;
    void SetFailure(const QString &reason) { FFailure = reason; }

protected:
    [[noreturn]] void RaiseMissing() const;

private:
    QString FFailure;
};

/// The module as everybody reaches it: "extern TModule<TDWaluty> DWaluty;"
template <class T>
class TModule final : public TModuleBase
{
public:
    const char *Name() const override { return T::staticMetaObject.className(); }
    void Create() override { FModule = std::make_unique<T>(); }
    void Destroy() override { FModule.reset(); }

    T *operator->() const
    {
        if (!FModule)
            RaiseMissing();
        return FModule.get();
    }
    T &operator*() const { return *operator->(); }
    explicit operator bool() const { return bool(FModule); }

private:
    std::unique_ptr<T> FModule;
};
