#pragma once

#include <QStringList>

#include <optional>

#include "TDecimal.h"

// Working time as short texts: "3 godz. 15 min.", "1,5 godz.". Fields and columns have it as a display format like any
// other:
//
//     TH, TM, TD      the value counts hours (also when the format says nothing), minutes, days: "2 dni 3 godz."
//     #Fmt0           full words; #Fmt1: "3 h 15 m"; #Fmt2: days and hours, "2.3" is 2 days 3 hours
//     #pd             a typed day has 8 hours instead of 24; #pd7: 7 hours
//     #pw             a typed week has 5 days instead of 7; #pw6: 6 days
//     #v              the editor shows the bare number
//     #n              so does everybody: "2,25", as papers of the shop floor have it
//     "brak"          shown for no time at all, instead of 0

/// Whether a display format means durations.
bool IsDurationFormat(QStringView format);

/// Every text it gives is read back by ParseDurationText.
QString FormatDurationText(const QString &format, const TDecimal &value, bool display = true);
/// "2h 30", "2 dni 3 godz", "1:30", "1,30" (hours and minutes where the value counts minutes), "90": minutes if the
/// value counts them, else hours. An empty text is 0; nothing when the text is no duration.
std::optional<TDecimal> ParseDurationText(const QString &text, const QString &format);

/// Minutes as hours and minutes: 90 is "1,30".
QString FormatHoursMinutes(const TDecimal &minutes);
std::optional<TDecimal> ParseHoursMinutes(const QString &text);

/// Durations offered where one is chosen: from 10 minutes to 30 days of work.
QStringList DurationPickList();

/// A typed duration by its units. A number without one belongs to the next smaller unit than the number before it.
struct TDurationParts
{
    TDecimal Weeks, Days, Hours, Minutes, Seconds;
    TDecimal Bare; // a lone number without a unit

    TDecimal InSeconds(int hoursPerDay, int daysPerWeek) const
    {
        return (((Weeks * daysPerWeek + Days) * hoursPerDay + Hours) * 60 + Minutes) * 60 + Seconds;
    }
};
std::optional<TDurationParts> ReadDurationParts(const QString &text);
