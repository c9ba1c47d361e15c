#include "StartProgram.h"

#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "shell/login/TFVerolanHello.h"

#include "TModule.h"

namespace {

constexpr int GaveUp = 10, Failed = 1;

/// Takes down what was made, the youngest first.
class TModulesMade
{
public:
    ~TModulesMade()
    {
        while (!FModules.isEmpty())
            FModules.takeLast()->Destroy();
    }

    /// False when it failed and the user knows.
    bool Make(TModuleBase &module)
    {
        try {
            module.Create();
            FModules += &module;
            return true;
        } catch (const EAbort &) {
            throw;
        } catch (const std::exception &error) {
            module.SetFailure(QString::fromUtf8(error.what()));
            DBScreenApp->ShowErrorReport(
                QStringLiteral("Błąd kreowania aplikacji.\nKlasa: \"%1\"").arg(QString::fromLatin1(module.Name())),
                &error);
            return false;
        }
    }

private:
    QList<TModuleBase *> FModules;
};

} // namespace

void TModuleBase::RaiseMissing() const
{
    throw EError(QStringLiteral("Moduł \"%1\" jest niedostępny, bo nie udało się go uruchomić.\n%2")
                     .arg(QString::fromLatin1(Name()), FFailure));
}

int StartProgram(const QList<TStartRow> &modules)
{
    TModulesMade made;
    try {
        TFVerolanHello splash;
        for (const TStartRow &row : modules) {
            splash.SetStage(row.Stage);
            if (!made.Make(row.Module) && row.Stage <= ssLogin)
                return Failed;
        }
    } catch (const EAbort &) {
        return GaveUp;
    }
    return QCoreApplication::exec();
}
