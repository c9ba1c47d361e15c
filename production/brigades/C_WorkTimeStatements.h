#pragma once

#include "framework/forms/TPopupPresenterItems.h"

class TShellAkordDRP;

/// The statements of working time that the list of reports offers, by their number in its menu.
void AddWorkTimeStatements(TPopupPresenterItems &menu);
/// Prints a statement of the reports that the list's filters choose. False for any other number.
bool PrintWorkTimeStatement(int number, const TShellAkordDRP &reports, TPrintKind kind);
