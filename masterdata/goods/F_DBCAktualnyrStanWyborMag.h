#pragma once

#include "framework/lists/TFDBChild.h"

/// What is in stock, by warehouse.
class TFDBCAktualnyrStanWyborMag : public TFDBChild
{
    Q_OBJECT
public:
    TFDBCAktualnyrStanWyborMag();

protected:
    /// The card of the goods.
    void DoEdit() override;
};
