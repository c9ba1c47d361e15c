#pragma once

#include "shell/start/StartProgram.h"

/// The parts of the program in the order in which they are made at start. Business areas register their own.
QList<TStartRow> StartModules();
