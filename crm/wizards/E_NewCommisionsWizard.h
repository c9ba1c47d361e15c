#pragma once

#include "C_NewCommision.h"

/// Leads the user through a new event of any kind. Its key; empty when he gave up.
QString ExecuteNewCommisionsWizard(const TInitCommsFlags &init);

/// The first steps alone: gives an event another kind. True when it did.
bool ExecuteCommisionKindWizard(const QString &key, int kind);
