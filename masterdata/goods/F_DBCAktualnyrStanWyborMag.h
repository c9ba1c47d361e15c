#pragma once

#include "framework/lists/TFDBChild.h"

class TShellAktualnyrStanWyborMag;

/// What is in stock, by warehouse.
class TFDBCAktualnyrStanWyborMag : public TFDBChild
{
    Q_OBJECT
public:
    explicit TFDBCAktualnyrStanWyborMag(TShellAktualnyrStanWyborMag &list);

protected:
    /// The card of the goods.
    void DoEdit() override;
};
