#pragma once

#include "FR_GV_po_grup_e.h"

/// Says which positions the customer sees as one, and as what. The group's key is that of the position that leads it.
/// True when it was saved.
bool EditPositionGroup(const QString &document, const QString &group, TFRGV_po_grup_e::TOwner owner);
