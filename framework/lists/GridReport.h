#pragma once

#include "framework/forms/TPopupPresenterItems.h"

class TGridList;

struct TGridReport
{
    QString Name; // under which the user's choices are kept
    QString Caption;
    QString Filter; // what the rows were chosen by
};

/// The rows of a list on paper: its columns, order and sums as they are on the screen, or only the rows that are
/// checked. Asks how, then previews it or prints it.
void PrintGrid(const TGridList &grid, const TGridReport &about, TPrintKind kind);
