#pragma once

#include "framework/forms/TFChild.h"

/// The supervisor's desk: how production runs, what it has made, and what is to be closed.
class TFCNadzor : public TFChild
{
    Q_OBJECT
public:
    TFCNadzor();
};
