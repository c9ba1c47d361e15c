#pragma once

#include "platform/forms/Form.h"

/// What is asked of an event's time beside the day on which it begins.
struct TTimeControls
{
    bool StartTime = true, Duration = true, End = true, DeadLine = true, DeadLineTime = true;

    static TTimeControls OfKind(int kind);
    bool operator==(const TTimeControls &) const = default;
};

/// What the dates are called.
struct TTimeWords
{
    QString Start = "Rozpoczęcie:", End = "Zakończenie:", DeadLine = "\"Dead line\"";
};

/// Start, duration, end and deadline, for a form over an event. Its shell keeps the three first in step.
struct TFRStartEndDuration : TFormElement
{
    enum TRange { trPlanned, trActual };
    /// The event's kind says which of them are shown; without one all are.
    explicit TFRStartEndDuration(TRange range, const std::function<int()> &kind = {}, const TTimeWords &words = {});
};

/// Hours as people type them, "1,5 h" or "2 d", with the usual ones to choose from.
TFormElement HoursField(const QString &name, const QString &caption);
