#pragma once

#include "framework/forms/TPopupPresenterItems.h"

class TShlComsPersist;

// What registers of events print: of the current event, and of all that they show. For TFChild::LoadReportMenu and
// PresentReport.

/// Adds the reports that suit the kinds of events in the register.
void AddEventReports(TPopupPresenterItems &reports, const TShlComsPersist &list);
/// False when the number is none of those.
bool PresentEventReport(int number, TPrintKind kind, TShlComsPersist &list);
