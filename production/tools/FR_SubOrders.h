#pragma once

#include "production/technology/FR_WizardRows.h"

/// The sub-orders that the user may see, to choose one of them.
class TFRSubOrders : public TFRWizardRows
{
public:
    explicit TFRSubOrders(const QString &storedId);
    void ReadOrders();
};
