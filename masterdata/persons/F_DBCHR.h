#pragma once

#include "framework/lists/TFDBChild.h"

/// The register of persons and groups of persons.
class TFDBCHR : public TFDBChild
{
    Q_OBJECT
public:
    TFDBCHR();
};
