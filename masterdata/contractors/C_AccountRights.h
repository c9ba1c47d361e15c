#pragma once

#include <QStringList>

/// Bank accounts of contractors are told to those who have this right.
inline const QStringList AccountRights{"K_RACHUNKI_BN"};
