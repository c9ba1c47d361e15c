#include "framework/filters/TEFilters.h"
#include "framework/forms/ProfileDialogs.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "platform/forms/TApplication.h"
#include "shell/login/Sign.h"
#include "shell/start/TApplicationSupport_Verolan.h"

#include "StartModules.h"

int main(int argc, char **argv)
{
    QCoreApplication::setOrganizationName("VEROLAN");
    QCoreApplication::setApplicationName("VEROLAN");
    QCoreApplication::setApplicationVersion(QStringLiteral(PROGRAM_VERSION));
    QGuiApplication::setApplicationDisplayName("System nadzoru produkcji");
    TApplication application(argc, argv);
    QApplication::setWindowIcon(SignIcon());
    TDefaultDBScreenApplication screen;
    TApplicationSupport_Verolan support;
    TProfileDialogs profileDialogs;
    TCustomFiltersEditor filters;
    FiltersEditor = &filters;
    return StartProgram(StartModules());
}
