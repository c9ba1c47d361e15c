#pragma once

#include "framework/lists/TFDBChild.h"

class TShellHR;

/// The register of persons and groups of persons.
class TFDBCHR : public TFDBChild
{
    Q_OBJECT
public:
    explicit TFDBCHR(TShellHR &list);
};
