#pragma once

#include "framework/forms/TPopupPresenterItems.h"

/// Which parcels hold the elements of an order; asks first for their numbers and days.
void PresentParcels(const QString &orderGUID, TPrintKind kind);
