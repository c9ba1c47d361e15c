#pragma once

#include "framework/forms/TPopupPresenterItems.h"

class IDBReportOwner;
class TGridList;

struct TGridReport
{
    QString Name; // under which the user's choices are kept
    QString Caption;
    QString Filter;                  // what the rows were chosen by
    bool MeansChecked = true;        // else all rows are printed, whatever is checked
    int SysId = -1;                  // of the place, whose former titles are proposed
    IDBReportOwner *Owner = nullptr; // a window that takes part
};

/// The rows of a list on paper: its columns, order and sums as they are on the screen, or only the rows that are
/// checked. Asks how, then previews, prints or mails it.
void PrintGrid(const TGridList &grid, const TGridReport &about, TPrintKind kind);
