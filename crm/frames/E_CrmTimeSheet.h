#pragma once

#include <optional>

#include "platform/data/TDecimal.h"

/// Time that somebody has worked on an event.
struct TTimeSheetEntry
{
    QString Comment;
    TDecimal Hours;
    QDateTime WorkDate;
};

/// Asks for one, proposing half an hour of today.
std::optional<TTimeSheetEntry> ExecuteCrmTimeSheet();
