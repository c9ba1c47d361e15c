#pragma once

#include "framework/props/TSetting.h"

inline const TSetting<bool> PositionsHaveSecondNote("", "Edycja uwagi2 przy pozycjach dokumentu", false);

/// The notes of a position; the second one is shown where the company keeps it. They change only when the answer is
/// true.
bool EditPositionNotes(QString &note, QString &secondNote);
