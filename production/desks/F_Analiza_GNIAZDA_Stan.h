#pragma once

/// What the analysis of work centres begins with.
enum TCentreAnalysis { caState, caPeriod };

/// How many hours the work centres have on their cards and how many of them are done, now and in a period.
void ShowAnaliza_GNIAZDA(TCentreAnalysis page);
