#pragma once

#include "framework/lists/TFDBChild.h"

/// The register of contractors.
class TFDBCKontrahent : public TFDBChild
{
    Q_OBJECT
public:
    TFDBCKontrahent();
};
