#pragma once

#include "TModule.h"

struct TStartRow
{
    TStartStage Stage;
    TModuleBase &Module;
};

/// Makes the modules in their order, runs the program until its user leaves it, and takes them down again. Without
/// those of the first two stages there is nothing to work with; a later one that fails is reported, and the others
/// follow. Returns the exit code: 10 when the user gave up, 1 when the program could not start.
int StartProgram(const QList<TStartRow> &modules);
