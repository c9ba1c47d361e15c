#pragma once

#include "framework/lists/TFDBChild.h"

/// The register of goods and services.
class TFDBCTowary : public TFDBChild
{
    Q_OBJECT
public:
    TFDBCTowary();
};
