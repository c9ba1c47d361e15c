#pragma once

#include "platform/data/TDecimal.h"

/// An exact number as SQL writes it: D("12.50").
inline TDecimal D(const QString &text)
{
    return TDecimal::Parse(text).value();
}
