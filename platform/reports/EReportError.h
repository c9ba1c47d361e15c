#pragma once

#include "platform/data/EError.h"

/// A template cannot be read, or a printout cannot be made, stored or sent.
class EReportError : public EError
{
public:
    using EError::EError;
};
