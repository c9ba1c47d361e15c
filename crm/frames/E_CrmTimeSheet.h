#pragma once

#include <QDateTime>

#include "platform/data/TDecimal.h"

/// Time that somebody has worked on an event.
struct TTimeSheetEntry
{
    QString Comment = "?";
    TDecimal Hours = TDecimal::FromUnits(5, 1);
    QDateTime WorkDate = QDateTime::currentDateTime();
};

/// Asks for one of the event with that topic. False when the user gave up.
bool ExecuteCrmTimeSheet(const QString &topic, TTimeSheetEntry &entry);
