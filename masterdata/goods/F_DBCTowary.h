#pragma once

#include "framework/lists/TFDBChild.h"

class TShellTowary;

/// The register of goods and services.
class TFDBCTowary : public TFDBChild
{
    Q_OBJECT
public:
    explicit TFDBCTowary(TShellTowary &list);
};
