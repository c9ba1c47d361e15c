#include "StartProgram.h"

#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "shell/login/TFVerolanHello.h"

constexpr int GaveUp = 10, Failed = 1;

/// False when it failed and the user knows.
static bool Make(TStartedModules &started, TModuleBase &module)
{
    try {
        started.Make(module);
        return true;
    } catch (const EAbort &) {
        throw;
    } catch (const std::exception &error) {
        DBScreenApp->ShowErrorReport(QString("Błąd kreowania aplikacji.\nKlasa: \"%1\"").arg(module.Name()), &error);
        return false;
    }
}

int StartProgram(const QList<TStartRow> &modules)
{
    QList<TModuleBase *> all;
    for (const TStartRow &row : modules)
        all += &row.Module;
    TStartedModules started(all);
    try {
        TFVerolanHello splash;
        for (const TStartRow &row : modules) {
            splash.SetStage(row.Stage < ssPlaces ? row.Stage : row.Stage - 1); // places count as modules there
            if (!Make(started, row.Module) && row.Stage <= ssLogin)
                return Failed;
        }
    } catch (const EAbort &) {
        return GaveUp;
    }
    return QCoreApplication::exec();
}
