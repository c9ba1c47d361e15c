#pragma once

#include "framework/lists/TFDBChild.h"

class TShlSlownik;

/// The window of every dictionary.
class TFDBCSlowniki : public TFDBChild
{
    Q_OBJECT
public:
    explicit TFDBCSlowniki(TShlSlownik &dictionary);

protected:
    void LoadStoredProps() override;
};
