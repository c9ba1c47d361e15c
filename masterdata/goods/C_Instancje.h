#pragma once

#include <QString>

enum TInstanceAlerts {
    iaInstance, // of the piece with that key
    iaTerminal  // of all pieces last read from the terminal
};

/// Shows the remarks on numbered pieces of goods that nobody has dealt with. True without any, or after OK.
bool ShowInstanceAlerts(TInstanceAlerts kind, const QString &instanceGUID = {});
