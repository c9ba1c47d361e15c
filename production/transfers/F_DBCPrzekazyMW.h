#pragma once

#include <QString>

/// The transfers of a sub-order, above all other windows: to be looked at, changed and deleted.
bool ShowPrzekazyMWList(const QString &caseGUID);
