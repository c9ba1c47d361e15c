#pragma once

#include "framework/lists/TFDBChild.h"

class TShlKontrah;

/// The register of contractors.
class TFDBCKontrahent : public TFDBChild
{
    Q_OBJECT
public:
    explicit TFDBCKontrahent(TShlKontrah &list);
};
