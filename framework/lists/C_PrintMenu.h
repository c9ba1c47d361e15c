#pragma once

#include "framework/forms/TPopupPresenterItems.h"

// Printouts that the company offers in a place, as its system menu lists them.

/// Adds them to a window's reports, those of a group in a menu of their own. Their numbers are those of the menu's
/// lines, beginning behind the one given. Only what has a template is offered.
void AddSysMenuReports(TPopupPresenterItems &items, const QString &placeGUID, int firstNumber = 0);
/// What a line of the menu prints.
QString GetSysMenuScenario(int idn);

/// Lets the user choose one for printing, for a preview, or for a PDF file; gives its scenario.
enum TPrintMenuKind { pmkPreview = 1, pmkPrint = 2, pmkPDF = 3 };
bool ChoosePrintFromMenu(const QString &placeGUID, TPrintMenuKind kind, QString &scenario);
